#include "game/uifx/CurrencyRewardSequence.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/draw/particles.h"
#include "engine/ui/text.h"
#include "game/ui/AnimHelper.h"
#include "game/uifx/CurrencyFX.h"

namespace {
constexpr float FlightScale = 0.6f, SmallestScale = 0.01f, SmallestCoin = 0.05f;
constexpr float ArrivalSpread = 8;                        // canvas units, as the coins don't all hit the same point
constexpr float ArcSpread = 0.3f;                         // the part of the arc's height by which it varies
constexpr float ShortestFlight = 0.1f, FlightEarlier = -0.15f, FlightLater = 0.1f;
constexpr float Afterglow = 0.05f;
constexpr float TextRise = 40, TextScaleFrom = 0.9f, TextScaleTo = 1.1f, ShortestText = 0.2f;
constexpr Vec2 TextSize{300, 120};
constexpr float BurstAfterglow = 0.5f;

float EaseOut(float t) { return 1 - (1 - t) * (1 - t); }

// Up and back down within the duration: 0 to 1 to 0.
float Swell(float time, float duration) { return duration > 0 ? std::sin(Clamp01(time / duration) * Pi) : 0; }

Vec2 Bezier(const Vec2 (&p)[4], float t) {
    float s = 1 - t;
    return p[0] * (s * s * s) + p[1] * (3 * s * s * t) + p[2] * (3 * s * t * t) + p[3] * (t * t * t);
}

// Counters that are being punched, and their normal size. Several punches at once share it, so that they don't add up.
struct Punched { Ref<RectTransform> target; Vec3 rest; int count; };
std::vector<Punched> punched;

Punched& PunchOf(const Ref<RectTransform>& target) {
    std::erase_if(punched, [](auto& p) { return !p.target || !p.count; });
    for (Punched& p : punched) if (p.target == target) return p;
    return punched.emplace_back(Punched{target, target->gameObject->LocalScale(), 0});
}
}

ASSET(CurrencyRewardSequenceConfigSO)
void CurrencyRewardSequenceConfigSO::Describe(Fields& f) {
    FIELDS(coinSize, coinScale, coinColor, coinSprite, spawnInterval, flyDuration, targetPunchScale, targetPunchDuration, unscaledTime,
           arcHeight, spawnRadius, flightCurve, scaleCurve, alphaCurve, enableSpin, startRotationRange, spinSpeedRange, arrivalPop,
           arrivalPopScale, arrivalPopDuration, sourceBurst, targetBurst, showFloatingText, floatingTextFont, floatingTextColor,
           floatingTextOffset, floatingTextDuration, floatingTextFontSize, minVisualCoins, maxVisualCoins, linearCap, logBase, logMultiplier);
}

int CurrencyRewardSequenceConfigSO::ComputeVisualCount(int awarded) const {
    if (awarded <= 0) return 0;
    float more = float(std::log(double(awarded) + 1) / std::log(double(logBase)));
    int count = RoundHalfEven(std::min(linearCap, float(awarded)) + logMultiplier * more);
    return count < minVisualCoins ? minVisualCoins : std::min(count, maxVisualCoins);
}

COMPONENT(CurrencyRewardSequence)

void CurrencyRewardSequence::Play(Vec2 sourceOnScreen, RectTransform* target, int awardedCoins, Sprite* sprite,
                                  CurrencyRewardSequenceConfigSO* config, std::function<void()> onComplete) {
    _onComplete = std::move(onComplete);
    _config = config;
    _target = target;
    _sprite = sprite ? sprite : config->coinSprite.get();
    _time = 0;
    _arrived = false;
    raycastTarget = false;
    Transform()->ScreenToLocal(sourceOnScreen, _source);
    Transform()->ScreenToLocal(target->ScreenPoint(), _destination);

    const auto& c = *config;
    _coins.clear();
    for (int i = 0, count = c.ComputeVisualCount(awardedCoins); i < count; i++) {
        Vec2 from = _source + (c.spawnRadius > 0 ? Random::InsideUnitCircle() * c.spawnRadius : Vec2{});
        Vec2 to = _destination + Random::InsideUnitCircle() * ArrivalSpread, middle = (from + to) / 2;
        float height = c.arcHeight + Random::Range(-ArcSpread, ArcSpread) * c.arcHeight;
        Coin coin{.start = c.spawnInterval * float(i),
                  .duration = std::max(ShortestFlight, c.flyDuration + Random::Range(FlightEarlier, FlightLater)),
                  .path = {from, (from + middle) / 2 + Vec2{0, height}, (to + middle) / 2 + Vec2{0, height / 2}, to}};
        if (c.enableSpin) {
            coin.rotation = Random::Range(c.startRotationRange.x, c.startRotationRange.y);
            coin.spin = Random::Range(c.spinSpeedRange.x, c.spinSpeedRange.y);
        }
        _coins.push_back(coin);
    }
    _arrival = c.spawnInterval * float(_coins.size()) + c.flyDuration + Afterglow + (c.arrivalPop ? c.arrivalPopDuration : 0);

    Burst(c.sourceBurst, _source);
    if (c.showFloatingText) {
        if (!_label) _label = (new GameObject("CoinFloatText", gameObject))->AddComponent<Text>();
        _label->text = "+" + std::to_string(awardedCoins);
        _label->font = c.floatingTextFont;
        _label->size = float(c.floatingTextFontSize);
        _label->align = Align::Center;
        _label->raycastTarget = false;
        _label->Transform()->SetSize(TextSize);
    }
    if (_label) _label->gameObject->SetActive(c.showFloatingText);
    AnimateText();
}

