#pragma once

#include "engine/core/json.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// A match that still runs, which the player joins again. Minigames are known by their type alone.
struct RejoinMatchInfo {
  std::string MatchType, Region, MatchId, TourId;
  bool IsTryAgain = false;
  std::string ProxyAddress;
  json::Value MatchmakingData;  // as it was announced: FoundMatch reads it
  json::Value RejoinFriendMatchConfig = json::Object();

  static RejoinMatchInfo Read(const json::Value& match, std::string_view playerPublicId);
  bool IsMinigame() const { return MatchmakingData.IsNull(); }
};

class MetagameMatchInfoClient {
 public:
  explicit MetagameMatchInfoClient(std::shared_ptr<net::IMetagameClientQueue> queue)
      : _queue(std::move(queue)) {}

  core::Task<std::optional<RejoinMatchInfo>> GetMatchInfo(
      std::string playerPublicId);  // none: he is in no match

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
};

}  // namespace metagame
