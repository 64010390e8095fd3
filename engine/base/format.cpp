#include "engine/base/format.h"
#include <algorithm>
#include <charconv>
#include <cmath>

namespace {
constexpr int MaxDigits = 99;

struct Piece {                                            // one piece of the format, such as "{1,5:F1}"
    size_t index = 0;
    int width = 0;                                        // negative: padded on the right
    std::string_view form;
};

[[noreturn]] void Malformed(std::string_view form, const char* why) { throw FormatError("the format '" + std::string(form) + "' " + why); }

// Cuts a whole number off the front.
bool CutNumber(std::string_view& s, int& number) {
    auto [end, error] = std::from_chars(s.data(), s.data() + s.size(), number);
    if (error != std::errc() || s[0] == '-') return false;
    s.remove_prefix(size_t(end - s.data()));
    return true;
}

Piece ParsePiece(std::string_view inside) {
    Piece p;
    std::string_view rest = inside;
    int number = 0;
    if (!CutNumber(rest, number)) Malformed(inside, "doesn't begin with the number of an argument");
    p.index = size_t(number);
    if (rest.starts_with(',')) {
        rest.remove_prefix(1);
        bool right = rest.starts_with('-');
        if (right) rest.remove_prefix(1);
        if (!CutNumber(rest, number) || number > 10000) Malformed(inside, "has no sensible width after its comma");
        p.width = right ? -number : number;
    }
    if (rest.starts_with(':')) p.form = rest.substr(1);
    else if (!rest.empty()) Malformed(inside, "goes on after the number of its argument");
    return p;
}

// The absolute value with a fixed number of decimals.
std::string Fixed(double value, int decimals) {
    char text[MaxDigits + 330];                           // the largest double has 309 digits
    return std::string(text, std::to_chars(text, text + sizeof text, std::abs(value), std::chars_format::fixed, decimals).ptr);
}

std::string Grouped(std::string digits) {                 // 1234.5 becomes 1,234.5
    for (long i = long(std::min(digits.find('.'), digits.size())) - 3; i > 0; i -= 3) digits.insert(size_t(i), 1, ',');
    return digits;
}

std::string Signed(bool negative, std::string digits) {   // what rounds to zero has no sign
    return negative && digits.find_first_of("123456789") != digits.npos ? "-" + digits : digits;
}

// "0.##": a 0 is always written, a # only when something stands there.
std::string Patterned(double value, std::string_view pattern) {
    size_t point = std::min(pattern.find('.'), pattern.size());
    std::string_view before = pattern.substr(0, point), after = pattern.substr(std::min(point + 1, pattern.size()));
    if (pattern.find_first_not_of("0#.,") != pattern.npos || after.find_first_not_of("0#") != after.npos) Malformed(pattern, "is not known for a number");
    std::string digits = Fixed(value, int(after.size()));
    size_t always = after.find_last_of('0') + 1;          // 0 when there is none
    if (!after.empty()) {
        size_t keep = digits.size() - after.size() + always;
        while (digits.size() > keep && digits.back() == '0') digits.pop_back();
        if (digits.back() == '.') digits.pop_back();
    }
    size_t whole = std::min(digits.find('.'), digits.size()), least = size_t(std::count(before.begin(), before.end(), '0'));
    if (whole < least) digits.insert(0, least - whole, '0');
    if (least == 0 && digits.starts_with('0')) digits.erase(0, 1);
    if (before.find(',') != before.npos) digits = Grouped(digits);
    return Signed(value < 0, digits);
}

std::string Number(const FormatArg& arg, std::string_view form) {
    bool isWhole = arg.kind == FormatArg::Whole;
    double value = isWhole ? double(arg.whole) : arg.real;
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    if (form.empty()) {
        char text[32];
        char* end = isWhole ? std::to_chars(text, text + sizeof text, arg.whole).ptr
                  : arg.kind == FormatArg::Float ? std::to_chars(text, text + sizeof text, float(value)).ptr
                  : std::to_chars(text, text + sizeof text, value).ptr;
        return std::string(text, end);
    }
    char letter = char(form[0] & ~32);                    // in upper case
    if (letter < 'A' || letter > 'Z') return Patterned(value, form);
    std::string_view rest = form.substr(1);
    int digits = letter == 'D' ? 0 : 2;
    if ((!rest.empty() && !CutNumber(rest, digits)) || !rest.empty() || digits > MaxDigits) Malformed(form, "is not known for a number");
    switch (letter) {
        case 'D': {
            if (!isWhole) Malformed(form, "is for whole numbers only");
            std::string out = std::to_string(arg.whole);
            size_t sign = arg.whole < 0, wanted = size_t(digits) + sign;
            if (out.size() < wanted) out.insert(sign, wanted - out.size(), '0');
            return out;
        }
        case 'F': return Signed(value < 0, Fixed(value, digits));
        case 'N': return Signed(value < 0, Grouped(Fixed(value, digits)));
        case 'P': return Signed(value < 0, Grouped(Fixed(value * 100, digits)) + "%");
    }
    Malformed(form, "is not known for a number");
}

std::string InMarks(const NumberMarks& marks, std::string_view number) {   // a number in the fixed locale
    const auto digits = std::ranges::count_if(number.substr(0, number.find('.')), [](char c) { return c >= '0' && c <= '9'; });
    std::string out;
    for (char c : number) {
        if (c == '.') out += marks.point;
        else if (c != ',') out += c;
        else if (digits >= marks.groupedFrom) out += marks.thousands;
    }
    return out;
}

std::string DateText(const std::tm& date, std::string_view form) {
    if (form.empty()) form = "yyyy-MM-dd HH:mm:ss";
    std::string out;
    while (!form.empty()) {
        size_t n = std::min(form.find_first_not_of(form[0]), form.size());
        int value = -1;
        switch (form[0]) {
            case 'y': value = date.tm_year + 1900; break;
            case 'M': value = date.tm_mon + 1; break;
            case 'd': value = date.tm_mday; break;
            case 'H': value = date.tm_hour; break;
            case 'm': value = date.tm_min; break;
            case 's': value = date.tm_sec; break;
        }
        if (value >= 0) {
            if (n != (form[0] == 'y' ? 4 : 2)) Malformed(form, "is not known for a date");
            std::string digits = std::to_string(value);
            out.append(n - std::min(n, digits.size()), '0') += digits;
        } else if (std::isalpha(static_cast<unsigned char>(form[0]))) Malformed(form, "is not known for a date");
        else out += form.substr(0, n);
        form.remove_prefix(n);
    }
    return out;
}

std::string ArgText(const FormatArg& arg, std::string_view form, const NumberMarks& marks) {
    switch (arg.kind) {                                   // texts have no forms, so one is ignored
        case FormatArg::Bool: return arg.whole ? "True" : "False";
        case FormatArg::Letter: return std::string(1, char(arg.whole));
        case FormatArg::Text: return std::string(arg.text);
        case FormatArg::Date: return DateText(*arg.date, form);
        default: return InMarks(marks, Number(arg, form));
    }
}
}

std::string FormatList(std::string_view format, std::initializer_list<FormatArg> args, const NumberMarks& marks) {
    std::string out;
    for (size_t i = 0; i < format.size(); i++) {
        char c = format[i];
        if (c != '{' && c != '}') { out += c; continue; }
        if (i + 1 < format.size() && format[i + 1] == c) { out += c; i++; continue; }
        size_t end = c == '{' ? format.find('}', i) : format.npos;
        if (end == format.npos) Malformed(format, "has a brace without its partner");
        Piece piece = ParsePiece(format.substr(i + 1, end - i - 1));
        if (piece.index >= args.size()) Malformed(format, "names more arguments than there are");
        std::string text = ArgText(args.begin()[piece.index], piece.form, marks);
        size_t letters = size_t(std::ranges::count_if(text, [](char b) { return (b & 0xC0) != 0x80; }));   // counts the characters, which may have several bytes in UTF-8
        size_t width = size_t(std::abs(piece.width)), padding = width - std::min(width, letters);
        if (piece.width > 0) out.append(padding, ' ');
        out += text;
        if (piece.width < 0) out.append(padding, ' ');
        i = end;
    }
    return out;
}
