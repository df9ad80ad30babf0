/*
 * Shows champions as large cards: either a single one, or a list that snaps from card to card
 * above a strip of portraits. The view owns the layout and scrolling and raises `CardShown` when a
 * card needs content; the controller answers with data gathered in `InfoOf`. Scrolling settles the
 * selection in `OnMoved`, which tells the controller through `SelectedChanged`, and a touch on a
 * portrait takes the same path by moving the list. Each champion is kept under their primary form,
 * while their deck decides which form is shown. After an action that changes a deck, `Refresh`
 * fills the cards and portraits again.
 */
#include "ui/screens/lineup/character_deck.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/list_area.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/common/champion_card.h"
#include "ui/screens/common/info_popup.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/character_compare.h"
#include "ui/screens/lineup/deck_tabs.h"
#include "ui/screens/lineup/legend_bio_popup.h"
#include "ui/screens/signaturemoves/shards_progress.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using core::Color;
using theme::Tone;

static constexpr float kChampionStrip = 190, kChampionButton = 150, kBetweenChampions = 30;

CharacterDeckView& CharacterDeckView::Create(int champions) {
  auto& view = ScreenView::Create<CharacterDeckView>("CharacterDeckView");
  view.FillWindow();
  view._compareButton = &view.AddHeaderButton("Compare", "swap", view.CompareClicked);
  // Sized for a single champion, too, although no strip is built then. Those entries keep an empty
  // `Ground`, which `SetupButton` checks for.
  view._buttons.resize(size_t(champions));
  if (champions == 1) {
    view._onlyCard = &CharacterDeckCardView::Create(view.Content());
  } else {
    view.BuildCards();
    view.BuildStrip();
  }
  return view;
}

// Creates a view that scrolls from side to side.
template <class T>
static T& CreateHorizontal(core::Transform& parent, std::string name) {
  RectTransform& area = RectTransform::Create(std::move(name), &parent);
  area.GetObject().Add<TouchArea>();
  auto& scroll = area.GetObject().Add<T>();
  scroll.horizontal = true;
  scroll.vertical = false;
  RectTransform& content = RectTransform::Create("content", &area);
  // Tied to the left edge and the full height, so the content grows to the right as it gets wider.
  content.SetAnchors({0, 0}, {0, 1});
  content.SetPivot({0, 0.5f});
  scroll.SetContent(content);
  return scroll;
}

void CharacterDeckView::BuildCards() {
  _cards = &CreateHorizontal<RecyclingList>(Content(), "Cards");
  _cards->GetRect().Fill(0, kChampionStrip, 0, 0);
  _cards->spacing = kBetweenChampions;
  _cards->snapping.on = true;
  _cards->SetDelegate(this);
  _cell = &CreateListCell(*_cards, "Champion");
  _cell->GetObject().Add<TouchArea>();
  // Catches touches on cards beside the middle. `GetCellView` connects it, and cards let touches
  // through unless they are selected.
  _cell->GetObject().Add<Button>();
  _cards->Moved.Add<&CharacterDeckView::OnMoved>(this);
  // The insets depend on the width of the window, so a new size has to load the cards again.
  _cards->GetRect().Resized.Add<&CharacterDeckView::LoadCards>(this);
}

