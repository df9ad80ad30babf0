/*
 * Sets up a running pop-a-barrel match from the back end's data, computes its experience points
 * and writes its reports. The constructor indexes the barrel templates by id, and CalculateMatchXp
 * uses that index to price the popped barrels. Both public reports extend Report, which combines
 * the live state with copies of the result and metadata, so reporting leaves the match unchanged.
 */
#include "match/model/pop_a_barrel_game_state.h"

#include "engine/core/fields.h"

namespace match {

namespace {

std::string CountsToText(const PopABarrelStatsAnalytics::Counts& counts) {
  if (counts.empty()) return {};
  std::string text = "[";
  for (const auto& [key, count] : counts) text += '"' + key + "\":" + std::to_string(count);
  return text + "]";
}

constexpr json::Options kReport{.naming = json::Naming::LowerCamel, .omitNull = true};

json::Value WriteShots(const PopABarrelValidation& validation) {
  json::Value shots = json::Array();
  for (const PopABarrelProjectileTrajectory& shot : validation.Trajectories) {
    json::Value written = json::From(shot, kReport);
    if (const auto& broken = shot.BrokenBarrel)  // these two numbers identify the barrel for the back end
      written.Set("brokenBarrel", json::Object({{"spawnInterval", broken->SpawnInterval},
                                                {"barrelQueueIndex", broken->BarrelQueueIndex}}));
    shots.Add(std::move(written));
  }
  return json::Object({{"trajectories", std::move(shots)}});
}

}  // namespace

PopABarrelStats PopABarrelStatsAnalytics::ToTexts() const {
  return {CountsToText(BarrelsPerPosition), CountsToText(BarrelsPerTemplate),
          CountsToText(BarrelsPerTemplatePosition)};
}

// The base takes over the match data first, because the total time and the starting tick are
// computed from it. Ticks starts at GameTicks, so a rejoined match counts on from there.
PopABarrelGameState::PopABarrelGameState(PopABarrelMatchData match, int32_t initialXp,
                                         int32_t rejoinBallLaunchSampleRate)
    : PopABarrelMatchData(std::move(match)),
      TotalGameTime(CalculateTotalGameTime()),
      RejoinBallLaunchSampleRate(rejoinBallLaunchSampleRate),
      Ticks(GameTicks),
      _initialXp(initialXp) {
  if (GameplayIntervals.empty()) throw core::Argument("a pop-a-barrel match needs an interval");
  // The index points into the queues of the intervals, which the shared pointers keep alive.
  // Adding or removing templates in a queue later would leave these pointers dangling. If an id
  // occurs twice, the last template wins.
  for (const auto& interval : GameplayIntervals)
    for (const PopABarrelBarrelConfiguration& place : interval->BarrelConfigurations)
      for (const PopABarrelBarrelTemplate& barrel : place.BarrelTemplateQueue)
        _barrelTemplates[barrel.TemplateId] = &barrel;
}

const PopABarrelBarrelTemplate* PopABarrelGameState::FindTemplate(std::string_view templateId) const {
  const auto found = _barrelTemplates.find(templateId);
  return found == _barrelTemplates.end() ? nullptr : found->second;
}

// For example, 100 initial points, 3 hits at 2, 1 bomb at 5 and two popped barrels at 10 each give
// 100 + 6 + 5 + 20 = 131.
int32_t PopABarrelGameState::CalculateMatchXp() const {
  int32_t xp = _initialXp + Result.SuccessfulBarrelHits * ExperiencePoints.SuccessfulBarrelHitXP +
               Result.SuccessfulBombs * ExperiencePoints.SuccessfulBombHitXP;
  // A template popped several times counts each time, and an id that the match doesn't know adds
  // nothing.
  for (const std::string& popped : Result.PoppedBarrels)
    if (const auto* barrel = FindTemplate(popped)) xp += barrel->BarrelBreakXP;
  return xp;
}

json::Value PopABarrelGameState::Report() const {
  PopABarrelResult result = Result;
  // The counters are kept as maps while the match runs and become text only in the report.
  result.Stats = Stats.ToTexts();
  PopABarrelMetadata metadata = Metadata;
  // The level, shot and interval are tracked outside Metadata during play, so the copy must be
  // updated or the report would carry the values from the set-up.
  metadata.Level = Level;
  metadata.ShotIndex = BallLaunch.ShotQueueIndex;
  metadata.CurrentInterval = BallLaunch.BallLaunchInterval;
  json::Value state = json::From(metadata, kReport);
  // The key is in lower camel case because kReport renames the fields that way.
  state.Remove("equippedString");
  return json::Object({{"gameType", "pop_a_barrel"},
                       {"result", json::From(result, kReport)},
                       {"validation", WriteShots(Validation)},
                       {"metadata", std::move(state)}});
}

json::Value PopABarrelGameState::ProgressReport() const {
  json::Value report = Report();
  report.Set("gameTicks", Ticks);
  return report;
}

json::Value PopABarrelGameState::FinishReport() const {
  json::Value report = Report();
  report.Set("matchId", MatchId.ToString());
  return report;
}

}  // namespace match
