// Shows one of several texts. A tap opens the list of all, above everything else on the canvas.
#pragma once
#include "engine/ui/controls.h"

class Text;

class Dropdown final : public Control, public IClickHandler {
public:
    Ref<Text> caption;                                    // shows the chosen text
    // The open list: fills the canvas, with a button that closes it, and in it a ScrollArea with a Column for the options. That
    // area is placed beside the dropdown, as wide as it, and as high as its options or the space there.
    Ref<Template> listTemplate;
    Ref<Template> optionTemplate;                         // a toggle with a text, which is on for the chosen one
    Event<int> onValueChanged;

    const std::vector<std::string>& Options() const { return options; }
    void SetOptions(std::vector<std::string> texts);
    int Value() const { return value; }                   // the number of the chosen one
    void SetValue(int number, bool notify = true);
    void Open();
    void Close();
    bool IsOpen() const { return bool(_list); }

    bool CanClick() const override { return IsInteractable(); }
    void OnPointerClick(const PointerEvent&) override { Open(); }
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void Describe(Fields& f);
private:
    int Fitting(int number) const;                        // clamped to the options
    void Show();
    void PlaceList();
    void Choose(int number);
    std::vector<std::string> options;
    int value = 0;
    Ref<GameObject> _list;
    Ref<ScrollArea> _area;
    std::vector<EventToken> _taps;
};
