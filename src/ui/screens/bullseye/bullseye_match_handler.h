#pragma once

#include "ui/framework/client_services.h"
#include "ui/screens/bullseye/bullseye_connection.h"

namespace analytics {
class MatchReports;
}

namespace ui {

// Runs the matches that are played on one bullseye court, one after the other. Requests them from the back
// end, and passes their outcome on to the player's caches and to analytics.
class BullseyeMatchHandler final : public core::Object {
 public:
  BullseyeMatchHandler(const Services& services, std::shared_ptr<MatchFrame> frame,
                       std::shared_ptr<match::ClientMatch> match,
                       std::shared_ptr<match::GameplayRemoteConfig> timing, match::BullseyeMatchSetup rules);
  ~BullseyeMatchHandler() override { Destroy(); }

  core::Event<const match::BullseyeEndMatchMessage&> Ended;
  core::Event<> Cancelled, UnableToConnect;

  // Each task ends once the player has joined. While one of them runs, further calls fail.
  core::Task<> StartNewMatch();
  core::Task<> ContinueMatch(int32_t extraRounds);
  core::Task<> RejoinMatch(metagame::BullseyeMatchInfo info);
  bool IsContinue() const { return _connection->IsContinue(); }  // true if the last match continued a run

  void OnApplicationPause(bool pause);
  void Destroy();

 private:
  using Found = core::Task<metagame::BullseyeMatchInfo>;
  core::Task<> Enter(const char* flow, BullseyeJoinType type, std::function<Found()> find);
  void Report(const metagame::BullseyeMatchInfo& info);
  void StopReports();

  void OnEnded(const match::BullseyeEndMatchMessage& message);
  void OnCancelled();
  void OnUnableToConnect() { UnableToConnect(); }

  const Services _services;
  const std::shared_ptr<MatchFrame> _frame;
  const std::shared_ptr<analytics::MatchReports> _reports;
  const std::shared_ptr<BullseyeConnection> _connection;
  bool _isStartingOrContinuingMatch = false;
};

}  // namespace ui
