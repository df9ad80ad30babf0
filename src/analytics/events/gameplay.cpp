/*
 * Turns match happenings into events: strokes, points, state overrides, connection changes,
 * emojis, latency and frame rate. Much of the match identity is not passed in but remembered, and
 * is read through StoredText and _intMemory, so matchId, matchType, opponentId and tour have to be
 * stored before the events that use them. StrokeKeys and ConnectionKeys gather these values for
 * events that share them. Some methods also change members: they raise override counters, keep
 * time scale results or collect serve inputs.
 */
#include "analytics/reporting.h"
#include "engine/core/text.h"
#include "foundation/client/quality_wrapper.h"
#include "match/assembly/data/match_data.h"
#include "match/model/components/ball_score_component.h"
#include "match/model/components/saved_stroke_input_component.h"
#include "match/model/score_variables.h"
#include "match/model/team.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace analytics {

// Common part of HitBall and LateStrokeInput, merged in front of their own keys. A key added here
// shows up in both events. The ids are remembered match values, while the match count and highest
// tour come from the player facts.
json::Value RudaraAnalytics::StrokeKeys(const PlayerFacts& player) const {
  return json::Object({{"PlayerId", player.PublicId},
                       {"OpponentId", StoredText("opponentId")},
                       {"MatchId", StoredText("matchId")},
                       {"MatchType", StoredText("matchType")},
                       {"MatchCount", player.TotalMatches},
                       {"Tour", _intMemory.Get("tour")},
                       {"HighestUnlockedTour", player.HighestTour}});
}

// Single route for rally strokes and serves: both are sent as HitBall and differ in the IsService
// and IsSecondService flags. Vectors are sent as text through Stringfy. BallSpeedOut is one of
// them: it holds the whole velocity at time 0 of the trajectory, the moment the ball leaves, and
// not a single speed figure.
void RudaraAnalytics::LogStroke(const Stroke& stroke, bool isService, bool isSecondService) {
  Log("HitBall", [&](const PlayerFacts& player) {
    const json::Value more = json::Object({{"PlayerPoints", stroke.PlayerPoints},
                                           {"OpponentPoints", stroke.OpponentPoints},
                                           {"Score", stroke.BallScore.Score},
                                           {"ScoreSpeed", stroke.BallScore.ScoreSpeed},
                                           {"ScoreDistance", stroke.BallScore.ScoreDistance},
                                           {"ScoreHeight", stroke.BallScore.ScoreHeight},
                                           {"ScoreHandicapTime", stroke.BallScore.ScoreHandicapTime},
                                           {"Distance", stroke.ScoreVariables.StrokeDistance},
                                           {"BallHeight", stroke.ScoreVariables.BallHeight},
                                           {"BallRelativeHeight", stroke.ScoreVariables.BallRelativeHeight},
                                           {"BallSpeed", stroke.ScoreVariables.BallSpeedAtStrokePosition},
                                           {"PlayerPosition", Stringfy(stroke.PlayerPosition)},
                                           {"OpponentPosition", Stringfy(stroke.OpponentPosition)},
                                           {"SwipeSpeed", stroke.SwipeNormalizedSpeed},
                                           {"SwipeDirection", Stringfy(stroke.SwipeDirection)},
                                           {"SwipeLength", stroke.SwipeLength},
                                           {"TargetPosition", Stringfy(stroke.TargetPosition)},
                                           {"BallSpeedOut", Stringfy(stroke.Trajectory.VelocityAtTime(0))},
                                           {"BallLandingPosition", Stringfy(stroke.LandPosition)},
                                           {"BallLandedInbounds", stroke.LandsInbounds},
                                           {"IsService", isService},
                                           {"IsSecondService", isSecondService}});
    return Merge({StrokeKeys(player), more});
  });
}

// Common payload for leaving, reconnecting to and losing the match. Those three events differ just
// in name, so a stay can be followed by matching them on MatchId.
json::Value RudaraAnalytics::ConnectionKeys(const PlayerFacts& player) const {
  return json::Object({{"MatchId", StoredText("matchId")},
                       {"MatchType", StoredText("matchType")},
                       {"MatchCount", player.TotalMatches},
                       {"Tour", _intMemory.Get("tour")},
                       {"PlayerLeague", player.League},
                       {"PlayerLeagueId", player.LeagueId},
                       {"Locale", Locale()},
                       {"Region", Region(player)}});
}

// A rally stroke is neither a first nor a second serve, so both flags are false.
void RudaraAnalytics::HitBallEvent(const Stroke& stroke) { LogStroke(stroke, false, false); }

