#include "engine/base/format.h"
#include "tests/test.h"
#include <limits>

TEST("texts are formatted with a fixed locale") {
    std::tm date{};
    date.tm_year = 126; date.tm_mon = 2; date.tm_mday = 7; date.tm_hour = 9; date.tm_min = 5;
    struct { std::string found, expected; } cases[] = {
        {Format("{0}: {1:F1} s", "run", 12.34f), "run: 12.3 s"},
        {Format("{1}{0}{{{1}}}", 1, 2), "21{2}"},
        {Format("{0} {1} {2}", true, 0.1f, 0.1), "True 0.1 0.1"},
        {Format("{0:D2}:{1:D2} {2:D3}", 5, 125, -7), "05:125 -007"},
        {Format("{0:F0} {1:F2} {2:F2}", 2.5, -0.004, 1e9f), "2 0.00 1000000000.00"},
        {Format("{0:N0} {1:N0} {2:N1}", 1234567, -999, 1000.25), "1,234,567 -999 1,000.2"},
        {Format("{0:P0} {1:P1}", 0.25f, 1.5), "25% 150.0%"},
        {Format("{0:0.##} {1:0.##} {2:0.##} {3:0.00} {4:00}", 1.5, 2, 0.256, 3, 7), "1.5 2 0.26 3.00 07"},
        {Format("[{0,5}] [{0,-5}] [{1,4:F1}] [{2,3}]", "ab", 0.5, "żó"), "[   ab] [ab   ] [ 0.5] [ żó]"},
        {Format("{0:yyyy-MM-dd HH:mm} {0:yyyyMMdd_HHmmss}", date), "2026-03-07 09:05 20260307_090500"},
        {Format("{0} {1:F1}", std::numeric_limits<float>::quiet_NaN(), -std::numeric_limits<double>::infinity()), "NaN -Infinity"},
        {Format("{0}", std::numeric_limits<long long>::min()), "-9223372036854775808"},
    };
    for (auto& c : cases) CHECK_EQUAL(c.found, c.expected);
}

TEST("texts for a player have the number marks of the language, and malformed ones come back as they are") {
    const NumberMarks polish{" ", ",", 5};
    struct { std::string found, expected; } cases[] = {
        {FillIn(polish, "{0:N0} {1:N0} {2:N0}", 9999, 10000, -1234567), "9999 10 000 -1 234 567"},
        {FillIn(polish, "{0:F1}, {1:P1}, {2:N1}, {3}", 1.5, 0.125, 12345.5, 0.25), "1,5, 12,5%, 12 345,5, 0,25"},
        {FillIn(polish, "{0} {1,7:N0}", "1,000.5", 10000), "1,000.5  10 000"},
    };
    for (auto& c : cases) CHECK_EQUAL(c.found, c.expected);
    for (auto* format : {"{1}", "{", "}", "a { b", "{}", "{x}", "{0:", "{0:Q2}", "{0:F-1}", "{0:F999}", "{0:0.0x}", "{0,}", "{-1}", "{0 }", "{99999999999}", "{0:D2}"})
        CHECK_EQUAL(FillIn(polish, format, 1.5), format);
}
