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

// One attempt to measure how far the regions are.
struct PingRound {
  int32_t LifecycleVersion = 0, CompletedLifecycleVersion = 0;
  bool IsOpen = true;  // else answers come too late
  bool HasResponse = false;
  MetagameRegionCache::Pings Pings;
  std::string FailureReason, Error;
  int32_t Hosts = 0, HostsPinged = 0, HostsTimedOut = 0;
};

// Of several that are as near, the last one. There must be one.
const std::string& NearestRegion(const MetagameRegionCache::Pings& pings);

class IRegionAnalytics {
 public:
  virtual ~IRegionAnalytics() = default;
  virtual void PingsByRegion(const MetagameRegionCache::Pings& pings) = 0;
  virtual void FailedToPingRooms(const PingRound& round) = 0;
};

// Finds out which region is nearest, again and again. Operators choose among three ways.
class IMetagameRegionClient : public core::Object {
 public:
  virtual void StartPinging(std::shared_ptr<MetagameRegionCache> regionCache) = 0;  // twice is harmless
  virtual void OnApplicationPause(bool /*paused*/) {}
  virtual void Dispose() = 0;
};

// What the two simple ways share. They rest between rounds, and give up after some that failed.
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

  core::Task<bool> UpdateRooms();                        // false: the back end doesn't tell
  core::Task<> WaitFor(const PingProbes& probes) const;  // not for ever
  core::Task<> Rest(int32_t failures) const;             // until the next round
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

// Pings region after region, and counts the average of each region's hosts.
class MetagameRegionClient final : public SimpleRegionClient {
 public:
  using SimpleRegionClient::SimpleRegionClient;

 private:
  core::Task<> PingRegions() override;
  core::Task<MetagameRegionCache::Pings> PingHosts() const;
};

// Pings host after host, counts the best one of each region, and ends once every region has answered.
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
