/*
 * Works out how fast a player gets along in a given direction, from his character's attributes and
 * the side of the court that his team holds.
 */
#include "match/simulation/players/player_speed.h"

#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/team_component.h"
#include "match/model/game_entity.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/strokes/character_util.h"

namespace match {

// The side decides which way the net lies, so one direction can count as forwards for one team and
// backwards for the other.
float SpeedTowards(const GameEntity& player, core::Vector3 direction, float speed, const Rules& rules) {
  return CharacterUtil::GetCharacterSpeedByMovementDirection(*player.gameplayAttributes().CharacterAttributes,
                                                             direction, speed,
                                                             rules.GetHalfCourtSide(player.team().Team));
}

}  // namespace match
