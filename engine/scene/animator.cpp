#include "engine/scene/animator.h"
#include "engine/base/time.h"

void AnimationClip::Describe(Fields& f) { FIELDS(length, loop, x, y, rotation, scale, scaleX, scaleY); f["length"].Range(0.001f, 3600); }
void AnimatorParameter::Describe(Fields& f) { FIELDS(name, type, value); }
void AnimatorState::Describe(Fields& f) { FIELDS(name, clip, speed, onExit); }
void AnimatorTransition::Describe(Fields& f) { FIELDS(from, to, when, atEnd); }
ASSET(AnimatorController)
void AnimatorController::Describe(Fields& f) { FIELDS(parameters, states, transitions); }

COMPONENT(Animator)
void Animator::Describe(Fields& f) { FIELDS(controller); }

void Animator::Awake() {
    _restPosition = gameObject->LocalPosition();
    _restScale = gameObject->LocalScale();
    _restRotation = gameObject->LocalRotation();
    Rebind();
}

void Animator::Rebind() {
    PutBack();
    _parameters = controller ? controller->parameters : std::vector<AnimatorParameter>();
    _state = 0;
    _time = 0;
    Apply();
}

// Restores only what this state's clip animates: other code may have changed the rest.
void Animator::PutBack() const {
    if (!State()) return;
    const AnimationClip& c = State()->clip;
    if (!c.x.Empty() || !c.y.Empty()) gameObject->SetLocalPosition(_restPosition);
    if (!c.rotation.Empty()) gameObject->SetLocalRotation(_restRotation);
    if (!c.scale.Empty() || !c.scaleX.Empty() || !c.scaleY.Empty()) gameObject->SetLocalScale(_restScale);
}

// ---- parameters ----

const std::vector<AnimatorParameter>& Animator::Parameters() const { return _parameters; }
void Animator::Set(const std::string& name, float value) {
    for (auto& p : _parameters) if (p.name == name) p.value = value;
}
float Animator::Get(const std::string& name) const {
    for (auto& p : _parameters) if (p.name == name) return p.value;
    return 0;
}

// ---- states ----

const AnimatorState* Animator::State() const {
    return controller && size_t(_state) < controller->states.size() ? &controller->states[size_t(_state)] : nullptr;
}
const std::string& Animator::StateName() const {
    static const std::string none;
    return State() ? State()->name : none;
}

void Animator::Enter(int state) {
    const AnimatorState* left = State();
    PutBack();                                            // the next state may not animate the same values
    _state = state;
    _time = 0;
    if (left) OnStateExit(*left);
}

void Animator::Play(const std::string& name) {
    for (size_t i = 0; controller && i < controller->states.size(); i++) {
        if (controller->states[i].name != name) continue;
        Enter(int(i));
        return Apply();
    }
}

bool Animator::Follow(const AnimatorTransition& t) {
    const AnimatorState* now = State();
    if (t.from.empty() ? t.to == now->name : t.from != now->name) return false;
    if (t.atEnd && _time < now->clip.length) return false;
    if (!t.when.empty()) {
        if (Get(t.when) <= 0) return false;
        for (auto& p : _parameters) if (p.name == t.when && p.type == AnimatorParameterType::Trigger) p.value = 0;
    }
    Play(t.to);
    return true;
}

void Animator::Advance(float seconds) {
    if (!State()) return;
    _time += seconds * State()->speed;
    for (auto& t : controller->transitions) if (Follow(t)) break;
    Apply();
}
void Animator::LateUpdate() { Advance(Time::deltaTime); }

void Animator::Apply() const {
    if (!State()) return;
    const AnimationClip& c = State()->clip;
    float t = c.loop ? std::fmod(_time, c.length) : std::min(_time, c.length);
    auto at = [&](const Curve& curve, float otherwise) { return curve.Empty() ? otherwise : curve.Evaluate(t); };
    if (!c.x.Empty() || !c.y.Empty()) gameObject->SetLocalPosition(_restPosition + Vec3{at(c.x, 0), at(c.y, 0)});
    if (!c.rotation.Empty()) gameObject->SetLocalRotation(_restRotation * Quat::Angle(c.rotation.Evaluate(t)));
    if (c.scale.Empty() && c.scaleX.Empty() && c.scaleY.Empty()) return;
    float all = at(c.scale, 1);
    gameObject->SetLocalScale({_restScale.x * all * at(c.scaleX, 1), _restScale.y * all * at(c.scaleY, 1), _restScale.z});
}