void CharacterDeckView::BuildStrip() {
  _strip = &CreateHorizontal<ScrollView>(Content(), "Strip");
  _strip->GetRect().SetAnchors({0, 0}, {1, 0});
  _strip->GetRect().SetOffsets({0, 0}, {0, kChampionStrip});
  RectTransform& row = *_strip->Content();
  row.GetObject().Add<Row>(StackStyle{.spacing = 14, .padding = Padding::Sides(theme::Margin, 0)});
  row.FitContent(true, false);
  for (size_t i = 0; i < _buttons.size(); ++i) {
    CharacterButton& button = _buttons[i];
    // This outer panel keeps its place in the row and takes the touches. `ShowSelected` scales
    // just the `Ground` inside it, so the row doesn't shift when the selection changes.
    Image& place = theme::CreatePanel(row, {kChampionButton, kChampionButton}, Surface(Color::Clear));
    place.GetObject().name = "Champion" + std::to_string(i + 1);
    place.color = Color::Clear;
    auto& clicks = place.GetObject().Add<AnimatedButton>();
    clicks.Own(clicks.Clicked.Add([this, i] { Select(int(i), /*animate=*/true); }));
    button.Ground = &theme::CreatePanel(place, {kChampionButton, kChampionButton});
    button.Ground->takesTouches = false;
    button.Picture = &theme::CreateIcon(*button.Ground, "", kChampionButton * 0.78f);
    button.Lock = &theme::CreateIcon(*button.Ground, "lock", 72);
    // Moves the disc inwards from its corner: 22 to the right at the left edge (`corner.x` 0), 22
    // to the left at the right edge, and 20 down in both cases.
    const auto mark = [&](const Tone& tone, core::Vector2 corner, std::string_view icon) {
      Image& disc = theme::CreatePanel(*button.Ground, {}, Surface(tone.Fill(), 100).Border(4));
      disc.takesTouches = false;
      theme::Pin(disc, corner, {corner.x == 0 ? 22.f : -22.f, -20}, {50, 50});
      theme::CreateIcon(disc, icon, 34);
      return &disc;
    };
    button.Equipped = mark(Tone::Green, {1, 1}, "check");
    button.New = mark(Tone::Red, {0, 1}, "star");
  }
}

void CharacterDeckView::SetupButton(int index, const CharacterDeckInfo& info) {
  CharacterButton& button = _buttons[size_t(index)];
  if (!button.Ground) return;
  const bool isClosed = info.IsLocked || info.IsInUse;
  button.Ground->surface = Surface(isClosed ? Tone::Grey.Fill() : info.Color, 100)
                               .Border(8, info.CanUpgrade ? Tone::Green.light : Color::White)
                               .Shadow(8, 5);
  button.Picture->color = isClosed ? Color(0.45f, 0.48f, 0.55f) : Color::White;
  // The callback holds its own reference to the picture rather than to the button entry. Storing
  // the result in `Loading` replaces that of an earlier setup.
  button.Loading = info.Card.Sprite->ApplyToCallback(
      [picture = button.Picture](const std::shared_ptr<Sprite>& sprite) { picture->sprite = sprite; });
  button.Equipped->GetObject().SetActive(info.Card.IsEquipped);
  // The equipped mark wins: a champion who is both new and equipped gets no star.
  button.New->GetObject().SetActive(info.Card.IsNew && !info.Card.IsEquipped);
  button.Lock->GetObject().SetActive(isClosed);
}

void CharacterDeckView::SetupGround(const Fill& color, bool canCompare) {
  Ground().surface = ChampionCard::Ground(color);
  _compareButton->GetObject().SetActive(canCompare);
}

// The insets let the first and the last card stand in the middle, too.
void CharacterDeckView::LoadCards() {
  // If the list is 400 wider than a card, each inset is 200. A list narrower than a card gets 0
  // instead of a negative inset.
  _cards->insetStart = _cards->insetEnd =
      std::max((_cards->GetRect().Size().x - CharacterDeckCardView::Width) / 2, 0.f);
  // In windows wider than a tablet, the portraits stand in the middle.
  constexpr float tablet = 1500;
  const float room = _cards->GetRect().Size().x;
  _strip->Content()->SetHints({.least = {room > tablet ? room : -1, -1}});
  // The list takes its position as a share of the way: index 2 of 5 champions gives 2 / 4 = 0.5.
  // The divisor would be 0 for a single champion, but then there is no list to load.
  _cards->Reload(float(_selected) / float(_buttons.size() - 1));
  OnMoved();
  // Needed even after `OnMoved`, which returns early if the selection is the same as before.
  // Freshly loaded cards still need their touches and sizes set.
  ShowSelected();
}

// Without animation, the index is stored first because `LoadCards` reads it to place the list.
// With animation, `_selected` is left alone: `OnMoved` changes it as the cards pass the middle,
// and so raises `SelectedChanged`. A single card has no list, so there is nothing to move.
void CharacterDeckView::Select(int index, bool animate) {
  if (!animate) _selected = index;
  if (!_cards) return;
  if (!animate) return LoadCards();
  _cards->Jump(index, {0.5f, 0.5f, /*withSpacing=*/false, core::Ease::Linear, /*seconds=*/0.2f});
}

