#include "game/pet/PetController.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/physics/physics.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/core/PoolExtensions.h"
#include "game/core/ViewEdges.h"
#include "game/economy/UpgradeManager.h"
#include "game/enemies/EnemyBase.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/pet/PetFollower.h"
#include "game/pet/PetView.h"
#include "game/pickups/AutoDespawnOffscreen.h"
#include "game/pickups/BurstMotion.h"
#include "game/pickups/CoinBurstPhysics.h"
#include "game/pickups/CurrencyPickup.h"
#include "game/pickups/ItemBurstConfigSO.h"
#include "game/pickups/ItemBurstSpawner.h"
#include "game/profile/PetData.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PlayerManager.h"

namespace {
constexpr float UpgradeEffect = 0.1f;                     // per level, for an upgrade without a definition
constexpr float SmallestCharge = 0.0001f;
constexpr float ShortestMove = 0.01f, ShortestJump = 0.05f;   // seconds
constexpr float BeforeAnchor = 0.05f, SmallestRunUp = 0.01f;  // units
constexpr float OffscreenPadding = 0.5f;

constexpr int LargestArmy = 5;
constexpr float ArmySpacing = 0.6f, ArmyShift = 0.15f, SmallestClone = 0.8f, LargestClone = 1.1f;
}

COMPONENT(PetController)
ASSET(PetSpecialConfigSO)
void PetController::Describe(Fields& f) {
    FIELDS(petViewPrefab, specialConfig, burstConfig, groundedIndicator, groundedIndicatorGroundedColor, groundedIndicatorAirborneColor);
    SHOW(_charge01);
}
void PetSpecialConfigSO::Describe(Fields& f) {
    FIELDS(pickupId, chargePerPickup, maxCharge, runUpApproachDistance, runUpDuration, jumpDuration, jumpArcHeight, anchorMode, anchorOffset, centerYOffset,
           anchorFollowSmoothTime, specialImpactDelay, specialTotalDuration, strikeRadius, followAnchorUntilFinish, coinPrefab, coinsCount, burstRadius,
           coinBurstForce, coinBurstForceRandomMin, coinBurstForceRandomMax, coinBurstRandomUpBias, coinTorqueMin, coinTorqueMax,
           rbDynamicDuration, rbGravityScale, rbLinearDrag, rbAngularDrag,
           moveToCenterDuration, returnDuration, returnFallSpeedY, returnSpeedX, returnSnapThreshold, followAnchorUntilImpact, autoMagnetAfterBurst,
           pickupEnableDelay, autoMagnetDelay, autoMagnetForce);
}

void PetController::Awake() {
    Instance = this;
    _view = GetComponentInChildren<PetView>(true);
    if (!_view && petViewPrefab) _view = Instantiate(petViewPrefab.get(), gameObject)->GetComponentInChildren<PetView>(true);
    _follower = GetComponent<PetFollower>();
    gameObject->SetLayerRecursively(LayerIndex("Player"));
}

void PetController::OnEnable() {
    _heard.Add(CurrencyPickup::OnCurrencyCollected, this, &PetController::HandleAnyCurrencyCollected);
    if (_follower) _heard.Add(_follower->OnPetLand, this, &PetController::HandlePetLanded);
    if (auto* modifiers = GameplayModifierManager::Instance.get()) {
        _heard.Add(modifiers->OnModifierAdded, this, &PetController::HandleModifier);
        _heard.Add(modifiers->OnModifierRemoved, this, &PetController::HandleModifier);
    }
}

void PetController::OnDisable() {
    _heard.Clear();
    if (!gameObject->ActiveInHierarchy()) ComeBack();     // a special ends with its object, wherever the pet is
}

void PetController::Start() { TrySpawnPetArmy(); }

void PetController::SetPresent(bool present) {
    if (_view) _view->gameObject->SetActive(present);
    for (auto& clone : _armyClones) if (clone) clone->SetActive(present);
}

void PetController::SnapToPlayer() {
    if (_follower) _follower->SnapToTarget();
    for (auto& clone : _armyClones) if (clone) clone->GetComponent<PetFollower>()->SnapToTarget();
}

void PetController::UpdateGroundedIndicator() const {
    if (!groundedIndicator) return;
    groundedIndicator->SetEnabled(!IRun::Current() || IRun::Current()->ShowPetGroundedIndicator());
    groundedIndicator->color = _view && _view->IsGrounded() ? groundedIndicatorGroundedColor : groundedIndicatorAirborneColor;
}

// ---- the charge ----

void PetController::HandleAnyCurrencyCollected(CurrencyPickup* pickup, GameObject* collector) {
    bool byPlayer = collector && (collector->tag == "Player" || collector->GetComponent<IPlayerController>());
    if (!byPlayer || !specialConfig || !pickup || !pickup->currencyType) return;
    const std::string& id = pickup->currencyType->id;
    if (!id.empty() && id == specialConfig->pickupId) OnPickupCollected(id);
}

