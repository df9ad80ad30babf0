/*
 * Builds the settings of a local match in which the player, always with id 1 and in team A, faces
 * the ball machine in team B.
 */
#include "match/assembly/client/ball_machine_settings.h"

#include "engine/core/date_time.h"
#include "foundation/security/unique_id.h"
#include "match/assembly/factory/match_world.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"

namespace match {

ClientMatch::Settings BallMachineSettings(ClientMatchKind kind, PlayerGameplayProfile player,
                                          const std::string& tourId,
                                          const metagame::MetagameConfigCollection& configs) {
  // The profile is a copy, so these changes don't reach the caller's.
  player.Id = 1;
  player.Team = Team::A;
  // A position of exactly zero counts as unset and gets the default; any other is kept.
  if (player.P0_w == core::Vector3::Zero) player.P0_w = {0, 0, -12};
  ClientMatch::Settings settings{.PublicId = player.PlayerId,
                                 .RemoteConfig = GameplayRemoteConfig::FromPreferences(),
                                 .Terrain = configs.TourConfig->GetTerrainTypeByTourId(tourId),
                                 .Kind = kind,
                                 .BallMachine = kBallMachinePosition,
                                 .IsLocal = true};
  MatchData& match = settings.Match;
  // Only the low 32 bits of the ticks are kept, so the seed can be negative.
  match.Seed = static_cast<int32_t>(core::DateTime::Now().ticks);
  match.MatchId = foundation::UniqueId::Generate().ToString();
  match.TourId = tourId;
  // Must be computed before the player is moved into the match below.
  match.TimeScale = PhysicsAttributes::TimeScaleFactor(std::array{*player.AttributesWrapper.Physics});
  match.LocalMatchOnly = true;
  match.P1 = std::move(player);
  match.P2.Id = kBallMachineId;
  match.P2.Team = Team::B;
  return settings;
}

}  // namespace match
