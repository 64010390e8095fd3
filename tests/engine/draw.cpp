// Drawing without a window: what the pixels of a small picture say.
#include "engine/base/time.h"
#include "engine/draw/draw.h"
#include "engine/draw/sprite.h"
#include "engine/frame.h"
#include "engine/input/input.h"
#include "engine/platform/app.h"
#include "engine/scene/world.h"
#include "tests/test.h"

namespace {
constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1}, Black{0, 0, 0, 1};

// A stage of 200 by 100 pixels. The camera stands at z = -10 and sees 10 units of height at z = 0: 10 pixels a unit.
struct Stage {
    Camera* camera;
    Stage() {
        App::Open({.width = 200, .height = 100, .window = false});
        auto* o = new GameObject("Camera");
        camera = o->AddComponent<Camera>();
        o->SetPosition({0, 0, -10});
        camera->fieldOfView = 2 * std::atan(0.5f) * RadToDeg;
        camera->backgroundColor = Black;
    }
    ~Stage() { App::Close(); }
    SpriteRenderer* Add(Vec3 at, float size, Color color, const char* sprite = "square") {
        auto* o = new GameObject("Sprite");
        o->SetPosition(at);
        o->SetLocalScale({size, size, 1});
        auto* r = o->AddComponent<SpriteRenderer>();
        r->sprite = Assets::Find<Sprite>(sprite);
        r->color = color;
        return r;
    }
    Picture Shoot() { RunFrame(0); return ReadPicture(); }
};

std::string Name(Color c) {
    auto on = [](float v) { return v > 0.9f ? '1' : v < 0.1f ? '0' : '?'; };
    return {on(c.r), on(c.g), on(c.b)};
}
}

TEST("what is drawn last: the higher layer, then the higher order, then what is nearer, then the newer") {
    struct Case { const char* layers[2]; int orders[2]; float z[2]; const char* top; };
    for (auto& c : std::initializer_list<Case>{
             {{"Default", "Default"}, {0, 0}, {0, 0}, "010"},
             {{"Default", "Default"}, {0, 0}, {-1, 0}, "100"},
             {{"Default", "Default"}, {0, 1}, {-1, 0}, "010"},
             {{"Foreground", "Background"}, {0, 9}, {0, -1}, "100"}}) {
        Stage stage;
        for (int i = 0; i < 2; i++) {
            auto* r = stage.Add({0, 0, c.z[i]}, 2, i ? Green : Red);
            r->sortingLayer = c.layers[i];
            r->order = c.orders[i];
        }
        CHECK_EQUAL(Name(stage.Shoot().At(100, 50)), c.top);
        World::Clear();
    }
}

TEST("a template and its sprite may share a name") {
    Assets::LoadText("circle { SpriteRenderer { sprite: circle, color: #f00 } }", "test.txt");
    auto* o = Instantiate(Assets::Find<Template>("circle"));
    CHECK(o->GetComponent<SpriteRenderer>()->sprite == Assets::Find<Sprite>("circle"));
}
