/*
 * Finds small pictures by tier, rarity, provider, pack or amount. The constructor reads four lists
 * from the built-in view bundle once, and most lookups then search them in memory, while shop
 * cells are read from the bundle at each call. The title and surprise icons are promises made on
 * first request and kept for later callers. SetupBadges hands the club lists to the badge view as
 * a callback. The coin and gem piles are static, so SetupCurrencies changes them for the whole
 * program, not just for one object.
 */
#include "assets/factories/feature_assets.h"

#include "metagame/model/clubs/club_badge.h"
#include "ui/kit/club_badge_view.h"

// The quoted names are those in the bundle's records and may differ from the members they fill:
// cellName fills NameKey. Renaming a member is harmless, but a quoted name has to match the data.
FIELDS(assets::NamedSprite, {"name", &R::Name}, {"spriteAddress", &R::SpriteAddress})
FIELDS(assets::MetagameShopCell, {"cellName", &R::NameKey}, {"cellImageAddress", &R::SpriteAddress})
FIELDS(assets::CardRarityAsset, {"rarity", &R::Rarity}, {"nameKey", &R::NameKey},
       {"spriteAddress", &R::SpriteAddress})
FIELDS(assets::SeasonTierAssetsCollection, {"_tierAssetsAddress", &R::TierAssetsAddress})
FIELDS(assets::CardRarityAssetsCollection, {"singleCard", &R::SingleCard},
       {"multipleCards", &R::MultipleCards})
FIELDS(assets::ProviderAsset, {"id", &R::Id}, {"iconAddress", &R::IconAddress},
       {"signInTextKey", &R::SignInTextKey}, {"signOutTextKey", &R::SignOutTextKey},
       {"signInBackgroundColor", &R::SignInBackgroundColor}, {"signInTextColor", &R::SignInTextColor},
       {"signOutBackgroundColor", &R::SignOutBackgroundColor}, {"signOutTextColor", &R::SignOutTextColor})
FIELDS(assets::ProviderAssetCollection, {"_providerList", &R::ProviderList})
FIELDS(assets::ClubsAssets, {"badges", &R::Badges}, {"countryBadges", &R::CountryBadges},
       {"badgeBackgrounds", &R::BadgeBackgrounds}, {"badgeWhiteBackground", &R::BadgeWhiteBackground})

namespace assets {

namespace {

// Returns an empty list if the operators or the build left it out.
template <class T>
std::shared_ptr<const T> LoadList(AssetBundleWrapper& views, std::string_view name) {
  // The result is never null, so the other methods use the lists without a check.
  const auto found = views.LoadAsset<T>(name);
  return found ? found : std::make_shared<const T>();
}

// Searches the lists in order, and the first match wins. The fallback looks only at the first
// list, so there must be at least one, and its first entry is the one for unknown names. If that
// list is empty, the address is empty too.
std::string AddressOf(std::string_view name, std::initializer_list<std::span<const NamedSprite>> lists) {
  for (const auto& list : lists)
    if (const auto found = std::ranges::find(list, name, &NamedSprite::Name); found != list.end())
      return found->SpriteAddress;
  const auto& first = *lists.begin();
  return first.empty() ? "" : first.front().SpriteAddress;
}

}  // namespace

FeatureAssets::FeatureAssets(std::shared_ptr<IAssetBundleLibrary> library) : _library(std::move(library)) {
  const auto views = _library->BundleViewObjects();
  _tiers = LoadList<SeasonTierAssetsCollection>(*views, "SeasonTierAssetsCollection");
  _rarities = LoadList<CardRarityAssetsCollection>(*views, "CardRarityAssetsCollection");
  _providers = LoadList<ProviderAssetCollection>(*views, "ProviderAssetCollection");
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
  // With five names, tier 7 gives index 4 and tier -1 gives 0. The empty list has to be handled
  // before, as size() - 1 would wrap around.
  return ui::Sprites::Find(names[std::clamp<size_t>(std::max(tier, 0), 0, names.size() - 1)]);
}

const CardRarityAsset* FeatureAssets::GetCardRarityAsset(metagame::ItemRarity rarity,
                                                         int32_t quantity) const {
  // Zero and negative quantities count as a single card.
  const auto& assets = quantity < 2 ? _rarities->SingleCard : _rarities->MultipleCards;
  const auto found = std::ranges::find(assets, rarity, &CardRarityAsset::Rarity);
  // Points into the list that _rarities holds, so callers must not keep it longer than this
  // object.
  return found == assets.end() ? nullptr : &*found;
}

const ProviderAsset& FeatureAssets::GetProviderAsset(std::string_view providerId) const {
  const auto found = std::ranges::find(_providers->ProviderList, providerId, &ProviderAsset::Id);
  if (found == _providers->ProviderList.end())
    throw core::Argument("no look for the login provider " + std::string(providerId));
  return *found;
}

void FeatureAssets::SetupBadges() const {
  // The callback holds its own reference to the lists and so still works after this object is
  // gone.
  ui::ClubBadgeAndNameView::ProvideBadges([clubs = _clubs](std::string_view text) {
    const metagame::ClubBadge badge(text);
    const std::string icon = AddressOf(badge.badgeIconName, {clubs->Badges, clubs->CountryBadges}),
                      background = AddressOf(badge.background, {clubs->BadgeBackgrounds,
                                                                std::span(&clubs->BadgeWhiteBackground, 1)});
    return ui::Sprites::Find(background + "_" + icon);  // one picture shows both
  });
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

FeatureAssets::Sprite FeatureAssets::GetPile(const Piles& piles, int32_t value) {
  // Finds the first pile above the value and steps back by one: 150 coins with the initial piles
  // find 1000 and step back to 100. A value below the smallest pile takes that pile, which matters
  // once shop packs have replaced the entry for 0. The map must not be empty.
  const auto next = piles.upper_bound(value);
  return ui::Sprites::Find((next == piles.begin() ? next : std::prev(next))->second);
}
FeatureAssets::Sprite FeatureAssets::GetCoinsSprite(int32_t value) { return GetPile(_coins, value); }
FeatureAssets::Sprite FeatureAssets::GetGemsSprite(int32_t value) { return GetPile(_gems, value); }

void FeatureAssets::SetupCurrencies(const Packs& gems, const Packs& coins) const {
  for (const auto& [packs, piles] : {std::pair(&gems, &_gems), std::pair(&coins, &_coins)}) {
    Piles found;
    for (const auto& [id, amount] : *packs)
      if (const auto cell = GetShopCell(id)) found[amount] = cell->SpriteAddress;
    // Keeps the earlier piles if no pack has a cell, since GetPile needs at least one entry.
    if (!found.empty()) *piles = std::move(found);
  }
}

}  // namespace assets
