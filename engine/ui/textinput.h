// A line of text that the player writes: with keys, or on a phone with the keyboard on the screen.
#pragma once
#include "engine/ui/controls.h"

class Text;

class TextInput final : public Control, public IClickHandler {
public:
    Ref<Text> textComponent;                              // it moves along when it is too long: a ClipRect around it hides the rest
    Ref<Graphic> placeholder;                             // seen while nothing is written
    Ref<Graphic> caret;                                   // inside the text, anchored to its left
    int characterLimit = 0;                               // 0 means that there is no limit
    Event<const std::string&> onValueChanged, onEndEdit;
    const std::string& GetText() const { return text; }
    void SetText(const std::string& t, bool notify = true);   // puts the caret at the end of the text
    int Caret() const { return _caret; }                  // the number of the character before which the caret stands
    void SetCaret(int character);

    void Activate();                                      // the keyboard writes here
    void Deactivate();                                    // raises onEndEdit
    bool IsFocused() const { return _focused; }

    bool CanClick() const override { return IsInteractable(); }
    void OnPointerClick(const PointerEvent& e) override;  // moves the caret to the touched place
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void Describe(Fields& f);
private:
    bool Write(std::string_view typed);                   // Write and Erase change the text at the caret, and return whether they did
    bool Erase(int character);
    bool Take(const std::string& key);
    void Show();
    void KeepCaretInSight();

    std::string text;
    int _caret = 0;
    double _caretMoved = 0;                               // when the caret last moved. It is visible at first, then blinks
    float _scrolled = 0;                                  // how far the text is moved to the right
    bool _focused = false;
    static inline Ref<TextInput> focus;                   // the one that the keyboard writes to
};
