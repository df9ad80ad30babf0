/*
 * Builds the popup that tells a player how a slam ended for the club and which bag it earned, and
 * claims that bag from the back end. The controller's constructor fills the view once, from the
 * cycle it is given and from the cached player and division. Presenting the popup starts the
 * claim, which runs as a coroutine beside the open popup. Back and the claim share two flags, so
 * that a wish to close during the request is carried out only when the request has ended.
 */
#include "ui/screens/clubcontest/cycle_ended_popup.h"

#include "analytics/rudara_analytics.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/leagues/league_utils.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/session_clients.h"
#include "net/metagame/failure.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/clubcontest/club_ladder.h"
#include "ui/screens/ranking/league_head.h"
#include "ui/screens/rewards/bag_content_view.h"

namespace ui {

using metagame::ClubSlamResult;

ClubSlamCycleEndedPopupView& ClubSlamCycleEndedPopupView::Create() {
  auto& view =
      PopupView::Create<ClubSlamCycleEndedPopupView>("ClubSlamCycleEndedPopupView", "club_slam_name");
  constexpr float width = 873;
  view._result = &view.AddText("", theme::Strong(theme::Ink, 52).Wrapped());
  view._result->GetObject().name = "Result";
  Image& division = theme::CreatePanel(view.Panel(), {width, 190}, {});
  division.GetObject().name = "Division";
  view._ground = &division;
  view._icon = &theme::Pin(theme::CreateIcon(division, ""), {0, 0.5f}, {130, 0}, {150, 150});
  view._division = &theme::CreateText(division, "");
  view._division->GetRect().Fill(240, 10, 30, 10);
  view._bag = &BagContentDescriptionView::Create(view.Panel());
  view._content = &BagContentPanel::Create(view.Panel(), width);
  view._warning = &theme::CreatePill(view.Panel(), "", theme::Tone::Gold);
  view._warning->GetObject().name = "Warning";
  view._warning->GetRect().SetSize({width, 120});
  theme::Dress(theme::CaptionOf(*view._warning), theme::Strong(theme::Ink, 34).Wrapped());
  view.AddButton("Continue", "popup_button_ok", view.CloseClicked, theme::ButtonStyle::Green);
  return view;
}

// Any result other than a promotion or a demotion is worded as remaining. The division's tone
// colours both the ground and the caption, so the two change together.
void ClubSlamCycleEndedPopupView::SetupResult(ClubSlamResult result, std::string_view division,
                                              std::string_view divisionNameKey) {
  Localizer::ApplyLocalization(_result.Get(), result == ClubSlamResult::Promoted  ? "club_slam_club_promoted"
                                              : result == ClubSlamResult::Demoted ? "club_slam_club_demoted"
                                                                                  : "club_slam_club_remain");
  const theme::Tone tone = LeagueTone(division);
  _ground->surface = Surface(tone.Fill(), 32).Border(4).Gloss(0.18f);
  _icon->sprite = Sprites::Find(metagame::LeagueUtils::GetLeague(division).SpriteName);
  theme::Dress(*_division, theme::Caption(tone, 56).At(Align::Left));
  Localizer::ApplyLocalization(_division.Get(), divisionNameKey);
}

void ClubSlamCycleEndedPopupView::SetupRewards(const ShopBagsInfo* bag) {
  _bag->GetObject().SetActive(bag != nullptr);
  _content->GetObject().SetActive(bag != nullptr);
  // With no bag both widgets are already hidden, so their old content can stay and the null
  // pointer is never read.
  if (!bag) return;
  _bag->Setup(bag->BagSprite, "");
  _content->Setup(bag->Content);
}

void ClubSlamCycleEndedPopupView::SetupWarning(std::string_view warningKey, const theme::Tone& tone) {
  _warning->GetObject().SetActive(!warningKey.empty());
  if (warningKey.empty()) return;
  theme::DressPill(*_warning, tone);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_warning), warningKey);
}

ClubSlamCycleEndedPopupViewController::ClubSlamCycleEndedPopupViewController(
    const Services& services, metagame::ClubSlamPreviousCycle cycle)
    : PopupViewController(ClubSlamCycleEndedPopupView::Create()),
      _services(services),
      _cycle(std::move(cycle)) {
  // The name, icon and colours come from the division that the cache holds now, not from the
  // cycle's own Division field.
  const std::string& division = services->Caches->ClubSlamCache->CurrentDivision().internalName;
  TView().SetupResult(_cycle.Result, division, DivisionNameKey(services, division));
  const metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  // A bag can belong to a tour that the player has not unlocked yet. It is then described for the
  // highest unlocked tour: a reward for a fifth tour, with three unlocked, shows the contents of
  // the third.
  const bool isCapped = _cycle.Rewards && !player.HasUnlockedTour(_cycle.Rewards->TourId);
  const auto bag = _cycle.Rewards
                       ? DescribeBag(services, _cycle.Rewards->BagType,
                                     isCapped ? player.HighestUnlockedTour().TourId : _cycle.Rewards->TourId)
                       : std::optional<ShopBagsInfo>();
  // The pointer refers to a local variable, so SetupRewards may read it only during the call.
  TView().SetupRewards(bag && _cycle.EligibleForRewards ? &*bag : nullptr);
  // There is room for one warning, and being ineligible outranks the cap: a player to whom both
  // apply reads only that no reward is due. Without any reward the key is empty, which hides the
  // pill.
  if (bag && !_cycle.EligibleForRewards)
    TView().SetupWarning("club_slam_warn_ineligible_for_rewards", LeagueTone(division));
  else
    TView().SetupWarning(bag && isCapped ? "club_slam_warn_tour_capped_rewards" : "", theme::Tone::Gold);
}

void ClubSlamCycleEndedPopupViewController::Present() {
  PopupViewController::Present();
  // The exchange sets the flag and tests its old value in one step, so presenting the popup again
  // does not claim twice.
  if (!std::exchange(_hasClaimed, true)) Claim().Forget();
}

void ClubSlamCycleEndedPopupViewController::Back() {
  // While a claim runs this only records the wish, and Claim closes the popup later. At other
  // times the popup closes at once.
  _wantsToClose = true;
  if (!_isClaiming) Close();
}

// If claiming fails, the popup returns at the next visit.
core::Task<> ClubSlamCycleEndedPopupViewController::Claim() {
  // The popup may be gone when the request ends, so this reference is tested before members are
  // touched again. The cache is fetched beforehand, because it must be updated even then.
  const core::Ref<ClubSlamCycleEndedPopupViewController> self = this;
  const auto slam = _services->Caches->ClubSlamCache;
  // With nothing to claim, the cycle counts as seen straight away. The claiming flag stays false,
  // so Back closes the popup without delay.
  if (!_cycle.EligibleForRewards) co_return slam->MarkPreviousCycleAsSeen();
  _services->Analytics->ClubSlamRewardClick();
  _isClaiming = true;
  const core::Task<Rewards> claiming = _services->Clients->ClubSlam->ClaimRewards();
  co_await claiming.Ended();
  const bool isWon = claiming.HasSucceeded();
  // One failure code settles the cycle just as a success does: it is marked as seen, but nothing
  // is stored as won.
  const bool isSettled = isWon || net::CodeOf(claiming) == "DOZ-403";
  if (isSettled) slam->MarkPreviousCycleAsSeen();
  if (!self) co_return;
  _isClaiming = false;
  if (isWon) _won = claiming.Get();
  // After a settled claim the popup stays open for reading unless Back was pressed meanwhile.
  // After any other failure it closes by itself.
  if (!isSettled || _wantsToClose) Close();
}

}  // namespace ui
