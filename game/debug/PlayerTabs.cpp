// GRACZ and PROGRES: what the player has, and how the run treats him.
#include "engine/ui/textinput.h"
#include "game/debug/DebugActions.h"
#include "game/debug/DebugScreenDynamic.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayManager.h"
#include "game/tutorial/TutorialLevelLauncher.h"

// A number, and the button that sets something to it.
void DebugScreenDynamic::AddNumber(const std::string& placeholder, int value, const std::string& button, void (*set)(int)) {
    TextInput* input = AddInput(placeholder, std::to_string(value), 80);
    if (input) AddButton(button, 60, [=] { if (auto number = ParseWhole(input->GetText())) set(*number); });
}

void DebugScreenDynamic::RenderGraczTab() {
    if (_context == DebugContext::Menu) {
        AddSectionHeader("WALUTA");
        AddNumber("Ilość monet", 1000, "Ustaw monety", DebugActions::SetCoins);
        AddNumber("Ilość gemów", 100, "Ustaw gemy", DebugActions::SetGems);
        AddButton("+1000 Coins", 60, [] { DebugActions::AddCoins(1000); });
        AddButton("+100 Gems", 60, [] { DebugActions::AddGems(100); });
        AddSectionHeader("ZAPIS");
        AddButton("Reset Progress", 80, DebugActions::ResetProgress);
        AddButton("Delete Save", 80, DebugActions::DeleteSave);
        return;
    }
    auto* player = PlayerManager::Instance.get();
    auto* run = GameplayManager::Instance.get();
    AddSectionHeader("GRACZ (GAMEPLAY)");
    AddLabel("God Mode");
    AddToggle("God Mode", player && player->GodMode(), DebugActions::SetGodMode);
    AddNumber("Życia", run ? run->Lives : 3, "Ustaw życia", DebugActions::SetLives);
    AddSectionHeader("EVENTY");
    AddButton("Game Over", 80, DebugActions::ForceGameOver);
    AddButton("Level Complete", 80, DebugActions::ForceLevelComplete);
    AddButton("Pause", 60, DebugActions::PauseGame);
    AddButton("Resume", 60, DebugActions::ResumeGame);
    if (!player) return;
    for (const Field& field : player->Type().fields().fields) {
        if (!field.editable) continue;
        void* value = reinterpret_cast<char*>(player) + field.offset;
        RenderDebugField(field.name, field, value, [=](const void* now) {
            if (field.set) field.set(player, now); else CopyValue(value, now, *field.kind);
        });
    }
}

void DebugScreenDynamic::RenderProgresTab() {
    AddSectionHeader("PROGRES");
    AddButton("Unlock All", 80, DebugActions::UnlockAll);
    AddButton("Delete Save", 80, DebugActions::DeleteSave);
    AddSectionHeader("TUTORIAL LEVEL");
    AddLabel(std::string("Tutorial ukończony: ") + (TutorialLevelLauncher::IsTutorialCompleted() ? "TAK" : "NIE"));
    AddButton("Uruchom Tutorial", 80, TutorialLevelLauncher::ReplayTutorialFromSettings);
    AddButton("Reset Tutorial", 80, [this] {
        TutorialLevelLauncher::ResetTutorialCompletion();
        RenderActiveTab();
    });
}
