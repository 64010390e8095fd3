// The authoring text, and how values are read from it.
#include "engine/base/align.h"
#include "engine/base/curve.h"
#include "engine/storage/storage.h"
#include "tests/test.h"

namespace {
std::string Told(const Data& d) {                         // {key=value ...}, [value ...], word
    if (d.kind != Data::Record && d.kind != Data::List) return d.text;
    std::string inner;
    for (auto& [key, value] : d.items) inner += (inner.empty() ? "" : " ") + (key.empty() ? "" : key + "=") + Told(value);
    return d.kind == Data::List ? "[" + inner + "]" : d.text + "{" + inner + "}";
}

ENUM(Mood, Calm, Angry = 4, Wild)
struct Creature {
    int legs = 4;
    float speed = 1.5f;
    Mood mood = Mood::Calm;
    Vec2 at{7, 7};
    Color color;
    Align side = Align::Center;
    std::optional<int> limit;
    std::vector<std::string> names;
    int seen = 0;
    void Describe(Fields& f) {
        FIELDS(legs, speed, mood, at, color, side, limit, names);
        SHOW(seen);
        f["legs"].Range(0, 100);
    }
};

struct Listening : Loader {
    std::string said;
    Thing* Inner(const Data&, const Kind&) override { return nullptr; }
    Thing* Asset(const Data&, const Kind&) override { return nullptr; }
    void Complain(const Data& at, const std::string& what) override { said += at.Place() + ": " + what; }
};
}

TEST("authoring text: commas and quotes are optional, dots reach into records, and a name alone means yes") {
    const std::pair<const char*, const char*> cases[] = {
        {"a: 1, b: \"x y\"", "{a=1 b=x y}"},
        {"a: [1 [2, 3] { c: 4 }]  // a note: [", "{a=[1 [2 3] {c=4}]}"},
        {"a.b.c: 1  a.b.d: 2  \"a.b\": 3", "{a={b={c=1 d=2}} a.b=3}"},
        {"flag  other { x: 1 }  list [5]", "{flag=yes other={x=1} list=[5]}"},
        {"gem: coin { size: 2 }", "{gem=coin{size=2}}"},
        {R"(t: "say \"hi\" // here")", "{t=say \"hi\" // here}"},
        {"", "{}"},
    };
    for (auto& [text, expected] : cases) CHECK_EQUAL(Told(ParseData(text, "some.txt")), expected);
}

TEST("broken authoring text is refused with its place") {
    std::string deep(100, '['), dots;
    for (int i = 0; i < 100; i++) dots += "a.";
    const std::pair<std::string, const char*> cases[] = {
        {"a: [1", "some.txt:1: this list has no end"},
        {"a: {\n  b: 1", "some.txt:2: a closing brace is missing"},
        {"a: 1\nb: \"x", "some.txt:2: this text has no closing quote"},
        {"\n\n]", "some.txt:3: a name or value is expected here"},
        {"a: " + deep, "some.txt:1: this is nested too deeply"},
        {dots + "a: 1", "some.txt:1: this is nested too deeply"},
    };
    for (auto& [text, expected] : cases) {
        std::string found = "no fault";
        try { ParseData(text, "some.txt"); } catch (const DataError& e) { found = e.what(); }
        CHECK_EQUAL(found, expected);
    }
}

TEST("changes merge into records, replace lists, and remove entries by the word none") {
    Data base = ParseData("a { x: 1 y: 2 }  list: [1 2 3]  gone: 5", "base.txt");
    base.Overlay(ParseData("a { y: 3 z: 4 }  list: [9]  gone: none  fresh: 6", "changes.txt"));
    CHECK_EQUAL(Told(base), "{a={x=1 y=3 z=4} list=[9] fresh=6}");
}

