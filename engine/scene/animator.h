// Plays keyframed movements of an object, one state at a time, and changes state by named parameters.
//
//     coin-states: AnimatorController {
//         parameters: [{ name: Collect  type: Trigger }]
//         states: [{ name: Idle  clip { scale: [[0 1] [0.5 1.1] [1 1]]  loop } }
//                  { name: Gone  clip { length: 0.3  scale: [[0 1] [0.3 0]] }  onExit: DestroyOnExit }]
//         transitions: [{ to: Gone  when: Collect }  { from: Gone  to: Idle  atEnd }]
//     }
#pragma once
#include "engine/base/curve.h"
#include "engine/base/event.h"
#include "engine/scene/assets.h"

// Changes to the object's initial position, rotation and scale, over the seconds of the clip. Values without keys aren't touched.
struct AnimationClip {
    float length = 1;
    bool loop = false;
    Curve x, y, rotation;                                 // these are added to the initial values
    Curve scale, scaleX, scaleY;                          // the initial scale is multiplied with these
    void Describe(Fields& f);
};

ENUM(AnimatorParameterType, Float, Int, Bool, Trigger)
struct AnimatorParameter {
    std::string name;
    AnimatorParameterType type = AnimatorParameterType::Trigger;
    float value = 0;                                      // a Bool is true when this isn't 0
    void Describe(Fields& f);
};
struct AnimatorState {
    std::string name, onExit;                             // onExit: the word that OnStateExit passes to its handlers
    AnimationClip clip;
    float speed = 1;
    void Describe(Fields& f);
};
struct AnimatorTransition {
    std::string from, to;                                 // without `from`: out of any other state
    std::string when;                                     // a parameter that must be above 0; a trigger is reset by it
    bool atEnd = false;                                   // waits until the clip has ended
    void Describe(Fields& f);
};

class AnimatorController final : public Asset {
public:
    std::vector<AnimatorParameter> parameters;
    std::vector<AnimatorState> states;                    // the first is the initial one
    std::vector<AnimatorTransition> transitions;
    void Describe(Fields& f);
};

class Animator final : public Component {
public:
    Ref<AnimatorController> controller;
    Event<const AnimatorState&> OnStateExit;

    const std::vector<AnimatorParameter>& Parameters() const;   // gives the parameters with their present values, or none without a controller
    void Set(const std::string& name, float value);       // ignores a name that isn't a parameter
    float Get(const std::string& name) const;
    void Play(const std::string& state);                  // enters the state at once, at its beginning
    const std::string& StateName() const;                 // empty without a controller

    void Rebind();                                        // puts the object and the parameters back to how they were in the beginning
    void Advance(float seconds);

    void Awake() override;
    void LateUpdate() override;
    void Describe(Fields& f);
private:
    const AnimatorState* State() const;
    void Enter(int state);
    bool Follow(const AnimatorTransition& t);
    void Apply() const;
    void PutBack() const;

    std::vector<AnimatorParameter> _parameters;
    int _state = 0;
    float _time = 0;
    Vec3 _restPosition, _restScale{1, 1, 1};
    Quat _restRotation;
};
