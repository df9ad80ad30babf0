#pragma once

#include "engine/core/numbers.h"
#include "match/model/attribute_identifier_type.h"

namespace match {

// What screens show of a skill.
class ISkillAttribute {
 public:
  virtual ~ISkillAttribute() = default;

  virtual float Value() const = 0;
  virtual float Chance() const = 0;
  virtual AttributeIdentifierType IdentifierType() const = 0;
  virtual bool Displayable() const = 0;  // false if the player doesn't have the skill
};

}  // namespace match