TEST("a value that doesn't fit is reported with what would, and the field keeps its value") {
    const std::pair<const char*, const char*> cases[] = {
        {"legs: many", "a number is expected, not 'many'"},
        {"legs: 101", "legs lies between 0 and 100, not 101"},
        {"speeed: 2", "Creature has no field 'speeed'; did you mean 'speed'?"},
        {"seen: 2", "Creature has no field 'seen'; did you mean 'speed'?"},   // run-time state isn't authored
        {"qqq: 2", "Creature has no field 'qqq'; it has legs, speed, mood, at, color, side, limit, names"},
        {"mood: Sad", "'Sad' is none of: Calm, Angry = 4, Wild"},
        {"at: [1 x]", "expected two numbers: [x y]"},
        {"color: #12", "expected a colour: #rrggbb, #rrggbbaa, [r g b a] or a name of the palette, not '#12'"},
        {"names: Bo", "a list is expected: [...]"},
    };
    for (auto& [text, expected] : cases) {
        Creature c;
        Listening loader;
        LoadRecord(&c, TypeInfoOf<Creature>(), ParseData(text, "some.txt"), loader);
        CHECK_EQUAL(loader.said, std::string("some.txt:1: ") + expected);
        CHECK_EQUAL(c.speed, 1.5f);
        CHECK(c.mood == Mood::Calm);
        CHECK_EQUAL(c.at, Vec2(7, 7));
        CHECK_EQUAL(c.color, Color());
        CHECK(c.names.empty());
        CHECK_EQUAL(c.seen, 0);
    }
}

TEST("values are read over the defaults, copied and reset by one description") {
    Creature c, copy;
    Listening loader;
    const TypeInfo& type = TypeInfoOf<Creature>();
    LoadRecord(&c, type, ParseData("legs: 6  mood: Wild  color: [1 0 0]  side: top-left  limit: 3  names: [Bo \"Li Xu\"]", "some.txt"), loader);
    c.seen = 9;
    copy.seen = 1;
    CopyRecord(&copy, &c, type);
    CHECK_EQUAL(loader.said, "");
    CHECK_EQUAL(copy.legs, 6);
    CHECK_EQUAL(copy.speed, 1.5f);
    CHECK(copy.mood == Mood::Wild);
    CHECK_EQUAL(int(copy.mood), 5);
    CHECK_EQUAL(copy.color, Color(1, 0, 0, 1));
    CHECK(copy.side == Align::TopLeft);
    CHECK_EQUAL(copy.limit, 3);
    CHECK(copy.names.size() == 2 && copy.names[1] == "Li Xu");
    CHECK_EQUAL(copy.seen, 1);
    LoadRecord(&c, type, ParseData("limit: none", "some.txt"), loader);
    CHECK(!c.limit && c.legs == 6);
    Creature plain;
    CopyRecord(&copy, &plain, type);
    CHECK_EQUAL(copy.legs, 4);
    CHECK(!copy.limit);
    CHECK(copy.names.empty());
}

TEST("large numbers and curves are read, stored and read again without loss") {
    struct Record {
        int64_t id = 0;
        double time = 0;
        Curve curve;
        Gradient colors;
        void Describe(Fields& f) { FIELDS(id, time, curve, colors); }
    } read, stored;
    Listening loader;
    LoadRecord(&read, TypeInfoOf<Record>(), ParseData(R"(
        id: 9007199254740993  time: 1700000000.123456  curve: [[0 0] [0.3 1.1 inf 0.5] [2 -1]]  colors: [[0 #ff0000] [0.7 #00ff0080]]
    )", "some.txt"), loader);
    CHECK(loader.said.empty());
    CHECK_EQUAL(read.id, 9007199254740993);
    CHECK_EQUAL(read.time, 1700000000.123456);
    CHECK(FromJson(stored, ToJson(read)));
    CHECK(stored.id == read.id && stored.time == read.time);
    CHECK(stored.curve.Keys().size() == 3 && stored.colors.Keys().size() == 2);
    for (float t = -0.5f; t < 2.5f; t += 0.1f) CHECK(stored.curve.Evaluate(t) == read.curve.Evaluate(t) && stored.colors.Evaluate(t) == read.colors.Evaluate(t));

    const std::pair<const char*, int64_t> whole[] = {   // in a stored text; what doesn't fit counts as 0
        {"9223372036854775807", INT64_MAX}, {"-9223372036854775808", INT64_MIN}, {"9223372036854775808", 0}, {"1e30", 0}, {"-4.5", -4}, {"\"5\"", 0},
    };
    for (auto& [text, expected] : whole) {
        CHECK(FromJson(stored, std::string("{\"id\":") + text + "}"));
        CHECK_EQUAL(stored.id, expected);
    }
}
