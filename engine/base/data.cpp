#include "engine/base/data.h"
#include "engine/base/log.h"
#include <algorithm>
#include <charconv>
#include <cmath>
#include <fast_float/fast_float.h>

static std::vector<std::string>& FileNames() { static auto* names = new std::vector<std::string>; return *names; }
static uint16_t FileNumber(const std::string& name) {
    auto& names = FileNames();
    size_t number = size_t(std::find(names.begin(), names.end(), name) - names.begin());
    if (number == names.size()) names.push_back(name);
    return uint16_t(number);
}

Data::Data() = default;

const Data* Data::Find(std::string_view key) const {
    for (auto& [k, v] : items) if (k == key) return &v;
    return nullptr;
}

bool ParseNumber(const std::string& text, double& to) {
    const char* end = text.data() + text.size();
    const char* from = text.data() + (text.size() > 1 && text[0] == '+');
    auto [stop, error] = fast_float::from_chars(from, end, to);
    return error == std::errc() && stop == end && std::isfinite(to);
}

std::string TextOf(std::initializer_list<float> numbers) {
    std::string out;
    for (float n : numbers) {
        char text[32];
        auto [end, error] = std::to_chars(text, text + sizeof text, n);
        (out += out.empty() ? "[" : " ").append(text, end);
    }
    return out + "]";
}

bool Data::Number(float& to) const {
    double number;
    if (!ParseNumber(text, number)) return false;
    to = float(number);
    return true;
}

bool Data::Numbers(std::span<float> to, size_t least) const {
    if (kind != List || items.size() < least || items.size() > to.size()) return false;
    float number;
    for (auto& [_, item] : items) if (!item.Number(number)) return false;   // `to` stays as it was
    for (size_t i = 0; i < items.size(); i++) items[i].second.Number(to[i]);
    return true;
}

void Data::Overlay(const Data& changes) {
    for (auto& [key, value] : changes.items) {
        auto old = std::find_if(items.begin(), items.end(), [&key = key](auto& i) { return i.first == key; });
        if (old == items.end()) items.emplace_back(key, value);
        else if (value.kind == Word && value.text == "none") items.erase(old);
        else if (old->second.kind == Record && value.kind == Record && value.text.empty()) old->second.Overlay(value);
        else old->second = value;
    }
}

std::string Data::Place() const {
    return (file < FileNames().size() ? FileNames()[file] : "?") + ":" + std::to_string(line);
}

namespace {
class Parser {
public:
    Parser(std::string_view text, uint16_t file, int line, bool later) : _text(text), _line(line), _file(file), _later(later) {}
    Data File() { return Entries('\0'); }
    Data OneValue() { return Value(); }

private:
    static constexpr int MaxDepth = 64;                    // so that no text can overflow the stack
    std::string_view _text;
    size_t _at = 0;
    int _line, _depth = 0;
    uint16_t _file;
    bool _later;                                           // the values of the outermost entries stay unread

    static bool IsBlank(char c) { return c == ' ' || c == ',' || c == '\t' || c == '\r' || !c; }
    static bool EndsWord(char c) { return IsBlank(c) || c == '\n' || c == ':' || c == '{' || c == '}' || c == '[' || c == ']' || c == '"'; }
    [[noreturn]] void Fail(const char* what) { throw DataError(FileNames()[_file] + ":" + std::to_string(_line) + ": " + what); }
    void Enter(int levels = 1) { if ((_depth += levels) > MaxDepth) Fail("this is nested too deeply"); }
    Data New(Data::Kind kind, int line) { Data d; d.kind = kind; d.file = _file; d.line = line; return d; }

    char Peek() {                                          // skips blanks, commas and comments
        for (; _at < _text.size(); _at++) {
            if (_text[_at] == '\n') _line++;
            else if (_text[_at] == '/' && _text.substr(_at, 2) == "//") { while (_at + 1 < _text.size() && _text[_at + 1] != '\n') _at++; }
            else if (!IsBlank(_text[_at])) return _text[_at];
        }
        return '\0';
    }

    std::string NextWord() {
        if (Peek() == '"') return Quoted();
        size_t from = _at;
        SkipWord();
        if (_at == from) Fail("a name or value is expected here");
        return std::string(_text.substr(from, _at - from));
    }

    void SkipWord() { while (_at < _text.size() && !EndsWord(_text[_at])) _at++; }

