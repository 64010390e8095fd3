#include "tests/playtest/sheet.h"
#include "engine/base/random.h"
#include "engine/draw/draw.h"
#include "engine/draw/line.h"
#include "engine/frame.h"
#include "engine/physics/collider.h"
#include "engine/platform/app.h"
#include "engine/skeleton/player.h"
#include "engine/text/worldtext.h"
#include "engine/ui/canvas.h"
#include "game/boot/Preloader.h"
#include "game/game.h"
#include "game/level/LevelSegment.h"
#include "game/level/SpawnPointSO.h"
#include "game/ui/UIScreenTypeSO.h"
#include "tests/playtest/frames.h"
#include <cstdio>
#include <filesystem>

namespace {
constexpr int Width = 1920, MinHeight = 480, MaxHeight = 1920;
constexpr float Border = 1;                               // units around the template
constexpr float LineWidth = 3, MarkSize = 10, NumberSize = 24;   // pixels
constexpr int BrightLine = 5, MostNumbers = 12;           // the grid has a line at every unit, and a bright one at every fifth
constexpr float FigureSpace = 2.4f, RunSpeed = 8;         // units, and units per second
constexpr int FiguresInRow = 8;
constexpr int Seam = 6;                                   // pixels between two shapes of display
constexpr double SettleTime = 2;                          // seconds until a screen's entrance is over
constexpr Color Solid{0.3f, 1, 0.5f, 1}, Trigger{1, 0.3f, 0.3f, 1}, Scale{1, 1, 1, 0.07f}, BrightScale{1, 1, 1, 0.25f};

void Settle(double seconds) { for (double t = 0; t < seconds; t += FrameTime) RunFrame(FrameTime, false); }

// ---- a template ----

void DrawLine(std::vector<Vec3> points, bool loop, Color color, float pixel) {
    auto* line = (new GameObject("line"))->AddComponent<LineRenderer>();
    line->points = std::move(points);
    line->loop = loop;
    line->color = color;
    line->width = LineWidth * pixel;
    line->sortingLayer = "Foreground";
    line->order = 10000;
}

std::vector<Vec2> Round(Vec2 center, Vec2 size) {         // a circle, or a capsule when the sizes differ
    std::vector<Vec2> points;
    float radius = std::min(size.x, size.y) / 2;
    for (float angle = 5; angle < 360; angle += 10) {
        Vec2 way{std::cos(angle * DegToRad), std::sin(angle * DegToRad)}, end = size / 2 - Vec2{radius, radius};
        points.push_back(center + way * radius + Vec2{way.x < 0 ? -end.x : end.x, way.y < 0 ? -end.y : end.y});
    }
    return points;
}

void DrawOutline(const Collider& c, float pixel) {
    auto draw = [&](const std::vector<Vec2>& points, Vec2 offset, bool loop = true) {
        std::vector<Vec3> world;
        for (Vec2 p : points) world.push_back(c.gameObject->ToWorld(p + offset));
        DrawLine(std::move(world), loop, c.isTrigger ? Trigger : Solid, pixel);
    };
    if (auto* box = dynamic_cast<const BoxCollider*>(&c)) {
        Vec2 h = box->size / 2;
        draw({{-h.x, -h.y}, {h.x, -h.y}, {h.x, h.y}, {-h.x, h.y}}, box->offset);
    }
    if (auto* circle = dynamic_cast<const CircleCollider*>(&c)) draw(Round({}, Vec2{2, 2} * circle->radius), circle->offset);
    if (auto* capsule = dynamic_cast<const CapsuleCollider*>(&c)) draw(Round({}, capsule->size), capsule->offset);
    if (auto* edge = dynamic_cast<const EdgeCollider*>(&c)) draw(edge->points, edge->offset, false);
    if (auto* polygon = dynamic_cast<const PolygonCollider*>(&c)) for (auto& path : polygon->paths) draw(path, polygon->offset);
}

// A grid with coordinates along its left and lower edge, as they are written in the template.
void DrawScale(const Bounds& area, float pixel) {
    for (int axis = 0; axis < 2; axis++) {
        float from = axis == 0 ? area.min.x : area.min.y, to = axis == 0 ? area.max.x : area.max.y;
        bool numbersAll = to - from < MostNumbers;
        for (int at = int(std::ceil(from + NumberSize * pixel)); float(at) <= to - NumberSize * pixel; at++) {
            bool bright = at % BrightLine == 0;
            auto place = [&](float across) { return axis == 0 ? Vec3{float(at), across, area.min.z} : Vec3{across, float(at), area.min.z}; };
            DrawLine({place(axis == 0 ? area.min.y : area.min.x), place(axis == 0 ? area.max.y : area.max.x)}, false, bright ? BrightScale : Scale, pixel);
            if (!bright && !numbersAll) continue;
            auto* number = (new GameObject("number"))->AddComponent<WorldText>();
            number->gameObject->SetPosition(place((axis == 0 ? area.min.y : area.min.x) + NumberSize * pixel));
            number->text = std::to_string(at);
            number->size = NumberSize * pixel;
            number->sortingLayer = "Foreground";
            number->order = 10001;
        }
    }
}

Camera* LookAt(const Bounds& area, int height) {
    App::Resize(Width, height);
    auto* camera = (new GameObject("camera"))->AddComponent<Camera>();
    camera->gameObject->tag = "MainCamera";
    camera->gameObject->SetPosition({area.Center().x, area.Center().y, area.min.z - 10});
    camera->orthographic = true;
    camera->orthographicSize = std::max(area.Size().y, area.Size().x * float(height) / float(Width)) / 2;
    return camera;
}

Picture DrawTemplate(const Template* what) {
    GameObject* shown = Instantiate(what);
    auto segment = shown->GetComponent<LevelSegment>();
    if (segment) segment->Initialize();
    Settle(0.1);

    Bounds all;
    std::vector<Renderer*> renderers;
    std::vector<Collider*> colliders;
    shown->GetComponentsInChildren(renderers);
    shown->GetComponentsInChildren(colliders);
    for (auto* r : renderers) all.Add(r->WorldBounds());
    for (auto* c : colliders) all.Add(c->WorldBounds());
    if (segment) for (auto& point : segment->spawnPoints) all.Add(point.GetWorldPosition(*segment));
    if (all.Empty()) all.Add(Vec3{});
    if (segment) {                                        // cut off what is below the ground
        float ground = all.max.y;
        for (auto* c : colliders) ground = std::min(ground, c->WorldBounds().min.y);
        all.min.y = ground;
    }

    all.min = all.min - Vec3{Border, Border};
    all.max = all.max + Vec3{Border, Border};
    Vec3 size = all.Size();
    int height = Clamp(int(float(Width) * size.y / size.x), MinHeight, MaxHeight);
    auto* camera = LookAt(all, height);

    float pixel = camera->orthographicSize * 2 / float(height), mark = MarkSize * pixel;
    DrawScale(all, pixel);
    for (auto* c : colliders) DrawOutline(*c, pixel);
    if (segment) for (auto& point : segment->spawnPoints) {
        Vec3 at = point.GetWorldPosition(*segment);
        Color color = point.config ? point.config->GetGizmoColor() : Color{};
        DrawLine({at + Vec3{-mark, -mark}, at + Vec3{mark, mark}}, false, color, pixel);
        DrawLine({at + Vec3{-mark, mark}, at + Vec3{mark, -mark}}, false, color, pixel);
    }
    DrawFrame();
    return ReadPicture();
}

// ---- a skeleton ----

// The skins in the first row, and below them a row for each animation, from its start to its end.
Picture DrawSkeleton(SkeletonData* what) {
    int row = 0;
    auto show = [&](int column, const std::string& skin, const std::string& animation, float time) {
        auto* figure = (new GameObject("figure"))->AddComponent<SkeletonRenderer>();
        figure->gameObject->SetPosition({FigureSpace * (float(column) + 0.5f), -FigureSpace * (float(row) + 0.9f)});
        figure->data = what;
        figure->skins = {skin};
        figure->wind = {-RunSpeed, 0};
        figure->Rebuild();
        figure->state.Play(0, animation);
        figure->Step(time);
        figure->timeScale = 0;
        figure->Step(float(SettleTime));                  // lets trailing parts come to rest
        figure->frozen = true;
    };
    for (int i = 0; i < int(what->Skins().size()); i++) show(i, what->Skins()[size_t(i)].name, "idle", 0);
    for (auto& animation : what->Animations()) {
        row++;
        for (int i = 0; i < FiguresInRow; i++) show(i, "default", animation.name, animation.length * float(i) / float(FiguresInRow - 1));
        auto* name = (new GameObject("name"))->AddComponent<WorldText>();
        name->gameObject->SetPosition({FigureSpace * 0.4f, -FigureSpace * (float(row) + 0.06f)});
        name->text = animation.name;
        name->size = FigureSpace / 12;
    }
    Bounds all;
    all.Add(Vec3{0, -FigureSpace * float(row + 1)});
    all.Add(Vec3{FigureSpace * float(FiguresInRow), 0});
    LookAt(all, Width * (row + 1) / FiguresInRow);
    DrawFrame();
    return ReadPicture();
}

// ---- a screen ----

// On three shapes of display, one below the other: 4:3, 16:9 and 21:9.
Picture DrawScreen(const Template* what) {
    auto* canvas = (new GameObject("canvas"))->AddComponent<Canvas>();
    Instantiate(what, canvas->gameObject);
    Picture all;
    all.width = 1280;
    for (int height : {960, 720, 549}) {
        App::Resize(all.width, height);
        Settle(SettleTime);
        DrawFrame();
        Picture one = ReadPicture();
        one.pixels.resize(one.pixels.size() + size_t(all.width) * 4 * Seam, 128);
        all.pixels.insert(all.pixels.end(), one.pixels.begin(), one.pixels.end());
        all.height += height + Seam;
    }
    return all;
}
}

