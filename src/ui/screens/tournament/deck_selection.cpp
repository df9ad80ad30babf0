/*
 * Lets the player pick a deck for a tournament, from the unlocked decks of their active character,
 * with levels capped. The controller fills the list in its constructor and then listens to the
 * view. A press travels from a card's button through the card's Clicked to the view's DeckClicked,
 * which adds the deck's id, and on to the controller, which marks the deck and equips it.
 */
#include "ui/screens/tournament/deck_selection.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/cards/attribute_views.h"
#include "ui/cards/card_widgets.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/champion_card.h"
#include "ui/screens/feature_clients.h"

namespace ui {

using metagame::ItemType;

static constexpr float kCard = 276, kCardGap = 18;

// Lays out an empty card. Setup() fills it, and SetupSelected() adds the border and shows or hides
// the tag.
TournamentCharacterDeckCard& TournamentCharacterDeckCard::Create(theme::Parent parent) {
  Image& ground = theme::CreatePanel(parent, {900, kCard}, {});
  ground.GetObject().name = "Deck";
  ground.GetRect().SetHints({.preferred = {-1, kCard}, .flexible = {1, -1}});
  auto& card = ground.GetObject().Add<TournamentCharacterDeckCard>();
  // The whole ground is the button. The plates on it take no touches, so that a press on them
  // reaches it.
  ground.GetObject().Add<AnimatedButton>().Clicked.Add<&TournamentCharacterDeckCard::Clicked>(&card);
  card._ground = &ground;

  card._characterImage = &theme::Pin(theme::CreateIcon(ground, ""), {0, 0.5f}, {122, 0}, {212, 212});
  Image& string = theme::Pin(theme::CreatePanel(ground, {}, theme::LevelPlate), {0, 0}, {194, 56}, {84, 84});
  string.takesTouches = false;
  card._consumableImage = &theme::CreateIcon(string, "", 66);

  Image& shade = theme::CreatePanel(ground, {}, Surface(theme::Night.WithAlpha(0.6f), 18));
  shade.takesTouches = false;
  // The dark plate begins at 244, just right of the portrait, which ends at 122 + 212 / 2 = 228.
  shade.GetRect().Fill(244, 14, 14, 14);
  string.GetTransform().SetAsLast();

  card._deckNumber = &theme::CreateText(ground, "", theme::Strong(core::Color::White, 46).At(Align::Left));
  card._deckNumber->GetRect().Fill(268, kCard - 84, 300, 22);
  // Only the caption is kept, as the bolt beside it never changes.
  card._deckPower =
      &theme::CaptionOf(theme::Pin(theme::CreateLabel(ground, "bolt", ""), {1, 1}, {-148, -54}, {230, 62}));
  card._attributesHolder = &RectTransform::Create("Attributes", &ground.GetTransform());
  // Leaves 276 - 22 - 92 = 162 units of height, enough for two rows of cells: 76 + 8 + 76 = 160.
  card._attributesHolder->Fill(268, 22, 30, 92);
  card._attributesHolder->GetObject().Add<Grid>(GridStyle{.columns = 4, .cell = {0, 76}, .spacing = {8, 8}});
  card._selectedTag =
      &theme::Pin(theme::CreatePill(ground, "", theme::Tone::Green), {0, 1}, {128, -8}, {210, 52});
  Localizer::ApplyLocalization(&theme::CaptionOf(*card._selectedTag), "tournaments_deck_selected");
  return card;
}

// Expects a deck that has already been capped, so that power and attributes are those that count
// in the tournament. Call it once per card: it adds attribute cells and doesn't remove earlier
// ones.
void TournamentCharacterDeckCard::Setup(const Services& services, const metagame::Deck& capped,
                                        int32_t deckNumber) {
  const metagame::MetagameConfigCollection& configs = *services->Configs;
  // Replaces the whole surface, including any border. That is why SetupSelected() has to come
  // after this.
  _ground->surface =
      Surface(ChampionFill(services->ItemAssets->GetCharacterItemAsset(capped.CharacterItemId())), 28)
          .Shadow(8, 5);
  _characterImage->sprite = services->ItemAssets->GetCharacterCardSprite(capped.CharacterItemId());
  if (capped.HasItemEquipped(ItemType::STRING))
    if (const auto sprite = services->ItemAssets->GetItemSprite(capped[ItemType::STRING]->ItemId))
      _loading = sprite->ApplyToCallback(
          [image = _consumableImage](const std::shared_ptr<Sprite>& loaded) { image->sprite = loaded; });
  Localizer::ApplyLocalization(_deckNumber.Get(), "tournament_deck_number", {deckNumber});
  _deckPower->SetText(core::FormatNumber(capped.GetDeckPower(*configs.AttributesConfig), "N0"));
  const float slowdown = services->Caches->PlayerCache->SlowdownFactor();
  for (const ItemAttributeData& attribute :
       GetDeckAttributes(capped, configs.AttributesConfig, metagame::AttributeSelect::Regular)) {
    // A skipped attribute gets no cell, so the grid has no gaps.
    if (!attribute.IsRelevantToDisplay()) continue;
    RectTransform& cell = RectTransform::Create("Attribute", _attributesHolder.Get());
    Image& icon = theme::Pin(CreateAttributeIcon(cell, 58), {0, 0.5f}, {32, 0}, {58, 58});
    ShowAttribute(icon, attribute);
    // The number starts at 72, clear of the icon, which ends at 32 + 58 / 2 = 61.
    theme::CreateText(cell, LineupNumber(attribute, slowdown).Text,
                      theme::Strong(core::Color::White, 40).At(Align::Left))
        .GetRect()
        .Fill(72, 0, 0, 0);
  }
}

void TournamentCharacterDeckCard::SetupSelected(bool selected) {
  _selectedTag->GetObject().SetActive(selected);
  // Sets the border in both cases, so a card that loses the selection gets its thin, pale border
  // back.
  _ground->surface.Border(selected ? 8.f : 3.f,
                          selected ? theme::PaleGold : core::Color::White.WithAlpha(0.5f));
}

TournamentDeckSelectionView& TournamentDeckSelectionView::Create(int32_t capLevel) {
  auto& view = PopupView::Create<TournamentDeckSelectionView>("TournamentDeckSelectionView",
                                                              "tournaments_decks_title");
  Localizer::ApplyLocalization(&view.AddText(""), "tournaments_decks_cap", {capLevel});
  RectTransform& room = RectTransform::Create("Decks", &view.Panel());
  // Room for a single card at first. AddDeck() enlarges it as cards arrive.
  room.SetSize({900, kCard + 14});
  const theme::ScrollColumn column = theme::CreateScrollColumn(room);
  view._scroll = &column.view;
  view._cards = &column.content;
  view._cards->GetObject().Get<Column>()->SetStyle(
      {.spacing = kCardGap, .padding = {0, 8, 0, 26}, .stretch = true});
  view.AddButton("OpenDeck", "tournaments_decks_edit", view.OpenDeckClicked, theme::ButtonStyle::Green);
  return view;
}

void TournamentDeckSelectionView::AddDeck(const Services& services, const metagame::Deck& capped,
                                          int32_t deckNumber, bool isSelected) {
  constexpr size_t most = 4;  // decks that fit without scrolling
  auto& card = TournamentCharacterDeckCard::Create(*_cards);
  card.Setup(services, capped, deckNumber);
  card.SetupSelected(isSelected);
  // The id is copied into the callback because `capped` is a reference that may not outlive this
  // call.
  card.Own(card.Clicked.Add([this, id = capped.Id] { DeckClicked(id); }));
  _decks[capped.Id] = &card;
  const auto shown = float(std::min(_decks.size(), most));
  // Grows the box two levels above the cards, up to four decks. Two cards with their gap and
  // padding need 276 * 2 + 18 + 8 + 26 = 604 units and get 608, so they don't scroll. Five need
  // 1486 and get 1196.
  RectTransform::Of(_cards->Parent()->Parent())->SetSize({900, shown * (kCard + kCardGap) + 20});
}

// The id must belong to a deck that was added, since its card is looked up without a fallback.
void TournamentDeckSelectionView::Select(int32_t deckId) {
  for (const auto& [id, card] : _decks) card->SetupSelected(id == deckId);
  const auto place = static_cast<float>(_decks.at(deckId)->GetTransform().SiblingIndex());
  // Centres the card in the view. For the fourth card (place 3) in a view 1196 high, this gives 3
  // * 294 - 460 = 422. The second card gives -166, which the clamp below turns into 0.
  const float middle = place * (kCard + kCardGap) + (kCard - _scroll->GetRect().Size().y) / 2;
  _scroll->ScrollTo({0, std::clamp(middle, 0.f, _scroll->End().y)}, 0.5f);
}

TournamentDeckSelectionViewController::TournamentDeckSelectionViewController(const Services& services,
                                                                             int32_t capLevel)
    : PopupViewController(TournamentDeckSelectionView::Create(capLevel)), _services(services) {
  const metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  int32_t number = 0;
  // Locked decks are left out before counting, so the numbers on the cards run from 1 without
  // gaps.
  for (const auto& deck : inventory.GetDecksByCharacter(inventory.ActiveDeck().CharacterItemId()))
    if (!deck->Locked)
      TView().AddDeck(services, deck->Cap(capLevel), ++number, deck->Id == inventory.ActiveDeckId());
  TView().DeckClicked.Add<&TournamentDeckSelectionViewController::OnDeckClick>(this);
  TView().OpenDeckClicked.Add<&TournamentDeckSelectionViewController::OnOpenDeck>(this);
}

void TournamentDeckSelectionViewController::OnDeckClick(int32_t deckId) {
  TView().Select(deckId);
  // The mark has already moved by now. Nothing here waits for the request or uses its result.
  CreateItemClient(_services)->EquipDeck(deckId).Forget();
}

void TournamentDeckSelectionViewController::OnOpenDeck() {
  // The deck opens only once this popup has closed. The controller may be gone by then, so the
  // callback holds a Ref and tests it first.
  Close([self = core::Ref<TournamentDeckSelectionViewController>(this)] {
    if (self) self->OpenDeck();
  });
}

std::shared_ptr<TournamentDeckSelectionViewController> CreateTournamentDeckSelectionViewController(
    const Services& services, int32_t capLevel) {
  return core::Make<TournamentDeckSelectionViewController>(services, capLevel);
}

}  // namespace ui
