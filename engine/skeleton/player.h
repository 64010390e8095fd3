// Shows and animates a skeleton in the world. engine/skeleton/graphic.h does it on a canvas.
//
//     hero { SkeletonRenderer { data: robot  animation: run  sortingLayer: Player } }
#pragma once
#include "engine/draw/flat.h"
#include "engine/draw/renderer.h"
#include "engine/skeleton/animation.h"
#include "engine/skeleton/skeleton.h"
#include "engine/skeleton/trail.h"

// The common base for world and canvas; GetComponentInChildren<SkeletonPlayer>() finds either.
class SkeletonPlayer {
public:
    Ref<SkeletonData> data;                               // after a change at run time, call Rebuild
    std::string animation;                                // plays from the beginning, looping
    std::vector<std::string> skins;                       // shown from the beginning
    float timeScale = 1;
    bool unscaledTime = false;                            // goes on while the game is paused
    bool frozen = false;
    Vec2 wind;                                            // the speed of the air that moves past it, in units per second: see Trail

    Skeleton skeleton;
    AnimationState state;
    Event<> OnRebuilt;                                    // bones and track entries from before no longer exist then
    Event<> OnPosed;                                      // raised after the animations have placed the bones. Handlers may turn some

    void Rebuild();                                       // starts anew from the data
    bool IsValid() const { return skeleton.Data(); }
    void Step(float seconds);                             // a step of 0 only applies changes
    static void StepAll();                                // steps all that are enabled. engine/frame.cpp calls it

protected:
    SkeletonPlayer() = default;
    virtual ~SkeletonPlayer() = default;
    void Join();                                          // has to be called when its component is enabled
    void Leave();
    void Describe(Fields& f);
private:
    std::vector<Trail> _trails;
};

class SkeletonRenderer final : public Renderer, public SkeletonPlayer {
public:
    Color color;

    Bounds WorldBounds() const override;
    void Draw(DrawList& list, DrawCall call, const Camera& camera) override;
    void OnEnable() override;
    void OnDisable() override { Leave(); }
    void Describe(Fields& f);
private:
    mutable FlatMesh _mesh;                               // WorldBounds builds this, and is called before Draw
    mutable Rect _area;
};
