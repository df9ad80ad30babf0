#pragma once

#include "match/model/attribute_identifier_type.h"
#include "match/model/stroke_type.h"

namespace match {

// Multipliers of a character's stats that a random skill draws for a rally; 1 changes nothing.
struct RandomBuffStats {
  float servePower = 1, serveAccuracy = 1;
  float forehandPower = 1, forehandAccuracy = 1;
  float backhandPower = 1, backhandAccuracy = 1;
  float volleyPower = 1, volleyAccuracy = 1;
  float stamina = 1, speed = 1;

  bool HasServePowerBuff() const;     // power only, not accuracy
  bool HasServeAccuracyBuff() const;  // accuracy only, not power
  bool HasServeBuff() const;
  bool HasForehandBuff() const;
  bool HasBackhandBuff() const;
  bool HasVolleyBuff() const;
  bool HasStaminaBuff() const;
  bool HasSpeedBuff() const;

  AttributeIdentifierType MainAttributeType() const;  // what the buff is shown as
  bool IsActive(StrokeType strokeType) const;         // whether the buff changes strokes of this type
};

}  // namespace match