ListCell* CharacterDeckView::GetCellView(RecyclingList& list, int index, int) {
  ListCell& cell = list.Take(*_cell);
  // Cells are reused for other champions. An empty cell is a new one, and this has to be read
  // before the card is put on it below.
  const bool isNew = cell.GetTransform().Children().Count() == 0;
  auto& card = WidgetOn<CharacterDeckCardView>(cell);
  if (isNew) {
    auto& aside = *cell.GetObject().Get<Button>();
    // Connected once for each cell. It asks for `DataIndex` at the time of the click, because the
    // cell may show another champion by then.
    aside.Own(aside.Clicked.Add([this, &cell] { Select(cell.DataIndex(), /*animate=*/true); }));
  }
  CardShown(card, index);
  // A card beside the middle lets the touch through to the cell's button, which brings that card
  // to the middle.
  card.SetTakesTouches(index == _selected);
  return &cell;
}

// Returns null for a champion whose card has no cell at the moment, so callers must check. With a
// single card, the index doesn't matter.
CharacterDeckCardView* CharacterDeckView::CardAt(int index) const {
  if (_onlyCard) return _onlyCard.Get();
  ListCell* const cell = _cards->CellAt(index);
  return cell ? &WidgetOn<CharacterDeckCardView>(*cell) : nullptr;
}

// Cards beside the middle are a little smaller.
void CharacterDeckView::OnMoved() {
  // At position 2.25, card 2 is 0.25 away and gets the scale 1 - 0.08 * 0.25 = 0.98, and card 3
  // gets 0.94. From a distance of one whole card on, the scale stays at 0.92.
  constexpr float smaller = 0.08f, pitch = CharacterDeckCardView::Width + kBetweenChampions;
  const float position = _cards->PositionAlong() / pitch;
  for (int i = _cards->FirstVisible(); i >= 0 && i <= _cards->LastVisible(); ++i)
    if (CharacterDeckCardView* const card = CardAt(i))
      card->GetTransform().SetLocalScale(core::Vector3::One *
                                         (1 - smaller * std::min(std::abs(position - float(i)), 1.f)));
  // The nearest card counts as selected, so 2.25 gives 2. The limits keep the index valid if the
  // list is pulled past either end.
  const int selected = std::clamp(int(std::lround(position)), 0, int(_buttons.size()) - 1);
  // Stores the new index and compares it with the old one in one step. This runs on each movement,
  // and without the early return the controller would be told of a change every time.
  if (std::exchange(_selected, selected) == selected) return;
  ShowSelected();
  SelectedChanged(selected);
}

void CharacterDeckView::ShowSelected() {
  for (int i = 0; i < int(_buttons.size()); ++i) {
    _buttons[size_t(i)].Ground->GetTransform().SetLocalScale(core::Vector3::One *
                                                             (i == _selected ? 1 : 0.8f));
    if (CharacterDeckCardView* const card = CardAt(i)) card->SetTakesTouches(i == _selected);
  }
  // The strip scrolls in proportion to the selection: index 3 of 5 is 0.75 of the way, which is
  // 300 if the strip ends at 400. A strip that fits into the window has no way to go and stays at
  // 0.
  const float share = float(_selected) / float(_buttons.size() - 1);
  _strip->ScrollTo({share * std::max(_strip->End().x, 0.f), 0}, 0.2f);
}

CharacterDeckViewController::CharacterDeckViewController(const Services& services,
                                                         std::shared_ptr<IWalletViewController> wallet,
                                                         std::vector<Champion> champions, int selected,
                                                         std::string_view location)
    : ScreenViewController(CharacterDeckView::Create(int(champions.size()))),
      _services(services),
      _wallet(std::move(wallet)),
      _champions(std::move(champions)),
      _selected(selected),
      _location(location) {
  CharacterDeckView& view = TView();
  view.CompareClicked.Add<&CharacterDeckViewController::OnCompare>(this);
  view.CardShown.Add<&CharacterDeckViewController::OnCardShown>(this);
  view.SelectedChanged.Add<&CharacterDeckViewController::OnSelectedChanged>(this);
  // Has to follow the connections above, because loading the list asks for its cards through
  // `CardShown`.
  view.Select(selected, /*animate=*/false);
  // The single card doesn't come through `GetCellView`. `OnCardShown` finds its handlers during
  // `Refresh` and doesn't add them twice.
  if (_champions.size() == 1) Follow(*view.CardAt(0));
  Refresh();
}

