/*
 * Runs the quests tab of the season pass: it lists quests and the points bag, and lets the player
 * claim, swap or go to them. While shown, it observes the caches and rebuilds the cards through
 * Refresh, which holds off while a claim is in progress. Claims gather their prizes in Gains and
 * end in Fly, which animates them towards the wallet and the pass's progress bar. Present starts
 * the observers and the video polling and Dismiss ends them, whereas reward presentations run on a
 * separate cancel source that lasts until destruction.
 */
#include "ui/screens/season/quests_tab.h"

#include "analytics/event_records.h"
#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/inventory_cache.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/inventory/metagame_bags_client.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/progress/metagame_quests_client.h"
#include "metagame/progress/metagame_season_client.h"
#include "metagame/session_clients.h"
#include "metagame/shop/premium.h"
#include "net/metagame/metagame_client.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/rewards/bag_open_screen.h"
#include "ui/screens/rewards/reward_handler.h"
#include "ui/screens/season/battle_pass_state.h"
#include "ui/screens/season/quest_redirect_handler.h"
#include "ui/screens/season/quest_reroll_popup.h"
#include "ui/screens/season/ticket_holder.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using metagame::MetagameBagPrize;
using metagame::MetagameQuestsCache;
using QuestsTab = QuestsTabItemViewController;

constexpr const char *kQuestsLocation = "QuestsView", *kVideoReroll = "questRerollVideoAds";

// The card callbacks copy the `_redirects` pointer, so that member has to be initialised before
// `_cards`. They hold the handler itself and not the tab.
QuestsTab::QuestsTabItemViewController(const Services& services,
                                       std::shared_ptr<IWalletViewController> wallet)
    : BattlePassTab(QuestsTabItemView::Create()),
      _services(services),
      _wallet(std::move(wallet)),
      _redirects(core::Make<QuestRedirectHandler>(services)),
      _rewards(core::Make<RewardHandler>(services)),
      _cards(services,
             {[handler = _redirects](const auto& quest) { return handler->CanRedirect(quest); },
              [handler = _redirects](const auto& bag) { return handler->CanRedirectPointsBag(bag); }}) {
  QuestsTabItemView& view = TView();
  view.Updated.Add<&QuestsTab::OnUpdate>(this);
  view.ClaimClicked.Add<&QuestsTab::OnClaimClicked>(this);
  view.SwapClicked.Add<&QuestsTab::OnSwapClicked>(this);
  view.CardClicked.Add<&QuestsTab::OnCardClicked>(this);
  view.Own(
      view.PlayProgressSound.Add([sounds = services->MetagameAudio] { sounds->PlayBattlePassBadges(); }));
}

// `_cancel` ends reward and bag presentations still under way, and `_shown` ends the video
// polling. The ticket holder is created apart from the tab's own view, so it has to be destroyed
// explicitly.
QuestsTab::~QuestsTabItemViewController() {
  _cancel.Cancel();
  _shown.Cancel();
  if (_tickets) _tickets->GetObject().Destroy();
}

LocalizedString QuestsTab::GetName() const { return Localizer::Localize("quests_label"); }

void QuestsTab::UpdateCount() {
  Tab->SetupNotification(_services->Caches->QuestsCache->CountQuestsToClaim());
}

void QuestsTab::Present() {
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  const liveops::IRudaraAds& ads = *_services->Ads;
  // Dismiss cancels the previous source, so each presentation needs a new one; otherwise the
  // polling loop below would stop at once.
  _shown = core::CancelSource();
  _observing.push_back(
      caches.QuestsCache->AddCacheObserverCallback([this](const auto&) { Refresh(); }, true));
  _observing.push_back(caches.BagCache->AddCacheObserverCallback([this](const auto&) { Refresh(); }, true));
  _observing.push_back(
      caches.PremiumCache->AddCacheObserverCallback([this](const auto&) { Refresh(); }, true));
  _observing.push_back(
      caches.SeasonCache->AddCacheObserverCallback([this](const auto&) { Refresh(); }, true));
  caches.QuestsCache->SetQuestSeen();
  _services->Analytics->ShowQuests();
  if (ads.IsQuestRerollWithAdsEnabled()) {
    _services->Ads->ReportRewardedButtonAnalytics(kVideoReroll);
    if (caches.QuestsCache->RerollCount >= caches.QuestsCache->MaxNumberOfRerolls() &&
        ads.IsQuestRerollOutOfAdViews())
      _services->Clients->Quests->GetQuests().Forget();
    TurnRerollWithAdsOnWhenVideoLoads(_shown.Token()).Forget();
  }
  // The look may be missing, in which case the line stays as it was, but the cards are rebuilt
  // either way.
  _observing.push_back(Pass->Look().ApplyToCallback([this](const auto& look) {
    if (look) TView().SetLine(look->Line());
    Refresh();
  }));
}

