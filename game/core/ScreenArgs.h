// The argument with which a screen is shown: nothing, a text, a callback or a record. The screen checks what it is.
//
//     ShowScreen("Loading", "MainMenu");        void LoadingScreen::OnOpen(const ScreenArgs& args) { if (auto* scene = args.As<std::string>()) ... }
//
// However they were written, texts arrive as std::string and callbacks without arguments as std::function<void()>, also in tuples,
// where nullptr becomes an empty callback.
#pragma once
#include <any>
#include <functional>
#include <string>
#include <string_view>
#include <tuple>

class ScreenArgs {
public:
    ScreenArgs() = default;
    ScreenArgs(std::nullptr_t) {}
    ScreenArgs(std::any value) : _value(std::move(value)) {}
    template <class T> requires(!std::is_same_v<std::remove_cvref_t<T>, ScreenArgs> && !std::is_same_v<std::remove_cvref_t<T>, std::any>)
    ScreenArgs(T&& value) : _value(Plain(std::forward<T>(value))) {}

    template <class T> const T* As() const { return std::any_cast<T>(&_value); }   // nullptr when it is something else
    explicit operator bool() const { return _value.has_value(); }

private:
    template <class T> struct IsTuple : std::false_type {};
    template <class... T> struct IsTuple<std::tuple<T...>> : std::true_type {};

    template <class T> static auto Plain(T&& value) {
        using Value = std::remove_cvref_t<T>;
        if constexpr (std::is_null_pointer_v<Value>) return std::function<void()>();
        else if constexpr (std::is_convertible_v<T, std::string_view>) return std::string(std::string_view(value));
        else if constexpr (std::is_invocable_v<Value&>) return std::function<void()>(std::forward<T>(value));
        else if constexpr (IsTuple<Value>::value) return std::apply([](auto&... each) { return std::make_tuple(Plain(each)...); }, value);
        else return Value(std::forward<T>(value));
    }
    std::any _value;
};
