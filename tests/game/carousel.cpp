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
    node { size: [200 200]  Image }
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
    // Rests at the end, so that only a short drag throws the items.
    void Drag(Vec2 from, Vec2 to, int frames, int rest) {
        for (int i = 0; i <= frames; i++) {
            Input::FeedTouch(1, Lerp(from, to, float(i) / float(frames)), true);
            Frames(1);
        }
        for (int i = 0; i < rest; i++) {                  // a finger never lies quite still
            Input::FeedTouch(1, to + Vec2{i % 2 * 0.01f, 0}, true);
            Frames(1);
        }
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
    DestroyChildren(c.carousel->gameObject);
    Frames(2);
    c.carousel->SelectRelative(1);
    CHECK_EQUAL(c.carousel->SelectedIndex(), 0);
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
    for (int throws = 0; throws < 150; throws++) c.Drag(middle + Vec2{300, 0}, middle - Vec2{300, 0}, 2, 0);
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
