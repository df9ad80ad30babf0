#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/color.h"
#include "metagame/model/items/metagame_item_info.h"

namespace assets {

struct NamedSprite {
  std::string Name, SpriteAddress;
};

// How a pack in the shop looks. The record's name is the pack's id.
struct MetagameShopCell {
  std::string NameKey, SpriteAddress;
};

struct CardRarityAsset {
  metagame::ItemRarity Rarity = metagame::ItemRarity::COMMON;
  std::string NameKey, SpriteAddress;
};

// The button of a login provider that has its own look.
struct ProviderAsset {
  std::string Id;  // the provider's name
  std::string IconAddress;
  std::string SignInTextKey, SignOutTextKey;  // the first while the player isn't signed in
  core::Color SignInBackgroundColor, SignInTextColor, SignOutBackgroundColor, SignOutTextColor;
};

// Lists in the built-in bundle BundleViewObjects, which has one record of each type.
struct SeasonTierAssetsCollection {
  std::vector<std::string> TierAssetsAddress;  // by tier
};
struct CardRarityAssetsCollection {
  std::vector<CardRarityAsset> SingleCard, MultipleCards;
};
struct ProviderAssetCollection {
  std::vector<ProviderAsset> ProviderList;
};
struct ClubsAssets {
  std::vector<NamedSprite> Badges, CountryBadges, BadgeBackgrounds;
  NamedSprite BadgeWhiteBackground;
};

// The small pictures for seasons, rarities, clubs, titles, currencies, packs of the shop and login providers.
class FeatureAssets : public core::Object {
 public:
  using Sprite = std::shared_ptr<ui::Sprite>;

  explicit FeatureAssets(std::shared_ptr<IAssetBundleLibrary> library);  // built-in bundles must be loaded

  Sprite GetTierBadge(int32_t tier) const;  // unknown later tiers look like the last
  // Returns null if there is none.
  const CardRarityAsset* GetCardRarityAsset(metagame::ItemRarity rarity, int32_t quantity) const;
  // Returns null for packs that no bundle describes.
  std::shared_ptr<const MetagameShopCell> GetShopCell(std::string_view packId) const;
  Sprite GetShopCellSprite(std::string_view packId) const;
  const ProviderAsset& GetProviderAsset(std::string_view providerId) const;  // throws if there is none
  const ClubsAssets& ClubBadges() const { return *_clubs; }
  // Makes clubs' badges use these lists. Unknown icons and backgrounds look like the first ones.
  void SetupBadges() const;
  SpritePromise GetTitleAsset();  // the same for all titles
  SpritePromise GetSurpriseAsset();
  // The picture of the largest pack in the shop that `value` reaches.
  static Sprite GetCoinsSprite(int32_t value);
  static Sprite GetGemsSprite(int32_t value);
  using Packs = std::map<std::string, int32_t>;  // amounts by pack id
  void SetupCurrencies(const Packs& gems, const Packs& coins) const;

 private:
  using Piles = std::map<int32_t, std::string>;  // pictures by the smallest amount that they show
  static inline Piles _gems{{0, "gem"}, {10, "gems"}, {100, "gem_pile"}, {1000, "gem_chest"}};
  static inline Piles _coins{{0, "coin"}, {100, "coins"}, {1000, "coin_pile"}, {20000, "coin_chest"}};
  static Sprite GetPile(const Piles& piles, int32_t value);

  const std::shared_ptr<IAssetBundleLibrary> _library;
  std::shared_ptr<const SeasonTierAssetsCollection> _tiers;
  std::shared_ptr<const CardRarityAssetsCollection> _rarities;
  std::shared_ptr<const ProviderAssetCollection> _providers;
  std::shared_ptr<const ClubsAssets> _clubs;
  SpritePromise _titleIcon, _surpriseIcon;
};

}  // namespace assets
