/*
 * Shows what a card's next level costs and turns taps into purchases. Create builds the widgets
 * and connects their clicks; Setup must follow, because it supplies the services and the purchase
 * that the rest reads. Changes of the inventory then lead to Show, which works out the upgrade
 * state and the currency data and keeps them in fields. The tap handlers decide from those fields
 * instead of asking the caches again, so a tap acts on what was last drawn.
 */
#include "ui/screens/cards/upgrade_buttons.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/cards/buy_cards_tooltip.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/cards/upgrade_currency.h"

namespace ui {

using theme::ButtonStyle;

UpgradeButtons& UpgradeButtons::Create(theme::Parent parent, theme::Parent tooltipHolder,
                                       core::Vector2 tooltipAt) {
  RectTransform& row = RectTransform::Create("Buttons", &parent.transform);
  row.GetObject().Add<Row>(StackStyle{.spacing = 24});
  auto& view = row.GetObject().Add<UpgradeButtons>();
  view._wildcardButton = &WildcardButtonView::Create(row);
  view._wildcardButton->Clicked.Add<&UpgradeButtons::OpenWildcards>(&view);
  view._upgradeButton = &CreateTextButton(row, "Upgrade", "card_upgrade_button", ButtonStyle::Green);
  theme::RectOf(*view._upgradeButton).SetSize({407, theme::ButtonHeight});
  view._upgradeButton->SoundType = ButtonSoundType::ShopConfirm;
  theme::CaptionOf(*view._upgradeButton).SetSize(52);
  theme::CaptionOf(*view._upgradeButton).GetRect().Fill(20, 62, 20, 8);
  view._upgradePrice = &theme::CreateText(*view._upgradeButton, "", theme::Caption(ButtonStyle::Green, 46));
  view._upgradePrice->GetRect().Fill(20, 10, 20, 66);
  view._upgradeButton->Clicked.Add<&UpgradeButtons::OnUpgrade>(&view);

  view._buyCardsToolTipView = &BuyCardsToolTipView::Create(tooltipHolder);
  RectTransform& tooltip = theme::RectOf(*view._buyCardsToolTipView);
  // Kept out of the holder's own layout, so that the anchors and the offset decide its place:
  // `tooltipAt` counts from the middle of the holder's lower edge.
  tooltip.SetHints({.ignored = true});
  tooltip.SetAnchors({0.5f, 0}, {0.5f, 0});
  tooltip.SetOffset(tooltipAt);
  view._buyCardsToolTipView->UseWildcardsClicked.Add<&UpgradeButtons::OnWildcards>(&view);
  view._buyCardsToolTipView->UseGemsClicked.Add<&UpgradeButtons::OnGems>(&view);
  return view;
}

void UpgradeButtons::Setup(const Services& services, CardPurchase purchase) {
  _services = services;
  _purchase = std::move(purchase);
  _inventoryChanged =
      services->Caches->PlayerInventoryCache->AddCacheObserverCallback([this](const auto&) { Show(); });
}

void UpgradeButtons::Show() {
  const metagame::PlayerItemInfo* const card =
      _services->Caches->PlayerInventoryCache->GetPlayerItemInfo(_purchase.ItemId);
  if (!card) return;  // operators removed the card
  const metagame::PlayerItemInfo& owned = *card;
  const metagame::ItemConfig& item = _services->Configs->ItemsConfig->GetItemConfig(_purchase.ItemId);
  const metagame::MetagameItemInfo& info = item.MetagameInfo;
  // The maximum is tested first, so that the number of copies doesn't matter there. Coins play no
  // part in the state: a green button means enough copies, not that the player can pay the price.
  _state = info.IsMaxLevel(owned.Level)                              ? UpgradeState::MaxLevel
           : info.IsUpgradeAvailable(owned.Level, owned.CopiesOwned) ? UpgradeState::Possible
                                                                     : UpgradeState::LacksCopies;
  theme::Dress(*_upgradeButton, _state == UpgradeState::Possible ? ButtonStyle::Green : ButtonStyle::Grey);
  if (_state == UpgradeState::MaxLevel)
    Localizer::ApplyLocalization(_upgradePrice.Get(), "level_max_label", {item.GetDisplayMaxLevel()});
  else
    Localizer::ApplyLocalization(
        _upgradePrice.Get(),
        LocalizedString(
            "<sprite name=\"coin\"> " +
            core::FormatNumber(info.GetMetagameItemUpgradeInfo(owned.Level).SoftCurrencyCost, "N0")));

  // This call needs a card that is in the inventory, which the early return above has settled. The
  // result is kept for the tooltip and for the toast in OnUpgrade.
  _currency = CreateUpgradeCurrencyViewData(_services, item.Id);
  _canUseGems = _services->Configuration->RemoteConfiguration().PurchaseAnyCardWithGemsConfiguration.Enabled;
  const int32_t wildcards = _currency.WildCardInfo.Amount;
  _wildcardButton->GetObject().SetActive(_currency.IsVisible);
  _wildcardButton->Setup(_canUseGems);
  _wildcardButton->Amount(wildcards, _currency.WildCardInfo.AvailableToBuy && wildcards > 0, !_canUseGems);
  // With 0 wildcards the button still looks enabled if gems can be used, because a tap then opens
  // the tooltip with its gems row.
  _wildcardButton->SetEnabledLook(wildcards > 0 || _canUseGems);
}

void UpgradeButtons::SetUpgradeVisible(bool visible) { _upgradeButton->GetObject().SetActive(visible); }

bool UpgradeButtons::IsTooltipOpen() const { return _buyCardsToolTipView->GetObject().IsActiveSelf(); }
RectTransform& UpgradeButtons::WildcardTray() const { return theme::RectOf(*_wildcardButton); }
RectTransform& UpgradeButtons::UseWildcardsButton() const {
  return _buyCardsToolTipView->UseWildcardsButton();
}

void UpgradeButtons::OpenWildcards() {
  // Without gems there is just one way to pay, so the tap buys at once and skips the tooltip,
  // unless the tooltip is forced.
  if (!_canUseGems && !_forceWildcardsTooltip) return OnWildcards();
  if (!_buyCardsToolTipView->GetObject().IsActive()) BuyCardsTooltipOpened();
  _buyCardsToolTipView->Setup(_currency);
  _buyCardsToolTipView->SetGemsRowVisible(_canUseGems);
  _buyCardsToolTipView->Show(_currency.GemsInfo.AvailableToBuy || _currency.WildCardInfo.AvailableToBuy);
}

// Waits for the upgrade and then frees the button. `isBusy` is a field of `self`, and the buttons
// may be destroyed during either wait, so `self` is tested again before the field is written. A
// failed or refused upgrade clears the flag at once, while a successful one holds it for another
// second.
static core::Task<> Follow(core::Ref<UpgradeButtons> self, core::Task<bool> upgrading, bool& isBusy) {
  // Seconds without a further upgrade, because the last tap on the celebration may land on the button.
  constexpr double guard = 1;
  co_await upgrading.Ended();
  if (self && upgrading.HasSucceeded() && upgrading.Get()) {
    self->Upgraded();
    co_await core::Delay(guard);
  }
  if (self) isBusy = false;
}

void UpgradeButtons::OnUpgrade() {
  if (_state == UpgradeState::Possible) {
    // The flag is set before the upgrade starts, and the exchange returns its old value, so a
    // second tap in the meantime does nothing.
    if (std::exchange(_isUpgrading, true)) return;
    return Follow(this, UpgradeCard(_services, _purchase), _isUpgrading).Forget();
  }
  if (_state == UpgradeState::MaxLevel) return ShowToast(_services, "overlay_max_level");
  // Just LacksCopies is left here. With gems the tooltip offers ways to get the copies; without
  // them the toast tells how many are missing.
  if (_canUseGems) return OpenWildcards();
  const int32_t missing = _currency.WildCardInfo.MissingCost;
  const char* const key = missing == 1 ? "overlay_not_enough_card_single" : "overlay_not_enough_cards";
  ShowToast(_services, key, {missing});
}

void UpgradeButtons::OnWildcards() {
  BuyCopies(_services, _purchase, /*useGems=*/false);
  // `Over` may be null, and the event is raised only if it is presenting by the time BuyCopies has
  // returned.
  if (_purchase.Over && _purchase.Over->Presenting()) BuyWithWildcardPresented();
}
void UpgradeButtons::OnGems() { BuyCopies(_services, _purchase, /*useGems=*/true); }

}  // namespace ui
