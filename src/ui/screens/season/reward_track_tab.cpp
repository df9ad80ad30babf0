/*
 * Turns the season's two reward tracks and its repeatable bonus into rows for the view, and
 * carries out the claims that players make there. Present subscribes to the season, the pro pass
 * and the look, and each of these leads to Setup, which rebuilds the rows from scratch. Clicks
 * come back from the view as events. They end in a claim, an offer of the pro pass, or a toast
 * that may come with a tooltip. Claim doesn't touch the rows itself; they change when an observer
 * runs Setup again.
 */
#include "ui/screens/season/reward_track_tab.h"

#include "analytics/rudara_analytics.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/progress/metagame_season_client.h"
#include "metagame/shop/premium.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/rewards/bag_tooltip.h"
#include "ui/screens/rewards/reward_handler.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using metagame::PackReward;
using metagame::PlayerSeason;
using RewardTrackTab = RewardTrackTabItemViewController;

// The order of the checks matters, since a claimed index is also an unlocked one. With claims up
// to index 2, unlocks up to 5 and 3 as the next to claim, 0 to 2 are Claimed, 3 is Unlocked, 4 and
// 5 are Ready, and 6 is Locked. Ready thus means reached, but behind an earlier prize that has to
// be claimed first.
static TrackPrizeState GetPrizeState(const metagame::RewardTrack& track, int32_t index) {
  const metagame::RewardTrackMilestone* next = track.NextClaimableMilestone();
  if (index > track.LastUnlockedMilestoneIndex) return TrackPrizeState::Locked;
  if (index <= track.LastClaimedMilestoneIndex) return TrackPrizeState::Claimed;
  return next && index > next->Index ? TrackPrizeState::Ready : TrackPrizeState::Unlocked;
}

RewardTrackTab::RewardTrackTabItemViewController(const Services& services,
                                                 std::shared_ptr<IWalletViewController> wallet)
    : BattlePassTab(RewardTrackTabItemView::Create()),
      _services(services),
      _wallet(std::move(wallet)),
      _rewards(core::Make<RewardHandler>(services)),
      _prizes(core::Make<TrackPrizeDataFactory>(services)) {
  RewardTrackTabItemView& view = TView();
  view.PrizeClicked.Add<&RewardTrackTab::OnClaimPrizeClicked>(this);
  view.ExtraPrizeClicked.Add<&RewardTrackTab::OnClaimExtraPrizeClicked>(this);
  // The view owns this connection. The lambda holds the sounds by value and doesn't need the
  // controller.
  view.Own(
      view.TierUnlocked.Add([sounds = services->MetagameAudio] { sounds->PlayBattlePassLevelUnlock(); }));
}
// Cancels the token that Claim has handed to the reward presentation, which may still be running.
RewardTrackTab::~RewardTrackTabItemViewController() { _cancel.Cancel(); }

LocalizedString RewardTrackTab::GetName() const { return Localizer::Localize("rewards"); }

void RewardTrackTab::UpdateCount() {
  Tab->SetupNotification(Pass->GetSeason()->RewardsTrack.CountClaimableRewards());
}

// Each call adds connections that Dismiss drops again. The callbacks capture the bare controller,
// so they must not outlive it.
void RewardTrackTab::Present() {
  _rewards->Bind(*Pass, _wallet, theme::RectOf(TView()).WorldRect().Center());
  _observing.push_back(
      _services->Caches->SeasonCache->AddCacheObserverCallback([this](const auto&) { Setup(); }, true));
  _observing.push_back(
      _services->Caches->PremiumCache->AddCacheObserverCallback([this](const auto&) { Setup(); }, true));
  _observing.push_back(Pass->Look().ApplyToCallback([this](const auto& look) {
    // Setup dereferences _look, so a null look must not get through to it.
    if (!look) return;
    _look = look;
    Setup();
  }));
}

// Newly unlocked prizes are presented only once.
void RewardTrackTab::Setup() {
  using enum RewardTrackTabItemView::News;
  // SetNextBestPrizeVisible has to come before the view's Setup, which reads that flag when it
  // picks the best prize.
  PlayerSeason& season = *Pass->GetSeason();
  TView().SetNextBestPrizeVisible(!season.Ended());  // nobody gets any further then
  // Asking also marks the event as seen, so a second call for the same event returns false.
  const auto isNew = [&](std::string_view event) {
    const bool seen = season.HasSeen(event);
    season.MarkSeen(event);
    return !seen;
  };
  TrackData track = BuildTrack();
  // When a season has just begun, both events are unseen, too, although nothing was unlocked.
  const bool hasNewMilestone = isNew(PlayerSeason::kSeenUnlockedMilestone) && track.LastUnlocked >= 0,
             hasNewPremium = isNew(PlayerSeason::kSeenUnlockedPremiumTrack);
  // Both events are marked by now, whichever of them is shown. If a level and the pro pass are new
  // at once, the level wins and the pass isn't presented later.
  TView().Setup(_prizes, std::move(track), *_look,
                hasNewMilestone ? Milestone
                : hasNewPremium ? Premium
                                : None);
}