void PetController::OnPickupCollected(const std::string& pickupId) {
    if (!specialConfig || (!specialConfig->pickupId.empty() && pickupId != specialConfig->pickupId)) return;
    AddCharge(specialConfig->chargePerPickup * specialConfig->maxCharge * GetEvolutionMultiplier());
}

void PetController::AddCharge(float delta) {
    if (specialConfig) AddShare(UpgradeManager::Multiplier("pet_coin_charge", UpgradeEffect) * delta / std::max(specialConfig->maxCharge, SmallestCharge));
}
void PetController::AddChargeNormalized(float amount) { AddShare(UpgradeManager::Multiplier("pet_charge_pickup", UpgradeEffect) * amount); }

void PetController::AddShare(float share) {
    if (_special || !specialConfig) return;
    SetChargeNormalized(_charge01 + share);
    TryStartSpecialIfReady();
}

void PetController::SetChargeNormalized(float value) {
    _charge01 = Clamp01(value);
    OnChargeChanged(_charge01);
}

float PetController::GetEvolutionMultiplier() const {
    const PetData* pet = _view ? _view->Pet() : nullptr;
    return pet && PlayerManager::Instance ? PlayerManager::Instance->PetProgress().GetSpecialMultiplier(pet->petName, pet->evolution.get()) : 1;
}

void PetController::TryStartSpecialIfReady() { if (!_view || _view->IsGrounded()) HandlePetLanded(); }

void PetController::HandlePetLanded() {
    if (!_special && specialConfig && _charge01 >= 1) _special = StartRoutine(RunSpecial());
}

// ---- the special ----

Routine PetController::RunSpecial() {
    const PetSpecialConfigSO& c = *specialConfig;
    OnSpecialStarted();
    if (_follower) _follower->SetPaused(true);
    if (_view) _view->SetSpecialLock(true);

    // It leaps to the middle of the view.
    const Camera* camera = RunCamera();
    float anchorX = (camera ? ViewEdgeX(*camera, 0.5f) : gameObject->Position().x) + c.anchorOffset.x;
    float fromX = gameObject->Position().x, preJumpX = std::min(anchorX - BeforeAnchor, fromX + std::max(0.f, c.runUpApproachDistance));
    if (preJumpX > fromX + SmallestRunUp) co_await MoveHorizontally(preJumpX, std::max(ShortestMove, c.runUpDuration));
    if (_view) _view->PlayJump();
    co_await JumpArcToAnchorX(preJumpX, anchorX, std::max(ShortestJump, c.jumpDuration), std::max(0.f, c.jumpArcHeight));

    // It strikes.
    if (_view) _view->PlaySpecial();
    if (c.specialImpactDelay > 0) co_await FollowAnchor(anchorX, c.specialImpactDelay);
    SpawnCoinsBurst();
    StrikeEnemies();
    OnSpecialImpact();
    float rest = std::max(c.specialImpactDelay, c.specialTotalDuration) - c.specialImpactDelay;
    if (rest > 0 && c.followAnchorUntilFinish) co_await FollowAnchor(anchorX, rest);
    else if (rest > 0) co_await Seconds{rest};

    SetChargeNormalized(0);
    ComeBack();
    _special = {};
    OnSpecialFinished();
}

void PetController::ComeBack() {
    if (_follower) _follower->SetPaused(false);
    if (!_view) return;
    _view->PlayRun();
    _view->SetSpecialLock(false);
}

Routine PetController::MoveHorizontally(float toX, float duration) {
    const Vec3 from = gameObject->Position();
    for (float t = 0; t < duration;) {
        t += Time::deltaTime;
        gameObject->SetPosition({Lerp(from.x, toX, Clamp01(t / duration)), from.y, from.z});
        co_await NextFrame();
    }
}

Routine PetController::JumpArcToAnchorX(float fromX, float toX, float duration, float arcHeight) {
    const Vec3 from = gameObject->Position();
    for (float t = 0; t < duration;) {
        t += Time::deltaTime;
        float part = Clamp01(t / duration);
        gameObject->SetPosition({Lerp(fromX, toX, part), Lerp(from.y, GetCompositeAnchor(toX).y, part) + arcHeight * std::sin(Pi * part), from.z});
        co_await NextFrame();
    }
}

Routine PetController::FollowAnchor(float x, float seconds) {
    Vec2 velocity;
    float smoothTime = std::max(ShortestMove, specialConfig->anchorFollowSmoothTime);
    for (float t = 0; t < seconds; t += Time::deltaTime) {
        Vec3 place = gameObject->Position(), anchor = GetCompositeAnchor(x);
        place.x = SmoothDamp(place.x, anchor.x, velocity.x, smoothTime, Infinity, Time::deltaTime);
        place.y = SmoothDamp(place.y, anchor.y, velocity.y, smoothTime, Infinity, Time::deltaTime);
        gameObject->SetPosition(place);
        co_await NextFrame();
    }
}