bool DrawSheet(const std::string& name, const std::string& folder) {
    Random::SeedEverything(1);
    SetUpGame(App::FindAssets());
    SkeletonData* skeleton = Assets::Find<SkeletonData>(name);
    const Template* what = Assets::Find<Template>(name);
    for (auto* screen : Assets::FindAll<UIScreenTypeSO>()) if (screen->id == name) what = screen->LoadPrefab();
    if (!what && !skeleton) {
        std::vector<std::string_view> names;
        for (auto* t : Assets::FindAll<Template>()) names.push_back(t->name);
        for (auto* s : Assets::FindAll<SkeletonData>()) names.push_back(s->name);
        for (auto* screen : Assets::FindAll<UIScreenTypeSO>()) names.push_back(screen->id);
        std::printf("there is no template, screen or skeleton '%s'%s\n", name.c_str(), DidYouMean(name, names).c_str());
        return false;
    }
    if (!App::Open({.window = false})) return false;
    Preloader::InitializeManagersOrdered(*Assets::Find<PreloaderConfigSO>("game-start"));
    Picture picture = skeleton ? DrawSkeleton(skeleton) : what->Get<RectTransform>() ? DrawScreen(what) : DrawTemplate(what);
    std::filesystem::create_directories(folder);
    std::string file = folder + "/" + name + ".png";
    if (!picture.SavePng(file)) return false;
    std::printf("%s\n", file.c_str());
    return true;
}
