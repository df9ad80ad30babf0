#pragma once

#include "engine/core/json.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// A running match that the player can rejoin. Of minigames only the type is known.
struct RejoinMatchInfo {
  std::string MatchType, Region, MatchId, TourId;
  bool IsTryAgain = false;
  std::string ProxyAddress;
  json::Value MatchmakingData;  // the original announcement, for FoundMatch::Read
  json::Value RejoinFriendMatchConfig = json::Object();

  static RejoinMatchInfo Read(const json::Value& match, std::string_view playerPublicId);
  bool IsMinigame() const { return MatchmakingData.IsNull(); }
};

class MetagameMatchInfoClient {
 public:
  explicit MetagameMatchInfoClient(std::shared_ptr<net::IMetagameClientQueue> queue)
      : _queue(std::move(queue)) {}

  // Returns nullopt if the player is in no match.
  core::Task<std::optional<RejoinMatchInfo>> GetMatchInfo(std::string playerPublicId);

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
};

}  // namespace metagame
