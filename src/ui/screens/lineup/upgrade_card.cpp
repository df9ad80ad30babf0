#include "ui/screens/lineup/upgrade_card.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/cards/attribute_views.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/hold_button.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/common/wallet.h"

namespace ui {

constexpr core::Vector2 kLargeCard{430, 575};  // beside many attributes

UpgradeCardView& UpgradeCardView::Create() {
  auto& view = PopupView::Create<UpgradeCardView>("UpgradeCardView", "");
  view.Panel().GetObject().Get<Column>()->SetStyle(
      {.spacing = 40, .padding = {48, 44, 46, HeaderHeight + 28}});

  RectTransform& row = RectTransform::Create("Card", &view.Panel());
  row.GetObject().Add<Row>(StackStyle{.spacing = 32, .across = 1});
  RectTransform& card = RectTransform::Create("left", &row);
  card.GetObject().Add<Column>(StackStyle{.spacing = 20});
  view._cardCellView = &ItemCardView::Create(card);
  view._seeMaxStats = &HoldButton::Create(card, "SeeMaxStats", {335, 76});
  view._seeMaxStats->Held.Add<&UpgradeCardView::ShowMaxStats>(&view);
  view._attributeHolder = &RectTransform::Create("Attributes", &row);
  view._attributeHolder->GetObject().Add<Column>(StackStyle{.spacing = 10});

  Image& upgrades = theme::CreatePill(view.Panel(), "", theme::Tone::Green);
  upgrades.GetObject().name = "AvailableUpgrades";
  upgrades.GetRect().SetSize({700, 64});
  view._availableUpgrades = &theme::CaptionOf(upgrades);

  view._buttons = &UpgradeButtons::Create(view.Panel(), view.Panel(), {-60, 200});
  view._equipButton = &CreateTextButton(*view._buttons, "Equip", "card_equip_button");
  theme::RectOf(*view._equipButton).SetSize({300, theme::ButtonHeight});
  view._equipButton->Clicked.Add<&UpgradeCardView::EquipClicked>(&view);
  view._equipped =
      &CreateLocalizedText(*view._buttons, "card_equipped_label", theme::Strong(theme::GainInk, 42));
  view._equipped->GetRect().SetHints({.least = {300, theme::ButtonHeight}});
  view._buttons->Upgrade().GetTransform().SetAsLast();
  return view;
}

void UpgradeCardView::SetupHeader(const ItemCardInfo& card, int32_t maxLevel) {
  SetTitle(card.Name);
  if (!_rarity) {  // beside the name, on the left
    RectTransform& header = *RectTransform::Of(Title().GetTransform().Parent());
    header.GetObject().Add<Row>(StackStyle{.spacing = 32, .padding = {40, 0, 110, 0}, .align = 0});
    Title().GetRect().SetHints({.shrinksFirst = true});
    Image& pill = theme::CreatePill(header, "");
    pill.GetRect().SetSize({card.Rarity == metagame::ItemRarity::UNIQUE ? 280.f : 190.f, 60});
    _rarity = &theme::CaptionOf(pill);
  }
  Localizer::ApplyLocalization(
      _rarity.Get(),
      ToUpper(Localizer::Localize(metagame::MetagameItemRarityExtensions::GetNameKey(card.Rarity))));
  theme::DressPill(*_rarity->GetTransform().Parent()->GetObject().Get<Image>(), RarityTone(card.Rarity));
  const bool isLevelled = card.Level != 1 || maxLevel != 1;
  _seeMaxStats->GetObject().SetActive(isLevelled && card.Level < maxLevel);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_seeMaxStats), "level_max_label", {maxLevel});
  ShowMaxStats(false);
}

