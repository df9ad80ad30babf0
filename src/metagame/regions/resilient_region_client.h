/*
 * A region client with two routines, one that lasts over many rounds and one that pings the hosts
 * of the current round. They share a PingRound instead of calling each other back. StartPinging
 * has to come first, as pauses are ignored until then.
 */
#pragma once

#include "engine/core/routine.h"
#include "metagame/regions/region_client.h"

namespace metagame {

// Finds out repeatedly which region is nearest. If the player leaves the game for a moment during a round,
// the round is repeated.
class ResilientMetagameRegionClient final : public IMetagameRegionClient {
 public:
  ResilientMetagameRegionClient(std::shared_ptr<net::IRequestChannel> metagameClient,
                                std::shared_ptr<const PingConfiguration> configuration,
                                std::shared_ptr<IRegionAnalytics> analytics,
                                ProbeStarter startProbe = PlatformPingProbe::Start);
  ~ResilientMetagameRegionClient() override { Dispose(); }

  void StartPinging(std::shared_ptr<MetagameRegionCache> regionCache) override;
  void OnApplicationPause(bool paused) override;
  void Dispose() override;

 private:
  using Round = std::shared_ptr<PingRound>;

  core::Routine PingRegions();
  core::Routine PingHosts(Round round);
  void RequestRoomsAndPing(const Round& round);
  bool IsInterrupted(const PingRound& round) const;
  void Respond(PingRound& round, std::string reason, const std::string& error = "") const;
  // Must be called before the next round starts, as it drops _pingHosts and shuts out late
  // answers.
  void CloseRound(PingRound& round);
  bool TryApplyRound(const PingRound& round);

  const std::shared_ptr<net::IRequestChannel> _metagameClient;
  const std::shared_ptr<const PingConfiguration> _configuration;
  const std::shared_ptr<IRegionAnalytics> _analytics;  // may be null
  const ProbeStarter _startProbe;
  std::shared_ptr<MetagameRegionCache> _regionCache;
  // _pingHosts is null between rounds and until the rooms have arrived.
  core::Ref<core::RunningRoutine> _pingRegions, _pingHosts;
  // _lastRoundFailed begins as true, so that a return before the first success doesn't depend on
  // _lastSuccessAt.
  bool _wakeUpRequested = false, _roundInProgress = false, _lastRoundFailed = true;
  double _lastRoundStartedAt = -std::numeric_limits<double>::infinity();
  int64_t _lastSuccessAt = 0;  // Unix seconds
  // Raised on each pause and each return; only compared for being different.
  int32_t _lifecycleVersion = 0;
};

}  // namespace metagame
