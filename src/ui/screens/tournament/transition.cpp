/*
 * Shows the player how a tournament round ended, on a ground that covers the hub, and hands out
 * the prize if one is unclaimed. ShowTournamentTransition puts up the ground, hides the hub and
 * waits for ShowRoundEnd, which picks the bracket and outcome from the tournament cache and, where
 * there are rewards, waits for ShowRewards. The hub comes back once these inner steps have ended,
 * whether they succeeded or failed. Each wait can outlast the hub or the services, so the steps
 * check again what they need before they go on.
 */
#include "ui/screens/tournament/transition.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/log.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "net/metagame/failure.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/scene/hub_scene.h"
#include "ui/screens/mainhub/scene/main_hub_camera.h"
#include "ui/screens/rewards/bag_open_screen.h"
#include "ui/screens/tournament/prize_list.h"
#include "ui/screens/tournament/reward_view.h"
#include "ui/screens/tournament/round_end.h"

namespace ui {

using metagame::PlayerTournament;
using metagame::RoundEndState;
using metagame::TournamentBracket;

namespace {

// Finds the shared pointer that owns a bracket known only by its address, so the bracket can be
// kept alive across waits. A null pointer, or one to a bracket of another tournament, gives null,
// which ShowRoundEnd handles.
std::shared_ptr<TournamentBracket> Share(const PlayerTournament& tournament,
                                         const TournamentBracket* bracket) {
  const auto found =
      std::ranges::find(tournament.Brackets, bracket, [](const auto& each) { return each.get(); });
  return found == tournament.Brackets.end() ? nullptr : *found;
}

// A round's end counts as seen as soon as it shows.
void MarkSeen(const Services& services, const PlayerTournament& tournament, const TournamentBracket& bracket,
              RoundEndState state) {
  metagame::MetagameTournamentCache& cache = *services->Caches->EventsCache->TournamentCache();
  // The cache keeps a separate mark for being out. Every other state, including Final, uses the
  // mark for qualification.
  const bool isOut = state == RoundEndState::Disqualified;
  if (isOut)
    cache.SeenTournamentDisqualificationTransition(tournament.Id());
  else
    cache.SeenTournamentQualificationTransition(tournament.Id());
  if (state == RoundEndState::Final) return;  // a final isn't reported, it only marks earlier rounds as seen
  services->Analytics->SeenTournamentRoundResult(tournament, bracket, isOut);
}

// The parameters are taken by value because the coroutine goes on after its caller's arguments may
// be gone.
core::Task<> ShowRewards(Services services, core::Ref<ViewController> ground,
                         std::shared_ptr<PlayerTournament> tournament,
                         std::shared_ptr<TournamentBracket> bracket, RoundEndState state) {
  const metagame::TournamentLeague* const league = tournament->League();
  if (!league) co_return;
  // This one promise serves the reward screen and, after it closes, the search for the bag's look.
  const TournamentAssetsPromise look =
      LoadTournamentAssets(services, tournament->Tournament.CustomizationAsset);
  const auto screen = core::Make<TournamentRewardViewController>(services, *league, bracket, state, look);
  const core::Task<> taken = PresentUntilClosed(ground, screen);
  co_await taken;
  // If the player leaves the screen without taking the reward, nothing is claimed.
  if (!services || !ground || !screen->IsTaken()) co_return;

  // The rank decides only which bag is shown opening. What the player wins comes from the claim
  // below, so a rank of 0 still leads to a claim, just with no bag type.
  const int32_t rank = bracket->PlayerEntry().Rank;  // 0 if the standings haven't arrived
  const auto bag = rank < 1 ? nullptr
                            : FindPrizeBag(services, look->AssetOrDefault().get(), league->Type,
                                           league->GetReward(rank, bracket->Round.RoundType));
  const core::Task<metagame::TournamentPrize> claiming =
      services->Caches->EventsCache->ClaimTournamentRewards();
  // Waits for the end without raising a failure, so that the check below can answer it with a
  // message.
  co_await claiming.Ended();
  if (!services) co_return;
  if (!claiming.HasSucceeded()) {  // the player can claim it next time
    ShowToast(services, "generic_error", {net::CodeOf(claiming)});
    co_return;
  }
  const metagame::TournamentPrize won = claiming.Get();
  // These steps come before the check of the ground: the prize is already claimed, so it is
  // reported and the tournament updated even if the bag can no longer be shown.
  services->Analytics->OpenPendingBag(won.Prize, "TournamentBag");
  services->Analytics->CollectedTournamentRewards(*tournament, *bracket, won.Prize);
  services->Caches->EventsCache->UpdateTournament().Forget();  // the next tournament may be open
  if (!ground) co_return;
  const BagScreen opening(services, *ground, BagData{.AssetBagType = bag ? bag->BagType : ""});
  BagOpenViewController::Options options{.IsUpdatedCache = true, .ShowLeagueRewards = false};
  const core::Task<metagame::MetagameBagPrize> shown = opening->ShowPrize(won.Prize, std::move(options));
  co_await shown.Ended();
}

// Returns true if the player advances.
core::Task<bool> ShowRoundEnd(Services services, core::Ref<ViewController> ground) {
  // Relies on the caller having checked that there is a signed tournament with at least one
  // bracket; `back()` below needs that.
  const metagame::MetagameTournamentCache& cache = *services->Caches->EventsCache->TournamentCache();
  const std::shared_ptr<PlayerTournament> tournament = cache.SignedTournament();
  const bool hasRewards = cache.ShouldShowTournamentRewardsTransition();
  std::shared_ptr<TournamentBracket> bracket;
  RoundEndState state = RoundEndState::None;
  // The order of the cases matters when several apply: unclaimed rewards come first, then
  // disqualification, then qualification. One call shows one ending.
  if (hasRewards) {
    bracket = Share(*tournament, tournament->GetLastUnclaimedBracket());
    state = tournament->GetRoundEndStateForClaim();
  } else if (cache.ShouldShowTournamentDisqualificationTransition()) {
    bracket = tournament->Brackets.back();
    state = RoundEndState::Disqualified;
  } else if (cache.ShouldShowTournamentQualificationTransition()) {
    bracket = Share(*tournament, &tournament->PromotedBracket());
    state = RoundEndState::Qualified;
  }
  // Reached if no case applies or the bracket isn't among the tournament's own. Nothing is marked
  // as seen then.
  if (!bracket) {
    logging::Error("A tournament's round has ended, but none of its brackets tells how.");
    co_return false;
  }
  MarkSeen(services, *tournament, *bracket, state);
  const auto screen = core::Make<TournamentRoundEndViewController>(services, tournament, bracket, state);
  const core::Task<> seen = PresentUntilClosed(ground, screen);
  co_await seen;
  if (hasRewards && services) {
    const core::Task<> rewards = ShowRewards(services, ground, tournament, bracket, state);
    // A failure in the reward step doesn't fail this task, so the caller still learns whether the
    // player advances.
    co_await rewards.Ended();
    rewards.Forget();
  }
  co_return state == RoundEndState::Qualified;
}

}  // namespace

core::Task<> ShowTournamentTransition(HubRef hub) {
  // Copies, because they are needed after waits during which the hub may go away.
  const Services services = hub->Services;
  const core::CancelToken left = hub->Token;
  const std::shared_ptr<PlayerTournament> tournament =
      services->Caches->EventsCache->TournamentCache()->SignedTournament();
  if (!tournament || tournament->Brackets.empty()) co_return;
  // Switches the hub's screens and its camera together. Once the hub's token is cancelled it does
  // nothing, so the calls after a wait need no check of their own.
  const auto show = [hub, left](bool visible) {
    if (left.IsCancelled()) return;
    hub->Hub->DisplayScreens(visible);
    // The tab of events has no arena behind it.
    hub->Scene->Camera().SetCameraActive(visible && !hub->Hub->IsShown(MainHubTab::Events));
  };
  const auto ground = core::Make<TournamentTransitionViewController>(services, tournament->Tournament);
  const core::Task<bool> presenting = PresentGround(hub, ground);
  // If the ground doesn't come up, the hub has not been hidden yet and nothing needs undoing.
  if (!co_await presenting) co_return;
  show(false);
  const core::Task<bool> ending = ShowRoundEnd(services, core::Ref<ViewController>(ground.get()));
  // Waiting for the end rather than the result means that a failure can't skip the dismissal and
  // leave the hub hidden.
  co_await ending.Ended();
  const bool goesOn = ending.HasSucceeded() && ending.Get();
  ground->SelfDismiss();
  show(true);
  if (goesOn && !left.IsCancelled()) hub->Hub->Show(MainHubTab::Events);
}

}  // namespace ui
