#pragma once

#include "engine/core/task.h"
#include "metagame/model/rewards/pack_reward.h"
#include "ui/screens/shop/shop_context.h"

namespace ui {

// Claims and shows what the shop gives for free, or for watching an ad.
class ShopRewards : public core::Object {
 public:
  explicit ShopRewards(const ShopRef& shop) : _shop(shop) {}

  void ClaimGift(const std::string& dealId, core::Vector2 position) { Claim(dealId, position).Forget(); }
  void ClaimAdPack(const std::string& dealId, core::Vector2 position) { Watch(dealId, position).Forget(); }

 private:
  core::Task<> Watch(std::string dealId, core::Vector2 position);
  core::Task<> Claim(std::string dealId, core::Vector2 position);
  core::Task<> OpenBag(std::string dealId, metagame::PackReward gift, core::Vector2 position);
  core::Task<> ShowGift(metagame::PackReward gift, core::Vector2 position);
  // Returns false if the deal is gone, and tells the player so.
  bool WarnIfUnavailable(const std::string& dealId) const;

  const ShopRef _shop;
};

}  // namespace ui
