#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/color.h"
#include "metagame/model/items/metagame_item_info.h"

namespace assets {

struct NamedSprite {
  std::string Name, SpriteAddress;
};

// A pack of the shop, by its id.
struct MetagameShopCell {
  std::string NameKey, SpriteAddress;
};

struct CardRarityAsset {
  metagame::ItemRarity Rarity = metagame::ItemRarity::COMMON;
  std::string NameKey, SpriteAddress;
};

// The button of a login provider that wants a look of its own.
struct ProviderAsset {
  std::string Id;  // the provider's name
  std::string IconAddress;
  std::string SignInTextKey, SignOutTextKey;  // the first while nobody is signed in
  core::Color SignInBackgroundColor, SignInTextColor, SignOutBackgroundColor, SignOutTextColor;
};

// Lists of the program's views, of which there is one each.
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

// What small pictures stand for seasons, rarities, clubs, titles, currencies, packs of the shop and login providers.
class FeatureAssets : public core::Object {
 public:
  using Sprite = std::shared_ptr<ui::Sprite>;

  explicit FeatureAssets(std::shared_ptr<IAssetBundleLibrary> library);  // whose built-in bundles are loaded

  Sprite GetTierBadge(int32_t tier) const;  // later ones than it knows look like the last
  // Null when there is none.
  const CardRarityAsset* GetCardRarityAsset(metagame::ItemRarity rarity, int32_t quantity) const;
  // Null for a pack of which no bundle says anything.
  std::shared_ptr<const MetagameShopCell> GetShopCell(std::string_view packId) const;
  Sprite GetShopCellSprite(std::string_view packId) const;
  const ProviderAsset& GetProviderAsset(std::string_view providerId) const;  // an error if it has none
  const ClubsAssets& ClubBadges() const { return *_clubs; }
  // From now on clubs' badges look as these lists say. An unknown icon or background is the first one.
  void SetupBadges() const;
  SpritePromise GetTitleAsset();  // all titles have the same
  SpritePromise GetSurpriseAsset();
  // As in the largest pack of the shop that they reach.
  static Sprite GetCoinsSprite(int32_t value);
  static Sprite GetGemsSprite(int32_t value);
  using Packs = std::map<std::string, int32_t>;  // how much is in them, by id
  void SetupCurrencies(const Packs& gems, const Packs& coins) const;

 private:
  using Piles = std::map<int32_t, std::string>;  // pictures, by the amount from which on they show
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
