#include "engine/frame.h"
#include "engine/base/log.h"
#include "engine/base/mainthread.h"
#include "engine/base/time.h"
#include "engine/draw/draw.h"
#include "engine/input/input.h"
#include "engine/loop.h"
#include "engine/physics/physics.h"
#include "engine/scene/routine.h"
#include "engine/scene/world.h"
#include "engine/skeleton/player.h"
#include "engine/storage/storage.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointer.h"
#include <algorithm>

namespace {
constexpr int MaxFixedSteps = 8;                          // the most steps in one frame. Time beyond them is dropped
constexpr double LongestFrame = 0.036;                    // seconds. One frame is enough for a steady 30 pictures a second
constexpr float Smoothing = 0.2f;                         // weight of the newest frame in the smoothed frame time
constexpr float MostBehind = 0.01f;                       // seconds of game time by which the smoothed frame times may be behind or ahead
double dueSteps = 0;                                      // physics steps whose time has come. A count, as their length changes with slow motion
float steadyFrame = 0;                                    // the usual length of a frame, unscaled: so slow motion and a pause take effect at once
float behind = 0;                                         // seconds of game time that the smoothed frame times still owe
bool quitting = false, aside = false;

void AdvanceClocks(double seconds) {
    Time::frameCount++;
    Time::realtime += seconds;
    Time::utc += seconds;
    double unscaled = std::min(seconds, double(Time::maxDeltaTime));
    Time::unscaledDeltaTime = float(unscaled);
    Time::unscaledTime += unscaled;
    Time::deltaTime = float(unscaled) * Time::timeScale;
    Time::time += Time::deltaTime;
    steadyFrame = Time::frameCount == 1 ? Time::unscaledDeltaTime : Lerp(steadyFrame, Time::unscaledDeltaTime, Smoothing);
    // What moves by the smoothed time must not get out of step with what moves by the true one, such as the road with a jump.
    const float owed = Clamp(behind + Time::deltaTime - steadyFrame * Time::timeScale, -MostBehind, MostBehind);
    Time::smoothDeltaTime = Time::deltaTime + std::exchange(behind, owed) - owed;
}

void FixedSteps() {
    float frameTime = Time::deltaTime;
    if (frameTime > 0) dueSteps += frameTime / Time::fixedDeltaTime;
    if (dueSteps >= 1) Physics::BeginSteps();
    for (int i = 0; dueSteps >= 1 && i < MaxFixedSteps; i++) {
        Time::deltaTime = Time::fixedDeltaTime;
        dueSteps--;
        World::FixedHooks();
        Physics::Step();
        Routines::ResumeFixed();
    }
    if (dueSteps >= 1) dueSteps = 0;
    Physics::EndSteps(float(dueSteps));
    Time::deltaTime = frameTime;
}
}

void RunFrame(double seconds, bool draw) {
    AdvanceClocks(seconds);
    Input::NextFrame();
    WriteLateLog();
    RunHandedOverWork();
    World::ChangeScene();
    World::StartHooks();
    FixedSteps();
    Pointers::Step();
    World::StartHooks();                                  // again: physics and touches have created objects, whose first frame step comes next
    World::FrameHooks();
    Routines::ResumeFrame();
    Physics::PlaceBodies();
    SkeletonPlayer::StepAll();
    World::LateHooks();
    LayoutCanvases();
    if (draw) DrawFrame();
    World::FreeDestroyed();
    StepStorage();
}

void RunPicture(double seconds, bool draw) {
    const double lost = std::max(0., seconds - Time::maxDeltaTime);   // the phone hung, and the game waited
    Time::realtime += lost;
    Time::utc += lost;
    const bool isLong = seconds - lost > LongestFrame && Time::frameCount > 0;   // the first one is drawn, as nothing was shown before
    FrameRate::isShown = !isLong;
    if (isLong) RunFrame((seconds - lost) / 2, false);
    FrameRate::isShown = true;
    RunFrame((seconds - lost) / (isLong ? 2 : 1), draw);
}

static void LetGo() {                                     // what the player holds when the game is put aside is no click
    Pointers::Release();
    Input::Release();
}

void FocusGame(bool focused) {
    if (!focused) LetGo();
    World::ApplicationFocus(focused);
}

void PutGameAside(bool now) {
    if (std::exchange(aside, now) == now) return;
    if (now) LetGo();
    else Input::NextFrame();                              // what was touched meanwhile, on a black picture, has no effect
    World::ApplicationPause(now);
    if (now) FlushStorage();
}

bool GameIsAside() { return aside; }

void EndGame() {
    World::ApplicationQuit();
    FlushStorage();
}

void QuitGame() { quitting = true; }
bool Quitting() { return quitting; }
