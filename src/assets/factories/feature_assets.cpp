#include "assets/factories/feature_assets.h"

FIELDS(assets::NamedSprite, {"name", &R::Name}, {"spriteAddress", &R::SpriteAddress})
FIELDS(assets::MetagameShopCell, {"cellName", &R::NameKey}, {"cellImageAddress", &R::SpriteAddress})
FIELDS(assets::CardRarityAsset, {"rarity", &R::Rarity}, {"nameKey", &R::NameKey},
       {"spriteAddress", &R::SpriteAddress})
FIELDS(assets::SeasonTierAssetsCollection, {"_tierAssetsAddress", &R::TierAssetsAddress})
FIELDS(assets::CardRarityAssetsCollection, {"singleCard", &R::SingleCard},
       {"multipleCards", &R::MultipleCards})
FIELDS(assets::ClubsAssets, {"badges", &R::Badges}, {"countryBadges", &R::CountryBadges},
       {"badgeBackgrounds", &R::BadgeBackgrounds}, {"badgeWhiteBackground", &R::BadgeWhiteBackground})

namespace assets {

namespace {

// One that operators or a build left out shows as an empty list.
template <class T>
std::shared_ptr<const T> LoadList(AssetBundleWrapper& views, std::string_view name) {
  const auto found = views.LoadAsset<T>(name);
  return found ? found : std::make_shared<const T>();
}

FeatureAssets::Sprite Find(std::string_view name, std::initializer_list<std::span<const NamedSprite>> lists) {
  for (const auto& list : lists)
    if (const auto found = std::ranges::find(list, name, &NamedSprite::Name); found != list.end())
      return ui::Sprites::Find(found->SpriteAddress);
  const auto& first = *lists.begin();
  return first.empty() ? nullptr : ui::Sprites::Find(first.front().SpriteAddress);
}

}  // namespace

FeatureAssets::FeatureAssets(std::shared_ptr<IAssetBundleLibrary> library) : _library(std::move(library)) {
  const auto views = _library->BundleViewObjects();
  _tiers = LoadList<SeasonTierAssetsCollection>(*views, "SeasonTierAssetsCollection");
  _rarities = LoadList<CardRarityAssetsCollection>(*views, "CardRarityAssetsCollection");
  _clubs = LoadList<ClubsAssets>(*views, "ClubsAssetsFactory");
}

std::shared_ptr<const MetagameShopCell> FeatureAssets::GetShopCell(std::string_view packId) const {
  return _library->BundleViewObjects()->LoadAsset<MetagameShopCell>(packId);
}

FeatureAssets::Sprite FeatureAssets::GetShopCellSprite(std::string_view packId) const {
  const auto cell = GetShopCell(packId);
  return cell ? ui::Sprites::Find(cell->SpriteAddress) : nullptr;
}

FeatureAssets::Sprite FeatureAssets::GetTierBadge(int32_t tier) const {
  const auto& names = _tiers->TierAssetsAddress;
  if (names.empty()) return nullptr;
  return ui::Sprites::Find(names[std::clamp<size_t>(std::max(tier, 0), 0, names.size() - 1)]);
}

const CardRarityAsset* FeatureAssets::GetCardRarityAsset(metagame::ItemRarity rarity,
                                                         int32_t quantity) const {
  const auto& assets = quantity < 2 ? _rarities->SingleCard : _rarities->MultipleCards;
  const auto found = std::ranges::find(assets, rarity, &CardRarityAsset::Rarity);
  return found == assets.end() ? nullptr : &*found;
}

FeatureAssets::Sprite FeatureAssets::GetBadgeIconSprite(std::string_view badgeIconName) const {
  return Find(badgeIconName, {_clubs->Badges, _clubs->CountryBadges});
}
FeatureAssets::Sprite FeatureAssets::GetBadgeBackgroundSprite(std::string_view background) const {
  return Find(background, {_clubs->BadgeBackgrounds, std::span(&_clubs->BadgeWhiteBackground, 1)});
}

SpritePromise FeatureAssets::GetTitleAsset() {
  if (!_titleIcon)
    _titleIcon =
        AssetPromise<ui::Sprite>::Download(_library, "titleassetbundle.unity3d", "TitleIcon", "crown");
  return _titleIcon;
}

SpritePromise FeatureAssets::GetSurpriseAsset() {
  if (!_surpriseIcon)
    _surpriseIcon = AssetPromise<ui::Sprite>::Download(_library, "surpriserewardsassetbundle.unity3d",
                                                       "SurpriseRewardIcon", "gift");
  return _surpriseIcon;
}

FeatureAssets::Sprite FeatureAssets::GetCoinsSprite(int32_t value) {
  return ui::Sprites::Find(value < 100     ? "coin"
                           : value < 1000  ? "coins"
                           : value < 20000 ? "coin_pile"
                                           : "coin_chest");
}
FeatureAssets::Sprite FeatureAssets::GetGemsSprite(int32_t value) {
  return ui::Sprites::Find(value < 10     ? "gem"
                           : value < 100  ? "gems"
                           : value < 1000 ? "gem_pile"
                                          : "gem_chest");
}

}  // namespace assets
