/*
 * Keeps the matchmaking regions with their hosts and pings in memory, and mirrors the automatic
 * and the custom region to the preferences with each change. UpdateCache replaces the hosts with
 * the back end's answer, and MatchmakingRegion weighs the stored choices against them.
 * SearchParameters combines that result with the current pings. Pings reach the preferences only
 * through PersistPings and come back only through RestorePersistedPings.
 */
#include "metagame/regions/region_cache.h"

#include "engine/core/json.h"
#include "engine/core/preferences.h"

namespace metagame {

using core::Preferences;

constexpr std::string_view kAutoRegion = "AutoDetectedMatchmakingRegion",
                           kCustomRegion = "CustomMatchmakingRegion",
                           kPersistedPings = "PersistedMatchmakingPings";

MetagameRegionCache::MetagameRegionCache(std::function<bool()> areCustomRegionsEnabled)
    : _areCustomRegionsEnabled(std::move(areCustomRegionsEnabled)),
      _autoRegion(Preferences::GetText(kAutoRegion)),
      _customRegion(Preferences::GetText(kCustomRegion)) {}

// An empty region deletes the key, so that the next start reads "no region" again.
void MetagameRegionCache::Remember(std::string& value, std::string_view key, const std::string& region) {
  value = region;
  if (region.empty())
    Preferences::Delete(key);
  else
    Preferences::SetText(key, region);
  Preferences::Save();
}

void MetagameRegionCache::SetAutoRegion(const std::string& region) {
  Remember(_autoRegion, kAutoRegion, region);
}
void MetagameRegionCache::SetCustomRegion(const std::string& region) {
  Remember(_customRegion, kCustomRegion, region);
}

// Until the hosts are known, the custom region is taken at its word. With only "us" known, a
// custom "eu" gives way to the automatic region.
const std::string& MetagameRegionCache::MatchmakingRegion() const {
  // The last server of the chosen region may be gone. The choice stays stored, as the region may come back.
  const bool isThere = !_customRegion.empty() && (_rooms.empty() || _rooms.contains(_customRegion));
  return _areCustomRegionsEnabled() && isThere ? _customRegion : _autoRegion;
}

std::vector<std::string> MetagameRegionCache::Regions() const {
  std::vector<std::string> regions;
  for (const auto& [region, hosts] : _rooms) regions.push_back(region);
  std::ranges::sort(regions);
  return regions;
}

// A region whose host list is empty gets no entry, because only a host creates one. Observers are
// told even if nothing has changed.
void MetagameRegionCache::UpdateCache(const json::Value& data) {
  _rooms = {};
  if (const json::Value& regions = data["ips"]; regions.IsObject())
    for (const auto& [region, hosts] : regions.Members())
      for (const json::Value& host : hosts.Items()) _rooms[region].push_back(json::ToText(host));
  NotifyObservers();
}

static json::Value AsJson(const MetagameRegionCache::Pings& times) {
  json::Value pings = json::Object();
  for (const auto& [region, time] : times) pings.Set(region, time);
  return pings;
}

json::Value MetagameRegionCache::SearchParameters() const {
  json::Value parameters = json::Object({{"pings", AsJson(_pings)}});
  if (const std::string& region = MatchmakingRegion(); !region.empty()) parameters.Set("region", region);
  return parameters;
}

// The time must be in seconds, as restoring compares the age with a limit in seconds.
void MetagameRegionCache::PersistPings(int64_t now) const {
  const json::Value pings = AsJson(_pings);
  Preferences::SetText(kPersistedPings, json::Write(json::Object({{"savedAt", now}, {"pings", pings}})));
  Preferences::Save();
}

// Pings that are already in memory win over saved ones.
bool MetagameRegionCache::RestorePersistedPings(int64_t now, double maxAgeSeconds) {
  const std::string text = Preferences::GetText(kPersistedPings);
  if (maxAgeSeconds <= 0 || !_pings.empty() || text.empty()) return false;
  // Collected apart from _pings, so that an error halfway leaves the cache as it was.
  Pings pings;
  try {
    const json::Value saved = json::Parse(text, "saved pings");
    const double age = static_cast<double>(now) - saved.At("savedAt").Real();
    // With savedAt 1000 and a limit of 600, a now of 1500 passes, while 1700 is too late and 900
    // means that the clock was set back. The negated form also turns down NaN.
    if (!(age >= 0 && age <= maxAgeSeconds)) return false;
    const json::Value values = saved.At("pings");
    for (const auto& [region, time] : values.Members())
      if (!region.empty() && time.IsNumber() && time.Real() >= 0) pings[region] = time.Real();
  } catch (const core::Error&) {
    return false;
  }
  if (pings.empty()) return false;
  _pings = std::move(pings);
  return true;
}

}  // namespace metagame
