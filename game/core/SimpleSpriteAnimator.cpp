#include "game/core/SimpleSpriteAnimator.h"
#include "engine/base/random.h"
#include "engine/base/time.h"

namespace {
constexpr float UsualFrameDuration = 0.083f;              // seconds, if framesPerSecond isn't above 0
float sharedTime = 0;
int64_t lastUpdateFrame = -1;                             // the frame in which sharedTime last advanced
}

void SimpleSpriteAnimator::Awake() {
    if (!_spriteRenderer) _spriteRenderer = GetComponent<SpriteRenderer>();
    if (randomStartFrame && !frames.empty()) _timeOffset = Random::Range(0.f, FrameDuration() * float(frames.size()));
}

float SimpleSpriteAnimator::FrameDuration() const { return framesPerSecond > 0 ? 1 / framesPerSecond : UsualFrameDuration; }

void SimpleSpriteAnimator::Play() {
    if (frames.empty()) return;
    _currentFrame = 0;
    _isPlaying = true;
    Show();
}

void SimpleSpriteAnimator::SetFrames(std::vector<Ref<Sprite>> newFrames) {
    frames = std::move(newFrames);
    _currentFrame = 0;
}

void SimpleSpriteAnimator::Show() { if (_spriteRenderer) _spriteRenderer->sprite = frames[size_t(_currentFrame)]; }

void SimpleSpriteAnimator::Update() {
    if (!_isPlaying || frames.empty()) return;
    if (lastUpdateFrame != Time::frameCount) {
        sharedTime += Time::deltaTime;
        lastUpdateFrame = Time::frameCount;
    }
    int step = int(std::floor((sharedTime + _timeOffset) / FrameDuration())), count = int(frames.size());
    int frame = loop ? step % count : std::min(step, count - 1);
    if (frame == std::exchange(_currentFrame, frame)) return;
    Show();
}

COMPONENT(SimpleSpriteAnimator)
void SimpleSpriteAnimator::Describe(Fields& f) { FIELDS(_spriteRenderer, frames, framesPerSecond, loop, playOnEnable, randomStartFrame); }