// The count is taken as the serves already made: 0 gives IsSecondService false, and 1 or more
// gives true.
void RudaraAnalytics::ServeBallEvent(const Stroke& stroke, int32_t serveCount) {
  LogStroke(stroke, true, serveCount > 0);
}

// Appends a copy to _matchServeStrokeInputs and sends no event. Without a Module service nothing
// is collected, so the list does not grow.
void RudaraAnalytics::CaptureServeFingerprint(const ServeStrokeInputAnalyticsDTO& serve) {
  if (_services.Module) _matchServeStrokeInputs.push_back(serve);
}

// Takes a span because there may be several opponents; their positions are written as one text
// value. The span is read inside the lambda, so the caller's array must stay alive for the whole
// call.
void RudaraAnalytics::TapToMoveEvent(const core::Vector3& currentPosition,
                                     const core::Vector3& targetPosition,
                                     std::span<const core::Vector3> opponentPositions) {
  Log("TapToMove", [&] {
    return json::Object({{"PlayerInitialPosition", Stringfy(currentPosition)},
                         {"OpponentPositions", Stringfy(opponentPositions)},
                         {"InputPosition", Stringfy(targetPosition)},
                         {"MatchType", StoredText("matchType")}});
  });
}

// The team comparison picks the event name, WonPoint or LostPoint, as seen by the local player;
// the payload has the same keys either way. PointType holds the winnerPoint flag, which is
// separate from the question of who won.
void RudaraAnalytics::PointHappenedEvent(match::Team winnerTeam, match::Team playerTeam, bool winnerPoint,
                                         int32_t playerPoints, int32_t opponentPoints, int32_t ballScore,
                                         int32_t rallyLength) {
  Log(winnerTeam == playerTeam ? "WonPoint" : "LostPoint", [&](const PlayerFacts& player) {
    return json::Object({{"MatchId", StoredText("matchId")},
                         {"MatchType", StoredText("matchType")},
                         {"PointType", winnerPoint},
                         {"MatchCount", player.TotalMatches},
                         {"Tour", _intMemory.Get("tour")},
                         {"HighestUnlockedTour", player.HighestTour},
                         {"PlayerPoints", playerPoints},
                         {"OpponentPoints", opponentPoints},
                         {"Score", ballScore},
                         {"RallyLength", rallyLength},
                         {"OpponentId", StoredText("opponentId")}});
  });
}

// Sends the saved swipe as it was stored, along with both ticks, so the input can be compared with
// the tick at which the stroke was missed. StrokeKeys adds the match identity.
void RudaraAnalytics::LateStrokeEvent(const match::SavedStrokeInputComponent& stroke, int32_t strokeTick,
                                      int32_t missStrokeTick) {
  Log("LateStrokeInput", [&](const PlayerFacts& player) {
    const json::Value more = json::Object({{"InitialVelocity", Stringfy(stroke.InitialVelocity)},
                                           {"TargetPosition", Stringfy(stroke.TargetPosition)},
                                           {"SwipeDirection", Stringfy(stroke.SwipeDirection)},
                                           {"SwipeNormalizedSpeed", stroke.SwipeNormalizedSpeed},
                                           {"SwipeLength", stroke.SwipeLength},
                                           {"SwipeSpeed", stroke.SwipeSpeed},
                                           {"TimeToLand", stroke.TimeToLand},
                                           {"TimeToLandWithoutPowerDump", stroke.TimeToLandWithoutPowerDump},
                                           {"MinTimeToLand", stroke.MinTimeToLand},
                                           {"StrokeTick", strokeTick},
                                           {"MissStrokeTick", missStrokeTick}});
    return Merge({StrokeKeys(player), more});
  });
}

// Has no saved input to describe, so it sends the two ticks alone, under the same keys as
// LateStrokeInput.
void RudaraAnalytics::NoStrokeEvent(int32_t strokeTick, int32_t missStrokeTick) {
  Log("NoStrokeInput", [&] {
    return json::Object({{"StrokeTick", strokeTick}, {"MissStrokeTick", missStrokeTick}});
  });
}

// Logs one override and also counts it. LocalTick and RemoteTick are sent side by side so that the
// distance between the two states can be worked out: 120 against 117 is three ticks.
void RudaraAnalytics::PlayerStateOverrideEvent(int32_t localTick, int32_t remoteTick, int32_t playerId,
                                               std::string_view message) {
  Log("PlayerStateOverride", [&] {
    return json::Object(
        {{"LocalTick", localTick}, {"RemoteTick", remoteTick}, {"PlayerId", playerId}, {"Message", message}});
  });
  // The count is raised outside the lambda, so it does not depend on whether Log builds the
  // parameters.
  _intMemory.Increase("playerStateOverride");
}

