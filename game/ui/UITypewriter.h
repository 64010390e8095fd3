// Shows the text of its object letter by letter.
#pragma once
#include "engine/scene/object.h"
#include <functional>

class Text;

class UITypewriter final : public Component {
public:
    float charactersPerSecond = 60;                       // at least 1
    float startDelay = 0;
    bool useUnscaledTime = true;

    void Play(const std::string& text, std::function<void()> onComplete = {});
    void StopAndComplete();                               // the whole text at once, without calling back
    bool IsPlaying() const { return bool(_routine); }

    void Awake() override;
    void OnDisable() override { StopAndComplete(); }
    void Describe(Fields& f);
private:
    Routine Reveal(std::function<void()> onComplete);
    Ref<Text> _text;
    RoutineHandle _routine;
    std::string _targetText;
};
