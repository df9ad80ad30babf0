#pragma once

#include "configuration/download_settings.h"
#include "engine/core/cancel.h"
#include "engine/core/object.h"
#include "engine/core/task.h"
#include "metagame/regions/ping_probe.h"
#include "metagame/regions/region_cache.h"
#include "net/metagame/i_metagame_client.h"

namespace metagame {

using configuration::PingConfiguration;

// One attempt to measure the pings to all regions.
struct PingRound {
  // How often the player had left the game or come back, when the round began and when it had its
  // result. If they differ, the round is repeated.
  int32_t LifecycleVersion = 0, CompletedLifecycleVersion = 0;
  bool IsOpen = true;  // false: answers come too late
  bool HasResponse = false;
  MetagameRegionCache::Pings Pings;
  std::string FailureReason, Error;
  int32_t Hosts = 0, HostsPinged = 0, HostsTimedOut = 0;
};

// `pings` must not be empty. If several regions are equally near, the last one counts.
const std::string& NearestRegion(const MetagameRegionCache::Pings& pings);

class IRegionAnalytics {
 public:
  virtual ~IRegionAnalytics() = default;
  virtual void PingsByRegion(const MetagameRegionCache::Pings& pings) = 0;
  virtual void FailedToPingRooms(const PingRound& round) = 0;
};

// Finds out repeatedly which region is nearest. Operators choose among three implementations.
class IMetagameRegionClient : public core::Object {
 public:
  virtual void StartPinging(std::shared_ptr<MetagameRegionCache> regionCache) = 0;  // can be called again
  virtual void OnApplicationPause(bool /*paused*/) {}
  virtual void Dispose() = 0;
};

// What the two simple clients share. They pause between rounds, and stop after several failures.
class SimpleRegionClient : public IMetagameRegionClient {
 public:
  SimpleRegionClient(std::shared_ptr<net::IRequestChannel> metagameClient,
                     std::shared_ptr<const PingConfiguration> configuration,
                     std::shared_ptr<IRegionAnalytics> analytics,
                     ProbeStarter startProbe = PlatformPingProbe::Start)
      : _configuration(std::move(configuration)),
        _startProbe(std::move(startProbe)),
        _metagameClient(std::move(metagameClient)),
        _analytics(std::move(analytics)) {}
  ~SimpleRegionClient() override { _ended.Cancel(); }

  void StartPinging(std::shared_ptr<MetagameRegionCache> regionCache) override;
  void Dispose() override { _ended.Cancel(); }

 protected:
  virtual core::Task<> PingRegions() = 0;

  core::Task<bool> UpdateRooms();                        // false if the back end didn't send them
  core::Task<> WaitFor(const PingProbes& probes) const;  // until all have answered or the time is up
  core::Task<> Rest(int32_t failures) const;             // pauses until the next round
  void Apply(const MetagameRegionCache::Pings& pings, const std::string& nearest) const;
  void ReportFailure() const { _analytics->FailedToPingRooms({}); }

  const std::shared_ptr<const PingConfiguration> _configuration;
  const ProbeStarter _startProbe;
  std::shared_ptr<MetagameRegionCache> _regionCache;

 private:
  const std::shared_ptr<net::IRequestChannel> _metagameClient;
  const std::shared_ptr<IRegionAnalytics> _analytics;
  core::CancelSource _ended;
};

// Pings one region after the other and takes the average of each region's hosts.
class MetagameRegionClient final : public SimpleRegionClient {
 public:
  using SimpleRegionClient::SimpleRegionClient;

 private:
  core::Task<> PingRegions() override;
  core::Task<MetagameRegionCache::Pings> PingHosts() const;
};

// Pings one host after the other, takes the best time of each region, and ends once every region has
// answered.
class AsynchronousMetagameRegionClient final : public SimpleRegionClient {
 public:
  AsynchronousMetagameRegionClient(std::shared_ptr<net::IRequestChannel> metagameClient,
                                   std::shared_ptr<const PingConfiguration> configuration,
                                   std::shared_ptr<IRegionAnalytics> analytics,
                                   ProbeStarter startProbe = PlatformPingProbe::StartAll)
      : SimpleRegionClient(std::move(metagameClient), std::move(configuration), std::move(analytics),
                           std::move(startProbe)) {}

 private:
  core::Task<> PingRegions() override;
  core::Task<> PingHosts(MetagameRegionCache::Pings& replies) const;
  void Log(const std::string& message) const;  // if operators want it
};

}  // namespace metagame
