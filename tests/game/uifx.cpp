// Effects of the screens: what they show, and that one cut short leaves no trace.
#include "engine/draw/material.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/uifx/ShimmerController.h"
#include "game/uifx/TMPGlowThemer.h"
#include "game/uifx/UICardFlip.h"
#include "game/uifx/UIDenyShake.h"
#include "game/uifx/UIDiscardEffect.h"
#include "game/uifx/UIGradient.h"
#include "game/uifx/UISelectedConnectionLine.h"
#include "tests/game/setup.h"
#include "tests/test.h"

namespace {
// A canvas with what the text describes on it.
struct Easel {
    GameObject* canvas = new GameObject("canvas");
    GameObject* top;
    explicit Easel(const std::string& content) {
        UseGameAssets();
        canvas->AddComponent<Canvas>();
        static int count = 0;
        std::string name = "stage-" + std::to_string(count++);
        Assets::LoadText(name + " { " + content + " }", "stage.txt");
        top = Instantiate(Assets::Find<Template>(name), canvas);
    }
    ~Easel() { World::Clear(); }
    template <class T> T* Get(const char* path = "") const { return (*path ? top->FindChild(path).operator->() : top)->GetComponent<T>(); }
};

std::string Corners(const FlatMesh& mesh) {               // white, grey or black, as the vertices come
    std::string out;
    for (auto& v : mesh.vertices) out += v.color.r > 0.9f ? 'w' : v.color.r < 0.1f ? 'b' : 'g';
    return out;
}
}

TEST("a gradient colours the corners of a picture, and divides it to follow a circle") {
    Easel s("size: [200 100] Image UIGradient");
    auto* gradient = s.Get<UIGradient>();
    auto* image = s.Get<Image>();
    auto mesh = [&] {
        static FlatMesh mesh;
        mesh.Clear();
        image->Build(mesh, {});
        gradient->ModifyMesh(mesh, *image);
        return mesh;
    };
    CHECK_EQUAL(Corners(mesh()), "wwbb");                 // from below: left, right, and back
    const struct { float angle; const char* corners; } angles[] = {{0, "wbbw"}, {450, "wwbb"}, {-90, "bbww"}, {180, "bwwb"}};
    for (auto& a : angles) {
        gradient->SetAngle(a.angle);
        CHECK_EQUAL(Corners(mesh()), a.corners);
    }
    gradient->SetFourCorners({1, 1, 1, 1}, {0, 0, 0, 1}, {0, 0, 0, 1}, {0.5f, 0.5f, 0.5f, 1});
    CHECK_EQUAL(Corners(mesh()), "bgbw");

    gradient->SetMode(UIGradient::Mode::Radial);
    CHECK_EQUAL(mesh().vertices.size(), 96u);
    gradient->SetRadial({1.5f, -0.2f}, 1, 0);             // the lower right corner
    CHECK_EQUAL(Corners(mesh()), "bwgb");
    image->color.a = 0.5f;
    gradient->SetColors({1, 1, 1, 0}, {1, 1, 1, 0}, true);
    CHECK_EQUAL(mesh().vertices[0].color.a, 0.5f);
    gradient->SetAlphaMode(UIGradient::AlphaMode::OverrideGradient);
    CHECK_EQUAL(mesh().vertices[0].color.a, 0);
}

TEST("a card turns to its other face, also when it is put away in the middle") {
    Easel s("UICardFlip @front {} @back { active: no }");
    auto* card = s.Get<UICardFlip>();
    auto face = [&] { return std::string(s.top->FindChild("front")->ActiveSelf() ? "front" : "") + (s.top->FindChild("back")->ActiveSelf() ? "back" : ""); };
    card->FlipToBack(15);
    Wait(0.1);
    card->FlipCard();                                     // it turns already
    CHECK_EQUAL(face(), "front");
    Wait(0.5);
    CHECK_EQUAL(face(), "back");
    CHECK_NEAR((s.top->Rotation() * Vec3{1, 0, 0}).x, -std::cos(15 * DegToRad), 0.001);
    card->FlipToFront();
    Wait(0.1);
    s.top->SetActive(false);
    s.top->SetActive(true);
    CHECK(face() == "front" && !card->IsFlipped());
    card->FlipCard();
    Wait(0.5);
    CHECK_EQUAL(face(), "back");
}