// Claims aren't cancelled here: they use `_cancel`, so a reward presentation goes on after the tab
// is dismissed.
void QuestsTab::Dismiss() {
  _observing.clear();
  _shown.Cancel();
}

// Polls for the next points bag, which becomes available without an event, and requests new quests every day.
void QuestsTab::OnUpdate() {
  const MetagameQuestsCache& quests = *_services->Caches->QuestsCache;
  const bool isOld = quests.Expired();
  // This runs on every update, so WaitingForRefresh keeps expired quests from prompting a new
  // request each time while one is pending.
  if (isOld && !quests.WaitingForRefresh) _services->Clients->Quests->TryRefreshQuests().Forget();
  const metagame::MetagameVictoryBag* bag = _services->Caches->BagCache->ClosestToOpenVictoryBag();
  const bool isBagOnCooldown = bag && bag->IsOnCooldown(*_services->Clock);
  TView().SetWaitingForRefresh(isOld);
  // Stores the new state and compares it with the old one, so the cards are rebuilt once per
  // change. When a cooldown ends, true becomes false and Refresh runs; later updates see false
  // twice and do nothing.
  if (std::exchange(_isBagOnCooldown, isBagOnCooldown) != isBagOnCooldown) Refresh();
}

// The notification count stays current during a claim, but the cards are left alone so that they
// don't change under the animations. The end of a claim calls Refresh again, which catches up on
// what was skipped.
void QuestsTab::Refresh() {
  UpdateCount();
  if (!_claimInProgressSet.empty()) return;
  Setup();
  _services->Caches->QuestsCache->SetQuestSeen();
}

void QuestsTab::Setup() {
  std::vector<QuestsSectionDescriptor> sections = _cards.Sections();
  // Cards may already be marked as loading, so `|=` keeps that and adds the quests waiting for a
  // video swap, which `_swapping` tracks.
  for (QuestsSectionDescriptor& section : sections)
    for (QuestCardData& card : section.Quests) card.IsLoading |= _swapping.contains(card.Id);
  TView().SetupQuests(std::move(sections));
}

// Clicks are ignored while anything is being claimed, since going elsewhere would close the pass
// in the middle of the animation. A card that needs the pass leads to the purchase, even if its
// quest could be redirected.
void QuestsTab::OnCardClicked(const QuestCardData& card) {
  if (!_claimInProgressSet.empty()) return;
  if (card.NeedsPass) return Pass->BuyProPass(kQuestsLocation);
  const auto close = [pass = Pass] { pass->Close(); };
  const metagame::MetagameVictoryBag* bag = _services->Caches->BagCache->ClosestToOpenVictoryBag();
  if (card.Id == QuestCards::kVictoryBag && bag) return _redirects->RedirectPointsBag(*bag, close);
  // The quest is looked up afresh because the caches may have changed since the card was built. If
  // it is gone, the click does nothing.
  if (const auto quest = _services->Caches->QuestsCache->GetQuestById(card.Id))
    _redirects->Redirect(*quest, close);
}

// Claiming

void QuestsTab::OnClaimClicked(const QuestCardData& card, core::Vector2 place) {
  // Only this card's own claim blocks it, so several quests can be claimed at the same time. A
  // claim that is turned off is handled before NeedsPass, so such a card shows the message and
  // doesn't offer the pass.
  if (_claimInProgressSet.contains(card.Id)) return;
  if (card.Claim == QuestCardData::Button::Off) return ShowToast(_services, "quest_blocked_by_end_season");
  if (card.NeedsPass) return Pass->BuyProPass(kQuestsLocation);
  (card.Id == QuestCards::kVictoryBag ? ClaimVictoryBag(place) : ClaimQuest(card.Id, place)).Forget();
}

// Marks the card as being claimed and returns a guard that undoes this when it goes out of scope.
// The caller has to keep the guard in a local until its animations are over; dropping it early
// would let Refresh rebuild the cards too soon.
core::Completion QuestsTab::BeginClaim(const std::string& id) {
  _claimInProgressSet.insert(id);
  TView().TurnClaimButtonOff(id);
  return core::Completion([self = core::Ref<QuestsTab>(this), id] {
    if (!self || !self->View()) return;  // the session has ended
    self->_claimInProgressSet.erase(id);
    // With claims A and B running, the end of A leaves B in the set, so the Refresh below updates
    // just the count. The end of B empties the set, records the season state as seen and rebuilds
    // the cards.
    if (self->_claimInProgressSet.empty())
      self->_services->BattlePassStates->SeenState(*self->Pass->GetSeason());
    self->Refresh();
  });
}