// Must run once for each card widget. The widgets are reused, and a second run would make each
// click act twice.
void CharacterDeckViewController::Follow(CharacterDeckCardView& card) {
  using Self = CharacterDeckViewController;
  card.SelectClicked.Add<&Self::OnSelect>(this);
  card.PlayStyleClicked.Add<&Self::OnPlayStyle>(this);
  card.TrophiesClicked.Add<&Self::OnTrophies>(this);
  card.MoveClicked.Add<&Self::OnSignatureMove>(this);
  card.BioClicked.Add<&Self::OnBio>(this);
  card.LockedClicked.Add<&Self::OnLocked>(this);
  card.FormToggle().Toggled.Add<&Self::OnFormToggled>(this);
  card.Buttons().BuyCardsTooltipOpened.Add<&Self::OnTooltipOpened>(this);
  card.Buttons().BuyWithWildcardPresented.Add<&Self::BuyWithWildcardPresented>(this);
}

void CharacterDeckViewController::Present() {
  _wallet->AddOnView(TView());
  TView().Select(_selected, /*animate=*/false);
  // `SelectedChanged` isn't raised for the champion who is selected at the start, so they are
  // marked here.
  MarkAsSeen();
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  // If a badge announced that a few gems would complete the card, opens the tooltip that offers this.
  const std::string& id = Selected().Id;
  if (_champions.size() > 1 || !inventory.ShouldShowPurchaseWithGemsBadge(id)) return;
  // Dismissed as the tooltip opens, so that the badge doesn't open it again on the next visit.
  CreateItemClient(_services)->DismissPurchaseWithGemsBadge(id).Forget();
  TView().Buttons().OpenWildcards();
}

void CharacterDeckViewController::MarkAsSeen() {
  const std::string& id = Selected().Id;
  const auto* const card = _services->Caches->PlayerInventoryCache->GetPlayerItemInfo(id);
  // Champions the player doesn't own can have no entry. Checking `IsNew` avoids a request each
  // time the selection passes a champion already seen.
  if (card && card->IsNew) CreateItemClient(_services)->MarkItemAsSeen(id).Forget();
}

// The deck knows which form it was made for. Without a deck, the champion is shown in the primary
// form.
std::string CharacterDeckViewController::FormOf(const Champion& champion) const {
  return champion.Deck ? std::string(champion.Deck->CharacterItemId()) : champion.Id;
}

