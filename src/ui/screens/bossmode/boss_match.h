#pragma once

#include "match/assembly/data/match_data.h"
#include "ui/screens/matchmaking/match_search.h"

namespace metagame {
struct BossModeGiantConfig;
struct BossModeStage;
}  // namespace metagame

namespace ui {

// Describes the match against the boss of `stage`, with the player as P1. The stage's changes to the player's
// own stats are missing: ApplyPlayerStatMods adds them.
match::MatchData DescribeBossMatch(const Services& services, const metagame::BossModeStage& stage);
void ApplyPlayerStatMods(match::MatchData& match, const metagame::BossModeStage& stage);

// Applies the stage's changes to both lineups' stats as screens show them.
void ApplyStageToStats(const Services& services, const metagame::BossModeStage& stage, ItemAttributes& player,
                       ItemAttributes& boss);

// Describes the giant for the match. With `hasTutorial`, the serve is held back until the player has been
// told what to do.
match::BossModeGiantComponent GiantOf(const metagame::BossModeGiantConfig& config, bool hasTutorial);

// The match runs on the player's device. If the player wins, the stage is completed and its reward waits in
// the back end.
MatchSearch BossSearch(const Services& services, const metagame::BossModeStage& stage);

}  // namespace ui
