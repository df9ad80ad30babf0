#pragma once

#include "match/model/critical_skill.h"

namespace match {

// Critical hits by the character.
struct CharacterCriticalSkillComponent : CriticalSkill {};

}  // namespace match
