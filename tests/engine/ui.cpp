// Rectangles, layout, touches and the layout checker.
#include "engine/ui/canvas.h"
#include "engine/base/time.h"
#include "engine/draw/camera.h"
#include "engine/draw/draw.h"
#include "engine/draw/post.h"
#include "engine/draw/sprite.h"
#include "engine/frame.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/scene/assets.h"
#include "engine/ui/check.h"
#include "engine/ui/controls.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "engine/ui/textinput.h"
#include "tests/game/setup.h"
#include "tests/test.h"

namespace {
struct Phone {                                            // a phone that lasts for one test
    Phone(int width, int height, Rect safeArea = {}) {
        Screen::width = width;
        Screen::height = height;
        Screen::safeArea = safeArea.width ? safeArea : Rect{0, 0, float(width), float(height)};
        Input::SetTouchscreen(true);
    }
    ~Phone() {
        Screen::dpi = Screen::PointsPerInch;
        Pointers::Release();
        Input::SetTouchscreen(false);
        Input::NextFrame();
    }
};

GameObject* Make(const char* name, const char* text) {
    UseGameAssets();
    Assets::LoadText(text, "canvas.txt");
    GameObject* o = Instantiate(Assets::Find<Template>(name));
    LayoutCanvases();
    return o;
}

std::string Place(const GameObject* o) {                  // on the screen: left, bottom, width and height
    auto* r = RectTransform::Of(o);
    Vec2 low = r->ScreenPoint({0, 0}), high = r->ScreenPoint({1, 1});
    std::string out;
    for (float v : {low.x, low.y, high.x - low.x, high.y - low.y}) out += std::to_string(int(std::lround(v))) + " ";
    return out;
}

void Touch(Vec2 at, bool pressed) {
    Input::FeedTouch(0, at, pressed);
    RunFrame(1 / 60.);
}
void Tap(Vec2 at) { Touch(at, true); Touch(at, false); }

std::string heard;
struct Hearing : Component, IPressHandler, IClickHandler, IHoverHandler {
    void OnPointerDown(const PointerEvent&) override { heard += gameObject->name + ":down "; }
    void OnPointerUp(const PointerEvent&) override { heard += gameObject->name + ":up "; }
    void OnPointerClick(const PointerEvent&) override { heard += gameObject->name + ":click "; }
    void OnPointerEnter(const PointerEvent&) override { heard += gameObject->name + ":enter "; }
    void OnPointerExit(const PointerEvent&) override { heard += gameObject->name + ":exit "; }
};
COMPONENT(Hearing)

struct Dragging : Component, IDragHandler {
    void OnBeginDrag(const PointerEvent&) override { heard += gameObject->name + ":begin "; }
    void OnDrag(const PointerEvent&) override {}
    void OnEndDrag(const PointerEvent&) override { heard += gameObject->name + ":end "; }
};
COMPONENT(Dragging)

// Whenever its size changes: another row in its own group, and one beside it, both placed at once.
struct Growing : Component {
    void Awake() override { RectTransform::Need(gameObject)->OnSizeChanged.Add(this, &Growing::Grow); }
    void Grow() {
        GameObject* beside = gameObject->Parent();
        if (beside->Children().size() > 20) return;
        new GameObject("sibling", beside);
        LayoutNow((new GameObject("row", gameObject))->AddComponent<Column>()->gameObject);
        LayoutNow(beside);
    }
};
COMPONENT(Growing)
}

TEST("rectangles stay anchored to their parent on every screen") {
    const char* text = R"(ui-anchors { Canvas  @panel { fill: [100 50 100 50]
        @corner { at: [top-left 20 -20] size: [400 100] }
        @bar { fill: [0 0 0 -] size: [0 80] }
        @middle { at: center size: [200 100] pivot: [0 0] }
        @rest { fill: 10 } } })";
    struct { int width, height; const char *panel, *corner, *bar, *middle, *rest; } cases[] = {
        {1920, 1080, "100 50 1720 980 ", "120 910 400 100 ", "100 950 1720 80 ", "960 540 200 100 ", "110 60 1700 960 "},
        {960, 720, "50 25 860 670 ", "60 635 200 50 ", "50 655 860 40 ", "480 360 100 50 ", "55 30 850 660 "},
        {2520, 1080, "100 50 2320 980 ", "120 910 400 100 ", "100 950 2320 80 ", "1260 540 200 100 ", "110 60 2300 960 "},
    };
    GameObject* root = Make("ui-anchors", text);
    for (auto& c : cases) {
        Phone phone(c.width, c.height);
        LayoutCanvases();
        GameObject* panel = root->FindChild("panel");
        CHECK_EQUAL(Place(panel), c.panel);
        CHECK_EQUAL(Place(panel->FindChild("corner")), c.corner);
        CHECK_EQUAL(Place(panel->FindChild("bar")), c.bar);
        CHECK_EQUAL(Place(panel->FindChild("middle")), c.middle);
        CHECK_EQUAL(Place(panel->FindChild("rest")), c.rest);
    }
}

