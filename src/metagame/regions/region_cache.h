#pragma once

#include "engine/core/ordered_map.h"
#include "metagame/caches/metagame_cache.h"

namespace json {
class Value;
}

namespace metagame {

// The regions where matches can be played, the ping to each, and the chosen one.
class MetagameRegionCache : public MetagameCache<MetagameRegionCache> {
 public:
  using Pings = core::OrderedMap<std::string, double>;                    // milliseconds by region
  using Rooms = core::OrderedMap<std::string, std::vector<std::string>>;  // host names by region

  explicit MetagameRegionCache(std::function<bool()> areCustomRegionsEnabled = [] { return false; });

  // Empty if there is none. Both regions are stored on this installation.
  const std::string& AutoRegion() const { return _autoRegion; }  // the one with the shortest ping
  void SetAutoRegion(const std::string& region);
  const std::string& CustomRegion() const { return _customRegion; }  // the player's own choice
  void SetCustomRegion(const std::string& region);
  const std::string& MatchmakingRegion() const;

  bool HasRegions() const { return !_rooms.empty(); }
  std::vector<std::string> Regions() const;  // sorted
  const Rooms& GetRooms() const { return _rooms; }
  void UpdateCache(const json::Value& data);  // {"ips": {region: [host]}}

  const Pings& GetPings() const { return _pings; }
  // What every search for a match tells the back end: "pings" and, if there is one, "region".
  json::Value SearchParameters() const;
  void SetPings(Pings pings) { _pings = std::move(pings); }
  void PersistPings(int64_t now) const;
  // Returns false if there were none to restore. Then nothing has changed.
  bool RestorePersistedPings(int64_t now, double maxAgeSeconds);

 private:
  static void Remember(std::string& value, std::string_view key, const std::string& region);

  const std::function<bool()> _areCustomRegionsEnabled;
  std::string _autoRegion, _customRegion;
  Pings _pings;
  Rooms _rooms;
};

}  // namespace metagame
