// The authoring text of assets, and how its mistakes are reported.
#include "engine/scene/assets.h"
#include "engine/scene/object.h"
#include "tests/log.h"
#include "tests/test.h"

namespace {
struct Flavour : Asset { std::string taste; void Describe(Fields& f) { FIELDS(taste); } };
ASSET(Flavour)
struct Colouring : Asset {};
ASSET(Colouring)

struct Topping { int count = 1; float size = 1; std::string kind; void Describe(Fields& f) { FIELDS(count, size, kind); } };

struct Cake : Component {
    int layers = 1;
    Ref<Flavour> flavour;
    std::vector<Ref<Flavour>> mixed;
    Ref<Cake> beside;
    Ref<Template> next;
    std::vector<Topping> toppings;
    int layersOfNext = 0;
    void OnValidate() override { if (auto other = next ? next->Get<Cake>() : nullptr) layersOfNext = other->layers; }
    void Describe(Fields& f) { FIELDS(layers, flavour, mixed, beside, next, toppings); SHOW(layersOfNext); }
};
COMPONENT(Cake)
}

TEST("a mistake in an authoring text is reported with its place and what would fit") {
    const std::tuple<const char*, const char*, const char*> cases[] = {   // asset, text, message
        {"m1", "m-cake { Cake }  m1: m-cake", "'m-cake' needs braces here: m-cake { }"},
        {"m2", "m2 { @inner: m-cake }", "'m-cake' needs braces here: m-cake { }"},
        {"m3", "m3 { @inner: m-cke }", "there is nothing named 'm-cke'; did you mean 'm-cake'?"},
        {"m4", "m4 { Cake.beside: @othr  @other { Cake } }", "there is no '@othr' in m4; did you mean 'other'?"},
        {"m5", "m5 { Cake.beside: @other  @other { } }", "'@other' has no Cake"},
        {"m6", "m6 { Cake.flavour: Colouring { } }", "a Flavour is expected, not a Colouring"},
        {"m7", "m7 { Cake.layers: 3  Cake { } }", "'Cake' stands already at m7.txt:1"},
        {"m8", "m8 { @inner: m8 { } }", "'m8' is made from itself"},
        {"m9", "m9 { Cake.next: m9 { } }", "'m9' is made from itself"},
        {"m10", "parts { sugar { kind: white } }  m10 { Cake.toppings: [suger { count: 2 }] }", "there is nothing named 'suger'; did you mean 'sugar'?"},
        {"m11", "m11 { Cake.toppings: [Flavour { count: 2 }] }", "a Topping is expected, not a Flavour"},
        {"m12", "m-minty: Flavour { }  m-mind { Cake }  m12 { Cake.flavour: m-min }", "there is no Flavour named 'm-min'; did you mean 'm-minty'?"},
        {"m13", "m13 { SpriteRenderer.sprite: circel }", "there is no Sprite named 'circel'; did you mean 'circle'?"},
    };
    for (auto& [name, text, expected] : cases) {
        LogCatcher log;
        Assets::LoadText(text, std::string(name) + ".txt");
        auto made = Assets::Find<Template>(name);
        CHECK(made && Instantiate(made));
        CHECK_EQUAL(log.said, std::string(name) + ".txt:1: " + expected + "\n");
    }
}

TEST("a list leaves out what is missing") {
    LogCatcher log;
    Assets::LoadText("mint: Flavour { }  mixed-cake { Cake.mixed: [minz mint none mint] }", "mixed.txt");
    auto& mixed = Assets::Find<Template>("mixed-cake")->Get<Cake>()->mixed;
    CHECK(mixed.size() == 3 && mixed[0] && !mixed[1] && mixed[2]);
    CHECK_EQUAL(log.said, "mixed.txt:1: there is no Flavour named 'minz'; did you mean 'mint'?\n");
}

TEST("two templates that refer to each other can use each other in OnValidate") {
    Assets::LoadText("pair-a { Cake { layers: 2  next: pair-b } }  pair-b { Cake { layers: 3  next: pair-a } }", "pair.txt");
    CHECK_EQUAL(Assets::Find<Template>("pair-a")->Get<Cake>()->layersOfNext, 3);
    CHECK_EQUAL(Assets::Find<Template>("pair-b")->Get<Cake>()->layersOfNext, 2);
}

TEST("repeated parts are written once under a name, and entries only hold what differs") {
    LogCatcher log;
    Assets::LoadText(R"(
        parts { cherry { kind: cherry  size: 2 }  cherries: cherry { count: 5 } }
        named-cake { Cake.toppings: [cherries { } cherries { size: 3 } cherry { count: 2 }] }
    )", "named.txt");
    auto& toppings = Assets::Find<Template>("named-cake")->Get<Cake>()->toppings;
    std::string told;
    for (auto& t : toppings) told += t.kind + " " + std::to_string(t.count) + " " + std::to_string(int(t.size)) + ", ";
    CHECK_EQUAL(told, "cherry 5 2, cherry 5 3, cherry 2 2, ");
    CHECK(!Assets::Find("cherry") && log.said.empty());   // a part is no asset
}
