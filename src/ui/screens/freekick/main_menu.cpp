/*
 * Lays out the free kick event's menu and connects it to the event cache, the pass cache and the
 * matches. Clicks travel from the view's events to the controller, which starts a match, opens the
 * purchase popup or claims a prize. Changes in the pass cache come back through ShowPass, which
 * redraws the panel and lets the bar rise from the score the player last saw. The downloaded look
 * arrives at a time of its own, so the screen starts with a default look and is drawn again when
 * the real one is there.
 */
#include "ui/screens/freekick/main_menu.h"

#include "assets/factories/feature_assets.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/free_kick_pass.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/rewards/player_rewarder.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/purchase_loading_modal.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/events/event_menu.h"
#include "ui/screens/freekick/buy_pass_popup.h"
#include "ui/screens/freekick/pass_panel.h"
#include "ui/screens/freekick/pass_track.h"
#include "ui/screens/freekick/play_free_kick.h"
#include "ui/screens/gacha/buy_tickets.h"
#include "ui/screens/rewards/bag_tooltip.h"
#include "ui/screens/rewards/reward_handler.h"
#include "ui/screens/season/battle_pass_progress_bar.h"
#include "ui/screens/season/pro_pass_purchase.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using metagame::RewardOrigin;
using theme::ButtonStyle;
using theme::Tone;

// The view

