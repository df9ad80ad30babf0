/*
 * Offers to replay tournament matches for gems, either in a popup right after a match or in one
 * after all matches of the round. A remote setting chooses between the two, and the manager's
 * checks tell when each applies. The popup after a match only records the player's consent: its
 * controller makes sure there are enough gems, closes, and the manager then reads the answer. A
 * refusal is remembered for that result and the offer is expired. The other popup shows the
 * round's scorecard and starts the new try once it has closed.
 */
#include "ui/screens/tournament/try_again.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/tournament/scorecards.h"

namespace ui {

using metagame::MatchResultSimplified;
using metagame::TournamentBracket;

// Who may try again

bool TournamentTryAgainManager::IsAskedAfterMatches() const {
  return _hub->Services->Configuration->RemoteConfiguration()
      .TournamentGroupConfiguration.TryAgainAfterMatchEnabled;
}

// The plain button belongs to the mode without popups, so it never competes with the offer after a
// match.
bool TournamentTryAgainManager::IsDefaultTryAgainButtonEnabled(const TournamentBracket& bracket) const {
  return !IsAskedAfterMatches() && bracket.PlayedAllMatches();
}

// True while the round still runs but the player has nothing left to do: all matches are played
// and no offer is open for the last one.
bool TournamentTryAgainManager::ShowWaitingResultsForTryAgain(const TournamentBracket& bracket) const {
  return IsAskedAfterMatches() && bracket.Round.Active() && bracket.PlayedAllMatches() &&
         !CanShowTryAgainAfterMatchPopup(bracket);
}

// Names one result, not the whole bracket. Bracket 17 with 4 matches played and 1 burned gives
// "tournamentTryAgainAfterMatchPopupSeen:17:4:1". Another match or a burned one changes the name,
// so an earlier refusal doesn't block the next offer.
std::string TournamentTryAgainManager::SeenEventName(const TournamentBracket& bracket) {
  return core::FormatPositional("tournamentTryAgainAfterMatchPopupSeen:{0}:{1}:{2}",
                                {bracket.BracketId, bracket.MatchesPlayed, bracket.BurnedMatches});
}

bool TournamentTryAgainManager::CanShowTryAgainAfterMatchPopup(const TournamentBracket& bracket) const {
  // The check of LastMatchResult must stay ahead of the line that dereferences it. `_isAsking`
  // keeps a second popup from opening over the first.
  if (_isAsking || bracket.Round.Finished() || !IsAskedAfterMatches() || !bracket.LastMatchResult ||
      bracket.TryAgainExpired)
    return false;
  const auto& [player, opponent] = *bracket.LastMatchResult;
  // If the opponent scored nothing, the result can't be improved.
  return player && opponent && opponent->Score > 0 && !_hub->LifetimeEvents->HasSeen(SeenEventName(bracket));
}

// Returns true only if the player confirmed. The pointer is taken by value, so the tournament
// outlives the waits below.
core::Task<bool> TournamentTryAgainManager::ShowTryAgainAfterMatchPopupIfNeeded(
    std::shared_ptr<metagame::PlayerTournament> tournament) {
  const TournamentBracket& bracket = tournament->LastBracket();
  if (!CanShowTryAgainAfterMatchPopup(bracket)) co_return false;
  const Services services = _hub->Services;
  const auto events = services->Caches->EventsCache;
  const int32_t cost = events->TournamentCache()->CalculateNextTryAgainMatchCost(bracket);
  // Fixed before the popup opens, as the counts in the name could change during the wait. The
  // refusal must be stored for the result that was shown.
  const std::string seen = SeenEventName(bracket);
  const auto popup = core::Make<TryAgainAfterMatchPopupViewController>(services, _hub->Wallet,
                                                                       *bracket.LastMatchResult, cost);
  _hub->Wallet->AddOnView(popup->TView());
  // Set before the wait and cleared right after it, so calls made while the popup is open return
  // false at the first check.
  _isAsking = true;
  services->Analytics->TournamentTryAgainAfterMatchPopupSeen(*tournament, cost);
  const core::Task<> closed = PresentUntilClosed(core::Ref<ViewController>(_hub->Hub), popup);
  co_await closed;
  _isAsking = false;
  if (popup->IsConfirmed()) {
    services->Analytics->TournamentTryAgainAccepted(*tournament, /*isAfterMatch=*/true, cost);
    co_return true;
  }
  // Closing the popup in any way other than confirming counts as a refusal. It is marked as seen
  // before the request to expire the offer, so the same result isn't offered again even if that
  // request fails.
  services->Analytics->TournamentTryAgainRejected(*tournament, cost);
  _hub->LifetimeEvents->MarkSeen(seen);
  const core::Task<> expired = events->ExpireTournamentTryAgain();
  co_await expired.Ended();  // failures are logged
  expired.Forget();
  co_return false;
}

// After a match

TryAgainAfterMatchPopupView& TryAgainAfterMatchPopupView::Create(const MatchResultSimplified& result,
                                                                 int32_t gems) {
  // Both players must be present; CanShowTryAgainAfterMatchPopup has checked that. Equal scores,
  // such as 2:2, take the title for a loss.
  const bool hasWon = result.Player->Score > result.Opponent->Score;
  auto& view = PopupView::Create<TryAgainAfterMatchPopupView>(
      "TryAgainAfterMatchPopupView",
      hasWon ? "try_again_by_match_slot_popup_title_win" : "try_again_by_match_slot_popup_title_lose");
  Image& score = theme::CreatePanel(view.Panel(), {880, 190}, theme::DarkPanel);
  score.GetObject().name = "Result";
  score.takesTouches = false;
  // Adds one player's name and score, centred on `x`. Tags are off for the name, so one that
  // contains markup shows as it is written.
  const auto side = [&](float x, const metagame::MatchResultPlayerSimplified& player,
                        const theme::Tone& tone) {
    theme::Place(theme::CreateText(score, player.Name, theme::Strong(core::Color::White, 42)), {x, -52},
                 {400, 60})
        .SetTags(false);
    theme::Place(theme::CreateText(score, core::FormatNumber(player.Score, "N0"), theme::Caption(tone, 96)),
                 {x, 34}, {300, 110});
  };
  side(-220, *result.Player, theme::Tone::Player);
  side(220, *result.Opponent, theme::Tone::Opponent);
  theme::Place(theme::CreateText(score, ":", theme::Number(80)), {0, 34}, {60, 100});
  auto& info = theme::CreateIconButton<AnimatedButton>(score, "question");
  info.GetObject().name = "Info";
  theme::Pin(info, {1, 1}, {-16, -16}, {theme::LeastTouch, theme::LeastTouch});
  info.Clicked.Add<&TryAgainAfterMatchPopupView::ShowInfoContent>(&view);
  Text& question = view.AddText("tournaments_try_again_description");
  AnimatedButton& confirm = view.AddButton("TryAgain", "", view.ConfirmClicked, theme::ButtonStyle::Green);
  Localizer::ApplyLocalization(&theme::CaptionOf(confirm), "tournaments_try_again_cost",
                               {core::FormatNumber(gems, "N0")});
  AnimatedButton& keep =
      view.AddButton("Keep", "tournaments_keep_result", view.CloseClicked, theme::ButtonStyle::Blue);
  // The popup has two pages in one panel, and these lists tell which parts belong to which. A
  // widget that is in neither list would stay visible on both pages.
  view._mainContent = {&score.GetObject(), &question.GetObject(), &confirm.GetObject(), &keep.GetObject()};

  Text& explanation = view.AddText("tournaments_try_again_explanation");
  AnimatedButton& back = view.AddButton("ToResult", "button_back", view._backClicked);
  view._backClicked.Add<&TryAgainAfterMatchPopupView::ShowMainContent>(&view);
  view._infoContent = {&explanation.GetObject(), &back.GetObject()};
  // Hides the explanation, which has just been added as active content.
  view.ShowMainContent();
  return view;
}

void TryAgainAfterMatchPopupView::ShowPage(bool isInfo) {
  for (const auto& part : _mainContent) part->SetActive(!isInfo);
  for (const auto& part : _infoContent) part->SetActive(isInfo);
}

TryAgainAfterMatchPopupViewController::TryAgainAfterMatchPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    const MatchResultSimplified& result, int32_t gems)
    : PopupViewController(TryAgainAfterMatchPopupView::Create(result, gems)),
      _services(services),
      _wallet(std::move(wallet)),
      _gems(gems) {
  TView().ConfirmClicked.Add<&TryAgainAfterMatchPopupViewController::OnConfirm>(this);
}

