// The pet in menus, at its stage of evolution.
//
//     auto* view = object->AddComponent<SpinePetViewUI>();
//     view->Init(pet);
//     view->PlayIdle();
#pragma once
#include "engine/scene/object.h"
#include "game/pet/PetSpineAnimator.h"
#include "game/profile/SkinData.h"

class SpinePetViewUI final : public Component, public ISkinnableView {
public:
    void Init(const PetData* petData);                    // may be called again, for another pet or after it has evolved
    void SetSkin(const SkinData* skin) override;
    void PlayIdle();                                      // all idle animations in turn
    void PlayRun();
    void Celebrate();                                     // it jumps for joy, and idles

    void Update() override { _spineAnimator.KeepPace(); }
    void Describe(Fields& f);
private:
    void Await(TrackEntry* entry);                        // idles when it is complete

    Ref<GameObject> skeletonContainer;                    // none: this object
    PetSpineAnimator _spineAnimator;
    Ref<GameObject> _vfxInstance;
    Subscriptions _heard;                                 // the events of the animation that plays
};