FreeKickMainMenuView& FreeKickMainMenuView::Create() {
  constexpr core::Vector2 foot{0.5f, 0};
  constexpr float head = 420, footer = 300;
  constexpr core::Vector2 kicker{620, 440};
  auto& view = ScreenView::Create<FreeKickMainMenuView>("FreeKickMainMenuView");
  view.FillWindow();
  view._tutorialButton = &view.AddHeaderButton("Tutorial", "question", view.TutorialClicked);
  RectTransform& content = view.Content();

  view._header = &theme::CreateIcon(theme::CreatePageRoom(content), "");
  view._header->preserveAspect = false;
  view._header->GetRect().SetAnchors({0, 1}, {1, 1});
  view._header->GetRect().SetOffsets({0, -head}, {0, 0});
  theme::Pin(theme::CreateIcon(content, "rays"), {1, 1}, {-270, -190}, {840, 840}).color =
      core::Color::White.WithAlpha(0.16f);
  // The vertical position is half the picture's height less the header's: 220 - 420 = -200. With a
  // height of 440 the figure therefore ends exactly at the header's lower edge, 420 below the top.
  view._kicker = &theme::Pin(CharacterPicture::Create(content, kicker, CharacterPicture::Bust), {1, 1},
                             {-290, kicker.y / 2 - head}, kicker);
  // Has the same place and size as the character picture, because ApplyAssets shows one of the two
  // in place of the other.
  view._otherKicker =
      &theme::Pin(theme::CreateIcon(content, ""), {1, 1}, {-290, kicker.y / 2 - head}, kicker);
  theme::Pin(theme::CreateIcon(content, "football"), {1, 1}, {-110, 122 - head}, {200, 200});
  theme::Lettering title = theme::Title(104).Capitals().Wrapped();
  title.style.lineSpacing = 0.84f;
  title.style.leastScale = 0.5f;
  theme::Pin(CreateLocalizedText(content, "free_kick_event_name", title.At(Align::Left)), {0, 1}, {320, -140},
             {560, 230});
  Image& chip = theme::Pin(theme::CreatePanel(content, {}, theme::Chip), {0, 1}, {275, -310}, {470, 68});
  view._countdown = &DateCountdown::Create(chip.GetTransform(), 36);
  view._countdown->SetLabel(Localizer::Localize("ends_in"));
  // Covers the same spot as the countdown chip. SetEntryOverActive switches between them, and the
  // menu starts with the countdown.
  Image& over = theme::Pin(theme::CreatePanel(content, {}, theme::PillSurface(Tone::Red)), {0, 1},
                           {275, -310}, {470, 72});
  CreateLocalizedText(over, "free_kick_event_over", theme::Caption(Tone::Red, 38));
  view._entryOverPanel = &over.GetObject();
  over.GetObject().SetActive(false);

  RectTransform& pass = RectTransform::Create("Pass", &content);
  // The pass gets what is left between the header and the footer, so both heights have to change
  // here together with the parts they belong to.
  pass.Fill(0, footer, 0, head);
  view._passPanel = &FreeKickPassPanelView::Create(pass);

  Image& ground = theme::CreatePanel(content, {}, Surface(theme::Night.WithAlpha(0.45f)));
  ground.GetRect().SetAnchors({0, 0}, {1, 0});
  // The band reaches 200 units below the content's lower edge, so that the dark ground does not
  // stop short beneath the buttons.
  ground.GetRect().SetOffsets({0, -200}, {0, footer});
  auto& tickets = theme::Pin(theme::CreateButton<AnimatedButton>(content, "", ButtonStyle::Blue), foot,
                             {-350, 150}, {340, 150});
  tickets.GetObject().name = "Tickets";
  tickets.Clicked.Add<&FreeKickMainMenuView::TicketsClicked>(&view);
  theme::Place(theme::CreateIcon(tickets, "green_ticket"), {-100, 2}, {110, 110});
  view._tickets =
      &theme::Place(theme::CreateText(tickets, "", theme::Caption(Tone::Blue, 54)), {20, 2}, {120, 80});
  Image& plus = theme::CreatePanel(tickets, {}, theme::ButtonSurface(Tone::Green, 22));
  theme::Place(theme::CreateIcon(theme::Place(plus, {116, 2}, {70, 70}), "plus"), {}, {44, 44});
  view._plus = &plus.GetObject();
  view._ticketsButton = &tickets;

  view._playButton = &theme::Pin(CreateTextButton(content, "Play", "free_kick_play", ButtonStyle::Green),
                                 foot, {175, 150}, {660, 190});
  view._playButton->Clicked.Add<&FreeKickMainMenuView::PlayClicked>(&view);
  theme::Place(theme::CaptionOf(*view._playButton), {-110, 4}, {380, 110});
  theme::Place(theme::CreateIcon(*view._playButton, "green_ticket"), {160, 4}, {110, 110});
  view._cost =
      &theme::Place(theme::CreateText(*view._playButton, "", theme::Caption(Tone::Green, 64).At(Align::Left)),
                    {270, 4}, {90, 90});
  view._loadingModal = &PurchaseLoadingModal::Create(content);
  // Puts the screen in its default state until a look is loaded. It must come after the header,
  // both kickers and the pass panel exist, since it reaches into all of them.
  view.ApplyAssets({});
  return view;
}

void FreeKickMainMenuView::SetupKicker(const assets::Look& look) { _kicker->Setup(look); }
void FreeKickMainMenuView::ApplyAssets(const SeasonAssets& look) {
  Ground().surface = Surface(Fill::Of(look.Background.Gradient));
  // An empty name means that the look has no such picture. The image is then hidden rather than
  // drawn without a sprite.
  const auto show = [](Image& image, const std::string& picture) {
    image.GetObject().SetActive(!picture.empty());
    if (!picture.empty()) image.sprite = Sprites::Find(picture);
  };
  show(*_header, look.HeaderBackground);
  show(*_otherKicker, look.KickerCharacter);
  // The character picture stands in whenever the look brings no picture of a kicker.
  _kicker->GetObject().SetActive(look.KickerCharacter.empty());
  _passPanel->ApplyAssets(look);
}
void FreeKickMainMenuView::SetEntryOverActive(bool isOver) {
  _entryOverPanel->SetActive(isOver);
  // The countdown's parent is the chip behind it. Hiding the parent removes both, where hiding the
  // countdown alone would leave an empty chip.
  _countdown->GetTransform().Parent()->GetObject().SetActive(!isOver);
  _playButton->SetInteractable(!isOver);
  _tutorialButton->SetInteractable(!isOver);
}

