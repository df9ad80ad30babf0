#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/enumeration.h"
#include "metagame/model/rewards/pack_reward.h"
#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"

namespace ui {

// Unlocked: the player can claim the prize now. Ready: the level is reached, but an earlier prize of the same
// track must be claimed first.
ENUM(TrackPrizeState, int32_t, Locked, Ready, Claimed, Unlocked)
ENUM(TrackPrizeType, uint8_t, Chest, Skin, Item, HardCurrency, SoftCurrency, Booster, Ticket, GenericCard,
     SignatureMoveShard)

// A level of a reward track, with its free prize and that of the pro pass.
struct TrackItemData {
  metagame::PackReward FreeReward, PremiumReward;
  int32_t FreeRerolls = 0, PremiumRerolls = 0;  // rerolls that their bags allow
  TrackPrizeState FreeState = TrackPrizeState::Locked, PremiumState = TrackPrizeState::Locked;
  int32_t Tier = 0;
  int32_t Number = 0;  // as shown to players; 0: a bonus
  int32_t Index = 0;
};

// How a prize shows on a track.
struct TrackPrizeData {
  assets::SpritePromise Sprite;              // may be null
  std::shared_ptr<ui::Sprite> CurrencyIcon;  // beside the amount; may be null
  std::optional<LocalizedString> Title, Subtitle;
  TrackPrizeState State = TrackPrizeState::Locked;
  bool HasBigSprite = false;
  int32_t MaxNumberOfRerolls = 0;
  TrackPrizeType Type = TrackPrizeType::Chest;
  bool HasReward = true;
};

// Determines how the prizes of a reward track look. If a reward consists of several things, one represents
// all of them: bags come first, then outfits, cards, boosters, gems, coins and tickets.
class TrackPrizeDataFactory : public core::Object {
 public:
  explicit TrackPrizeDataFactory(const Services& services) : _services(services) {}

  TrackPrizeData Build(const TrackItemData& row, bool isPremium) const;
  TrackPrizeData Build(const metagame::PackReward& reward, TrackPrizeState state, int32_t rerolls) const;
  void PrepareRewardAssets(const metagame::PackReward& reward) const;  // starts downloading its art

 protected:
  // Override these for tracks with items of their own.
  virtual TrackPrizeType ResolveItemPrizeType(const std::string& itemId) const;
  virtual assets::SpritePromise ResolveItemSprite(const std::string& itemId, TrackPrizeType type) const;

 private:
  TrackPrizeData ChestPrizeData(const metagame::PackReward& reward) const;
  TrackPrizeData SkinPrizeData(const std::string& skinId) const;
  TrackPrizeData CardPrizeData(const metagame::BagItemPrize& item, TrackPrizeType type) const;
  TrackPrizeData TicketPrizeData(const metagame::BagItemPrize& ticket) const;

  const Services _services;
};

}  // namespace ui
