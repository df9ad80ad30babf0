#include "server/remote/match_ended_report.h"

#include <google/protobuf/util/json_util.h>

#include "engine/core/json.h"
#include "foundation/device/build_info.h"
#include "match/assembly/server/match_report.h"
#include "protos/match_ended.pb.h"

namespace server {

namespace {

void AddSignatureMove(protos::MatchEndedTeamPlayer& out, const match::PlayerGameplayProfile& player,
                      const match::MatchResult& result) {
  const auto played = std::ranges::find(result.End.Players, player.Id, &match::MatchEnd::PlayerResult::Id);
  const auto stats =
      played != result.End.Players.end() ? played->SignatureMoveStats : match::SignatureMoveMatchStats();
  protos::MatchEndedSignatureMove& move = *out.mutable_signaturemove();
  move.set_id(player.SignatureMove.SignatureMoveId);
  move.set_level(player.SignatureMove.Level);
  move.set_triggercount(stats.TotalTriggers);
  const std::map<int32_t, float> byRally(stats.RallyTrigger.begin(), stats.RallyTrigger.end());
  for (const auto& [rally, state] : byRally) move.add_state(state);
}

}  // namespace

protos::MatchEndedArg MakeMatchEndedReport(const match::MatchData& match, const match::MatchResult& result,
                                           const std::string& replayUrl,
                                           const metagame::MetagameConfigCollection& configs) {
  protos::MatchEndedArg report;
  const auto read = google::protobuf::util::JsonStringToMessage(
      json::Write(match::ReportOf(match, result, configs)), &report);
  if (!read.ok()) throw core::Format("a match's result can't be written: " + std::string(read.message()));
  report.set_replayurl(replayUrl);
  report.set_gameplayversion(foundation::BuildInfo::AppVersion());
  AddSignatureMove(*report.mutable_winnerteam(0), result.Winner, result);
  AddSignatureMove(*report.mutable_loserteam(0), result.Loser, result);

  const match::ServerMatchReport& course = result.End.Report;
  report.set_matchduration(course.MatchDuration);
  report.set_terraintype(course.TerrainType);
  report.mutable_laststrokeradialerror()->Add(course.LastStrokeRadialError.begin(),
                                              course.LastStrokeRadialError.end());
  report.mutable_laststrokeballscore()->Add(course.LastStrokeBallScore.begin(),
                                            course.LastStrokeBallScore.end());
  return report;
}

}  // namespace server
