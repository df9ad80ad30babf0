/*
 * Offers a way on when the string in a deck has run out: the equipped string next to a recommended
 * one, or the whole list. The controller picks the recommendation once, and Refresh turns its
 * state into card data for the view. All cards report through one event to OnCardClicked, which
 * equips at once or hands over to Buy. Buy goes one step further with each touch, and after a
 * successful purchase it equips the string and closes the popup.
 */
#include "ui/screens/consumables/out_of_strings.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/scene_object.h"
#include "engine/ui/layout.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/consumables/consumable_packs.h"
#include "ui/screens/feature_clients.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using metagame::ItemConfigCollection;
using metagame::ItemType;

static constexpr const char *kEquipSource = "Out of strings popup view controller",
                            *kBuySource = "ConsumablePack on Out of strings popup view controller";

// Goes through the strings once and keeps the best so far. The first candidate is taken even if
// the player can't pay for it, so the result is empty only if no string but the rookie one has a
// pack.
std::string GetRecommendedStringId(const Services& services) {
  std::string recommended;
  int32_t itsPrice = 0, itsCopies = 0;
  for (const std::string& id : StringsToChoose(services)) {
    const auto pack = PackOfString(services, id);
    // Without a pack there is no price to compare.
    if (!pack || id == ItemConfigCollection::ROOKIE_STRING_ID) continue;
    const int32_t price = pack->BuyInfo.HardCurrency;
    const int32_t copies = services->Caches->PlayerInventoryCache->GetCopiesOwned(id);
    const bool canPay = services->Caches->PlayerCache->HardCurrency() >= price;
    // An owned string replaces one without copies, or a cheaper one. A string that isn't owned has
    // to be affordable and cost at least as much as the current pick. With 100 gems, no copies and
    // prices of 80, 120 and 100 in this order, 80 is taken first, 120 is too dear, and 100 wins.
    const bool isBetter = copies > 0 ? itsCopies == 0 || price > itsPrice
                                     : recommended.empty() || (canPay && price >= itsPrice);
    if (!isBetter) continue;
    recommended = id;
    // Price and copies describe the current pick, so they have to change together with it.
    itsPrice = price;
    itsCopies = copies;
  }
  return recommended;
}

// The view

OutOfStringsPopupView& OutOfStringsPopupView::Create() {
  auto& view = PopupView::Create<OutOfStringsPopupView>("OutOfStringsPopupView", "out_of_strings_title");
  Text& message = theme::CreateText(view.Panel(), "", theme::Plain(theme::SoftInk, 42).Wrapped());
  message.GetRect().SetHints({.flexible = {1, -1}});
  Localizer::ApplyLocalization(&message, "out_of_strings_message");

  view._choice = &RectTransform::Create("Choice", &view.Panel());
  view._choice->GetObject().Add<Row>(StackStyle{.spacing = 60});
  view._equippedCard = &view.AddCard(*view._choice);
  view._recommendedCard = &view.AddCard(*view._choice);
  auto& showAll = theme::CreateButton<AnimatedButton>(view.Panel(), "");
  showAll.GetObject().name = "ShowAll";
  theme::RectOf(showAll).SetSize({640, theme::ButtonHeight});
  Localizer::ApplyLocalization(&theme::CaptionOf(showAll), "out_of_strings_show_all");
  showAll.Clicked.Add<&OutOfStringsPopupView::OnShowAll>(&view);
  view._showAllButton = &showAll;

  view._all = &RectTransform::Create("All", &view.Panel());
  view._all->SetSize({870, 1320});
  RectTransform& strings = RectTransform::Create("Strings", view._all.Get());
  // Leaves the bottom free for the back button, which is as high as ButtonHeight, and a gap of 90.
  strings.Fill(0, theme::ButtonHeight + 90, 0, 0);
  view._strings = &MatchmakingEquipConsumableView::Create(strings);
  view._strings->CardClicked.Add<&OutOfStringsPopupView::CardClicked>(&view);
  AnimatedButton& close = CreateTextButton(*view._all, "CloseAll", "button_back");
  theme::Pin(close, {0.5f, 0}, {0, theme::ButtonHeight / 2}, {640, theme::ButtonHeight});
  close.SoundType = ButtonSoundType::Back;
  close.Clicked.Add<&OutOfStringsPopupView::OnCloseAll>(&view);
  // Both faces of the popup exist from the start. This picks the one with two cards.
  view.ShowAll(false);
  return view;
}

