/*
 * Asks the player to confirm another star champion, and shows the new star in a second popup. Both
 * take their cards from StarChampionCard, which reads the caches, and show a countdown from
 * AddCountdown. On a click the first controller checks that the change is still allowed, sends it,
 * closes, and raises Confirmed once the popup has closed. The second popup is made by its own
 * function and is not opened by the first.
 */
#include "ui/screens/trophyroad/change_star_champion.h"

#include "analytics/rudara_analytics.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/trophyroad/season_countdown.h"
#include "ui/screens/trophyroad/star_champion_widgets.h"

namespace ui {

// Shows the time until the star champion can be changed again.
static void AddCountdown(PopupView& view, std::optional<metagame::PlayerGrandTourSeason> season) {
  RectTransform& time = RectTransform::Create("Time", &view.Panel());
  time.GetObject().Add<Row>();
  auto& countdown = GrandTourSeasonCountdownView::Create(time, 38);
  countdown.SetForegroundColor(theme::SoftInk);
  countdown.Setup(std::move(season), "tpc_next_change_available");
}

// Starts from the player's usual card and takes off the new and equipped marks, which do not
// matter in this choice. A character without a trophy count is treated as having 0 when the grand
// tour is looked up.
ItemCardInfo StarChampionCard(const Services& services, const std::string& characterId) {
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  ItemCardInfo card = PlayerCard(services, characterId);
  card.IsNew = card.IsEquipped = false;
  card.IsStarChampion = caches.CharacterTrophyCache->IsStar(characterId);
  card.IsGrandTour = caches.TrophyRoadCache->IsCharacterTrophiesOnGrandTour(card.Trophies.value_or(0));
  return card;
}

// The same card with the power of the character's selected deck as its level. Without a deck, the
// level stays as PlayerCard set it.
ItemCardInfo StarChampionPowerCard(const Services& services, const std::string& characterId) {
  ItemCardInfo card = StarChampionCard(services, characterId);
  const auto deck = services->Caches->PlayerInventoryCache->GetSelectedDeckAndTabIndex(characterId).first;
  if (deck) card.ChampionLevel = deck->GetDeckPower(*services->Configs->AttributesConfig);
  return card;
}

// The question

ChangeStarChampionPopupView& ChangeStarChampionPopupView::Create() {
  return PopupView::Create<ChangeStarChampionPopupView>("ChangeStarChampionPopupView",
                                                        "change_star_champion_title");
}

void ChangeStarChampionPopupView::Setup(ItemCardInfo current, ItemCardInfo next,
                                        std::optional<metagame::PlayerGrandTourSeason> season) {
  // Copied before next is moved into its card, since the text below needs it.
  const LocalizedString name = next.Name;
  RectTransform& row = RectTransform::Create("Champions", &Panel());
  row.GetObject().Add<Row>(StackStyle{.spacing = 30});
  constexpr core::Vector2 size{362, 484};
  ItemCardView::Create(row, size).Setup(ItemCardKind::Champion, std::move(current));
  theme::CreateIcon(row, "next", 96).color = theme::FaintInk;
  ItemCardView::Create(row, size).Setup(ItemCardKind::Champion, std::move(next));
  Localizer::ApplyLocalization(&AddText(""), "tpc_choose_new_star_champion", {name});
  AddCountdown(*this, std::move(season));
  AddButton("Change", "tpc_change_button", ChangeClicked, theme::ButtonStyle::Green);
}

ChangeStarChampionPopupViewController::ChangeStarChampionPopupViewController(const Services& services,
                                                                             std::string targetCharacterId)
    : PopupViewController(ChangeStarChampionPopupView::Create()),
      _services(services),
      _targetCharacterId(std::move(targetCharacterId)) {
  const std::string& star = _services->Caches->CharacterTrophyCache->GetStarCharacterId();
  // Uses the member, because the parameter has been moved from. The cards show the state of the
  // caches at this moment.
  TView().Setup(StarChampionCard(_services, star), StarChampionCard(_services, _targetCharacterId),
                _services->Caches->TrophyRoadCache->CurrentGrandTourSeason());
  TView().ChangeClicked.Add<&ChangeStarChampionPopupViewController::OnConfirmChange>(this);
}

// Reported here and not in the constructor, so a popup that is made but not presented is not
// counted.
void ChangeStarChampionPopupViewController::Present() {
  PopupViewController::Present();
  _services->Analytics->SendStarChampionSelectionScreen(
      _services->Caches->PlayerCache->HighestUnlockedTour().TourId,
      _services->Caches->TrophyRoadCache->CurrentGrandTourID());
}

// The season may have ended since the popup opened.
void ChangeStarChampionPopupViewController::OnConfirmChange() {
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  // A second click while the popup is leaving would send the change again.
  if (IsLeaving()) return;
  // Closes without Confirmed, so a listener does not take it for a change.
  if (!caches.TrophyRoadCache->CanChangeStarChampion()) return Close();
  // Comes before the request, so that the cache still names the old star.
  _services->Analytics->SendApplyStarChampionSelection(
      caches.CharacterTrophyCache->GetStarCharacterId(), _targetCharacterId,
      caches.PlayerCache->HighestUnlockedTour().TourId, caches.TrophyRoadCache->CurrentGrandTourID());
  // The answer is not awaited: Confirmed tells that the player agreed, not that the change has
  // gone through.
  CreateItemClient(_services)->ChangeStarChampion(_targetCharacterId).Forget();
  // The controller may be gone when the closing ends, so the callback checks its reference first.
  Close([self = core::Ref<ChangeStarChampionPopupViewController>(this)] {
    if (self) self->Confirmed();
  });
}

// The new star

ChangeStarChampionFeedbackView& ChangeStarChampionFeedbackView::Create() {
  return PopupView::Create<ChangeStarChampionFeedbackView>("ChangeStarChampionFeedbackView",
                                                           "star_champion_title");
}

void ChangeStarChampionFeedbackView::Setup(ItemCardInfo star,
                                           std::optional<metagame::PlayerGrandTourSeason> season) {
  // Copied first, as star is moved into the card below.
  const LocalizedString name = star.Name;
  Image& stage = CreateStarStage(Panel(), {873, 740});
  // About 1.33 times the 362 by 484 of the cards in the question, so the proportions are the same.
  theme::Place(ItemCardView::Create(stage), {}, {482, 644}).Setup(ItemCardKind::Champion, std::move(star));
  Localizer::ApplyLocalization(&AddText("", theme::Strong(theme::Ink, 48).Wrapped()),
                               "tpc_character_new_star_champion_confirm", {name});
  AddCountdown(*this, std::move(season));
  AddButton("Continue", "popup_button_ok", CloseClicked, theme::ButtonStyle::Green);
}

std::shared_ptr<ChangeStarChampionPopupViewController> CreateChangeStarChampionPopupViewController(
    const Services& services, const std::string& targetCharacterId) {
  return core::Make<ChangeStarChampionPopupViewController>(services, targetCharacterId);
}

std::shared_ptr<ChangeStarChampionFeedbackViewController> CreateChangeStarChampionFeedbackViewController(
    const Services& services, const std::string& starCharacterId) {
  // The star mark comes from the cache, so the card has it only if the cache already names this
  // character.
  auto& view = ChangeStarChampionFeedbackView::Create();
  view.Setup(StarChampionPowerCard(services, starCharacterId),
             services->Caches->TrophyRoadCache->CurrentGrandTourSeason());
  return core::Make<ChangeStarChampionFeedbackViewController>(view);
}

}  // namespace ui