// Amounts add up over several bags, and tickets are merged by id: 2 and then 3 of the same ticket
// make 5.
void QuestsTab::Gains::Add(const MetagameBagPrize& bag) {
  HardCurrency += bag.HardCurrency;
  SoftCurrency += bag.SoftCurrency();
  for (const metagame::BagItemPrize& ticket : bag.Tickets) Tickets[ticket.Id] += ticket.Quantity;
}

// Takes the id by value because the coroutine outlives the click, and with it the card the id came
// from. Returning before BeginClaim leaves the card's state untouched.
core::Task<> QuestsTab::ClaimQuest(std::string id, core::Vector2 place) {
  const auto quest = _services->Caches->QuestsCache->GetQuestById(id);
  if (!quest || !quest->Claimable()) co_return;
  const core::Completion ending = BeginClaim(id);
  _services->MetagameAudio->PlayButtonCollectReward();
  const auto client = _services->Clients->Quests;
  metagame::MetagameQuestsClient::Claim claim;
  // Another season may have begun since the pass was opened.
  const auto& running = _services->Caches->SeasonCache->CurrentSeason();
  // A quest from an earlier season is claimed through its own request. That branch sets just
  // `Confirmed`, so the claim's season points keep their default.
  if (running && quest->IsFromPreviousSeason(running->Id()))
    claim.Confirmed = client->ClaimQuestFromAnotherSeason(id, quest->SeasonId, kQuestsLocation);
  else
    claim = client->ClaimQuest(id, kQuestsLocation);

  // Bags can only be opened once the back end knows of them. Everything else is shown without waiting.
  metagame::PackReward reward = quest->Rewards.Reward;
  // Ended waits for the outcome, good or bad, and the next condition tells which it was.
  if (!reward.Chests.empty()) co_await claim.Confirmed.Ended();
  // A request that is still running counts as a success for now, so the prizes appear at once.
  // They are skipped only if the claim is already known to have failed.
  if (!claim.Confirmed.IsEnded() || claim.Confirmed.HasSucceeded()) {
    // Currencies and tickets move from the reward into the gains, because Fly shows them. Leaving
    // them in the reward would present them twice. If nothing else remains, as with a quest that
    // pays only soft currency, the reward screen is skipped.
    Gains gains{reward.HardCurrency, reward.SoftCurrency, reward.Tickets, claim.SeasonPoints};
    reward.HardCurrency = reward.SoftCurrency = 0;
    reward.Tickets = {};
    if (reward.HasRewards() || !reward.Chests.empty()) {
      // Bags opened during the presentation add their contents to the same gains. The handler
      // refers to the local `gains`, so the connection has to end with this block, before the
      // gains are moved into Fly.
      const core::Connection opening =
          _rewards->BagOpened.Add([&gains](const MetagameBagPrize& bag) { gains.Add(bag); });
      _rewards->Bind(*Pass);
      PackPresentation options{.MaxBags = int32_t(reward.Chests.size()), .Cancel = _cancel.Token()};
      const auto showing = _rewards->ShowRewardsWithoutCurrenciesAnimation(
          {reward, {}}, metagame::RewardOrigin::Quest, std::move(options));
      co_await showing;
    }
    const core::Task<> flying = Fly(std::move(gains), place);
    co_await flying;
  }
  // A quest without bags may get here before the back end has answered, so this is where its
  // failure is noticed. Waiting also keeps the card blocked until the outcome is known.
  co_await claim.Confirmed.Ended();
  if (claim.Confirmed.HasSucceeded()) co_return;
  ShowToast(_services, "generic_request_error");
  if (_wallet) _wallet->ForceUpdateView();  // the claim failed, so the amounts that flew there don't count
}

// Reports the bag before the player has seen its prizes: they may end the game meanwhile.
static core::Task<MetagameBagPrize> CollectVictoryBag(Services services, std::string tour) {
  // The client and the services are kept in this coroutine, so the request and the report don't
  // depend on the tab.
  const auto client = CreateBagsClient(services);
  const core::Task<MetagameBagPrize> request = client->CollectVictoryChest();
  const MetagameBagPrize bag = co_await request;
  const auto newCards =
      metagame::GetNewAcquiredCardsOnAddedDeck(*services->Caches->PlayerInventoryCache, bag.Items);
  services->Analytics->OpenVictoryBag({tour, bag.HardCurrency, bag.SoftCurrency(), bag.Items, newCards});
  co_return bag;
}