// Assumes that both tracks have the same levels.
TrackData RewardTrackTab::BuildTrack() const {
  const metagame::RewardsTrack& its = Pass->GetSeason()->RewardsTrack;
  TrackData track{.LastClaimed = its.LastClaimedMilestone(),
                  .LastUnlocked = its.LastUnlockedMilestoneIndex(),
                  .HasPremium = _services->Caches->PremiumCache->IsActive()};
  const auto& free = its.FreeTrack.Milestones;
  const auto& premium = its.PremiumTrack.Milestones;
  // Stops at the shorter track, so a level without a counterpart gets no row. Index is the
  // position in the list, which the view uses as its row number, whereas the states are derived
  // from each milestone's own index.
  for (size_t i = 0; i < std::min(free.size(), premium.size()); ++i)
    track.Rewards.push_back({.FreeReward = free[i].Rewards,
                             .PremiumReward = premium[i].Rewards,
                             .FreeRerolls = GetBagRerolls(_services, free[i].Rewards),
                             .PremiumRerolls = GetBagRerolls(_services, premium[i].Rewards),
                             .FreeState = GetPrizeState(its.FreeTrack, free[i].Index),
                             .PremiumState = GetPrizeState(its.PremiumTrack, premium[i].Index),
                             .Tier = std::max(free[i].Tier, premium[i].Tier),
                             .Number = std::max(free[i].Number, premium[i].Number),
                             .Index = int32_t(i)});
  // Without Extra the view has no bonus row, and so no button that could lead to
  // OnClaimExtraPrizeClicked.
  if (!its.ExtraTrack.IsAvailable()) return track;
  const bool isClaimable = its.CanClaimNextExtraMilestone();
  track.Extra = {.Reward = its.ExtraTrack.NextClaimableMilestone()->Rewards,
                 .State = isClaimable ? TrackPrizeState::Unlocked : TrackPrizeState::Locked,
                 .ScoreToReach = its.ExtraTrack.TargetMilestone()->ScoreToReach,
                 .ClaimableCount = isClaimable ? its.ExtraTrack.CountClaimableRewards() : 0,
                 .Score = its.IsComplete() ? its.Score : 0,
                 .TargetScore = its.IsComplete() ? its.TargetScore() : 0};
  return track;
}

// Claiming

static const char* WhyLocked(const PlayerSeason& season) {
  return season.Ended() ? "season_ended" : "season_claim_error_not_enough_points";
}

// Just an Unlocked prize is claimed. A Locked one on the pro side opens the offer if the pass
// isn't active and the season still runs. The remaining cases explain themselves with a toast and,
// if the prize holds chests, a tooltip about its contents.
void RewardTrackTab::OnClaimPrizeClicked(const TrackItemData& item, bool isPremium) {
  using enum TrackPrizeState;
  const PackReward& reward = isPremium ? item.PremiumReward : item.FreeReward;
  const TrackPrizeState state = isPremium ? item.PremiumState : item.FreeState;
  const PlayerSeason& season = *Pass->GetSeason();
  if (state == Claimed) return ShowToast(_services, "season_claim_error_already_claimed");
  if (state == Unlocked) {
    // Reported before the request is sent, so this counts attempts, including those that fail.
    _services->Analytics->BattlePassClaimPrize(reward);
    return Claim(isPremium ? Track::Premium : Track::Free).Forget();
  }
  if (state == Locked && isPremium && !_services->Caches->PremiumCache->IsActive() && !season.Ended())
    return Pass->BuyProPass("RewardTrackMilestone");
  ShowToast(_services, state == Ready ? "season_claim_error_has_not_claimed_previous" : WhyLocked(season));
  if (reward.Chests.empty()) return;
  ShowBagTooltip(TView().PlaceOver(item, isPremium), _services, reward);
  _services->Analytics->ClickedDialogs("RewardTrack", "Chest", item.Index);
}

void RewardTrackTab::OnClaimExtraPrizeClicked() {
  const metagame::RewardsTrack& track = Pass->GetSeason()->RewardsTrack;
  // Reads the milestone without a check, relying on the bonus row being there just when BuildTrack
  // found the extra track available.
  const PackReward reward = track.ExtraTrack.NextClaimableMilestone()->Rewards;
  if (track.CanClaimNextExtraMilestone()) {
    _services->Analytics->BattlePassClaimPrize(reward);
    return Claim(Track::Extra).Forget();
  }
  ShowToast(_services, WhyLocked(*Pass->GetSeason()));
  if (!reward.Chests.empty()) ShowBagTooltip(TView().PlaceOverExtra(), _services, reward);
}

// Touches are off while the request runs, so that a second tap can't send another claim.
core::Task<> RewardTrackTab::Claim(Track track) {
  const auto client = CreateSeasonClient(_services);
  const auto season = Pass->GetSeason();
  TView().SetInteractable(false);
  const core::Task<metagame::ClaimedReward> claim =
      track == Track::Free      ? client->ClaimNextFreeMilestone(season)
      : track == Track::Premium ? client->ClaimNextPremiumMilestone(season)
                                : client->ClaimNextExtraMilestone(season);
  // Waits for the end of the request whatever its outcome. Touches come back before the result is
  // checked; otherwise a failed claim would leave the view locked.
  co_await claim.Ended();
  TView().SetInteractable(true);
  if (!claim.HasSucceeded()) co_return ShowToast(_services, "generic_request_error");
  PackPresentation options{.Cancel = _cancel.Token()};
  const core::Task<> shown =
      _rewards->ShowRewards(claim.Get(), metagame::RewardOrigin::ProPass, std::move(options));
  co_await shown;
}

std::shared_ptr<RewardTrackTabItemViewController> CreateRewardTrackTab(
    const Services& services, std::shared_ptr<IWalletViewController> wallet) {
  return core::Make<RewardTrackTabItemViewController>(services, std::move(wallet));
}

}  // namespace ui
