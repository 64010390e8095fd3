#include "engine/base/text.h"
#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <cxxabi.h>
#include <filesystem>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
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

std::optional<std::string> ReadWholeFile(const std::string& path) {
    const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return std::nullopt;
    struct stat about;
    std::string text(::fstat(file, &about) == 0 ? size_t(about.st_size) : 0, '\0');
    size_t done = 0;
    ssize_t got = 0;
    while (done < text.size() && (got = ::read(file, &text[done], text.size() - done)) > 0) done += size_t(got);
    ::close(file);
    text.resize(done);
    return got < 0 ? std::nullopt : std::optional(std::move(text));
}

std::vector<std::string> FilesBelow(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code missing;
    for (auto& file : std::filesystem::recursive_directory_iterator(folder, missing))
        if (file.is_regular_file()) names.push_back(file.path().lexically_relative(folder).replace_extension().string());
    std::ranges::sort(names);
    return names;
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

char32_t NextCharacter(std::string_view& s) {
    if (s.empty()) return 0;
    auto byte = [&](size_t i) { return uint8_t(s[i]); };
    auto first = byte(0);
    size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
    char32_t c = length == 1 ? first : first & (0xFFu >> (length + 1));
    bool good = length && length <= s.size();
    for (size_t i = 1; good && i < length; i++) { good = byte(i) >> 6 == 2; c = c << 6 | (byte(i) & 63); }
    constexpr char32_t Least[] = {0, 0, 0x80, 0x800, 0x10000};
    if (!good || c < Least[length] || c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) { s.remove_prefix(1); return 0xFFFD; }
    s.remove_prefix(length);
    return c;
}

void AppendCharacter(std::string& s, char32_t c) {
    if (c < 0x80) { s += char(c); return; }
    int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
    s += char((0xFF00u >> (more + 1) & 0xFF) | c >> 6 * more);
    while (more-- > 0) s += char(0x80 | (c >> 6 * more & 63));
}

// Accented letters come in pairs, upper case first. Depending on the range, the upper case has an even or an odd code.
char32_t ToUpper(char32_t c) {
    if (c < 0x100) return (c >= 'a' && c <= 'z') || (c >= 0xE0 && c < 0xFF && c != 0xF7) ? c - 32 : c == 0xFF ? 0x178 : c;
    if (c > 0x17E || c == 0x131 || c == 0x138 || c == 0x149) return c;
    bool fromOdd = (c > 0x138 && c < 0x149) || c > 0x178;
    return (c % 2 == 1) != fromOdd ? c - 1 : c;
}

std::string ToUpper(std::string_view s) {
    std::string out;
    while (!s.empty()) AppendCharacter(out, ToUpper(NextCharacter(s)));
    return out;
}
