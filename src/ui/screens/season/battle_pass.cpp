/*
 * Runs the season pass screen, for the current season with rewards and quests, or for a pending
 * one whose remaining rewards can be claimed or skipped. While it is presented, it observes the
 * caches: changes of seasons or premium refresh the season object, the view and the tabs, and
 * changes of quests only the tabs. The view's regular updates drive the remaining time and notice
 * the season's end. Tabs and the pending mode have to be set up before the screen is presented.
 */
#include "ui/screens/season/battle_pass.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "metagame/progress/metagame_season_client.h"
#include "metagame/shop/premium.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/season/battle_pass_progress_bar.h"
#include "ui/screens/season/pro_pass_popup.h"
#include "ui/screens/season/quests_tab.h"
#include "ui/screens/season/reward_track_tab.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using BattlePass = BattlePassViewController;

// `season` must not be null. It is moved into `_season`, so everything after that reads the
// member, which has to be declared before `_look` because members are initialised in the order of
// declaration.
BattlePassViewController::BattlePassViewController(const Services& services, Season season,
                                                   std::shared_ptr<IWalletViewController> wallet,
                                                   TabOption initialTab)
    : TabBarViewController(BattlePassView::Create()),
      _services(services),
      _season(std::move(season)),
      _wallet(std::move(wallet)),
      _initialTab(initialTab),
      _look(LoadSeasonAssets(services, _season->Season.CustomizationAsset)) {
  BattlePassView& view = TView();
  view.BackClicked.Add<&BattlePass::Close>(this);
  view.SkipClicked.Add<&BattlePass::ConfirmSkipRewards>(this);
  view.BuyProPassClicked.Add<&BattlePass::OnBuyProPass>(this);
  view.Updated.Add<&BattlePass::OnUpdate>(this);
  view.Tabs().TabClicked.Add<&BattlePass::OnTab>(this);
  BattlePassProgressBarView& bar = view.ProgressBar();
  // The bar owns these subscriptions, and they hold the audio collection itself instead of this
  // controller.
  bar.Own(bar.Progressed.Add([sounds = services->MetagameAudio] { sounds->PlayBattlePassToastProgress(); }));
  bar.Own(bar.BadgeChanged.Add([sounds = services->MetagameAudio] { sounds->PlayBattlePassLevelUp(); }));

  const metagame::Deck& deck = services->Caches->PlayerInventoryCache->ActiveDeck();
  view.SetupCharacter(services->ItemAssets->GetLook(deck.ItemIds(), deck.Skin).OnPoster());
  view.SetSeason(_season->Season.Numeration, _season->Season.NameKey);
}
BattlePassViewController::~BattlePassViewController() = default;

// Call this before presenting: Present checks the flag to leave out the entering transition.
void BattlePassViewController::SetupPendingSeason() {
  _isPending = true;
  UpdateView();
}

void BattlePassViewController::Present() {
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  // The look may arrive later or be null; if null, the view stays as it is.
  _observing.push_back(_look->ApplyToCallback([this](const auto& look) {
    if (look) TView().Customize(*look);
  }));
  _observing.push_back(caches.SeasonCache->AddCacheObserverCallback(
      [this](const auto&) { OnSeasonsChanged(); }, /*addOnly=*/true));
  _observing.push_back(
      caches.PremiumCache->AddCacheObserverCallback([this](const auto&) { OnSeasonsChanged(); }, true));
  _observing.push_back(
      caches.QuestsCache->AddCacheObserverCallback([this](const auto&) { UpdateTabs(); }, true));
  if (!_isPending) TView().TransitionEnter();
  OnSeasonsChanged();  // the season may have changed while the screen waited for its turn
  OnUpdate();
  // The first time, this opens the requested tab. When the screen is presented again, it keeps the
  // tab that was shown last.
  ShowInitial(IsTabNotInitialized() ? int32_t(_initialTab) : ShownIndex());
  if (_wallet) _wallet->AddOnView(TView());
}

// The callbacks hold `this`, so they are dropped here; Present registers them again.
void BattlePassViewController::Dismiss() {
  TabBarViewController::Dismiss();
  _observing.clear();
}

// Each answer of the back end creates a new object for the same season, which replaces `_season`.
void BattlePassViewController::OnSeasonsChanged() {
  const metagame::MetagameSeasonCache& seasons = *_services->Caches->SeasonCache;
  // Looks at both seasons, since the shown one becomes the previous one when the next begins. For
  // example, if season 7 is shown and the cache now holds 8 and 7, `_season` takes the new object
  // for 7 and doesn't jump to 8. Without a match, the old object stays.
  for (const Season& season : {seasons.CurrentSeason(), seasons.PreviousSeason()})
    if (season && season->Id() == _season->Id()) _season = season;
  UpdateView();
  UpdateTabs();
}

void BattlePassViewController::UpdateTabs() {
  // Goes through a copy of the list, so a tab's update may change `_tabs` without breaking the
  // loop.
  for (const auto& tab : std::vector(_tabs)) tab->UpdateCount();
}

void BattlePassViewController::UpdateView() {
  const BattlePassState state = _services->BattlePassStates->GetCurrentState(*_season);
  TView().ProgressBar().SetupProgressBar(state);
  if (_isPending) TView().SetupSkip(_season->RewardsTrack.HasClaimableRewards());
  // The offer to buy disappears for a pending or ended season and for owners of the premium pass.
  // The second argument tells whether a purchase is possible at the moment.
  TView().SetupBuyButton(!_isPending && !_hasEnded && !state.IsPremium,
                         !_services->Caches->PremiumCache->IsPurchaseBlocked);
}

