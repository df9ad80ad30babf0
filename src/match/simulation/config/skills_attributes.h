#pragma once

#include "match/model/stroke_type.h"
#include "match/simulation/config/skill_attribute.h"

namespace match {

// Shrinks the aim error of a return against some kinds of stroke.
struct CounterStrokeAttributes : ISkillAttribute {
  StrokeType Mask = StrokeType::None;
  float ErrorRadiusMultiplier = 0;
  float chanceActivate = 0;
  bool HudCounter = false;
  bool ReplacesStringBuff = false;
  bool SuppressedByCatch = false;

  CounterStrokeAttributes() = default;
  CounterStrokeAttributes(StrokeType mask, float errorRadiusMultiplier, float chanceActivate, bool hudCounter,
                          bool replacesStringBuff, bool suppressedByCatch)
      : Mask(mask),
        ErrorRadiusMultiplier(errorRadiusMultiplier),
        chanceActivate(chanceActivate),
        HudCounter(hudCounter),
        ReplacesStringBuff(replacesStringBuff),
        SuppressedByCatch(suppressedByCatch) {}

  bool HasCounterAgainstStroke(StrokeType type) const {
    return Mask != StrokeType::None && HasAll(type, Mask);
  }
  // Whether the counter succeeds this time. `randomCount` is the number of rolls before this one.
  bool CanCounterAgainstStroke(int32_t randomCount, int32_t randomSeed) const;

  float Value() const override { return ErrorRadiusMultiplier; }
  float Chance() const override { return chanceActivate; }
  AttributeIdentifierType IdentifierType() const override;
  bool Displayable() const override { return ErrorRadiusMultiplier > 0; }
};

struct CriticalBuffAttributes : ISkillAttribute {
  float CriticalChance = 0;
  float PowerMultiplier = 1;

  CriticalBuffAttributes() = default;
  CriticalBuffAttributes(float chance, float multiplier)
      : CriticalChance(chance), PowerMultiplier(multiplier) {}

  float Value() const override { return PowerMultiplier; }
  float Chance() const override { return CriticalChance; }
  AttributeIdentifierType IdentifierType() const override { return AttributeIdentifierType::CRITICAL_BUFF; }
  bool Displayable() const override { return CriticalChance > 0; }
};

struct StaminaBuffAttributes : ISkillAttribute {
  float StaminaMultiplier = 1;

  StaminaBuffAttributes() = default;
  explicit StaminaBuffAttributes(float multiplier) : StaminaMultiplier(multiplier) {}

  float Value() const override { return StaminaMultiplier; }
  float Chance() const override { return 1; }
  AttributeIdentifierType IdentifierType() const override { return AttributeIdentifierType::STAMINA_BUFF; }
  bool Displayable() const override { return StaminaMultiplier > 1; }
};

// A skill with one multiplier for each use within a point. The last one applies to all further uses.
class CatchSkillAttributes : public ISkillAttribute {
 public:
  void IncreaseUsage() { _pointer = std::min(_pointer + 1, std::max<int32_t>(0, Count() - 1)); }
  void ResetUsage() {
    _pointer = 0;
    _receives.clear();
  }
  // A client may simulate a receive again after a correction. Whatever the first attempt used up is then
  // given back.
  void BeginReceive(int32_t tick) {
    for (; !_receives.empty() && _receives.back().first >= tick; _receives.pop_back())
      _pointer = _receives.back().second;
    _receives.emplace_back(tick, _pointer);
  }

  float Value() const final { return _multipliers.empty() ? 0 : _multipliers.front(); }
  float Chance() const final { return 1; }

 protected:
  explicit CatchSkillAttributes(std::vector<float> multipliers) : _multipliers(std::move(multipliers)) {}

  int32_t Count() const { return static_cast<int32_t>(_multipliers.size()); }
  float Current() const { return _multipliers.empty() ? 1 : _multipliers[std::min(_pointer, Count() - 1)]; }

  std::vector<float> _multipliers;
  int32_t _pointer = 0;
  std::vector<std::pair<int32_t, int32_t>> _receives;  // this rally's receives: tick, and _pointer before it
};

// Lets players run faster to balls that would otherwise be out of reach.
class LongCatchAttributes : public CatchSkillAttributes {
 public:
  float CurrentSpeedBoost = 1;  // the boost that the last catch needed

  explicit LongCatchAttributes(std::vector<float> speedBoost = {1})
      : CatchSkillAttributes(std::move(speedBoost)) {}
  LongCatchAttributes Clone() const { return LongCatchAttributes(_multipliers); }  // with all uses left

  const std::vector<float>& MaxSpeedBoost() const { return _multipliers; }
  void SetMaxSpeed(std::vector<float> speeds) { _multipliers = std::move(speeds); }
  float GetMaxSpeedBoost() const { return Current(); }
  float GetMaxSpeedBoostWithIndex(int32_t index) const { return _multipliers.at(index); }

  bool HasEffect() const { return GetMaxSpeedBoost() > 1; }
  // Returns the share of the highest boost that the last catch needed. Call it only if HasEffect().
  float GetNormalizedHelp() const { return (CurrentSpeedBoost - 1) / (GetMaxSpeedBoost() - 1); }

  AttributeIdentifierType IdentifierType() const override { return AttributeIdentifierType::LONG_CATCH; }
  bool Displayable() const override { return Value() > 1; }
};

// Shortens the time after a stroke in which the player can't swing.
class QuickCatchAttributes : public CatchSkillAttributes {
 public:
  explicit QuickCatchAttributes(std::vector<float> multiplier = {1})
      : CatchSkillAttributes(std::move(multiplier)) {}

  const std::vector<float>& UnableToSwingMultiplier() const { return _multipliers; }
  void SetUnableToSwing(std::vector<float> unable) { _multipliers = std::move(unable); }
  void SetPointer(int32_t pointer) { _pointer = std::max(0, pointer); }
  float GetUnableToSwingMultiplier() const { return Current(); }
  float GetUnableToSwingMultiplierWithIndex(int32_t index) const { return _multipliers.at(index); }

  // `handicapTime` is negative when the ball comes too early.
  bool HasEffect(float handicapTime) const { return handicapTime < 0 && GetUnableToSwingMultiplier() < 1; }
  static float GetNormalizedHelp(float handicapTime, float unableToSwingBaseStat, float multiplier);

  AttributeIdentifierType IdentifierType() const override { return AttributeIdentifierType::QUICK_CATCH; }
  bool Displayable() const override { return Value() < 1; }
};

// The skills of a player's strings.
struct SkillsAttributes {
  std::vector<CounterStrokeAttributes> Counters;
  LongCatchAttributes LongCatch;
  QuickCatchAttributes QuickCatch;
  StaminaBuffAttributes StaminaBuff;
  CriticalBuffAttributes CriticalBuff;

  virtual ~SkillsAttributes() = default;
  virtual std::vector<const ISkillAttribute*> Attributes() const;  // valid as long as this object
  SkillsAttributes Clone() const;                                  // with all uses of LongCatch left
};

}  // namespace match
