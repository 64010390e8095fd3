// Says that something will come later.
#include "game/ui/AnimatedUIScreen.h"

class InFutureScreen final : public AnimatedUIScreen {
public:
    void Describe(Fields& f) { AnimatedUIScreen::Describe(f); }
};
COMPONENT(InFutureScreen)
