#include "game/player/PlayerController.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "game/core/EventBus.h"
#include "game/core/IRun.h"
#include "game/core/Logger.h"
#include "game/core/ServiceLocator.h"
#include "game/core/TimeManager.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelGenerator.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/player/SpineCharacterViewWorld.h"
#include "game/profile/CharacterData.h"
#include "game/profile/CharacterVisualsSO.h"
#include "game/profile/PlayerManager.h"

void PlayerController::Describe(Fields& f) {
    FIELDS(physicsConfig, groundCheck, characterCollider, viewContainer, characterView, character, jumpSound, doubleJumpSound, slideSound, shieldBreakSound,
           groundedIndicator, groundedColor, airborneColor, slopeColor);
    f.Add(true, "CurrentState, VelocityY, IsGrounded, IsOnSlope, IsDashing", _context.CurrentState, _context.VelocityY, _context.IsGrounded,
          _context.IsOnSlope, _context.IsDashing);
}
COMPONENT(PlayerController)

// ---- creation ----

void PlayerController::Awake() {
    _context.Controller = this;                           // needed even if the character can't run: enemies hit it
    _context.Rigidbody = GetComponent<Body>();
    if (!_context.Rigidbody) Logger::LogError("PlayerController: Rigidbody2D is missing!", Tags::Player);
    if (!groundCheck) Logger::LogError("PlayerController: groundCheck is not assigned!", Tags::Player);
    if (!_context.Rigidbody || !groundCheck) return SetEnabled(false);

    _context.GroundCheck = groundCheck;
    _context.VfxController = GetComponent<PlayerVfxController>();
    _context.GroundLayerMask = LayerMask{"Ground", "Platform"};
    _context.TargetX = physicsConfig ? physicsConfig->playerTargetX : gameObject->Position().x;
    _context.PhysicsConfig = physicsConfig;
    ConnectHandlers();

    if (IRun::Current()) IRun::Current()->RegisterPlayer(this);
    CreateView();

    if (viewContainer) _viewRestY = viewContainer->LocalPosition().y;
    _lastY = gameObject->Position().y;
    if (characterCollider) characterCollider->SetEnabled(true);
    if (auto* capsule = dynamic_cast<CapsuleCollider*>(characterCollider.get())) {
        _normalColliderSize = capsule->size;
        _normalColliderOffset = capsule->offset;
        _normalColliderDirection = capsule->direction;
    }
    Body& body = *_context.Rigidbody;
    body.type = BodyType::Kinematic;
    body.gravityScale = 0;
    body.interpolate = true;
    body.freezeRotation = true;

    UpdateViewByState();
    UpdateGroundedIndicator();
    gameObject->SetLayerRecursively(LayerIndex("Player"));
}

void PlayerController::ConnectHandlers() {
    _movement.OnBecameGrounded.Add(this, &PlayerController::HandleLanding);
    _movement.OnBecameAirborne.Add(this, &PlayerController::HandleBecameAirborne);
    _movement.OnLandedOnCollider.Add(this, &PlayerController::HandleNewGround);
    _movement.OnSteepSlopeEnter.Add(this, &PlayerController::HandleSteepSlopeEnter);
    _movement.OnSteepSlopeExit.Add(this, &PlayerController::HandleSteepSlopeExit);
    _slide.OnStartSlide.Add(this, &PlayerController::HandleStartSlide);
    _slide.OnEndSlide.Add(this, &PlayerController::HandleEndSlide);
    _slide.OnDownDashLanded.Add(this, &PlayerController::HandleDownDashLanded);
    _dash.OnDashStarted.Add(this, &PlayerController::HandleDashStarted);
    _dash.OnDashEnded.Add(this, &PlayerController::HandleDashEnded);
    _dash.OnDashRejected.Add(this, &PlayerController::HandleDashRejected);
    _jump.SetSounds(jumpSound.get(), doubleJumpSound.get());
    _slide.SetSound(slideSound.get());
    _collision.SetSound(shieldBreakSound.get());
}

