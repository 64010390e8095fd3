// Screens that are still empty. They aren't in the list of screens, as the player couldn't leave them.
#include "game/ui/UIScreen.h"

class LoginScreen final : public UIScreen {};
COMPONENT(LoginScreen)
class AchievementsScreen final : public UIScreen {};
COMPONENT(AchievementsScreen)
class DailyRewardsScreen final : public UIScreen {};
COMPONENT(DailyRewardsScreen)
