// Plays pictures one after the other, as a flip-book. All animators share one clock, each with its own offset.
#pragma once
#include "engine/draw/sprite.h"

class SimpleSpriteAnimator final : public Component {
public:
    std::vector<Ref<Sprite>> frames;
    float framesPerSecond = 12;
    bool loop = true;                                     // off: it holds the last one
    bool playOnEnable = true;
    bool randomStartFrame = true;                         // it keeps equal things from looking alike

    void Play();                                          // shows the first picture, until the shared clock selects another one
    void Stop() { _isPlaying = false; }
    void SetFrames(std::vector<Ref<Sprite>> newFrames);
    void SetFPS(float fps) { framesPerSecond = fps; }

    void Awake() override;
    void OnEnable() override { if (playOnEnable) Play(); }
    void Update() override;
    void OnDisable() override { Stop(); }
    void Describe(Fields& f);
private:
    float FrameDuration() const;
    void Show();
    Ref<SpriteRenderer> _spriteRenderer;
    int _currentFrame = 0;
    bool _isPlaying = false;
    float _timeOffset = 0;                                // seconds
};
