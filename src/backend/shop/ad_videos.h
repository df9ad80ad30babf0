#pragma once

#include "backend/services.h"
#include "metagame/model/shop/metagame_ads_config.h"

namespace backend {

// The videos that a player watches for rewards. Nobody can check whether they did, but each video counts
// once, and their number is limited: by ads.json, and by daily_quests.json for exchanging a quest.
class AdVideos {
 public:
  AdVideos(Player& player, Services& services) : _player(player), _services(services) {}

  json::Value Remaining() const;  // videos left, by placement; clients offer no other placements
  // Returns what the video gives, and what remains. Throws a Refusal if none is left, or it counted before.
  json::Value Watch(const std::string& placement, const std::string& impressionId);
  json::Value SpeedUpBag(int32_t index, const std::string& impressionId);
  void CountOnce(const std::string& impressionId);
  void RedeemPack();  // a pack in the shop that costs a video: throws a Refusal if none was watched

 private:
  int64_t Left(const metagame::CompoundRateLimiter& limiter) const;
  void Use(const metagame::CompoundRateLimiter& limiter);
  json::Value RewardOf(metagame::MetagameAdPlacement placement);
  int64_t PayForLastMatch();

  Player& _player;
  Services& _services;
};

}  // namespace backend