TEST("a rectangle keeps its local place or its place on the screen when it is moved to another parent") {
    Phone phone(1920, 1080);
    GameObject* root = Make("ui-moved", R"(ui-moved { Canvas
        @a { at: [left 0 0] size: [400 400] @item { at: [top-left 10 -10] size: [50 50] } }
        @b { at: [right 0 0] size: [800 800] } })");
    GameObject *item = root->FindChild("a/item"), *b = root->FindChild("b");
    CHECK_EQUAL(Place(item), "10 680 50 50 ");
    item->SetParent(b, false);
    CHECK_EQUAL(Place(item), "1130 880 50 50 ");
    item->SetParent(root->FindChild("a"), true);
    CHECK_EQUAL(Place(item), "1130 880 50 50 ");
    auto* rect = RectTransform::Of(item);
    rect->SetAnchoredPosition({20.1f, 30.7f});
    RectTransform::Of(root->FindChild("a"))->SetSize({500, 300});
    CHECK(rect->AnchoredPosition() == Vec2(20.1f, 30.7f));
}

TEST("rows, columns and fitters follow their content, and leave animated children alone") {
    Phone phone(1920, 1080);
    GameObject* root = Make("ui-layout", R"(ui-layout { Canvas
        @list { at: [top-left 0 0] size: [300 0] SizeFitter Column { spacing: 10 padding: [20 5 20 5] controlWidth expandWidth }
            @one { size: [10 50] } @two { size: [10 70] } @hidden { active: no size: [10 500] } }
        @row { at: [bottom-left 0 0] size: [600 100] Row { controlWidth controlHeight expandHeight }
            @fixed { LayoutElement { preferredWidth: 100 } } @wide { LayoutElement { flexibleWidth: 2 } } @narrow { LayoutElement { flexibleWidth: 1 preferredWidth: 50 } } }
        @cells { at: [bottom-right 0 0] size: [250 250] Grid { cellSize: [100 100] spacing: [10 10] childAlignment: top-left }
            @a { size: [1 1] } @b { size: [1 1] } @c { size: [1 1] } }
        @tight { at: [top-right 0 0] size: [250 50] Grid { cellSize: [100 100] childAlignment: top-left }
            @a { size: [1 1] } @b { size: [1 1] } @c { size: [1 1] } } })");
    GameObject* list = root->FindChild("list");
    CHECK_EQUAL(Place(list), "0 940 300 140 ");
    CHECK_EQUAL(Place(list->FindChild("one")), "20 1025 260 50 ");
    CHECK_EQUAL(Place(list->FindChild("two")), "20 945 260 70 ");
    CHECK_EQUAL(Place(root->FindChild("row/fixed")), "0 0 100 100 ");
    CHECK_EQUAL(Place(root->FindChild("row/wide")), "100 0 300 100 ");
    CHECK_EQUAL(Place(root->FindChild("row/narrow")), "400 0 200 100 ");
    CHECK_EQUAL(Place(root->FindChild("cells/c")), "1670 40 100 100 ");
    CHECK_EQUAL(Place(root->FindChild("tight/c")), "1770 1030 50 50 ");

    auto* one = RectTransform::Of(list->FindChild("one"));
    Vec2 home = one->AnchoredPosition();
    one->SetAnchoredPosition(home + Vec2{7, 0});
    LayoutCanvases();
    CHECK(one->AnchoredPosition() == home + Vec2(7, 0));
    list->FindChild("hidden")->SetActive(true);
    LayoutCanvases();
    CHECK_EQUAL(Place(list), "0 430 300 650 ");

    list->FindChild("hidden")->SetActive(false);
    for (bool shown : {false, true}) {                    // what is below it moves up, and down again
        list->FindChild("one")->SetActive(shown);
        LayoutCanvases();
        CHECK_EQUAL(Place(list->FindChild("two")), shown ? "20 945 260 70 " : "20 1005 260 70 ");
    }
}

TEST("handlers of OnSizeChanged may create rows and siblings and lay them out") {
    const char* text = R"(ui-growing { Canvas
        @list { fill Column { controlWidth controlHeight expandWidth expandHeight }
            @one { size: [10 50] Growing Column { controlWidth controlHeight expandHeight } } @two { size: [10 70] Growing } } })";
    GameObject* list = Make("ui-growing", text)->FindChild("list");
    for (int width : {1000, 1600, 1200}) {
        Phone phone(width, 800);
        LayoutCanvases();
        float all = 0;                                    // they share the room, down to the newest
        for (GameObject* child : list->Children()) all += RectTransform::Of(child)->Height();
        CHECK_NEAR(all, RectTransform::Of(list)->Height(), 0.1);
    }
    CHECK(list->Children().size() > 4);
}

