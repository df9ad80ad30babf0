/*
 * Builds a popup that shows the active deck in two parts, the champion with attributes above the
 * cards, each a larger view scaled down. Refresh reads the deck from the inventory cache and hands
 * it to the view's Setup. It runs once in the constructor and, from Present to Dismiss, again when
 * either of two observed caches reports a change. Clicks on a card or on the inventory tile come
 * back as events and open a card screen, which equips the chosen item through the item client.
 */
#include "ui/screens/lineup/lineup_popup.h"

#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/ui/layout.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/model/items/deck_orders.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/cards/deck_stats_views.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/card_screens.h"
#include "ui/screens/lineup/profile_deck_view.h"
#include "ui/screens/signaturemoves/move_texts.h"

namespace ui {

LineupPopupView& LineupPopupView::Create() {
  auto& view = PopupView::Create<LineupPopupView>("LineupPopupView", "champion_menu_equip");
  view.Panel().GetObject().Get<Column>()->SetStyle(
      {.spacing = 28, .padding = {30, 44, 30, HeaderHeight + 28}});
  // The column lays out `place`, which has the scaled size, while `body` inside it keeps the full
  // size and is only drawn smaller. The champion's 1000 x 1070 at 0.76 thus takes up 760 x 813.2
  // in the column.
  const auto fit = [&](const char* name, core::Vector2 size, float scale) -> RectTransform& {
    RectTransform& place = RectTransform::Create(name, &view.Panel());
    place.SetSize(size * scale);
    RectTransform& body = RectTransform::Create("body", &place);
    body.SetSize(size);
    body.SetLocalScale({scale, scale, 1});
    return body;
  };
  view._characterDetailsView = &CharacterLineupDetailsView::Create(fit("Champion", {1000, 1070}, 0.76f));
  view._deckView = &ProfileDeckView::Create(fit("Deck", ProfileDeckView::Size, 0.88f));
  return view;
}

void LineupPopupView::Setup(const Services& services, const metagame::Deck& deck) {
  const ItemAttributeData::Config& config = services->Configs->AttributesConfig;
  _characterDetailsView->Setup(services->ItemAssets->GetCharacterItemAsset(deck.CharacterItemId()),
                               deck.GetDeckPower(*config), GetMoveLevel(services, deck.CharacterItemId()));
  _characterDetailsView->SetupAttributes(GetDeckAttributes(deck, config, metagame::AttributeSelect::Regular),
                                         services->Caches->PlayerCache->SlowdownFactor());
  _deckView->Setup(services, deck, ItemCardKind::DeckHome);
  // The count only decides about a badge on the tile: 0 shows none, 1 or more shows "!".
  _deckView->SetupInventoryTile(metagame::MetagameBoostersConfig::OwnedWildcardCount(
      services->Caches->PlayerBoosterInventoryCache->PlayerBoosters()));
}

LineupPopupViewController::LineupPopupViewController(const Services& services,
                                                     std::shared_ptr<IWalletViewController> wallet)
    : PopupViewController(LineupPopupView::Create()), _services(services), _wallet(std::move(wallet)) {
  // Must come before Refresh. It makes the deck use tiles instead of a whole string card, and the
  // deck's setup methods fill only what is in use; SetupInventoryTile would do nothing without it.
  TView().Deck().SetupAsPlayersOwn(_services->Configuration->RemoteConfiguration());
  TView().Deck().CardClicked.Add<&LineupPopupViewController::OnItemClicked>(this);
  TView().Deck().InventoryClicked.Add<&LineupPopupViewController::OnInventoryTileClicked>(this);
  Refresh();
}

void LineupPopupViewController::Present() {
  _wallet->AddStaticOnView(TView());
  const auto changed = [this](const auto&) { Refresh(); };
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  // The callbacks use `this`, so their connections are kept in _observing, which Dismiss clears.
  _observing.push_back(caches.PlayerInventoryCache->AddCacheObserverCallback(changed));
  _observing.push_back(
      caches.PlayerBoosterInventoryCache->AddCacheObserverCallback(changed, /*addOnly=*/true));
  PopupViewController::Present();
}

void LineupPopupViewController::Refresh() {
  TView().Setup(_services, _services->Caches->PlayerInventoryCache->ActiveDeck());
}

void LineupPopupViewController::PresentCardInfo(metagame::ItemType type, bool boosterClicked) {
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  // A click is dropped while the popup is closing, and also if the active deck has no item of this
  // type, since there would be no card to show.
  if (IsLeaving() || !inventory.ActiveDeck().HasItemEquipped(type)) return;
  const auto screen =
      CreateCardScreen(_services, _wallet,
                       {.Deck = inventory.GetDecks().at(size_t(inventory.ActiveDeckId())),
                        .Type = type,
                        .BoosterClicked = boosterClicked,
                        .HasSlamPoints = false,
                        .OnSelect = [services = _services](const std::string& id) {
                          // Captures the services and not `this`, so that equipping doesn't depend
                          // on the popup still being there. Nothing waits for the task; the popup
                          // follows once the inventory cache reports a change.
                          CreateItemClient(services)->EquipItem(id, "LineupPopupDeckView").Forget();
                        }});
  PresentViewController(screen);
}

std::shared_ptr<LineupPopupViewController> CreateLineupPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet) {
  return core::Make<LineupPopupViewController>(services, std::move(wallet));
}

}  // namespace ui
