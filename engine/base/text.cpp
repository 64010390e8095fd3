#include "engine/base/text.h"
#include <algorithm>
#include <cstdlib>
#include <cxxabi.h>
#include <vector>

std::string TypeName(const char* mangled) {
    int status = 0;
    char* full = abi::__cxa_demangle(mangled, nullptr, nullptr, &status);
    std::string name = full ? full : mangled;
    std::free(full);
    size_t end = name.find('<'), from = name.rfind("::", end);
    return from == name.npos ? name : name.substr(from + 2);
}

static char Fold(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }

bool EqualsIgnoreCase(std::string_view a, std::string_view b) {
    return a.size() == b.size() && std::equal(a.begin(), a.end(), b.begin(), [](char x, char y) { return Fold(x) == Fold(y); });
}

std::string ToLower(std::string_view s) {
    std::string out(s);
    for (char& c : out) c = Fold(c);
    return out;
}

std::string_view Trim(std::string_view s) {
    constexpr const char* Blank = " \t\r\n\v\f";
    size_t from = s.find_first_not_of(Blank);
    return from == s.npos ? std::string_view{} : s.substr(from, s.find_last_not_of(Blank) - from + 1);
}

int EditDistance(std::string_view a, std::string_view b) {
    std::vector<int> row(b.size() + 1);
    for (size_t j = 0; j <= b.size(); j++) row[j] = int(j);
    for (size_t i = 1; i <= a.size(); i++) {
        int diagonal = row[0];
        row[0] = int(i);
        for (size_t j = 1; j <= b.size(); j++) {
            int above = row[j];
            row[j] = std::min({above + 1, row[j - 1] + 1, diagonal + (Fold(a[i - 1]) != Fold(b[j - 1]))});
            diagonal = above;
        }
    }
    return row[b.size()];
}
