/*
 * Turns a bag's configuration into counts and draws them as small cards, for popups and tooltips.
 * The From functions differ in which prizes they count, but all yield the BagContentData that the
 * panel's Setup draws, leaving out kinds with a count of zero. Tickets aren't part of those
 * counts: AddTickets appends them, and as Setup clears the panel, it must run first. Ticket and
 * bag sprites come through promises and are put in place when they arrive.
 */
#include "ui/screens/rewards/bag_content.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "engine/ui/layout.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/model/rewards/metagame_bags_config.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tooltip_view.h"

namespace ui {

using metagame::ItemRarity;
using theme::Tone;

BagContentData BagContentData::FromBag(const metagame::BagConfig& bag, std::string_view tourId) {
  const metagame::MetagameBagPrizeDistribution& prizes = bag.PrizePerTour.at(tourId);
  // Wildcard counts are used only when the bag has no items at all. A bag with both goes through
  // the summary below and leaves IsWildcard false, so the panel lists cards.
  if (prizes.IsWildcard() && prizes.TotalItems() == 0)
    return {.CommonNumber = prizes.WildcardCommonCount,
            .RareNumber = prizes.WildcardRareCount,
            .EpicNumber = prizes.WildcardEpicCount,
            .UniqueNumber = prizes.WildcardCharacterCount,
            .StringAmount = prizes.WildcardStringCount,
            .IsWildcard = true};
  const metagame::BagSummary bagSummary = bag.GetSummary(tourId);
  // The summary may lack a rarity, which then counts as 0. CommonNumber stays 0 on this path, as
  // the panel reads it for wildcards only.
  const auto of = [&](ItemRarity rarity) {
    const auto found = bagSummary.TotalPerRarity.find(rarity);
    return found == bagSummary.TotalPerRarity.end() ? 0 : found->second;
  };
  return {.TotalLoot = bagSummary.TotalItems,
          .RareNumber = of(ItemRarity::RARE),
          .EpicNumber = of(ItemRarity::EPIC),
          .UniqueNumber = of(ItemRarity::UNIQUE),
          .StringAmount = bagSummary.TotalStrings};
}

// Gives a total without a split by rarity: 2 fixed, 3 random and 1 fixed random item make a
// TotalLoot of 6, which the panel shows as a single card.
BagContentData BagContentData::FromTutorialBag(const metagame::MetagameBagPrizeDistribution& bag) {
  return {.TotalLoot = bag.NumberOfFixedItems + bag.NumberOfRandomItems + bag.NumberOfFixedRandomItems};
}

BagContentData BagContentData::FromRegularBag(const metagame::MetagameBagPrizeDistribution& bag,
                                              const metagame::BagConfig& config) {
  // Boosters raise the total but not the base for the rarities: with 20 drawn items and 3 boosters
  // of both kinds together, TotalLoot is 23 while the rarity counts are worked out from 20.
  const int32_t drawn = bag.TotalItems();
  return {.TotalLoot = drawn + bag.NumberOfBoosters + bag.NumberOfFixedBoosters,
          .RareNumber = config.GetTotalItemsPerRarity(ItemRarity::RARE, drawn),
          .EpicNumber = config.GetTotalItemsPerRarity(ItemRarity::EPIC, drawn),
          .UniqueNumber = config.GetTotalItemsPerRarity(ItemRarity::UNIQUE, drawn),
          .StringAmount = bag.NumberOfStrings};
}

BagContentPanel& BagContentPanel::Create(theme::Parent parent, float width) {
  RectTransform& rect = RectTransform::Create("BagContentPanel", &parent.transform);
  rect.SetSize({width, 100});
  rect.FitContent(false, true);
  rect.GetObject().Add<Flow>(FlowStyle{.spacing = {14, 14}, .align = 0.5f});
  return rect.GetObject().Add<BagContentPanel>();
}

void BagContentPanel::Setup(const BagContentData& data) {
  for (core::Transform& item : GetTransform().Children()) item.GetObject().DestroyNow();
  const auto add = [&](const char* icon, const Tone& tone, std::string_view key, int32_t quantity) {
    if (quantity > 0) AddItem(icon, tone, key, "x" + core::FormatNumber(quantity, "N0"));
  };
  if (data.IsWildcard) {
    add("common_wildcard", Tone::Common, "rarity_common_name", data.CommonNumber);
    add("rare_wildcard", Tone::Rare, "rarity_rare_name", data.RareNumber);
    add("epic_wildcard", Tone::Epic, "rarity_epic_name", data.EpicNumber);
    add("blue_wildcard", Tone::Stamina, "prize_strings", data.StringAmount);
    add("unique_wildcard", Tone::Unique, "type_character_string", data.UniqueNumber);
    return;
  }
  add("card", Tone::Blue, "bag_content_cards", data.TotalLoot);
  add("card", Tone::Rare, "rarity_rare_name", data.RareNumber);
  add("card", Tone::Epic, "rarity_epic_name", data.EpicNumber);
  add("card", Tone::Unique, "type_character_string", data.UniqueNumber);
  add("string", Tone::Stamina, "prize_strings", data.StringAmount);
}

// Returns the picture rather than the card, so that AddTicketContent can swap its sprite later.
Image& BagContentPanel::AddItem(const char* icon, const Tone& tone, std::string_view nameKey,
                                const std::string& quantity) {
  // The width decides how many cards fit side by side: five with gaps of 14 take 5 * 162 + 4 * 14
  // = 866, within the 870 of the bag popup. In the tooltip's 656, three take 514 and a fourth
  // would need 690.
  const core::Vector2 size{162, 226};
  Image& item = theme::CreatePanel(*this, size, theme::CardSurface(tone));
  item.takesTouches = false;
  Image& picture = theme::Place(theme::CreateIcon(item, icon), {0, 38}, {112, 112});
  theme::Place(theme::CreateText(item, quantity, theme::Number(46)), {0, -42}, {154, 52});
  Text& name = theme::CreateText(item, "", theme::Caption(tone, 27));
  theme::Place(name, {0, -84}, {150, 36});
  Localizer::ApplyLocalization(&name, nameKey);
  return picture;
}

// Shows the general ticket icon at once and replaces it when the promise delivers; without a
// promise the icon stays. The connections are held in _loading for as long as the panel lives.
void BagContentPanel::AddTicketContent(int32_t quantity, const assets::SpritePromise& sprite) {
  Image& picture = AddItem("ticket", Tone::Orange, "bag_content_tickets", "+" + std::to_string(quantity));
  if (sprite)
    _loading.push_back(sprite->ApplyToCallback(
        [picture = core::Ref<Image>(&picture)](const std::shared_ptr<Sprite>& loaded) {
          // Setup may have destroyed the card while its sprite was loading, so the ref is checked
          // as well as the sprite.
          if (picture && loaded) picture->sprite = loaded;
        }));
}

void BagContentPanel::AddTickets(std::span<const metagame::BagItemPrize> tickets,
                                 const assets::ItemAssetsFactory& assets,
                                 const metagame::IPlayerTokensCache& tokensCache) {
  for (const metagame::BagItemPrize& ticket : tickets)
    if (ticket.Quantity > 0 && tokensCache.CheckTokenAvailability(ticket.Id))
      AddTicketContent(ticket.Quantity, assets.GetTicketSprite(ticket.Id, ticket.Quantity));
}

BagContentDescriptionView& BagContentDescriptionView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("Bag", &parent.transform);
  rect.SetSize({870, 330});
  rect.FitContent(false, true);
  rect.GetObject().Add<Column>(StackStyle{.spacing = 12, .stretch = true});
  auto& view = rect.GetObject().Add<BagContentDescriptionView>();
  RectTransform& picture = RectTransform::Create("Picture", &rect);
  picture.SetHints({.preferred = {870, 330}});
  theme::CreateIcon(picture, "glow", 440).color = theme::Tone::Blue.light;
  view._bagDescriptionImage = &theme::CreateIcon(picture, "bag", 330);
  view._bagDescriptionText = &theme::CreateText(rect, "", theme::Plain(theme::SoftInk, 40).Wrapped());
  view._bagDescriptionText->GetRect().SetHints({.flexible = {1, -1}});
  return view;
}

