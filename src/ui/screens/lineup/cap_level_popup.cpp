/*
 * Tells the player that a tour caps the level of cards, and compares the deck's attributes under
 * the cap with its full ones beside the champion's card. The view is built with empty places,
 * which Setup finds by name and fills. The buttons raise events of the view, and the controller
 * raises its own only after the popup has closed.
 */
#include "ui/screens/lineup/cap_level_popup.h"

#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/items/deck.h"
#include "metagame/model/items/item_level.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/cards/attribute_views.h"
#include "ui/cards/card_widgets.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/lineup/deck_stats_view.h"
#include "ui/screens/signaturemoves/move_texts.h"

namespace ui {

CapLevelView& CapLevelView::Create(bool offersLineup) {
  auto& view = PopupView::Create<CapLevelView>("CapLevelView", "tour_cap_popup_title");
  // Setup looks up this text and the "Deck" row below by name and uses what it finds without a
  // check, so the names must match there.
  view.AddText("").GetObject().name = "Description";
  RectTransform& row = RectTransform::Create("Deck", &view.Panel());
  row.GetObject().Add<Row>(StackStyle{.spacing = 48});
  // Without this button the popup can only be left through Continue.
  if (offersLineup) view.AddButton("Lineup", "champion_menu_equip", view.OpenedLineup);
  view.AddButton("Continue", "popup_button_ok", view.Continued, theme::ButtonStyle::Green);
  return view;
}

void CapLevelView::Setup(const Services& services, const metagame::Deck& deck, int32_t capLevel,
                         int32_t signatureMoveCapLevel) {
  Localizer::ApplyLocalization(Panel().Find("Description")->GetObject().Get<Text>(),
                               "tour_cap_popup_description", {capLevel});
  core::Transform& row = *Panel().Find("Deck");
  auto& champion = ItemCardView::Create(row, {422, 564});
  champion.Setup(ItemCardKind::Profile, DeckCard(services, deck, metagame::ItemType::CHARACTER));
  // The move's cap is compared and shown as one more than the number passed in. With a cap of 4, a
  // move at level 5 gets no icon, while one at level 6 gets an icon that shows 5. It is drawn
  // without colour.
  if (GetMoveLevel(services, deck.CharacterItemId()) > signatureMoveCapLevel + 1)
    theme::Pin(SignatureMoveIconView::Create(champion), {1, 1}, {-92, -48}, SignatureMoveIconView::Size)
        .ShowSignatureMove(signatureMoveCapLevel + 1, /*isColored=*/false);
  const ItemAttributeData::Config& config = services->Configs->AttributesConfig;
  // One function with the same settings computes both sides, so they differ only by the deck
  // passed in.
  const auto attributes = [&](const metagame::Deck& of) {
    return GetDeckAttributes(of, config, metagame::AttributeSelect::Regular);
  };
  // The flag is cleared on a copy, because the caller's deck is const and the capped side still
  // needs it: `deck.Cap` starts from the deck as it was given, while `full` ignores the limit set
  // by the champion's level.
  metagame::Deck full = deck;
  full.CappedByCharacterLevel = false;
  auto& stats = DeckStatsView::Create(row);
  stats.GetObject().Get<Image>()->surface = AttributePanel;
  stats.SetupCappedAttributes(attributes(deck.Cap(capLevel)), attributes(full),
                              services->Caches->PlayerCache->SlowdownFactor());
}

CapLevelViewController::CapLevelViewController(const Services& services, const metagame::Deck& deck,
                                               int32_t capLevel, int32_t signatureMoveCapLevel,
                                               bool offersLineup)
    : PopupViewController(CapLevelView::Create(offersLineup)) {
  TView().Setup(services, deck, capLevel, signatureMoveCapLevel);
  TView().OpenedLineup.Add<&CapLevelViewController::OnOpenedLineup>(this);
  TView().Continued.Add<&CapLevelViewController::OnContinue>(this);
}

// `how` selects which of the controller's events to raise, so one function serves different ways
// out. The event is raised from the callback of Close, which lets a listener open another screen
// without this popup in the way. The Ref guards against the controller being destroyed before the
// callback runs.
void CapLevelViewController::Leave(core::Event<> CapLevelViewController::*how) {
  Close([self = core::Ref<CapLevelViewController>(this), how] {
    if (self) (self.Get()->*how).Raise();
  });
}

std::shared_ptr<CapLevelViewController> CreateCapLevelViewController(const Services& services,
                                                                     const metagame::Deck& deck,
                                                                     int32_t capLevel,
                                                                     int32_t signatureMoveCapLevel,
                                                                     bool offersLineup) {
  return core::Make<CapLevelViewController>(services, deck, capLevel, signatureMoveCapLevel, offersLineup);
}

}  // namespace ui
