#include "game/core/DebugModifier.h"
#include "engine/storage/storage.h"
#include <stdexcept>

using DebugSnapshot = DebugModifier::DebugModifierSerializable;

void DebugModifier::CategoryChancePair::Describe(Fields& f) { FIELDS(category, value); }
void DebugModifier::Describe(Fields& f) {
    SHOW(MoveSpeedOverride, GodModeOverride, CoinsOverride, GemsOverride, LivesOverride, MagnetDurationOverride, ShieldDurationOverride, JumpHeightOverride,
         DashDurationOverride, DashDistanceOverride, DashCooldownOverride, DashEaseExponentOverride, DashMaxOffsetOverride, DashCameraFollowOverride,
         DashScrollBoostOverride, DashZoomOutOverride, DashZoomOutPercentOverride, DashZoomTransitionOverride, CollapseEnabledOverride,
         CollapseChaseSpeedOverride, CollapseStartingGapOverride, CollapseHitSlowMultiplierOverride, CollapseHitSlowDurationOverride,
         CollapseFallSlowMultiplierOverride, CollapseFallSlowDurationOverride);
}
void DebugSnapshot::Describe(Fields& f) {
    FIELDS(CategoryChanceModifiers, HasMoveSpeedOverride, MoveSpeedOverride, HasGodModeOverride, GodModeOverride, HasCoinsOverride, CoinsOverride,
           HasGemsOverride, GemsOverride, HasLivesOverride, LivesOverride, HasMagnetDurationOverride, MagnetDurationOverride,
           HasShieldDurationOverride, ShieldDurationOverride, HasJumpHeightOverride, JumpHeightOverride);
}

// Each override of the store, beside its two fields in the snapshot.
template <class Store, class Stored, class Do> static void ForEachOverride(Store& store, Stored& stored, Do call) {
    call(store.MoveSpeedOverride, stored.HasMoveSpeedOverride, stored.MoveSpeedOverride);
    call(store.GodModeOverride, stored.HasGodModeOverride, stored.GodModeOverride);
    call(store.CoinsOverride, stored.HasCoinsOverride, stored.CoinsOverride);
    call(store.GemsOverride, stored.HasGemsOverride, stored.GemsOverride);
    call(store.LivesOverride, stored.HasLivesOverride, stored.LivesOverride);
    call(store.MagnetDurationOverride, stored.HasMagnetDurationOverride, stored.MagnetDurationOverride);
    call(store.ShieldDurationOverride, stored.HasShieldDurationOverride, stored.ShieldDurationOverride);
    call(store.JumpHeightOverride, stored.HasJumpHeightOverride, stored.JumpHeightOverride);
}

DebugSnapshot::DebugModifierSerializable(const DebugModifier& from) {
    for (auto& [category, chance] : from.CategoryChanceModifiers) CategoryChanceModifiers.push_back({category, chance});
    ForEachOverride(from, *this, [](auto& set, bool& has, auto& value) {
        has = set.has_value();
        if (set) value = *set;
    });
}

void DebugSnapshot::ApplyTo(DebugModifier& target) const {
    target.CategoryChanceModifiers.clear();
    for (auto& pair : CategoryChanceModifiers) target.CategoryChanceModifiers[pair.category] = pair.value;
    ForEachOverride(target, *this, [](auto& set, bool has, auto value) {
        if (has) set = value; else set.reset();
    });
}

std::string DebugModifier::ToJson() const { return ::ToJson(DebugModifierSerializable(*this), true); }

void DebugModifier::FromJson(const std::string& json) {
    if (Trim(json).empty()) return;
    DebugModifierSerializable stored;
    if (!::FromJson(stored, json)) throw std::invalid_argument("these are no debug settings");
    stored.ApplyTo(*this);
}
