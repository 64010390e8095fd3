#include "game/boot/GameBootstrap.h"
#include "engine/base/format.h"
#include "engine/base/time.h"
#include "engine/draw/post.h"
#include "engine/input/input.h"
#include "engine/loop.h"
#include "engine/platform/app.h"
#include "engine/platform/device.h"
#include "engine/scene/object.h"
#include "game/core/DeviceQuality.h"
#include "game/core/Logger.h"
#include "game/core/PreloadState.h"
#include "game/core/SceneLoader.h"
#include "game/core/TimeManager.h"

namespace {
constexpr int FastDisplay = 90, HighestFrameRate = 120;
constexpr float CoarseStep = 0.033f;
constexpr float WorldScaleBelowHigh = 0.75f;              // a factor for the width and height of the world's picture: 44% fewer pixels, and hardly visible
constexpr float FewestRows = 720;                         // the world's picture never has fewer rows, as outlines would get soft
constexpr int Spans = 4, SlowSpans = 3;                   // so many spans are measured. If SlowSpans of them are slow, the phone is weak
constexpr double SpanLength = 3;                          // seconds
constexpr double WeakRate = 0.75;                         // the part of the possible frame rate below which a span is slow
}

COMPONENT(GameBootstrap)
void GameBootstrap::Describe(Fields& f) {
    FIELDS(targetFrameRate, vSyncEnabled, fixedTimestep, maximumDeltaTime, autoAdjustForDevice, enableMultiTouch, logSettings);
}

void GameBootstrap::Awake() {
    if (_first) return Destroy(gameObject);
    _first = this;
    ApplySettings();
    Device::OnLowMemory.Add(this, &GameBootstrap::GiveMemoryBack);
    if (autoAdjustForDevice && Device::isGuessed) StartRoutine(MeasureDevice());
}

void GameBootstrap::ApplySettings() {
    if (autoAdjustForDevice) AdjustForDevice();
    FrameRate::target = targetFrameRate;
    FrameRate::verticalSync = vSyncEnabled && GetScreenRefreshRate() <= targetFrameRate;
    Time::fixedDeltaTime = TimeManager::PhysicsStep = fixedTimestep;
    Time::maxDeltaTime = maximumDeltaTime;
    App::KeepAwake(true);
    Input::multiTouch = enableMultiTouch;
    if (logSettings) Logger::LogInfo(
        Format("[GameBootstrap] Settings applied: TargetFPS={0}, VSync={1}, ", targetFrameRate, FrameRate::verticalSync)
        + Format("FixedTimestep={0} ({1:F0} Hz), MaxDeltaTime={2}, ", fixedTimestep, 1 / fixedTimestep, maximumDeltaTime)
        + Format("RAM={0} MB, GPU={1}", Device::memory, Device::graphicsName), Tags::System);
}

void GameBootstrap::AdjustForDevice() {
    const int tier = DeviceQuality::Tier(), display = GetScreenRefreshRate();
    targetFrameRate = 60;
    fixedTimestep = TimeManager::UsualPhysicsStep;
    if (tier == DeviceQuality::HIGH && display >= FastDisplay) {
        targetFrameRate = std::min(display, HighestFrameRate);
        Logger::LogInfo(Format("[GameBootstrap] High-end device (score={0}, {1} Hz). Target: {2} FPS", DeviceQuality::Score, display, targetFrameRate), Tags::System);
    }
    if (tier < DeviceQuality::HIGH) PostEffects::Current().worldScale = Clamp(FewestRows / float(Screen::height), WorldScaleBelowHigh, 1.f);
    if (tier == DeviceQuality::LOW) {
        targetFrameRate = 30;
        fixedTimestep = CoarseStep;
        PostEffects::Current().sparing = true;
        Logger::LogInfo(Format("[GameBootstrap] Low-end device (score={0}). Target: 30 FPS", DeviceQuality::Score), Tags::System);
    }
}

int GameBootstrap::GetScreenRefreshRate() { return Screen::refreshRate > 0 ? Screen::refreshRate : 60; }

// Where the hardware is only guessed, the first seconds of play tell whether the phone keeps the frame rate. One that doesn't counts as
// weak from the next loading screen on, until the game ends.
Routine GameBootstrap::MeasureDevice() {
    const auto loads = [] { return !PreloadState::IsPreloadLoaded || !SceneLoader::Instance || SceneLoader::Instance->IsLoading(); };
    int slow = 0;
    for (int span = 0; span < Spans;) {
        const double start = Time::realtime;
        int frames = 0;
        for (; !loads() && Time::realtime - start < SpanLength; frames++) co_await NextFrame();
        if (loads()) { co_await NextFrame(); continue; }
        slow += frames < WeakRate * std::min(FrameRate::target, GetScreenRefreshRate()) * SpanLength;
        span++;
    }
    if (slow < SlowSpans || DeviceQuality::Tier() == DeviceQuality::LOW) co_return;
    while (!loads()) co_await NextFrame();
    DeviceQuality::SetTier(DeviceQuality::LOW);
    ApplySettings();
}

void GameBootstrap::GiveMemoryBack() {
    Texture::ReleaseUnused(0);                            // textures that aren't in use can be loaded again
}
