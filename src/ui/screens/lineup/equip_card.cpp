/*
 * Builds the page where a player looks through a list of cards, equips one and upgrades it. The
 * controller fills the grid in its constructor: it sorts the items, puts the equipped one on the
 * stage and creates the cards. Touching an owned card opens an upgrade popup, whose events redraw
 * that card or move the equipped mark, while the other cards answer with a toast. _itemIdToCell
 * holds the owned cards by item id and so serves lookups, refreshes and the count in the title.
 */
#include "ui/screens/lineup/equip_card.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/tween.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/model/items/item_names.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/kit/vertical_scroll_rect_fade.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/character_deck.h"
#include "ui/screens/lineup/equip_view_camera.h"
#include "ui/screens/lineup/upgrade_card.h"
#include "ui/screens/trophyroad/star_champion_popups.h"
#include "ui/screens/tutorial/newcomer_guide.h"

namespace ui {

using metagame::ItemConfig;

// Shared by the grid and the pop-up wave. The wave works out rows and columns from it, so both
// must use the same number.
static constexpr int kColumns = 3;

EquipCardView& EquipCardView::Create() {
  auto& view = ScreenView::Create<EquipCardView>("EquipCardView");
  view._categoryCompletionLabel = &theme::CreateText(theme::CreatePageRoom(view.SetTitle({})), "",
                                                     theme::Strong(theme::PaleGold, 46).At(Align::Right));
  const theme::ScrollColumn scroll = theme::CreateScrollColumn(view.Content());
  scroll.content.GetObject().Get<Column>()->SetStyle(
      {.spacing = 30, .padding = {36, 60, 36, 30}, .stretch = true});
  constexpr core::Vector2 stage{1045, 420};
  Image& ground =
      theme::CreateStage(scroll.content, stage, Surface({theme::Rgb(0x3F8BEF), theme::Rgb(0x16347E)}, 36));
  theme::Pin(theme::CreateIcon(ground, "glow"), {0.5f, 0.5f}, {}, {900, 420});
  view._camera = &theme::Place(EquipViewCamera::Create(ground, stage), {}, stage);
  view._stage = RectTransform::Of(ground.GetTransform().Parent());  // including the frame
  // The stage stays hidden until ShowItem is called, so a list whose items the camera cannot show
  // begins directly with the cards.
  view._stage->GetObject().SetActive(false);
  Image& message = theme::CreatePanel(scroll.content, {1045, 96}, Surface(theme::Night.WithAlpha(0.6f), 24));
  message.GetObject().name = "LevelCapMessage";
  // The whole panel takes the touch, not just the info icon on it. The 90 left free on the text's
  // right keeps long messages clear of that icon.
  message.GetObject().Add<AnimatedButton>().Clicked.Add<&EquipCardView::LevelCapInfoClicked>(&view);
  view._levelCapMessage = &theme::CreateText(message, "", theme::Plain(theme::PaleGold, 34).At(Align::Left));
  view._levelCapMessage->GetRect().Fill(30, 0, 90, 0);
  theme::Pin(theme::CreateIcon(message, "info"), {1, 0.5f}, {-44, 0}, {50, 50});
  view._cardsHolder = &RectTransform::Create("Cards", &scroll.content);
  view._cardsHolder->GetObject().Add<Grid>(
      GridStyle{.columns = kColumns, .cell = ItemCardView::Size, .spacing = {24, 30}});
  view._scroll = &scroll.view;
  VerticalScrollRectFade::CreateForPage(scroll.view);
  return view;
}

void EquipCardView::SetupCardsCategory(const LocalizedString& name, int32_t owned, int32_t total) {
  SetTitle(name);
  _categoryCompletionLabel->SetText(std::to_string(owned) + "/" + std::to_string(total));
}

void EquipCardView::ShowItem(const assets::Look& look, match::ItemType item) {
  _stage->GetObject().SetActive(true);
  _camera->SetupItem(look, item);
}

// Switches the panel around the label on or off, so that without a message neither the background
// nor the info icon remains. The text is only replaced when there is a new one.
void EquipCardView::SetupLevelCapMessage(std::optional<LocalizedString> message) {
  _levelCapMessage->GetTransform().Parent()->GetObject().SetActive(message.has_value());
  if (message) Localizer::ApplyLocalization(_levelCapMessage.Get(), *message);
}

ItemCardView& EquipCardView::AddCard() { return ItemCardView::Create(*_cardsHolder); }

void EquipCardView::ShowCard(const ItemCardView& card) { _scroll->Show(theme::RectOf(card)); }

// The cards appear in a wave from the upper left.
void EquipCardView::PlayCardsPopUpAnimation(float initialDelay) {
  for (int place = 0; core::Transform & card : _cardsHolder->Children()) {
    // The integer division must come before the conversion to float, or the row would be a
    // fraction. Place 4 gives row 1 and column 1, a distance of 1.41 and thus 0.035 s on top of
    // initialDelay; place 0 starts right after initialDelay.
    const float row = float(place / kColumns), column = float(place % kColumns);
    // Without this the card would be visible at full size until its delayed tween starts.
    card.SetLocalScale(core::Vector3::Zero);
    core::TweenLocalScale(card, core::Vector3::One, 0.1f)
        .Delayed(initialDelay + 0.025f * std::sqrt(row * row + column * column));
    ++place;
  }
}

EquipCardViewController::EquipCardViewController(const Services& services,
                                                 std::shared_ptr<IWalletViewController> wallet,
                                                 EquipCardOptions options)
    : ScreenViewController(EquipCardView::Create()),
      _services(services),
      _wallet(std::move(wallet)),
      _options(std::move(options)) {
  TView().LevelCapInfoClicked.Add<&EquipCardViewController::OnLevelCapInfo>(this);
  ViewControllerDismissed.Add<&EquipCardViewController::OnDismissed>(this);
  // Comes last because it reads _options and adds cards to the finished view. The grid is
  // therefore complete before Present starts the wave over its children.
  SetupAllCards();
}

void EquipCardViewController::Present() {
  _wallet->AddOnView(TView());
  TView().PlayCardsPopUpAnimation(0.1f);
}

// Without a deck in the options the active deck is looked up on each call, so the page follows a
// change of the active deck.
const metagame::Deck& EquipCardViewController::CurrentDeck() const {
  return _options.Deck ? *_options.Deck : _services->Caches->PlayerInventoryCache->ActiveDeck();
}

ItemCardView* EquipCardViewController::GetOwnedCardCell(const std::string& itemId) const {
  const auto cell = _itemIdToCell.find(itemId);
  return cell == _itemIdToCell.end() ? nullptr : cell->second.Get();
}

// A given Selected overrides the deck. Otherwise the deck's card of the same type decides, and
// ResolvePrimary turns its id into the primary one before comparing, so a deck that holds another
// form still marks the listed card.
bool EquipCardViewController::IsItemEquipped(const std::string& itemId) const {
  if (!_options.Selected.empty()) return _options.Selected == itemId;
  const metagame::PlayerItemInfo* const inPlace =
      CurrentDeck().TryGetItemInfo(_services->Configs->ItemsConfig->GetItemConfig(itemId).MetagameInfo.Type);
  return inPlace && _services->Configs->ItemsConfig->ResolvePrimary(inPlace->ItemId) == itemId;
}

void EquipCardViewController::SetupAllCards() {
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  // The tuple compares from left to right and false sorts before true. With OwnedFirst an owned
  // card of tour 5 precedes a missing one of tour 1; without it the first part is false for all
  // cards and the tour decides. Ties in tour and rarity keep the order in which the items were
  // given.
  std::ranges::stable_sort(_options.Items, {}, [&](const ItemConfig* item) {
    const metagame::MetagameItemInfo& info = item->MetagameInfo;
    return std::tuple(_options.OwnedFirst && !inventory.GetPlayerItemInfo(item->Id), info.UnlockTourNumber(),
                      info.Rarity);
  });
  for (const ItemConfig* item : _options.Items)
    if (IsItemEquipped(item->Id)) ShowItem(item->Id);
  const std::optional<int32_t> cap = CurrentDeck().GetCharDisplayLevelCap();
  bool exceedsCap = false;
  for (const ItemConfig* item : _options.Items) {
    ItemCardView& view = TView().AddCard();
    view.GetObject().name = item->Id;
    if (const metagame::PlayerItemInfo* owned = inventory.GetPlayerItemInfo(item->Id)) {
      // Owned cards alone enter the map, because its size is later shown as the owned count. An id
      // listed twice would count once there but twice in the total.
      _itemIdToCell[item->Id] = &view;
      SetupOwnedCard(view, *item);
      // A level equal to the cap does not count as exceeding it. With a cap of 10, cards of levels
      // 9 and 10 bring up no message, while one of level 12 does.
      exceedsCap |= cap && *cap < item->GetDisplayLevel(owned->Level);
      continue;
    }
    view.Setup(ItemCardKind::DeckInternalLocked, PlayerCard(_services, item->Id));
    // Captures copies of the services and the tour instead of this, so the callback needs nothing
    // from the controller.
    view.SetupClickCallback([services = _services, tour = item->MetagameInfo.UnlockTourNumber()] {
      ShowToast(services, "overlay_card_locked", {tour});
    });
  }
  // A name from the options comes first. Otherwise the first item's type names the whole list,
  // which fits as long as the items share a type. The check for an empty list must precede
  // front().
  const std::string_view key =
      !_options.CategoryNameKey.empty() ? _options.CategoryNameKey
      : _options.Items.empty()
          ? std::string_view()
          : metagame::MetagameItemTypeExtension::GetNameKey(_options.Items.front()->MetagameInfo.Type);
  TView().SetupCardsCategory(Localizer::Localize(key), int32_t(_itemIdToCell.size()),
                             int32_t(_options.Items.size()));
  // exceedsCap can only become true when there is a cap, so reading *cap in this branch is valid.
  TView().SetupLevelCapMessage(
      exceedsCap ? std::optional(Localizer::Localize(
                       "trophies_per_character_level_cap_msg",
                       {_services->ItemAssets->GetItemName(CurrentDeck().CharacterItemId()), *cap}))
                 : std::nullopt);
}

// Shows the item together with everything else that the champion wears.
void EquipCardViewController::ShowItem(const std::string& itemId) {
  const auto type = _services->Configs->ItemsConfig->GetItemConfig(itemId).MetagameInfo.Type;
  // For a type the camera cannot show, the stage keeps its present state: hidden, or with the item
  // shown before.
  if (!EquipViewCamera::CanShow(type)) return;
  std::vector<std::string> items = CurrentDeck().EquippedItemsIds();
  // The deck's own card of this type is not taken out of the list. The new item is appended after
  // it.
  items.push_back(itemId);
  TView().ShowItem(_services->ItemAssets->GetLook(items, CurrentDeck().Skin), type);
}

// Serves both the first setup and later refreshes of the same view. The player must own the item,
// since the inventory entry is dereferenced unchecked. The click callback keeps a reference to
// item, so the config must outlive the card.
void EquipCardViewController::SetupOwnedCard(ItemCardView& view, const ItemConfig& item) {
  const metagame::PlayerItemInfo& owned =
      *_services->Caches->PlayerInventoryCache->GetPlayerItemInfo(item.Id);
  ItemCardInfo card = PlayerCard(_services, item.Id);
  card.Attributes = _services->ItemAttributeFactory->GetItemRelevantAttributes(
      CurrentDeck().GetItemLevel(owned, item, metagame::AttributeSelect::Regular));
  card.IsEquipped = IsItemEquipped(item.Id);
  // Two caps apply here: this one comes from the deck's champion, the one passed to SetupCardCap
  // further down was chosen for the lineup.
  SetCharacterCap(_services, card, CurrentDeck().GetCharDisplayLevelCap());
  // Must be read before card is moved into Setup.
  const bool completesWithGems = card.IsGemUpgrade;
  view.Setup(ItemCardKind::DeckInternal, std::move(card));
  if (completesWithGems) view.CardActivateBadge(CardBadgeType::PurchaseWithGems);
  view.SetupCardCap(_options.LevelCap);
  view.SetupClickCallback([this, &item] { OnCardClicked(item); });
}

void EquipCardViewController::OnCardClicked(const ItemConfig& item) {
  if (item.IsCharacter()) return OpenChampion(item);
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  // The popup needs a shared pointer, which CurrentDeck does not provide, so the active deck is
  // fetched from the list by its id. An id outside the list makes at() throw.
  const auto deck = _options.Deck ? _options.Deck : inventory.GetDecks().at(size_t(inventory.ActiveDeckId()));
  const auto popup = CreateUpgradeCardViewController(
      _services, _wallet, {.ItemId = item.Id, .Deck = deck, .LevelCap = _options.LevelCap});
  popup->TView().Own(popup->Equipped.Add([this, id = item.Id] { OnEquipped(id); }));
  // The lookup with at() relies on the touched card being in the map, which holds because only
  // SetupOwnedCard installs this handler.
  popup->TView().Own(popup->Changed.Add([this, &item] { SetupOwnedCard(*_itemIdToCell.at(item.Id), item); }));
  popup->TView().Own(popup->Closed.Add([this] { CardInfoClosed(); }));
  PresentViewController(popup);
  CardInfoPresented(popup);

  ItemCardView& view = *_itemIdToCell.at(item.Id);
  const auto client = CreateItemClient(_services);
  // The request is not awaited. The card loses its mark at once, whatever the answer turns out to
  // be.
  if (inventory.GetPlayerItemInfo(item.Id)->IsNew) {
    client->MarkItemAsSeen(item.Id).Forget();
    view.UpdateNewState(false);
  }
  if (inventory.ShouldShowPurchaseWithGemsBadge(item.Id)) {
    client->DismissPurchaseWithGemsBadge(item.Id).Forget();
    view.Badge().DeactivateBadge();
    view.SetupGemUpgradeVisual(false);
  }
}

// Champions are only listed for spending their wildcards.
void EquipCardViewController::OpenChampion(const ItemConfig& champion) {
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  // An empty form means that no preference is stored, and the champion's own id is used to find
  // the deck. If there is no deck, the touch has no effect.
  const std::string form = inventory.GetPreferredForm(champion.Id);
  const auto deck = inventory.GetSelectedDeckAndTabIndex(form.empty() ? champion.Id : form).first;
  if (!deck) return;
  const auto page = CreateCharacterDeckViewController(_services, _wallet, deck, "Wildcard Upgrade Listing");
  // Kept weakly, just to recognise the page when it is dismissed, without prolonging its life.
  _championPage = page;
  PresentViewController(page);
}

// The champion may have been upgraded or selected on their page.
void EquipCardViewController::OnDismissed(ViewController& screen) {
  // Other screens, such as the upgrade popup, can be reported here too. An expired pointer yields
  // null, which never equals the address of screen.
  if (_championPage.lock().get() != &screen) return;
  for (const auto& [id, view] : _itemIdToCell)
    SetupOwnedCard(*view, _services->Configs->ItemsConfig->GetItemConfig(id));
}

void EquipCardViewController::OnEquipped(const std::string& itemId) {
  // Updated first, so that a later SetupOwnedCard agrees with the new choice. If Selected was
  // empty it stays empty, and the deck goes on deciding.
  if (!_options.Selected.empty()) _options.Selected = itemId;
  if (_options.OnSelect) _options.OnSelect(itemId);
  ShowItem(itemId);
  if (NewcomerGuide::IsNeeded(_services)) _services->Analytics->TutorialEquippedCard(itemId);
  const metagame::ItemConfigCollection& items = *_services->Configs->ItemsConfig;
  const auto type = items.GetItemConfig(itemId).MetagameInfo.Type;
  // Sets the state on all owned cards of this type, which also clears the mark on the former one.
  // In a mixed list, cards of other types keep theirs.
  for (const auto& [id, view] : _itemIdToCell)
    if (items.GetItemConfig(id).MetagameInfo.Type == type) view->UpdateEquippedState(id == itemId);
}

void EquipCardViewController::OnLevelCapInfo() {
  const metagame::Deck& deck = CurrentDeck();
  // The cap is asked for again at the time of the touch; without one no popup opens.
  if (const std::optional<int32_t> cap = deck.GetCharDisplayLevelCap())
    PresentViewController(CreateLevelCapInfoPopupViewController(_services, deck.GetCharDisplayLevel(), *cap));
}

std::shared_ptr<EquipCardViewController> CreateEquipCardViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, EquipCardOptions options) {
  return core::Make<EquipCardViewController>(services, std::move(wallet), std::move(options));
}

}  // namespace ui
