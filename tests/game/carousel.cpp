// Rows of items that turn: driven by a finger, as a player does, and by code.
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "game/ui/AdvancedCarousel.h"
#include "game/ui/CarouselLayoutGroup.h"
#include "game/ui/UIScreenGroup.h"
#include "tests/game/setup.h"
#include "tests/test.h"
#include <map>

namespace {
constexpr const char* Nodes = R"(
    node { size: [200 200]  Image  Button }
    circuit {
        at: center  size: [1920 420]
        @levels { fill  AdvancedCarousel { settings: turns }  @1: node {}  @2: node {}  @3: node {}  @4: node {}  @5: node {} }
    }
    turns: AdvancedCarouselSettings {
        layout { spacing: 400  lerpSpeed: 10  maxYRotation: 0  edgeScale: 0.7  centerScale: 1.3  maxVisibleSide: 3  alphaCurve: [[0 1] [1 0.7]] }
    }
)";

// Five items, one of them in the middle of the screen.
struct Circuit {
    AdvancedCarousel* carousel;
    std::string said;
    std::vector<EventToken> heard;
    Circuit() {
        UseGameAssets();
        [[maybe_unused]] static const bool once = (Assets::LoadText(Nodes, "circuit.txt"), true);
        Input::SetTouchscreen(true);
        auto* canvas = (new GameObject("canvas"))->AddComponent<Canvas>();
        carousel = Instantiate(Assets::Find<Template>("circuit"), canvas->gameObject)->GetComponentInChildren<AdvancedCarousel>();
        auto note = [this](Event<int>& event, const char* word) {
            heard.push_back(event.Listen([this, word](int i) { said += word + std::to_string(i) + " "; }));
        };
        note(carousel->OnSelectedChanged, "selected ");
        note(carousel->OnSnapStarted, "glides ");
        note(carousel->OnSnapComplete, "there ");
        Frames(1);
    }
    Vec2 Of(int item) const {                             // its position on the screen
        for (GameObject* child : carousel->gameObject->Children())
            if (child->name == std::to_string(item + 1)) return RectTransform::Of(child)->ScreenPoint();
        return {};
    }
    float Unit() const { return RectTransform::Of(carousel->gameObject)->GetCanvas()->ScaleFactor(); }
    void Tap(Vec2 at) { Drag(at, at, 2, 0); }
    // If it rests for some frames at the end, it doesn't throw the items.
    void Drag(Vec2 from, Vec2 to, int frames, int rest) {
        for (int i = 0; i <= frames; i++) {
            Input::FeedTouch(1, Lerp(from, to, float(i) / float(frames)), true);
            Frames(1);
        }
        Frames(rest);
        Input::FeedTouch(1, to, false);
        Frames(1);
    }
};
}

TEST("a slow drag moves the items with the finger, and the nearest is chosen") {
    Circuit c;
    Vec2 middle = c.Of(0);
    const float spacing = 400 * c.Unit();
    c.Drag(middle, middle - Vec2{spacing * 1.6f, 0}, 40, 10);
    CHECK_EQUAL(c.said, "selected 2 there 2 there 2 ");
    Wait(1.5);
    CHECK_NEAR(c.Of(2).x, middle.x, 1);
    CHECK_NEAR(c.Of(3).x - c.Of(2).x, spacing, 1);
    CHECK_EQUAL(c.carousel->gameObject->Children().back()->name, "3");   // over its neighbours

    c.said.clear();
    c.Drag(middle, middle - Vec2{spacing * 0.3f, 0}, 20, 10);
    CHECK_EQUAL(c.said, "there 2 ");                      // back to where it was
}

TEST("a swipe throws the items further than the finger goes, and never beyond the last") {
    Circuit c;
    Vec2 middle = c.Of(0);
    c.Drag(middle, middle - Vec2{400 * c.Unit(), 0}, 5, 0);
    CHECK_EQUAL(c.said, "");                              // chosen where they come to rest
    Wait(2);
    CHECK(c.carousel->SelectedIndex() > 1);
    for (int i = 0; i < 3; i++) { c.Drag(middle, middle - Vec2{700 * c.Unit(), 0}, 4, 0); Wait(2); }
    CHECK_EQUAL(c.carousel->SelectedIndex(), 4);
    CHECK_NEAR(c.Of(4).x, middle.x, 1);
}

