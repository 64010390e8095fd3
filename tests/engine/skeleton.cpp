// Skeletons written by hand: their bones, attachments, and how animations are queued and combined.
#include "engine/base/time.h"
#include "engine/draw/flat.h"
#include "engine/frame.h"
#include "engine/scene/world.h"
#include "engine/skeleton/graphic.h"
#include "tests/test.h"

namespace {
const char* const Robot = R"(
test-robot: SkeletonData {
    scale: 0.1
    defaultMix: 0
    bones {
        hips { at: [0 10]
            thigh { angle: -90 length: 5
                shin { at: [5 0] length: 5 } }
            head { at: [0 8] } }
        foot { at: [0 2] }
    }
    slots { leg: thigh  face { bone: head  show: calm }  hat: head }
    skins {
        default {
            leg { sprite: square  at: [5 0] size: [10 2]  along: [thigh shin] }
            face { size: [4 4]  calm { sprite: square }  hurt { sprite: circle } }
        }
        party { hat { sprite: square  at: [0 4] size: [2 2] } }
        mask { face { calm { sprite: circle  size: [8 8] } } }
    }
    animations {
        nod { head { angle: [[0 0 0 0] [1 40 0 0]] } }
        bow { hips { angle: 90 } }
        still { length: 1 }
        sway { length: 1  cycle  hips { x: [[0 0] [0.25 10] [0.5 0] [0.75 -10]] }  foot { like: hips  later: 0.25 } }
        wince { length: 0.4  face { show: [[0 hurt] [0.2 calm]]  color: [[0 #f00] [0.4 #fff]] } }
    }
}
test-flag: SkeletonData {
    bones { pole { at: [0 3]  flag { length: 1  tip { at: [1 0] length: 1 } } } }
    trails { flag { flutter: 0 } }
    animations { dive { pole { angle: 90  x: 5 } } }
}
test-reacher: test-robot { reach { shin { target: foot  bend: -1 } } }
)";

SkeletonData* Find(const char* name) {
    if (!Assets::Find<SkeletonData>(name)) Assets::LoadText(Robot, "robot.txt");
    return Assets::Find<SkeletonData>(name);
}

struct Puppet {
    SkeletonRenderer* r;
    explicit Puppet(const char* name = "test-robot") {
        r = (new GameObject("puppet"))->AddComponent<SkeletonRenderer>();
        r->data = Find(name);
        r->Rebuild();
    }
    ~Puppet() { World::Clear(); }
    float Angle(const char* bone) { return r->skeleton.FindBone(bone)->angle; }
    Vec2 At(const char* bone) { return r->skeleton.FindBone(bone)->WorldPosition(); }
};

struct Ear : Thing {
    std::string heard;
    Puppet* puppet = nullptr;
    void Done() { heard += "done "; }
    void Again() { heard += "again "; puppet->r->state.Play(0, "bow"); }
    void Show() { heard += "show "; puppet->r->state.Play(0, "bow"); puppet->r->Step(0); }
    void Anew() { heard += "anew "; puppet->r->Rebuild(); }
};

#define CHECK_AT(FOUND, X, Y) do { Vec2 at_ = (FOUND); CHECK_NEAR(at_.x, X, 1e-4); CHECK_NEAR(at_.y, Y, 1e-4); } while (0)
}

TEST("a skeleton stands as it was written") {
    Puppet p;
    CHECK_AT(p.At("shin"), 0, 0.5);
    CHECK_AT(p.At("head"), 0, 1.8);
    CHECK_NEAR(p.r->skeleton.FindBone("shin")->WorldAngle(), -90, 1e-3);
    CHECK_NEAR(p.r->skeleton.FindBone("shin")->ToLocalAngle(-60), 30, 1e-3);
    Rect b = p.r->skeleton.Bounds();                      // the leg reaches down to 0, the face up to 2
    CHECK_NEAR(b.y, 0, 1e-4);
    CHECK_NEAR(b.Top(), 2, 1e-4);
    CHECK_NEAR(b.width, 0.4, 1e-4);
}

TEST("skins combine, and one that is missing changes nothing") {
    Puppet p;
    CHECK(!p.r->skeleton.SetSkin("nobody"));
    CHECK(p.r->skeleton.SetSkin("party"));
    CHECK_NEAR(p.r->skeleton.Bounds().Top(), 2.3, 1e-4);
    p.r->skeleton.SetSkins({"party", "nobody", "mask"});
    CHECK_NEAR(p.r->skeleton.Bounds().width, 0.8, 1e-4);
    CHECK_NEAR(p.r->skeleton.Bounds().Top(), 2.3, 1e-4);
    p.r->skeleton.SetSkins({});
    CHECK_NEAR(p.r->skeleton.Bounds().Top(), 2, 1e-4);
}

TEST("animations move bones, can be queued, and raise OnComplete") {
    Puppet p;
    auto& state = p.r->state;
    Ear ear;
    state.Play(0, "nod")->OnComplete.Add(&ear, &Ear::Done);
    state.Queue(0, "bow");
    p.r->Step(0.5f);
    CHECK_NEAR(p.Angle("head"), 20, 1e-3);
    CHECK_EQUAL(ear.heard, "");
    p.r->Step(0.6f);
    CHECK_EQUAL(ear.heard, "done ");
    CHECK_EQUAL(state.Current(0)->Name(), "bow");
    CHECK_NEAR(p.Angle("head"), 0, 1e-3);                 // no longer moved: as authored
    CHECK_NEAR(p.Angle("hips"), 90, 1e-3);
    CHECK(!state.Play(0, "missing") && state.Current(0)->Name() == "bow");

    ear.heard.clear();
    ear.puppet = &p;
    state.Play(0, "still", true)->OnComplete.Add(&ear, &Ear::Again);   // OnComplete starts another animation
    for (int i = 0; i < 30; i++) p.r->Step(0.1f);
    CHECK_EQUAL(ear.heard, "again ");
}

TEST("OnComplete may start the next animation, or rebuild the figure") {
    Puppet p;
    auto& state = p.r->state;
    Ear ear;
    ear.puppet = &p;
    TrackEntry* nod = state.Play(0, "nod");
    nod->OnComplete.Add(&ear, &Ear::Show);
    nod->OnComplete.Add(&ear, &Ear::Done);
    p.r->Step(1.1f);
    CHECK_EQUAL(ear.heard, "show done ");
    CHECK_NEAR(p.Angle("hips"), 90, 1e-3);

    ear.heard.clear();
    state.Play(0, "nod")->OnComplete.Add(&ear, &Ear::Anew);
    state.Play(1, "still")->OnComplete.Add(&ear, &Ear::Done);   // destroyed with the old figure
    p.r->Step(1.1f);
    CHECK_EQUAL(ear.heard, "anew ");
    CHECK(!state.Current(0) && !state.Current(1));
}

TEST("a cycle loops smoothly, and a bone `like` another moves the same way") {
    Puppet p;
    p.r->state.Play(0, "sway", true);
    float last = 0, speed = 0;
    for (int i = 1; i <= 300; i++) {
        p.r->Step(0.01f);
        float x = p.At("hips").x;
        if (i > 1) CHECK_NEAR(x - last, speed, 0.01);    // no jerk, also where the ends meet
        speed = x - last;
        last = x;
        CHECK_NEAR(p.At("foot").x, std::sin(2 * Pi * (float(i) / 100 - 0.25f)), 0.1);
    }
}

TEST("animations cross-fade, and higher tracks override only what they move") {
    Puppet p;
    auto& state = p.r->state;
    state.SetMix("bow", "nod", 1);
    state.Play(0, "bow");
    p.r->Step(0.1f);
    CHECK_NEAR(p.Angle("hips"), 90, 1e-3);                // nothing to fade from
    TrackEntry* nod = state.Play(0, "nod");
    CHECK_EQUAL(nod->mixDuration, 1.f);
    p.r->Step(0.5f);
    CHECK_NEAR(p.Angle("hips"), 45, 1e-3);
    CHECK_NEAR(p.Angle("head"), 10, 1e-3);
    p.r->Step(0.6f);
    CHECK_NEAR(p.Angle("hips"), 0, 1e-3);
    for (auto name : {"still", "bow"}) state.Play(0, name)->mixDuration = 1;   // the second one replaces the first before it was seen
    p.r->Step(0.5f);
    CHECK_NEAR(p.Angle("head"), 20, 1e-3);
    state.Play(0, "nod");
    p.r->Step(1);

    TrackEntry* wink = state.Play(1, "bow");
    wink->alpha = 0.5f;
    p.r->Step(0.1f);
    CHECK_NEAR(p.Angle("hips"), 45, 1e-3);
    CHECK_NEAR(p.Angle("head"), 40, 1e-3);
    state.QueueFadeOut(1, 0.2f);
    p.r->Step(0.1f);
    p.r->Step(0.1f);
    CHECK(p.Angle("hips") > 10 && p.Angle("hips") < 40);
    p.r->Step(0.2f);
    p.r->Step(0);
    CHECK(!state.Current(1) && p.Angle("hips") == 0);
}

TEST("a bone that no animation moves keeps the values set by code") {
    Puppet p;
    p.r->state.Play(0, "bow");
    p.r->skeleton.FindBone("head")->scale = {3, 3};
    p.r->Step(0.1f);
    CHECK_EQUAL(p.r->skeleton.FindBone("head")->scale.x, 3.f);
    CHECK_NEAR(p.r->skeleton.Bounds().width, 1.8 + 0.1 + 0.6 - 0.5, 1.5);
    Ref<Bone> head = p.r->skeleton.FindBone("head");
    p.r->Rebuild();
    CHECK(!head);
}

TEST("a leg reaches for its foot, as far as it can") {
    Puppet p("test-reacher");
    auto& s = p.r->skeleton;
    Bone *foot = s.FindBone("foot"), *shin = s.FindBone("shin");
    for (Vec2 at : {Vec2{0, 0.2f}, {0.4f, 0.5f}, {-0.3f, 0.1f}, {0, 0.9f}}) {
        foot->position = at;
        s.Update();
        CHECK_AT(shin->ToWorld({0.5f, 0}), at.x, at.y);
        CHECK_NEAR(Length(shin->WorldPosition() - Vec2{0, 1}), 0.5, 1e-4);
    }
    foot->position = {0, 0.2f};
    s.Update();
    CHECK(shin->WorldPosition().x > 0.1f);                // the knee points forward
    foot->position = {3, 1};
    s.Update();
    CHECK_AT(shin->ToWorld({0.5f, 0}), 1, 1);
}

TEST("a trail hangs down, streams in the wind and stays in one piece") {
    Puppet p("test-flag");
    auto end = [&] { return p.r->skeleton.FindBone("tip")->ToWorld({1, 0}); };
    auto steps = [&](int count) { for (int i = 0; i < count; i++) p.r->Step(0.05f); };
    steps(60);
    CHECK_NEAR(end().y, 1, 0.01);
    p.r->wind = {-50, 0};
    steps(20);
    CHECK_NEAR(end().x, -2, 0.01);
    p.r->state.Play(0, "dive");
    p.r->Step(0);                                         // its position changes at once, while no time passes
    CHECK(end().x > 2 && end().x < 3.2f);
    CHECK_NEAR(Length(p.At("tip") - p.At("flag")), 1, 1e-4);
    steps(20);
    CHECK_NEAR(end().x, 3, 0.01);
}

TEST("skeletons step with the frame unless they are frozen") {
    Puppet p;
    p.r->state.Play(0, "nod");
    RunFrame(0.05);
    CHECK_NEAR(p.r->state.Current(0)->Time(), 0.05, 1e-5);
    p.r->frozen = true;
    RunFrame(0.05);
    p.r->frozen = false;
    Time::timeScale = 0;
    RunFrame(0.05);
    CHECK_NEAR(p.r->state.Current(0)->Time(), 0.05, 1e-5);
    p.r->unscaledTime = true;
    RunFrame(0.05);
    Time::timeScale = 1;
    CHECK_NEAR(p.r->state.Current(0)->Time(), 0.1, 1e-5);
}

TEST("a skeleton on a canvas has the size of its sprites there") {
    Find("test-robot");
    Assets::LoadText("robot-card { at: center  SkeletonGraphic { data: test-robot  animation: nod  color: #f00 } }", "card.txt");
    auto graphic = Instantiate(Assets::Find<Template>("robot-card"))->GetComponent<SkeletonGraphic>();
    CHECK(graphic->IsValid() && graphic->gameObject->GetComponentInChildren<SkeletonPlayer>() == graphic);
    FlatMesh mesh;
    graphic->Build(mesh, {});
    CHECK_NEAR(BoundsOf(mesh).Top(), 200, 0.01);
    CHECK(mesh.vertices[0].color == Color(1, 0, 0, 1));
    World::Clear();
}
