/*
 * Lets the player trade string wildcards for copies of a string. The view shows the strings as a
 * grid of cards, and a click on one opens an info popup with the pack sizes that the wildcards can
 * pay for. Choosing a pack closes that popup, and only then does Exchange start the purchase,
 * redraw the grid and show the reward. The number of wildcards isn't stored here but read from the
 * booster cache whenever it is needed.
 */
#include "ui/screens/consumables/string_exchange.h"

#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/consumables/consumable_cell.h"
#include "ui/screens/consumables/consumable_info.h"
#include "ui/screens/consumables/consumable_packs.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/rewards/reward_handler.h"

namespace ui {

WildcardsConsumableView& WildcardsConsumableView::Create() {
  auto& view =
      PopupView::Create<WildcardsConsumableView>("WildcardsConsumableView", "booster_wildcard_string_name");
  // Empty until Setup puts in the number of wildcards.
  view._youHave = &view.AddText("");
  view._cards = &RectTransform::Create("Cards", &view.Panel());
  view._cards->GetObject().Add<Grid>(
      GridStyle{.columns = 3, .cell = ShopConsumableViewCell::Size, .spacing = {30, 36}});
  return view;
}

// Can be called again to refresh the amounts. Cells are made only where one is missing: with four
// strings the first call creates four, and later calls just refill them. A cell keeps the id that
// it was created with for its clicks, so later calls must pass the same strings in the same order.
void WildcardsConsumableView::Setup(const Services& services, std::span<const std::string> strings,
                                    int32_t wildcards) {
  Localizer::ApplyLocalization(_youHave.Get(), "string_wildcards_you_have",
                               {core::FormatNumber(wildcards, "N0")});
  const bool showsSkills = services->Configuration->RemoteConfiguration().ShowStringSkillsInConsumableCard;
  for (size_t i = 0; i < strings.size(); ++i) {
    if (i == _cards->Children().Count()) {
      auto& cell = ShopConsumableViewCell::Create(*_cards, "btn_add_label");
      // The id is copied into the handler, as the span needs to be valid only during Setup.
      cell.Own(cell.Clicked.Add([this, id = strings[i]] { CardClicked(id); }));
    }
    ConsumableCardInfo card = PlayerString(services, strings[i]);
    // PlayerString describes the string as the player has it. Both marks are cleared, so that no
    // card here is shown as equipped or new.
    card.IsEquipped = card.IsNew = false;
    _cards->Children()[i].GetObject().Get<ShopConsumableViewCell>()->SetupCell(
        showsSkills ? ConsumableCardKind::Attributes : ConsumableCardKind::DeckInternal, std::move(card));
  }
}

WildcardsConsumableViewController::WildcardsConsumableViewController(const Services& services,
                                                                     std::vector<std::string> strings)
    : PopupViewController(WildcardsConsumableView::Create()),
      _services(services),
      _strings(std::move(strings)) {
  TView().CardClicked.Add<&WildcardsConsumableViewController::OnCardClicked>(this);
  Refresh();
}

int32_t WildcardsConsumableViewController::Wildcards() const {
  // Static, so that the text is built from the constant only on the first call.
  static const std::string id(metagame::MetagameBoostersConfig::kWildcardStringId);
  return (*_services->Caches->PlayerBoosterInventoryCache)[id].Quantity;
}

void WildcardsConsumableViewController::Refresh() { TView().Setup(_services, _strings, Wildcards()); }

// Offers packs of 1, 5 and 10 copies, as far as the wildcards reach: with 7 wildcards there are
// packs of 1 and 5, with none the list is empty. The price equals the quantity, because a copy
// costs one wildcard.
void WildcardsConsumableViewController::OnCardClicked(const std::string& itemId) {
  const auto popup = CreateConsumableSimpleInfoViewController(_services, itemId);
  const int32_t owned = _services->Caches->PlayerInventoryCache->GetCopiesOwned(itemId);
  std::vector<ShopConsumableInfo> packs;
  for (const int32_t size : {1, 5, 10})
    if (size <= Wildcards())
      packs.push_back({.Quantity = size,
                       .Price = size,
                       .Image = _services->ItemAssets->GetStringIconSpritePromise(itemId)});
  ConsumableInfoView& view = popup->TView();
  view.SetupQuantity(owned, false);
  view.Packs().Setup(std::move(packs), owned);
  // The handler belongs to the popup's own view, so it holds a plain pointer to the popup. A
  // shared pointer there could keep the popup alive through itself.
  view.Own(view.Packs().Clicked.Add([this, itemId, popup = popup.get()](const ShopConsumableInfo& pack) {
    // The exchange waits for the popup to close, so that the reward isn't shown over it. This
    // controller may be gone by then, hence the test of the reference.
    popup->Close([self = core::Ref<WildcardsConsumableViewController>(this), itemId, copies = pack.Quantity] {
      if (self) self->Exchange(itemId, copies).Forget();
    });
  }));
  PresentViewController(popup);
}

// Takes the id by value, because the coroutine goes on after the caller's text may be gone. The
// reward is put together here from the id and the number of copies, and it is shown without first
// waiting for the purchase. The task ends after both the reward and the purchase have ended.
core::Task<> WildcardsConsumableViewController::Exchange(std::string itemId, int32_t copies) {
  const core::Task<> buying = CreateItemClient(_services)->BuyItemWithWildcard(itemId, copies);
  Refresh();
  metagame::ClaimedReward reward;
  reward.PackReward.Items[itemId] = copies;
  const auto rewards = core::Make<RewardHandler>(_services);
  rewards->Bind(*this);
  const auto shown =
      rewards->ShowRewardsWithoutCurrenciesAnimation(std::move(reward), metagame::RewardOrigin::WildCards);
  co_await shown.Ended();
  co_await buying;
}

std::shared_ptr<WildcardsConsumableViewController> CreateWildcardsConsumableViewController(
    const Services& services, std::vector<std::string> strings) {
  return core::Make<WildcardsConsumableViewController>(services, std::move(strings));
}

}  // namespace ui
