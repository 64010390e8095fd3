// The character in menus.
#pragma once
#include "engine/skeleton/graphic.h"
#include "game/player/SpineCharacterViewBase.h"

class SpineCharacterViewUI final : public SpineCharacterViewBase {
public:
    void Describe(Fields& f);
private:
    SkeletonPlayer* AcquireSkeleton(const CharacterVisualsSO* visuals) override;
    bool IdlesByItself() const override { return Config().autoIdleForUI; }
    void BeginFlash(const FlashEffectConfigSO& flash) override;
    void ShowFlash(float strength) override;
    void EndFlash() override { _graphic->color = _flashFrom; }
    void ShowAlpha(float alpha) override { _graphic->color = Color().WithAlpha(alpha); }
    void RestoreColors() override { _graphic->color = {}; }

    bool instantiateSkeletonUIMaterial = true;            // when on, it has its own copy of the character's material, and otherwise the shared one
    Vec2 wind{-2.5f, 0.4f};                               // units per second
    Ref<SkeletonGraphic> _graphic;
    Ref<Material> _usualMaterial;                         // for characters without one of their own
    Color _flashFrom, _flashTo;
};
