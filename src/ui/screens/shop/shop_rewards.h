#pragma once

#include "engine/core/task.h"
#include "metagame/model/rewards/pack_reward.h"
#include "ui/screens/shop/shop_context.h"

namespace ui {

// What the shop gives for nothing, or for watching an ad, and how the player sees it.
class ShopRewards : public core::Object {
 public:
  explicit ShopRewards(const ShopRef& shop) : _shop(shop) {}

  void ClaimGift(const std::string& dealId, core::Vector2 position) { Claim(dealId, position).Forget(); }
  void ClaimAdPack(const std::string& dealId, core::Vector2 position) { Watch(dealId, position).Forget(); }

 private:
  core::Task<> Watch(std::string dealId, core::Vector2 position);
  core::Task<> Claim(std::string dealId, core::Vector2 position);
  core::Task<> OpenBag(std::string dealId, metagame::PackReward gift, core::Vector2 position);
  core::Task<> ShowRest(metagame::PackReward gift, core::Vector2 position);
  bool IsLeft(const std::string& dealId) const;  // or he hears that it is gone

  const ShopRef _shop;
};

}  // namespace ui
