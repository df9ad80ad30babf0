/*
 * Builds the event's menu and runs what the player can do there: start a match, claim milestones,
 * open the lineup or the rules. The view only draws and raises events, which the controller's
 * constructor connects to its handlers. On entry the controller either just draws the progress, if
 * a match is to be rejoined, or plays what the last match brought. Rewards pass through a stored
 * pending list: they are put there before they are shown and cleared after, so a showing cut short
 * can be repeated. OpenPopABarrel is the way in from other screens.
 */
#include "ui/screens/popabarrel/main_menu.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/ui/enclosures.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/mini_game_memory.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/rewards/pending_rewards.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/purchase_loading_modal.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/guide_popup.h"
#include "ui/screens/common/tour_loader.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/events/event_menu.h"
#include "ui/screens/gacha/buy_tickets.h"
#include "ui/screens/lineup/lineup_popup.h"
#include "ui/screens/popabarrel/play_pop_a_barrel.h"
#include "ui/screens/popabarrel/pop_a_barrel_match.h"
#include "ui/screens/popabarrel/reward_track.h"
#include "ui/screens/popabarrel/tutorial.h"
#include "ui/screens/rewards/bag_content_view.h"
#include "ui/screens/rewards/reward_handler.h"

namespace ui {

using metagame::MinigameProgression;
using metagame::RewardOrigin;
using theme::ButtonStyle;
using theme::Tone;

// The view

static void CreateBarrels(RectTransform& room) {
  constexpr float least = 380;  // the barrels don't shrink further, however low the room is
  RectTransform& barrels = RectTransform::Create("Barrels", &room);
  barrels.Fill();
  theme::Place(theme::CreateIcon(barrels, "rays"), {0, 20}, {1000, 1000}).color =
      theme::PaleGold.WithAlpha(0.3f);
  // Half the room's height, held between 190 and 380, is the unit for every offset and size below.
  // A room 500 high gives 250, so the lower barrels sit 155 to either side of the middle.
  const float size = std::clamp(room.Size().y, least, 760.f) / 2;
  for (const auto& [x, y, turn] : {std::tuple(-0.62f, -0.42f, 6.f), {0.62f, -0.42f, -6.f}, {0, 0.44f, -12.f}})
    theme::Place(theme::CreateIcon(barrels, "barrel"), {x * size, y * size}, {size * 1.15f, size * 1.15f})
        .GetTransform()
        .SetLocalRotation(core::Quaternion::Euler({0, 0, turn}));
  theme::Place(theme::CreateIcon(barrels, "ball"), {0.92f * size, 0.52f * size}, {size * 0.4f, size * 0.4f});
}

PopABarrelMainMenuView& PopABarrelMainMenuView::Create() {
  constexpr core::Vector2 foot{0.5f, 0};
  // The lower controls are placed by their distance from the bottom edge, and the barrels get the
  // height that is left.
  constexpr float panelAt = 1000, panel = 132, head = 190;
  const Surface ground(Fill{theme::Rgb(0xF08A2C), theme::Rgb(0x6A1E5E)});
  auto& view = ScreenView::Create<PopABarrelMainMenuView>("PopABarrelMainMenuView", ground);
  view.FillWindow();
  view.AddHeaderButton("Info", "info", view.InfoClicked);
  RectTransform& content = view.Content();
  theme::Pin(CreateLocalizedText(content, "Pop-a-Barrel", theme::Title(96).Capitals()), {0.5f, 1}, {0, -66},
             {960, 120});
  Image& chip = theme::Pin(theme::CreatePanel(content, {}, theme::Chip), {0.5f, 1}, {0, -156}, {490, 64});
  view._countdown = &DateCountdown::Create(chip.GetTransform(), 36);
  view._countdown->SetLabel(Localizer::Localize("ends_in"));

  RectTransform& room = RectTransform::Create("Room", &content);
  // Leaves free the strip from the top of the level panel, 1000 + 132 / 2 = 1066 above the bottom,
  // up to 190 below the top edge.
  room.Fill(0, panelAt + panel / 2, 0, head);
  // Must come after Fill, because the barrels are sized once from the room's height at this
  // moment.
  CreateBarrels(room);

  Image& level =
      theme::Pin(theme::CreatePanel(content, {}, Surface(Tone::Gold.Fill(), 36).Gloss(0.35f).Shadow(10, 8)),
                 foot, {0, panelAt}, {1000, panel});
  // Each text below makes its own copy of this lettering before it sets an alignment, so the two
  // don't affect each other.
  const theme::Lettering dark = theme::Strong(theme::GoldInk, 46);
  view._level = &theme::Pin(theme::CreateText(level, "", theme::Lettering(dark).At(Align::Left)), {0, 0.5f},
                            {190, 0}, {300, 70});
  view._progress =
      &theme::Pin(theme::CreateProgressBar(level, Tone::Orange), {0.5f, 0.5f}, {40, 0}, {380, 52});
  view._points = &theme::Pin(theme::CreateText(level, "", theme::Lettering(dark).At(Align::Right)), {1, 0.5f},
                             {-150, 0}, {240, 70});

  RectTransform& track = RectTransform::Create("Track", &content);
  track.SetAnchors({0, 0}, {1, 0});
  // The track's height comes from its cells. If that constant grows, the track reaches further up
  // towards the level panel at 1000.
  track.SetOffsets({0, 394}, {0, 394 + PopABarrelRewardTrackCell::Height});
  view._rewardTrack = &PopABarrelRewardTrackScrollView::Create(track);

  auto& tickets = theme::Pin(theme::CreateButton<AnimatedButton>(content, "", ButtonStyle::Blue), foot,
                             {0, 312}, {500, 110});
  tickets.GetObject().name = "Tickets";
  tickets.Clicked.Add<&PopABarrelMainMenuView::TicketsClicked>(&view);
  theme::Place(theme::CreateIcon(tickets, "orange_ticket"), {-170, 0}, {110, 110});
  view._tickets =
      &theme::Place(theme::CreateText(tickets, "", theme::Caption(Tone::Blue, 56)), {-20, 0}, {210, 80});
  Image& plus = theme::CreatePanel(tickets, {}, theme::ButtonSurface(Tone::Green, 22));
  theme::Place(theme::CreateIcon(theme::Place(plus, {187, 2}, {76, 76}), "plus"), {}, {48, 48});
  view._plus = &plus.GetObject();
  view._ticketsButton = &tickets;

  auto& lineup = theme::Pin(theme::CreateButton<AnimatedButton>(content, ""), foot, {-400, 140}, {190, 190});
  lineup.GetObject().name = "Lineup";
  theme::CreateIcon(lineup, "cards", 120);
  lineup.Clicked.Add<&PopABarrelMainMenuView::LineupClicked>(&view);
  AnimatedButton& play =
      theme::Pin(CreateTextButton(content, "Play", "pop_a_barrel_play", ButtonStyle::Green), foot, {106, 140},
                 {788, 190});
  play.Clicked.Add<&PopABarrelMainMenuView::PlayClicked>(&view);
  theme::Place(theme::CaptionOf(play), {-120, 4}, {480, 110});
  theme::Place(theme::CreateIcon(play, "orange_ticket"), {200, 4}, {110, 110});
  view._cost = &theme::Place(theme::CreateText(play, "", theme::Caption(Tone::Green, 64).At(Align::Left)),
                             {320, 4}, {110, 90});
  view._loadingModal = &PurchaseLoadingModal::Create(content);
  return view;
}

void PopABarrelMainMenuView::SetupProgressionVisual(const Services& services,
                                                    const MinigameProgression& progression) {
  // Without milestones there is no level to work out, so the view stays as it was.
  if (progression.Milestones.empty()) return;
  _rewardTrack->SetupProgression(services, progression);
  const int32_t level = progression.GetPlayerLevel();
  // Below the final level the goal is the next level's milestone, on the final level it is that
  // level's own. Without a milestone the goal is left out of the points text.
  const auto* const target = progression.GetLevelMilestone(progression.IsOnFinalLevel() ? level : level + 1);
  // Levels count from 0 in the model and from 1 on the screen, so level 2 is shown as 3.
  Localizer::ApplyLocalization(_level.Get(), "level_label", {level + 1});
  // With 150 points and a milestone at 400 this reads "150/400".
  _points->SetText(std::to_string(progression.CurrentXP) +
                   (target ? "/" + std::to_string(target->RequiredXP) : ""));
  _progress->value = progression.ProgressionOnCurrentLevel();
}

// Both arguments are taken by value: the task outlives the call, and it changes the points in its
// own copy while it counts, not in the cached progression.
core::Task<> PopABarrelMainMenuView::PlayProgression(Services services, MinigameProgression progression,
                                                     int32_t pendingXp) {
  constexpr int32_t steps = 24;
  constexpr double seconds = 1.2;
  const int32_t from = progression.CurrentXP;
  for (int32_t step = 0; step < steps && pendingXp > 0; ++step) {
    // Multiplies before it divides, or the whole-number division would give 0 at every step. From
    // 100 with 60 pending, step 1 shows 102 and step 23 shows 157. The exact end, 160, is set
    // after the loop.
    progression.CurrentXP = from + pendingXp * step / steps;
    SetupProgressionVisual(services, progression);
    co_await core::RealDelay(seconds / steps);
  }
  // Also reached when nothing is pending. The loop is then skipped and the progress is drawn once,
  // with a negative amount taken as 0.
  progression.CurrentXP = from + std::max(pendingXp, 0);
  SetupProgressionVisual(services, progression);
}

// The screen

static constexpr TicketSales kBarrelTickets{
    "pop_a_barrel",
    "pop_a_barrel_tickets",
    "pop_a_barrel_buy_tickets_description",
    "orange_",
    [](const Services& services) { return services->Caches->EventsCache->PopABarrelCache()->IsAvailable(); },
    nullptr};

PopABarrelMainMenuViewController::PopABarrelMainMenuViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet)
    : MinigameMenuViewController(PopABarrelMainMenuView::Create(), services, std::move(wallet),
                                 services->Caches->EventsCache->PopABarrelCache(), kBarrelTickets) {
  PopABarrelMainMenuView& view = TView();
  view.InfoClicked.Add<&PopABarrelMainMenuViewController::OnInfo>(this);
  view.LineupClicked.Add<&PopABarrelMainMenuViewController::OnEditLineup>(this);
  view.PlayClicked.Add<&PopABarrelMainMenuViewController::OnPlay>(this);
  view.RewardTrack().ClaimClicked.Add<&PopABarrelMainMenuViewController::OnClaimClick>(this);
  view.RewardTrack().BagClicked.Add<&PopABarrelMainMenuViewController::OnBagClick>(this);
  view.SetTicketsOnSale(
      services->Configuration->RemoteConfiguration().PopABarrelConfiguration.TicketUpsellEnabled);
}