OutOfStringsPopupView::Card& OutOfStringsPopupView::AddCard(theme::Parent parent) {
  Card& card = Card::Create(parent);
  // The list forwards its touches to the same event, so the controller handles a string alike
  // wherever it was touched.
  card.Clicked.Add<&OutOfStringsPopupView::CardClicked>(this);
  return card;
}

void OutOfStringsPopupView::ShowChoice(const std::optional<Card::ViewData>& equipped,
                                       const std::optional<Card::ViewData>& recommended) {
  // No data hides the card, and the old content stays in it unseen.
  const auto show = [](Card& card, const std::optional<Card::ViewData>& data) {
    card.GetObject().SetActive(data.has_value());
    if (data) card.Setup(*data);
  };
  show(*_equippedCard, equipped);
  show(*_recommendedCard, recommended);
}

void OutOfStringsPopupView::SetupAll(std::span<const Card::ViewData> strings) {
  _strings->SetupScrollerData(strings);
}

// The list takes the place of the two cards and their button, so exactly one of the two faces is
// active.
void OutOfStringsPopupView::ShowAll(bool isShown) {
  _all->GetObject().SetActive(isShown);
  _choice->GetObject().SetActive(!isShown);
  _showAllButton->GetObject().SetActive(!isShown);
}

void OutOfStringsPopupView::SetLoadingModal(bool isActive) {
  // Goes to the list and to both cards, because a purchase can start from any of them.
  _strings->SetLoadingModal(isActive);
  _equippedCard->SetLoadingModal(isActive);
  _recommendedCard->SetLoadingModal(isActive);
}

// The controller

OutOfStringsPopupViewController::OutOfStringsPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string location,
    std::shared_ptr<const metagame::Deck> deck)
    : PopupViewController(OutOfStringsPopupView::Create()),
      _services(services),
      _wallet(std::move(wallet)),
      _location(std::move(location)),
      _deck(std::move(deck)),
      _recommended(GetRecommendedStringId(services)),
      _ranOut(EquippedStringId()) {
  TView().CardClicked.Add<&OutOfStringsPopupViewController::OnCardClicked>(this);
  Refresh();
  _services->Analytics->SendNoStringsPopUpShow(_location, _ranOut, _recommended);
}

void OutOfStringsPopupViewController::Dismiss() {
  // Equipping another string can change _ranOut while the popup is open, so these values may
  // differ from those sent when it was shown.
  if (_services) _services->Analytics->SendNoStringsPopUpClose(_location, _ranOut, _recommended);
}

// The constructor calls this to initialise _ranOut, so _services, _deck and _recommended have to
// be initialised before it. The deck must exist and have an item in its string slot.
std::string OutOfStringsPopupViewController::EquippedStringId() const {
  const std::string& id = (*_deck)[ItemType::STRING]->ItemId;
  // An empty id means no card for the equipped string: either it is the recommended one, which
  // would then show twice, or it has no asset.
  return id == _recommended || !_services->ItemAssets->Items().HasItemAsset(id) ? "" : id;
}

OutOfStringsPopupViewController::Card::ViewData OutOfStringsPopupViewController::GetConsumableViewData(
    const std::string& itemId) const {
  Card::ViewData choice = ChoiceOfString(_services, *_deck, itemId);
  // Both flags come from the controller's own state, so a change of _recommended or _confirming
  // shows after the next Refresh.
  choice.Card.Recommended = itemId == _recommended;
  choice.Confirm = itemId == _confirming;
  return choice;
}

