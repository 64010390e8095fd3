// The current pose of a figure: its bones, and the attachments on them. It draws nothing by itself.
#pragma once
#include "engine/skeleton/data.h"
#include <memory>
#include <span>

class FlatMesh;

struct BoneFrame {                                        // where the bone's x and y axes point, and its origin
    float m[4] = {1, 0, 0, 1};
    Vec2 at;
    Vec2 Point(Vec2 p) const { return {at.x + m[0] * p.x + m[2] * p.y, at.y + m[1] * p.x + m[3] * p.y}; }
};

class Bone final : public Thing {
public:
    // Relative to the parent bone. Values that no animation moves stay as they were set; others can be changed in
    // SkeletonPlayer::OnPosed.
    Vec2 position, scale{1, 1};
    float angle = 0;                                      // degrees

    const std::string& Name() const { return _data->name; }
    Bone* Parent() const { return _parent; }
    // In the skeleton's own space, as of the last update.
    Vec2 WorldPosition() const { return _frame.at; }
    float WorldAngle() const;
    float ToLocalAngle(float worldAngle) const;           // what `angle` has to be for the bone to point there
    Vec2 ToWorld(Vec2 local) const { return _frame.Point(local); }
private:
    friend class Skeleton;
    void Place(float angle);
    const SkeletonData::Bone* _data = nullptr;
    Bone* _parent = nullptr;
    BoneFrame _frame;
    float _solved = 0;                                    // the bone's angle after Solve, if it belongs to a reach
    uint8_t _moved = 0;                                   // flags of the values that animations have moved since the last pose
};

class Skeleton {
public:
    void Build(const SkeletonData* data);                 // starts anew, in the authored pose
    const SkeletonData* Data() const { return _data.get(); }

    Bone* FindBone(std::string_view name) const;          // nullptr when there is none
    std::span<const std::unique_ptr<Bone>> Bones() const { return _bones; }

    bool SetSkin(std::string_view name);                  // false when there is none of that name: the old one stays
    void SetSkins(const std::vector<std::string>& names); // together, later ones over earlier ones; unknown names are left out
    void SetToSetupPose();                                // returns to the authored pose
    void SetSlotsToSetupPose();

    void Apply(const Pose& pose);
    void Update() const;                                  // computes where the bones are

    void AddTo(FlatMesh& mesh) const;                     // adds what the figure shows, in its own space
    Rect Bounds() const;                                  // the rectangle around all that the figure shows, in its own space

private:
    struct Slot { int show; Color color; bool changed = false; };
    struct BentPoint { int bones[2]; Vec2 at[2]; float weight; };   // `weight` is the share of the first bone
    const std::vector<BentPoint>& Bent(int attachment, int slotBone) const;
    int Shown(size_t slot) const;                         // returns the number of the attachment that the slot shows, or None
    void Solve(const SkeletonData::Reach& reach) const;

    Ref<SkeletonData> _data;
    std::vector<std::unique_ptr<Bone>> _bones;            // parents first
    std::vector<Slot> _slots;
    std::vector<const SkeletonData::Skin*> _skins;
    mutable std::vector<std::vector<BentPoint>> _bent;    // for each attachment, made when it is first shown
};

Rect BoundsOf(const FlatMesh& mesh);
