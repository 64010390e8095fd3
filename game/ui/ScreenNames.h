// The ids of all screens.
#pragma once

struct ScreenNames {
#define NAME(N) static constexpr const char* N = #N;
    NAME(Advert) NAME(AvatarSkins) NAME(CloudSync) NAME(Continue) NAME(CountDown) NAME(Credits) NAME(Customization) NAME(Debug) NAME(Dialog)
    NAME(ExploitInventory) NAME(ExploitOverflow) NAME(ExploitReveal) NAME(ExploitSelect) NAME(GameMode) NAME(HatchCeremony) NAME(HUD)
    NAME(InFuture) NAME(Leaderboard) NAME(LevelComplete) NAME(LevelSelect) NAME(Loading) NAME(Login) NAME(MainMenu) NAME(MicroGame)
    NAME(ModifierSelect) NAME(PauseMenu) NAME(Profile) NAME(Settings) NAME(Store) NAME(Summary) NAME(Toast) NAME(TopBar) NAME(Tutorial)
#undef NAME
};