TEST("a list that is disabled while it is dragged comes back at rest and in its bounds") {
    Phone phone(1920, 1080);
    GameObject* root = Make("ui-away", R"(ui-away { Canvas
        @area { at: center size: [400 400] Image ScrollArea @content { fill: [0 0 0 -] size: [0 1000] } } })");
    GameObject* area = root->FindChild("area");
    float home = area->FindChild("content")->LocalPosition().y;
    Touch({960, 600}, true);
    Touch({960, 500}, true);
    Touch({960, 400}, true);
    CHECK(area->FindChild("content")->LocalPosition().y < home - 40);
    area->SetActive(false);
    Touch({960, 400}, false);
    area->SetActive(true);
    CHECK_NEAR(area->FindChild("content")->LocalPosition().y, home, 0.01);
    RunFrame(1 / 60.);
    CHECK_NEAR(area->FindChild("content")->LocalPosition().y, home, 0.01);
    Touch({960, 600}, true);                              // and it can be dragged again
    Touch({960, 700}, true);
    Touch({960, 800}, true);
    CHECK(area->FindChild("content")->LocalPosition().y > home + 40);
    Touch({960, 800}, false);
}

TEST("touches go to the nearest handler above what was touched") {
    Phone phone(1920, 1080);
    heard.clear();
    GameObject* root = Make("ui-bubble", R"(ui-bubble { Canvas
        @outer { at: center size: [800 600] Hearing Image
            @inner { at: center size: [400 300] Image @text { fill Text { text: hello } } }
            @free { at: [top 0 0] size: [100 100] Image CanvasGroup { blocksRaycasts: no } } } })");
    Tap({960, 540});
    CHECK_EQUAL(heard, "outer:enter outer:down outer:up outer:click outer:exit ");
    CHECK_EQUAL(Pointers::RaycastAll({960, 540}).size(), 3u);
    CHECK_EQUAL(Pointers::Raycast({960, 820})->gameObject->name, "outer");
    CHECK(!Pointers::IsOverUI({10, 10}));

    heard.clear();                                        // lifted elsewhere: no click
    Touch({960, 540}, true);
    Touch({10, 10}, false);
    CHECK_EQUAL(heard, "outer:enter outer:down outer:exit outer:up ");

    heard.clear();                                        // a drag that another one handles ends the press
    root->FindChild("outer")->AddComponent<Dragging>();
    root->FindChild("outer/inner")->AddComponent<Hearing>();
    Touch({960, 540}, true);
    Touch({1000, 540}, true);
    Touch({1000, 540}, false);
    CHECK_EQUAL(heard, "inner:enter outer:enter inner:down inner:up outer:begin outer:end inner:exit outer:exit ");

    heard.clear();                                        // its own drag ends before the click that still comes
    root->FindChild("outer/inner")->AddComponent<Dragging>();
    Touch({960, 540}, true);
    Touch({1000, 540}, true);
    Touch({1000, 540}, false);
    CHECK_EQUAL(heard, "inner:enter outer:enter inner:down inner:begin inner:up inner:end inner:click inner:exit outer:exit ");
}

TEST("a button clicks only when it could be clicked as the finger came down and as it left") {
    Phone phone(1920, 1080);
    GameObject* root = Make("ui-press", "ui-press { Canvas @group { fill CanvasGroup @b { at: center size: [400 100] Image Button } } }");
    auto button = root->GetComponentInChildren<Button>();
    auto group = root->GetComponentInChildren<CanvasGroup>();
    int clicks = 0;
    EventToken token = button->onClick.Listen([&] { clicks++; });
    Vec2 at{960, 540};
    struct { bool before, during, group; int clicks; } cases[] = {{true, true, true, 1}, {false, true, true, 0}, {true, false, true, 0}, {true, true, false, 0}};
    for (auto& c : cases) {
        clicks = 0;
        group->interactable = c.group;
        button->interactable = c.before;
        Touch(at, true);
        button->interactable = c.during;
        Touch(at, false);
        CHECK_EQUAL(clicks, c.clicks);
    }
    for (bool usable : {false, true}) {                   // a button looks disabled for its own sake, not because its screen still fades in
        group->interactable = !usable;
        button->interactable = usable;
        Frames(9);
        CHECK_EQUAL(button->GetComponent<Image>()->tint == button->colors.disabled, !usable);
    }
    group->interactable = button->interactable = true;
    PutGameAside(true);                                   // also while a browser has no graphics: then the picture is black
    Input::FeedTouch(0, at, true);
    Input::FeedTouch(0, at, false);
    PutGameAside(false);
    RunFrame(0);
    CHECK_EQUAL(clicks, 0);
    Touch(at, true);
    Pointers::Release();                                  // the game went to the background
    Touch(at, false);
    CHECK_EQUAL(clicks, 0);
    auto touch = [&](bool pressed, bool moves) { Input::FeedTouch(0, at, pressed, moves); RunFrame(0); };
    touch(true, false);
    FocusGame(false);
    touch(true, true);                                    // the finger has stayed on the glass
    touch(true, true);
    touch(false, false);
    CHECK_EQUAL(clicks, 0);
    Tap(at);
    CHECK_EQUAL(clicks, 1);
    Input::FeedTouch(0, at, true);
    Input::Release();                                     // the system took the finger over, in the frame in which it came down
    Touch(at, false);
    CHECK_EQUAL(clicks, 1);
    Input::SetTouchscreen(false);
    Input::FeedMouse(at);
    Input::FeedMouse(MouseButton::Left, true);
    FocusGame(false);                                     // the same with a mouse, which is still held as it moves on
    RunFrame(0);
    Input::FeedMouse(at);
    RunFrame(0);
    Input::FeedMouse(MouseButton::Left, false);
    RunFrame(0);
    CHECK_EQUAL(clicks, 1);
}

