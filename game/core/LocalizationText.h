// Fills the Text on its object from a key, with arguments or in the plural, and updates it whenever the language changes.
// Without arguments or plurals, set Text::key instead.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/calls.h"
#include <functional>
#include <optional>
#include <tuple>

class Text;

class LocalizationText final : public Component {
public:
    std::string key;
    bool usePlural = false;
    int pluralCount = 0;
    Ref<Text> tmpText;                                    // without: the one on the same object

    void SetKey(const std::string& newKey, bool refreshNow = true);
    template <class... Args> void SetArgs(const Args&... args);   // the arguments take the place of {0}, {1} ... in the text
    void SetPluralCount(int count);
    const std::string& GetKey() const { return key; }
    bool HasKey() const { return !key.empty(); }
    void Refresh();

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f);
private:
    template <class T> static auto Kept(const T& v) {     // texts are copied, as the argument may not live as long
        if constexpr (std::is_convertible_v<T, std::string_view>) return std::string(std::string_view(v));
        else return v;
    }
    void SetFormat(std::function<std::string(const std::string& text)> format);
    bool TrySubscribe();
    Routine WaitForManager();

    Subscriptions _heard;
    std::function<std::string(const std::string& text)> _format;   // inserts the arguments
    std::optional<std::string> lastAppliedValue;
};

template <class... Args> void LocalizationText::SetArgs(const Args&... args) {
    if constexpr (sizeof...(Args) == 0) return SetFormat({});
    else SetFormat([kept = std::make_tuple(Kept(args)...)](const std::string& text) {
        return std::apply([&](const auto&... each) { return FillIn(text, each...); }, kept);
    });
}
