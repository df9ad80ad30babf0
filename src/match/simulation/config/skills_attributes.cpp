/*
 * Works out whether a counter succeeds and how much of a quick catch was needed, and gathers the
 * skills in one list for display.
 */
#include "match/simulation/config/skills_attributes.h"

#include "match/model/seeded_roll.h"

namespace match {

bool CounterStrokeAttributes::CanCounterAgainstStroke(int32_t randomCount, int32_t randomSeed) const {
  return SeededRoll(randomSeed, randomCount) <= chanceActivate;
}

AttributeIdentifierType CounterStrokeAttributes::IdentifierType() const {
  using enum AttributeIdentifierType;
  // The first match wins, so a mask that fits several kinds shows only one of them.
  if (IsBackhand(Mask)) return SCORE_BUFF_BACKHAND;
  if (IsForehand(Mask)) return SCORE_BUFF_FOREHAND;
  if (IsVolley(Mask)) return SCORE_BUFF_VOLLEY;
  if (IsService(Mask)) return SCORE_BUFF_SERVE;
  return NONE;
}

float QuickCatchAttributes::GetNormalizedHelp(float handicapTime, float unableToSwingBaseStat,
                                              float multiplier) {
  if (multiplier == 1) return 0;
  // With a time of -0.2, a base of 0.5 and a multiplier of 0.5, needed is 0.6 and the help is 0.4
  // / 0.5 = 0.8.
  const float needed = (handicapTime + unableToSwingBaseStat) / unableToSwingBaseStat;
  return core::Clamp01((needed - 1) / (multiplier - 1));
}

std::vector<const ISkillAttribute*> SkillsAttributes::Attributes() const {
  std::vector<const ISkillAttribute*> skills;
  // These point into Counters, so adding a counter later can leave them dangling.
  for (const CounterStrokeAttributes& counter : Counters) skills.push_back(&counter);
  skills.insert(skills.end(), {&LongCatch, &QuickCatch, &StaminaBuff, &CriticalBuff});
  return skills;
}

SkillsAttributes SkillsAttributes::Clone() const {
  SkillsAttributes copy = *this;
  // The plain copy above also took over the uses already spent.
  copy.LongCatch = LongCatch.Clone();
  return copy;
}

}  // namespace match
