/*
 * Builds the page where the player picks a star champion: the current star on a stage, a
 * description with the season countdown, and a grid of cards below. The controller's Present fills
 * the page from the caches, and FindStarChampionCandidates decides which cards appear and in what
 * order. A tap on a card leads to a confirmation popup, its Confirmed event to a feedback popup,
 * and the closing of that one raises Changed. The code here stores no new star itself; it only
 * hands champion ids from step to step.
 */
#include "ui/screens/trophyroad/choose_star_champion.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/kit/vertical_scroll_rect_fade.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/common/info_popup.h"
#include "ui/screens/mainhub/hub_stage.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/trophyroad/change_star_champion.h"
#include "ui/screens/trophyroad/season_countdown.h"
#include "ui/screens/trophyroad/star_champion_widgets.h"

namespace ui {

constexpr core::Vector2 kCardSize = 1.35f * ItemCardView::Size;

// Builds the page from top to bottom, as the scrolled column stacks its children in the order they
// are made. The star's name and the description stay empty until ShowStar and Setup fill them.
ChooseStarChampionView& ChooseStarChampionView::Create() {
  RectTransform& whole = RectTransform::Create("ChooseStarChampionView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<ChooseStarChampionView>();
  RectTransform& room = CreateStageRoom(whole, /*tabs=*/0);
  const theme::ScrollColumn scroll = theme::CreateScrollColumn(room);
  scroll.content.GetObject().Get<Column>()->SetStyle(
      {.spacing = 40, .padding = {36, 60, 36, 30}, .stretch = true});
  VerticalScrollRectFade::CreateForPage(scroll.view);

  Image& heading = theme::CreateHeading(scroll.content, "", theme::Tone::Gold);
  // The heading itself takes no touches; the info button made on it below has its own click event.
  heading.takesTouches = false;
  Localizer::ApplyLocalization(heading.GetObject().GetInChildren<Text>(), "tpc_choose_your_champion");
  AnimatedButton& info = theme::CreateIconButton<AnimatedButton>(heading, "question");
  info.GetObject().name = "Info";
  theme::Pin(info, {1, 0.5f}, {-56, 0}, {96, 84});
  info.Clicked.Add<&ChooseStarChampionView::InfoClicked>(&view);

  Image& stage = CreateStarStage(scroll.content, {1053, 640});
  stage.takesTouches = false;
  view._star =
      &theme::Pin(CharacterPicture::Create(stage, {}, {0.5f, 2.05f}), {0.5f, 0}, {0, 317}, {1041, 622});
  theme::Pin(theme::CreateIcon(stage, "star"), {0, 1}, {110, -110}, {150, 150});
  view._starName = &theme::Pin(theme::CreatePill(stage, ""), {0.5f, 0}, {0, 56}, {420, 72});
  Image& words = theme::CreatePanel(scroll.content, {}, theme::DarkPanel);
  words.takesTouches = false;
  words.GetObject().Add<Column>(StackStyle{.spacing = 20, .padding = {40, 30, 40, 30}, .stretch = true});
  view._descriptionTxt = &theme::CreateText(words, "", theme::Plain(core::Color::White, 42).Wrapped());
  RectTransform& time = RectTransform::Create("Time", &words.GetTransform());
  time.GetObject().Add<Row>();
  view._endCycleIn = &GrandTourSeasonCountdownView::Create(time, 38);
  view._endCycleIn->SetForegroundColor(theme::PaleGold);

  view._unlockedCardsHolder = &RectTransform::Create("Cards", &scroll.content);
  view._unlockedCardsHolder->GetObject().Add<Grid>(
      GridStyle{.columns = 2, .cell = kCardSize, .spacing = {60, 48}, .lastAlign = 0.5f});
  return view;
}

// Removes all cards left from an earlier call, so it has to run before AddCard. The minimum level
// becomes the argument of the description text.
void ChooseStarChampionView::Setup(std::optional<metagame::PlayerGrandTourSeason> season, int32_t minLevel) {
  for (core::Transform& card : _unlockedCardsHolder->Children()) card.GetObject().Destroy();
  Localizer::ApplyLocalization(_descriptionTxt.Get(), "tpc_choose_your_champion_descr", {minLevel});
  _endCycleIn->Setup(std::move(season), "season_ends_in");
}

void ChooseStarChampionView::ShowStar(const assets::Look& look, const LocalizedString& name) {
  _star->Setup(look);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_starName), name);
}

// Adds an empty card to the end of the grid. The caller fills it and sets its click callback, and
// the order of calls is the order on the page.
ItemCardView& ChooseStarChampionView::AddCard() {
  return ItemCardView::Create(*_unlockedCardsHolder, kCardSize);
}

