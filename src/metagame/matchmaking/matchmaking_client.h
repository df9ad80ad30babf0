#pragma once

#include "metagame/matchmaking/found_match.h"
#include "metagame/regions/region_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// Looks for matches of one kind, and for rematches. If the kind has no rematches, those functions do nothing.
// All failures are reported as net::MetagameClientResponseException.
class IMatchmakingClient {
 public:
  virtual ~IMatchmakingClient() = default;

  // Ends once the match is found, or is cancelled with the search. `modeKeys` has further parameters for this
  // kind of match (see MatchmakingMode). `afterRequest` is called with the estimated time in seconds.
  virtual core::Task<FoundMatch> RequestMatch(std::string tourId, json::Value modeKeys = json::Object(),
                                              std::function<void(double)> afterRequest = nullptr) = 0;
  virtual core::Task<FoundMatch> RequestRematch(std::string tourId, int32_t levelCap) = 0;

  // Fails if the match is already being created. The match is then found anyway.
  virtual core::Task<> CancelMatch() = 0;
  virtual core::Task<> CancelRematch() = 0;
  virtual void UnsubscribeFromMatchFoundRoute() = 0;  // ends the search only on this side

  virtual void SubscribeToOpponentRematch(std::function<void()> callback) = 0;
  virtual void SubscribeToOpponentRematchCancel(
      std::function<void(const std::string& cancellerPublicId)> callback) = 0;
  virtual void UnsubscribeFromOpponentRematch() = 0;
  virtual void UnsubscribeFromOpponentRematchCancel() = 0;
};

// How the kinds of matches differ. The comment behind each kind shows its `modeKeys`.
struct MatchmakingMode {
  const char *LogName, *FindMatchRoute, *FoundMatchRoute;
  bool HasRematches = false;

  static const MatchmakingMode Default;     // {"paymentMethod": the name of a MatchPaymentMethod}
  static const MatchmakingMode Tournament;  // {"isTryAgainMatch": bool}
  static const MatchmakingMode Blitz;       // none
  static const MatchmakingMode ClubSlam;    // {"tourId": the court's, "boosterIds": {id: amount}, if any}
  static const MatchmakingMode PartyMatch;  // {"matchCode", "configName"}
};

class MatchmakingClient final : public IMatchmakingClient {
 public:
  // Used by all searches.
  struct Services {
    std::shared_ptr<const MetagameRegionCache> Regions;
    std::shared_ptr<net::IMetagameClient> Client;      // announces matches
    std::shared_ptr<net::IMetagameClientQueue> Queue;  // takes the requests
    std::shared_ptr<const match::LocalGameplayMatchFactory> Factory;
    std::shared_ptr<const configuration::IClientConfigProvider> ClientConfig;  // null: the defaults
  };

  // Returns the next match that the back end announces, without requesting one.
  static core::Task<FoundMatch> WaitForMatch(const MatchmakingMode& mode, Services services);

  MatchmakingClient(const MatchmakingMode& mode, Services services)
      : _mode(mode), _services(std::move(services)) {}

  core::Task<FoundMatch> RequestMatch(std::string tourId, json::Value modeKeys = json::Object(),
                                      std::function<void(double)> afterRequest = nullptr) override;
  core::Task<FoundMatch> RequestRematch(std::string tourId, int32_t levelCap) override;
  core::Task<> CancelMatch() override;
  core::Task<> CancelRematch() override;
  void UnsubscribeFromMatchFoundRoute() override;
  void SubscribeToOpponentRematch(std::function<void()> callback) override;
  void SubscribeToOpponentRematchCancel(std::function<void(const std::string&)> callback) override;
  void UnsubscribeFromOpponentRematch() override;
  void UnsubscribeFromOpponentRematchCancel() override;

 private:
  const MatchmakingMode& _mode;
  const Services _services;
};

}  // namespace metagame
