// What a finished level is given a star for, and how that is told to the player.
#pragma once
#include "engine/scene/assets.h"
#include "game/core/RunResult.h"

class Sprite;

class StarConditionSO : public Asset {
public:
    std::string titleKey, descriptionKey;                 // of the texts; a description may have room for the condition's number
    Ref<Sprite> icon;
    Color iconTint;

    virtual bool Evaluate(const LevelRunStarContext& level) const = 0;
    std::string GetTitle() const;
    virtual std::string GetDescription() const;           // what is asked for, before the run
    virtual std::string GetProgressDetail(const LevelRunStarContext&) const { return GetDescription(); }   // how it went
    void Describe(Fields& f);
protected:
    static std::string GetLocalizedFormat(const std::string& key, const std::string& fallback);   // that one where there is no text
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
    bool Evaluate(const LevelRunStarContext& level) const override;   // also where there were none
    std::string GetDescription() const override;
    std::string GetProgressDetail(const LevelRunStarContext& level) const override;
    void Describe(Fields& f);
};
