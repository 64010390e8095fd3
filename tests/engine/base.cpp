// Numbers: rounding, seeded random numbers, curves, dates; bytes as text.
#include "engine/base/base64.h"
#include "engine/base/curve.h"
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "tests/test.h"
#include <cstring>

TEST("halves round to the even number, and NaN and numbers out of range have a defined result") {
    const std::pair<double, int> cases[] = {{0.5, 0}, {1.5, 2}, {2.5, 2}, {-2.5, -2}, {NAN, 0}, {1e30, 2147483647}, {-INFINITY, -2147483647 - 1}};
    for (auto& [in, out] : cases) CHECK_EQUAL(RoundHalfEven(in), out);
}

TEST("a seeded source always yields the same numbers") {
    SeededRandom r(0);                                    // known values of this generator
    CHECK_EQUAL(r.Next(2147483647), 1559595546);
    CHECK_EQUAL(r.Next(2147483647), 1755192844);
    SeededRandom a(-5), b(5), least(-2147483647 - 1), most(2147483647);
    CHECK_EQUAL(a.Next(), b.Next());
    CHECK_EQUAL(least.Next(), most.Next());
}

TEST("one seed determines all random numbers") {
    auto draw = [](int seed) {
        Random::SeedEverything(seed);
        SeededRandom nobodySeeded, norThis;
        return std::to_string(Random::Value()) + " " + std::to_string(nobodySeeded.Next()) + " " + std::to_string(norThis.Next());
    };
    std::string first = draw(7), other = draw(8);
    CHECK_EQUAL(draw(7), first);
    CHECK(other != first);
}

TEST("curves run through their keys and stay level outside") {
    Curve ease = Curve::EaseInOut(0, 0, 1, 1);
    CHECK_NEAR(ease.Evaluate(0.25f), 0.15625, 1e-6);
    CHECK_NEAR(Curve::Linear(0, 2, 4, 4).Evaluate(1), 2.5, 1e-6);
    CHECK_EQUAL(ease.Evaluate(-3), 0.f);
    CHECK_EQUAL(ease.Evaluate(7), 1.f);
    CHECK_EQUAL(Curve().Evaluate(1), 0.f);
}

NATIVE_TEST("the wall clock splits into dates, also before 1970, at home and in UTC") {
    auto text = [](double utc, std::tm (*date)()) { Time::utc = utc; return Format("{0:yyyy-MM-dd HH:mm:ss}", date()); };
    double now = Time::utc;
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    CHECK_EQUAL(text(1709247599.9, Time::UtcDate), "2024-02-29 22:59:59");
    CHECK_EQUAL(text(1709247600, Time::LocalDate), "2024-03-01 00:00:00");
    CHECK_EQUAL(text(1719784800, Time::LocalDate), "2024-07-01 00:00:00");
    CHECK_EQUAL(text(-0.5, Time::UtcDate), "1969-12-31 23:59:59");
    unsetenv("TZ");
    tzset();
    Time::utc = now;
}

TEST("bytes become base64 text and come back, and invalid text gives nothing") {
    const std::pair<std::string, const char*> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foobar", "Zm9vYmFy"}, {{"\0\xff\x7f\x80", 4}, "AP9/gA=="},
    };
    for (auto& [bytes, text] : cases) {
        CHECK_EQUAL(ToBase64(bytes), text);
        CHECK(FromBase64(text) == bytes);
    }
    CHECK(FromBase64("Zm9v\r\nYmFy\n") == "foobar");
    for (auto* wrong : {"Zg", "Zg=", "Z===", "====", "Zg==Zg==", "Zm=v", "{\"a\":1}", "Zm9\xff", "="}) CHECK(!FromBase64(wrong));
}

TEST("a GUID has 32 digits in the random format, is never the same, and is repeatable from one seed") {
    std::string a = Random::NewGuid(), b = Random::NewGuid();
    CHECK(a != b);
    CHECK(a.size() == 32);
    CHECK_EQUAL(a.find_first_not_of("0123456789abcdef"), a.npos);
    CHECK_EQUAL(a[12], '4');
    CHECK(strchr("89ab", a[16]));
    Random::SeedEverything(5);
    a = Random::NewGuid();
    Random::SeedEverything(5);
    CHECK_EQUAL(Random::NewGuid(), a);
}