// Two ids are at work here. Level, copies, trophies and the star belong to the primary form in
// `id`; looks, colour, attributes, physique and the signature move come from `form`, the one on
// show.
CharacterDeckInfo CharacterDeckViewController::InfoOf(const Champion& champion) const {
  const metagame::ItemConfigCollection& items = *_services->Configs->ItemsConfig;
  const assets::ItemAssetsFactory& assets = *_services->ItemAssets;
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  const std::string &id = champion.Id, form = FormOf(champion);
  const metagame::ItemConfig &item = items.GetItemConfig(id), &shown = items.GetItemConfig(form);
  const assets::CharacterItemAsset& asset = assets.GetCharacterItemAsset(form);
  const metagame::PlayerItemInfo* const owned = caches.PlayerInventoryCache->GetPlayerItemInfo(id);
  const int32_t level = owned ? owned->Level : 0;
  const auto attributes = [&](int32_t at) {
    return _services->ItemAttributeFactory->GetItemRelevantAttributes(shown, at);
  };

  // A champion with a deck wears its items and skin, others are shown without them. `IsLocked` and
  // `IsInUse` can't both be true, since a champion in use isn't counted as locked.
  CharacterDeckInfo info{.Card = PlayerCard(_services, id),
                         .MaxLevel = item.GetDisplayMaxLevel(),
                         .Maxed = attributes(item.GetMaxLevel()),
                         .Look = champion.Deck ? assets.GetLook(champion.Deck->ItemIds(), champion.Deck->Skin)
                                               : assets.GetLook(std::array{form}, ""),
                         .Adjustment = asset.DeckRecommendationData,
                         .Color = ChampionFill(asset),
                         .PlayStyle = Localizer::Localize(asset.CharacterPlayStyleKey),
                         .Description = Localizer::Localize(asset.CharacterLargerDescriptionKey),
                         .MostTrophies = caches.CharacterTrophyCache->GetMaxTrophies(id),
                         .HasBio = asset.IsLegendary || asset.IsSpecialGuest,
                         .IsPlaying = caches.PlayerInventoryCache->ActiveDeck().CharacterItemId() == form,
                         .IsLocked = !champion.Deck && !champion.IsInUse,
                         .IsInUse = champion.IsInUse};
  info.ShowsMove = _services->Configuration->RemoteConfiguration().SignatureMovesConfiguration.Enabled;
  info.HasMove = _services->Configs->SignatureMovesConfig->GetSignatureMoveConfigByCharacterId(form);
  info.Card.Name = Localizer::Localize(asset.IsLegendary ? asset.ItemFullNameKey : asset.ItemNameKey);
  info.Card.Attributes = attributes(level);
  const bool isReady = item.MetagameInfo.IsUpgradeAvailable(level, info.Card.CopiesOwned);
  // Having enough copies isn't sufficient: a champion without an inventory entry can't be
  // upgraded, even though the preview below may show the next level for them.
  info.CanUpgrade = owned && isReady;
  info.Card.IsEquipped = info.IsPlaying;
  // Without an upgrade at hand, both sets are equal, so the card has no gain to show. At level 3
  // with enough copies, this holds the values of the level after 3.
  info.Upgraded = isReady ? attributes(item.GetNextLevel(level)) : info.Card.Attributes;
  info.Card.IsStarChampion = caches.CharacterTrophyCache->IsStar(id);
  info.Card.IsGrandTour = caches.TrophyRoadCache->IsCharacterTrophiesOnGrandTour(*info.Card.Trophies);
  info.HadMostOnGrandTour = caches.TrophyRoadCache->IsCharacterTrophiesOnGrandTour(info.MostTrophies);
  const auto& body = shown.GetConstantPhysics();
  info.Facts = {Localizer::Localize(asset.IsFemale ? "female_label" : "male_label"),
                Localizer::Localize("champion_age", {asset.Age}),
                LocalizedString(CharacterFixedAttributeData::Parse(body)[0].GetDisplayValue()),
                Localizer::Localize(body.LeftHanded ? "left_handed_label" : "right_handed_label")};
  // Filled only for champions with a second form. The last value says whether the secondary form
  // is the one on show.
  if (const metagame::ItemConfig* secondary = items.GetSecondaryOf(id))
    info.Forms = {assets.GetItemName(id), assets.GetItemName(secondary->Id), form != id};
  return info;
}

// Cards without a cell are skipped, as `GetCellView` asks for their content when they scroll in.
// Portraits exist for the whole list, so each is filled again.
void CharacterDeckViewController::Refresh() {
  for (int i = 0; i < int(_champions.size()); ++i) {
    if (CharacterDeckCardView* const card = TView().CardAt(i)) OnCardShown(*card, i);
    if (_champions.size() > 1) TView().SetupButton(i, InfoOf(_champions[size_t(i)]));
  }
  SetupGround();
}

void CharacterDeckViewController::SetupGround() {
  const std::string form = FormOf(Selected());
  const bool isPlaying = _services->Caches->PlayerInventoryCache->ActiveDeck().CharacterItemId() == form;
  // Comparing needs a deck, which stands for ownership here, and a form other than the current
  // one. The other form of the current champion can be compared.
  TView().SetupGround(ChampionFill(_services->ItemAssets->GetCharacterItemAsset(form)),
                      /*canCompare=*/!isPlaying && Selected().Deck);
}