// The screen

static constexpr TicketSales kFreeKickTickets{
    "free_kick",
    "free_kick_tickets",
    "free_kick_buy_tickets_description",
    "green_",
    [](const Services& services) { return services->Caches->EventsCache->FreeKickCache()->IsAvailable(); },
    nullptr};

FreeKickMainMenuViewController::FreeKickMainMenuViewController(const Services& services,
                                                               std::shared_ptr<IWalletViewController> wallet)
    : MinigameMenuViewController(FreeKickMainMenuView::Create(), services, std::move(wallet),
                                 services->Caches->EventsCache->FreeKickCache(), kFreeKickTickets),
      _prizes(core::Make<FreeKickTrackPrizeDataFactory>(services)) {
  using Self = FreeKickMainMenuViewController;
  FreeKickMainMenuView& view = TView();
  view.PlayClicked.Add<&Self::HandlePlayClicked>(this);
  view.TutorialClicked.Add<&Self::HandleReplayTutorialClicked>(this);
  FreeKickPassPanelView& pass = view.PassPanel();
  pass.BuyPassClicked.Add<&Self::OnBuyPassClicked>(this);
  pass.RewardTrack().PrizeClicked.Add<&Self::OnPassCellTapped>(this);
  pass.ProgressBar().AnimationFinished.Add<&Self::OnPassProgressShown>(this);
  const auto sounds = services->MetagameAudio;
  // The sound handlers capture the audio collection and not the controller, and the panel is given
  // their connections to keep.
  pass.Own(pass.ProgressBar().Progressed.Add([sounds] { sounds->PlayBattlePassToastProgress(); }));
  pass.Own(pass.ProgressBar().BadgeChanged.Add([sounds] { sounds->PlayBattlePassLevelUnlock(); }));
  pass.Own(pass.ProgressBar().BadgeClapped.Add([sounds] { sounds->PlayBattlePassBadges(); }));
  pass.Own(pass.RewardTrack().TierUnlocked.Add([sounds] { sounds->PlayBattlePassLevelUnlock(); }));
  const std::vector<std::string> kicker{Event().CharacterID()};
  view.SetupKicker(services->ItemAssets->GetLook(kicker, ""));
  // The connection is kept in a member because the callback uses this controller. Without a look
  // the default one stays.
  _looking = LoadFreeKickPassAssets(services)->ApplyToCallback([this](const auto& look) {
    if (!look) return;
    _look = look;
    TView().ApplyAssets(*look);
    // ShowPass leaves out the reward track while there is no look, so a pass that is already being
    // observed is drawn again here. Before Present there is nothing to redraw.
    if (!_observing.empty()) ShowPass();
  });
}

metagame::MetagameFreeKickCache& FreeKickMainMenuViewController::Event() const {
  return *_services->Caches->EventsCache->FreeKickCache();
}
metagame::MetagameFreeKickPassCache& FreeKickMainMenuViewController::Pass() const {
  return *_services->Caches->FreeKickPassCache;
}

void FreeKickMainMenuViewController::Present() {
  MinigameMenuViewController::Present();
  _observing.push_back(Pass().AddCacheObserverCallback([this](const auto&) { ShowPass(); }));
}

void FreeKickMainMenuViewController::ShowTickets() {
  // The base class goes first, so that the state of the event has the last word on the buttons and
  // on the sale of tickets.
  MinigameMenuViewController::ShowTickets();
  const auto& settings = _services->Configuration->RemoteConfiguration().FreeKickConfiguration;
  const bool isOver = Event().IsEnded();
  TView().SetEntryOverActive(isOver);
  // Tickets are offered if the remote setting allows it and the event still runs. Either condition
  // alone can take the offer away.
  TView().SetTicketsOnSale(settings.TicketUpsellEnabled && !isOver);
}

// The way into a match