TEST("a touch stops a row that was thrown, wherever it comes down, and is no click") {
    Circuit c;
    const Vec2 middle = c.Of(0);
    const float spacing = 400 * c.Unit();
    int clicks = 0;
    std::vector<EventToken> tokens;
    for (GameObject* node : c.carousel->gameObject->Children()) tokens.push_back(node->GetComponent<Button>()->onClick.Listen([&] { clicks++; }));
    const struct { int from; float besideItem, slip; const char* key; int further; } cases[] = {
        {0, 0, 0, "", 0}, {0, 0, 25, "", 0}, {0, 0.5f, 0, "", 0},
        {3, 0, 0, "", 0},                                 // the last item is already in reach
        {0, 0, 0, "Right", 1}, {0, 0, 0, "Left", -1}};    // instead of a touch
    for (auto& i : cases) {
        c.carousel->SetSelectedImmediate(i.from);
        c.Drag(middle, middle - Vec2{spacing * 0.9f, 0}, 6, 0);
        Frames(5);
        const float seen = (middle.x - c.Of(0).x) / spacing;
        const int nearest = int(std::lround(seen));
        CHECK(nearest > 0);
        if (*i.key) {
            Input::FeedKey(i.key, true);
            Frames(1);
            Input::FeedKey(i.key, false);
        } else {
            const Vec2 at = c.Of(nearest) + Vec2{i.besideItem * spacing, 0};
            Input::FeedTouch(1, at, true);
            Frames(1);
            Input::FeedTouch(1, at + Vec2{i.slip, 0}, true);
            Frames(40);
            CHECK_NEAR((middle.x - c.Of(0).x) / spacing, seen - i.slip / spacing, 0.12);   // as far as it goes in a frame
            Input::FeedTouch(1, at + Vec2{i.slip, 0}, false);
        }
        Wait(1.5);
        CHECK_EQUAL(c.carousel->SelectedIndex(), nearest + i.further);
        CHECK_NEAR(c.Of(nearest + i.further).x, middle.x, 1);
    }
    CHECK_EQUAL(clicks, 0);
    c.Drag(middle, middle + Vec2{25, 0}, 4, 0);           // once it is at rest, a tap may slide a little
    CHECK_EQUAL(clicks, 1);
}

TEST("a swipe throws a row equally far on every phone") {
    Circuit c;
    DestroyChildren(c.carousel->gameObject);
    c.carousel->ShowList(200, Assets::Find<Template>("node"));
    const Vec2 from = RectTransform::Of(c.carousel->gameObject)->ScreenPoint() + Vec2{400, 0};
    int nearest = 200, furthest = 0;
    const std::vector<double> phones[] = {{1 / 60.}, {1 / 120.}, {1 / 30.}, {0.011, 0.022}, {0.022, 0.011}, {0.012, 0.03, 0.017}};
    for (auto& frames : phones) for (double sampled : {60., 120.}) {   // how often a second a phone looks where the finger is
        c.carousel->SetSelectedImmediate(100);
        const double lifted = 0.12;
        double length = frames[0];
        size_t frame = 1;
        for (double time = 0; time < lifted; length = frames[frame++ % frames.size()], time += length) {
            Input::FeedTouch(1, from - Vec2{float(std::floor(time * sampled) / sampled * 7000), 0}, true);
            RunFrame(length);
        }
        Input::FeedTouch(1, from - Vec2{float(lifted * 7000), 0}, false);
        Wait(2);
        nearest = std::min(nearest, c.carousel->SelectedIndex());
        furthest = std::max(furthest, c.carousel->SelectedIndex());
    }
    CHECK(nearest > 103 && furthest <= nearest + 1);
}

