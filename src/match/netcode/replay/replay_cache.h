#pragma once

#include "match/netcode/replay/replay.h"

namespace match {

// The replays of a login session by their address, so that watching one again needs no download.
class ReplayCache {
 public:
  std::shared_ptr<const Replay> GetReplay(const std::string& url) const {  // null if it isn't cached
    const auto found = _replays.find(url);
    return found == _replays.end() ? nullptr : found->second;
  }
  void UpdateCache(const std::string& url, std::shared_ptr<const Replay> replay) {
    _replays[url] = std::move(replay);
  }

 private:
  std::unordered_map<std::string, std::shared_ptr<const Replay>> _replays;
};

}  // namespace match
