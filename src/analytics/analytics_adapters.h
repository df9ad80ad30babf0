/*
 * Connects the report interfaces of lower layers to one shared RudaraAnalytics, mostly by passing
 * the arguments on unchanged. One class serves the program's services; the other serves a single
 * match or replay and adds what the analytics object isn't told by its callers: the match, the
 * local player, session metadata and the last measured frame rate. A frame rate monitor started by
 * the match class reports back through a new instance of the service class, so both paths end in
 * the same analytics object. The match class must be given a match before its start can be
 * reported, while replays work without one.
 */
#pragma once

#include "analytics/rudara_analytics.h"
#include "foundation/client/monitor_factory.h"
#include "match/assembly/client/match_analytics.h"
#include "match/assembly/client/match_reward_handler.h"
#include "match/assembly/data/match_data.h"
#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/messages/match_ended_message.h"
#include "match/rules/input/stroke_analytics.h"
#include "metagame/regions/resilient_region_client.h"
#include "metagame/requests/promotional_event_request_handler.h"
#include "net/metagame/metagame_client_handler.h"

// Lower layers report through interfaces of their own. These classes pass the reports on to RudaraAnalytics.
namespace analytics {

using Analytics = std::shared_ptr<RudaraAnalytics>;

// Reports from the program's services.
class ServiceReports final : public foundation::IPerformanceAnalytics,
                             public metagame::IPromotionalEventLinkAnalytics,
                             public metagame::IRegionAnalytics,
                             public net::IMetagameConnectionAnalytics {
 public:
  // The shared pointer is the only state, so any number of instances can report to the same
  // analytics object. StartFrameRate uses this and makes one for each monitor.
  explicit ServiceReports(Analytics analytics) : _analytics(std::move(analytics)) {}

  // Samples, histograms and view times are passed on as they come; nothing is collected or
  // averaged here.
  void GameplayFramerate(const std::vector<float>& samples) override {
    _analytics->GameplayFramerate(samples);
  }
  void FramerateHistogram(const std::string& source, int32_t min, int32_t max, int32_t bucketSize,
                          const std::string& histogram) override {
    _analytics->FramerateHistogram(source, min, max, bucketSize, histogram);
  }
  void OpenViewDuration(const std::string& source, float milliseconds) override {
    _analytics->OpenViewDuration(source, milliseconds);
  }

  void OpenedPromotionalDeepLink(const std::string& url) override {
    _analytics->OpenedPromotionalDeepLink(url);
  }

  void PingsByRegion(const Pings& pings) override { _analytics->PingsByRegion(pings); }
  void FailedToPingRooms(const metagame::PingRound& round) override {
    // An empty reason selects the overload without arguments. The return keeps the detailed report
    // below from being sent as well, so a failed round is reported once.
    if (round.FailureReason.empty()) return _analytics->FailedToPingRooms();  // no details are known
    _analytics->FailedToPingRooms(round.FailureReason, round.Hosts, round.HostsPinged, round.HostsTimedOut,
                                  round.Error);
  }

  void ConnectedToMetagame() override { _analytics->ConnectedToMetagame(); }
  // The error is passed on as a pointer and isn't read here, so a null reaches RudaraAnalytics as
  // null.
  void FailedToConnectToMetagame(const net::NetworkError* error) override {
    _analytics->FailedToConnectToMetagame(error);
  }
  void ReconnectedToMetagame() override { _analytics->ReconnectedToMetagame(); }
  void DisconnectedFromMetagame(const net::NetworkError* error) override {
    _analytics->DisconnectedFromMetagame(error);
  }

 private:
  // Shared ownership keeps the analytics object alive for as long as a monitor or service holds
  // this adapter.
  const Analytics _analytics;
};

// Calls `report` with the match's result. No-op if `message` lacks the result of one of the players.
void ReportFinishedMatch(const match::MatchData& match, std::string_view localPlayer,
                         const match::MatchEndedMessage& message,
                         const std::function<void(const FinishedMatch& finished, bool hasWon)>& report);

// Reports from one match or replay.
class MatchReports final : public match::IMatchAnalytics,
                           public match::IGameplayAnalytics,
                           public match::IConnectionAnalytics,
                           public match::IReplayAnalytics,
                           public match::IMatchRewardHandler,
                           public match::IStrokeAnalytics {
 public:
  // `match` is null for replays.
  explicit MatchReports(Analytics analytics, std::shared_ptr<const match::MatchData> match = nullptr,
                        std::string localPlayer = {})
      : _analytics(std::move(analytics)), _match(std::move(match)), _localPlayer(std::move(localPlayer)) {}

  // Read when SendTechnicalPerformanceTrackingData runs, so fill it before that call. It is not
  // cleared afterwards: a second call sends the same entries again, along with those added since.
  TextMap SessionMetadata;  // sent with reports of the device's performance

  // Must not be called on an instance made without a match, since the match's type, id and region
  // are read without a check.
  void StartMatch(int32_t tourNumber, bool isTryAgain = false);  // later events name this match
  // Does nothing without a match. Otherwise it leads to exactly one of WonMatch and LostMatch, or
  // to neither if a player's result is missing.
  void HandleReward(const match::MatchEndedMessage& message) override;

  // Recording state is kept by RudaraAnalytics, not here, so instances that share the analytics
  // object also share the recording.
  void StartRecording() override { _analytics->StartRecording(); }
  void StopRecording() override { _analytics->StopRecording(); }
  void SendRecordedEvents() override { _analytics->SendRecordedEvents(); }
  void ResetMatchMemory() override { _analytics->ResetMatchMemory(); }
  void UserDisconnectedFromMatch() override { _analytics->UserDisconnectedFromMatch(); }
  void UserReconnectedToMatch() override { _analytics->UserReconnectedToMatch(); }
  void UserMinimizedMatch() override { _analytics->UserMinimizedMatch(); }
  void MatchCancelled() override { _analytics->MatchCancelled(); }
  void TrainingCampInterruptedOnApplicationPause() override {
    _analytics->TrainingCampInterruptedOnApplicationPause();
  }
  void ReceivePositionWaitTime(const std::vector<int32_t>& milliseconds) override {
    _analytics->ReceivePositionWaitTime(milliseconds);
  }
  void CurrencyReSyncEvent(const match::EndMatchPlayerResult& result, bool wonMatch) override {
    _analytics->CurrencyReSyncEvent(result, wonMatch);
  }
  void StartFrameRate(const std::string& game) override {
    // The monitor gets an adapter of its own, because this class doesn't implement
    // IPerformanceAnalytics. Assigning replaces an earlier monitor without calling Complete on it,
    // so end each run with CompleteFrameRate before the next one starts.
    _frameRate =
        foundation::MonitorFactory::CreatePerformanceMonitor(std::make_shared<ServiceReports>(_analytics));
    _frameRate->Start(game);
  }
  void CompleteFrameRate() override {
    // The field is emptied before Complete runs, so a second call, or a call without a start, does
    // nothing. The local pointer keeps the monitor alive until Complete returns.
    if (const auto monitor = std::exchange(_frameRate, nullptr)) monitor->Complete();
  }
  void MissedStroke(bool validTrajectory, bool isVolley) {
    // Adds the monitor's last measure to the report. Before StartFrameRate and after
    // CompleteFrameRate there is no monitor, and 0 is sent instead.
    _analytics->MissedStroke(_frameRate ? _frameRate->LastMeasure() : 0, validTrajectory, isVolley);
  }
  void StartMarker(const std::string& marker) override { _analytics->StartMarker(marker); }
  void StopMarker(const std::string& marker) override { _analytics->StopMarker(marker); }
  void LogGameplayStartDeviceMemory() override { _analytics->LogGameplayStartDeviceMemory(); }
  void SendTechnicalPerformanceTrackingData() override {
    _analytics->SendTechnicalPerformanceTrackingData(SessionMetadata);
  }

  void BallStateOverrideEvent(int32_t localTick, int32_t remoteTick, int32_t ownerId,
                              const std::string& message) override {
    _analytics->BallStateOverrideEvent(localTick, remoteTick, ownerId, message);
  }
  void PlayerStateOverrideEvent(int32_t localTick, int32_t remoteTick, int32_t playerId,
                                const std::string& message) override {
    _analytics->PlayerStateOverrideEvent(localTick, remoteTick, playerId, message);
  }
  void ReportMoreThanTwoPlayersInMatch(int32_t playersCount) override {
    // The report needs the match's data, so it is dropped for replays, where _match is null.
    if (_match) _analytics->ReportMoreThanTwoPlayersInMatch(*_match, playersCount);
  }
  void SetTimeScaleMonitoringResults(float expected, float min, float max) override {
    _analytics->SetTimeScaleMonitoringResults(expected, min, max);
  }
  void SendEmoji(std::string_view location, const std::string& emojiId, int32_t playerScore,
                 int32_t opponentScore) override {
    _analytics->SendEmoji(location, emojiId, playerScore, opponentScore);
  }
  void OpponentStatsViewedEvent(float seconds) override { _analytics->OpponentStatsViewedEvent(seconds); }
  void HighLatencyIndicator(int16_t latency, int32_t playerId) override {
    _analytics->HighLatencyIndicator(latency, playerId);
  }

  void ConnectionDropped(std::string_view location) override { _analytics->ConnectionDropped(location); }
  void ConnectionStabilized(std::string_view location, float seconds) override {
    _analytics->ConnectionStabilized(location, seconds);
  }

  void ReplaySaw(const std::string& url) override { _analytics->ReplaySaw(url); }
  // The match's id and type come from the caller, since a replay has no _match to read them from.
  void ReplayEnded(int32_t wrongRallies, bool hasFinished, const std::string& matchId,
                   const std::string& matchType) override {
    _analytics->ReplayEnded(wrongRallies, hasFinished, matchId, matchType);
  }

  void NoStrokeEvent(int32_t strokeTick, int32_t tick) override {
    _analytics->NoStrokeEvent(strokeTick, tick);
  }
  void LateStrokeEvent(const match::SavedStrokeInputComponent& stroke, int32_t strokeTick,
                       int32_t missStrokeTick) override {
    _analytics->LateStrokeEvent(stroke, strokeTick, missStrokeTick);
  }

 private:
  // Needs a match. The reference points into the data held by _match, so it must not outlive that
  // data. If the local player is neither of the two, the first player is returned.
  const match::PlayerGameplayProfile& Opponent() const { return IsFirst() ? _match->P2 : _match->P1; }
  // The role is worked out from the ids at each call and not stored, so it follows the match data
  // as it is at that moment.
  bool IsFirst() const { return _match->P1.PlayerId == _localPlayer; }

  const Analytics _analytics;
  // Const access only: the reports read the match and never change it. Null for replays, so each
  // use needs a check or a caller that guarantees a match.
  const std::shared_ptr<const match::MatchData> _match;
  const std::string _localPlayer;
  // Set only between StartFrameRate and CompleteFrameRate; null at other times, which MissedStroke
  // relies on to tell whether there is a measure.
  std::shared_ptr<foundation::IGameMonitor> _frameRate;
};

}  // namespace analytics
