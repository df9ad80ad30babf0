#include "ui/screens/bullseye/main_menu.h"

#include "engine/core/delay.h"
#include "engine/ui/layout.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/bullseye/bullseye_rules.h"
#include "ui/screens/bullseye/play_bullseye.h"
#include "ui/screens/bullseye/prizes.h"
#include "ui/screens/consumables/consumable_info.h"
#include "ui/screens/mainhub/hub_stage.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/match_entry.h"

namespace ui {

using theme::Tone;

BullseyeMainMenuView& BullseyeMainMenuView::Create(const Services& services) {
  constexpr float panelHeight = 584, footer = 250;
  RectTransform& whole = RectTransform::Create("SuperBullseyeMainMenuView", nullptr);
  whole.Fill();
  RectTransform& room = CreateStageRoom(whole, /*tabs=*/0);
  auto& view = whole.GetObject().Add<BullseyeMainMenuView>();

  theme::Pin(CreateLocalizedText(room, "Super Bullseye", theme::Title(120).Capitals()), {0.5f, 1}, {0, -90},
             {1000, 140});
  Image& chip = theme::Pin(theme::CreatePanel(room, {}, theme::Chip), {0.5f, 1}, {0, -196}, {880, 72});
  view._countdown = &DateCountdown::Create(chip.GetTransform(), 38);

  RectTransform& stage = RectTransform::Create("Stage", &room);
  stage.Fill(0, footer + panelHeight, 0, 240);
  theme::Place(theme::CreateIcon(stage, "rays"), {}, {1300, 1300}).color = Tone::Red.light.WithAlpha(0.3f);
  theme::Place(theme::CreateIcon(stage, "target"), {}, {560, 560});
  theme::Place(theme::CreateIcon(stage, "ball"), {170, 130}, {170, 170});

  Image& panel = theme::CreatePanel(room, {}, theme::Panel);
  theme::Pin(panel, {0.5f, 0}, {0, footer + panelHeight / 2}, {1013, panelHeight});
  view.AddTopPrize(services, panel.GetRect());

  view._playButton = &theme::Pin(CreateTextButton(room, "Play", "bullseye_play", theme::ButtonStyle::Green),
                                 {0.5f, 0}, {70, 124}, {700, 190});
  view._playButton->Clicked.Add<&BullseyeMainMenuView::PlayClicked>(&view);
  auto& help = theme::Pin(theme::CreateIconButton<AnimatedButton>(room, "question"), {0.5f, 0}, {-390, 124},
                          {150, 150});
  help.GetObject().name = "Help";
  help.Clicked.Add<&BullseyeMainMenuView::HelpClicked>(&view);
  return view;
}

// Adds the event's bags, and the contents of the best one.
void BullseyeMainMenuView::AddTopPrize(const Services& services, RectTransform& panel) {
  const std::vector<metagame::BullseyeRewards>& rewards =
      services->Caches->EventsCache->BullseyeCache()->Rewards();
  if (rewards.empty()) return;
  auto& prizes = BullseyePrizeStrip::Create(panel, services);
  theme::Pin(prizes, {0.5f, 1}, {0, -140}, {873, 250});
  prizes.ShowClaimed();
  theme::Pin(CreateLocalizedText(panel, "bullseye_top_prize", theme::Strong(theme::Ink, 40)), {0.5f, 1},
             {0, -300}, {900, 56});
  RectTransform& cards = RectTransform::Create("TopPrize", &panel);
  cards.SetAnchors({0.5f, 0}, {0.5f, 0});
  cards.SetSize({900, 190});
  cards.SetOffset({0, 128});
  cards.GetObject().Add<Row>(StackStyle{.spacing = 20});
  AddBullseyePrizeCards(cards, services, rewards.back(), 190,
                        [this](const std::string& id) { StringClicked(id); });
}

void BullseyeMainMenuView::Show(std::string_view labelKey, std::optional<int64_t> seconds, bool isOpen) {
  _countdown->SetLabel(Localizer::Localize(labelKey));
  _countdown->SetTimerActive(seconds.has_value());
  if (seconds) _countdown->SetFullRemainingTime(*seconds);
  _playButton->SetInteractable(isOpen);
}
void BullseyeMainMenuView::SetupTeaser(int64_t teaserTimeLeft) {
  Show("bullseye_time_to_start", teaserTimeLeft, false);
}
void BullseyeMainMenuView::SetupRunning(int64_t eventTimeLeft) {
  Show("bullseye_remaining_time", eventTimeLeft, true);
}
void BullseyeMainMenuView::SetupExpiring(int64_t ticketExpireTimeLeft) {
  Show("bullseye_expiring_tickets", ticketExpireTimeLeft, true);
}
void BullseyeMainMenuView::SetupFinished() { Show("bullseye_is_over", std::nullopt, false); }
void BullseyeMainMenuView::SetPlayInteractable(bool interactable) {
  _playButton->SetInteractable(interactable);
}

static metagame::MetagameBullseyeCache& BullseyeOf(const HubRef& hub) {
  return *hub->Services->Caches->EventsCache->BullseyeCache();
}

BullseyeMainMenuViewController::BullseyeMainMenuViewController(const HubRef& hub)
    : ViewControllerImplementation(BullseyeMainMenuView::Create(hub->Services)), _hub(hub) {
  TView().PlayClicked.Add<&BullseyeMainMenuViewController::OnPlay>(this);
  TView().HelpClicked.Add<&BullseyeMainMenuViewController::Help>(this);
  TView().StringClicked.Add<&BullseyeMainMenuViewController::ShowString>(this);
}

void BullseyeMainMenuViewController::Present() {
  using enum metagame::MetagameBullseyeCache::Notice;
  metagame::MetagameBullseyeCache& bullseye = BullseyeOf(_hub);
  if (bullseye.ShouldSeeNewEvent()) bullseye.SetSeen(NewEvent);
  if (bullseye.ShouldSeeLastHours()) {
    bullseye.SetSeen(LastHours);
    bullseye.SeenTransition();
  }
  UpdateTime().Forget();
}

core::Task<> BullseyeMainMenuViewController::UpdateTime() {
  for (const core::Ref<BullseyeMainMenuViewController> self = this; self && self->View() && _hub;
       co_await core::Delay(0))
    if (!self->_isBusy) self->ShowTime();
}

// Until the player's first run, the back end reports the event as inactive, though it can be started.
void BullseyeMainMenuViewController::ShowTime() {
  using Times = metagame::BullseyeExtensions;
  const metagame::MetagameBullseyeCache& cache = BullseyeOf(_hub);
  if (!cache.CurrentBullseye()) return TView().SetupFinished();
  const metagame::Bullseye& bullseye = *cache.CurrentBullseye();
  const foundation::IClock& clock = *_hub->Services->Clock;
  const int64_t teaser = Times::EventTeaserTimeLeft(bullseye, clock);
  if (cache.IsActive() || cache.CanStart()) {
    const bool isRunning = Times::EventTimeLeft(bullseye, clock) > 0;
    return isRunning ? TView().SetupRunning(cache.TimeLeft()) : TView().SetupExpiring(cache.TimeLeft());
  }
  teaser > 0 ? TView().SetupTeaser(teaser) : TView().SetupFinished();
}

core::Task<> BullseyeMainMenuViewController::Play() {
  const Services services = _hub->Services;
  if (!services->Caches->PlayerCache->CanEnterMatchMaking()) co_return ShowNegativeGems(*_hub);
  if (std::exchange(_isBusy, true)) co_return;
  TView().SetPlayInteractable(false);
  const core::Ref<BullseyeMainMenuViewController> self(this);
  const core::Task<> playing = PlayBullseye(core::Ref<ViewController>(_hub->Hub), services);
  co_await playing.Ended();  // if a match was played, this screen is gone by now
  if (self) self->_isBusy = false;
  playing.Forget();
}

void BullseyeMainMenuViewController::Help() {
  _hub->Hub->PresentViewController(CreateBullseyeRulesViewController(_hub->Services));
}

void BullseyeMainMenuViewController::ShowString(const std::string& id) {
  _hub->Hub->PresentViewController(CreateConsumableSimpleInfoViewController(_hub->Services, id));
}

}  // namespace ui