Vec3 PetController::GetCompositeAnchor(float x) const {
    Vec3 own = gameObject->Position();
    IRun* run = IRun::Current();
    const Camera* camera = RunCamera();
    float y = own.y;
    if (run && run->GetPlayer()) y = run->GetPlayer()->SceneObject()->Position().y + specialConfig->anchorOffset.y;
    else if (camera) y = camera->gameObject->Position().y + specialConfig->centerYOffset + specialConfig->anchorOffset.y;
    return {x, y, own.z};
}

Vec3 PetController::GetSpecialAnchorWorld() const {
    Vec3 own = gameObject->Position(), anchor = own;
    const PetSpecialConfigSO* c = specialConfig.get();
    const bool atPlayer = c && c->anchorMode == SpecialAnchorMode::Player;
    const IRun* run = IRun::Current();
    const Camera* camera = RunCamera();
    if (atPlayer && run && run->GetPlayer()) anchor = run->GetPlayer()->SceneObject()->Position();
    else if (!atPlayer && camera) anchor = camera->gameObject->Position();
    else if (!atPlayer) return own;
    if (c) anchor += c->anchorOffset + Vec2{0, atPlayer ? 0 : c->centerYOffset};
    return {anchor.x, anchor.y, own.z};
}

void PetController::SpawnCoinsBurst() {
    float factor = UpgradeManager::Multiplier(UpgradeIds::PetCoinExplosion, UpgradeEffect) * GetEvolutionMultiplier();
    const Vec3 center = gameObject->Position();
    if (burstConfig) { ItemBurstSpawner::Spawn(burstConfig.get(), center, factor); return; }

    const PetSpecialConfigSO& c = *specialConfig;
    for (int left = c.coinPrefab ? RoundHalfEven(factor * float(c.coinsCount)) : 0; left > 0; left--) {
        GameObject* coin = SpawnPooled(c.coinPrefab.get(), center + Vec3(Random::InsideUnitCircle() * c.burstRadius));
        AutoDespawnOffscreen::WatchThrown(*coin, OffscreenPadding);

        Vec2 way = Normalized(Random::InsideUnitCircle());
        if (Random::Value() < c.coinBurstRandomUpBias) way.y = std::abs(way.y);
        float force = std::max(0.01f, Random::Range(c.coinBurstForceRandomMin, c.coinBurstForceRandomMax)) * std::max(0.f, c.coinBurstForce);
        float spin = Random::Range(c.coinTorqueMin, c.coinTorqueMax);
        if (auto pickup = coin->GetComponent<CollectableBase>()) pickup->InitBurst(way * force, spin);
        else if (auto body = coin->GetComponent<Body>())
            coin->GetOrAddComponent<CoinBurstPhysics>()->Activate(body, way * force, spin, c.rbDynamicDuration, c.rbGravityScale, c.rbLinearDrag, c.rbAngularDrag);
        else coin->GetOrAddComponent<BurstMotion>()->Init(way * force, spin);
    }
}

void PetController::StrikeEnemies() {
    std::array<Ref<Collider>, 32> found;
    int count = OverlapCircle(gameObject->Position().xy(), specialConfig->strikeRadius, LayerMask{"Enemy"}, found, Triggers::Include);
    for (int i = 0; i < count; i++)
        if (auto enemy = found[size_t(i)] ? found[size_t(i)]->GetComponent<EnemyBase>() : nullptr) enemy->OnHitByPet();
}

// ---- the army ----

void PetController::HandleModifier(GameplayModifierSO* modifier) {
    if (!modifier || modifier->type != GameplayModifierType::PetArmy) return;
    DespawnPetArmy();
    TrySpawnPetArmy();
}

void PetController::TrySpawnPetArmy() {
    if (!GameplayModifierManager::Active(GameplayModifierType::PetArmy) || !_view || !_view->Pet()) return;
    const int count = RoundHalfEven(GameplayModifierManager::Instance->GetModifier(GameplayModifierType::PetArmy)->value);
    for (int i = 1; i <= Clamp(count, 1, LargestArmy); i++) SpawnArmyClone(i);
}

void PetController::SpawnArmyClone(int number) {
    const Vec3 leader = _follower ? _follower->FollowOffset() : Vec3{-0.8f, 0, 0};
    auto* clone = new GameObject("PetArmyClone_" + std::to_string(number), gameObject->Parent());
    clone->SetPosition(gameObject->Position());
    auto* follower = clone->AddComponent<PetFollower>();
    follower->SetOffset(leader.x - ArmySpacing * float(number), leader.y + (number % 2 ? -ArmyShift : ArmyShift));

    GameObject* picture = petViewPrefab ? Instantiate(petViewPrefab.get(), clone) : new GameObject("PetView", clone);
    picture->GetOrAddComponent<PetView>()->Init(_view->Pet(), follower);
    float size = Random::Range(SmallestClone, LargestClone);
    clone->SetLocalScale({size, size, size});
    _armyClones.push_back(clone);
}

void PetController::DespawnPetArmy() {
    for (auto& clone : _armyClones) if (clone) Destroy(clone.get());
    _armyClones.clear();
}
