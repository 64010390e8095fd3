// Controls the pet's special move: it gathers charge from what the player picks up, and once it is full and on the ground it leaps to
// the middle of the view, beats the enemies there and throws out a shower of coins.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"

class CurrencyPickup;
class GameplayModifierSO;
class ItemBurstConfigSO;
class PetFollower;
class PetView;
class SpriteRenderer;

ENUM(SpecialAnchorMode, CameraCenter, Player)

// Distances in world units, times in seconds of the game.
class PetSpecialConfigSO final : public Asset {
public:
    std::string pickupId = "pet_special";                 // the currency that charges it
    float chargePerPickup = 0.25f, maxCharge = 1;

    float runUpApproachDistance = 1.5f, runUpDuration = 0.25f;
    float jumpDuration = 0.45f, jumpArcHeight = 1.2f;
    SpecialAnchorMode anchorMode = SpecialAnchorMode::CameraCenter;   // only GetSpecialAnchorWorld uses this: the leap goes to the middle in any case
    Vec2 anchorOffset;                                    // x counts from the middle of the view, y from the player's height
    float centerYOffset = 0;                              // used instead of the player's height when there is no player
    float anchorFollowSmoothTime = 0.12f;
    float specialImpactDelay = 0.45f;                     // the impact comes this long after the leap
    float specialTotalDuration = 1.2f;                    // the special ends this long after the leap
    float strikeRadius = 0;                               // the impact beats enemies within this distance
    bool followAnchorUntilFinish = false;                 // when off, the pet holds still after the impact

    // ---- the coins, unless the controller has a burst of its own ----
    Ref<Template> coinPrefab;
    int coinsCount = 10;
    float burstRadius = 0.6f;
    float coinBurstForce = 3, coinBurstForceRandomMin = 0.7f, coinBurstForceRandomMax = 1.3f;
    float coinBurstRandomUpBias = 0.4f;                   // 0 to 1: how many fly up in any case
    float coinTorqueMin = -40, coinTorqueMax = 40;
    float rbDynamicDuration = 2.2f;                       // this and the next line are for coins that have a body but are no pickups
    float rbGravityScale = 1, rbLinearDrag = 0.5f, rbAngularDrag = 0.05f;

    // ---- without any effect ----
    float moveToCenterDuration = 0.35f, returnDuration = 0.35f;
    float returnFallSpeedY = 8, returnSpeedX = 10, returnSnapThreshold = 0.02f;
    bool followAnchorUntilImpact = true, autoMagnetAfterBurst = true;
    float pickupEnableDelay = 0.15f, autoMagnetDelay = 0.8f, autoMagnetForce = 15;
    void Describe(Fields& f);
};

class PetController final : public Component {
public:
    static inline Ref<PetController> Instance;            // the controller of the pet beside the player
    PetView* View() const { return _view.get(); }
    void SetPresent(bool present);                        // shows or hides the pet and its clones
    void SnapToPlayer();                                  // takes the pet and its clones to the player

    // 0 to 1. Added charge is multiplied by upgrades, and ignored during the special.
    float GetChargeNormalized() const { return _charge01; }
    void SetChargeNormalized(float value);                // does not start the special
    void AddChargeNormalized(float amount);
    void AddCharge(float delta);                          // `delta` has the unit of the configuration's maxCharge
    void OnPickupCollected(const std::string& pickupId);
    float GetEvolutionMultiplier() const;
    Vec3 GetSpecialAnchorWorld() const;                   // the point that the configuration's anchorMode means
    void TryStartSpecialIfReady();
    bool IsSpecialActive() const { return bool(_special); }

    Event<float> OnChargeChanged;
    Event<> OnSpecialStarted, OnSpecialImpact, OnSpecialFinished;

    void Awake() override;
    void OnEnable() override;
    void Start() override;
    void Update() override { UpdateGroundedIndicator(); }
    void OnDisable() override;
    void OnDestroy() override { DespawnPetArmy(); }
    void Describe(Fields& f);

private:
    void HandleAnyCurrencyCollected(CurrencyPickup* pickup, GameObject* collector);
    void HandlePetLanded();
    void AddShare(float share);
    void UpdateGroundedIndicator() const;

    // ---- the special ----
    Routine RunSpecial();
    void ComeBack();                                      // from now on, it follows the player again
    Routine MoveHorizontally(float toX, float duration);
    Routine JumpArcToAnchorX(float fromX, float toX, float duration, float arcHeight);
    Routine FollowAnchor(float x, float seconds);
    Vec3 GetCompositeAnchor(float x) const;               // follows the player's height
    void SpawnCoinsBurst();
    void StrikeEnemies();

    // ---- its clones, while the PetArmy modifier is active ----
    void HandleModifier(GameplayModifierSO* modifier);
    void TrySpawnPetArmy();
    void SpawnArmyClone(int number);
    void DespawnPetArmy();

    Ref<Template> petViewPrefab;                          // the template for the pet's view, and for those of its clones
    Ref<PetSpecialConfigSO> specialConfig;                // without it, the pet neither charges nor strikes
    Ref<ItemBurstConfigSO> burstConfig;
    Ref<SpriteRenderer> groundedIndicator;                // for developers
    Color groundedIndicatorGroundedColor{0.2f, 1, 0.2f}, groundedIndicatorAirborneColor{1, 0.2f, 0.2f};

    Subscriptions _heard;
    Ref<PetView> _view;
    Ref<PetFollower> _follower;
    float _charge01 = 0;
    RoutineHandle _special;
    std::vector<Ref<GameObject>> _armyClones;
};
