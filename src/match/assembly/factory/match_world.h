#pragma once

#include "match/assembly/data/match_data.h"
#include "match/simulation/systems/match_build.h"

namespace metagame {
struct MetagameConfigCollection;
}

namespace match {

class GameEntity;
class GameStateEntity;
class RudaraCourtProperties;
class Rules;
struct SpeedDependentConstants;

// The entities that every kind of match starts with, on client and server.

// Creates the rules that say who serves and how many points win. A ServingPlayer in `services` always serves.
std::shared_ptr<Rules> CreateOnlineRules(const MatchData& match,
                                         std::shared_ptr<const RudaraCourtProperties> court,
                                         const core::Services& services = {});

// Rules for matches against a ball machine: no score ends the game.
std::shared_ptr<Rules> CreatePracticeRules(std::shared_ptr<const RudaraCourtProperties> court);

GameStateEntity& CreateGameStateEntity(const MatchData& match, std::shared_ptr<Rules> rules,
                                       MatchBuild& build);

GameEntity& CreateBall(MatchBuild& build);

// The machine that throws balls in practice and minigames. It is the second player, with the area where its
// balls land. Whoever shows it adds its visual.
inline constexpr int16_t kBallMachineId = 2;
inline constexpr core::Vector3 kBallMachinePosition{0, 0, 15};
GameEntity& CreateBallMachine(MatchBuild& build, core::Vector3 position = kBallMachinePosition);

// Creates a player with the components that client and server share.
GameEntity& CreateBasePlayer(const PlayerGameplayProfile& profile, const MatchData& match,
                             const metagame::MetagameConfigCollection& configs, MatchBuild& build);

// Returns the constants of the first character, for players whose stats a developer overrides.
SpeedDependentConstants CharacterConstantsOf(const metagame::MetagameConfigCollection& configs);

// Sets where both players stand for the first serve. Call it before the players are created.
void SetGameplayProfileInitialPositions(MatchData& match, const Rules& rules);

}  // namespace match