void UpgradeCardView::SetupCard(const UpgradeCardInfo& info, float slowdownFactor) {
  const ItemCardInfo& card = info.Card;
  SetupHeader(card, info.MaxLevel);
  if (info.Capped) _seeMaxStats->GetObject().SetActive(false);  // the rows show the cap instead
  _cardCellView->Setup(ItemCardKind::DeckPopup, card);
  if (card.IsGemUpgrade) _cardCellView->CardActivateBadge(CardBadgeType::PurchaseWithGems);
  SetupAttributes(info, slowdownFactor);
  _availableUpgrades->GetTransform().Parent()->GetObject().SetActive(info.AvailableUpgrades > 0);
  if (info.AvailableUpgrades > 0) {
    Localizer::ApplyLocalization(_availableUpgrades.Get(),
                                 "deck_recommendation_upgrade_popup_available_upgrades",
                                 {info.AvailableUpgrades});
    _cardCellView->SetupAvailableUpgradesTag(info.AvailableUpgrades);
  }
  _equipButton->GetObject().SetActive(!card.IsEquipped);
  _equipped->GetObject().SetActive(card.IsEquipped);
  _buttons->SetUpgradeVisible(!info.Capped);
}

void UpgradeCardView::SetupInfoOnlyCard(const ItemCardInfo& card, int32_t maxLevel,
                                        const ItemAttributes& maxed) {
  SetupHeader(card, maxLevel);
  _cardCellView->Setup(ItemCardKind::DeckPopupInfo, card);
  _availableUpgrades->GetTransform().Parent()->GetObject().SetActive(false);
  _buttons->GetObject().SetActive(false);
  for (size_t i = 0; i < card.Attributes.size(); ++i)
    if (const ItemAttributeData& now = card.Attributes[i]; now.IsRelevantToDisplay())
      AddAttribute().SetupAttribute(now, {.Current = CardNumber(now), .Max = CardNumber(maxed.at(i))});
}

UpgradeableAttributeView& UpgradeCardView::AddAttribute() {
  auto& row = UpgradeableAttributeView::Create(*_attributeHolder, UpgradeableAttributeView::Ground::Light);
  row.SetupTooltip(GetTransform());
  if (!_isLarge) return row;
  row.MakeNarrow();
  theme::RectOf(row).SetSize({870 - kLargeCard.x, 114});
  return row;
}

void UpgradeCardView::SetupAttributes(const UpgradeCardInfo& info, float slowdownFactor) {
  for (core::Transform& row : _attributeHolder->Children()) row.GetObject().Destroy();
  _isLarge = info.Card.Attributes.size() > 3;
  theme::RectOf(*_cardCellView).SetSize(_isLarge ? kLargeCard : ItemCardView::Size);
  theme::RectOf(*_seeMaxStats).SetSize({theme::RectOf(*_cardCellView).Size().x, 76});
  std::set<AttributeIdentifierType> shown;
  const ItemAttributes& current = info.Card.Attributes;
  for (size_t i = 0; i < current.size(); ++i) {
    const ItemAttributeData& now = current[i];
    if (!now.IsRelevantToDisplay() || !shown.insert(now.Type()).second) continue;
    UpgradeableAttributeView& row = AddAttribute();
    if (info.Capped) {
      row.SetupAttributeWithCap(info.Capped->at(i), now, slowdownFactor);
      row.ShowImprovementAttributes(true);
      continue;
    }
    const ItemAttributeData &then = info.Upgraded.at(i),
                            &plays = info.CappedByCharacter ? info.CappedByCharacter->at(i) : now;
    UpgradeableAttributeView::Values values{.Current = CardNumber(plays),
                                            .Max = CardNumber(info.Maxed.at(i))};
    if (then.StartValue() != now.StartValue())
      values.Comparison =
          AttributeNumber{"+" + std::to_string(now.GetDeltaValue(then)), then.GetStartValueNormalized()};
    if (info.CappedByCharacter) values.Uncapped = CardNumber(now);
    row.SetupAttribute(plays, std::move(values));
  }
}

void UpgradeCardView::ShowMaxStats(bool shown) {
  for (core::Transform& row : _attributeHolder->Children())
    if (!row.GetObject().IsLeaving())
      row.GetObject().Get<UpgradeableAttributeView>()->SetMaxStatsVisible(shown);
}

UpgradeCardViewController::UpgradeCardViewController(const Services& services,
                                                     std::shared_ptr<IWalletViewController> wallet,
                                                     Options options)
    : PopupViewController(UpgradeCardView::Create()),
      _services(services),
      _wallet(std::move(wallet)),
      _options(std::move(options)) {
  using Self = UpgradeCardViewController;
  UpgradeCardView& view = TView();
  view.EquipClicked.Add<&Self::OnEquip>(this);
  view.Buttons().Upgraded.Add<&Self::Upgraded>(this);
  view.Buttons().BuyWithWildcardPresented.Add<&Self::BuyWithWildcardPresented>(this);
  view.Buttons().BuyCardsTooltipOpened.Add<&Self::OnTooltipOpened>(this);
  Refresh();
}