// Pairs each champion with their display level, sorts the pairs, then drops those below the
// threshold. The star gets no exception: with a star at level 3 and others at 9, 7 and 6, the
// threshold is 7 and only the champions at 9 and 7 remain.
StarChampionCandidates FindStarChampionCandidates(const Services& services) {
  constexpr int32_t span = 2;  // in levels, below the best champion
  const metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  std::vector<std::pair<int32_t, std::string>> champions;
  for (const metagame::ItemConfig* champion : inventory.GetAllCharacters())
    champions.emplace_back(champion->GetDisplayLevel(inventory.GetPlayerItemInfo(champion->Id)->Level),
                           champion->Id);
  // Sorts by star first and level second, both descending, since true is greater than false.
  // Champions who tie on both keep the order of the inventory.
  std::ranges::stable_sort(champions, std::greater(), [&](const auto& champion) {
    return std::pair(services->Caches->CharacterTrophyCache->IsStar(champion.second), champion.first);
  });
  StarChampionCandidates candidates;
  // Ends up as the highest level minus the span, but never below the default of 1. A best level of
  // 9 gives 7, while a best level of 2 would give 0 and leaves 1. Without champions it stays 1 and
  // the list of ids is empty.
  for (const auto& [level, id] : champions) candidates.MinLevel = std::max(candidates.MinLevel, level - span);
  for (const auto& [level, id] : champions)
    if (level >= candidates.MinLevel) candidates.Ids.push_back(id);
  return candidates;
}

ChooseStarChampionViewController::ChooseStarChampionViewController(const HubRef& hub)
    : ViewControllerImplementation(ChooseStarChampionView::Create()), _hub(hub) {
  TView().InfoClicked.Add<&ChooseStarChampionViewController::OnInfo>(this);
}

// Setup comes before the cards are added because it empties the grid. The analytics marker started
// here is stopped by Dismiss, so both must use the same name.
void ChooseStarChampionViewController::Present() {
  const Services& services = _hub->Services;
  services->Analytics->StartMarker("EquipChampionView");
  const StarChampionCandidates candidates = FindStarChampionCandidates(services);
  TView().Setup(services->Caches->TrophyRoadCache->CurrentGrandTourSeason(), candidates.MinLevel);
  const std::string& star = services->Caches->CharacterTrophyCache->GetStarCharacterId();
  // The look is made from the items and the skin of the star's selected deck, so the picture shows
  // the star as the player has equipped them.
  const auto deck = services->Caches->PlayerInventoryCache->GetSelectedDeckAndTabIndex(star).first;
  TView().ShowStar(services->ItemAssets->GetLook(deck->ItemIds(), deck->Skin),
                   services->ItemAssets->GetItemName(star));
  for (const std::string& id : candidates.Ids) {
    ItemCardView& card = TView().AddCard();
    card.GetObject().name = id;
    card.Setup(ItemCardKind::Champion, StarChampionCard(services, id));
    // The id is captured as a copy, because the list of candidates ends with this method while the
    // card can be tapped much later.
    card.SetupClickCallback([this, id] { OnChampionClicked(id); });
  }
}

void ChooseStarChampionViewController::Dismiss() {
  _hub->Services->Analytics->StopMarker("EquipChampionView");
}

// Asks for confirmation, except for the current star, where a toast is enough. The popup's view
// owns the subscription, and the callback checks its reference to this controller, which may be
// gone by the time the player confirms.
void ChooseStarChampionViewController::OnChampionClicked(const std::string& characterId) {
  const Services& services = _hub->Services;
  if (services->Caches->CharacterTrophyCache->IsStar(characterId))
    return ShowToast(services, "tpc_change_same_champion");
  const auto popup = CreateChangeStarChampionPopupViewController(services, characterId);
  popup->TView().Own(
      popup->Confirmed.Add([self = core::Ref<ChooseStarChampionViewController>(this), characterId] {
        if (self) self->OnConfirmed(characterId);
      }));
  _hub->Hub->PresentViewController(popup);
}

// Runs after the confirmation popup has closed, so the two popups follow one another. Changed is
// raised only when the feedback closes, which lets the player see the result first.
void ChooseStarChampionViewController::OnConfirmed(const std::string& characterId) {
  const auto popup = CreateChangeStarChampionFeedbackViewController(_hub->Services, characterId);
  popup->TView().Own(popup->Closed.Add([self = core::Ref<ChooseStarChampionViewController>(this)] {
    if (self) self->Changed();
  }));
  _hub->Hub->PresentViewController(popup);
}

void ChooseStarChampionViewController::OnInfo() {
  _hub->Hub->PresentViewController(CreateBasicInfoPopupViewController("ChangeStarChampionInfoPopupView"));
}

}  // namespace ui