TEST("a shake or a discard that is interrupted leaves everything in its place") {
    Easel s("CanvasGroup at: [center 40 30] UIDenyShake { flashOverlay: @flash } UIDiscardEffect @flash { active: no Image }");
    auto* rect = s.Get<RectTransform>();
    auto* shake = s.Get<UIDenyShake>();
    const Vec2 home{40, 30};
    shake->Play();
    Wait(0.05);
    CHECK(!(rect->AnchoredPosition() == home) && s.top->FindChild("flash")->ActiveSelf());
    shake->Play();
    Wait(0.05);
    s.top->SetActive(false);
    CHECK(rect->AnchoredPosition() == home && !s.top->FindChild("flash")->ActiveSelf());
    s.top->SetActive(true);

    Easel d("@card { at: [center 40 30] scale: 0.8 CanvasGroup } UIDiscardEffect { targetGroup: @card targetRect: @card }");
    auto* discard = d.Get<UIDiscardEffect>();
    auto* card = d.Get<RectTransform>("card");
    bool gone = false;
    discard->Play();
    Wait(0.2);
    discard->Play([&] { gone = true; });                  // from where the first one began
    Wait(0.5);
    CHECK(gone && card->gameObject->LocalScale().x < 0.5f);
    discard->Reset();
    CHECK(card->AnchoredPosition() == home && card->gameObject->LocalScale().x == 0.8f);
}

TEST("light runs through a picture once, and without a shader for it the picture flashes") {
    for (bool shader : {true, false}) {
        Easel s(std::string("ShimmerController { shimmerImage: @light } @light { Image { color: white/50 ") + (shader ? "material: shimmer" : "") + " } }");
        auto* light = s.Get<Image>("light");
        auto* shimmer = s.Get<ShimmerController>();
        CHECK(!light->gameObject->ActiveSelf());
        shimmer->Play();
        Wait(0.1);
        shimmer->Play();
        Wait(0.225);
        CHECK(light->gameObject->ActiveSelf());
        if (shader) CHECK_NEAR(light->block.GetFloat("_Progress"), 0.5, 0.1);
        else CHECK_NEAR(light->color.a, 0.85, 0.05);
        Wait(0.5);
        CHECK(!light->gameObject->ActiveSelf() && light->color.a == 0.5f);
    }
}

TEST("a line joins two things around the corner, and is gone with all its pieces") {
    Easel s("@a { at: [center -100 0] } @b { at: [center 100 50] } @line { active: no Image UISelectedConnectionLine { routing: ZBendHorizontalFirst bendBalance: 1 } }");
    auto* line = s.Get<UISelectedConnectionLine>("line");
    line->ShowBetween(s.Get<RectTransform>("a"), s.Get<RectTransform>("b"));
    Wait(0.3);
    const struct { const char* piece; float length, x; } pieces[] = {{"line", 190, -5}, {"line_Segment_1", 50, 90}, {"line_Segment_2", 10, 95}};
    for (auto& p : pieces) {
        auto* rect = s.Get<RectTransform>(p.piece);
        CHECK_NEAR(rect->Width(), p.length, 0.01);
        CHECK_NEAR(rect->AnchoredPosition().x, p.x, 0.01);
    }
    line->ShowBetween(nullptr, nullptr);
    Wait(0.3);
    for (auto& p : pieces) CHECK(!s.top->FindChild(p.piece)->ActiveSelf());
}

TEST("a glow says what its text says, and keeps behind it") {
    Easel s("@label { at: [center 10 20] Text { text: one color: white/50 } TMPGlowThemer }");
    s.Get<TMPGlowThemer>("label")->Apply(Color{1, 0, 0, 1}, Color{0, 1, 0, 1});
    s.Get<Text>("label")->text = "two";
    s.Get<RectTransform>("label")->SetAnchoredPosition({50, 20});
    Frames(1);
    auto* glow = s.Get<Text>("Generated TMP Glow");
    CHECK_EQUAL(glow->text, "two");
    CHECK(glow->Transform()->AnchoredPosition().x == 50 && glow->gameObject->SiblingIndex() == 0);
    CHECK(s.Get<Text>("label")->color.a == 0.5f && glow->color == (Color{0, 1, 0, 0.45f}));
}
