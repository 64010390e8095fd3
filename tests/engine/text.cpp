// Rich text: its tags, lines and letters.
#include "engine/text/layout.h"
#include "engine/base/text.h"
#include "engine/draw/draw.h"
#include "engine/frame.h"
#include "engine/platform/app.h"
#include "engine/text/worldtext.h"
#include "tests/game/setup.h"
#include "tests/test.h"

namespace {
TextStyle Plain(float size = 20) {
    UseGameAssets();                                           // for its fonts
    TextStyle s;
    s.size = size;
    return s;
}
}

TEST("tags are read, and what isn't one stays as it is written") {
    struct { const char *text, *plain; int length; } cases[] = {
        {"a <color=#ff0000>red</color> <b>bo<i>th</b></i>", "a red both", 10},
        {"1 < 2 and 3 > 2", "1 < 2 and 3 > 2", 15},
        {"<nope>x</nope></b>", "<nope>x</nope></b>", 18},
        {"<size=80%>s</size><color=#12>x", "s<color=#12>x", 13},
        {"coin<sprite name=\"circle\">5", "coin5", 6},
        {"<sprite name=\"no such picture\">", "<sprite name=\"no such picture\">", 31},
        {"one<br>two\nthree", "one\ntwo\nthree", 13},
        {"za\xc5\xbc\xc3\xb3\xc5\x82\xc4\x87 \xff", "za\xc5\xbc\xc3\xb3\xc5\x82\xc4\x87 \xef\xbf\xbd", 8},
        {"<", "<", 1}, {"", "", 0},
    };
    for (auto& c : cases) {
        TextLayout layout;
        layout.Update(c.text, Plain(), {10000, 10000});
        CHECK_EQUAL(layout.Plain(), c.plain);
        CHECK_EQUAL(layout.Length(), c.length);
    }
    TextLayout raw;
    TextStyle style = Plain();
    style.richText = false;
    raw.Update("<b>x</b>", style, {10000, 10000});
    CHECK_EQUAL(raw.Plain(), "<b>x</b>");
}

TEST("lines break between words, shrink or are cut to the room they have") {
    TextLayout layout;                                    // each letter takes 0.6 of the size
    TextStyle style = Plain(10);
    layout.Update("aaaa bbbb cccc", style, {60, 1000});
    CHECK_EQUAL(layout.Lines(), 2);
    CHECK_NEAR(layout.Size().x, 54, 0.1);
    layout.Update("aaaaaaaaaaaaaaaaaaaa", style, {60, 1000});   // longer than a line
    CHECK_EQUAL(layout.Lines(), 2);
    CHECK(!layout.CutOff());
    layout.Update("aaaa bbbb cccc", style, {30, 20});
    CHECK(layout.CutOff());

    style.overflow = TextOverflow::Truncate;
    layout.Update("aaaa bbbb cccc", style, {30, 28});
    CHECK_EQUAL(layout.Lines(), 2);
    CHECK(layout.CutOff());

    style.overflow = TextOverflow::Overflow;
    style.autoSize = true;
    style.minSize = 2;
    layout.Update("aaaa bbbb cccc", style, {30, 20});
    CHECK(!layout.CutOff());
    CHECK(layout.FontSize() > 4);
    CHECK(layout.FontSize() < 9);
}

TEST("no line ends within a number, before its unit or after a word of one letter") {
    const std::pair<const char*, int> cases[] = {         // where the second line begins
        {"aaaa 10 000 m", 5}, {"aaaaaaa w bbbb", 8}, {"aaaaa 5 m bbbb", 10}, {"aaaa bb 5 m!", 8}, {"a bbbbbbbbbb", 2}};
    for (auto& [text, second] : cases) {
        TextLayout layout;
        layout.Update(text, Plain(10), {60, 1000});       // ten letters a line
        CHECK_EQUAL(layout.Lines(), 2);
        CHECK_NEAR(layout.CaretAt(second), 0, 0.01);
    }
}

TEST("letters appear one by one, without their tags") {
    TextLayout layout;
    layout.Update("<b>a</b> bc", Plain(), {1000, 100});
    int quads[5];
    for (int visible = -1; visible < 4; visible++) {
        FlatMesh mesh;
        layout.Build(mesh, {}, {}, {{}, nullptr, visible, 1});
        quads[visible + 1] = int(mesh.vertices.size()) / 4;
    }
    CHECK_EQUAL(quads[0], 3);
    CHECK_EQUAL(quads[1], 0);
    CHECK_EQUAL(quads[2], 1);
    CHECK_EQUAL(quads[3], 1);                             // the blank
    CHECK_EQUAL(quads[4], 2);
}

TEST("capitals reach every letter") { CHECK_EQUAL(ToUpper("Zażółć gęślą jaźń, ÿ ß 7÷2 Ĺĺ"), "ZAŻÓŁĆ GĘŚLĄ JAŹŃ, Ÿ ß 7÷2 ĹĹ"); }

NATIVE_TEST("a text in a mirrored picture can be read, and leans like the thing that it is on") {
    UseGameAssets();
    constexpr int Width = 200, Height = 100;
    App::Open({.width = Width, .height = Height, .window = false});
    auto* camera = (new GameObject("Camera"))->AddComponent<Camera>();
    camera->gameObject->SetPosition({0, 0, -10});
    auto* text = (new GameObject("Text"))->AddComponent<WorldText>();
    text->text = "FL";
    text->size = 4;
    text->area = {8, 5};
    text->align = Align::Left;
    auto shoot = [&](float x, float angle) {
        text->gameObject->SetPosition({x, 1});
        text->gameObject->SetRotation(Quat::Euler({0, 0, angle}));
        RunFrame(0);
        return ReadPicture();
    };
    Picture usual = shoot(-3, 20);
    camera->mirrored = true;
    Picture mirrored = shoot(3, -20);
    int lit = 0, different = 0;
    for (int y = 0; y < Height; y++) for (int x = 0; x < Width; x++) {
        lit += usual.At(x, y).g > 0.5f;
        different += std::abs(usual.At(x, y).g - mirrored.At(x, y).g) > 0.5f;
    }
    CHECK(lit > 200);
    CHECK(different < lit / 20);
    App::Close();
}