// Ball counterpart of PlayerStateOverrideEvent, with an owner id in place of the player id.
void RudaraAnalytics::BallStateOverrideEvent(int32_t localTick, int32_t remoteTick, int32_t ownerId,
                                             std::string_view message) {
  Log("BallStateOverride", [&] {
    return json::Object(
        {{"LocalTick", localTick}, {"RemoteTick", remoteTick}, {"OwnerId", ownerId}, {"Message", message}});
  });
  // Uses its own counter key, which keeps ball and player overrides apart in the totals.
  _intMemory.Increase("ballStateOverride");
}

void RudaraAnalytics::OpponentStatsViewedEvent(float holdDurationSeconds) {
  Log("OpponentStatsViewed", [&](const PlayerFacts& player) {
    return json::Object({{"PlayerId", player.PublicId},
                         {"MatchId", StoredText("matchId")},
                         {"MatchType", StoredText("matchType")},
                         {"HighestUnlockedTour", player.HighestTour},
                         {"HoldDurationSeconds", holdDurationSeconds}});
  });
}

// Stores results and sends nothing. The three values belong to one measurement and are written
// together, so a reader should not mix them with values from another call.
void RudaraAnalytics::SetTimeScaleMonitoringResults(float expected, float min, float max) {
  _floatMemory.Set("timeScaleExpected", expected);
  _floatMemory.Set("timeScaleMin", min);
  _floatMemory.Set("timeScaleMax", max);
}

// Minimizing is logged as UserLeftMatch, while a dropped connection has its own event,
// UserLostConnectionToMatch.
void RudaraAnalytics::UserMinimizedMatch() {
  Log("UserLeftMatch", [&](const PlayerFacts& player) { return ConnectionKeys(player); });
}

void RudaraAnalytics::UserReconnectedToMatch() {
  Log("UserReconnectedToMatch", [&](const PlayerFacts& player) { return ConnectionKeys(player); });
}

void RudaraAnalytics::UserDisconnectedFromMatch() {
  Log("UserLostConnectionToMatch", [&](const PlayerFacts& player) { return ConnectionKeys(player); });
}

// Location is the caller's label for where the emoji was sent, and the scores are those at that
// moment. The match id is the remembered one.
void RudaraAnalytics::SendEmoji(std::string_view location, std::string_view emojiName, int32_t playerScore,
                                int32_t opponentScore) {
  Log("SendEmoji", [&](const PlayerFacts& player) {
    return json::Object({{"Location", location},
                         {"EmojiName", emojiName},
                         {"MatchId", StoredText("matchId")},
                         {"PlayerScore", playerScore},
                         {"OpponentScore", opponentScore},
                         {"MatchCount", player.TotalMatches},
                         {"HighestUnlockedTour", player.HighestTourId},
                         {"PlayerLeague", player.League},
                         {"PlayerLeagueId", player.LeagueId}});
  });
}

// Returns samples as "40;52;47".
static std::string SampleText(const auto& samples) {
  // A fixed marker stands for an empty set, so a reader can tell that no samples were taken.
  if (samples.empty()) return "empty_data_set";
  return Stringfy(
      samples, [](auto sample) { return core::FormatNumber(sample); }, ";");
}
static int64_t Mean(const auto& samples) {
  // The int64_t start value makes the whole sum 64 bits wide, so many int16_t or int32_t samples
  // do not overflow it.
  const int64_t sum = std::accumulate(samples.begin(), samples.end(), int64_t());
  // The empty check prevents a division by zero. Integer division drops the fraction: 40, 52 and
  // 47 add up to 139, which gives 46. std::ssize is signed; dividing by size() would turn a
  // negative sum into a huge unsigned number.
  return samples.empty() ? 0 : sum / std::ssize(samples);
}
// Sends two events from the same samples: the full list with its sampling period, then the mean.
// Both carry the player and match ids, so they can be joined.
void RudaraAnalytics::GameplayLatency(std::span<const int16_t> samples, int32_t periodMilliseconds) {
  Log("GameplayLatency", [&](const PlayerFacts& player) {
    return json::Object({{"PlayerId", player.PublicId},
                         {"MatchId", StoredText("matchId")},
                         {"SamplingPeriodMs", periodMilliseconds},
                         {"Locale", Locale()},
                         {"Region", Region(player)},
                         {"Sample", SampleText(samples)}});
  });
  Log("GameplayLatencyAvg", [&](const PlayerFacts& player) {
    return json::Object({{"PlayerId", player.PublicId},
                         {"MatchId", StoredText("matchId")},
                         {"Latency", Mean(samples)},
                         {"Locale", Locale()},
                         {"Region", Region(player)}});
  });
}

