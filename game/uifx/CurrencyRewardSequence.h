// One reward in flight: a burst of coins flies in arcs to a counter, which gives a jump. A single graphic draws all coins.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/assets.h"
#include "engine/ui/graphic.h"
#include <functional>

class Font;
class Sprite;
class Text;

// Lengths are those of the canvas, times are seconds.
class CurrencyRewardSequenceConfigSO final : public Asset {
public:
    Vec2 coinSize{48, 48};
    float coinScale = 1.25f;
    Color coinColor;
    Ref<Sprite> coinSprite;                               // it is used when the caller passes no sprite
    float spawnInterval = 0.035f;                         // from one coin's departure to the next one's
    float flyDuration = 0.6f;
    float targetPunchScale = 1.15f, targetPunchDuration = 0.18f;   // how the counter jumps
    bool unscaledTime = true;
    float arcHeight = 120, spawnRadius = 30;
    Curve flightCurve, scaleCurve, alphaCurve;            // over the flight; without them it slows down, grows and fades a little
    bool enableSpin = true;
    Vec2 startRotationRange{-25, 25}, spinSpeedRange{-360, 360};   // degrees, and degrees a second
    bool arrivalPop = true;
    float arrivalPopScale = 1.35f, arrivalPopDuration = 0.15f;
    Ref<Template> sourceBurst, targetBurst;               // sparks
    bool showFloatingText = true;                         // the amount, above where the coins come from
    Ref<Font> floatingTextFont;
    Color floatingTextColor{1, 0.9f, 0.2f, 1};
    Vec2 floatingTextOffset{0, 60};
    float floatingTextDuration = 0.8f;
    int floatingTextFontSize = 48;
    // How many coins are seen: each one up to `linearCap`, then fewer and fewer.
    int minVisualCoins = 8, maxVisualCoins = 28;
    float linearCap = 12, logBase = 1.8f, logMultiplier = 4;

    int ComputeVisualCount(int awarded) const;
    void Describe(Fields& f);
};

class CurrencyRewardSequence final : public Graphic {
public:
    void Play(Vec2 sourceOnScreen, RectTransform* target, int awardedCoins, Sprite* sprite, CurrencyRewardSequenceConfigSO* config,
              std::function<void()> onComplete);
    void Settle() { gameObject->SetActive(false); }       // ends the flight: see OnDisable

    void Update() override;
    void OnDisable() override;                            // completes the reward, whatever has deactivated the object
    void Build(FlatMesh& mesh, const PixelGrid& grid) override;

private:
    struct Coin { float start, duration; Vec2 path[4]; float rotation, spin; };
    struct Pose { Vec2 at; float scale = 1, alpha = 1, angle = 0; };
    Pose PoseOf(const Coin& coin) const;
    void Complete();                                      // has an effect only once
    void AnimateText();
    void PunchTarget();
    void EndPunch();
    void Burst(const Ref<Template>& sparks, Vec2 at);

    Ref<CurrencyRewardSequenceConfigSO> _config;
    Ref<RectTransform> _target;
    Ref<Sprite> _sprite;
    Ref<Text> _label;                                     // created with the first reward that needs it
    std::function<void()> _onComplete;
    std::vector<Coin> _coins;
    Vec2 _source, _destination;
    float _time = 0, _arrival = 0;                        // _time: seconds since the start. _arrival: when the last coin is there
    bool _arrived = false, _punching = false;
};
