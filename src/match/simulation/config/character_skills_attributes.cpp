/*
 * Adds up the random buff's weights and lists or copies a character's skills as a whole.
 */
#include "match/simulation/config/character_skills_attributes.h"

namespace match {

float RandomBuffAttributes::Value() const {
  float sum = 0;
  for (const RandomBuffOption& option : stats) sum += option.weight;
  return sum;
}

bool RandomBuffAttributes::Displayable() const {
  // One positive weight is enough. An empty list is not displayed, which also makes Chance() 0.
  return std::ranges::any_of(stats, [](const RandomBuffOption& option) { return option.weight > 0; });
}

std::vector<const ISkillAttribute*> CharacterSkillsAttributes::Attributes() const {
  auto skills = SkillsAttributes::Attributes();
  // These pointers refer to members of this object, so they must not outlive it.
  skills.insert(skills.end(),
                {&StaminaConsumption, &StaminaFreeze, &StartingStrokes, &RandomBuff, &Lucky, &Spin});
  return skills;
}

CharacterSkillsAttributes CharacterSkillsAttributes::Clone() const {
  CharacterSkillsAttributes copy = *this;
  // The inherited LongCatch is replaced by the result of its own Clone instead of the plain member
  // copy.
  copy.LongCatch = LongCatch.Clone();
  return copy;
}

}  // namespace match