void PopABarrelMainMenuViewController::Enter(bool returnsToMatch) {
  // Must be read before the menu's own music is set, since Back restores this state.
  _musicBefore = _services->MetagameAudio->GetMusicState();
  _services->MetagameAudio->SetMusicStateIfNeeded(MusicState::MainMenu);
  _services->Analytics->PressedEnterPopABarrel(*Event().Instance());
  // On the way back into a running match nothing is played. The pending points and rewards stay
  // stored for a later entry.
  if (returnsToMatch)
    TView().SetupProgressionVisual(_services, Event().Instance()->PlayerProgression);
  else
    PresentPendingRewardsAndXp().Forget();
}

void PopABarrelMainMenuViewController::Back() {
  _services->MetagameAudio->SetMusicStateIfNeeded(_musicBefore);
  MinigameMenuViewController::Back();
}

// Shows what the last match has brought: first the loot, then the points.
core::Task<> PopABarrelMainMenuViewController::PresentPendingRewardsAndXp() {
  const std::string event = Event().Instance()->EventItem->Id;
  const int32_t pending = metagame::MinigamePendingXPHelper::GetEventPendingXP(event);
  // Cleared before the points are shown: if the player starts the next match meanwhile, the points must not
  // count for that match.
  metagame::MinigamePendingXPHelper::ClearEventPendingXP(event);
  MinigameProgression before = Event().Instance()->PlayerProgression;
  // The cached progression already includes the pending points, so they are taken off to get the
  // starting picture. With 500 cached and 80 pending, the bar starts at 420 and counts up to 500.
  before.CurrentXP = std::max(before.CurrentXP - pending, 0);
  TView().SetupProgressionVisual(_services, before);
  // Each part is awaited before the next begins, so the popups and the counting bar don't overlap.
  const core::Task<> rewards = PresentPendingRewards(RewardOrigin::PopABarrelMatch);
  co_await rewards;
  const core::Task<> points = TView().PlayProgression(_services, std::move(before), pending);
  co_await points;
  // Milestone rewards may still be stored from a claim whose showing was cancelled. They get their
  // turn here.
  const core::Task<> milestones = PresentPendingRewards(RewardOrigin::PopABarrelMilestone);
  co_await milestones;
}