void UpgradeCardViewController::Present() {
  _wallet->AddOnView(TView());
  PopupViewController::Present();
  // If a badge announced that a few gems would complete the card, opens the tooltip that offers this.
  if (_services->Caches->PlayerInventoryCache->ShouldShowPurchaseWithGemsBadge(_options.ItemId))
    TView().Buttons().OpenWildcards();
}

void UpgradeCardViewController::Refresh() {
  const metagame::ItemConfig& item = _services->Configs->ItemsConfig->GetItemConfig(_options.ItemId);
  const metagame::PlayerItemInfo& owned =
      *_services->Caches->PlayerInventoryCache->GetPlayerItemInfo(_options.ItemId);
  const auto attributes = [&](int32_t level) {
    return _services->ItemAttributeFactory->GetItemRelevantAttributes(item, level);
  };
  UpgradeCardInfo info{.Card = PlayerCard(_services, item.Id),
                       .MaxLevel = item.GetDisplayMaxLevel(),
                       .Maxed = attributes(item.GetMaxLevel()),
                       .AvailableUpgrades = std::max(_options.RecommendedLevel - owned.Level, 0)};
  info.Card.Forms.reset();  // shows only the champion's form in this deck
  const metagame::Deck& deck = *_options.Deck;
  const metagame::PlayerItemInfo* const inPlace = deck.TryGetItemInfo(item.MetagameInfo.Type);
  info.Card.IsEquipped = inPlace && inPlace->ItemId == item.Id;
  SetCharacterCap(_services, info.Card, deck.GetCharDisplayLevelCap());
  const bool isReady = item.MetagameInfo.IsUpgradeAvailable(owned.Level, owned.CopiesOwned);
  info.Upgraded = isReady ? attributes(item.GetNextLevel(owned.Level)) : info.Card.Attributes;
  if (_options.LevelCap)
    if (const int32_t capped = item.GetCappedLevel(owned.Level, *_options.LevelCap); capped < owned.Level)
      info.Capped = attributes(capped);
  if (const auto level = deck.GetItemLevel(owned, item, metagame::AttributeSelect::Regular); level.IsCapped)
    info.CappedByCharacter = _services->ItemAttributeFactory->GetItemRelevantAttributes(level);
  TView().SetupCard(info, _services->Caches->PlayerCache->SlowdownFactor());
  TView().Buttons().Setup(_services, Purchase());
}

CardPurchase UpgradeCardViewController::Purchase() {
  return {.ItemId = _options.ItemId,
          .Location = _options.Location,
          .Over = this,
          .Wallet = _wallet,
          .Refresh =
              [self = core::Ref<UpgradeCardViewController>(this)] {
                if (!self || !self->View()) return;
                self->Refresh();
                self->Changed();
              },
          .LevelCap = _options.Deck->GetCharDisplayLevelCap(),
          .More = _options.More};
}

void UpgradeCardViewController::OnEquip() {
  if (IsLeaving()) return;
  Equipped();
  Close();
}

void UpgradeCardViewController::OnTooltipOpened() {
  _services->Analytics->OpenBuyCardsToolTip(_options.Location == "Inventory" ? "EquipCardView"
                                                                             : _options.Location);
}

std::shared_ptr<UpgradeCardViewController> CreateUpgradeCardViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    UpgradeCardViewController::Options options) {
  return core::Make<UpgradeCardViewController>(services, std::move(wallet), std::move(options));
}

std::shared_ptr<PopupViewController<UpgradeCardView>> CreateCardInfoViewController(
    const Services& services, const ItemCardInfo& card, const metagame::ItemConfig& item) {
  auto& view = UpgradeCardView::Create();
  view.SetupInfoOnlyCard(card, item.GetDisplayMaxLevel(),
                         services->ItemAttributeFactory->GetItemRelevantAttributes(item, item.GetMaxLevel()));
  return core::Make<PopupViewController<UpgradeCardView>>(view);
}

}  // namespace ui
