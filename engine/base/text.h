// Small helpers for texts.
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

std::string TypeName(const char* mangled);                // turns a compiler's name for a type into "PlayerController", without namespaces
template <class T> const std::string& TypeName() { static const std::string name = TypeName(typeid(T).name()); return name; }

bool EqualsIgnoreCase(std::string_view a, std::string_view b);   // folds only A-Z, whatever the language
std::string ToLower(std::string_view s);                  // changes only A-Z
std::string ToUpper(std::string_view s);                  // for display: changes accented Latin letters as well
char32_t ToUpper(char32_t character);
std::string_view Trim(std::string_view s);
// Takes the next character off UTF-8 text; invalid bytes give U+FFFD. 0 at the end.
char32_t NextCharacter(std::string_view& text);
void AppendCharacter(std::string& text, char32_t character);
std::optional<std::string> ReadWholeFile(const std::string& path);   // returns nothing if the file can't be read
std::vector<std::string> FilesBelow(const std::string& folder);   // returns their paths inside the folder, without extensions, such as "UI/NeonFrame"

int EditDistance(std::string_view a, std::string_view b);
// The end of a message about a mistyped word: "; did you mean 'coin'?", or empty when no name is close. `fits` is only
// called for close names.
template <class Names, class Fits> std::string DidYouMean(std::string_view word, const Names& names, Fits fits) {
    std::string_view best;
    int least = int(word.size()) / 2 + 1;
    for (const auto& n : names) if (int d = EditDistance(word, n); d < least && fits(n)) { least = d; best = n; }
    return best.empty() ? "" : "; did you mean '" + std::string(best) + "'?";
}
template <class Names> std::string DidYouMean(std::string_view word, const Names& names) {
    return DidYouMean(word, names, [](auto&) { return true; });
}
// Suggests the closest name or, if none is close, lists all: "; it has coin, gem".
template <class Names> std::string WhatFits(std::string_view word, const Names& names) {
    std::string hint = DidYouMean(word, names);
    if (hint.empty()) for (const auto& name : names) (hint += hint.empty() ? "; it has " : ", ") += name;
    return hint.empty() ? "; it has none" : hint;
}