TEST("quick taps that go on after a dialog has closed don't reach what lay behind it") {
    Phone phone(1920, 1080);
    GameObject* root = Make("ui-double", R"(ui-double { Canvas
        @behind { fill Image Button } @dialog { fill Image @yes { at: center size: [400 100] Image Button } } })");
    int clicks = 0;
    EventToken behind = root->FindChild("behind")->GetComponent<Button>()->onClick.Listen([&] { clicks++; });
    GameObject* dialog = root->FindChild("dialog");
    EventToken closes = dialog->GetComponentInChildren<Button>()->onClick.Listen([&] { dialog->SetActive(false); });
    struct { double seconds; Vec2 at; int clicks; } cases[] = {{0.2, {970, 545}, 0}, {0.5, {970, 545}, 1}, {0.2, {1500, 545}, 1}};
    for (auto& c : cases) {
        clicks = 0;
        dialog->SetActive(true);
        Tap({960, 540});
        Time::unscaledTime += c.seconds;
        Tap(c.at);
        CHECK_EQUAL(clicks, c.clicks);
        Time::unscaledTime += c.seconds;
        Tap(c.at);
        CHECK_EQUAL(clicks, c.clicks ? 2 : 0);
        Time::unscaledTime += 1;
    }
    clicks = 0;
    dialog->SetActive(true);
    for (int taps = 0; taps < 5; taps++, Time::unscaledTime += 0.2) Tap({960, 540});
    CHECK_EQUAL(clicks, 1);                               // who goes on for a second means what is there now
}

TEST("what is clipped away or turned aside isn't touched there") {
    Phone phone(1920, 1080);
    GameObject* root = Make("ui-clip", R"(ui-clip { Canvas
        @window { at: center size: [400 200] ClipRect { padding: [50 0 0 0] } @big { at: center size: [1000 1000] Image } }
        @card { at: [left 100 0] size: [400 400] @face { fill rotation: [0 60 0] Image } } })");
    GameObject* big = root->FindChild("window/big");
    auto hit = [](Vec2 at) { Graphic* g = Pointers::Raycast(at); return g ? g->gameObject->name : ""; };
    CHECK_EQUAL(hit({960, 540}), "big");
    CHECK_EQUAL(hit({960, 660}), "");
    CHECK_EQUAL(hit({790, 540}), "");
    CHECK_EQUAL(hit({830, 540}), "big");
    big->SetActive(false);

    // Turned by 60 degrees its near edge looks higher than its far one.
    auto* face = RectTransform::Of(root->FindChild("card/face"));
    float left = face->ScreenPoint({0, 1}).y - face->ScreenPoint({0, 0}).y, right = face->ScreenPoint({1, 1}).y - face->ScreenPoint({1, 0}).y;
    CHECK(std::abs(left - right) > 50);
    CHECK_EQUAL(hit({110, 540}), "");
    Vec2 local;
    CHECK(face->ScreenToLocal(face->ScreenPoint({0.25f, 0.75f}), local));
    CHECK_NEAR(local.x, -100, 0.1);
    CHECK_NEAR(local.y, 100, 0.1);
}

TEST("sliders, toggles and scroll areas work by touch") {
    Phone phone(1920, 1080);
    GameObject* root = Make("ui-controls", R"(ui-controls { Canvas
        @slider { at: [top 0 0] size: [1000 100] Image Slider { maxValue: 10 wholeNumbers } @fillRect { fill Image } }
        @toggle { at: [bottom 0 0] size: [100 100] Image Toggle @checkmark { fill Image } }
        @area { at: center size: [400 400] Image ScrollArea { elasticity: 0 inertia: no } @content { fill: [0 0 0 -] size: [0 1000]
            @b { at: [top 0 0] size: [400 100] Image Button } } } })");
    auto slider = root->GetComponentInChildren<Slider>();
    Tap({460 + 720, 1030});
    CHECK_NEAR(slider->Value(), 7, 0);
    CHECK_EQUAL(Place(slider->fillRect->gameObject), "460 980 700 100 ");
    auto toggle = root->GetComponentInChildren<Toggle>();
    CHECK(!toggle->checkmark->Enabled());
    Tap({960, 50});
    CHECK(toggle->IsOn() && toggle->checkmark->Enabled());

    auto area = root->GetComponentInChildren<ScrollArea>();
    int clicks = 0;
    EventToken token = root->FindChild("area/content/b")->GetComponent<Button>()->onClick.Listen([&] { clicks++; });
    CHECK_NEAR(area->NormalizedPosition().y, 1, 1e-4);
    Touch({960, 700}, true);
    Touch({960, 680}, true);
    for (int i = 0; i < 10; i++) Touch({960, 680 + 100.f * float(i)}, true);
    Touch({960, 1580}, false);
    CHECK_NEAR(area->NormalizedPosition().y, 0, 1e-4);
    CHECK_EQUAL(clicks, 0);
}

