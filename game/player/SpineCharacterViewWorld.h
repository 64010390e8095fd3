// The character in the run.
#pragma once
#include "engine/draw/material.h"
#include "game/player/SpineCharacterViewBase.h"

class SpineCharacterViewWorld final : public SpineCharacterViewBase {
public:
    void Update() override;
private:
    SkeletonPlayer* AcquireSkeleton(const CharacterVisualsSO* visuals) override;
    void BeginFlash(const FlashEffectConfigSO& flash) override;
    void ShowFlash(float strength) override;
    void ShowAlpha(float alpha) override;
    void RestoreColors() override;

    FigureInWorld _inWorld;

    // Its colours are values of its renderer alone, so no material is copied for an effect.
    Ref<SkeletonRenderer> _renderer;
    ValueName _tintName{"_Color"}, _blackName{"_Black"};
    Color _tint, _black{0, 0, 0, 1};                      // the colours of its material, to which effects return
};