TEST("a row follows one finger at a time") {
    Circuit c;
    c.carousel->SetSelectedImmediate(2);
    Frames(2);
    const Vec2 middle = c.Of(2), other = middle - Vec2{40, 0};   // between two items, once the first finger has moved them
    const float spacing = 400 * c.Unit();
    auto seen = [&] { return 2 + (middle.x - c.Of(2).x) / spacing; };
    auto move = [&](int finger, Vec2 from, float by) {
        for (int i = 1; i <= 40; i++) { Input::FeedTouch(finger, from + Vec2{by * spacing * float(i) / 40, 0}, true); Frames(1); }
        Frames(30);
    };
    Input::FeedTouch(1, middle, true);
    move(1, middle, -0.6f);
    const float before = seen();
    Input::FeedTouch(2, other, true);                     // a second one that rests changes nothing
    Frames(30);
    CHECK_NEAR(seen(), before, 0.01);
    move(1, middle - Vec2{0.6f * spacing, 0}, 0.2f);
    CHECK_NEAR(seen(), before - 0.2f, 0.01);
    move(2, other, -0.6f);                                // but once it moves, the row follows this one
    Input::FeedTouch(1, middle, true);
    Frames(30);
    Input::FeedTouch(1, middle, false);
    Frames(30);
    CHECK_NEAR(seen(), before - 0.2f + 0.6f, 0.1);
    Input::FeedTouch(2, other - Vec2{0.6f * spacing, 0}, false);
    Wait(1.5);
    CHECK_EQUAL(c.carousel->SelectedIndex(), 3);
}

TEST("a tap brings an item to the middle, but not the end of a drag") {
    Circuit c;
    Vec2 middle = c.Of(0);
    c.Tap(c.Of(1));
    CHECK_EQUAL(c.said, "selected 1 glides 1 ");
    Wait(1.5);
    CHECK_EQUAL(c.said, "selected 1 glides 1 there 1 ");
    CHECK_NEAR(c.Of(1).x, middle.x, 1);
    c.said.clear();
    c.Tap(middle);
    CHECK_EQUAL(c.said, "");
    c.Drag(c.Of(2), c.Of(2) + Vec2{40 * c.Unit(), 0}, 10, 10);
    Wait(1);
    CHECK_EQUAL(c.carousel->SelectedIndex(), 1);
}

TEST("code and keys can only select existing items, and items keep their order when some are added or removed") {
    Circuit c;
    c.carousel->SetSelectedImmediate(99);
    CHECK_EQUAL(c.said, "selected 4 there 4 ");
    Input::FeedKey("Left", true);
    Frames(1);
    Input::FeedKey("Left", false);
    Wait(1);
    CHECK_EQUAL(c.carousel->SelectedIndex(), 3);
    Destroy(c.carousel->gameObject->FindChild("1"));
    Instantiate(Assets::Find<Template>("node"), c.carousel->gameObject)->name = "6";
    c.carousel->Rebuild();
    CHECK_EQUAL(c.carousel->Count(), 5);
    CHECK(c.Of(1).x < c.Of(2).x && c.Of(4).x < c.Of(5).x);
    c.carousel->SetSelectedImmediate(4);
    Destroy(c.carousel->gameObject->FindChild("6"));
    Frames(1);
    CHECK_EQUAL(c.carousel->SelectedIndex(), 3);
    DestroyChildren(c.carousel->gameObject);
    Frames(2);
    c.carousel->SelectRelative(1);
    CHECK_EQUAL(c.carousel->SelectedIndex(), 0);
}

