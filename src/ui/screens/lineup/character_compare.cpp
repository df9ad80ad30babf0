/*
 * Builds a popup that sets two champions side by side, with a portrait each and one row for each
 * attribute they are compared by. `Setup` works out both the current and the highest values once
 * and stores the levels in `_sides`. Holding the button at the bottom then merely switches between
 * the two sets through `ShowMaxStats`, without asking the inventory again.
 */
#include "ui/screens/lineup/character_compare.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/cards/card_widgets.h"
#include "ui/cards/compare_views.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/hold_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/champion_card.h"
#include "ui/screens/common/character_picture.h"

namespace ui {

constexpr float kSideWidth = 428;

CharacterButtonView& CharacterButtonView::Create(theme::Parent parent, const Services& services,
                                                 const std::string& characterId) {
  const assets::ItemAssetsFactory& assets = *services->ItemAssets;
  const assets::CharacterItemAsset& character = assets.GetCharacterItemAsset(characterId);
  // Upgrades are looked up under the primary form, while the picture, name and play style come
  // from the form that was passed in.
  const std::string firstForm(services->Configs->ItemsConfig->ResolvePrimary(characterId));
  const bool canUpgrade = services->Caches->PlayerInventoryCache->IsUpgradeAvailable(firstForm);
  Image& card = theme::CreatePanel(parent, {kSideWidth, 400},
                                   Surface(ChampionFill(character), 32)
                                       .Border(6, canUpgrade ? theme::Tone::Green.light : core::Color::White)
                                       .Shadow(12, 8));
  card.takesTouches = false;
  auto& picture = CharacterPicture::Create(card, {kSideWidth - 40, 330}, CharacterPicture::Bust);
  theme::Pin(picture, {0.5f, 1}, {0, -171}, {kSideWidth - 40, 330});
  picture.Setup(assets.GetLook(std::array{characterId}, {}), /*forceLookAt=*/true);
  Image& strip = theme::CreatePanel(card, {}, Surface(theme::Night.WithAlpha(0.72f)).Round(0, 26));
  strip.takesTouches = false;
  strip.GetRect().SetAnchors({0, 0}, {1, 0});
  strip.GetRect().SetOffsets({6, 6}, {-6, 118});
  auto& view = card.GetObject().Add<CharacterButtonView>();
  // The name is kept because `ShowLevel` rebuilds the whole label from it. The label stays empty
  // until that is called.
  view._name = assets.GetItemName(characterId);
  view._label = &theme::CreateText(strip, "");
  view._label->GetRect().Fill(12, 48, 12, 4);
  CreateLocalizedText(strip, character.CharacterPlayStyleKey, theme::Strong(theme::Pale, 32))
      .GetRect()
      .Fill(12, 8, 12, 62);
  return view;
}

void CharacterButtonView::ShowLevel(int32_t level, bool isMax) {
  theme::Dress(*_label, theme::Strong(isMax ? theme::PaleGold : core::Color::White, 42));
  const std::string text =
      _name.Text + " <size=80%>" + Localizer::Localize("level_small_label", {level}).Text + "</size>";
  // The joined text carries the language of the name, so the label is treated like the name alone
  // would be.
  Localizer::ApplyLocalization(_label.Get(), LocalizedString(text, _name.Language));
}

CharacterCompareView& CharacterCompareView::Create() {
  auto& view = PopupView::Create<CharacterCompareView>("CharacterCompareView", "compare_champions_title");
  view.Panel().GetObject().Get<Column>()->SetStyle(
      {.spacing = 14, .padding = {30, 40, 30, HeaderHeight + 32}});
  return view;
}

// Both champions must be in the player's inventory, as their entries are dereferenced unchecked.
// Rows are appended to the panel and to `_attributes`, so this is meant to run once for each view.
void CharacterCompareView::Setup(const Services& services, const std::string& playerId,
                                 const std::string& opponentId) {
  RectTransform& row = RectTransform::Create("Champions", &Panel());
  row.GetObject().Add<Row>(StackStyle{.spacing = 28});
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  std::array<std::pair<ItemAttributes, ItemAttributes>, 2> attributes;  // now, and at the highest level
  for (size_t i = 0; const std::string& id : {playerId, opponentId}) {
    // The two forms of a champion share one level, stored under the primary form. Attributes are
    // read from the form itself at that level, so a secondary form is compared with its own
    // values.
    const metagame::ItemConfig &item = items.GetItemConfig(items.ResolvePrimary(id)),
                               &form = items.GetItemConfig(id);
    const int32_t level = services->Caches->PlayerInventoryCache->GetPlayerItemInfo(item.Id)->Level;
    const auto at = [&](int32_t level) {
      return services->ItemAttributeFactory->GetItemRelevantAttributes(form, level);
    };
    attributes[i] = {at(level), at(item.GetMaxLevel())};
    // `i` moves on only here, after `attributes[i]` has been filled. The attributes above use the
    // raw level, whereas the portraits get the display levels.
    _sides[i++] = {&CharacterButtonView::Create(row, services, id), item.GetDisplayLevel(level),
                   item.GetDisplayMaxLevel()};
  }
  const auto& [player, opponent] = attributes;
  // Rows pair the attributes by position, so both champions need them in the same order. With 6 on
  // one side and 5 on the other, 5 rows appear. The list for the highest level must be at least as
  // long as the current one, since the same index reads both.
  for (size_t i = 0; i < std::min(player.first.size(), opponent.first.size()); ++i) {
    auto& attribute = AttributeCompareView::Create(Panel(), CompareLook::Dark);
    attribute.GetObject().Get<Image>()->surface = Surface(AttributePanel).Round(24);
    attribute.ResetAttributes(player.first[i]);
    for (const auto& [side, values] :
         {std::pair(CompareSide::Player, &player), std::pair(CompareSide::Opponent, &opponent)}) {
      attribute.SetupAttribute(side, values->first[i]);
      attribute.SetupFullAttribute(side, values->second[i]);
    }
    attribute.SetupTooltip(GetTransform());
    _attributes.push_back(&attribute);
  }

  auto& seeMaxStats = HoldButton::Create(Panel(), "SeeMaxStats", {440, 84});
  // The caption names the higher of the two limits: with 15 and 13 it says 15. Each portrait still
  // shows its own limit while the button is held.
  Localizer::ApplyLocalization(&theme::CaptionOf(seeMaxStats), "level_max_label",
                               {std::max(_sides[0].MaxLevel, _sides[1].MaxLevel)});
  seeMaxStats.Held.Add<&CharacterCompareView::ShowMaxStats>(this);
  // Also writes the names and levels for the first time, as the portraits are created with empty
  // labels.
  ShowMaxStats(false);
}

void CharacterCompareView::ShowMaxStats(bool shown) {
  for (const Side& side : _sides) side.Button->ShowLevel(shown ? side.MaxLevel : side.Level, shown);
  for (const auto& attribute : _attributes) attribute->SetMaxStatsVisible(shown);
}

std::shared_ptr<PopupViewController<CharacterCompareView>> CreateCharacterCompareViewController(
    const Services& services, const std::string& playerId, const std::string& opponentId) {
  const auto popup = core::Make<PopupViewController<CharacterCompareView>>(CharacterCompareView::Create());
  popup->TView().Setup(services, playerId, opponentId);
  return popup;
}

}  // namespace ui
