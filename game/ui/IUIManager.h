// Screens by name, for code that shouldn't know how they are made.
//
//     screens->Show("Continue", offer);      screens->Show("Loading", "Gameplay");      screens->Show("CountDown", [this] { Go(); });
#pragma once
#include <any>
#include <concepts>
#include <functional>
#include <string>

// What a screen is shown with: nothing, a text, a callback or a record. The screen tests what it got.
class ScreenArgs {
public:
    ScreenArgs() = default;
    ScreenArgs(const char* text) : _value(std::string(text)) {}
    template <class T> requires(!std::same_as<std::remove_cvref_t<T>, ScreenArgs>) ScreenArgs(T&& value) {
        if constexpr (std::invocable<T&>) _value = std::function<void()>(std::forward<T>(value));
        else _value = std::forward<T>(value);
    }
    template <class T> const T* As() const { return std::any_cast<T>(&_value); }   // nullptr when it is something else
    explicit operator bool() const { return _value.has_value(); }
private:
    std::any _value;
};

class IUIManager {
public:
    virtual ~IUIManager() = default;
    virtual void Show(const std::string& screenId, const ScreenArgs& args = {}) = 0;
    virtual void Hide(const std::string& screenId) = 0;
    virtual bool HasScreen(const std::string& screenId) const = 0;   // whether there is one to show
};