TEST("a carousel begins with the item that its settings name, also among pictures without a size") {
    UseGameAssets();
    [[maybe_unused]] static const bool once = (Assets::LoadText(R"(
        album { Canvas  AdvancedCarousel { settings: album-turns }  @1 { Image }  @2 { Image }  @3 { Image } }
        album-turns: AdvancedCarouselSettings { snap { selectedIndex: 1 } }
    )", "album.txt"), true);
    auto carousel = Instantiate(Assets::Find<Template>("album"))->GetComponent<AdvancedCarousel>();
    CHECK_EQUAL(carousel->Count(), 3);
    CHECK_EQUAL(carousel->SelectedIndex(), 1);
}

TEST("a long list only creates the cards that are visible, also when it is thrown from end to end") {
    Circuit c;
    DestroyChildren(c.carousel->gameObject);
    std::map<GameObject*, int> shows;
    auto dressed = c.carousel->OnDress.Listen([&](GameObject* card, int index) { shows[card] = index; });
    c.carousel->ShowList(200, Assets::Find<Template>("node"));
    Frames(2);
    const size_t cards = c.carousel->gameObject->Children().size();
    CHECK(cards < 10);

    Vec2 middle = RectTransform::Of(c.carousel->gameObject)->ScreenPoint();
    auto everythingInViewIsThere = [&] {
        const int centre = c.carousel->SelectedIndex();
        for (int i = std::max(centre - 2, 0); i <= std::min(centre + 2, c.carousel->Count() - 1); i++) {
            GameObject* card = c.carousel->CardOf(i);
            if (!card || !card->ActiveInHierarchy() || shows[card] != i) return false;
            if (std::abs(RectTransform::Of(card)->ScreenPoint().x - middle.x - float(i - centre) * 400 * c.Unit()) > 1) return false;
        }
        return true;
    };
    for (int throws = 0; throws < 50; throws++) {
        c.Drag(middle + Vec2{300, 0}, middle - Vec2{300, 0}, 2, 0);
        Frames(20);
    }
    Wait(3);
    CHECK_EQUAL(c.carousel->SelectedIndex(), 199);
    CHECK(everythingInViewIsThere());
    c.Tap(middle - Vec2{400 * c.Unit(), 0});
    Wait(1.5);
    CHECK_EQUAL(c.carousel->SelectedIndex(), 198);
    c.carousel->SetSelectedImmediate(0);
    CHECK(everythingInViewIsThere() && c.carousel->gameObject->Children().size() == cards);

    c.carousel->ShowList(3, Assets::Find<Template>("node"));
    CHECK(everythingInViewIsThere() && !c.carousel->CardOf(3));
}

TEST("buttons turn a flat row up to its ends") {
    UseGameAssets();
    [[maybe_unused]] static const bool once = (Assets::LoadText(R"(
        flat-item { Image }
        flat-row { Canvas
            @row { CarouselLayoutGroup  @1: flat-item {}  @hidden: flat-item { active: no }  @2: flat-item {}  @3: flat-item {} }
            @next { Image Button CarouselNavButton { direction: Next  target: @row } }
            @prev { Image Button CarouselNavButton { target: @row } }
            @panel { active: no  CanvasGroup UIScreenGroup }
        }
    )", "row.txt"), true);
    GameObject* room = Instantiate(Assets::Find<Template>("flat-row"));
    auto row = room->FindChild("row")->GetComponent<CarouselLayoutGroup>();
    auto press = [&](const char* button) { room->FindChild(button)->GetComponent<Button>()->Click(); };
    Frames(1);
    press("prev");
    CHECK_EQUAL(row->SelectedIndex(), 0);
    for (int i = 0; i < 5; i++) press("next");
    CHECK_EQUAL(row->SelectedIndex(), 2);
    Wait(2);
    GameObject* last = row->gameObject->FindChild("3");
    GameObject* first = row->gameObject->FindChild("1");
    CHECK_NEAR(last->LocalPosition().x, 0, 0.1);
    CHECK_NEAR(last->LocalPosition().y, -40, 0.1);
    CHECK_NEAR(first->LocalPosition().x, -440, 0.1);
    CHECK_NEAR(first->LocalScale().x, 0.75, 0.01);
    CHECK_NEAR(first->GetComponent<Image>()->color.a, 0.55, 0.01);

    auto panel = room->FindChild("panel")->GetComponent<UIScreenGroup>();
    auto group = panel->GetComponent<CanvasGroup>();
    for (bool shown : {true, false, true}) {
        panel->SetActive(shown);
        CHECK_EQUAL(panel->IsActive(), shown);
        CHECK_EQUAL(group->alpha, float(shown));
        CHECK_EQUAL(group->blocksRaycasts, shown);
        CHECK_EQUAL(group->interactable, shown);
    }
}

TEST("a flat row begins with the item that is authored, also when it is filled later, and code can select new ones at once") {
    UseGameAssets();
    Assets::LoadText("late-item { Image }  late-row { Canvas @row { CarouselLayoutGroup { selectedIndex: 1  clampToChildren: no } } }"
                     "full-row { Canvas @row { CarouselLayoutGroup { selectedIndex: 1 }  @1: late-item {}  @2: late-item {} } }", "late-row.txt");
    CHECK_EQUAL(Instantiate(Assets::Find<Template>("full-row"))->FindChild("row")->GetComponent<CarouselLayoutGroup>()->SelectedIndex(), 1);
    auto row = Instantiate(Assets::Find<Template>("late-row"))->FindChild("row")->GetComponent<CarouselLayoutGroup>();
    Frames(1);
    for (int i = 0; i < 3; i++) Instantiate(Assets::Find<Template>("late-item"), row->gameObject);
    CHECK_EQUAL(row->SelectedIndex(), 1);
    Instantiate(Assets::Find<Template>("late-item"), row->gameObject);
    row->Select(3);
    CHECK_EQUAL(row->SelectedIndex(), 3);
}
