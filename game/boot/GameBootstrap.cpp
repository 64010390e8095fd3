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
#include "game/core/IRun.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/core/PreloadState.h"
#include "game/core/SceneLoader.h"
#include "game/core/TimeManager.h"

namespace {
constexpr int FastDisplay = 90, HighestFrameRate = 120;
constexpr float CoarseStep = 0.033f;
constexpr float WorldScaleBelowHigh = 0.75f;              // a factor for the width and height of the world's picture: 44% fewer pixels, and hardly visible
constexpr float FewestRows = 720;                         // the world's picture never has fewer rows, as outlines would get soft
constexpr double SpanLength = 3;                          // seconds. The frame rate is measured over such spans
constexpr int LateSpans = 3;                              // after so many spans in a row in which pictures were late, the frame rate falls
constexpr double KeptRate = 0.9;                          // pictures were late if there were fewer than this part of them
constexpr double CoolingTime = 300;                       // seconds for which it at least stays there
constexpr int LowestEvenRate = 45;                        // it doesn't fall below this: then fewer pictures would be worse than late ones
constexpr int Spans = 4, SlowSpans = 3;                   // if SlowSpans of the first Spans at the lowest rate are slow, the phone is weaker
constexpr double WeakRate = 0.75;                         // a usual phone is only slow below this part of its pictures, as it would get half of them as a weak one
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
    if (autoAdjustForDevice) StartRoutine(WatchFrameRate());
}

void GameBootstrap::ApplySettings() {
    if (autoAdjustForDevice) AdjustForDevice();
    ChooseFrameRate();
    FrameRate::verticalSync = vSyncEnabled;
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
        Note(Tags::System, "[GameBootstrap] High-end device (score={0}, {1} Hz). Target: {2} FPS", DeviceQuality::Score, display, targetFrameRate);
    }
    if (tier < DeviceQuality::HIGH) PostEffects::Current().worldScale = Clamp(FewestRows / float(Screen::height), WorldScaleBelowHigh, 1.f);
    if (tier == DeviceQuality::LOW) {
        targetFrameRate = 30;
        fixedTimestep = CoarseStep;
        PostEffects::Current().sparing = true;
        Note(Tags::System, "[GameBootstrap] Low-end device (score={0}). Target: 30 FPS", DeviceQuality::Score);
    }
}

int GameBootstrap::GetScreenRefreshRate() { return Screen::refreshRate > 0 ? Screen::refreshRate : 60; }

void GameBootstrap::ChooseFrameRate() {
    const int display = GetScreenRefreshRate(), closest = FrameRate::RefreshesPerPicture(display, targetFrameRate);
    int refreshes = closest;
    // Instead of 60 pictures a second, a display of 90 Hz can only show 45 evenly. Only a phone that can't keep 90 gets these.
    if (refreshes > 1 && targetFrameRate > LowestEvenRate && display / refreshes <= LowestEvenRate) refreshes--;
    while (display / refreshes >= _tooFast && display / (refreshes + 1) >= LowestEvenRate) refreshes++;
    FrameRate::target = refreshes == closest ? targetFrameRate : display / refreshes;
}

// Only play tells how many pictures a phone manages.
Routine GameBootstrap::WatchFrameRate() {
    const auto loads = [] { return !PreloadState::IsPreloadLoaded || !SceneLoader::Instance || SceneLoader::Instance->IsLoading(); };
    int display = GetScreenRefreshRate();
    while (DeviceQuality::Tier() > DeviceQuality::LOW) {
        const double start = Time::realtime;
        int pictures = 0;
        const auto isSame = [display] { return display == GetScreenRefreshRate(); };
        for (; !loads() && isSame() && Time::realtime - start < SpanLength; pictures += FrameRate::isShown) co_await NextFrame();
        if (loads()) {
            if (_slowSpans >= SlowSpans) CountAsWeaker();
            if (Time::realtime >= _hotUntil) TryFullRate();
            co_await NextFrame();
        } else if (!isSame()) {                           // another display, or this one has changed its rate
            display = GetScreenRefreshRate();
            AdjustForDevice();
            ChooseFrameRate();
        } else {
            const double share = pictures / (FrameRate::Even() * SpanLength);
            const int lower = display / (FrameRate::RefreshesPerPicture() + 1);
            if (lower < LowestEvenRate) RateHardware(share);
            else if (IRun::Current() && IRun::Current()->AllowsPlayerInput()) SpareHotPhone(share);   // in a menu, some displays rest until they are touched
        }
    }
}

// A hot phone manages fewer pictures. When they are late, it gets the next lower rate that its display shows evenly. It keeps that for some
// minutes and then until something is loaded, or until the player leaves the game for a moment: a rate that goes up and down would be worse.
void GameBootstrap::SpareHotPhone(double share) {
    _lateSpans = share < KeptRate ? _lateSpans + 1 : 0;
    if (_lateSpans < LateSpans) return;
    _lateSpans = 0;
    _tooFast = int(FrameRate::Even());
    _hotUntil = Time::realtime + CoolingTime;
    ChooseFrameRate();
}

void GameBootstrap::TryFullRate() {
    _tooFast = INT_MAX;
    _hotUntil = Infinity;
    ChooseFrameRate();
}

// Where the hardware is only guessed, a phone that is late even at the lowest rate counts as weaker from the next loading screen on,
// until the game ends.
void GameBootstrap::RateHardware(double share) {
    if (!Device::isGuessed || _ratedSpans >= Spans) return;
    _ratedSpans++;
    _slowSpans += share < (DeviceQuality::Tier() == DeviceQuality::HIGH ? KeptRate : WeakRate);
}

void GameBootstrap::CountAsWeaker() {
    _ratedSpans = _slowSpans = 0;
    DeviceQuality::SetTier(DeviceQuality::Tier() - 1);
    ApplySettings();
}

void GameBootstrap::OnApplicationPause(bool aside) {
    if (!aside) TryFullRate();
}

void GameBootstrap::GiveMemoryBack() {
    Texture::ReleaseUnused(0);                            // textures that aren't in use can be loaded again
}