void CurrencyRewardSequence::Update() {
    _time += _config->unscaledTime ? Time::unscaledDeltaTime : Time::deltaTime;
    AnimateText();
    if (_time >= _arrival && !std::exchange(_arrived, true)) {
        _coins.clear();
        if (_target && _config->targetPunchScale != 1) {
            PunchOf(_target).count++;
            _punching = true;
        }
        Burst(_config->targetBurst, _destination);
        Complete();
    }
    if (_punching) PunchTarget();
    if (_arrived && !_punching && !(_label && _label->gameObject->ActiveSelf())) gameObject->SetActive(false);
}

void CurrencyRewardSequence::OnDisable() {
    if (_punching) EndPunch();
    Complete();
}

void CurrencyRewardSequence::Complete() {
    if (auto done = std::exchange(_onComplete, nullptr)) done();
}

// ---- what is seen ----

CurrencyRewardSequence::Pose CurrencyRewardSequence::PoseOf(const Coin& coin) const {
    const auto& c = *_config;
    float flown = _time - coin.start;
    if (flown <= 0) return {.at = coin.path[0]};
    float part = Clamp01(flown / coin.duration), eased = c.flightCurve.Empty() ? EaseOut(part) : Clamp01(c.flightCurve.Evaluate(part));
    Pose pose{.at = Bezier(coin.path, eased),
              .scale = FlightScale * std::max(SmallestScale, c.scaleCurve.Empty() ? Lerp(0.6f, 1.f, part) : c.scaleCurve.Evaluate(part)),
              .alpha = c.alphaCurve.Empty() ? Lerp(1.f, 0.8f, part) : c.alphaCurve.Evaluate(part),
              .angle = coin.rotation + coin.spin * std::min(flown, coin.duration)};
    if (part < 1) return pose;

    float popped = flown - coin.duration;
    if (!c.arrivalPop || popped >= c.arrivalPopDuration) pose.alpha = 0;
    pose.scale = FlightScale * std::max(1.f, c.targetPunchScale) * Lerp(1.f, c.arrivalPopScale, Swell(popped, c.arrivalPopDuration));
    return pose;
}

void CurrencyRewardSequence::Build(FlatMesh& mesh, const PixelGrid&) {
    Vec2 size = _config ? _config->coinSize * std::max(_config->coinScale, SmallestCoin) : Vec2{};
    for (const Coin& coin : _coins) {
        Pose pose = PoseOf(coin);
        Color color = _config->coinColor;
        color.a *= pose.alpha;
        if (color.a <= 0) continue;
        size_t first = mesh.vertices.size();
        Rect area{-size.x / 2, -size.y / 2, size.x, size.y};
        if (_sprite) AddSprite(mesh, *_sprite, area, {}, color); else mesh.AddQuad(nullptr, area, {0, 0, 1, 1}, color);
        float angle = pose.angle * Pi / 180, along = std::cos(angle) * pose.scale, across = std::sin(angle) * pose.scale;
        for (size_t i = first; i < mesh.vertices.size(); i++) {
            Vec3& p = mesh.vertices[i].position;
            p = {pose.at.x + p.x * along - p.y * across, pose.at.y + p.x * across + p.y * along, p.z};
        }
    }
}

void CurrencyRewardSequence::AnimateText() {
    if (!_label || !_label->gameObject->ActiveSelf()) return;
    float duration = std::max(ShortestText, _config->floatingTextDuration), part = EaseOut(Clamp01(_time / duration));
    float scale = Lerp(TextScaleFrom, TextScaleTo, part);
    _label->Transform()->SetAnchoredPosition(_source + _config->floatingTextOffset + Vec2{0, TextRise * part});
    _label->gameObject->SetLocalScale({scale, scale, scale});
    _label->color = _config->floatingTextColor;
    _label->color.a *= 1 - part;
    if (_time >= duration) _label->gameObject->SetActive(false);
}

void CurrencyRewardSequence::PunchTarget() {
    float time = _time - _arrival;
    if (!_target || time >= _config->targetPunchDuration) return EndPunch();
    _target->gameObject->SetLocalScale(PunchOf(_target).rest * Lerp(1.f, _config->targetPunchScale, Swell(time, _config->targetPunchDuration)));
}

void CurrencyRewardSequence::EndPunch() {
    _punching = false;
    if (!_target) return;
    Punched& p = PunchOf(_target);
    if (--p.count == 0) _target->gameObject->SetLocalScale(p.rest);
}

void CurrencyRewardSequence::Burst(const Ref<Template>& sparks, Vec2 at) {
    if (!sparks) return;
    GameObject* burst = Instantiate(sparks.get(), gameObject->Parent());
    burst->SetPosition(gameObject->ToWorld({at, 0}));
    float lasts = 0;
    auto play = [&](ParticleSystem& particles) {
        particles.Play(false);
        lasts = std::max(lasts, particles.duration + particles.lifetime.max);
    };
    ForEachInChildren<ParticleSystem>(*burst, play);
    lasts += BurstAfterglow;
    if (!_config->unscaledTime) return Destroy(burst, lasts);
    AnimHelper::Delay(CurrencyFX::Instance.get(), lasts, [burst = Ref(burst)] { Destroy(burst.get()); });   // the flight itself ends earlier
}
