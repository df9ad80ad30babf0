/*
 * Works out what the player can do with a string before a match, and shows it as a card with a
 * button. ChoiceOfString() gathers stock, equipment and shop pack into a ViewData, whose Action()
 * reduces them to one action. Setup() stores that action to send it along with clicks, and
 * ShowAction() gives the button its look and text. ChoiceOfString() leaves the flags for wildcards
 * and confirmation false, so a caller who needs them sets them before Setup().
 */
#include "ui/screens/consumables/consumable_choice.h"

#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/scene_object.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/purchase_loading_modal.h"
#include "ui/screens/cards/player_cards.h"

namespace ui {

using Action = MatchmakingConsumableCardView::CardClickAction;

// The order of the checks is the priority: wildcard, confirmation, own stock, then the shop. With
// 3 copies and a pack for sale, a string that isn't equipped gives Equip, not Buy. With 0 copies
// and a pack of 10 it gives Buy, even if it is equipped.
Action MatchmakingConsumableCardView::ViewData::Action() const {
  if (WildcardQuickBuy)
    return Confirm ? CardClickAction::WildcardQuickBuyConfirm : CardClickAction::WildcardQuickBuy;
  if (Confirm) return CardClickAction::Confirm;
  if (Card.Unlimited || Card.Quantity > 0)
    return Card.IsEquipped ? CardClickAction::None : CardClickAction::Equip;
  return BuyQuantity > 0 ? CardClickAction::Buy : CardClickAction::None;
}

MatchmakingConsumableCardView& MatchmakingConsumableCardView::Create(theme::Parent parent) {
  constexpr float buttonHeight = 96, cardHeight = Size.y - buttonHeight - 12;
  RectTransform& rect = RectTransform::Create("Choice", &parent.transform);
  rect.SetSize(Size);
  rect.SetHints({.preferred = Size});
  auto& view = rect.GetObject().Add<MatchmakingConsumableCardView>();
  view._cardView = &ConsumableCardView::Create(rect, {Size.x, cardHeight});
  theme::Pin(*view._cardView, {0.5f, 1}, {0, -cardHeight / 2}, {Size.x, cardHeight});
  // The modal belongs to the card and not to the button, so SetLoadingModal() disables the button
  // separately.
  view._loadingModal = &PurchaseLoadingModal::Create(*view._cardView);
  auto& button = theme::CreateButton<AnimatedButton>(rect, "");
  theme::Pin(button, {0.5f, 0}, {0, buttonHeight / 2}, {Size.x, buttonHeight});
  button.Clicked.Add<&MatchmakingConsumableCardView::OnClicked>(&view);
  view._actionButton = &button;
  return view;
}

void MatchmakingConsumableCardView::Setup(const ViewData& data) {
  _itemId = data.Card.Id;
  _action = data.Action();
  _cardView->Setup(data.ShowAttributes ? ConsumableCardKind::Attributes : ConsumableCardKind::MatchMaking,
                   data.Card);
  // Ends the loading state of an earlier use. `_action` must be up to date by now, because it
  // decides whether the button can be clicked.
  SetLoadingModal(false);

  ShowAction(*_actionButton, data);
}

void MatchmakingConsumableCardView::SetLoadingModal(bool isActive) {
  _loadingModal->SetActive(isActive);
  _actionButton->SetInteractable(!isActive && _action != CardClickAction::None);
}

// Listeners get a copy of the id, because one of them may call Setup() and overwrite `_itemId`
// while the event is still being raised.
void MatchmakingConsumableCardView::OnClicked() { Clicked(std::string(_itemId), _action); }

void ShowAction(AnimatedButton& button, const MatchmakingConsumableCardView::ViewData& data) {
  using theme::ButtonStyle;
  const auto show = [&button](const char* name, const ButtonStyle& style, const LocalizedString& text) {
    button.GetObject().name = name;
    theme::Dress(button, style);
    theme::Lettering caption = theme::Caption(style, 40);
    caption.style.leastScale = 0.6f;  // the price has to fit in
    theme::Dress(theme::CaptionOf(button), caption);
    Localizer::ApplyLocalization(&theme::CaptionOf(button), text);
  };
  switch (data.Action()) {
    case Action::None: {
      // No action can mean two things. An equipped string with copies left is in use; one without
      // copies or a pack is sold out, and that holds for an equipped string too.
      const bool isInUse = data.Card.IsEquipped && (data.Card.Unlimited || data.Card.Quantity > 0);
      return show(isInUse ? "Equipped" : "SoldOut", ButtonStyle::Grey,
                  Localizer::Localize(isInUse ? "equipped_label" : "offer_sold_out_label"));
    }
    case Action::Equip: return show("Equip", ButtonStyle::Green, Localizer::Localize("button_equip"));
    case Action::Buy:
      return show("Buy", ButtonStyle::Blue,
                  Localizer::Localize("consumable_matchmaking_buy_icon", {data.BuyQuantity, data.BuyPrice}));
    case Action::WildcardQuickBuy:
      return show("BuyWithWildcard", ButtonStyle::Violet,
                  Localizer::Localize("consumable_matchmaking_buy", {1, 1}));
    case Action::WildcardQuickBuyConfirm:
    case Action::Confirm:
      return show("Confirm", ButtonStyle::Orange, Localizer::Localize("consumable_matchmaking_confirm"));
  }
}

std::shared_ptr<const metagame::PurchasePackData> PackOfString(const Services& services,
                                                               const std::string& itemId) {
  const auto packs = services->Caches->PlayerShopCache->GetConsumablePacks(itemId);
  // If there are several packs, the first one is the one offered, so price, quantity and purchase
  // agree on it.
  return packs.empty() ? nullptr : packs.front();
}

// Buys nothing itself, but tells the caller what the touch means. A first touch on string A gives
// Asks, and a second one gives Buys. If B is touched in between, the question moves to B, and A
// has to be asked about again. After Buys, `confirming` still holds the id, so the caller has to
// clear it if the next touch should ask again.
StringTouch AdvanceStringPurchase(const Services& services, const std::string& itemId,
                                  std::string& confirming) {
  const auto pack = PackOfString(services, itemId);
  if (!pack) return StringTouch::Nothing;
  // The gems are checked at both touches. If they don't suffice, the question is forgotten, and
  // the next attempt starts with asking. A balance equal to the price is enough.
  if (services->Caches->PlayerCache->HardCurrency() < pack->BuyInfo.HardCurrency) {
    confirming.clear();
    return StringTouch::LacksGems;
  }
  return std::exchange(confirming, itemId) == itemId ? StringTouch::Buys : StringTouch::Asks;
}

// Equipped refers to the string in the given `deck`, which must have one. Without a pack both
// price and quantity are 0, which Action() takes as not for sale. A pack must contain the item
// that it is listed for.
MatchmakingConsumableCardView::ViewData ChoiceOfString(const Services& services, const metagame::Deck& deck,
                                                       const std::string& itemId) {
  const metagame::ItemConfig& config = services->Configs->ItemsConfig->GetItemConfig(itemId);
  const auto pack = PackOfString(services, itemId);
  MatchmakingConsumableCardView::ViewData choice{
      .Card = PlayerString(services, itemId),
      .ShowAttributes = services->Configuration->RemoteConfiguration().ShowStringSkillsInConsumableCard,
      .BuyPrice = pack ? pack->BuyInfo.HardCurrency : 0,
      .BuyQuantity = pack ? pack->Reward.Items.at(itemId) : 0};
  choice.Card.IsConsumable = config.IsConsumable();
  choice.Card.IsEquipped = deck[metagame::ItemType::STRING]->ItemId == itemId;
  return choice;
}

// A string without an asset can't be chosen, even if the player owns it.
bool CanChooseString(const Services& services, const std::string& itemId) {
  const metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  return services->ItemAssets->Items().HasItemAsset(itemId) &&
         (inventory.GetCopiesOwned(itemId) > 0 || inventory.IsUnlimited(itemId) ||
          PackOfString(services, itemId));
}

std::vector<std::string> StringsToChoose(const Services& services) {
  std::vector<std::string> ids;
  for (const metagame::ItemConfig* string :
       services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::STRING))
    if (CanChooseString(services, string->Id)) ids.push_back(string->Id);
  // The sort is stable, so strings with the same shop order keep their order from the
  // configuration.
  std::ranges::stable_sort(
      ids, {}, [&](const std::string& id) { return services->ItemAssets->GetStringOrderForPurchase(id); });
  return ids;
}

}  // namespace ui
