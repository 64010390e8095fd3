#include "engine/ui/dropdown.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "engine/ui/textinput.h"
#include "game/core/DebugModifier.h"
#include "game/core/Logger.h"
#include "game/debug/DebugScreenDynamic.h"
#include "game/debug/RowHandler.h"
#include <charconv>

COMPONENT(RowHandler)

GameObject* DebugScreenDynamic::AddRow(const Template* prefab, const std::string& name, float height) {
    GameObject* row = Instantiate(prefab, leftPanelContent->gameObject);
    row->name = name;
    if (height > 0) row->GetOrAddComponent<LayoutElement>()->preferredHeight = height;
    return row;
}

GameObject* DebugScreenDynamic::AddControl(const Ref<Template>& prefab, const char* prefabName, const std::string& name, float height) {
    if (prefab) return AddRow(prefab.get(), name, height);
    Logger::LogError(std::string(prefabName) + " is not assigned!");
    return nullptr;
}

// ---- texts ----

Text* DebugScreenDynamic::AddText(const Template* prefab, const std::string& text) {
    Text* added = AddRow(prefab, text)->GetComponent<Text>();
    added->text = text;
    return added;
}
void DebugScreenDynamic::AddSectionHeader(const std::string& text) { AddText(headerPrefab.get(), text); }
void DebugScreenDynamic::AddLabel(const std::string& text) { AddText(labelPrefab.get(), text)->bold = true; }
Text* DebugScreenDynamic::AddTMPText(const std::string& text) { return AddText(labelPrefab.get(), text); }

Text* DebugScreenDynamic::AddMultiLineText(const std::string& text, float fontSize) {
    Text* added = AddText(multiLinePrefab.get(), text);
    added->size = fontSize;
    return added;
}

void DebugScreenDynamic::AddLiveText(float fontSize, std::string (*say)()) { _liveTexts.push_back({AddMultiLineText(say(), fontSize), say}); }

// ---- controls ----

void DebugScreenDynamic::AddButton(const std::string& text, float height, std::function<void()> action) {
    GameObject* row = AddControl(buttonPrefab, "buttonPrefab", text + "Btn", height);
    if (!row) return;
    SetText(row->GetComponentInChildren<Text>(), text);
    KeepHandler(row, row->GetComponent<Button>()->onClick, std::function([this, action] { Do(action); }));
}

TextInput* DebugScreenDynamic::AddInput(const std::string& placeholder, const std::string& text, float height, std::function<void(const std::string&)> onEndEdit) {
    GameObject* row = AddControl(inputFieldPrefab, "inputFieldPrefab", placeholder + "Input", height);
    if (!row) return nullptr;
    TextInput* input = row->GetComponent<TextInput>();
    SetText(dynamic_cast<Text*>(input->placeholder.get()), placeholder);
    input->SetText(text, false);
    if (onEndEdit) KeepHandler(row, input->onEndEdit, std::function([this, onEndEdit](const std::string& typed) { Do([&] { onEndEdit(typed); }); }));
    return input;
}

void DebugScreenDynamic::AddToggle(const std::string& name, bool value, std::function<void(bool)> action) {
    GameObject* row = AddControl(togglePrefab, "togglePrefab", name + "Toggle");
    if (!row) return;
    Ref<Text> state = row->GetComponentInChildren<Text>();
    Toggle* toggle = row->GetComponent<Toggle>();
    toggle->Set(value, false);
    SetText(state, value ? "true" : "false");
    KeepHandler(row, toggle->onValueChanged, std::function([=, this](bool on) {
        SetText(state, on ? "true" : "false");
        Do([&] { action(on); });
    }));
}

void DebugScreenDynamic::AddSlider(float min, float max, float value, std::function<void(float)> action) {
    GameObject* row = AddControl(sliderPrefab, "sliderPrefab", "Slider");
    if (!row) return;
    Slider* slider = row->GetComponent<Slider>();
    slider->SetRange(min, max);
    slider->SetValue(value, false);
    KeepHandler(row, slider->onValueChanged, std::function([this, action](float now) { Do([&] { action(now); }); }));
}