core::Task<> PopABarrelMainMenuViewController::PresentPendingRewards(RewardOrigin origin) {
  using metagame::PendingRewardsHelper;
  if (!PendingRewardsHelper::HasPendingRewards(origin)) co_return;
  const auto rewards = PendingRewardsHelper::GetPendingRewards(origin);
  // The token ties the showing to this screen, so that closing the screen can cancel it.
  const auto shown = _rewards->ShowRewardsAsync(rewards, origin, _closing.Token());
  // Waits for the end alone, whatever the outcome, so that the cancelled case can be told apart
  // below.
  co_await shown.Ended();
  // A cancelled showing leaves the rewards in the store, and the next call for this origin
  // presents them again.
  if (!shown.IsCancelled()) PendingRewardsHelper::ClearPendingRewards(origin);
  shown.Forget();
}

void PopABarrelMainMenuViewController::OnPlay() {
  // Comes before the analytics event, so a press that can't lead to a match isn't reported as a
  // start.
  if (!CanPlay("pop_a_barrel_not_enough_stamps")) return;
  _services->Analytics->PressedStartPopABarrel(*Event().Instance());
  // Exactly one path starts the match: this line when no tutorial is due, or the tutorial's
  // Finished event otherwise.
  if (!EvaluateTutorials()) Start();
}