void PlayerController::CreateView() {
    if (!characterView) return Logger::LogWarning("PlayerController: no character view is assigned.", Tags::Player);
    GameObject* view = Instantiate(characterView.get(), viewContainer ? viewContainer.get() : gameObject);
    _context.View = view->GetComponent<ICharacterRuntimeView>();
    if (!_context.View) _context.View = view->AddComponent<SpineCharacterViewWorld>();
    if (auto* skeletal = dynamic_cast<SpineCharacterViewBase*>(_context.View.get())) {
        const LevelConfigSO* level = LevelGenerator::Instance ? LevelGenerator::Instance->LevelConfig() : nullptr;
        const PlayerManager* profile = PlayerManager::Instance.get();
        const CharacterData* chosen = profile ? profile->GetSelectedCharacterData() : nullptr;
        const CharacterData* played = level && level->characterOverride ? level->characterOverride.get() : chosen ? chosen : character.get();
        CharacterAssetLoader::Load(played);
        skeletal->Initialize(played);
        if (played == chosen && chosen) skeletal->SetSkin(profile->SelectedCharacterSkin());
    }
    if (auto* effects = _context.VfxController.get()) effects->Initialize(*this, _context.View.get());
}

void PlayerController::OnEnable() {
    if (IRun* run = IRun::Current()) {
        _heard.Add(run->Events.OnLifeLost, this, &PlayerController::OnLifeLost);
        _heard.Add(run->Events.OnLivesChangedDetailed, this, &PlayerController::OnLivesChanged);
    }
    EventBus::Instance().Subscribe(_heard, this, &PlayerController::OnSwipeUp);
    EventBus::Instance().Subscribe(_heard, this, &PlayerController::OnSwipeDown);
    EventBus::Instance().Subscribe(_heard, this, &PlayerController::OnSwipeRight);
    EventBus::Instance().Subscribe(_heard, this, &PlayerController::OnSwipeLeft);
}

void PlayerController::OnDestroy() { _powerUps.Cleanup(); }

// ---- the steps ----

bool PlayerController::IsSimulated() const {
    IRun* run = IRun::Current();
    return run && run->ShouldSimulateWorld() && _context.CurrentState != PlayerState::Dead;
}

bool PlayerController::IsInputBlocked() const {
    IRun* run = IRun::Current();
    return !run || !run->AllowsPlayerInput() || run->IsEdited;
}

void PlayerController::Update() {
    if (!IsSimulated()) return;

    _jump.OnUpdate(Time::deltaTime);
    _powerUps.OnUpdate(Time::deltaTime);
    _collision.OnUpdate(Time::deltaTime);

    // the jump that a gesture may have asked for
    if (!IsInputBlocked() && !_context.IsRunOutActive) {
        if (std::exchange(_context.StandsIdle, false)) UpdateViewByState();
        if (_jump.TryProcessJumpBuffer([this] { PrepareJump(); })) UpdateViewByState();
    }

    UpdateView();
    UpdateGroundedIndicator();
}

void PlayerController::FixedUpdate() {
    if (!IsSimulated()) return;
    float dt = Time::deltaTime;

    _context.ClearPendingPosition();
    _movement.OnFixedUpdate(dt);                          // finds the ground
    _dash.OnFixedUpdate(dt);                              // from here on, the next position
    _slide.OnFixedUpdate(dt);
    HandleRunOut();
    _movement.ApplyXLockAndGravity(dt);
    _context.ApplyPendingPosition();
}

// ---- gestures ----

// While time is stopped, gestures are for the screen that stopped it. A tutorial tip is the exception: it waits for the move.
bool PlayerController::Hears(TutorialDismissAction move) const {
    auto* lessons = ServiceLocator::Get<ITutorial>();
    if (lessons && lessons->Refuses(move)) return false;
    auto* time = TimeManager::Instance.get();
    bool stopped = time && time->IsPaused() && !(lessons && lessons->IsShowingTip());
    return IsSimulated() && !IsInputBlocked() && !_context.IsRunOutActive && !_powerUps.IsAutoModeEnabled() && !stopped;
}

void PlayerController::OnSwipeUp(const SwipeUpEvent&) {
    if (Hears(TutorialDismissAction::Jump)) _jump.QueueJump();
}

void PlayerController::PrepareJump() {
    _slide.EndSlide();
    _dash.CancelDash(true);
    _context.CurrentState = PlayerState::Jumping;
}

void PlayerController::OnSwipeDown(const SwipeDownEvent&) {
    if (!Hears(_context.IsGrounded ? TutorialDismissAction::Slide : TutorialDismissAction::DownDash)) return;
    _dash.CancelDash(true);
    _slide.TryStartSlide();
}

// Dashes follow the road, which leads to the left in mirror mode.
void PlayerController::Dash(bool left) {
    if (left != GameplayModifierManager::Active(GameplayModifierType::MirrorMode) || !Hears(TutorialDismissAction::Dash)) return;
    _slide.EndSlide();
    _dash.TryStartDash();
}

void PlayerController::OnLivesChanged(const GameplayEventBus::LivesChangedArgs& args) {
    if (args.Decreased()) _dash.CancelDash(false);
}