TEST("a list runs on after a swipe until a touch stops it, and follows one finger at a time") {
    Phone phone(1920, 1080);
    GameObject* root = Make("ui-swipe", R"(ui-swipe { Canvas
        @area { at: center size: [400 400] Image ScrollArea @content { fill: [0 0 0 -] size: [0 9000] Image Button } } })");
    GameObject* content = root->FindChild("area/content");
    int clicks = 0;
    EventToken token = content->GetComponent<Button>()->onClick.Listen([&] { clicks++; });
    auto wait = [](int frames) { for (int i = 0; i < frames; i++) RunFrame(1 / 60.); };
    auto at = [&] { return content->LocalPosition().y; };
    auto swipe = [&](int rest) {
        for (int i = 0; i <= 6; i++) Touch({960, 400 + float(i) * 40}, true);
        wait(rest);
        Touch({960, 640}, false);
    };
    struct { int rest, run; bool runs, clicks; } cases[] = {   // frames that the finger rests before it is lifted, and that the list may run before the next tap
        {0, 10, true, false}, {0, 110, true, true}, {12, 10, false, true}};
    for (auto& c : cases) {
        clicks = 0;
        swipe(c.rest);
        const float lifted = at();
        wait(c.run);
        CHECK((at() - lifted > 100) == c.runs);
        Touch({960, 500}, true);
        const float touched = at();
        Touch({960, 520}, true);                          // a tap may slide a little
        wait(30);
        CHECK_NEAR(at(), touched + (c.clicks ? 0 : 20), 0.01);
        Touch({960, 520}, false);
        CHECK_EQUAL(clicks, int(c.clicks));
        wait(60);
        CHECK_NEAR(at(), touched + (c.clicks ? 0 : 20), 1);
    }

    Touch({960, 400}, true);
    for (int i = 0; i <= 10; i++) Touch({960, 400 + float(i) * 10}, true);
    const float before = at();
    for (int i = 0; i <= 10; i++) { Input::FeedTouch(1, {900, 700 - float(i)}, true); wait(1); }   // a second finger rests
    CHECK_NEAR(at(), before, 0.01);
    Touch({960, 520}, true);
    CHECK_NEAR(at(), before + 20, 0.01);
    for (int i = 0; i <= 10; i++) { Input::FeedTouch(1, {900, 690 - float(i) * 10}, true); wait(1); }   // and drags in turn
    Touch({960, 520}, false);
    CHECK_NEAR(at(), before + 20 - 110 + Pointers::dragThreshold, 0.01);
}

TEST("a list runs as far after a swipe on a phone that makes two frames for each picture") {
    Phone phone(1920, 1080);
    GameObject* content = Make("ui-throw", R"(ui-throw { Canvas
        @area { at: center size: [400 400] Image ScrollArea @content { fill: [0 0 0 -] size: [0 9000] } } })")->FindChild("area/content");
    float ran[2];
    for (int slow : {0, 1}) {
        const double picture = slow ? 1 / 24. : 1 / 60.;
        auto move = [&](double time, bool pressed) { Input::FeedTouch(0, {960, 400 + float(time) * 1000}, pressed); RunPicture(picture, false); };
        for (double t = 0; t < 0.25; t += picture) move(t, true);
        move(0.25, false);
        const float lifted = content->LocalPosition().y;
        for (double t = 0; t < 1; t += picture) RunPicture(picture, false);
        ran[slow] = content->LocalPosition().y - lifted;
    }
    CHECK_NEAR(ran[1] / ran[0], 1, 0.1);
}

TEST("a tap may slide by the same part of every screen, but a slider follows at once") {
    Phone phone(3840, 2160);
    GameObject* root = Make("ui-slide", R"(ui-slide { Canvas
        @area { at: center size: [400 400] Image ScrollArea @content { fill Image Button } }
        @slider { at: top size: [1000 100] Image Slider { maxValue: 1000 } @fillRect { fill Image } } })");
    for (auto [way, clicked] : {std::pair{54.f, true}, {58.f, false}}) {
        bool clicks = false;
        EventToken token = root->GetComponentInChildren<Button>()->onClick.Listen([&] { clicks = true; });
        Touch({1920, 1080}, true);
        Touch({1920, 1080 + way}, true);
        Touch({1920, 1080 + way}, false);
        CHECK_EQUAL(clicks, clicked);
    }
    auto slider = root->GetComponentInChildren<Slider>();
    Touch({1920, 2100}, true);
    const float before = slider->Value();
    Touch({1925, 2100}, true);
    CHECK(slider->Value() > before);
    Touch({1925, 2100}, false);
}