void CharacterDeckViewController::OnCardShown(CharacterDeckCardView& card, int index) {
  // Reused cards come through here many times. The handlers on `SelectClicked` show that `Follow`
  // has already run for this one.
  if (!card.SelectClicked.HasHandlers()) Follow(card);
  const Champion& champion = _champions[size_t(index)];
  card.Setup(InfoOf(champion));
  // The `Refresh` callback may arrive after the screen has closed, so it holds a reference that it
  // can test, and checks the view as well.
  card.Buttons().Setup(_services, {.ItemId = champion.Id,
                                   .Location = "Inventory",
                                   .Over = this,
                                   .Wallet = _wallet,
                                   .Refresh =
                                       [self = core::Ref<CharacterDeckViewController>(this)] {
                                         if (self && self->View()) self->Refresh();
                                       },
                                   .GemsLocation = "Character Deck View"});
}

void CharacterDeckViewController::OnSelectedChanged(int index) {
  // Stored first, because the calls below work on the selected champion.
  _selected = index;
  _services->MetagameAudio->PlayScrollSelection();
  MarkAsSeen();
  TView().SetupButton(index, InfoOf(Selected()));
  SetupGround();
}

void CharacterDeckViewController::OnLocked() {
  // A champion in use elsewhere isn't locked, so the toast about the tour that unlocks them would
  // be wrong.
  if (Selected().IsInUse) return ShowToast(_services, "overlay_character_already_in_use");
  const metagame::ItemConfig& config = _services->Configs->ItemsConfig->GetItemConfig(Selected().Id);
  ShowToast(_services, "overlay_card_locked", {config.MetagameInfo.UnlockTourNumber()});
}

void CharacterDeckViewController::OnSelect() {
  // Copied, because equipping below changes the active deck. Resolving it to the primary form
  // tells a change of form from a change of champion, and only the latter is reported as a new
  // card.
  const std::string before(_services->Caches->PlayerInventoryCache->ActiveDeck().CharacterItemId());
  const bool isOtherForm = _services->Configs->ItemsConfig->ResolvePrimary(before) == Selected().Id;
  if (!isOtherForm)
    _services->Analytics->EquippedNewCard(std::string(FormOf(Selected())), before, _location, false,
                                          Selected().Deck->Id);
  CreateItemClient(_services)->EquipDeck(Selected().Deck->Id).Forget();
  Refresh();
}

// The other form has its own decks. Shows the one with the same number.
void CharacterDeckViewController::OnFormToggled() {
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  const std::string& id = Selected().Id;
  const metagame::ItemConfig* const secondary = _services->Configs->ItemsConfig->GetSecondaryOf(id);
  // Switches to the secondary form only if there is one and the primary form is on show. In the
  // remaining cases it returns to the primary form.
  const std::string& other = secondary && FormOf(Selected()) == id ? secondary->Id : id;
  if (const auto deck = inventory.TryResolveFormDeck(other, inventory.GetDeckTabIndex(Selected().Deck->Id)))
    Selected().Deck = deck;
  else
    logging::Error("Cannot switch form: no decks for {characterId}", {other});
  // Runs after a failure, too: the deck is unchanged then, so the card and its toggle go back to
  // the form that is still selected.
  Refresh();
}

void CharacterDeckViewController::OnPlayStyle() {
  constexpr std::string_view popups[] = {"PlayStylePopupView_AgressiveBaseliner",
                                         "PlayStylePopupView_AllAround", "PlayStylePopupView_ServeVolley",
                                         "PlayStylePopupView_CounterPuncher"};
  // The number of the play style is the index into `popups`, so the order of that list must follow
  // the enum. A style beyond its end opens nothing.
  const auto style = size_t(_services->ItemAssets->GetCharacterItemAsset(FormOf(Selected())).PlayStyle);
  if (style < std::size(popups)) PresentViewController(CreateBasicInfoPopupViewController(popups[style]));
}

void CharacterDeckViewController::OnTrophies() {
  // The name is put together from the parts that apply. For a champion who isn't the star, with
  // changing unlocked, it ends up as "StarChampionInfoPopupView_NonStar_Change".
  std::string popup = "StarChampionInfoPopupView";
  if (!_services->Caches->CharacterTrophyCache->IsStar(Selected().Id)) popup += "_NonStar";
  if (_services->Caches->TrophyRoadCache->IsChangeStarChampionUnlocked()) popup += "_Change";
  PresentViewController(CreateBasicInfoPopupViewController(popup));
}