void FreeKickMainMenuViewController::HandlePlayClicked() {
  // CanPlay decides whether the match may start, and gets the text to use when tickets are short.
  if (CanPlay("free_kick_get_more_tickets")) Play(&PlayFreeKick).Forget();
}
void FreeKickMainMenuViewController::HandleReplayTutorialClicked() {
  // The tutorial does not go through CanPlay. The event has to be available, but no ticket is
  // asked for here.
  if (!Event().IsAvailable()) return ShowToast(_services, "event_ended");
  Play(&PlayFreeKickTutorial).Forget();
}

bool FreeKickMainMenuViewController::IsMatchRunning() const { return IsFreeKickMatchRunning(); }
core::Task<> FreeKickMainMenuViewController::Rejoin() { return RejoinFreeKick(_services); }

// The pass

void FreeKickMainMenuViewController::ShowPass() {
  FreeKickPassPanelView& panel = TView().PassPanel();
  panel.GetObject().SetActive(Pass().HasActivePass());
  // Everything below reads the pass, so without an active one the panel stays hidden and nothing
  // else is touched.
  if (!Pass().HasActivePass()) return;
  const metagame::FreeKickPassDto& pass = *Pass().Pass();
  const int32_t seen = Pass().SeenReachedScore();
  const BattlePassState state = FreeKickPassStateBuilder::Build(
      Pass(), [&](int32_t tier) { return _services->FeatureAssets->GetTierBadge(tier); });
  panel.SetProgress(pass.Score, Pass().FinalMilestoneScore());
  panel.SetOnSale(!pass.PaidUnlocked && !Event().IsEnded());
  // While the bar is rising it is left alone, because setting it up again would cut the animation
  // short.
  if (!_animatedScore) panel.ProgressBar().SetupProgressBar(state);
  // True if a milestone lies above the score last seen and no higher than the present one. With
  // 100 seen and a score of 250, a milestone at 200 counts, while those at 100 and 300 do not.
  const bool hasCrossedOne = std::ranges::any_of(pass.Milestones, [&](const auto& milestone) {
    return seen < milestone.RequiredScore && milestone.RequiredScore <= pass.Score;
  });
  // The track needs the loaded look for its colours. The news of a milestone is given on the draw
  // that comes before the animation, and not again on redraws while the bar rises.
  if (_look)
    panel.RewardTrack().Setup(_prizes, FreeKickPassRewardTrackBinder::Build(pass), *_look,
                              hasCrossedOne && !_animatedScore ? RewardTrackTabItemView::News::Milestone
                                                               : RewardTrackTabItemView::News::None);
  // An animation under way keeps its own target. If the score goes from 250 to 300 meanwhile, 250
  // is marked as seen at the end, and the next ShowPass finds the remaining rise.
  if (_animatedScore) return;
  // There is no rise to show, so the score is marked without waiting for an animation.
  if (pass.Score <= seen) return Pass().MarkSeenReachedScore(pass.Score);
  // Set before the animation starts, because OnPassProgressShown needs it even if the bar were to
  // finish at once.
  _animatedScore = pass.Score;
  panel.ProgressBar().ProgressBarAnimationStarted();
  panel.ProgressBar().ProgressBarAnimationCompleted(state);
}

void FreeKickMainMenuViewController::OnPassProgressShown() {
  // The score counts as seen only now that the bar has shown it. The member is emptied first, so a
  // redraw caused by the marking would not take the bar to be still rising. With no score waiting,
  // nothing is marked.
  if (const auto score = std::exchange(_animatedScore, std::nullopt)) Pass().MarkSeenReachedScore(*score);
}