TEST("a text field takes keys, a phone's keyboard and pasted text") {
    Phone phone(1920, 1080);
    GameObject* root = Make("ui-field", "ui-field { Canvas @field: text-field { at: center TextInput.characterLimit: 9 } }");
    auto input = root->GetComponentInChildren<TextInput>();
    std::string ends;
    EventToken token = input->onEndEdit.Listen([&](const std::string& text) { ends += text + "."; input->SetText("", false); });
    Tap({960, 540});
    CHECK(input->IsFocused() && !input->placeholder->Enabled());
    struct { std::vector<const char*> strokes; const char* text; int caret; } steps[] = {   // strokes with a colon are keys
        {{"a\u017c\u00f3\u0142"}, "a\u017c\u00f3\u0142", 4},
        {{":Left", ":Left", ":Left"}, "a\u017c\u00f3\u0142", 1},   // held: it repeats
        {{"<b>"}, "a<b>\u017c\u00f3\u0142", 4},
        {{":Backspace", ":Backspace", ":Backspace", "i"}, "ai\u017c\u00f3\u0142", 2},   // a corrected word comes at once
        {{":Delete"}, "ai\u00f3\u0142", 2},
        {{"one\ntwo\x07 three"}, "aione t\u00f3\u0142", 7},      // as much as fits, in one line
        {{":End", ":Delete", ":Backspace"}, "aione t\u00f3", 8},
        {{":Home", ":Backspace", ":Left", ":Delete"}, "ione t\u00f3", 0},
    };
    for (auto& s : steps) {
        for (std::string stroke : s.strokes) if (stroke[0] == ':') Input::FeedKey(stroke.substr(1), true); else Input::FeedText(stroke);
        RunFrame(1 / 60.);
        CHECK_EQUAL(input->GetText(), s.text);
        CHECK_EQUAL(input->textComponent->text, s.text);
        CHECK_EQUAL(input->Caret(), s.caret);
    }
    Input::FeedKey("Return", true);
    RunFrame(1 / 60.);
    Input::Release();
    RunFrame(1 / 60.);
    CHECK_EQUAL(ends, "ione t\u00f3.");
    CHECK(!input->IsFocused() && input->placeholder->Enabled());

    input->characterLimit = 0;                            // a long text moves, so that the caret is always seen
    input->SetText("the quick brown fox jumps over the lazy dog");
    auto* rect = RectTransform::Of(input->gameObject);
    Rect field = rect->ScreenArea(rect->LocalRect());
    Tap({field.x + 60, 540});
    CHECK(input->Caret() < 5);
    for (const char* key : {"End", "Left", "Home", "Right"}) {
        Input::FeedKey(key, true);
        RunFrame(1 / 60.);
        CHECK(input->caret->Enabled() && field.Contains(input->caret->Transform()->ScreenPoint()));
    }
    Input::Release();
    RunFrame(1 / 60.);
    root->SetActive(false);
    CHECK(!input->IsFocused());
}

TEST("a dropdown's list opens where there is room, and closes by a choice, a tap beside it, and with its dropdown") {
    Phone phone(1920, 1080);
    GameObject* root = Make("ui-dropdown", R"(ui-dropdown { Canvas @group { fill
        @high: dropdown { at: [top 0 -200] Dropdown { options: [LevelRun Modifiers Endless] } }
        @low: dropdown { at: [bottom 0 100] Dropdown { options: [a b]  value: 7 } } } })");
    auto high = root->FindChild("group/high")->GetComponent<Dropdown>();
    auto low = root->FindChild("group/low")->GetComponent<Dropdown>();
    std::string chosen;
    EventToken token = high->onValueChanged.Listen([&](int i) { chosen += high->Options()[size_t(i)] + " "; });
    const Vec2 atHigh{960, 830}, atLow{960, 150};
    auto open = [&](Vec2 at) {
        Tap(at);
        GameObject* list = root->Children().back();
        return list->GetComponentInChildren<ScrollArea>() ? Place(list->GetComponentInChildren<ScrollArea>()->gameObject) : "closed";
    };
    CHECK_EQUAL(high->caption->text, "LevelRun");
    CHECK_EQUAL(open(atHigh), "750 544 420 240 ");
    Tap({960, 660});                                      // the second
    CHECK_EQUAL(chosen, "Modifiers ");
    CHECK_EQUAL(high->caption->text, "Modifiers");
    CHECK(!high->IsOpen() && root->Children().size() == 1);

    CHECK_EQUAL(open(atLow), "750 196 420 160 ");
    Tap(atHigh);                                          // what lies below the list isn't touched
    CHECK(!low->IsOpen() && !high->IsOpen());
    open(atLow);
    Input::FeedKey("Escape", true);
    RunFrame(1 / 60.);
    Input::Release();
    RunFrame(1 / 60.);
    CHECK(!low->IsOpen() && low->Value() == 1);           // clamped to the last option

    std::vector<std::string> many;
    for (int i = 0; i < 60; i++) many.push_back(std::to_string(i));
    high->SetOptions(many);
    high->SetValue(40, false);
    CHECK_EQUAL(open(atHigh), "750 0 420 784 ");
    GameObject* list = root->Children().back();
    auto area = list->GetComponentInChildren<ScrollArea>();
    Rect option = RectTransform::Of(area->content->gameObject->Children()[40])->ScreenArea({0, 0, 1, 1});
    CHECK(option.y > 0 && option.y < 784);
    root->FindChild("group")->SetActive(false);
    CHECK(!high->IsOpen() && root->Children().size() == 1);
}

TEST("parts of one template that look alike each find their own handles") {
    GameObject* root = Make("ui-twins", "ui-twins { Canvas @a: slider {} @b: slider {} }");
    for (const char* name : {"a", "b"}) {
        auto slider = root->FindChild(name)->GetComponent<Slider>();
        CHECK(slider->handleRect->gameObject->IsChildOf(slider->gameObject) && slider->target->gameObject->IsChildOf(slider->gameObject));
    }
}

