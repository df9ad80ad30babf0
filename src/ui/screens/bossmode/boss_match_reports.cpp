/*
 * Sends the start and the result of a boss match to analytics and the back end, and keeps a short
 * record of the running match in the device's preferences. Started fills _running and writes the
 * record, RallyEnded moves the hits counted so far into _running, and Finished sends it all and
 * clears both. A record that is still there later means that no report was completed for that
 * match. ReportKilledMatchIfAny therefore has to run before the next Started, which overwrites the
 * record.
 */
#include "ui/screens/bossmode/boss_match_reports.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/fields.h"
#include "engine/core/preferences.h"
#include "match/assembly/server/match_report.h"
#include "match/simulation/giants/boss_mode_stat_mods.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/boss_mode.h"
#include "metagame/events/metagame_events_cache.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/screens/feature_clients.h"

namespace ui {

using analytics::BossModeMatchAnalyticsParameters;
using analytics::BossModeMatchFinishedData;
using core::Preferences;
using metagame::BossModeStage;

namespace {

// Report deletes these same four keys, so a key added here must be added to its loop too.
// kInstance also serves as the sign that a record exists.
constexpr const char *kInstance = "boss_mode_match_instance", *kStageKey = "boss_mode_match_stage",
                     *kVariants = "boss_mode_match_variants", *kMatchId = "boss_mode_match_id";

void Remember(const BossModeMatchFinishedData& match) {
  Preferences::SetText(kInstance, match.InstanceId);
  Preferences::SetInt(kStageKey, match.Stage);
  Preferences::SetText(kVariants, match.Variants.front());  // always exactly one
  Preferences::SetText(kMatchId, match.MatchId);
  // Saved right away, because a killed app gets no later chance to do it.
  Preferences::Save();
}

// Ends both paths: a finished match passes its full result, a killed one an empty value. Deleting
// the record keeps the same match from being reported again.
void Report(const Services& services, const BossModeMatchFinishedData& match, const json::Value& result) {
  services->Analytics->BossModeMatchFinished(match);
  CreateBossModeClient(services).MatchFinished(BossModeMatchAnalyticsParameters::Finished(match), result);
  for (const char* key : {kInstance, kStageKey, kVariants, kMatchId}) Preferences::Delete(key);
  Preferences::Save();
}

// Returns the match's report with the players' signature moves. The match log shows them, but reports of
// local matches lack them.
json::Value ResultWithMoves(const Services& services, const match::MatchData& match,
                            const match::MatchResult& result) {
  json::Value report = match::ReportOf(match, result, *services->Configs);
  for (const auto& [team, player] :
       {std::pair("winnerTeam", &result.Winner), std::pair("loserTeam", &result.Loser)}) {
    const auto& [id, level] = player->SignatureMove;
    json::Value member = report.At(team)[0];
    member.Set("signatureMove", json::Object({{"id", id}, {"level", level}}));
    // Puts the changed member back as the team's only entry, which relies on one player a side.
    report.Set(team, json::Array({member}));
  }
  return report;
}

// Takes `physics` by value, so the multiplication leaves the match's own attributes alone. The
// template accepts both the giant's Stats and a map of factors by name.
template <class Factors>
json::Value EffectiveStats(match::PhysicsAttributes physics, const Factors& factors) {
  match::BossModeStatMods::MultiplyPhysics(physics, factors);
  json::Value stats = json::Object();
  for (const auto& stat : match::BossModeStatMods::Stats())
    stats.Set(std::string(stat.Key), stat.Of(physics));
  return stats;
}

}  // namespace

void BossMatchReports::ReportKilledMatchIfAny(const Services& services) {
  if (!Preferences::Has(kInstance)) return;
  Report(services,
         {.Variants = {Preferences::GetText(kVariants)},
          .InstanceId = Preferences::GetText(kInstance),
          .Stage = Preferences::GetInt(kStageKey),
          .MatchId = Preferences::GetText(kMatchId),
          .AppWasKilled = true},
         /*result=*/{});
}

void BossMatchReports::Started(const Services& services, const BossModeStage& stage,
                               const match::MatchData& match) {
  const metagame::MetagameBossModeCache& event = *services->Caches->EventsCache->BossModeCache();
  const bool isGiant = event.BossModeType() == metagame::BossModeType::Giant;
  // A stage without a giant gets default Stats, so the code below needs no second case.
  const metagame::BossModeGiantConfig::Stats first =
      stage.Giant ? stage.Giant->BotInitialStats : metagame::BossModeGiantConfig::Stats();
  _running = {
      .Variants = {isGiant ? "giant" : "lucky_block"},
      .InstanceId = event.InstanceId(),
      .Stage = stage.Stage,
      .MatchId = match.MatchId,
      .PlayerStatsModifiers = json::From(stage.PlayerStatMods),
      .BossStatsModifiers = json::From(first),
      .BossSignatureMoveId = stage.SignatureMoveId,
      .BossSignatureMoveLevel = stage.SignatureMoveLevel,
      .PlayerStats = EffectiveStats(*match.P1.AttributesWrapper.Physics, std::map<std::string, float>()),
      .BossInitialStats = EffectiveStats(*match.P2.AttributesWrapper.Physics, first)};
  Remember(*_running);
  // A stage that isn't Current counts as a replay: the menu's CurrentPlayableStage returns such a
  // stage only when none is current.
  const analytics::BossModeMatchStartedData started{
      .Variants = _running->Variants,
      .InstanceId = _running->InstanceId,
      .Stage = stage.Stage,
      .IsReplayingLastStage = stage.State != metagame::BossModeStageState::Current,
      .MatchId = match.MatchId};
  services->Analytics->BossModeMatchStarted(started);
  CreateBossModeClient(services).MatchStarted(BossModeMatchAnalyticsParameters::Started(started));
}

// Adds one entry for each rally, even with no hits, and sets the count back to zero for the next
// one.
void BossMatchReports::RallyEnded() {
  if (_running) _running->GiantTargetHits.push_back(std::exchange(_hits, 0));
}

void BossMatchReports::Finished(const Services& services, const match::MatchData& match,
                                const match::MatchResult& result) {
  if (!_running) return;
  // Each rally gives one point, so a match won 7 to 5 had 12. With 11 entries the last rally is
  // added here; with 12 nothing is.
  const int32_t rallies = result.WinnerPoints + result.LoserPoints;
  if (std::ssize(_running->GiantTargetHits) < rallies) RallyEnded();  // the last rally ends with the match
  // Counts only if a bot won, so a forfeit on the boss's side isn't recorded as one.
  _running->IsForfeit = !result.ForfeiterIds.empty() && result.Winner.IsBot();
  // Emptying _running makes a second Finished, or a late RallyEnded, do nothing.
  Report(services, *std::exchange(_running, std::nullopt), ResultWithMoves(services, match, result));
}

}  // namespace ui
