// Effects of the screens: what they show, and that an interrupted one leaves nothing changed.
#include "engine/draw/material.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/uifx/ConfiguredAnimator.h"
#include "game/uifx/MaterialDimController.h"
#include "game/uifx/ShimmerController.h"
#include "game/uifx/SoftMaskForUI.h"
#include "game/uifx/TMPGlowThemer.h"
#include "game/uifx/Tint.h"
#include "game/uifx/UI3DCanvas.h"
#include "game/uifx/UI3DPanel.h"
#include "game/uifx/UICardFlip.h"
#include "game/uifx/UIDenyShake.h"
#include "game/uifx/UIDiscardEffect.h"
#include "game/uifx/UIGradient.h"
#include "game/uifx/UIHoverPunch.h"
#include "game/uifx/UIMaterialModifier.h"
#include "game/uifx/UIPulse.h"
#include "game/uifx/UIPulseVertical.h"
#include "game/uifx/UIScaleAnimator.h"
#include "game/uifx/UIScreenFX.h"
#include "game/uifx/UISelectedConnectionLine.h"
#include "game/uifx/UIShimmer.h"
#include "game/uifx/UIUnlockTransition.h"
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

TEST("a card turns to its other face, also when it is disabled meanwhile") {
    Easel s("UICardFlip @front {} @back { active: no }");
    auto* card = s.Get<UICardFlip>();
    auto face = [&] { return std::string(s.top->FindChild("front")->ActiveSelf() ? "front" : "") + (s.top->FindChild("back")->ActiveSelf() ? "back" : ""); };
    card->FlipToBack(15);
    Wait(0.1);
    card->FlipCard();                                     // it is already turning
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
    card->FlipCard();
    Wait(0.1);
    card->SetEnabled(false);
    Wait(0.5);
    CHECK(face() == "front" && !card->IsFlipped());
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

TEST("an item disabled during its entrance or unlocking comes back complete, and its callback is called once") {
    Easel s("UIScaleAnimator");
    int entered = 0;
    for (int round = 1; round <= 3; round++) {
        if (round == 3) s.top->SetActive(false);          // disabled before it begins
        s.Get<UIScaleAnimator>()->PlayEntrance(0.2f, 0.4f, 0, s.top->GetOrAddComponent<CanvasGroup>(), [&] { entered++; });
        Wait(0.1);
        s.top->SetActive(false);
        s.top->SetActive(true);
        Wait(0.5);
        CHECK_EQUAL(entered, round);
        CHECK_EQUAL(s.top->LocalScale().x, 1);
        CHECK_EQUAL(s.Get<CanvasGroup>()->alpha, 1);
    }
    for (float moment : {0.1f, 0.4f}) {                   // while the lock fades, and in the punch after it
        Easel u("UIUnlockTransition { fadeOutTargets: [@lock] }  @lock {}");
        int unlocked = 0;
        EventToken heard = u.Get<UIUnlockTransition>()->OnComplete.Listen([&] { unlocked++; });
        u.Get<UIUnlockTransition>()->Play(true);
        Wait(moment);
        u.top->SetActive(false);
        CHECK(unlocked == 1 && !u.top->FindChild("lock")->ActiveSelf());
        CHECK_EQUAL(u.top->LocalScale().x, 1);
    }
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

TEST("a line joins two objects around a corner, and is removed with all its pieces") {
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
    s.top->SetActive(false);
    s.top->SetActive(true);
    Frames(1);
    CHECK(s.Get<Image>("line")->color.a > 0.2f);
    line->ShowBetween(nullptr, nullptr);
    Wait(0.3);
    for (auto& p : pieces) CHECK(!s.top->FindChild(p.piece)->ActiveSelf());
}

TEST("a glow has the same content as its text, stays behind it and fades with it") {
    Easel s("@label { at: [center 10 20] Text { text: one color: white/50 } CanvasGroup { alpha: 0.5 } TMPGlowThemer }");
    s.Get<TMPGlowThemer>("label")->Apply(Color{1, 0, 0, 1}, Color{0, 1, 0, 1});
    s.Get<Text>("label")->text = "two";
    s.Get<RectTransform>("label")->SetAnchoredPosition({50, 20});
    Frames(1);
    auto* glow = s.Get<Text>("Generated TMP Glow");
    CHECK_EQUAL(glow->text, "two");
    CHECK(glow->Transform()->AnchoredPosition().x == 50 && glow->gameObject->SiblingIndex() == 0);
    CHECK(s.Get<Text>("label")->color.a == 0.5f && glow->color == (Color{0, 1, 0, 0.45f}));
    auto* fade = s.Get<CanvasGroup>("Generated TMP Glow");
    CHECK(fade && fade->alpha == 0.5f);
    s.top->FindChild("label")->SetActive(false);
    CHECK(!glow->gameObject->ActiveSelf());
}

TEST("an authored animation plays with its delays, and repeats") {
    Easel s("size: [100 100] CanvasGroup UIAnimator { config: AnimationConfigSO { preset: FadeOut duration: 0.125 delay: 0.25 loop: yes loopDelay: 0.5 } }");
    auto* animator = s.Get<Animation::UIAnimator>();
    auto* group = s.Get<CanvasGroup>();
    struct Heard : Thing {
        int starts = 0, ends = 0;
        void Start() { starts++; }
        void End() { ends++; }
    } heard;
    animator->OnAnimationStart.Add(&heard, &Heard::Start);
    animator->OnAnimationComplete.Add(&heard, &Heard::End);
    animator->Play();
    Wait(0.2);
    CHECK_EQUAL(heard.starts, 0);
    CHECK(animator->IsPlaying());
    CHECK_EQUAL(group->alpha, 1);
    Wait(0.25);
    CHECK_EQUAL(heard.starts, 1);
    CHECK_EQUAL(heard.ends, 1);
    CHECK(animator->IsPlaying());
    CHECK_EQUAL(group->alpha, 0);
    Wait(0.75);                                           // 0.5 s until it repeats, which begins with a delay of 0.25 s
    CHECK_EQUAL(heard.starts, 2);
    animator->ResetToInitial();
    CHECK(!animator->IsPlaying() && group->alpha == 1);
    animator->Hide();                                     // touchable until it has gone
    Wait(0.2);
    CHECK(group->interactable);
    Wait(0.25);
    CHECK(!group->interactable && !animator->IsVisible());

    Easel endless("UIAnimator { playOnEnable: yes config: AnimationConfigSO { duration: 0 loop: yes } }");
    Frames(3);                                            // it ends each frame
    CHECK(endless.Get<Animation::UIAnimator>()->IsPlaying());
    endless.Get<Animation::UIAnimator>()->SetConfig(nullptr);
    Frames(3);
    CHECK(!endless.Get<Animation::UIAnimator>()->IsPlaying());
}

TEST("an entrance can be followed by an endless pulse") {
    [[maybe_unused]] static const bool once = (Assets::LoadText("endless-pulse: AnimationConfigSO { preset: Pulse }", "pulse.txt"), true);
    Easel s("UIAnimator { playOnEnable: yes config: AnimationConfigSO { preset: PopIn } }");
    auto* animator = s.Get<Animation::UIAnimator>();
    EventToken next = animator->OnAnimationComplete.Listen([&] {
        animator->SetConfig(Assets::Find<Animation::AnimationConfigSO>("endless-pulse"));
        animator->Play();
    });
    Wait(1);
    float largest = 0;
    for (int i = 0; i < 600; i++) { Frames(1); largest = std::max(largest, s.top->LocalScale().x); }
    CHECK_NEAR(largest, 1.08, 0.001);                     // one pulse at a time
}

TEST("interrupted punches and entrances don't add up") {
    for (const char* preset : {"Pulse", "PopIn", "SlideInFromBottom", "ShakeError"}) {
        Easel s(std::string("at: [center 40 30] UIAnimator { playOnEnable: yes config: AnimationConfigSO { preset: ") + preset + " } }");
        for (int i = 0; i < 3; i++) {
            for (int played = 0; played < 2; played++, Wait(0.2)) s.Get<Animation::UIAnimator>()->Play();
            s.top->SetActive(false);
            CHECK_EQUAL(s.top->LocalScale().x, 1);
            CHECK(s.Get<RectTransform>()->AnchoredPosition() == Vec2(40, 30));
            s.top->SetActive(true);
        }
    }
}

TEST("an object that pulsed has its old size afterwards") {
    Easel s("scale: 0.5 UIPulse { pulseCurve: ease }");
    Wait(0.6);
    CHECK_NEAR(s.top->LocalScale().x, 0.575, 0.01);
    s.Get<UIPulse>()->StopPulse();
    CHECK_EQUAL(s.top->LocalScale().x, 0.5f);

    Easel button("UIHoverPunch");
    auto* hover = button.Get<UIHoverPunch>();
    for (bool closedFirst : {true, false}) {              // the finger leaves a button that its tap has closed, or is about to close
        button.top->SetActive(true);
        hover->OnPointerEnter({});
        Wait(0.2);
        if (closedFirst) button.top->SetActive(false);
        hover->OnPointerExit({});
        Wait(0.05);
        button.top->SetActive(false);
        CHECK_EQUAL(button.top->LocalScale().x, 1);
    }
}

TEST("an effect on a picture ends when it is switched off") {
    Easel s("@light { Image { material: shimmer } UIShimmer { mode: MaterialUV  shaderProperty: _Progress } }  @shifted { Image UIMaterialModifier }");
    Wait(0.5);
    s.Get<UIShimmer>("light")->SetEnabled(false);
    CHECK_EQUAL(s.Get<Image>("light")->block.GetFloat("_Progress"), 0);
    s.Get<UIMaterialModifier>("shifted")->SetEnabled(false);
    s.Get<UIMaterialModifier>("shifted")->SetUvOffset({0.5f, 0});
    CHECK_EQUAL(s.Get<Image>("shifted")->block.GetColor("_MainTex_ST").b, 0);
}

TEST("a card can be greyed out from the start") {
    Easel s("Image { material: Material { shader: UI/ColorGradeSprite } } MaterialDimController");
    s.Get<MaterialDimController>()->Initialize();
    s.Get<MaterialDimController>()->SetTarget(0, 0, 0);
    s.Get<MaterialDimController>()->Tick();
    CHECK_EQUAL(s.Get<Image>()->block.GetFloat("_Sat", 1), 0);
}

TEST("a screen effect fades from its current strength") {
    Easel s("Image { material: data-veil  block { _Alpha: 0 } } UIScreenFX { ease: linear }");
    auto* effect = s.Get<UIScreenFX>();
    effect->PlayIn();
    Wait(0.175);
    effect->PlayOut();
    CHECK_NEAR(effect->GetCurrentIntensity(), 0.5, 0.1);
    Wait(0.5);
    CHECK_EQUAL(effect->GetCurrentIntensity(), 0);
    effect->PlayIn();
    Wait(0.1);
    s.top->SetActive(false);                              // the fade ends with it
    CHECK_EQUAL(effect->GetCurrentIntensity(), 1);
    CHECK_EQUAL(s.Get<Image>()->block.GetFloat("_Alpha"), 1);
}

TEST("a decoration keeps to its range also backwards, and vanishes at the end of its way also without fading out") {
    Easel s("@rises { UIStaggerMoveUp { items: [@item]  fadeOutPortion: 0  loop: no }  @item {} }  @swings { RectTransformPingPong { speed: -1.5 } }");
    for (float alpha : {1.f, 0.f}) {
        for (int i = 0; i < 17; i++) {
            Frames(1);
            const float right = s.Get<RectTransform>("swings")->OffsetMax().x;
            CHECK(right >= 800 && right <= 900);
        }
        CHECK_EQUAL(s.Get<CanvasGroup>("rises/item")->alpha, alpha);
    }
}

TEST("a decoration that is switched off stands still, and begins again when it is switched on") {
    const struct { const char *type, *content; float (*seen)(const Easel&); } cases[] = {
        {"RandomGlitchEffect", "Image RandomGlitchEffect { minInterval: 0.1 maxInterval: 0.1 glitchDuration: 0.1 }",
         [](const Easel& s) { return s.Get<Image>()->block.GetFloat("_GlitchOn"); }},
        {"RectMaskBarAnimator", "ClipRect RectMaskBarAnimator", [](const Easel& s) { return s.Get<ClipRect>()->padding.right; }},
        {"UIPulseAlpha", "Image UIPulseAlpha { fadeTime: 0.2 }", [](const Easel& s) { return s.Get<Image>()->color.a; }},
        {"UIStaggerMoveUp", "UIStaggerMoveUp { items: [@a] } @a {}", [](const Easel& s) { return s.Get<CanvasGroup>("a")->alpha; }},
        {"UIMoveScaleFade", "UIMoveScaleFade { moveBy: [0 0] loop: yes }", [](const Easel& s) { return s.Get<CanvasGroup>()->alpha; }},
    };
    for (auto& c : cases) {
        Easel s(c.content);
        auto watch = [&] {
            std::vector<float> seen;
            for (int i = 0; i < 20; i++) { Frames(1); seen.push_back(c.seen(s)); }
            return seen;
        };
        const auto first = watch();
        Component* effect = *std::ranges::find(s.top->Components(), c.type, [](Component* part) { return part->Type().name; });
        effect->SetEnabled(false);
        CHECK(watch() == std::vector(first.size(), c.seen(s)));
        effect->SetEnabled(true);
        CHECK(watch() == first);
    }
}

TEST("a panel or a canvas in space that is told to turn or zoom again forgets where it was going") {
    Easel s("@space { Canvas UI3DCanvas }  @panel { UI3DPanel }");
    auto* space = s.Get<UI3DCanvas>("space");
    auto* panel = s.Get<UI3DPanel>("panel");
    Frames(1);
    for (auto [target, time] : {std::pair(80.f, 1.f), {40.f, 0.25f}}) {
        space->AnimateZoom(target, time);
        panel->AnimatePerspective(target / 80, 0, time);
        panel->AnimateRotation({target, 0, 0}, time);
        Wait(0.125);
    }
    Wait(1);
    CHECK_EQUAL(space->fieldOfView, 40);
    CHECK_EQUAL(panel->perspectiveX, 0.5f);
    CHECK_EQUAL(panel->rotation.x, 40);
}

TEST("what lifts or bobs comes back to where its column has put it") {
    Easel s("size: [100 400] Column  @lifts { size: [100 100] UI3DPanel UIDenyShake { useFlash: no } }  @bobs { size: [100 100] UIPulseVertical }");
    auto height = [&](const char* which) { return s.Get<RectTransform>(which)->AnchoredPosition().y; };
    for (bool moves : {true, false}) {                    // it may begin before the column has placed it
        if (moves) s.Get<UIPulseVertical>("bobs")->StartPulse(); else s.Get<UIPulseVertical>("bobs")->StopPulse();
        if (moves) s.Get<UI3DPanel>("lifts")->OnPointerEnter({}); else s.Get<UI3DPanel>("lifts")->OnPointerExit({});
        Wait(1);
        s.Get<UIDenyShake>("lifts")->Play();
        Wait(1);
        CHECK_NEAR(height("lifts"), moves ? -140 : -150, 0.01);
        CHECK_EQUAL(height("bobs") == -250, !moves);
    }
}

TEST("a soft mask restores the materials that it replaced, and fits the items of a column") {
    Easel s("size: [200 100] SoftMaskForUI { softness: 0.1 } @a { at: center size: [100 100] Image { material: shimmer } }");
    auto* image = s.Get<Image>("a");
    const Color area = image->block.GetColor("_MaskRect");
    CHECK(area == (Color{-0.5f, 0, 1.5f, 1}) && image->material != Assets::Find<Material>("shimmer"));
    s.Get<SoftMaskForUI>()->SetEnabled(false);
    CHECK(image->material == Assets::Find<Material>("shimmer"));

    Easel list("size: [100 200] SoftMaskForUI Column @a { size: [100 100] Image } @b { size: [100 100] Image }");
    CHECK(list.Get<Image>("a")->block.GetColor("_MaskRect") == (Color{0, -1, 1, 1}));   // the upper half
}

TEST("a text is dark on light ground and light on dark") {
    const struct { std::string ground; float text; } cases[] = {{"#808080", 1}, {"#ffff00", 0}, {"#0000ff", 1}};
    for (auto& c : cases) {
        Easel s("@label { Text AutoContrastText { fixedBackgroundColor: " + c.ground + " } }");
        CHECK_EQUAL(s.Get<Text>("label")->color.r, c.text);
    }
}

TEST("a picture covers its area without being stretched") {
    Easel s("size: [2000 1000] @wide { AspectCoverFitter { aspectSource: ManualRatio } } @high { AspectCoverFitter { aspectSource: ManualRatio manualAspect: 3 } }");
    CHECK_NEAR(s.Get<RectTransform>("wide")->Height(), 1125, 0.01);
    CHECK_EQUAL(s.Get<RectTransform>("high")->Width(), 3000);
    s.Get<RectTransform>()->SetSize({4000, 1000});
    CHECK_EQUAL(s.Get<RectTransform>("high")->Width(), 4000);
}

TEST("hues") {
    const struct { Color color; float hue; } hues[] = {{{1, 0, 0, 1}, 0}, {{0, 1, 0, 1}, 1 / 3.f}, {{0, 0, 1, 1}, 2 / 3.f}, {{1, 0, 1, 1}, 5 / 6.f}};
    for (auto& h : hues) {
        CHECK_NEAR(HueOf(h.color), h.hue, 0.001);
        const Color same = WithHue(h.color, h.hue), difference = same - h.color;
        CHECK(std::abs(difference.r) + std::abs(difference.g) + std::abs(difference.b) < 0.01f);
    }
}