// The offer doesn't come again. So on the page that explains it, the back key must not close the popup.
void TryAgainAfterMatchPopupViewController::Back() {
  TView().IsInfoShown() ? TView().ShowMainContent() : Close();
}

void TryAgainAfterMatchPopupViewController::OnConfirm() {
  // A tap that comes while the popup is already closing is dropped, so it can't turn a refusal
  // into a consent.
  if (!IsLeaving()) _confirming.Start([this] { return Confirm(); });
}

core::Task<> TryAgainAfterMatchPopupViewController::Confirm() {
  // With a cost of 50 and 30 gems, 20 are missing and the shop offer asks for those. With 80 gems
  // the result is -30, and the offer is skipped.
  const int32_t missing = _gems - _services->Caches->PlayerCache->HardCurrency();
  if (missing > 0) {
    const GemsPromotion promotion{.MissingGems = missing,
                                  .Location = TournamentTryAgainManager::ShopLocation};
    const core::Task<bool> offer = OfferGems(this, _services, promotion, _wallet);
    const bool hasGems = co_await offer;
    // Without the gems the popup stays open and unconfirmed, so the player can still choose either
    // button.
    if (!hasGems) co_return;
  }
  // Must be set before closing, because the manager reads it as soon as the popup has closed. No
  // gems are spent here.
  _isConfirmed = true;
  Close();
}

