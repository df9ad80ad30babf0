/*
 * A long-running routine measures pings in rounds: it waits for a connection, requests the rooms
 * and polls a shared PingRound until that has a response, is interrupted or runs out of time. The
 * request's callbacks and a second routine, PingHosts, fill in the round, while PingRegions alone
 * closes it and passes its result to the cache. Each leave or return of the player raises a
 * version number, and a round that saw it change is normally thrown away and repeated.
 */
#include "metagame/regions/resilient_region_client.h"

#include "engine/core/date_time.h"
#include "engine/core/time.h"
#include "engine/core/utf8.h"
#include "foundation/network/network_utils.h"

namespace metagame {

using core::Time;

// All in real seconds. The last is also the floor for every pause between rounds, so a configured
// delay of 0 can't make the loop spin.
constexpr double kResponsePollInterval = 0.5, kWaitPollInterval = 1, kMinRoundDelay = 1;
constexpr int32_t kMaxBackoffRetry = 8, kMaxConsecutiveInterruptions = 2;
constexpr size_t kMaxErrorLength = 100;

// Wall clock time, because it is stored with the persisted pings and compared again when they are
// restored.
static int64_t Now() { return core::DateTime::Now().UnixSeconds(); }

ResilientMetagameRegionClient::ResilientMetagameRegionClient(
    std::shared_ptr<net::IRequestChannel> metagameClient,
    std::shared_ptr<const PingConfiguration> configuration, std::shared_ptr<IRegionAnalytics> analytics,
    ProbeStarter startProbe)
    : _metagameClient(std::move(metagameClient)),
      _configuration(std::move(configuration)),
      _analytics(std::move(analytics)),
      _startProbe(std::move(startProbe)) {}

// Only the first call has an effect. The cache must be set before the routine starts, as the
// routine uses it without a null check.
void ResilientMetagameRegionClient::StartPinging(std::shared_ptr<MetagameRegionCache> regionCache) {
  if (_regionCache) return;
  _regionCache = std::move(regionCache);
  _regionCache->RestorePersistedPings(Now(), _configuration->PersistedPingsTTL);
  _pingRegions = core::Start(PingRegions());
}

// _regionCache stays set, so StartPinging does nothing after this.
void ResilientMetagameRegionClient::Dispose() {
  if (_pingRegions) _pingRegions->Stop();
  if (_pingHosts) _pingHosts->Stop();
}

// Leaving and coming back both count, so a short absence during a round raises the version by 2,
// say from 4 to 6, and is noticed even if no poll ran in between.
void ResilientMetagameRegionClient::OnApplicationPause(bool paused) {
  if (!_pingRegions) return;
  ++_lifecycleVersion;
  // Ends the pause between rounds early if the pings are stale. With a PingTTL of 600 and a
  // minimum interval of 60, a return 700 seconds after the last success asks for a new round;
  // after 300 seconds it does so only if the last round failed.
  _wakeUpRequested |=
      !paused && !_roundInProgress && _configuration->PingOnResume &&
      Time::Real() - _lastRoundStartedAt >= _configuration->PingOnResumeMinInterval &&
      (_lastRoundFailed || static_cast<float>(Now() - _lastSuccessAt) >= _configuration->PingTTL);
}

// Once there is a response, the version at that moment counts. A player who leaves between the
// response and the next poll therefore doesn't spoil a finished round.
bool ResilientMetagameRegionClient::IsInterrupted(const PingRound& round) const {
  return round.LifecycleVersion != (round.HasResponse ? round.CompletedLifecycleVersion : _lifecycleVersion);
}

core::Routine ResilientMetagameRegionClient::PingRegions() {
  int32_t retries = 0, interruptions = 0;
  while (true) {
    // When this time is up the round starts even without a connection, and a failed request then
    // counts as a failed round.
    const double connectionDeadline = Time::Real() + _configuration->PingConnectionTimeout;
    while (Time::Real() < connectionDeadline && !_metagameClient->IsConnected())
      co_await core::RealSeconds(kResponsePollInterval);

    // Two interrupted rounds in a row are repeated, but the third runs to its end whatever the
    // player does. Otherwise frequent app switching could keep the pings from ever being updated.
    const bool isInterruptible = interruptions < kMaxConsecutiveInterruptions;
    const auto round = std::make_shared<PingRound>();
    // Must precede the request, since Respond may already run inside RequestRoomsAndPing and
    // IsInterrupted compares against this value.
    round->LifecycleVersion = _lifecycleVersion;
    // A wish that came up while waiting for the connection is met by the round that starts now.
    _wakeUpRequested = false;
    _lastRoundStartedAt = Time::Real();
    _roundInProgress = true;
    RequestRoomsAndPing(round);
    const double roundDeadline = Time::Real() + _configuration->EffectivePingRoundTimeout();
    while (!round->HasResponse && !(isInterruptible && IsInterrupted(*round))) {
      if (Time::Real() >= roundDeadline) {
        round->FailureReason = "round_timeout";
        break;
      }
      co_await core::RealSeconds(kResponsePollInterval);
    }
    // Tested again after the loop, because a response can end it although the player was away
    // while the hosts were pinged. Such times are not used.
    const bool wasInterrupted = isInterruptible && IsInterrupted(*round);
    CloseRound(*round);
    _roundInProgress = false;

    double delay = _configuration->PingTTL;
    // An interruption is no failure: retries and _lastRoundFailed keep their values, and nothing
    // is reported.
    if (wasInterrupted) {
      ++interruptions;
      delay = kMinRoundDelay;
    } else {
      interruptions = 0;
      _lastRoundFailed = !TryApplyRound(*round);
      if (!_lastRoundFailed) {
        retries = 0;
        // Read by OnApplicationPause to tell whether the pings are older than PingTTL.
        _lastSuccessAt = Now();
      } else if (++retries < _configuration->MaxRetries) {
        // With MaxRetries at 3, the first two failures in a row get here with retries at 1 and 2.
        // The third either waits a full PingTTL and counts from 0 again, or ends the routine for
        // good.
        delay = foundation::NetworkUtils::CalculateRetryBackoff(std::min(retries, kMaxBackoffRetry),
                                                                _configuration->PingBackOffDelay,
                                                                _configuration->PingBackOffMaxDelay);
      } else if (_configuration->KeepPingingAfterMaxRetries) {
        retries = 0;
      } else {
        co_return;
      }
    }
    // Waits in steps of at most a second, so that a wake-up request is noticed soon.
    const double next = Time::Real() + std::max(delay, kMinRoundDelay);
    while (!_wakeUpRequested && Time::Real() < next)
      co_await core::RealSeconds(std::min(next - Time::Real(), kWaitPollInterval));
  }
}

void ResilientMetagameRegionClient::RequestRoomsAndPing(const Round& round) {
  // The callbacks share ownership of the round, so an answer that comes after CloseRound can still
  // read IsOpen and is dropped.
  const core::Ref<ResilientMetagameRegionClient> self(this);
  const auto received = [self, round](const json::Value& rooms) {
    if (!self || !round->IsOpen) return;
    try {
      self->_regionCache->UpdateCache(rooms);
      self->_pingHosts = core::Start(self->PingHosts(round));
    } catch (const core::Error& error) {
      // Ends the round at once with the real cause, instead of letting it run into round_timeout.
      self->Respond(*round, "ping_exception", error.what());
    }
  };
  const auto failed = [self, round](const net::MetagameClientErrorResponse& error) {
    if (self && round->IsOpen) self->Respond(*round, "rooms_request_failed", error.Msg);
  };
  try {
    _metagameClient->Request("metagame.matchmakingHandler.getRoomsForPing", json::Object(), -1, received,
                             failed);
  } catch (const std::exception& error) {
    Respond(*round, "rooms_request_exception", error.what());
  }
}

// An empty reason means success. The version is recorded here, which fixes the outcome of
// IsInterrupted for this round.
void ResilientMetagameRegionClient::Respond(PingRound& round, std::string reason,
                                            const std::string& error) const {
  round.FailureReason = std::move(reason);
  round.Error = core::utf8::Prefix(error, kMaxErrorLength);
  round.HasResponse = true;
  round.CompletedLifecycleVersion = _lifecycleVersion;
}

void ResilientMetagameRegionClient::CloseRound(PingRound& round) {
  round.IsOpen = false;
  // Without a response PingHosts may still be running, and would go on beside the next round's.
  if (_pingHosts && !round.HasResponse) _pingHosts->Stop();
  _pingHosts = nullptr;
}

// The round is taken by value, so the routine keeps it alive across its waits.
core::Routine ResilientMetagameRegionClient::PingHosts(Round round) {
  std::vector<std::pair<std::string, PingProbes>> regions;
  // A copy, since the loop gives up control between regions and the cache could be updated
  // meanwhile.
  const MetagameRegionCache::Rooms rooms = _regionCache->GetRooms();
  for (const auto& [region, hosts] : rooms) {
    if (hosts.empty()) continue;
    round->Hosts += static_cast<int32_t>(hosts.size());
    regions.emplace_back(region, StartPings(hosts, _configuration->ProblematicHosts, _startProbe));
    round->HostsPinged += static_cast<int32_t>(regions.back().second.size());
    // Starts one region per frame to spread the work.
    co_await core::NextFrame();
  }

  const auto countWaiting = [&] {
    int32_t count = 0;
    for (const auto& [region, probes] : regions)
      count += static_cast<int32_t>(
          std::ranges::count_if(probes, [](const auto& probe) { return !probe->IsDone(); }));
    return count;
  };
  // Counted from here, after the last region was started, so starting many regions doesn't shorten
  // the time to answer.
  const double deadline = Time::Real() + _configuration->EffectivePingTimeout();
  while (countWaiting() > 0 && Time::Real() < deadline) co_await core::NextFrame();
  round->HostsTimedOut = countWaiting();

  // Hosts whose name wasn't resolved don't count as pinged: 6 probes with 2 unknown hosts leave 4.
  // If 0 are left, the reason below is no_host_resolved.
  for (const auto& [region, probes] : regions)
    round->HostsPinged -= static_cast<int32_t>(std::ranges::count(
        probes, IPingProbe::UnknownHost, [](const auto& probe) { return probe->TimeMs(); }));
  // Regions without an average are left out. A single region with one is enough for the round to
  // succeed.
  for (const auto& [region, probes] : regions)
    if (const auto average = AverageTimeMs(probes)) round->Pings[region] = *average;
  if (!round->Pings.empty())
    Respond(*round, "");
  else
    Respond(*round, regions.empty()            ? "no_rooms"
                    : round->HostsPinged == 0  ? "no_host_resolved"
                    : round->HostsTimedOut > 0 ? "ping_timeout"
                                               : "no_reply");
}

bool ResilientMetagameRegionClient::TryApplyRound(const PingRound& round) {
  // Also covers rounds that timed out, and keeps NearestRegion from getting an empty map.
  if (round.Pings.empty()) {
    if (_analytics) _analytics->FailedToPingRooms(round);
    return false;
  }
  _regionCache->SetAutoRegion(NearestRegion(round.Pings));
  _regionCache->SetPings(round.Pings);
  if (_configuration->PersistedPingsTTL > 0) _regionCache->PersistPings(Now());
  if (_analytics) _analytics->PingsByRegion(round.Pings);
  return true;
}

}  // namespace metagame
