#pragma once

#include "configuration/download_settings.h"
#include "engine/core/routine.h"
#include "metagame/regions/ping_probe.h"
#include "metagame/regions/region_cache.h"
#include "net/metagame/i_metagame_client.h"

namespace metagame {

using configuration::PingConfiguration;

// One attempt to measure how far the regions are.
struct PingRound {
  int32_t LifecycleVersion = 0, CompletedLifecycleVersion = 0;
  bool IsOpen = true;  // else answers come too late
  bool HasResponse = false;
  MetagameRegionCache::Pings Pings;
  std::string FailureReason, Error;
  int32_t Hosts = 0, HostsPinged = 0, HostsTimedOut = 0;
};

class IRegionAnalytics {
 public:
  virtual ~IRegionAnalytics() = default;
  virtual void PingsByRegion(const MetagameRegionCache::Pings& pings) = 0;
  virtual void FailedToPingRooms(const PingRound& round) = 0;
};

// Finds out which region is nearest, again and again. A round that the player interrupts by leaving the game
// for a moment is repeated.
class ResilientMetagameRegionClient final : public core::Object {
 public:
  using ProbeStarter = std::function<std::unique_ptr<IPingProbe>(const std::string& hostName)>;  // null: none

  ResilientMetagameRegionClient(std::shared_ptr<net::IRequestChannel> metagameClient,
                                std::shared_ptr<const PingConfiguration> configuration,
                                std::shared_ptr<IRegionAnalytics> analytics,
                                ProbeStarter startProbe = nullptr);
  ~ResilientMetagameRegionClient() override { Dispose(); }

  void StartPinging(std::shared_ptr<MetagameRegionCache> regionCache);
  void OnApplicationPause(bool paused);
  void Dispose();

 private:
  using Round = std::shared_ptr<PingRound>;

  core::Routine PingRegions();
  core::Routine PingHosts(Round round);
  void RequestRoomsAndPing(const Round& round);
  bool IsInterrupted(const PingRound& round) const;
  void Respond(PingRound& round, std::string reason, const std::string& error = "") const;
  void CloseRound(PingRound& round);
  bool TryApplyRound(const PingRound& round);
  std::vector<std::unique_ptr<IPingProbe>> StartPings(const std::vector<std::string>& hostNames) const;

  const std::shared_ptr<net::IRequestChannel> _metagameClient;
  const std::shared_ptr<const PingConfiguration> _configuration;
  const std::shared_ptr<IRegionAnalytics> _analytics;  // may be null
  const ProbeStarter _startProbe;
  std::shared_ptr<MetagameRegionCache> _regionCache;
  core::Ref<core::RunningRoutine> _pingRegions, _pingHosts;
  bool _wakeUpRequested = false, _roundInProgress = false, _lastRoundFailed = true;
  double _lastRoundStartedAt = -std::numeric_limits<double>::infinity();
  int64_t _lastSuccessAt = 0;  // Unix seconds
  int32_t _lifecycleVersion = 0;
};

}  // namespace metagame
