#pragma once

#include "match/assembly/data/match_data.h"
#include "ui/screens/matchmaking/match_search.h"

namespace metagame {
struct BossModeGiantConfig;
struct BossModeStage;
}  // namespace metagame

namespace ui {

// A player's match against a boss, as his stage of the event says: he is P1. What the stage does to the player's own
// stats isn't in it yet.
match::MatchData DescribeBossMatch(const Services& services, const metagame::BossModeStage& stage);
void ApplyPlayerStatMods(match::MatchData& match, const metagame::BossModeStage& stage);

// Both lineups' stats as screens show them, with what the stage makes of them.
void ApplyStageToStats(const Services& services, const metagame::BossModeStage& stage, ItemAttributes& player,
                       ItemAttributes& boss);

// The opponent as the match has him. Whoever meets one for the first time is told what to do before he serves.
match::BossModeGiantComponent GiantOf(const metagame::BossModeGiantConfig& config, bool hasTutorial);

// It is played on his device. Whoever wins has completed the stage: a reward waits in the back end.
MatchSearch SearchForBoss(const Services& services, const metagame::BossModeStage& stage);

}  // namespace ui