void OutOfStringsPopupViewController::Refresh() {
  // An empty id becomes no data, which hides that card.
  const auto dataOf = [this](const std::string& id) {
    return id.empty() ? std::nullopt : std::optional(GetConsumableViewData(id));
  };
  TView().ShowChoice(dataOf(_ranOut), dataOf(_recommended));
  // The list is filled even while it is hidden, so switching to it needs no further call.
  std::vector<Card::ViewData> all;
  for (const std::string& id : StringsToChoose(_services)) all.push_back(GetConsumableViewData(id));
  TView().SetupAll(all);
}

void OutOfStringsPopupViewController::OnCardClicked(const std::string& itemId, Card::CardClickAction action) {
  switch (action) {
    case Card::CardClickAction::None: return;
    case Card::CardClickAction::Equip:
      CreateItemClient(_services)->EquipItem(itemId, kEquipSource, _deck->Id).Forget();
      // Once the deck holds the recommended string, EquippedStringId gives an empty id and the
      // first card would vanish. For that string the old value is therefore kept.
      if (itemId != _recommended) _ranOut = EquippedStringId();
      TView().ShowAll(false);
      return Refresh();
    case Card::CardClickAction::Buy:
    // Both actions take the same way. AdvanceStringPurchase decides which step it is, not the
    // action.
    case Card::CardClickAction::Confirm: return Buy(itemId).Forget();
    case Card::CardClickAction::WildcardQuickBuy:
    case Card::CardClickAction::WildcardQuickBuyConfirm: return;  // not offered here
  }
}

// The id is taken by value, since the coroutine goes on after the caller's string may be gone.
core::Task<> OutOfStringsPopupViewController::Buy(std::string itemId) {
  const StringTouch touch = AdvanceStringPurchase(_services, itemId, _confirming);
  if (touch == StringTouch::Nothing) co_return;
  // There must be at least one pack. It is copied before anything is awaited, so the promotion,
  // the purchase and the analytics all use the same price and quantity.
  const ShopConsumableInfo pack = GetConsumablesInfo(_services, itemId).front();
  TView().SetLoadingModal(true);
  if (touch == StringTouch::LacksGems) {
    // The gap between price and purse: a pack for 120 with 45 gems in hand lacks 75.
    const GemsPromotion promotion{.MissingGems = pack.Price - _services->Caches->PlayerCache->HardCurrency(),
                                  .Location = "Tour selection view controller"};
    const core::Task<bool> offer = OfferGems(this, _services, promotion, _wallet);
    // Waits for the end of the offer whatever its outcome, which isn't read: the cards are redrawn
    // from the caches either way. The popup may have been closed in the meantime, hence the look
    // at View().
    co_await offer.Ended();
    if (View()) Refresh();
    co_return;
  }
  if (touch == StringTouch::Asks) {
    // The touch has only asked for confirmation. Redrawing shows that on the card, and no gems are
    // spent yet.
    _services->MetagameAudio->PlayButtonShopSelect();
    co_return Refresh();
  }
  const core::Task<> buying = BuyPack(_services, itemId, pack, kBuySource, kBuySource);
  co_await buying.Ended();
  // A failed purchase leaves the popup open with fresh cards, and nothing is equipped or reported
  // as bought.
  if (!buying.HasSucceeded()) co_return Refresh();
  _services->MetagameAudio->PlayButtonShopConfirm();
  _services->Analytics->SendNoStringsPopUpClick("Tour Selection", pack.Price, itemId, pack.Quantity, _ranOut,
                                                _recommended);
  CreateItemClient(_services)->EquipItem(itemId, kBuySource, _deck->Id).Forget();
  // Set before Close, so that whatever closing sets off can already see the purchase.
  _hasBought = true;
  Close();
}

std::shared_ptr<OutOfStringsPopupViewController> CreateOutOfStringsPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string location,
    std::shared_ptr<const metagame::Deck> deck) {
  return core::Make<OutOfStringsPopupViewController>(services, std::move(wallet), std::move(location),
                                                     std::move(deck));
}

}  // namespace ui