// A null promise leaves the current picture as it is. An empty key hides the text, so that it
// doesn't stay behind as a blank part.
void BagContentDescriptionView::Setup(const assets::SpritePromise& bagSprite,
                                      std::string_view bagDescriptionKey) {
  if (bagSprite)
    _loading = bagSprite->ApplyToCallback(
        [image = _bagDescriptionImage](const std::shared_ptr<Sprite>& loaded) { image->sprite = loaded; });
  _bagDescriptionText->GetObject().SetActive(!bagDescriptionKey.empty());
  if (!bagDescriptionKey.empty()) Localizer::ApplyLocalization(_bagDescriptionText.Get(), bagDescriptionKey);
}

// The content is 720 - 2 * 32 = 656 wide, which leaves a margin of 32 on both sides. The tour must
// have an entry in the bag's PrizePerTour, since both lookups go through at().
TooltipView& CreateTooltipBagContentView(theme::Parent explained, const metagame::BagConfig& bag,
                                         std::string_view tourId, int32_t maxNumberOfRerolls,
                                         const assets::ItemAssetsFactory& assets,
                                         const metagame::IPlayerTokensCache& tokensCache) {
  constexpr float width = 720, margin = 32;
  TooltipView& tooltip = TooltipView::Create(explained, width);
  if (maxNumberOfRerolls > 0)
    tooltip.Setup(Localizer::Localize("prize_rerolls_count", {"x" + std::to_string(maxNumberOfRerolls)}));
  auto& content = BagContentPanel::Create(tooltip.Bubble(), width - 2 * margin);
  // The bubble may already hold the reroll text, so the content is moved ahead of it.
  content.GetTransform().SetAsFirst();
  content.Setup(BagContentData::FromBag(bag, tourId));
  content.AddTickets(bag.PrizePerTour.at(tourId).Tickets, assets, tokensCache);
  return tooltip;
}

}  // namespace ui
