// Plays the animations of a skeleton by their names, for the character and his pet. Names that are empty or that the skeleton
// doesn't have are ignored, and without a skeleton nothing has an effect.
#pragma once
#include "engine/skeleton/player.h"

class SpineAnimator {
public:
    Ref<SkeletonPlayer> skeleton;
    explicit operator bool() const { return bool(skeleton); }

    bool Has(const std::string& animation) const;
    TrackEntry* Play(const std::string& animation, bool loop = false, int track = 0);   // returns nullptr if there is no such animation
    bool PlayThen(const std::string& first, const std::string& loop);    // returns false if it has neither
    TrackEntry* Current() const;                          // nullptr when nothing plays
    const std::string& CurrentAnimation() const;          // empty when nothing plays
    void Freeze();                                        // keeps the figure in its pose, until something else plays
    bool SetSkin(const std::string& skin);                // returns false, and keeps the old skin, if there is none of that name

    // How fast an animation has to play so that the legs keep up with the world.
    static float WorldPace(float slowest, float fastest, float factor = 1);
};

// A figure in the run: it is drawn behind the ground when it falls into a hole, and its clothes move in the wind. Step it once a frame.
class FigureInWorld {
public:
    void Step(SkeletonRenderer& figure, Vec3 feet);
private:
    Vec2 _place;                                          // the figure's place in the last frame
};