// Also requests the next season, to which the new quests belong: nobody else does while this screen covers
// the home screen.
void BattlePassViewController::OnUpdate() {
  TView().SetRemainingTime(_season->RemainingTime());
  // The flag lets the view be rebuilt once at the end, not at each update after it; the rebuilt
  // view no longer offers the pass.
  if (!_hasEnded && _season->Ended()) {
    _hasEnded = true;
    UpdateView();
  }
  // Checks the cache's current season and not `_season`, which in the pending mode may be an older
  // one that ended long before.
  if (_services->Caches->SeasonCache->CurrentSeason()->Ended())
    CreateSeasonClient(_services)->RefreshSeason();
}

void BattlePassViewController::OnTab(int32_t index) {
  // The events are looked up by the tab's index, and an index without an entry throws. An empty
  // event means that the click isn't reported.
  if (const std::string& event = _events.at(size_t(index)); !event.empty())
    _services->Analytics->ClickedBattlePassTab(event);
  Show(index);
}

void BattlePassViewController::BuyProPass(const std::string& location) {
  OfferProPass(*this, _services, {.Location = location});
}

core::Transform& BattlePassViewController::ClaimAnimationTarget() const {
  return TView().ProgressBar().ClaimAnimationTarget();
}
void BattlePassViewController::ProgressBarAnimationStarted() {
  TView().ProgressBar().ProgressBarAnimationStarted();
}
void BattlePassViewController::ProgressBarAnimation(float step) {
  TView().ProgressBar().ProgressBarAnimation(step);
}
void BattlePassViewController::ProgressBarAnimationCompleted() {
  // Reads the state anew, so the bar ends on what the caches say and not on the sum of the
  // animated steps.
  TView().ProgressBar().ProgressBarAnimationCompleted(_services->BattlePassStates->GetCurrentState(*_season));
}

// The end

void BattlePassViewController::Close() {
  // Marks the state as seen while the screen still has its season, then dismisses itself.
  // SkipAndClose ends here too.
  _services->BattlePassStates->SeenState(*_season);
  SelfDismiss();
}

void BattlePassViewController::Destroy() {
  TabBarViewController::Destroy();
  // Destroy may run more than once, but the flag lets `Closed` be called only the first time.
  if (!std::exchange(_hasClosed, true)) Closed();
}

void BattlePassViewController::OnApplicationBackKeyPressed() {
  // A popup above this screen gets the key first. Without one, a pending season asks before its
  // rewards are given up.
  if (const Pointer above = PresentedViewController()) return above->OnApplicationBackKeyPressed();
  _isPending ? ConfirmSkipRewards() : Close();
}

void BattlePassViewController::ConfirmSkipRewards() {
  // With nothing left to claim there is nothing to warn about, so no popup appears.
  if (!_season->RewardsTrack.HasClaimableRewards()) return SkipAndClose();
  using Make = GenericPopupFactory;
  const auto popup = core::Make<GenericPopupViewController>();
  popup->SetupTwoButtons({Localizer::Localize("season_ended"),
                          Localizer::Localize("last_chance_to_claim_rewards", {_season->Season.Numeration})},
                         Make::CreateCancelButton(Localizer::Localize("popup_button_no")),
                         Make::CreateConfirmButton(Localizer::Localize("replay_skip_button"),
                                                   [self = core::Ref<BattlePass>(this)] {
                                                     // The reference is checked because the popup's
                                                     // button may be pressed when this screen is already
                                                     // gone.
                                                     if (self) self->SkipAndClose();
                                                   }),
                         Make::CreateCloseButton());
  PresentViewController(popup);
}

void BattlePassViewController::SkipAndClose() {
  // Doesn't wait for the answer: the screen closes at once, whatever becomes of the request.
  CreateSeasonClient(_services)->SkipPendingMilestones(_season).Forget();
  Close();
}

std::shared_ptr<BattlePassViewController> CreateBattlePassViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    BattlePass::TabOption initialTab) {
  auto pass = core::Make<BattlePassViewController>(services, services->Caches->SeasonCache->CurrentSeason(),
                                                   wallet, initialTab);
  // The order of the tabs must match the values of TabOption, which Present uses as an index.
  pass->AddTab(CreateRewardTrackTab(services, wallet), "RewardTrackTab");
  pass->AddTab(CreateQuestsTab(services, wallet), "QuestsTab");
  return pass;
}

std::shared_ptr<BattlePassViewController> CreatePendingSeasonBattlePassViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet) {
  const metagame::MetagameSeasonCache& seasons = *services->Caches->SeasonCache;
  // Falls back to the current season if the cache has no previous one.
  const auto& season = seasons.PreviousSeason() ? seasons.PreviousSeason() : seasons.CurrentSeason();
  // The screen itself gets no wallet and so doesn't add one to its view, but the reward tab below
  // still receives it.
  auto pass = core::Make<BattlePassViewController>(services, season, nullptr, BattlePass::TabOption::Rewards);
  pass->AddTab(CreateRewardTrackTab(services, std::move(wallet)), "");
  pass->SetupPendingSeason();
  return pass;
}

}  // namespace ui