void DebugScreenDynamic::AddSlider(float min, float max, float value, std::function<std::string(float)> tell, std::function<void(float)> action) {
    auto text = std::make_shared<Ref<Text>>();            // created after the slider, as it stands below it
    AddSlider(min, max, value, [=](float now) {
        (*text)->text = tell(now);
        action(now);
    });
    *text = AddTMPText(tell(value));
}

void DebugScreenDynamic::AddDropdown(const std::string& name, std::vector<std::string> options, int chosen, std::function<void(int)> action) {
    GameObject* row = AddControl(dropdownPrefab, "dropdownPrefab", name + "Dropdown");
    if (!row) return;
    Dropdown* dropdown = row->GetComponent<Dropdown>();
    dropdown->SetOptions(std::move(options));
    dropdown->SetValue(chosen, false);
    KeepHandler(row, dropdown->onValueChanged, std::function([this, action](int now) { Do([&] { action(now); }); }));
}

// ---- editors ----

std::optional<int> DebugScreenDynamic::ParseWhole(const std::string& typed) {
    std::string digits(Trim(typed));
    if (digits.starts_with('+')) digits.erase(0, 1);
    int number;
    auto [stop, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    return error == std::errc() && stop == digits.data() + digits.size() ? std::optional(number) : std::nullopt;
}

void DebugScreenDynamic::RenderDebugField(const std::string& label, const Field& field, const void* value, std::function<void(const void*)> setValue) {
    AddLabel(label);
    switch (field.kind->shape) {
        case Kind::Int:
            AddInput(label, std::to_string(*static_cast<const int*>(value)), 80, [=](const std::string& typed) {
                if (auto number = ParseWhole(typed)) setValue(&*number);
            });
            break;
        case Kind::Float:
            if (std::isfinite(field.max - field.min)) AddSlider(field.min, field.max, *static_cast<const float*>(value), [=](float now) { setValue(&now); });
            else AddInput(label, Format("{0}", *static_cast<const float*>(value)), 80, [=](const std::string& typed) {   // a slider needs two ends
                double number;
                if (!ParseNumber(std::string(Trim(typed)), number)) return;
                const float now = Clamp(float(number), field.min, field.max);
                setValue(&now);
            });
            break;
        case Kind::Bool: AddToggle(label, *static_cast<const bool*>(value), [=](bool now) { setValue(&now); }); break;
        case Kind::Text: AddInput(label, *static_cast<const std::string*>(value), 80, [=](const std::string& typed) { setValue(&typed); }); break;
        default: break;
    }
}

// All speed fields of the run's configuration share the override of the world's speed; other fields have one of their own name, or none.
static std::string OverrideOf(const TypeInfo& type, const std::string& field) {
    return type.name == "GameplayConfigSO" && ToLower(field).find("speed") != field.npos ? "MoveSpeedOverride" : field + "Override";
}

void DebugScreenDynamic::RenderDebugObjectFields(const void* target, const TypeInfo& type) {
    if (!target) return;
    for (const Field& field : type.fields) {
        if (!field.editable) continue;
        const Field* override = TypeInfoOf<DebugModifier>().Find(OverrideOf(type, field.name));
        if (override && override->kind->item != field.kind) override = nullptr;
        auto* store = override ? reinterpret_cast<char*>(&DebugModifier::Instance()) + override->offset : nullptr;
        int asked = -1;
        const void* value = override ? override->kind->resize(store, asked) : nullptr;   // nullptr while it is unset
        if (!value) value = static_cast<const char*>(target) + field.offset;
        RenderDebugField(field.name, field, value, [=](const void* now) {
            int one = 1;
            if (override) CopyValue(override->kind->resize(store, one), now, *field.kind);
        });
    }
}