// New players see the tutorial first, and then play. Returns true if it shows.
bool PopABarrelMainMenuViewController::EvaluateTutorials() {
  if (_services->Caches->PlayerCache->HasSeen(metagame::MetagamePlayerCache::Seen::PopABarrelTutorial))
    return false;
  const auto tutorial = core::Make<PopABarrelTutorialViewController>(_services);
  // Connected before the tutorial is presented, so its end can't be missed.
  tutorial->Finished.Add<&PopABarrelMainMenuViewController::Start>(this);
  PresentViewController(tutorial);
  return true;
}

void PopABarrelMainMenuViewController::Start() { Play(&PlayPopABarrel).Forget(); }
bool PopABarrelMainMenuViewController::IsMatchRunning() const { return IsPopABarrelMatchRunning(); }
core::Task<> PopABarrelMainMenuViewController::Rejoin() { return RejoinPopABarrel(_services); }

void PopABarrelMainMenuViewController::OnBagClick(const ShopBagsInfo& bag) {
  PresentViewController(CreateRankingBagPopupController(_services, bag, nullptr));
}

core::Task<> PopABarrelMainMenuViewController::ClaimMilestoneRewards(int32_t milestoneXP) {
  // A second tap while a claim is under way returns here, so only one request runs at a time. The
  // exchange tests and sets the flag in one step, before the first wait.
  if (std::exchange(_isBusy, true)) co_return;
  TView().ShowLoading();
  const auto claiming = _services->Caches->EventsCache->PopABarrelClaimMilestone(milestoneXP);
  co_await claiming.Ended();
  // The flag and the loading sign are reset before the result is looked at, so a failed claim
  // leaves the menu usable and the player can try again.
  _isBusy = false;
  TView().HideLoading();
  if (!claiming.HasSucceeded()) {
    claiming.Forget();
    co_return ShowToast(_services, "unknown_error");
  }
  const metagame::RewardList& rewards = claiming.Get();
  // Stored before they are shown. If the screen closes during the popup, the claimed rewards are
  // still there for the next visit.
  metagame::PendingRewardsHelper::AppendPendingRewards(RewardOrigin::PopABarrelMilestone, rewards);
  // Redraws the track and the bar from the cache once the claim has gone through, before the
  // rewards popup covers them.
  TView().SetupProgressionVisual(_services, Event().Instance()->PlayerProgression);
  // A claim that succeeds but brings nothing isn't reported. PresentPendingRewards below still
  // runs and shows whatever is stored for milestones.
  if (!rewards.empty()) _services->Analytics->PopABarrelMilestoneClaimed(*Event().Instance(), rewards);
  const core::Task<> shown = PresentPendingRewards(RewardOrigin::PopABarrelMilestone);
  co_await shown;
}