    std::string Quoted() {
        std::string out;
        for (_at++; _at < _text.size() && _text[_at] != '"'; _at++) {
            if (_text[_at] == '\n') _line++;
            if (_text[_at] == '\\' && _at + 1 < _text.size()) { _at++; out += _text[_at] == 'n' ? '\n' : _text[_at]; }
            else out += _text[_at];
        }
        if (_at++ >= _text.size()) Fail("this text has no closing quote");
        return out;
    }

    Data Value() {
        char c = Peek();
        if (c == '{') { _at++; return Entries('}'); }
        if (c == '[') {
            Enter();
            Data list = New(Data::List, _line);
            for (_at++; Peek() != ']';) {
                if (_at >= _text.size()) Fail("this list has no end");
                list.items.emplace_back("", Value());
            }
            _at++; _depth--;
            return list;
        }
        Data d = New(c == '"' ? Data::Text : Data::Word, _line);
        d.text = NextWord();
        if (d.kind == Data::Word && Peek() == '{') {       // name { changes }
            _at++;
            Data changes = Entries('}');
            changes.text = d.text;
            changes.line = d.line;
            return changes;
        }
        return d;
    }

    Data Unread() {                                        // only finds its end, which is much faster
        const char first = Peek();
        const size_t from = _at;
        Data d = New(Data::Unread, _line);
        if (first == '{' || first == '[') SkipBlock();
        else if (NextWord(); first != '"' && Peek() == '{') SkipBlock();
        d.text = _text.substr(from, _at - from);
        return d;
    }
    void SkipBlock() {
        for (int open = 0;;) {
            const char c = Peek();
            if (_at >= _text.size()) Fail("a closing brace is missing");
            if (c == '"') Quoted();
            else if (!EndsWord(c)) SkipWord();
            else _at++;
            open += (c == '{' || c == '[') - (c == '}' || c == ']');
            if (open == 0) return;
        }
    }

    Data Entries(char end) {
        Enter();
        Data record = New(Data::Record, _line);
        while (Peek() != end) {
            if (_at >= _text.size()) Fail("a closing brace is missing");
            int keyLine = _line;
            bool plain = Peek() != '"';                    // "quoted.keys" stay whole
            std::string key = NextWord();
            int dots = plain ? int(std::ranges::count(key, '.')) : 0;
            Enter(dots);                                   // dots nest like braces
            char c = Peek();
            Data value;
            if (c == ':') _at++;
            if (c == ':' || c == '{' || c == '[') value = _later && !dots ? Unread() : Value();
            else { value = New(Data::Word, keyLine); value.text = "yes"; }   // a name alone: yes, or a component with its defaults
            _depth -= dots;
            Put(record, key, plain, std::move(value));
        }
        _at++; _depth--;
        return record;
    }

    // a.b.c: v means a { b { c: v } }, and adds to an existing a
    void Put(Data& record, std::string& key, bool plain, Data value) {
        auto refuse = [&](const std::string& name, const Data& first) { LogError(value.Place() + ": '" + name + "' stands already at " + first.Place()); };
        Data* into = &record;
        for (size_t dot; plain && (dot = key.find('.')) != key.npos; key.erase(0, dot + 1)) {
            std::string head = key.substr(0, dot);
            auto* next = const_cast<Data*>(into->Find(head));
            if (next) next->Read();
            else next = &into->items.emplace_back(head, New(Data::Record, value.line)).second;
            if (next->kind == Data::Word && next->text == "yes") { next->kind = Data::Record; next->text.clear(); }
            if (next->kind != Data::Record) return refuse(head, *next);
            into = next;
        }
        if (const Data* first = into->Find(key)) return refuse(key, *first);
        into->items.emplace_back(std::move(key), std::move(value));
    }
};
}

Data ParseData(std::string_view text, const std::string& fileName) { return Parser(text, FileNumber(fileName), 1, false).File(); }
Data ParseEntries(std::string_view text, const std::string& fileName) { return Parser(text, FileNumber(fileName), 1, true).File(); }

void Data::Read() { if (kind == Unread) *this = Parser(std::exchange(text, ""), file, line, false).OneValue(); }
void Data::ReadEntries() { if (kind == Unread) *this = Parser(std::exchange(text, ""), file, line, true).OneValue(); }
