// One step of a hack: a lamp that carries an arrow or a letter, and pops when it lights up.
#pragma once
#include "game/microgames/IMicroGame.h"

class Image;
class Text;

class MicroGameLamp final : public Component {
public:
    void Show(const MicroGamePicture::Step& step);
    void Describe(Fields& f);

    static float AngleOf(MicroGamePicture::Sign way);     // the angle for an arrow that is drawn pointing to the right

private:
    Ref<Image> face, arrow, light;                        // `light` shines around it while it is lit
    Ref<Image> cable;                                     // it leads to the lamp, and reaches it when that lights up
    Ref<Text> letter;
    Color litColor;                                       // unless the step has its own
    float popSize = 1.25f, popTime = 0.1f;                // seconds each way
    Color _unlitColor, _litArrow;
    float _unlitCable = 1;                                // share of its length
    bool _lit = false, _seen = false;
    RoutineHandle _pop;
};
