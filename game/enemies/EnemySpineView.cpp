#include "game/enemies/EnemySpineView.h"
#include "game/core/Logger.h"

static constexpr float ActionFade = 0.05f;                // seconds back to the base animation

bool EnemyAnimationConfigSO::IsValid() const {
    for (auto* name : {&idleAnimation, &moveAnimation, &shootAnimation, &hitAnimation, &deathAnimation})
        if (name->find_first_not_of(" \t\r\n") == std::string::npos) return false;
    return true;
}
void EnemyAnimationConfigSO::OnValidate() {
    if (!IsValid()) Logger::LogWarning("[EnemyAnimationConfigSO] '" + name + "' has missing animation names.", Tags::Debug);
}

// Not later: a pool restores the figure as it was after Awake.
void EnemySpineView::Awake() {
    auto figure = skeletonContainer ? skeletonContainer->GetComponentInChildren<SkeletonRenderer>(true) : nullptr;
    if (figure && skeletonData) figure->data = skeletonData;
}

void EnemySpineView::OnEnable() {
    if (_spine) _spine.skeleton->state.Clear(actionTrack);   // else a reused enemy would start with its last death animation
    ListenToFacing();
}

void EnemySpineView::Start() {
    if (!_facing) Logger::LogWarning("[EnemySpineView] '" + gameObject->name + "' requires an EnemyFacingState on the enemy root.", Tags::Debug);
    if (_currentBaseAnimation.empty()) SetMoving(false);
}

void EnemySpineView::ListenToFacing() {
    if (!_facing) _facing = GetComponentInParent<EnemyFacingState>();
    if (!_facing) return;
    _heard.Clear();
    _heard.Add(_facing->OnFacingChanged, this, &EnemySpineView::ApplyFacing);
    ApplyFacing(_facing->IsFacingRight());
}

void EnemySpineView::ApplyFacing(bool facingRight) {
    if (!skeletonContainer) return;
    Vec3 scale = skeletonContainer->LocalScale();
    scale.x = facingRight ? -std::abs(scale.x) : std::abs(scale.x);
    skeletonContainer->SetLocalScale(scale);
}

bool EnemySpineView::Refuse(const std::string& why) {
    Logger::LogError("[EnemySpineView] '" + gameObject->name + "' " + why, Tags::Debug);
    SetEnabled(false);
    return false;
}

bool EnemySpineView::Initialize() {
    if (_spine) return true;
    if (!Enabled()) return false;
    if (!animationConfig) return Refuse("has no animation config assigned.");
    if (!animationConfig->IsValid()) return Refuse("animation config '" + animationConfig->name + "' is invalid.");
    if (!skeletonContainer) return Refuse("has no skeleton container assigned.");
    SkeletonRenderer* figure = skeletonContainer->GetComponentInChildren<SkeletonRenderer>(true);
    if (!figure) return Refuse("has no skeleton below '" + skeletonContainer->name + "'.");
    if (skeletonData) figure->data = skeletonData;
    if (skeletonData || !figure->IsValid()) figure->Rebuild();
    if (figure->IsValid()) _spine.skeleton = figure;
    else Logger::LogError("[EnemySpineView] '" + gameObject->name + "' has a skeleton without data.", Tags::Debug);
    return bool(_spine);
}

bool EnemySpineView::Knows(const std::string& animation) const {
    if (_spine.Has(animation)) return true;
    Logger::LogError("[EnemySpineView] '" + gameObject->name + "' has no animation '" + animation + "'.", Tags::Debug);
    return false;
}

void EnemySpineView::SetMoving(bool moving) {
    if (Initialize()) PlayBase(moving ? animationConfig->moveAnimation : animationConfig->idleAnimation);
}

void EnemySpineView::PlayBase(const std::string& animation) {
    if (animation == _currentBaseAnimation || !Knows(animation)) return;
    _spine.Play(animation, true, baseTrack);
    _currentBaseAnimation = animation;
}

void EnemySpineView::PlayAction(const std::string& animation) {
    if (!Initialize() || !Knows(animation)) return;
    _spine.Play(animation, false, actionTrack);
    _spine.skeleton->state.QueueFadeOut(actionTrack, ActionFade);
}

void EnemySpineView::SetAnimationConfig(EnemyAnimationConfigSO* config) {
    if (!config) return Logger::LogWarning("[EnemySpineView] '" + gameObject->name + "' received null animation config.", Tags::Debug);
    if (config == animationConfig.get()) return;
    animationConfig = config;
    ListenToFacing();
    _currentBaseAnimation.clear();
    if (_spine) PlayBase(config->idleAnimation);
}

void EnemyAnimationConfigSO::Describe(Fields& f) { FIELDS(idleAnimation, moveAnimation, shootAnimation, hitAnimation, deathAnimation); }
void EnemySpineView::Describe(Fields& f) {
    FIELDS(skeletonContainer, skeletonData, animationConfig, baseTrack, actionTrack);
    SHOW(_currentBaseAnimation);
}
ASSET(EnemyAnimationConfigSO)
COMPONENT(EnemySpineView)
