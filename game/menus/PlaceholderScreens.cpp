// Screens that are still empty. None stands in the list of screens, as there would be no way out of it.
#include "game/ui/UIScreen.h"

class LoginScreen final : public UIScreen {};
COMPONENT(LoginScreen)
class AchievementsScreen final : public UIScreen {};
COMPONENT(AchievementsScreen)
class DailyRewardsScreen final : public UIScreen {};
COMPONENT(DailyRewardsScreen)
