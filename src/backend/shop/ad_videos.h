#pragma once

#include "backend/services.h"
#include "metagame/model/shop/metagame_ads_config.h"

namespace backend {

// The videos that a player watches for rewards. Nobody can check whether he did, but each counts once, and there are only
// so many: ads.json says how many in how much time, daily_quests.json those for another quest.
class AdVideos {
 public:
  AdVideos(Player& player, Services& services) : _player(player), _services(services) {}

  json::Value Remaining() const;  // by placement; one that isn't there is never offered
  // What the video gives, with what remains. Refusal when there are no more, or it has counted already.
  json::Value Watch(const std::string& placement, const std::string& impressionId);
  json::Value SpeedUpBag(int32_t index, const std::string& impressionId);
  void CountOnce(const std::string& impressionId);
  void TakePack();  // of the shop's, for which he has watched one: Refusal if he hasn't

 private:
  int64_t Left(const metagame::CompoundRateLimiter& limiter) const;
  void Use(const metagame::CompoundRateLimiter& limiter);
  json::Value RewardOf(metagame::MetagameAdPlacement placement);
  int64_t PayForLastMatch();

  Player& _player;
  Services& _services;
};

}  // namespace backend
