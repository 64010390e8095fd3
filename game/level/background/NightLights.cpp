#include "game/level/background/NightLights.h"
#include "engine/base/time.h"
#include "engine/draw/light.h"
#include "engine/physics/physics.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/core/layers.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelSegment.h"
#include "game/level/ScrollService.h"

namespace {
constexpr size_t MostDangers = 32;                        // the most that are in reach at once
constexpr float Behind = 8, Ahead = 24, Height = 14;      // units around the player in which dangers are lit
constexpr float Highest = 2.5f;                           // something tall is lit at most this many units above the player
constexpr float FlickerTime = 0.12f;                      // seconds until a light burns steadily
constexpr float Dim = 0.35f;                              // the brightness in the middle of the flicker
constexpr float Close = 2.5f;                             // units between dangers that share their light
constexpr float Slowest = 1;                              // units per second
}

void NightLights::LateUpdate() {
    auto* run = IRun::Current();
    auto* player = run ? run->GetPlayer() : nullptr;
    auto* level = LevelGenerator::Instance.get();
    if (!player || !level || !dangerLight) return;
    const Vec3 place = player->GetBodyCenter();
    if (lamp) lamp->gameObject->SetPosition(place);

    _reachBefore = _reach;
    _reach = std::max(_reach, ScrolledDistance() + run->PlayerTargetX + (warning + FlickerTime) * WorldSpeed());
    _lit.clear();
    std::array<Ref<Collider>, MostDangers> found;
    const int count = OverlapBox(place.xy() + Vec2{(Ahead - Behind) / 2, 0}, {Ahead + Behind, Height}, DangerousLayers(), found, Triggers::Include);
    for (auto& danger : std::span(found).first(std::min(size_t(count), MostDangers))) {
        const Bounds box = danger->WorldBounds();
        Notice(box.min.x, box.max.x, Clamp(place.y + Highest, box.min.y, box.max.y));
    }
    for (auto& piece : level->SpawnedSegments())
        if (piece.segment) for (auto& hole : piece.segment->gaps) {
            const Vec3 middle = hole.GetWorldCenter(*piece.segment);
            Notice(middle.x - hole.Width() / 2, middle.x + hole.Width() / 2, middle.y);
        }

    for (size_t i = 0; i < std::max(_lit.size(), _lights.size()); i++) {
        if (i == _lights.size()) _lights.push_back(Instantiate(dangerLight.get(), gameObject)->GetComponent<Light>());
        _lights[i]->gameObject->SetActive(i < _lit.size());
        if (i < _lit.size()) Shine(*_lights[i], _lit[i]);
    }
}

void NightLights::Notice(float left, float right, float height) {
    const float secondsLit = (_reach - ScrolledDistance() - left) / std::max(WorldSpeed(), Slowest);
    if (secondsLit <= 0 || right < IRun::Current()->PlayerTargetX - Behind) return;
    _lit.push_back({left, right, height, secondsLit});
    if (ScrolledDistance() + left >= _reachBefore) PlaySfx(sound.get());
}

void NightLights::Shine(Light& light, const Danger& danger) const {
    const Light& usual = *dangerLight->Get<Light>();
    const float halfWidth = (danger.right - danger.left) / 2, flicker = danger.secondsLit / FlickerTime;
    const auto crowd = std::ranges::count_if(_lit, [&](auto& other) { return std::abs(other.left - danger.left) < Close; });
    light.gameObject->SetPosition({danger.left + halfWidth, danger.height, 0});
    light.innerRadius = usual.innerRadius + halfWidth;
    light.outerRadius = usual.outerRadius + halfWidth;
    light.intensity = usual.intensity * (flicker > 0.3f && flicker < 0.7f ? Dim : 1) / float(crowd);
}

COMPONENT(NightLights)
void NightLights::Describe(Fields& f) { FIELDS(warning, lamp, dangerLight, sound); }
