#include "match/assembly/factory/replay_match.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/netcode/replay/replay.h"
#include "match/rules/replay_divergence_stats.h"
#include "match/simulation/config/gameplay_content.h"
#include "metagame/model/items/item_config_collection.h"

namespace match {

ServerMatch::Settings ReplayMatchSettings(const ServerMatchContent& content,
                                          const metagame::ItemConfigCollection& items,
                                          std::shared_ptr<Replay> replay,
                                          std::shared_ptr<ReplayDivergenceStats> stats, TerrainType terrain) {
  const MatchData& match = replay->MatchData;
  // Bots send no messages, so their matches can only be replayed from the approved inputs.
  const bool ofMessages = match.MatchType != "botMatch" && !replay->IsBotMatch &&
                          content.Gameplay->Configuration->EnableNewReplayFormat();
  ServerMatch::Settings settings{
      .Match = match,
      .RemoteConfig = replay->GameplayRemoteConfig,
      .Terrain = terrain,
      .Kind = ofMessages ? ServerMatchKind::ReplayOfInputMessages : ServerMatchKind::ReplayOfApprovedInputs};
  // Replay files don't say whether forfeits were allowed. Only a recorded forfeit can happen anyway.
  settings.Match.ForfeitAllowed = true;
  // Replay files don't store the types of items, but the stamina that strokes cost depends on them.
  for (PlayerGameplayProfile* player : {&settings.Match.P1, &settings.Match.P2})
    for (PlayerItem& item : player->EquippedItems) item.Type = items.GetItemConfig(item.Id).MetagameInfo.Type;
  settings.Services.Provide(std::make_shared<ReplayOutcome>(replay->RecordedOutcome));
  settings.Services.Provide(std::move(replay));
  settings.Services.Provide(std::move(stats));
  return settings;
}

void EndOnRecordedResultAfterFailure(ServerMatch& match, const ReplayOutcome& outcome) {
  if (!outcome.recorded) return;
  match.Loop().OnFailure = [&match, outcome,
                            otherwise = match.Loop().OnFailure](const std::exception& failure) {
    logging::Error(failure,
                   "Replay simulation crashed, ending it on the recorded result {scoreA}-{scoreB}, winner "
                   "{winner}",
                   {outcome.scoreTeamA, outcome.scoreTeamB, outcome.winner});
    match.Loop().OnFailure = otherwise;
    for (GameStateEntity& state : match.Contexts().gameState.GetGroup(GameStateMatcher::GameState))
      if (!state.hasEndGame()) state.AddEndGame(outcome.winner, {});
    match.Loop().Start();
  };
}

}  // namespace match
