// How a world looks: themes of the ground, restyled items, and what decorates a segment.
#include "engine/draw/mesh.h"
#include "engine/physics/collider.h"
#include "engine/scene/animator.h"
#include "engine/scene/world.h"
#include "game/core/PoolManager.h"
#include "game/core/SimpleSpriteAnimator.h"
#include "game/decorations/Cable.h"
#include "game/decorations/DecorationAnimator.h"
#include "game/decorations/TextBillboardDecoration.h"
#include "game/hazards/ScalableSpikes.h"
#include "game/level/LevelSegment.h"
#include "game/level/LevelSegmentSpawner.h"
#include "game/level/SegmentThemeSO.h"
#include "game/level/SpawnPointSO.h"
#include "game/level/SpawnThemeProfileSO.h"
#include "tests/game/setup.h"
#include "tests/test.h"

namespace {
void LoadLooks() {
    static bool loaded = false;
    if (std::exchange(loaded, true)) return;
    Assets::LoadText(R"(
        lk-earth: Material {}
        lk-paint: Material {}
        lk-plank { SpriteRenderer { sprite: square }  @rider { DecorationItem  SpriteRenderer { sprite: square } } }
        lk-planks: PlatformConfigSO { prefab: lk-plank }
        lk-same-planks: lk-planks { ignoreTheme }
        lk-item { DecorationItem  SpriteRenderer { sprite: square  color: #808080 }  VisualThemeTarget }
        lk-other { DecorationItem  SpriteRenderer { sprite: square }  VisualThemeTarget }
        lk-kind: SpawnCategorySO {}
        lk-strip { DecorationItem  ScalableSpikes { spikeCount: 1  spikeVariants: [square] } }
        lk-strips: SpawnPointSO { category: lk-kind  options: [[lk-strip]] }
        lk-items: SpawnPointSO { category: lk-kind  options: [[lk-item]] }
        lk-others: SpawnPointSO { category: lk-kind  options: [[lk-other]] }
        lk-segment { LevelSegment {
            platforms: [{ config: lk-planks } { config: lk-same-planks }]  spawnPoints: [{ config: lk-items } { config: lk-others }
            { config: lk-strips  spikesOverrides { overrideSpikeCount  spikeCount: 2 } }]
        } }
        lk-theme: SegmentThemeSO {
            meshMaterial: lk-earth  meshGroundDepth: 9  pitMaterial: lk-earth  colliderPhysicsMaterial: PhysicsMaterial { bounciness: 1 }
            platformSprite: circle  platformTint: #ff0000
        }
        lk-holed { LevelSegment { segmentTheme: lk-theme  gaps: [[-1 1]] } }
        lk-fence { DecorationAnimator { animator: @face }  @face { Animator { controller { states: [{ name: Stand } { name: Fall  clip { rotation: [[0 0] [0.2 90]] } }] } } } }
        lk-half: VisualThemeSkinSO { materialOverride: lk-paint  textureOverride: white  colorMode: Multiply  color: #808080 }
        lk-profile: SpawnThemeProfileSO { overrides: [
            { category: lk-kind  spriteOverride: circle } { prefab: lk-item } { prefab: lk-item  skin: lk-half }
            { prefab: lk-strip  skin: lk-half }
        ] }
    )", "looks test");
}
}

TEST("a level's theme changes its ground, platforms and items, and is reset at their next use") {
    LoadLooks();
    auto* pool = (new GameObject("pool"))->AddComponent<PoolManager>();
    auto prefab = Assets::Find<Template>("lk-segment");
    auto theme = Assets::Find<SegmentThemeSO>("lk-theme");
    auto profile = Assets::Find<SpawnThemeProfileSO>("lk-profile");
    auto square = Assets::Find<Sprite>("square"), circle = Assets::Find<Sprite>("circle");
    for (int use = 0; use < 4; use++) {
        bool styled = use % 2;
        auto segment = pool->Get(prefab, Vec3{})->GetComponent<LevelSegment>();
        segment->Spawner()->themeProfile = styled ? profile : nullptr;
        segment->Initialize(styled ? theme : nullptr);

        auto ground = segment->GetComponentInChildren<SegmentGroundMesh>();
        CHECK_NEAR(ground->groundDepth, styled ? 9 : 5, 1e-5);
        CHECK((ground->material == Assets::Find<Material>("lk-earth")) == styled);
        CHECK_EQUAL(ground->GetMeshStats().submeshes, styled ? 3 : 1);
        CHECK_EQUAL(ground->GetComponent<MeshRenderer>()->orders.size(), styled ? 3u : 0u);

        GameObject* plank = segment->platforms[0].instance.get();
        CHECK(plank->GetComponent<SpriteRenderer>()->sprite == (styled ? circle : square));
        CHECK(plank->FindChild("rider")->GetComponent<SpriteRenderer>()->sprite == square);
        CHECK(segment->platforms[1].instance->GetComponent<SpriteRenderer>()->sprite == square);

        for (auto* target : FindAll<VisualThemeTarget>()) {
            auto picture = target->GetComponent<SpriteRenderer>();
            bool spike = target->GetComponentInParent<ScalableSpikes>();
            bool own = spike || target->gameObject->SourceTemplate() == Assets::Find<Template>("lk-item");   // they have entries of their own, the other uses its category's
            CHECK(picture->sprite == (styled && !own ? circle : square));
            CHECK((picture->material == Assets::Find<Material>("lk-paint")) == (styled && own));
            CHECK_EQUAL(picture->block.Has("_MainTex"), styled && own);
            if (own) CHECK_NEAR(picture->color.r, (spike ? 1 : 0.5) * (styled ? 0.5 : 1), 0.01);
        }
        pool->Return(segment->gameObject);
    }
    CHECK_EQUAL(pool->GetTotalCreated(Assets::Find<Template>("lk-item")), 1);
}

TEST("the ground has the theme's physics on both sides of a hole") {
    LoadLooks();
    LevelSegment* segment = Instantiate(Assets::Find<Template>("lk-holed"))->GetComponent<LevelSegment>();
    segment->Initialize();
    std::vector<Collider*> pieces;
    segment->gameObject->GetComponentsInChildren(pieces);
    CHECK_EQUAL(pieces.size(), 2u);
    for (auto* piece : pieces) CHECK(piece->sharedMaterial);
}

TEST("ground without a material shows its own texture, not that of other ground") {
    Texture* const textures[] = {Texture::Create(1, 1), nullptr, Texture::Create(1, 1)};
    std::vector<MeshRenderer*> grounds;
    for (Texture* texture : textures) {
        SegmentGroundMesh* ground = (new GameObject("segment"))->AddComponent<LevelSegment>()->GetComponentInChildren<SegmentGroundMesh>();
        ground->SetTexture(texture);
        grounds.push_back(ground->GetComponent<MeshRenderer>());
    }
    for (size_t i = 0; i < grounds.size(); i++) CHECK(grounds[i]->materials[0]->values.GetTexture("_MainTex") == textures[i]);
}

TEST("a prop that the player has knocked over stands again at its next use") {
    LoadLooks();
    auto* pool = (new GameObject("pool"))->AddComponent<PoolManager>();
    auto prefab = Assets::Find<Template>("lk-fence");
    GameObject* fence = pool->Get(prefab, Vec3{});
    Animator* face = fence->GetComponentInChildren<Animator>();
    face->Play("Fall");
    Wait(0.3);
    CHECK_NEAR(face->gameObject->Rotation().AngleZ(), 90, 0.1);
    pool->Return(fence);
    CHECK(pool->Get(prefab, Vec3{}) == fence);
    Frames(1);
    CHECK_NEAR(face->gameObject->Rotation().AngleZ(), 0, 0.1);
}

TEST("a cable that follows its ends slowly stays on them while the road moves") {
    auto *road = new GameObject("road"), *post = new GameObject("post", road);
    auto* cable = (new GameObject("cable", road))->AddComponent<Cable>();
    cable->followSmoothing = 4;
    cable->SetEndpoints(post, road);
    auto& points = cable->GetComponent<LineRenderer>()->points;
    for (int i = 0; i < 64; i++, Frames(1)) road->Move(-0.2, 0);
    CHECK_NEAR(points.front().x, post->Position().x, 1e-3);
    post->Move(0, 5);
    Frames(1);
    CHECK(points.front().y > 0 && points.front().y < 1);
}

TEST("a cable sags between its ends, and a billboard keeps its size whatever carries it") {
    auto* cable = (new GameObject("cable"))->AddComponent<Cable>();
    cable->SetEndpoints(Vec2{0, 1}, Vec2{10, 1});
    cable->segments = 33;
    cable->Rebuild(true);
    auto& points = cable->GetComponent<LineRenderer>()->points;
    CHECK_EQUAL(points.size(), 33u);
    CHECK_NEAR(points[16].y, 1 - 1.75, 1e-4);
    CHECK(points.front() == Vec3(0, 1) && points.back() == Vec3(10, 1));

    auto* large = new GameObject("large");
    large->SetLocalScale({2, 0, 1});
    auto* board = new GameObject("board", large);
    board->SetLocalScale({1, 1, 1});
    auto* frame = board->AddComponent<SpriteRenderer>();
    auto* sign = board->AddComponent<TextBillboardDecoration>();
    sign->textObject = (new GameObject("text", board))->AddComponent<WorldText>();
    sign->SetSize({6, 0});
    CHECK(frame->size == Vec2(3, 0.01f));                 // no division by a scale of 0
    CHECK_NEAR(sign->textObject->area.x, 2.4, 1e-5);
}

TEST("flip-books are synchronised, and hold their last picture when they don't loop") {
    auto square = Assets::Find<Sprite>("square"), circle = Assets::Find<Sprite>("circle");
    std::vector<SpriteRenderer*> pictures;
    for (bool loops : {true, true, false}) {
        auto* o = new GameObject("book");
        pictures.push_back(o->AddComponent<SpriteRenderer>());
        auto* book = o->AddComponent<SimpleSpriteAnimator>();
        book->loop = loops;
        book->SetFPS(8);
        book->SetFrames({square, circle});
        book->Play();
        CHECK(pictures.back()->sprite == square);
    }
    int changes = 0;
    for (int i = 0; i < 64; i++) {
        auto before = pictures[0]->sprite;
        Frames(1);
        changes += before != pictures[0]->sprite;
        CHECK(pictures[0]->sprite == pictures[1]->sprite);
    }
    CHECK_NEAR(changes, 8, 1);                            // the shared clock may be anywhere within a step
    CHECK(pictures[2]->sprite == circle);
}
