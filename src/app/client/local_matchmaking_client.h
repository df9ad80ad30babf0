#pragma once

#include "metagame/matchmaking/matchmaking_client.h"
#include "protos/create_match.pb.h"

namespace server {
class LocalGameplayMatchRemote;
}

namespace app {

// Lets a match server in this process create matches, without a back end. They arrive in the same way as
// those from the back end.
class LocalMatchmakingClient final : public metagame::IMatchmakingClient {
 public:
  struct Settings {
    uint16_t Port = 0;           // where the server listens
    double MatchmakingTime = 0;  // seconds
    std::string AccessToken;     // the local player's
    protos::CreateMatchArg Match = TestMatch();
  };

  // `playerId` says which of the match's players is the local one.
  LocalMatchmakingClient(std::shared_ptr<server::LocalGameplayMatchRemote> remote,
                         std::shared_ptr<const match::LocalGameplayMatchFactory> factory,
                         std::string playerId, Settings settings)
      : _remote(std::move(remote)),
        _factory(std::move(factory)),
        _playerId(std::move(playerId)),
        _settings(std::move(settings)) {}

  static protos::CreateMatchArg TestMatch();  // with the simplest cards, against an easy bot

  core::Task<metagame::FoundMatch> RequestMatch(std::string tourId, json::Value modeKeys,
                                                std::function<void(double)> afterRequest) override;

  core::Task<> CancelMatch() override {
    _search.Cancel();
    return core::Task<>::Completed();
  }

  // Rematches aren't supported: requests for one are cancelled, and callbacks that wait for the opponent are
  // called at once.
  core::Task<metagame::FoundMatch> RequestRematch(std::string, int32_t) override;
  core::Task<> CancelRematch() override { return core::Task<>::Completed(); }
  void UnsubscribeFromMatchFoundRoute() override {}
  void SubscribeToOpponentRematch(std::function<void()> callback) override { callback(); }
  void SubscribeToOpponentRematchCancel(std::function<void(const std::string&)> callback) override {
    callback("");
  }
  void UnsubscribeFromOpponentRematch() override {}
  void UnsubscribeFromOpponentRematchCancel() override {}

 private:
  const std::shared_ptr<server::LocalGameplayMatchRemote> _remote;
  const std::shared_ptr<const match::LocalGameplayMatchFactory> _factory;
  const std::string _playerId;
  const Settings _settings;
  core::CancelSource _search;  // cancels the latest search
};

}  // namespace app
