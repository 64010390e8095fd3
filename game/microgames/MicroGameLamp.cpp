#include "game/microgames/MicroGameLamp.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/Pulse.h"
#include "game/ui/StandIn.h"
#include "game/uifx/Motion.h"

COMPONENT(MicroGameLamp)
void MicroGameLamp::Describe(Fields& f) { FIELDS(face, arrow, light, cable, letter, litColor, popSize, popTime); }

static constexpr float CablePace = 20;                    // how fast the cable is plugged in, per second

float MicroGameLamp::AngleOf(MicroGamePicture::Sign way) {
    using Sign = MicroGamePicture::Sign;
    return way == Sign::Up ? 90 : way == Sign::Down ? -90 : way == Sign::Left ? 180 : 0;
}

void MicroGameLamp::Show(const MicroGamePicture::Step& step) {
    if (!std::exchange(_seen, true)) {
        StandInFor(gameObject, face, arrow, light, letter);
        _unlitColor = face->color;
        _litArrow = arrow->color;
        if (cable) _unlitCable = cable->fillAmount;
    }
    Color shine = step.color.value_or(litColor);
    face->color = step.lit ? shine : _unlitColor;
    if (cable) cable->fillAmount = Lerp(cable->fillAmount, step.lit ? 1 : _unlitCable, Following(CablePace));
    light->color = shine.WithAlpha(light->color.a);
    light->gameObject->SetActive(step.lit);
    arrow->gameObject->SetActive(step.sign != MicroGamePicture::Sign::None);
    arrow->color = step.lit ? _litArrow : shine;
    arrow->gameObject->SetLocalRotation(Quat::Angle(AngleOf(step.sign)));
    letter->text = step.letter;
    if (step.lit == std::exchange(_lit, step.lit) || !step.lit) return;
    StopRoutine(_pop);
    _pop = StartRoutine(Pulse(gameObject, {1, 1, 1}, {popSize, popSize, 1}, popTime));
}
