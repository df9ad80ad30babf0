/*
 * Builds the two popups that show a wildcard with its amount and a button. Both look up the kind
 * of the wildcard, create the view in that kind's tone, read the amount from the booster cache,
 * fill in the texts and hand the view to the same controller. The amount is read once, so an open
 * popup doesn't follow later changes. A click on the button closes the popup first and raises Used
 * afterwards.
 */
#include "ui/screens/consumables/wildcard_popups.h"

#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

using metagame::ItemRarity;
using theme::Tone;

// Finds the kind by a search through a short table. The result is a reference into that static
// table, so callers may keep it.
const WildcardKind& WildcardKind::Of(std::string_view boosterId) {
  using Ids = metagame::MetagameBoostersConfig;
  // The last entry is also the answer for unknown ids, so new kinds have to go above it.
  static const WildcardKind kinds[] = {
      {Ids::kWildcardCommonId, ItemRarity::COMMON, "rarity_common_name", Tone::Common},
      {Ids::kWildcardRareId, ItemRarity::RARE, "rarity_rare_name", Tone::Rare},
      {Ids::kWildcardEpicId, ItemRarity::EPIC, "rarity_epic_name", Tone::Epic},
      {Ids::kWildcardCharacterId, ItemRarity::UNIQUE, "champion_badge_class_name_champion", Tone::Unique},
      {Ids::kWildcardStringId, ItemRarity::UNKNOWN, "card_string", Tone::Stamina},
      {Ids::kSMShardWildId, ItemRarity::UNKNOWN, "", Tone::Violet},
  };
  const auto found = std::ranges::find(kinds, boosterId, &WildcardKind::BoosterId);
  return found == std::end(kinds) ? std::end(kinds)[-1] : *found;
}

// The config is asked by the name of the rarity. Kinds without a rarity, such as the string
// wildcard, return before that with 0, and so do ids that aren't in the table.
int32_t GetWildcardInventoryCap(const Services& services, std::string_view boosterId) {
  const ItemRarity rarity = WildcardKind::Of(boosterId).Rarity;
  if (rarity == ItemRarity::UNKNOWN) return 0;
  return services->Configuration->RemoteConfiguration().WildcardsConfiguration.GetCap(core::Name(rarity));
}

// The title is created empty, and both callers set it afterwards. Without art the picture stays
// blank.
WildcardPopupView& WildcardPopupView::Create(std::string name, const assets::SpritePromise& art,
                                             const Tone& tone) {
  auto& view = PopupView::Create<WildcardPopupView>(std::move(name), "");
  Image& stage = theme::CreateStage(view.Panel(), {873, 440}, theme::CardSurface(tone));
  view._stage = &stage;
  view._tone = tone;
  theme::Place(theme::CreateIcon(stage, "glow"), {}, {700, 700});
  Image& picture = theme::Place(theme::CreateIcon(stage, ""), {0, 20}, {290, 290});
  // The picture owns the subscription, because the callback writes to the picture and must not
  // outlive it.
  if (art) picture.Own(art->ApplyToCallback([&picture](const auto& sprite) { picture.sprite = sprite; }));
  return view;
}

// Adds new widgets at each call, so it is meant to be called once for a view. Uses the tone that
// Create has stored.
void WildcardPopupView::SetupWildcard(std::string_view rarityKey, std::string_view amount) {
  if (!rarityKey.empty()) {
    Image& rarity = theme::Pin(theme::CreatePill(*_stage, "", _tone), {0, 1}, {150, -56}, {250, 66});
    Localizer::ApplyLocalization(&theme::CaptionOf(rarity), rarityKey);
  }
  Text& count = theme::CreateText(*_stage, amount, theme::Number(76));
  // Stretched along the stage's lower edge: 20 free on both sides of the 873 leaves a width of
  // 833, and the offsets 10 and 110 make it 100 high.
  count.GetRect().SetAnchors({0, 0}, {1, 0});
  count.GetRect().SetOffsets({20, 10}, {-20, 110});
}

void WildcardPopupView::SetupCopy(std::string_view descriptionKey, std::string_view ctaKey) {
  AddText(descriptionKey);
  // The button raises UseClicked whatever its caption is, so Used also follows a click on
  // "button_got_it".
  AddButton("Use", ctaKey, UseClicked, theme::ButtonStyle::Green);
}

WildcardPopupViewController::WildcardPopupViewController(WildcardPopupView& view)
    : PopupViewController(view) {
  view.UseClicked.Add<&WildcardPopupViewController::OnUse>(this);
}

void WildcardPopupViewController::OnUse() {
  // The reference is tested because the controller may be gone once the popup has closed.
  Close([self = core::Ref<WildcardPopupViewController>(this)] {
    if (self) self->Used();
  });
}

std::shared_ptr<WildcardPopupViewController> CreateWildcardDetailPopupViewController(
    const Services& services, const std::string& boosterId, WildcardCtaKind kind) {
  const WildcardKind& wildcard = WildcardKind::Of(boosterId);
  auto& view = WildcardPopupView::Create(
      "WildcardDetailPopupView", services->ItemAssets->GetBoosterSprite(boosterId, false), wildcard.Tone);
  view.SetTitle(services->ItemAssets->GetItemName(boosterId));
  view.CloseOnBackgroundTouch();
  const int32_t quantity = (*services->Caches->PlayerBoosterInventoryCache)[boosterId].Quantity;
  view.SetupWildcard(wildcard.RarityKey,
                     FormatWildcardCap(quantity, GetWildcardInventoryCap(services, boosterId), ""));
  // Only these two kinds get the caption for using the wildcard. The others get one that just
  // confirms.
  const bool canUse = kind == WildcardCtaKind::UpgradeListing || kind == WildcardCtaKind::StringExchange;
  view.SetupCopy(
      kind == WildcardCtaKind::Shards ? "wildcards_popup_shards_description" : "wildcards_popup_description",
      canUse ? "wildcards_popup_use" : "button_got_it");
  return core::Make<WildcardPopupViewController>(view);
}

// Differs from the detail popup in its fixed title and texts, and in that it doesn't turn on
// closing by a touch on the background.
std::shared_ptr<WildcardPopupViewController> CreateUseWildcardsPopupViewController(
    const Services& services, const std::string& boosterId) {
  const WildcardKind& wildcard = WildcardKind::Of(boosterId);
  auto& view = WildcardPopupView::Create(
      "UseWildcardsPopupView", services->ItemAssets->GetBoosterSprite(boosterId, false), wildcard.Tone);
  view.SetTitle(Localizer::Localize("use_wildcards_popup_title"));
  const int32_t quantity = (*services->Caches->PlayerBoosterInventoryCache)[boosterId].Quantity;
  view.SetupWildcard(wildcard.RarityKey,
                     FormatWildcardCap(quantity, GetWildcardInventoryCap(services, boosterId), ""));
  view.SetupCopy("use_wildcards_popup_description", "wildcards_popup_use");
  return core::Make<WildcardPopupViewController>(view);
}

}  // namespace ui