NATIVE_TEST("a canvas draws particles in its order, cut and on its own clock, and graphics of one material with values of their own") {
    App::Open({.width = 200, .height = 100, .window = false});
    {
        Phone phone(200, 100);
        Time::timeScale = 0;                              // the game is paused
        Make("ui-drawn", R"(ui-drawn { Canvas { scaling: Constant }
            @below { fill Image { color: #00f material: shared-look } }
            @half { fill: [0 0 100 0] ClipRect
                @sparks { at: center ParticleSystem { unscaledTime rate: 0 bursts: [{ count: 20 }] shape: Box shapeSize: [200 100] speed: 0
                    lifetime: 100 startSize: 600 startColor: #f00 sprite: square } } }
            @cover { at: left size: [20 100] Image { color: #fff material: shared-look block { _Color: #0f0 } } } }
            shared-look: Material {})");
        RunFrame(1 / 60.);
        RunFrame(1 / 60.);
        Picture seen = ReadPicture();
        struct { int x; Color color; } cases[] = {{10, {0, 1, 0, 1}}, {60, {1, 0, 0, 1}}, {150, {0, 0, 1, 1}}};
        for (auto& c : cases) CHECK(seen.At(c.x, 50) == c.color);
    }
    App::Close();
}

NATIVE_TEST("the world is drawn wherever a cover doesn't hide it completely, in less detail if asked, and texts stay above it") {
    App::Open({.width = 200, .height = 100, .window = false});
    {
        Phone phone(200, 100);
        auto* camera = (new GameObject("Camera"))->AddComponent<Camera>();
        camera->backgroundColor = {1, 0, 0, 1};
        GameObject* root = Make("ui-covering", R"(ui-covering { Canvas { scaling: Constant } CanvasGroup {}
            @low { fill: [0 - 0 0] size: [0 60] Image { color: #00f } WorldCover } })");
        auto* low = RectTransform::Of(root->FindChild("low"));
        struct { float scale, alpha; Vec2 moved; const char *under, *above; } cases[] = {   // colours at heights 20 and 80
            {1, 1, {}, "001", "100"}, {0.75f, 1, {}, "001", "100"}, {1, 0, {}, "100", "100"}, {0.75f, 0, {}, "100", "100"},
            {1, 1, {0, 40}, "100", "001"}, {1, 1, {100, 0}, "100", "100"},
        };
        for (auto& c : cases) {
            PostEffects::Current().worldScale = c.scale;
            root->GetComponent<CanvasGroup>()->alpha = c.alpha;
            low->SetAnchoredPosition(c.moved);
            RunFrame(1 / 60.);
            Picture seen = ReadPicture();
            auto at = [&](int y) { Color p = seen.At(50, y); return std::string{p.r > 0.9f ? '1' : '0', p.g > 0.9f ? '1' : '0', p.b > 0.9f ? '1' : '0'}; };
            CHECK_EQUAL(seen.width, 200);
            CHECK_EQUAL(at(20) + at(80), std::string(c.under) + c.above);
        }
        PostEffects::Current() = {};
    }
    App::Close();
}

NATIVE_TEST("a canvas in the world is only shown by its own camera, if that sees it") {
    App::Open({.width = 200, .height = 100, .window = false});
    {
        Phone phone(200, 100);
        Camera* cameras[2];                               // they see the canvas on the left and on the right
        for (int i = 0; i < 2; i++) {
            cameras[i] = (new GameObject("Camera"))->AddComponent<Camera>();
            cameras[i]->gameObject->SetPosition({i ? -5.f : 5.f, 0, -10});
            cameras[i]->depth = float(i);
            cameras[i]->clear = !i;
        }
        auto canvas = Make("ui-placed", "ui-placed { size: [2 2]  Canvas { mode: World }  @face { fill  Image { color: #f00 } } }")->GetComponent<Canvas>();
        struct { Camera* own; LayerMask seen; bool isOn; const char* shown; } cases[] = {
            {nullptr, LayerMask(AllLayers), true, "11"}, {cameras[1], LayerMask(AllLayers), true, "01"}, {cameras[1], LayerMask(0u), true, "10"},
            {cameras[1], LayerMask(AllLayers), false, "10"}};
        for (auto& c : cases) {
            canvas->camera = c.own;
            cameras[1]->cullingMask = c.seen;
            cameras[1]->SetEnabled(c.isOn);
            RunFrame(1 / 60.);
            Picture seen = ReadPicture();
            auto at = [&](int x) { return seen.At(x, 50).r > 0.9f ? '1' : '0'; };
            CHECK_EQUAL((std::string{at(57), at(143)}), c.shown);
        }
    }
    App::Close();
}

TEST("a bar fills from any side, and its corners keep their size") {
    GameObject* root = Make("ui-bar", "ui-bar { Canvas @bar { at: center size: [200 40] Image { sprite: bar-face type: Filled } } }");
    auto image = root->FindChild("bar")->GetComponent<Image>();
    const float corner = image->sprite->border.left;
    struct { FillMethod method; Align from; float amount; Rect seen; float firstEdge; } cases[] = {
        {FillMethod::Horizontal, Align::Left, 0.5f, {-100, -20, 100, 40}, -100 + corner},
        {FillMethod::Horizontal, Align::Right, 0.25f, {50, -20, 50, 40}, 100 - corner},
        {FillMethod::Vertical, Align::Top, 0.5f, {-100, 0, 200, 20}, -100 + corner},
    };
    for (auto& c : cases) {
        image->fillMethod = c.method;
        image->fillOrigin = c.from;
        image->fillAmount = c.amount;
        FlatMesh mesh;
        image->Build(mesh, {});
        Vec3 low{Infinity, Infinity}, high{-Infinity, -Infinity};
        float edge = Infinity;                            // of the first column
        for (size_t i = 0; i < mesh.vertices.size(); i += 4) {
            const Vec3 from = mesh.vertices[i].position, to = mesh.vertices[i + 2].position;
            if (to.x <= from.x || to.y <= from.y) continue;
            low = {std::min(low.x, from.x), std::min(low.y, from.y)};
            high = {std::max(high.x, to.x), std::max(high.y, to.y)};
            edge = std::min(edge, to.x);
        }
        CHECK_NEAR(low.x, c.seen.x, 0.01);
        CHECK_NEAR(high.x, c.seen.Right(), 0.01);
        CHECK_NEAR(low.y, c.seen.y, 0.01);
        CHECK_NEAR(high.y, c.seen.Top(), 0.01);
        CHECK_NEAR(edge, c.firstEdge, 0.01);
    }
}

TEST("the checker finds cut-off texts, keys, overlaps and what hides under a notch") {
    Phone phone(1920, 1080, {100, 0, 1820, 1080});
    GameObject* root = Make("ui-faults", R"(ui-faults { Canvas
        @fine { at: [center 0 200] size: [400 100] Image Button @label { fill Text { text: Resume align: center } } }
        @long { at: [center 0 -200] size: [200 40] Text { text: "far too long for this" size: 40 } }
        @key { at: [center 0 -450] size: [400 40] Text { text: PAUSE_RESUME } }
        @notch { at: [left 10 0] size: [200 100] Image Button }
        @over { at: [center 300 220] size: [400 100] Image Button }
        @safe { SafeArea @b { at: [bottom-left 0 0] size: [100 100] Image Button } }
        @row { fill: [0 0 0 980] ClipRect @b { at: [left 0 0] size: [100 100] Image Button } }
        @title { at: [center 700 -200] size: [400 200] Text { text: Behind size: 100 align: center } }
        @panel { at: [center 700 -330] size: [400 240] Image @text { at: [top 0 -5] size: [200 40] Text { text: Before align: center } } }
        @message { at: [center -250 200] size: [200 60] CanvasGroup { blocksRaycasts: no } Image @text { fill Text { text: Hello } } } })");
    std::string all;
    for (auto& fault : FindLayoutFaults()) all += fault + "\n";
    CHECK_EQUAL(all, "ui-faults/long: the text 'far too long for this' doesn't fit\n"
                     "ui-faults/key: 'PAUSE_RESUME' is a key without a text\n"
                     "ui-faults/notch: the button leaves the safe part of the screen\n"
                     "ui-faults/message: it hides the button ui-faults/fine\n"
                     "ui-faults/over: the button overlaps ui-faults/fine\n");
    GameObject* dialog = new GameObject("dialog", root);  // faults that a dialog covers don't count
    dialog->AddComponent<Image>()->Transform()->Fill();
    CHECK(FindLayoutFaults().size() < 4);
}

TEST("the checker finds letters and touch areas that are too small on a phone") {
    Phone phone(2532, 1170);                            // 1080 canvas units are 390 points
    Screen::dpi = 3 * Screen::PointsPerInch;
    Make("ui-sizes", R"(ui-sizes { Canvas
        @letters { at: [center 0 400] size: [400 100] Text { text: Small size: 30 } }
        @readable { at: [center 0 280] size: [400 100] Text { text: Readable size: 31 } }
        @part { at: [center 0 160] size: [400 100] Text { text: "Half <size=50%>of it</size>" size: 40 } }
        @faint { at: [center 0 40] size: [400 100] Text { text: Faint size: 20 color: white/50 } }
        @beside { at: [center 500 400] size: [400 100] scale: 0.7 Text { text: Beside size: 34 } }
        @thin { at: [center -700 0] size: [400 96] Image Button }
        @grown { at: [center -700 -200] size: [400 96] Image Button @reach { fill: -14 Image { color: #0000 } } }
        @covered { at: [center 0 -300] size: [200 200] Image Button } @cover { at: [center 60 -300] size: [100 200] Image } })");
    std::string all;
    for (auto& fault : FindLayoutFaults()) all += fault + "\n";
    CHECK_EQUAL(all, "ui-sizes/letters: the text 'Small' has only 10.8 points\n"
                     "ui-sizes/part: the text 'Half of it' has only 7.2 points\n"
                     "ui-sizes/thin: a finger has only 34.7 points to touch the button\n"
                     "ui-sizes/covered: a finger has only 39.7 points to touch the button\n");
}