void CharacterDeckViewController::OnSignatureMove() {
  if (!_services->Configs->SignatureMovesConfig->GetSignatureMoveConfigByCharacterId(FormOf(Selected())))
    return ShowToast(_services, "feature_coming_soon");
  _openingMove.Start([this] { return OpenSignatureMove(); });
}

core::Task<> CharacterDeckViewController::OpenSignatureMove() {
  // The screen may be gone by the time the art has loaded. The reference is taken before waiting
  // and tested afterwards, ahead of any use of the members.
  const core::Ref<CharacterDeckViewController> self = this;
  const core::Task<bool> loading = LoadSignatureMoveArt(this, _services);
  const bool isReady = co_await loading;
  if (self && isReady)
    PresentOnTop(CreateSignatureMoveShardsProgressViewController(_services, FormOf(Selected())));
}

void CharacterDeckViewController::OnBio() {
  PresentViewController(CreateLegendChampionBioPopupViewController(
      _services, _services->ItemAssets->GetCharacterItemAsset(FormOf(Selected()))));
}

// Compares the selected champion with the current one.
void CharacterDeckViewController::OnCompare() {
  const std::string playing(_services->Caches->PlayerInventoryCache->ActiveDeck().CharacterItemId());
  PresentViewController(
      CreateCharacterCompareViewController(_services, playing, std::string(FormOf(Selected()))));
}

void CharacterDeckViewController::OnTooltipOpened() {
  _services->Analytics->OpenBuyCardsToolTip("CharacterDeckView");
  // Passes the event on, so the owner of this screen can react without knowing its cards.
  BuyCardsTooltipOpened();
}

std::shared_ptr<CharacterDeckViewController> CreateCharacterDeckViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    std::shared_ptr<const metagame::Deck> deck, std::string_view location) {
  // Must be read before the deck is moved into the champion below. The deck may be for the
  // secondary form, which `FormOf` then still shows.
  const std::string id(services->Configs->ItemsConfig->ResolvePrimary(deck->CharacterItemId()));
  return core::Make<CharacterDeckViewController>(
      services, std::move(wallet),
      std::vector<CharacterDeckViewController::Champion>{{.Id = id, .Deck = std::move(deck)}}, 0, location);
}

std::shared_ptr<CharacterDeckViewController> CreateCharacterDeckViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    std::vector<metagame::CharacterItemState> champions) {
  using State = metagame::CharacterItemState;
  // Sorts by the tour that unlocks a champion, then by their order within it: (1, 7) comes before
  // (2, 3). Equal pairs keep the order they came in.
  std::ranges::stable_sort(champions, {}, [&](const State& champion) {
    return std::pair(champion.Config->MetagameInfo.UnlockTourNumber(),
                     services->ItemAssets->GetCharacterItemAsset(champion.ItemId()).Order);
  });
  // Searched after sorting, since the index must fit the sorted list. If nobody is equipped, the
  // first champion is selected.
  const auto equipped = std::ranges::find_if(champions, &State::Equipped);
  const auto selected = equipped == champions.end() ? 0 : int(equipped - champions.begin());
  std::vector<CharacterDeckViewController::Champion> shown;
  for (const State& champion : champions) {
    // A blocked champion gets no deck, and `InfoOf` reads the missing deck as locked. One in use
    // does get a deck, but is marked so that the card stays closed.
    const bool isOwned = champion.AvailabilityStatus != State::Availability::Blocked;
    shown.push_back({.Id = champion.ItemId(),
                     .Deck = isOwned ? services->Caches->PlayerInventoryCache
                                           ->GetSelectedDeckAndTabIndex(champion.VisualId())
                                           .first
                                     : nullptr,
                     .IsInUse = champion.AvailabilityStatus == State::Availability::InUse});
  }
  return core::Make<CharacterDeckViewController>(services, std::move(wallet), std::move(shown), selected);
}

}  // namespace ui
