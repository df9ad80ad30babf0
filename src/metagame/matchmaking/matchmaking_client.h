#pragma once

#include "metagame/matchmaking/found_match.h"
#include "metagame/regions/region_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// Looks for matches of one kind, and for rematches where the kind has them: elsewhere asking for one does nothing.
// Whatever goes wrong, a task fails with a net::MetagameClientResponseException.
class IMatchmakingClient {
 public:
  virtual ~IMatchmakingClient() = default;

  // Ends once the match is found, or as cancelled with the search. `modeKeys` is what this kind of match wants to
  // know besides (see MatchmakingMode); `afterRequest` hears how many seconds it may take.
  virtual core::Task<FoundMatch> RequestMatch(std::string tourId, json::Value modeKeys = json::Object(),
                                              std::function<void(double)> afterRequest = nullptr) = 0;
  virtual core::Task<FoundMatch> RequestRematch(std::string tourId, int32_t levelCap) = 0;

  // Fails once the match is being created: it is found all the same.
  virtual core::Task<> CancelMatch() = 0;
  virtual core::Task<> CancelRematch() = 0;
  virtual void UnsubscribeFromMatchFoundRoute() = 0;  // ends the search on this side only

  virtual void SubscribeToOpponentRematch(std::function<void()> callback) = 0;
  virtual void SubscribeToOpponentRematchCancel(
      std::function<void(const std::string& cancellerPublicId)> callback) = 0;
  virtual void UnsubscribeFromOpponentRematch() = 0;
  virtual void UnsubscribeFromOpponentRematchCancel() = 0;
};

// What tells the kinds of matches apart.
struct MatchmakingMode {
  const char *LogName, *FindMatchRoute, *FoundMatchRoute;
  bool HasRematches = false;

  static const MatchmakingMode Default;     // {"paymentMethod": the name of a MatchPaymentMethod}
  static const MatchmakingMode Tournament;  // {"isTryAgainMatch": bool}
  static const MatchmakingMode Blitz;       // nothing
  static const MatchmakingMode ClubSlam;    // {"tourId": the court's, "boosterIds": {id: amount}, if any}
  static const MatchmakingMode PartyMatch;  // {"matchCode", "configName"}
};

class MatchmakingClient final : public IMatchmakingClient {
 public:
  // What all searches work with.
  struct Services {
    std::shared_ptr<const MetagameRegionCache> Regions;
    std::shared_ptr<net::IMetagameClient> Client;      // hears of matches
    std::shared_ptr<net::IMetagameClientQueue> Queue;  // asks for them
    std::shared_ptr<const match::LocalGameplayMatchFactory> Factory;
    std::shared_ptr<const configuration::IClientConfigProvider> ClientConfig;  // null: the defaults
  };

  // The next one that the back end announces without having been asked for it here.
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
