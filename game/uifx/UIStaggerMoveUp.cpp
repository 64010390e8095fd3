// Lets things on the canvas rise, appear and vanish one after the other, again and again.
#include "engine/base/curve.h"
#include "game/core/Tween.h"
#include "game/uifx/MoveScaleFade.h"

class UIStaggerMoveUp final : public Component {
public:
    Ref<GameObject> container;                            // its children are the items. Without it, the items are those that are named
    std::vector<Ref<GameObject>> items;
    Vec2 moveBy{0, 120};
    float itemDuration = 0.4f, startInterval = 0.2f;      // seconds; between the start of one and the next
    Curve curve;                                          // the curve of place and size
    bool useUnscaledTime = true;
    Vec2 scaleFrom{0.8f, 0.8f}, scaleTo{1, 1};
    float fromAlpha = 0, toAlpha = 1;
    bool fadeInOut = true;                                // appears at the start and vanishes at the end of its way, for these parts of it
    float fadeInPortion = 0.2f, fadeOutPortion = 0.2f;
    bool loop = true;
    float cycleDelay = 0.5f;

    void Play() {
        StopAllRoutines();
        if (!items.empty()) StartRoutine(PlayLoop());
    }
    void Stop() { StopAllRoutines(); }

    void OnEnable() override {
        if (container) items.assign(container->Children().begin(), container->Children().end());
        std::erase(items, nullptr);
        _startPositions.clear();
        for (auto& item : items) _startPositions.push_back(RectTransform::Need(item.get())->AnchoredPosition());
        Hide();
        Play();
    }
    void OnDisable() override { Stop(); Hide(); }
    void Describe(Fields& f) {
        FIELDS(container, items, moveBy, itemDuration, startInterval, curve, useUnscaledTime, scaleFrom, scaleTo, fromAlpha, toAlpha, fadeInOut,
               fadeInPortion, fadeOutPortion, loop, cycleDelay);
    }

private:
    MoveScaleFade AtRest(size_t i) const { return {_startPositions[i], scaleFrom, Clamp01(fromAlpha)}; }
    void Hide() { for (size_t i = 0; i < items.size(); i++) if (items[i]) AtRest(i).Show(items[i].get()); }

    float Alpha(float t) const {
        if (!fadeInOut) return Lerp(fromAlpha, toAlpha, Along(curve, t));
        if (t < fadeInPortion) return Lerp(fromAlpha, 1.f, t / fadeInPortion);
        return fadeOutPortion > 0 ? Clamp01((1 - t) / fadeOutPortion) : 1;
    }

    Routine AnimateItem(size_t i) {
        const MoveScaleFade from = AtRest(i), to{from.place + moveBy, scaleTo, fadeInOut ? 0 : toAlpha};
        auto step = [&](float t) {
            if (!items[i]) return false;                  // it is gone by now
            MoveScaleFade now = Lerp(from, to, Along(curve, Clamp01(t)));
            now.alpha = Alpha(Clamp01(t));
            now.Show(items[i].get());
            return true;
        };
        step(0);
        co_await TweenSteps(std::max(itemDuration, ShortestWay), step, useUnscaledTime);
        if (items[i]) to.Show(items[i].get());
    }

    Routine PlayLoop() {
        auto nothing = [](float) {};
        do {
            for (size_t i = 0; i < items.size(); i++) {
                if (items[i]) StartRoutine(AnimateItem(i));
                co_await TweenSteps(startInterval, nothing, useUnscaledTime);
            }
            co_await TweenSteps(itemDuration + Rest, nothing, useUnscaledTime);
            Hide();
            co_await TweenSteps(cycleDelay, nothing, useUnscaledTime);
        } while (loop);
    }

    static constexpr float ShortestWay = 0.01f, Rest = 0.1f;   // seconds
    std::vector<Vec2> _startPositions;
};
COMPONENT(UIStaggerMoveUp)