// After all matches

TournamentTryAgainView& TournamentTryAgainView::Create(int32_t gems) {
  auto& view = PopupView::Create<TournamentTryAgainView>("TournamentTryAgainView", "tournaments_try_again");
  view.AddText("tournaments_try_again_worst_description");
  view._scorecardView = &TournamentScorecardView::Create(view.Panel());
  theme::RectOf(*view._scorecardView).SetSize({900, 260});
  AnimatedButton& go = view.AddButton("TryAgain", "", view.TryAgainClicked, theme::ButtonStyle::Green);
  Localizer::ApplyLocalization(&theme::CaptionOf(go), "tournaments_try_again_cost",
                               {core::FormatNumber(gems, "N0")});
  return view;
}

// Used for both the price on the button and the stored cost, so the two come from the same
// calculation.
static int32_t CostOf(const Services& services, const TournamentBracket& bracket) {
  return services->Caches->EventsCache->TournamentCache()->CalculateNextTryAgainMatchCost(bracket);
}

// The base is initialized first, so it can still read `bracket` before the pointer is moved. The
// cost is then taken from `_bracket`, which therefore has to be declared before `_cost`.
TournamentTryAgainViewController::TournamentTryAgainViewController(
    const Services& services, const metagame::PlayerTournament& tournament,
    std::shared_ptr<TournamentBracket> bracket)
    : PopupViewController(TournamentTryAgainView::Create(CostOf(services, *bracket))),
      _bracket(std::move(bracket)),
      _cost(CostOf(services, *_bracket)) {
  TView().TryAgainClicked.Add<&TournamentTryAgainViewController::OnTryAgain>(this);
  TournamentScorecardView& card = TView().Scorecard();
  card.SetupRound(_bracket->Round);
  card.SetState(TournamentScorecardView::ScoreCardState::Notag, /*isActive=*/true);
  // An empty round with the full number of matches gives the card its shape until the scores
  // arrive.
  card.UpdateRound({}, _bracket->Round.MaxMatches);
  AskForScoreCard(services, tournament, services->Caches->PlayerCache->PublicId())
      .Then(this, [this](const core::Task<metagame::TournamentScoreCard>& scores) {
        if (!scores.HasSucceeded()) return;  // the scorecard stays empty
        const metagame::TournamentRoundScoreCard& round = scores.Get().GetRound(_bracket->Round.RoundType);
        // Only now is the lowest score known, so its index goes along for the card to single out
        // that match.
        TView().Scorecard().UpdateRound(round, _bracket->Round.MaxMatches, round.LowestScoreIndex);
      });
}

void TournamentTryAgainViewController::OnTryAgain() {
  // The new try starts from the callback of Close, not beside the open popup. The reference is
  // checked there because the controller may be gone by then. The price is the one the player saw,
  // not a new one.
  Close([self = core::Ref<TournamentTryAgainViewController>(this)] {
    if (self) self->TryAgain(self->_cost);
  });
}

}  // namespace ui
