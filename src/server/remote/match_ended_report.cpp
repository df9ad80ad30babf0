#include "server/remote/match_ended_report.h"

#include "engine/core/numbers.h"
#include "foundation/values/string_extensions.h"
#include "match/netcode/messages/gameplay_version.h"
#include "metagame/model/items/item_attribute_helper.h"
#include "metagame/model/metagame_config_collection.h"
#include "protos/match_ended.pb.h"

namespace server {

using match::PlayerGameplayProfile;
using metagame::MetagameConfigCollection;

namespace {

// How strong the player's cards are, as players see it.
void Write(protos::Power& power, const PlayerGameplayProfile& player,
           const MetagameConfigCollection& configs) {
  const auto sums = metagame::ItemAttributeHelper::GetGearValues(player.EquippedItems, *configs.ItemsConfig,
                                                                 *configs.AttributesConfig);
  power.set_agility(core::TruncToInt32(sums[0]));
  power.set_stamina(core::TruncToInt32(sums[1]));
  power.set_serve(core::TruncToInt32(sums[2]));
  power.set_volley(core::TruncToInt32(sums[3]));
  power.set_forehand(core::TruncToInt32(sums[4]));
  power.set_backhand(core::TruncToInt32(sums[5]));
}

void Write(protos::IndividualMatchStats& out, const match::IndividualMatchStats& stats) {
  out.set_serverwinner(stats.ServerWinner);
  out.set_volleywinner(stats.VolleyWinner);
  out.set_backhandwinner(stats.BackhandWinner);
  out.set_forehandwinner(stats.ForehandWinner);
  out.set_longcatchwonrally(stats.LongcatchWonRally);
  out.set_quickcatchwonrally(stats.QuickCatchWonRally);
  out.set_powerbuffwonrally(stats.PowerBuffWonRally);
  out.set_staminabefore(stats.StaminaBefore);
  out.set_staminaconsumed(stats.StaminaConsumed);
}

void Write(protos::InvalidInputMatchStats& out, const match::IndividualMatchStats& stats) {
  out.set_validinputcount(stats.ValidInputCount);
  out.set_invalidinputcount(stats.InvalidInputCount);
  out.set_invalidtickmin(stats.InvalidTickMin);
  out.set_invalidtickminclienttick(stats.InvalidTickMinClientTick);
  out.set_invalidtickmax(stats.InvalidTickMax);
  out.set_invalidtickmaxclienttick(stats.InvalidTickMaxClientTick);
  out.set_invalidtickmean(stats.InvalidTickMean);
  out.set_invalidtickfirstvalue(stats.InvalidTickFirstValue);
  out.set_invalidtickfirstclienttick(stats.InvalidTickFirstClientTick);
  out.set_invalidticklastvalue(stats.InvalidTickLastValue);
  out.set_invalidticklastclienttick(stats.InvalidTickLastClientTick);
}

void Write(protos::MatchEndedSignatureMove& out, const match::ServerSignatureMove& move,
           const match::SignatureMoveMatchStats& stats) {
  out.set_id(move.SignatureMoveId);
  out.set_level(move.Level);
  out.set_triggercount(stats.TotalTriggers);
  const std::map<int32_t, float> byRally(stats.RallyTrigger.begin(), stats.RallyTrigger.end());
  for (const auto& [rally, state] : byRally) out.add_state(state);
}

void Write(protos::MatchEndedTeamPlayer& out, const PlayerGameplayProfile& player,
           const match::MatchResult& result, const match::FootballGoals& goals,
           const MetagameConfigCollection& configs) {
  Write(*out.mutable_power(), player, configs);
  out.set_name(player.Name);
  out.set_trophies(player.Trophies);
  out.set_publicid(player.PlayerId);
  out.set_tourid(player.TourId);
  out.set_paymentmethod(player.PaymentMethod);
  out.set_privateid(player.PlayerPrivateId);
  out.set_consumablepackid(player.ConsumablePackId);
  out.set_botskill(player.BotSkill);

  const auto played = std::ranges::find(result.End.Players, player.Id, &match::MatchEnd::PlayerResult::Id);
  const auto course = played != result.End.Players.end() ? *played : match::MatchEnd::PlayerResult();
  Write(*out.mutable_stats(), course.Stats);
  Write(*out.mutable_invalidinputstats(), course.Stats);
  Write(*out.mutable_signaturemove(), player.SignatureMove, course.SignatureMoveStats);
  out.mutable_footballgoals()->set_goals(goals.Goals);
  out.mutable_footballgoals()->set_goalsscore(goals.GoalsScore);
  for (const match::Team server : result.End.Report.ServeHistory) out.add_playerserves(server == player.Team);

  const auto addItem = [&](const std::string& id, int32_t level) {
    protos::MatchEndedTeamPlayerItem& item = *out.add_items();
    item.set_id(id);
    item.set_level(level);
  };
  for (const match::PlayerItem& item : player.EquippedItems) addItem(item.Id, item.Level);
  addItem(player.EquippedSkin.empty() ? std::string(foundation::kEmptyUuid) : player.EquippedSkin, 0);
  for (const std::string& group : player.AbGroups) out.add_abgroups(group);
  if (player.Club) {
    out.mutable_club()->set_name(player.Club->Name);
    out.mutable_club()->set_badge(player.Club->Badge);
  }
  for (const match::PlayerBooster& booster : player.Boosters) {
    protos::MatchEndedBooster& entry = *out.add_boosters();
    entry.set_id(booster.BoosterId);
    entry.set_amountavailable(booster.InitialAmount);
    entry.set_amountconsumed(booster.ConsumedAmount);
  }
}

}  // namespace

protos::MatchEndedArg MakeMatchEndedReport(const match::MatchData& match, const match::MatchResult& result,
                                           const std::string& replayUrl,
                                           const MetagameConfigCollection& configs) {
  const match::ServerMatchReport& course = result.End.Report;
  protos::MatchEndedArg report;
  report.set_matchid(result.MatchId);
  report.set_replayurl(replayUrl);
  report.set_winnerpoints(result.WinnerPoints);
  report.set_loserpoints(result.LoserPoints);
  report.set_gameplayversion(std::to_string(match::kGameplayVersion));
  report.set_rematchcount(result.RematchCount);
  report.set_isdisconnection(result.IsDisconnection);
  report.set_isfootballmatch(match.FootballGameplay.has_value());
  report.set_matchduration(course.MatchDuration);
  report.set_terraintype(course.TerrainType);
  for (const match::Team scorer : course.ScoreHistory)
    report.add_winnerrallypoints(scorer == result.Winner.Team);
  report.mutable_rallylengths()->Add(course.RallyLengths.begin(), course.RallyLengths.end());
  report.mutable_laststrokeradialerror()->Add(course.LastStrokeRadialError.begin(),
                                              course.LastStrokeRadialError.end());
  report.mutable_laststrokeballscore()->Add(course.LastStrokeBallScore.begin(),
                                            course.LastStrokeBallScore.end());
  const auto [winnerGoals, loserGoals] = result.Goals.value_or(std::array<match::FootballGoals, 2>());
  Write(*report.add_winnerteam(), result.Winner, result, winnerGoals, configs);
  Write(*report.add_loserteam(), result.Loser, result, loserGoals, configs);
  for (const std::string& id : result.ForfeiterIds) report.add_forfeiterpublicids(id);
  return report;
}

}  // namespace server
