// A condition for a star of a finished level, and its texts.
#pragma once
#include "engine/scene/assets.h"
#include "game/core/LevelRunStarContext.h"

class Sprite;

class StarConditionSO : public Asset {
public:
    std::string titleKey, descriptionKey;                 // a description may have a placeholder for the condition's number
    Ref<Sprite> icon;
    Color iconTint;

    virtual bool Evaluate(const LevelRunStarContext& level) const = 0;
    std::string GetTitle() const;
    virtual std::string GetDescription() const;           // what the player has to do, shown before the run
    virtual std::string GetProgressDetail(const LevelRunStarContext&) const { return GetDescription(); }   // shown after the run
    void Describe(Fields& f);
protected:
    static std::string GetLocalizedFormat(const std::string& key, const std::string& fallback);   // `fallback` if there is no text
};

class CompleteLevelConditionSO final : public StarConditionSO {
public:
    bool Evaluate(const LevelRunStarContext& level) const override { return level.completed; }
};

class NoDamageConditionSO final : public StarConditionSO {
public:
    bool Evaluate(const LevelRunStarContext& level) const override { return level.completed && level.livesLost <= 0; }
};

class TimeLimitConditionSO final : public StarConditionSO {
public:
    float maxTimeSeconds = 45;
    bool Evaluate(const LevelRunStarContext& level) const override { return level.completed && level.runTime <= maxTimeSeconds; }
    std::string GetDescription() const override;
    std::string GetProgressDetail(const LevelRunStarContext& level) const override;
    void Describe(Fields& f);
};

class CoinPercentConditionSO final : public StarConditionSO {
public:
    float requiredPercent = 0.75f;                        // 1: every coin
    bool Evaluate(const LevelRunStarContext& level) const override;   // true if the level had no coins
    std::string GetDescription() const override;
    std::string GetProgressDetail(const LevelRunStarContext& level) const override;
    void Describe(Fields& f);
};