// Here player is a number passed by the caller and not the PlayerFacts used elsewhere. It is sent
// as PlayerInMatch, without a match id.
void RudaraAnalytics::HighLatencyIndicator(int16_t latency, int32_t player) {
  Log("GameplayPlayerHighLatencyIndicator", [&] {
    return json::Object({{"PlayerInMatch", player}, {"Latency", latency}});
  });
}

// Sends the samples, their mean and their total. The total is summed in 64 bits like the mean, so
// long waits in int32_t milliseconds cannot overflow it, and it keeps the remainder that the mean
// drops.
void RudaraAnalytics::ReceivePositionWaitTime(std::span<const int32_t> milliseconds) {
  Log("ReceivePositionWaitTime", [&](const PlayerFacts& player) {
    return json::Object(
        {{"MatchId", StoredText("matchId")},
         {"WaitSamples", SampleText(milliseconds)},
         {"WaitTimeAvg", Mean(milliseconds)},
         {"TotalWaitTime", std::accumulate(milliseconds.begin(), milliseconds.end(), int64_t())},
         {"Locale", Locale()},
         {"Region", Region(player)}});
  });
}

// Gives the fixed time step as text in the "F3" format, with three decimals, so 0.02 reads
// "0.020". Both frame rate events use it and so write the step alike.
static std::string FixedStep() { return core::FormatNumber(core::Time::FixedDelta(), "F3"); }
// Works out the average and minimum here and not with Mean, whose integer arithmetic would lose
// the fractions. Samples of 60, 30 and 60 give an average of 50 and a minimum of 30. With no
// samples the average is 0 and the minimum is the largest float, since std::ranges::min must not
// be called on an empty range.
void RudaraAnalytics::GameplayFramerate(std::span<const float> samples) {
  Log("GameplayFramerate", [&] {
    const float sum = std::accumulate(samples.begin(), samples.end(), 0.f);
    return json::Object(
        {{"MatchId", OrNull(_stringMemory.TryGet("matchId", {}))},  // null in menus
         {"FixedDeltaTime", FixedStep()},
         {"FPSAvg", samples.empty() ? 0.f : sum / static_cast<float>(samples.size())},
         {"FPSMin", samples.empty() ? std::numeric_limits<float>::max() : std::ranges::min(samples)},
         {"FPSSamples", SampleText(samples)},
         {"Tour", _intMemory.Get("tour")},
         {"Quality", foundation::QualityWrapper::LevelName()}});
  });
}

// The histogram arrives as finished text; min, max and bucketSize are needed to read its buckets.
// Tour is the remembered one just when source is exactly "gamePlay", case included, and 0 for any
// other source.
void RudaraAnalytics::FramerateHistogram(std::string_view source, int32_t min, int32_t max,
                                         int32_t bucketSize, std::string_view histogram) {
  Log("FramerateHistogram", [&] {
    return json::Object({{"Source", source},
                         {"FixedDeltaTime", FixedStep()},
                         {"FrameTimeMin", min},
                         {"FrameTimeMax", max},
                         {"BucketSize", bucketSize},
                         {"Histogram", histogram},
                         {"Quality", foundation::QualityWrapper::LevelName()},
                         {"Tour", source == "gamePlay" ? _intMemory.Get("tour") : 0}});
  });
}

// Sends the frame rate average with the miss, so misses can be compared with performance at the
// time. The average is computed by the caller.
void RudaraAnalytics::MissedStroke(float fpsAverage, bool validTrajectory, bool isVolley) {
  Log("MissedStroke", [&] {
    return json::Object({{"MatchId", StoredText("matchId")},
                         {"FPSAvg", fpsAverage},
                         {"ValidTrajectory", validTrajectory},
                         {"IsVolley", isVolley}});
  });
}

// MatchData describes two players, P1 and P2, so any further ones show up just in PlayersCount.
// The ids and flags come from the given match and not from the remembered values, which ties the
// report to the match that was checked.
void RudaraAnalytics::ReportMoreThanTwoPlayersInMatch(const match::MatchData& match, int32_t playersCount) {
  Log("MoreThanTwoPlayersInMatch", [&] {
    return json::Object({{"MatchID", match.MatchId},
                         {"PlayersCount", playersCount},
                         {"Player1ID", match.P1.PlayerId},
                         {"Player1IsBot", match.P1.IsBot()},
                         {"Player2ID", match.P2.PlayerId},
                         {"Player2IsBot", match.P2.IsBot()},
                         {"RematchCount", match.RematchCount},
                         {"IsBotMatch", match.IsBotMatch()},
                         {"ForfeitAllowed", match.ForfeitAllowed},
                         {"DisconnectionForfeitAllowed", match.DisconnectionForfeitAllowed}});
  });
}

}  // namespace analytics