core::Task<> QuestsTab::ClaimVictoryBag(core::Vector2 place) {
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  if (caches.BagCache->AvailableVictoryChests() < 1) co_return;
  const core::Completion ending = BeginClaim(std::string(QuestCards::kVictoryBag));
  // Copied before the bag is collected, since the closest bag may be another one afterwards.
  const std::string tour = caches.BagCache->ClosestToOpenVictoryBag()->TourId;
  const auto analytics = _services->Analytics;
  // While the bag is being opened, increases in the season score are reported as coming from it.
  // The connection is cut as soon as OpenBag returns.
  core::Connection reporting = caches.SeasonCache->IncrementedScore.Add(
      [analytics](const metagame::PlayerSeason&, const metagame::RewardsTrack::Progress& progress) {
        analytics->BattlePassProgress("VictoryBag", progress.PreviousScore, progress.Amount, progress.Score,
                                      progress.UnlockedMilestone);
      });
  const std::function collect = [services = _services, tour] { return CollectVictoryBag(services, tour); };
  const std::string type(metagame::MetagameBagType::Victory);
  const auto opening = OpenBag(_services, Pass, {type, type}, collect, _cancel.Token());
  const std::optional<MetagameBagPrize> bag = co_await opening;
  reporting.Disconnect();  // from now on, points may come from quests, which report them themselves
  // Without a bag there is nothing to fly; `ending` still frees the card and refreshes the tab.
  if (!bag) co_return;
  // The season points come from the bag cache and not from the prize, which supplies the
  // currencies and tickets.
  Gains gains{.SeasonPoints = _services->Caches->BagCache->RewardTrackClaimScore()};
  gains.Add(*bag);
  const core::Task<> flying = Fly(std::move(gains), place);
  co_await flying;
}

// The wallet and ticket animations are started without being awaited; only the flight of the
// season points holds up the caller, and so the end of the claim.
core::Task<> QuestsTab::Fly(Gains gains, core::Vector2 place) {
  if (_wallet) _wallet->ShowGains(gains.SoftCurrency, gains.HardCurrency, place);
  ShowAcquiredTickets(gains.Tickets, place);
  Pass->ProgressBarAnimationStarted();
  // Pairs ProgressBarAnimationStarted with its completion on every way out, including the early
  // return for gains without season points and an exception during the flight.
  const core::Completion landing([pass = Pass] {
    if (pass && pass->View()) pass->ProgressBarAnimationCompleted();
  });
  if (gains.SeasonPoints < 1) co_return;
  const core::Task<> flight =
      TView().RunRewardTrackPointsAnimation(gains.SeasonPoints, place, Pass->ClaimAnimationTarget(),
                                            Pass->View()->GetDepth(), [pass = Pass](float points) {
                                              if (pass) pass->ProgressBarAnimation(points);
                                            });
  co_await flight;
}

void QuestsTab::ShowAcquiredTickets(const metagame::PackReward::Amounts& tickets, core::Vector2 place) {
  const auto& remote = _services->Configuration->RemoteConfiguration();
  if (!remote.TicketsRefactorConfiguration.TokensEnable) return;  // then players don't get any
  const metagame::PlayerTokensCache& tokens = *_services->Caches->PlayerTokensCache;
  for (const auto& [kind, amount] : tickets) {
    const auto sprite = _services->ItemAssets->GetItemSprite(kind);
    // Tickets without a sprite, or of a kind that isn't available, are left out without a message.
    if (amount < 1 || !sprite || !tokens.CheckTokenAvailability(kind)) continue;
    // Created for the first ticket that needs it and reused after that.
    if (!_tickets) _tickets = &TicketHolderView::Create(Pass->View()->GetDepth() + 0.5f);
    const auto ticket = _services->ItemAssets->Items().GetAssetById<assets::TicketsAsset>(kind);
    // The cached amount is taken to include the gain already, so the animation starts from the
    // amount before it: with 7 in the cache and 2 gained, it starts at 5 with a delta of 2.
    _tickets->RunAnimation({.Quantity = tokens.GetAmountOf(kind) - amount,
                            .Delta = amount,
                            .Origin = place,
                            .Sprite = sprite,
                            .Ticket3D = ticket ? ticket->ItemSpriteAssetName : ""});
  }
}

// Swapping

