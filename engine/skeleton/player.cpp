#include "engine/skeleton/player.h"
#include "engine/base/guard.h"
#include "engine/base/time.h"

namespace {
std::vector<SkeletonPlayer*>& Players() { static auto* all = new std::vector<SkeletonPlayer*>; return *all; }
}

void SkeletonPlayer::Rebuild() {
    skeleton.Build(data.get());
    state.Build(data.get());
    _trails.clear();
    if (!data) return;
    for (auto& t : data->Trails()) _trails.emplace_back(skeleton, t);
    skeleton.SetSkins(skins);
    if (!animation.empty()) state.Play(0, animation, true);
    Step(0);
    OnRebuilt();
}

void SkeletonPlayer::Step(float seconds) {
    if (!IsValid()) return;
    state.Step(seconds * timeScale);
    skeleton.Apply(state.Mixed());
    skeleton.Update();
    OnPosed();
    skeleton.Update();
    for (Trail& t : _trails) t.Step(seconds, wind);
    if (!_trails.empty()) skeleton.Update();
}

void SkeletonPlayer::StepAll() {
    auto& all = Players();
    std::erase(all, nullptr);
    for (size_t i = 0; i < all.size(); i++) {
        SkeletonPlayer* p = all[i];
        if (!p || p->frozen) continue;
        Guard("SkeletonPlayer", [&] { p->Step(p->unscaledTime ? Time::unscaledDeltaTime : Time::deltaTime); });
    }
}

void SkeletonPlayer::Join() {
    Players().push_back(this);
    if (data && skeleton.Data() != data.get()) Rebuild();
}
void SkeletonPlayer::Leave() { std::ranges::replace(Players(), this, nullptr); }

void SkeletonPlayer::Describe(Fields& f) { FIELDS(data, animation, skins, timeScale, unscaledTime, frozen, wind); }

// ---- in the world ----

COMPONENT(SkeletonRenderer)
void SkeletonRenderer::Describe(Fields& f) {
    Renderer::Describe(f);
    SkeletonPlayer::Describe(f);
    FIELDS(color);
}

void SkeletonRenderer::OnEnable() {
    if (!material) material = Assets::Find<Material>("skeleton");
    Join();
}

Bounds SkeletonRenderer::WorldBounds() const {
    if (!IsValid()) return {};
    _mesh.Clear();
    skeleton.AddTo(_mesh);
    _area = BoundsOf(_mesh);
    return gameObject->World().Around(_area);
}

void SkeletonRenderer::Draw(DrawList& list, DrawCall call, const Camera&) { _mesh.Draw(list, call, gameObject->World(), color, _area); }
