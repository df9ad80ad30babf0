/*
 * Finds the nearest region in rounds: fetch the hosts from the back end, ping them, store the
 * result in the region cache, rest and go again. StartPinging launches the loop, and the two
 * clients differ in how they ping and when they stop. The classic one measures every region afresh
 * and averages its hosts; the asynchronous one keeps earlier replies and takes each region's
 * fastest host. The token of _ended cancels the waits in between.
 */
#include "metagame/regions/region_client.h"

#include "engine/core/delay.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "foundation/network/network_utils.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {

using Pings = MetagameRegionCache::Pings;

// The pings must not be empty, since the result refers to a key in them. In a tie the later entry
// wins.
const std::string& NearestRegion(const Pings& pings) {
  auto nearest = pings.begin();
  for (auto ping = nearest; ping != pings.end(); ++ping)
    if (ping->second <= nearest->second) nearest = ping;
  return nearest->first;
}

// ---- What both simple clients share

void SimpleRegionClient::StartPinging(std::shared_ptr<MetagameRegionCache> regionCache) {
  // Only the first call counts; a second loop would ping the same hosts and overwrite the same
  // cache.
  if (_regionCache) return;
  _regionCache = std::move(regionCache);
  PingRegions().Forget();
}

core::Task<bool> SimpleRegionClient::UpdateRooms() {
  const core::CompletionSource<bool> updated;
  updated.CancelWith(_ended.Token());  // a closed connection never answers
  // The handlers hold the completion source and the cache themselves, so a late answer doesn't
  // need this client.
  _metagameClient->Request(
      "metagame.matchmakingHandler.getRoomsForPing", json::Object(), -1,
      [updated, cache = _regionCache](const json::Value& rooms) {
        try {
          cache->UpdateCache(rooms);
          updated.Complete(true);
        } catch (const core::Error& error) {
          logging::Error(error, "The back end's regions can't be read");
          updated.Complete(false);
        }
      },
      [updated](const net::MetagameClientErrorResponse&) { updated.Complete(false); });
  const bool isUpdated = co_await updated.GetTask();
  _ended.Token().ThrowIfCancelled();
  co_return isUpdated;
}

// Returns at the deadline even if some probes are still running, so callers must cope with
// unfinished ones. Without probes it returns at once.
core::Task<> SimpleRegionClient::WaitFor(const PingProbes& probes) const {
  const auto isWaiting = [](const auto& probe) { return !probe->IsDone(); };
  const double deadline = core::Time::Real() + _configuration->EffectivePingTimeout();
  while (std::ranges::any_of(probes, isWaiting) && core::Time::Real() < deadline)
    co_await core::Delay(0, _ended.Token());
}

core::Task<> SimpleRegionClient::Rest(int32_t failures) const {
  const double seconds =
      failures == 0 ? _configuration->PingTTL
                    : foundation::NetworkUtils::CalculateRetryBackoff(
                          failures, _configuration->PingBackOffDelay, _configuration->PingBackOffMaxDelay);
  return core::Delay(seconds, _ended.Token());
}

// The region is stored for the next start as well, whereas the pings only go to memory here.
void SimpleRegionClient::Apply(const Pings& pings, const std::string& nearest) const {
  _regionCache->SetAutoRegion(nearest);
  _regionCache->SetPings(pings);
  _analytics->PingsByRegion(pings);
}

// ---- The classic way

core::Task<Pings> MetagameRegionClient::PingHosts() const {
  Pings pings;
  // A copy, because the cache may get new rooms while this coroutine is suspended in the loop.
  const MetagameRegionCache::Rooms rooms = _regionCache->GetRooms();
  for (const auto& [region, hosts] : rooms) {
    // The hosts of one region are pinged together but the regions in turn, so five silent regions
    // take five timeouts.
    const PingProbes probes = StartPings(hosts, _configuration->ProblematicHosts, _startProbe);
    co_await WaitFor(probes);
    if (const auto average = AverageTimeMs(probes)) pings[region] = *average;
  }
  co_return pings;
}

core::Task<> MetagameRegionClient::PingRegions() {
  for (int32_t failures = 0;;) {
    Pings pings;
    const bool isUpdated = co_await UpdateRooms();
    if (isUpdated) pings = co_await PingHosts();
    // Covers both a failed update and hosts that all stayed silent. With MaxRetries at 3, the
    // third failure in a row ends the loop; a success starts the count again.
    if (pings.empty()) {
      ReportFailure();
      if (++failures >= _configuration->MaxRetries) co_return;
    } else {
      Apply(pings, NearestRegion(pings));
      failures = 0;
      // Without retries, a single round is all there is.
      if (_configuration->MaxRetries < 1) co_return;
    }
    co_await Rest(failures);
  }
}

// ---- The asynchronous way

void AsynchronousMetagameRegionClient::Log(const std::string& message) const {
  if (!_configuration->LogsEnabled) return;
  logging::Information("{message}", {message});
  platform::ObservabilityToolsWrapper::Log(message);
}

core::Task<> AsynchronousMetagameRegionClient::PingHosts(Pings& replies) const {
  const Pings before = replies;
  const MetagameRegionCache::Rooms rooms = _regionCache->GetRooms();
  for (const auto& [region, hosts] : rooms) {
    // Regions that replied in an earlier round keep their time, so a new round is spent on the
    // silent ones.
    if (before.contains(region)) continue;
    for (const std::string& host : hosts) {
      const PingProbes probes = StartPings({host}, {}, _startProbe);
      co_await WaitFor(probes);
      for (const auto& probe : probes) {
        // Read even if the probe isn't done: one that pings several addresses may already have a
        // usable time.
        const int32_t time = probe->TimeMs();
        const auto best = replies.find(region);
        // Must come before the next test, because UnknownHost is negative too and would be logged
        // as a missing reply.
        if (time == IPingProbe::UnknownHost)
          Log("Get host failed: " + host);
        else if (time < 1)
          Log("Ping Failed: no reply : " + region + " : " + host);
        else if (best == replies.end() || time < best->second)
          replies[region] = time;
      }
    }
  }
}

core::Task<> AsynchronousMetagameRegionClient::PingRegions() {
  Pings replies;
  int32_t failures = 0;
  for (;;) {
    const bool isUpdated = co_await UpdateRooms();
    if (isUpdated) co_await PingHosts(replies);
    // Replies are never removed, so failures can only be counted until the first region has
    // replied.
    if (isUpdated && replies.empty()) {
      Log("Unable to ping regions async. Kept automatic region: " + _regionCache->AutoRegion() + ".");
      ReportFailure();
      ++failures;
    } else if (isUpdated) {
      const auto time = [](const auto& reply) { return reply.second; };
      const std::string& nearest = std::ranges::min_element(replies, {}, time)->first;
      Apply(replies, nearest);
      Log("Selected region async: " + nearest + ".");
      failures = 0;
    }
    // With four regions and three replies, the loop rests for PingTTL and then tries the fourth
    // again.
    if (failures >= _configuration->MaxRetries || replies.size() >= _regionCache->GetRooms().size())
      co_return;
    co_await Rest(failures);
  }
}

}  // namespace metagame
