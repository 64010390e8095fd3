// The text formatter, with a fixed locale.
//
//     Format("{0}: {1:F1} s", name, seconds)             {{ and }} stand for braces
//
// Whole numbers take D (digits), all numbers F (decimals), N (with thousands), P (per cent) and patterns of 0, # and a
// point ("0.##", "00"); dates take patterns such as "yyyy-MM-dd HH:mm". {1,5} pads to five characters, {1,-5} on the right.
// Halves round to the even digit. Without a form, floats print the fewest digits that read back to them, and bools True or False.
#pragma once
#include <concepts>
#include <ctime>
#include <initializer_list>
#include <stdexcept>
#include <string>
#include <string_view>

struct FormatError : std::runtime_error { using runtime_error::runtime_error; };

class FormatArg {
public:
    template <std::same_as<bool> B> FormatArg(B v) : kind(Bool), whole(v) {}
    template <std::integral I> requires(!std::same_as<I, bool> && !std::same_as<I, char>) FormatArg(I v) : kind(Whole), whole((long long)v) {}
    FormatArg(char v) : kind(Letter), whole(v) {}
    FormatArg(float v) : kind(Float), real(v) {}
    FormatArg(double v) : kind(Double), real(v) {}
    FormatArg(const char* v) : kind(Text), text(v ? v : "") {}
    FormatArg(std::string_view v) : kind(Text), text(v) {}
    FormatArg(const std::string& v) : kind(Text), text(v) {}
    FormatArg(const std::tm& v) : kind(Date), date(&v) {}

    enum Kind { Bool, Whole, Letter, Float, Double, Text, Date } kind;
    long long whole = 0;
    double real = 0;
    std::string_view text;
    const std::tm* date = nullptr;
};

// How a language writes numbers. By itself: 1,234.5.
struct NumberMarks {
    std::string thousands = ",", point = ".";
    int groupedFrom = 4;                                  // shorter numbers have no thousands mark
};

std::string FormatList(std::string_view format, std::initializer_list<FormatArg> args, const NumberMarks& marks = {});

// Throws FormatError when the format is malformed or names an argument that isn't there.
template <class... Args> std::string Format(std::string_view format, const Args&... args) { return FormatList(format, {FormatArg(args)...}); }

// For texts that a player reads, with the marks of the language. A malformed one comes back as it is.
template <class... Args> std::string FillIn(const NumberMarks& marks, const std::string& text, const Args&... args) {
    try { return FormatList(text, {FormatArg(args)...}, marks); } catch (const FormatError&) { return text; }
}
