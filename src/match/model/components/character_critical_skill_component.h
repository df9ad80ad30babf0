#pragma once

#include "match/model/critical_skill.h"

namespace match {

// Critical strokes due to the character's own skill.
struct CharacterCriticalSkillComponent : CriticalSkill {};

}  // namespace match
