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

// The entities that every kind of match starts with, on client and server.

std::shared_ptr<Rules> CreateOnlineRules(const MatchData& match,
                                         std::shared_ptr<const RudaraCourtProperties> court);

GameStateEntity& CreateGameStateEntity(const MatchData& match, std::shared_ptr<Rules> rules,
                                       MatchBuild& build);

GameEntity& CreateBall(MatchBuild& build);

// What throws balls in practice and minigames: the second player. Who shows it adds its visual.
GameEntity& CreateBallMachine(MatchBuild& build, core::Vector3 position = {0, 0, 15});

// The part of a player that client and server share.
GameEntity& CreateBasePlayer(const PlayerGameplayProfile& profile, const MatchData& match,
                             const metagame::MetagameConfigCollection& configs, MatchBuild& build);

// Where both players stand for the first serve. Before the players are created.
void SetGameplayProfileInitialPositions(MatchData& match, const Rules& rules);

}  // namespace match