void FreeKickMainMenuViewController::OnPassCellTapped(const TrackItemData& item, bool isPaid) {
  using enum TrackPrizeState;
  // On a paid track that is not bought, a tap leads to the purchase whatever the state of the
  // prize.
  if (isPaid && !Pass().Pass()->PaidUnlocked) return OnBuyPassClicked();
  const metagame::PackReward& reward = isPaid ? item.PremiumReward : item.FreeReward;
  // Unlocked is the one prize of its track that can be claimed next. Ready has been reached too,
  // but an earlier prize must be claimed before it.
  switch (isPaid ? item.PremiumState : item.FreeState) {
    case Unlocked: return SendPassClaim(isPaid).Forget();
    case Claimed: return ShowToast(_services, "season_claim_error_already_claimed");
    case Ready: return ShowToast(_services, "season_claim_error_has_not_claimed_previous");
    case Locked: break;
  }
  ShowToast(_services, "season_claim_error_not_enough_points");
  // A prize out of reach can still be looked into: if it holds bags, their contents are shown over
  // the tapped cell.
  if (!reward.Chests.empty())
    ShowBagTooltip(TView().PassPanel().RewardTrack().PlaceOver(item, isPaid), _services, reward);
}

core::Task<> FreeKickMainMenuViewController::SendPassClaim(bool isPaid) {
  // A second tap while a claim is on its way ends here, so the same prize is not asked for twice.
  if (std::exchange(_isBusy, true)) co_return;
  TView().ShowLoading();
  // The claim names the track but no milestone. This fits the track's states, which let one prize
  // at a time be claimed.
  metagame::MetagameFreeKickPassClient client(_services->ClientQueue, _services->Caches->FreeKickPassCache,
                                              _services->RewardClaimer);
  const auto claiming = client.ClaimFreeKickPassMilestone(isPaid);
  co_await claiming.Ended();
  // The busy mark and the loading sign are cleared before the result is examined, so that a failed
  // claim does not leave the screen blocked.
  _isBusy = false;
  TView().HideLoading();
  if (!claiming.HasSucceeded()) {
    claiming.Forget();
    co_return ShowToast(_services, "claim_reward_failed");
  }
  // The list is a reference into the finished task, which therefore has to live until the rewards
  // have been shown.
  const metagame::RewardList& rewards = claiming.Get();
  if (rewards.empty()) co_return;
  // The token ties the show to this screen, so that closing the screen can call it off.
  const auto shown = _rewards->ShowRewardsAsync(
      rewards, isPaid ? RewardOrigin::FreeKickPassPaidMilestone : RewardOrigin::FreeKickPassFreeMilestone,
      _closing.Token());
  co_await shown.Ended();
  shown.Forget();
}

void FreeKickMainMenuViewController::OnBuyPassClicked() {
  // The order matters: the pass is read only after HasActivePass has confirmed that there is one.
  // The event or the pass can change while the button is still on the screen, so all three
  // conditions are tested again at the tap.
  if (Event().IsEnded() || !Pass().HasActivePass() || Pass().Pass()->PaidUnlocked) return;
  const auto popup = core::Make<BuyFreeKickPassPopupViewController>(_services);
  popup->Bought.Add<&FreeKickMainMenuViewController::ShowPurchaseFeedback>(this);
  PresentViewController(popup);
}

void FreeKickMainMenuViewController::ShowPurchaseFeedback() {
  PresentViewController(CreateProPassPurchaseFeedBackViewController(
      _services, "football", "free_kick_pass_purchase_feedback_1", "free_kick_pass_purchase_feedback_2"));
}

std::shared_ptr<FreeKickMainMenuViewController> CreateFreeKickMainMenuViewController(
    const Services& services) {
  // Asks whether the event can be viewed, which is a separate question from whether it can be
  // played. A menu that opens after the end shows its entry as over.
  if (!services->Caches->EventsCache->FreeKickCache()->IsViewable()) return nullptr;
  return MakeEventMenu<FreeKickMainMenuViewController>(services);
}

void OpenFreeKick(ViewController& over, const Services& services) {
  // The factory gives null when there is nothing to show, and the player then gets a short message
  // instead of a screen.
  if (const auto menu = CreateFreeKickMainMenuViewController(services))
    over.PresentViewController(menu);
  else
    ShowToast(services, "event_ended");
}

}  // namespace ui
