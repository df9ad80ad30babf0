/*
 * Finds out which stats are changed by testing each multiplier against 1. The serve, stroke and
 * stat checks feed two queries: one picks a single attribute to stand for the whole set, the other
 * tells whether a stroke's flags meet a changed multiplier. A multiplier below 1 counts as a
 * change just like one above it.
 */
#include "match/model/random_buff_stats.h"

#include "engine/core/numbers.h"

namespace match {

namespace {
bool Changes(float multiplier) { return !core::Approximately(1, multiplier); }
}  // namespace

bool RandomBuffStats::HasServePowerBuff() const { return Changes(servePower) && !Changes(serveAccuracy); }
bool RandomBuffStats::HasServeAccuracyBuff() const { return !Changes(servePower) && Changes(serveAccuracy); }
bool RandomBuffStats::HasServeBuff() const { return Changes(servePower) || Changes(serveAccuracy); }
bool RandomBuffStats::HasForehandBuff() const { return Changes(forehandPower) || Changes(forehandAccuracy); }
bool RandomBuffStats::HasBackhandBuff() const { return Changes(backhandPower) || Changes(backhandAccuracy); }
bool RandomBuffStats::HasVolleyBuff() const { return Changes(volleyPower) || Changes(volleyAccuracy); }
bool RandomBuffStats::HasStaminaBuff() const { return Changes(stamina); }
bool RandomBuffStats::HasSpeedBuff() const { return Changes(speed); }

AttributeIdentifierType RandomBuffStats::MainAttributeType() const {
  using enum AttributeIdentifierType;
  if (HasServePowerBuff()) return POWER_BUFF_SERVE;
  if (HasServeAccuracyBuff()) return ACCURACY_BUFF_SERVE;
  // Reached only if both serve multipliers are changed, as each of the two checks above requires
  // the other multiplier to be 1.
  if (HasServeBuff()) return SERVE;
  if (HasForehandBuff()) return FOREHAND;
  if (HasBackhandBuff()) return BACKHAND;
  if (HasVolleyBuff()) return VOLLEY;
  if (HasStaminaBuff()) return STAMINA;
  if (HasSpeedBuff()) return SPEED;
  return NONE;
}

bool RandomBuffStats::IsActive(StrokeType strokeType) const {
  // Volley comes before the sides: Volley | Forehand with only forehandPower changed gives false.
  if (IsVolley(strokeType)) return HasVolleyBuff();
  if (IsService(strokeType)) return HasServeBuff();
  if (IsBackhand(strokeType)) return HasBackhandBuff();
  if (IsForehand(strokeType)) return HasForehandBuff();
  return false;
}

}  // namespace match
