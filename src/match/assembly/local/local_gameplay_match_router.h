#pragma once

#include "engine/core/ref.h"
#include "match/assembly/server/gameplay_match_server.h"

namespace match {

class Loopback;
struct NetworkMessage;

// How a local match gets its result: from the back end, or computed on the device. Answers with nullopt if it
// gets none; then the match is cancelled.
using LocalMatchReport = std::function<void(const MatchData& match, const MatchResult& result,
                                            std::function<void(std::optional<MatchEndedMessage>)> answered)>;

// The transport of a match server in the player's own process: hands it what clients send over the loopback,
// and carries its messages back.
class LocalGameplayMatchRouter final : public core::Object, public IMatchHost {
 public:
  LocalGameplayMatchRouter(std::shared_ptr<Loopback> loopback, LocalMatchReport report);
  ~LocalGameplayMatchRouter() override;

  void Setup(GameplayMatchServer& matchServer) { _matchServer = &matchServer; }
  void AddBots();  // all of them join at once

  void Send(const Packet& packet, std::span<const int32_t> connectionIds) override;
  void ReportResult(const MatchResult& result,
                    std::function<void(std::optional<MatchEndedMessage>)> answered) override;
  void ReportCancelled(const MatchData&, const std::vector<std::string>&) override {}

 private:
  void Receive(GameplayMsg code, int32_t sender, const NetworkMessage& message);
  void Join(int32_t connectionId, const std::string& accessToken);

  const std::shared_ptr<Loopback> _loopback;
  const LocalMatchReport _report;
  core::Ref<GameplayMatchServer> _matchServer;
};

}  // namespace match