void PopABarrelMainMenuViewController::OnInfo() {
  static constexpr GuidePopupView::Page pages[] = {{"barrel", "pop_a_barrel_tutorial_barrels"},
                                                   {"bomb", "pop_a_barrel_tutorial_bomb"},
                                                   {"bomb_box", "pop_a_barrel_tutorial_bombbox"},
                                                   {"orange_ticket", "pop_a_barrel_rules_tickets"}};
  GuidePopupView& view = GuidePopupView::Create("PopABarrelRulesView", "Pop-a-Barrel", pages);
  // The pages are the same either way; the remote setting only decides whether videos are played
  // with them.
  if (_services->Configuration->RemoteConfiguration().PopABarrelConfiguration.InfoPopupVideoEnabled)
    view.PlayVideos("pop-a-barrel");
  PresentViewController(core::Make<GuidePopupViewController>(view));
}

void PopABarrelMainMenuViewController::OnEditLineup() {
  PresentViewController(CreateLineupPopupViewController(_services, _wallet));
}

std::shared_ptr<PopABarrelMainMenuViewController> CreatePopABarrelMainMenuViewController(
    const Services& services) {
  // Checked before anything is built, as the controller's constructor and Enter work with this
  // event's cache.
  if (!services->Caches->EventsCache->PopABarrelCache()->IsAvailable()) return nullptr;
  return MakeEventMenu<PopABarrelMainMenuViewController>(services);
}

// If operators want it, the arena is downloaded before the menu opens.
core::Task<> OpenPopABarrel(core::Ref<ViewController> over, const Services& services) {
  // The parameter is a reference that may be gone once this task has waited for the download, so
  // the task keeps its own copy.
  const Services session = services;
  if (session->Configuration->RemoteConfiguration().BackgroundDownloadQueue.EventsFallback) {
    const core::Task<bool> loading =
        LoadTour(over, session, *session->TourAssets, kPopABarrelTour, TourDownloadReason::Match);
    // Stops if the download didn't succeed, or if the screen that asked for the menu has gone away
    // in the meantime.
    if (!co_await loading || !over) co_return;
  }
  // The event is checked only now, after the download. If it ended while the player waited, they
  // get a message and no menu.
  if (const auto menu = CreatePopABarrelMainMenuViewController(session))
    over->PresentViewController(menu);
  else
    ShowToast(session, "event_ended");
}

}  // namespace ui
