#include "game/microgames/MicroGameManager.h"
#include "engine/base/time.h"
#include "engine/input/input.h"
#include "game/core/EventBus.h"
#include "game/core/Logger.h"
#include "game/core/TimeManager.h"
#include "game/core/calls.h"
#include "game/pickups/PickWeighted.h"
#include "game/run/GameplayManager.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIManager.h"
#include <algorithm>
#include <limits>

COMPONENT(MicroGameManager)
void MicroGameManager::Describe(Fields& f) { FIELDS(catalog, resultTime); }

// ---- which games there are ----

void MicroGameManager::Awake() {
    if (Instance && Instance != this) return Destroy(gameObject);
    Instance = this;
    if (!catalog) {
        for (auto& game : BuiltInMicroGame::All) Register(game.id, [&game] { return game.make(nullptr, nullptr); });
        return;
    }
    for (auto& entry : catalog->entries) {
        if (entry.id.empty() || !entry.enabled) continue;
        Register(entry.id, [entry]() -> std::unique_ptr<IMicroGame> {
            for (auto& game : BuiltInMicroGame::All) if (game.id == entry.id) return game.make(entry.config.get(), entry.profile.get());
            return nullptr;
        });
    }
}

void MicroGameManager::Register(const std::string& id, MicroGameFactory factory) {
    for (auto& [known, make] : _registry) if (known == id) { make = std::move(factory); return; }
    _registry.emplace_back(id, std::move(factory));
}

bool MicroGameManager::IsRegistered(const std::string& id) const {
    return std::ranges::any_of(_registry, [&](auto& entry) { return entry.first == id; });
}

std::vector<std::string> MicroGameManager::RegisteredIds() const {
    std::vector<std::string> ids;
    for (auto& entry : _registry) ids.push_back(entry.first);
    return ids;
}

std::string MicroGameManager::PickWeightedId(const std::vector<MicroGameChoice>& choices) const {
    const MicroGameChoice* picked = PickWeighted(choices, [this](auto& c) { return IsRegistered(c.id) ? c.weight : 0.f; });
    return picked ? picked->id : "";
}

bool MicroGameManager::TryLaunchRandom(OnFinish onFinish) {
    if (!CanLaunch() || _registry.empty()) return false;
    std::vector<MicroGameChoice> choices;
    if (catalog) for (auto& entry : catalog->entries) if (entry.enabled) choices.push_back({entry.id, entry.weight});
    if (choices.empty()) for (auto& entry : _registry) choices.push_back({entry.first});
    std::string id = PickWeightedId(choices);
    if (id.empty()) id = _registry[size_t(Random::Range(0, int(_registry.size())))].first;
    return Launch(id, std::move(onFinish));
}

// ---- from the launch to the end ----

void MicroGameManager::PrepareScreen() { if (auto* screens = UIManager::Instance.get()) screens->Prepare(ScreenNames::MicroGame); }

bool MicroGameManager::Launch(const std::string& id, OnFinish onFinish) {
    auto known = std::ranges::find(_registry, id, [](auto& entry) { return entry.first; });
    if (known == _registry.end()) {
        Logger::LogWarning("[MicroGame] Brak zarejestrowanego id '" + id + "'");
        return false;
    }
    if (!CanLaunch()) {
        Logger::LogWarning("[MicroGame] Próba uruchomienia podczas aktywnej mikrogry");
        return false;
    }
    _active = known->second();
    if (!_active) {                                       // the catalogue names a game that doesn't exist: time must not stop for it
        Logger::LogWarning("[MicroGame] there is no built-in game '" + id + "'");
        return false;
    }
    _onFinish = std::move(onFinish);
    _resultSeen = 0;
    if (auto* time = TimeManager::Instance.get()) time->PauseGame(); else Time::timeScale = 0;
    _active->StartGame(Random::Range(0, std::numeric_limits<int>::max()));
    ShowScreen(ScreenNames::MicroGame, std::shared_ptr<const IMicroGame>(_active));
    return true;
}

void MicroGameManager::Update() {
    IRun* run = IRun::Current();
    if (!_active) return;
    if (run && run->State == GameplayState::Paused) return _active->OnHidden();
    for (const Touch& touch : Input::Touches()) {
        if (touch.lost) _active->OnPress(false);
        else if (touch.down && _active->IsMeant(Time::unscaledTime)) _active->OnPress(true);
    }
    if (!_active->IsFinished()) _active->Tick(Time::unscaledDeltaTime);
    else if ((_resultSeen += Time::unscaledDeltaTime) >= resultTime) End();
}

void MicroGameManager::End() {
    auto game = std::exchange(_active, nullptr);          // cleared first: the callback may launch the next game
    auto onFinish = std::exchange(_onFinish, nullptr);
    _endedAt = Time::unscaledTime;
    if (auto* time = TimeManager::Instance.get()) time->ResumeGame(); else Time::timeScale = 1;
    HideScreen(ScreenNames::MicroGame);
    if (onFinish) onFinish(*game);
}

void MicroGameManager::Abandon() {
    if (!_active) return;
    _active->Cancel();
    _onFinish = nullptr;
    End();
}

// ---- the player ----

void MicroGameManager::OnEnable() {
    EventBus::Instance().Subscribe(_heard, this, &MicroGameManager::OnGesture);
    _heard.Add(IRun::OnResult, this, &MicroGameManager::OnRunEnded);
}

void MicroGameManager::OnGesture(const GestureEvent& gesture) {
    if (!_active || !_active->IsMeant(gesture.began)) return;
    if (gesture.direction == Vec2{}) _active->OnTap(float(Time::unscaledTime - gesture.began));
    else _active->OnSwipe(gesture.direction);
}

// The run doesn't pause by itself while something else has stopped time.
void MicroGameManager::OnApplicationFocus(bool focused) {
    if (!focused && _active && GameplayManager::Instance) GameplayManager::Instance->PauseGame();
}

void MicroGameManager::OnDestroy() { Abandon(); }
