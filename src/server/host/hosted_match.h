#pragma once

#include "match/assembly/server/gameplay_match_server.h"
#include "metagame/model/metagame_config_collection.h"
#include "server/host/base_gameplay_match_server.h"
#include "server/host/match_environment.h"

namespace server {

// A match between two players on this server: brings its match server together with the transport, the back
// end, the replays and the metrics.
class HostedMatch final : public IBaseGameplayMatchServer, public match::IMatchHost {
 public:
  HostedMatch(MatchEnvironment environment, metagame::MetagameConfigCollection configs,
              const match::ServerMatchContent& content, match::ServerMatch::Settings settings,
              const match::MatchServerTimes& times, int32_t roomIndex);
  std::vector<int32_t> JoinBots();  // returns their connections

  int32_t RoomIndex() const override { return _roomIndex; }
  const std::string& MatchId() const override { return _match->Match().MatchId; }
  const std::string& GetMatchType() const override { return _match->Match().MatchType; }
  const logging::Enricher& LogContext() const override { return _match->LogContext(); }
  bool Ended() const override { return _match->HasEnded(); }
  bool CanBeDestroyed() const override { return _match->CanBeDestroyed() && !_isReporting; }
  void Update(double seconds) override { _match->Update(seconds); }
  void CancelMatch() override { _match->CancelMatch(); }

  bool CanConnect(const std::string& accessToken) const override { return _match->FindByToken(accessToken); }
  void AddConnection(const std::string& accessToken, int32_t connectionId) override;
  bool CanBeWatched() const override { return true; }
  void AddSpectatorConnection(int32_t id) override { _match->AddSpectatorConnection(id); }
  void RemoveConnection(int32_t connectionId) override;
  std::string FindPlayerId(int32_t connectionId) const override;

  void ReceivedJoinMatch(int32_t connectionId, bool consumableSuggestionEnabled) override;
  void ReceivedReadyForMatch(int32_t connectionId) override { _match->ReceivedReadyForMatch(connectionId); }
  void ReceivedInputs(int32_t connectionId, match::InputMessage& inputs) override;
  void PreparingMatch(int32_t connectionId) override { _match->PreparingMatch(connectionId); }
  void ReceiveMatchRejoinCheck(int32_t id) override { _match->ReceiveMatchRejoinCheck(id); }
  bool ReceivedEquipped(int32_t connectionId, const match::EquippingMessage& choice) override;
  void ReceivedCheats(const match::GameplayFeaturesCheatMessage& message) override {
    _match->ReceivedCheats(message);
  }

  // From the match server.
  void Send(const match::Packet& packet, std::span<const int32_t> connectionIds) override;
  void ReportResult(const match::MatchResult& match,
                    std::function<void(std::optional<match::MatchEndedMessage>)> answered) override;
  void ReportCancelled(const match::MatchData&, const std::vector<std::string>& missing) override {
    _environment.ReportCancelled(MatchId(), missing);
  }
  void UploadReplay(const match::MatchData& match, match::RudaraContexts& contexts,
                    const match::ReplayOutcome& outcome) override;
  void UploadCrashedReplay(const match::MatchData& match, match::RudaraContexts& contexts) override;
  void Count(std::string_view metric, const match::MatchData&) override;
  std::optional<match::PlayerGameplayProfile> WithString(const match::PlayerGameplayProfile& profile,
                                                         const std::string& itemId,
                                                         const std::string& packId) override;

 private:
  bool HasString(const std::string& playerId, const std::string& itemId) const;
  void RequestStringCheck(int32_t connectionId, const match::EquippingMessage& choice);
  void Upload(const std::string& fileName, const match::MatchData& match, match::RudaraContexts& contexts,
              const match::ReplayOutcome& outcome);
  void UseUpSlamPoints(match::MatchResult& result) const;
  void CountResult(const match::MatchResult& result) const;

  const MatchEnvironment _environment;
  const metagame::MetagameConfigCollection _configs;
  const int32_t _roomIndex;
  const match::GameplayRemoteConfig _remoteConfig;
  std::map<int32_t, std::string> _playerIds;  // by connection
  struct Choice {
    int32_t connectionId;
    match::EquippingMessage message;
  };
  // The players whose racket string the back end is checking, with the latest choice that they have made
  // since.
  std::map<std::string, std::optional<Choice>> _pendingStringChecks;
  bool _isReporting = false;
  const std::unique_ptr<match::GameplayMatchServer> _match;
};

}  // namespace server
