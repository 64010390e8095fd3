// The parts of a figure and its animations. Designed to be written by hand:
//
//     robot: SkeletonData {
//         scale: 0.01                                    of all lengths below: pixels of the art to units of the world
//         bones {                                        each with its children inside it
//             hips { at: [0 90]
//                 thigh { at: [0 -5] angle: -90 length: 40
//                     shin { at: [40 0] length: 40 } }
//                 head { at: [0 70] } }
//             foot { at: [5 0] }
//         }
//         reach { shin { target: foot  bend: -1 } }      shin and thigh bend so that the shin's end is at the foot
//         trails { scarf { weight: 2 } }               it and the bones inside it, end to end, stream in the wind
//         slots { leg: thigh  face { bone: head  show: calm } }              from back to front
//         skins {
//             default {
//                 leg { sprite: robot-leg  at: [40 0]  along: [thigh shin] } it bends with these bones
//                 face { calm { sprite: robot-face }  hurt { sprite: robot-face-hurt } }
//             }
//             gold { leg { sprite: robot-leg-gold  at: [40 0]  along: [thigh shin] } }
//         }
//         animations {                                   relative to the pose above
//             run { length: 0.6  cycle                   loops smoothly, without a last key
//                 foot { x: [[0 30] [0.3 -30]]  y: [[0 0] [0.3 0] [0.45 25]] }
//                 other-foot { like: foot  later: 0.3 }
//                 face { show: [[0 calm] [0.2 hurt]]  color: [[0 #fff] [0.6 #f88]] }
//             }
//             duck { hips { y: -30  angle: 15 } }        a number alone is held
//         }
//     }
#pragma once
#include "engine/base/curve.h"
#include "engine/draw/sprite.h"

struct BonePose {                                         // what an animation adds to the authored pose
    Vec2 at, scale{1, 1};
    float angle = 0;
    uint8_t moved = 0;                                    // flags of the values that an animation has moved: see Place, Angle and Scale
    static constexpr uint8_t Place = 1, Angle = 2, Scale = 4;
};
struct SlotPose {
    Color color;                                          // it is multiplied with the slot's own colour
    int show = Unchanged;                                 // the number of the attachment that is shown, or None
    bool colored = false;
    static constexpr int Unchanged = -2, None = -1;
};
struct Pose {
    std::vector<BonePose> bones;
    std::vector<SlotPose> slots;
    void Clear();
    void Blend(const Pose& to, float weight);
};

class SkeletonData final : public Asset {
public:
    struct Bone { std::string name; int parent = -1; Vec2 at, scale{1, 1}; float angle = 0, length = 0; };   // parents come first
    struct Reach { int bone, target; float bend; };
    struct Trail { std::vector<int> bones; float weight, flutter; };
    struct Slot { std::string name; int bone = 0, show = SlotPose::None; Color color; std::vector<std::string> attachments; };
    struct Attachment {
        Ref<Sprite> sprite;
        Vec2 at, scale{1, 1}, size;                       // a `size` of {0, 0} means the size of the sprite
        float angle = 0;
        Color color;
        std::vector<int> along;                           // the bones that bend it
    };
    // `attachments` has, for each slot and each of its attachment names, the number of an attachment, or None.
    struct Skin { std::string name; std::vector<std::vector<int>> attachments; };

    class Animation {
    public:
        std::string name;
        float length = 0;
        void AddTo(Pose& pose, float time, float weight) const;
    private:
        friend class SkeletonReader;
        struct Motion { int bone; Curve x, y, angle, scaleX, scaleY; float later = 0; };
        struct Change { int slot; std::vector<std::pair<float, int>> shows; Gradient color; };
        std::vector<Motion> _motions;
        std::vector<Change> _changes;
        bool _cycle = false;
    };

    const Animation* FindAnimation(std::string_view name) const;   // nullptr when there is none
    const Skin* FindSkin(std::string_view name) const;
    bool HasAnimation(std::string_view name) const { return FindAnimation(name); }
    bool HasSkin(std::string_view name) const { return FindSkin(name); }
    const std::vector<Animation>& Animations() const { return _animations; }
    const std::vector<Skin>& Skins() const { return _skins; }      // the first is the default one
    const std::vector<Bone>& Bones() const { return _bones; }
    const std::vector<Slot>& Slots() const { return _slots; }
    const std::vector<Reach>& Reaches() const { return _reaches; }
    const std::vector<Trail>& Trails() const { return _trails; }
    const std::vector<Attachment>& Attachments() const { return _attachments; }

    float scale = 1;
    float defaultMix = 0.1f;                              // seconds of cross-fade between animations without a time of their own

    void OnValidate() override;
    void Describe(Fields& f);
private:
    friend class SkeletonReader;
    std::vector<Bone> _bones;
    std::vector<Reach> _reaches;
    std::vector<Trail> _trails;
    std::vector<Slot> _slots;
    std::vector<Attachment> _attachments;
    std::vector<Skin> _skins;
    std::vector<Animation> _animations;
    Data _source;                                         // the authored text, until everything is read
};