void QuestsTab::OnSwapClicked(const QuestCardData& card) {
  if (card.Swap == QuestCardData::Button::Off) return RerollQuestOff(card.Id);
  const MetagameQuestsCache& quests = *_services->Caches->QuestsCache;
  const int32_t freeADay = quests.MaxNumberOfRerolls();
  // With a limit of 2, swaps are free at counts 0 and 1, and cost a video from 2 on. The flag is
  // kept for the confirmation, so the player gets the kind of swap the popup announced even if the
  // count changes meanwhile.
  const bool isFree = quests.RerollCount < freeADay;
  const auto popup =
      CreateQuestsRerollPopupViewController(card.Name, isFree ? std::optional(freeADay) : std::nullopt);
  // The popup's view owns the connection, so the subscription goes away with the popup. The id is
  // copied because the card may be gone by the time the player confirms.
  popup->TView().Own(popup->Confirmed.Add([self = core::Ref<QuestsTab>(this), id = card.Id, isFree] {
    if (self) (isFree ? self->RerollQuest(id) : self->RerollQuestWithAd(id)).Forget();
  }));
  Pass->PresentViewController(popup);
}

// The quest shows a loading circle until it has been swapped.
core::Task<> QuestsTab::RerollQuest(std::string id) {
  // The request comes before Refresh so that the cards are rebuilt with the swap under way. This
  // path doesn't use `_swapping`, so the loading state has to come from the card data itself.
  const core::Task<> swapping = _services->Clients->Quests->RerollQuest(id, kQuestsLocation).WithoutValue();
  Refresh();
  co_await swapping.Ended();
  if (!swapping.HasSucceeded()) ShowToast(_services, "quests_reroll_unavailable");
  Refresh();
}

// Doesn't depend on the tab: the quest is swapped even if the player leaves meanwhile.
static core::Task<> SwapForVideo(Services services, std::string id) {
  // The impression from the video goes along with the swap request. If the video fails, the
  // exception leaves here before any swap is requested.
  const core::Task<std::string> watching = services->Ads->RerollQuest();
  const std::string impression = co_await watching;
  const auto swapping = services->Clients->Quests->RerollQuestWithAd(id, impression);
  co_await swapping;
}

core::Task<> QuestsTab::RerollQuestWithAd(std::string id) {
  // Covers the video as well as the request, so the card shows as loading from the confirmation
  // on.
  _swapping.insert(id);
  Refresh();
  // Takes the quest out of `_swapping` on success and on failure alike; otherwise its card would
  // go on loading.
  const core::Completion ending([self = core::Ref<QuestsTab>(this), id] {
    if (!self) return;
    self->_swapping.erase(id);
    self->Refresh();
  });
  try {
    const core::Task<> swapping = SwapForVideo(_services, id);
    co_await swapping;
  } catch (const liveops::AdFailure& error) {
    ShowToast(_services, error.what());
  } catch (const net::MetagameClientResponseException& error) {
    // This one code gets the same message as a missing video, and other codes get the general one.
    ShowToast(_services,
              error.Code() == "DOZ-429" ? "alert_no_video_available" : "quests_reroll_unavailable");
  }
}

// Blames the video only if nothing else stands in the way: the quest exists and isn't premium,
// swaps for videos are enabled, the free ones are used up and no video is there. With 1 of 2 free
// swaps used, the general message appears.
void QuestsTab::RerollQuestOff(const std::string& id) const {
  const MetagameQuestsCache& quests = *_services->Caches->QuestsCache;
  const auto quest = quests.GetQuestById(id);
  const bool isOnlyVideoMissing =
      quest && !quest->IsPremium() && _services->Ads->IsQuestRerollWithAdsEnabled() &&
      quests.RerollCount >= quests.MaxNumberOfRerolls() && _services->Ads->IsQuestRerollMissingVideo();
  ShowToast(_services, isOnlyVideoMissing ? "alert_no_video_available" : "quests_reroll_unavailable");
}

core::Task<> QuestsTab::TurnRerollWithAdsOnWhenVideoLoads(core::CancelToken cancel) {
  // The first value is read before the loop, so a video that is already there causes no extra
  // rebuild.
  for (bool couldReroll = _services->Ads->CanRerollQuestWithAds(); !cancel.IsCancelled();) {
    co_await core::Delay(1);
    const bool canReroll = _services->Ads->CanRerollQuestWithAds();
    // Refreshes on the change from unavailable to available, not on the way back. Cancellation is
    // tested again because the tab may have been dismissed during the delay.
    if (!std::exchange(couldReroll, canReroll) && canReroll && !cancel.IsCancelled()) Refresh();
  }
}

std::shared_ptr<QuestsTabItemViewController> CreateQuestsTab(const Services& services,
                                                             std::shared_ptr<IWalletViewController> wallet) {
  return core::Make<QuestsTabItemViewController>(services, std::move(wallet));
}

}  // namespace ui
