// The values that scripts can use: numbers, words, fields of components and objects, and sums of these.
#pragma once
#include "engine/scene/component.h"
#include <map>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// A step that failed or has wrong arguments.
struct StepFailed : std::runtime_error { using runtime_error::runtime_error; };

class Value {
public:
    Value(double number = 0) : _number(number) {}
    Value(std::string word) : _word(std::move(word)), _isWord(true) {}
    Value(const char* word) : Value(std::string(word)) {}
    double Number() const;                                // throws StepFailed for a word
    std::string Text() const;
    bool IsWord() const { return _isWord; }
    bool Holds(std::string_view comparison, const Value& other) const;   // = != < <= > >=
private:
    double _number = 0;
    std::string _word;
    bool _isWord = false;
};

using Words = std::span<const std::string>;
using Names = std::map<std::string, Value>;               // set by `let`

std::string Unquoted(const std::string& word);           // without its quotes
std::string Join(Words words);                            // with spaces between them
std::string ShortNamesOfValues();                         // "coins, distance, ..."
bool IsComparison(std::string_view word);
Value Evaluate(Words words, const Names& names);          // "distance + 10 - start"

// The first enabled component of exactly this class. Fast enough to be called every frame.
template <class T> T* FindLive() {
    for (Component* c : ComponentTypeOf<T>().live) if (c) return static_cast<T*>(c);
    return nullptr;
}
