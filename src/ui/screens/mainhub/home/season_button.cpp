/*
 * Shows the current season on the home screen and opens the battle pass. SeasonButtonView draws,
 * while SeasonButton listens to the season, quest and premium caches and tells the view what to
 * show. Newly earned points take a longer way: once the home popups have finished, they fly to the
 * progress bar, and the end of the bar's animation lets invitations appear again. Until then
 * _arePointsArriving holds the view in its default state. Pressing the button offers the previous
 * season's rewards before it opens the current season.
 */
#include "ui/screens/mainhub/home/season_button.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/tween.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/premium.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"
#include "ui/screens/mainhub/popups/popup_sequence.h"
#include "ui/screens/mainhub/popups/season_popups.h"
#include "ui/screens/season/battle_pass.h"
#include "ui/screens/season/battle_pass_progress_bar.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using core::Vector3;
using metagame::PlayerSeason;

namespace {

struct Invitation {
  const char *icon, *textKey;
};
// Indexed by SeasonState. The first state has no invitation: the button shows the progress to the next level.
constexpr Invitation kInvitations[] = {{},
                                       {"gift", "season_button_claim"},
                                       {"check", "season_button_claim"},
                                       {"star", "season_button_new_quests"},
                                       {"crown", "season_button_all_clear"}};
// Catches a state without a row, but not rows in the wrong order. They have to follow the order of
// the enum.
static_assert(std::size(kInvitations) == core::MemberCount<SeasonState>());

}  // namespace

// Builds the button with its parts and passes the button's clicks on to the view's own Clicked
// event. Logo and name are pinned to the same spot, and SetCustomization decides which of them is
// visible.
SeasonButtonView& SeasonButtonView::Create(core::Transform& place) {
  auto& button = theme::CreateButton<AnimatedButton>(place, "", theme::ButtonStyle::Violet);
  button.GetObject().name = "Season";
  theme::RectOf(button).Fill();
  auto& view = button.GetObject().Add<SeasonButtonView>();
  button.Clicked.Add<&SeasonButtonView::Clicked>(&view);
  view._ground = button.GetObject().Get<Image>();
  view._ground->surface.Round(32);
  view._seasonName = &theme::CaptionOf(button);
  theme::Dress(*view._seasonName, theme::Caption(theme::ButtonStyle::Violet, 36));
  theme::Pin(*view._seasonName, {0.5f, 1}, {0, -43}, {250, 50});
  view._seasonLogo = &theme::Pin(theme::CreateIcon(button, ""), {0.5f, 1}, {0, -43}, {250, 66});
  view._progressBar =
      &BattlePassProgressBarView::Create(button, BattlePassProgressBarView::Layout::HomeButton);
  view._proPassIcon = &theme::Pin(theme::CreateIcon(button, "crown"), {0, 1}, {10, -4}, {56, 56});

  view._invitation = &theme::Pin(theme::CreatePanel(button, {}, theme::PillSurface(theme::Tone::Green)),
                                 {0.5f, 0}, {0, 42}, {240, 56});
  view._invitation->GetObject().name = "Invitation";
  // The label lies on top of the button, so presses on it have to reach the button behind.
  view._invitation->takesTouches = false;
  theme::CreateText(*view._invitation, "", theme::Caption(theme::ButtonStyle::Green, 32))
      .GetRect()
      .Fill(14, 0, 14, 0);
  view._invitationIcon = &theme::Pin(theme::CreateIcon(*view._invitation, ""), {0.5f, 1}, {0, 28}, {54, 54});
  return view;
}

// The progress bar and the invitation exclude each other.
void SeasonButtonView::SetState(SeasonState state) {
  const bool invites = state != SeasonState::Default;
  _progressBar->GetObject().SetActive(!invites);
  _invitation->GetObject().SetActive(invites);
  // Has to return before the table is read, because the row of the default state has neither icon
  // nor text.
  if (!invites) return;
  const Invitation& invitation = kInvitations[size_t(state)];
  _invitationIcon->sprite = Sprites::Find(invitation.icon);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_invitation),
                               ToUpper(Localizer::Localize(invitation.textKey)));
}

void SeasonButtonView::SetCustomization(const SeasonAssets& look) {
  _ground->surface.fill = Fill::Of(look.Background.Gradient);
  const std::string& ground = look.HomeButtonCustomization.Sprite;
  // A season without a picture of its own clears the previous season's sprite, which leaves the
  // gradient.
  _ground->sprite = ground.empty() ? nullptr : Sprites::Find(ground);
  const std::string& logo = look.HomeButtonCustomization.Logo;
  // A logo takes the place of the written name. The name's colour is set below in both cases, so
  // it is right if the name is shown later.
  _seasonLogo->GetObject().SetActive(!logo.empty());
  _seasonName->GetObject().SetActive(logo.empty());
  if (!logo.empty()) _seasonLogo->sprite = Sprites::Find(logo);
  _seasonName->look.fill = look.TextColors.SeasonButtonTextColor;
}

void SeasonButtonView::SetSeasonName(const PlayerSeason& season) {
  const metagame::Season& its = season.Season;
  // A season can have a separate name for the button. The numeration is passed along as an
  // argument for the localized text.
  const std::string& key = its.ButtonNameKeyOverride.empty() ? its.NameKey : its.ButtonNameKeyOverride;
  Localizer::ApplyLocalization(_seasonName.Get(), ToUpper(Localizer::Localize(key, {its.Numeration})));
}

void SeasonButtonView::SetPremium(bool isPremium) { _proPassIcon->GetObject().SetActive(isPremium); }

void SeasonButtonView::EnableAnimation(bool enabled) {
  // The tween reference itself tells whether the pulse is running. SeasonButton::Update repeats
  // the same value, and without this check it would start a new tween each time.
  if (enabled == bool(_inviting)) return;
  core::Transform& invitation = _invitation->GetTransform();
  if (!enabled) {
    _inviting->Kill();
    // The tween can be stopped anywhere between 1 and 1.08, so the label has to be put back to its
    // normal size.
    invitation.SetLocalScale(Vector3::One);
    return;
  }
  _inviting = &TweenLocalScale(invitation, Vector3::One * 1.08f, 0.5f)
                   .Eased(core::Ease::InOutSine)
                   .Looped(-1, core::Tween::Loop::BackAndForth);
}

// The sound handlers capture the audio collection instead of this, and the bar owns their
// connections. AnimationFinished is the signal that ends the arrival of points.
SeasonButton::SeasonButton(const HubRef& hub, MainMenuView& home)
    : HomePart(hub, &Updates::SeasonButton),
      _home(&home),
      _view(&SeasonButtonView::Create(home.Place(HomePlace::Season))) {
  _view->Clicked.Add<&SeasonButton::ClickedOnSeason>(this);
  const auto sounds = hub->Services->MetagameAudio;
  BattlePassProgressBarView& bar = _view->GetProgressBar();
  bar.Own(bar.Progressed.Add([sounds] { sounds->PlayBattlePassToastProgress(); }));
  bar.Own(bar.BadgeChanged.Add([sounds] { sounds->PlayBattlePassLevelUnlock(); }));
  bar.Own(bar.BadgeClapped.Add([sounds] { sounds->PlayBattlePassBadges(); }));
  bar.AnimationFinished.Add<&SeasonButton::ProgressBarAnimationFinished>(this);
}

// Null when the cache has no current season. Present then hides the button.
std::shared_ptr<PlayerSeason> SeasonButton::Season() const {
  return _hub->Services->Caches->SeasonCache->CurrentSeason();
}

void SeasonButton::Present() {
  const Services& services = _hub->Services;
  const auto caches = services->Caches;
  const bool isShown = services->Configuration->FeatureToggle.IsSeasonButtonVisible &&
                       caches->PremiumCache->IsEnabled() && Season();
  _view->GetObject().SetActive(isShown);
  // Returns before anything is observed, so a hidden button gets no new subscriptions from this
  // call.
  if (!isShown) return;
  Observe(caches->SeasonCache->AddCacheObserverCallback([this](const auto&) { SetupSeason(); }));
  // Quests affect the progress and the invitation but not the season's name or look, so
  // SetupProgress is enough here.
  Observe(caches->QuestsCache->AddCacheObserverCallback([this](const auto&) { SetupProgress(); }, true));
  Observe(caches->PremiumCache->AddCacheObserverCallback(
      [this](const auto& premium) { _view->SetPremium(premium.IsActive()); }));
  // Points wait for the home popups to finish before they start to fly.
  Observe(_hub->Home->Popups().Finished.Add([this] { DoProPassButtonAnimation(); }));
}

void SeasonButton::Update() { _view->EnableAnimation(!_hub->Hub->Presenting()); }

void SeasonButton::SetupSeason() {
  // Comes before the check of the id, because the progress changes within a season while name and
  // look stay.
  SetupProgress();
  const auto season = Season();
  // The exchange stores the new id and compares the old one. If "s4" is shown, another
  // notification for "s4" ends here, while "s5" goes on to load its name and look.
  if (std::exchange(_shownSeason, season->Id()) == season->Id()) return;
  _view->SetSeasonName(*season);
  const auto look = LoadSeasonAssets(_hub->Services, season->Season.CustomizationAsset);
  _customization = look->ApplyToCallback([this](const auto& assets) {
    // The look comes through a callback and can be null. The button then keeps the look it has.
    if (assets) _view->SetCustomization(*assets);
  });
}

void SeasonButton::SetupProgress() {
  UpdateViewSeasonState();
  _view->GetProgressBar().SetupProgressBar(_hub->Services->BattlePassStates->GetCurrentState(*Season()));
}

// As long as points are still to arrive, no invitation is shown. Rewards of the previous season come first,
// because they will be lost some day. The button then leads to them.
void SeasonButton::UpdateViewSeasonState() {
  const Services& services = _hub->Services;
  const auto season = Season();
  // The score delta alone isn't enough, because DoProPassButtonAnimation marks the state as seen
  // when the points take off, not when they land. The flag covers the time of the flight.
  if (_arePointsArriving || services->BattlePassStates->GetScoreDelta(*season) > 0)
    _view->SetState(SeasonState::Default);
  else if (ArePreviousSeasonRewardsDue(*_hub))
    _view->SetState(SeasonState::HasClaimableRewards);
  else
    _view->SetState(GetSeasonState(*season, *services->Caches->QuestsCache));
}

// Starts the flight of the points earned since the state was last marked as seen. If there are
// none, neither the flag nor the seen state is touched.
void SeasonButton::DoProPassButtonAnimation() {
  const auto states = _hub->Services->BattlePassStates;
  const int32_t points = states->GetScoreDelta(*Season());
  if (points < 1) return;
  // Set before SeenState, so that an update during the flight doesn't bring up an invitation.
  _arePointsArriving = true;
  // Read up front and captured by value below, so the bar ends on the state that belongs to these
  // points even if more are earned during the flight.
  const BattlePassState now = states->GetCurrentState(*Season());
  states->SeenState(*Season());
  BattlePassProgressBarView& bar = _view->GetProgressBar();
  bar.ProgressBarAnimationStarted();
  // The callbacks hold a reference to the bar and test it, because the bar may be gone when the
  // points land.
  const core::Ref<BattlePassProgressBarView> shown = &bar;
  // The first callback adds the share that has just arrived to the bar, and the second settles the
  // bar on the final state.
  _home->RunRewardTrackPointsAnimation(
      points, bar.ClaimAnimationTarget(),
      [shown](int32_t share) {
        if (shown) shown->ProgressBarAnimation(float(share));
      },
      [shown, now] {
        if (shown) shown->ProgressBarAnimationCompleted(now);
      });
}

void SeasonButton::ProgressBarAnimationFinished() {
  core::Sequence::Create(*_view).Wait(0.4).Call(
      [sounds = _hub->Services->MetagameAudio] { sounds->PlayButtonNewChallenge(); });
  // Has to be cleared before the update, which would otherwise choose the default state again.
  _arePointsArriving = false;
  UpdateViewSeasonState();
}

void SeasonButton::ClickedOnSeason() {
  // If the popup for the previous season was presented, this press is used up and the current
  // season doesn't open.
  if (_hub->Popups->Present(MainHubTrigger::PreviousSeasonRewards)) return;
  // The state is worked out anew instead of taken from the view, which may show the default state
  // because points are still arriving.
  OpenSeasonPopup(GetSeasonState(*Season(), *_hub->Services->Caches->QuestsCache));
}

void SeasonButton::OpenDailyQuests() {
  // The state is passed to select the tab with the quests, whether or not there are unseen ones.
  if (Season()) OpenSeasonPopup(SeasonState::HasUnseenQuests);
}

void SeasonButton::OpenSeasonPopup(SeasonState state) {
  // The popup sequence may run this later, so the button is held by a reference that is tested
  // first.
  _hub->Home->Popups().ShowAfterRemoteCharacters([self = core::Ref<SeasonButton>(this), state] {
    if (self) self->PresentSeason(state);
  });
}

// The whole hub is hidden behind the battle pass.
void SeasonButton::PresentSeason(SeasonState state) {
  using enum BattlePassViewController::TabOption;
  // These two states open the Challenges tab. The others, such as HasClaimableRewards, open
  // Rewards.
  const bool asksForQuests =
      state == SeasonState::HasClaimableQuests || state == SeasonState::HasUnseenQuests;
  _hub->Services->Analytics->EnteredBattlePassScreen();
  const auto pass =
      CreateBattlePassViewController(_hub->Services, _hub->Wallet, asksForQuests ? Challenges : Rewards);
  // Brings back the hub that is hidden below. The handler captures the hub rather than this, and
  // it is connected before the battle pass is presented.
  _closing = pass->Closed.Add([hub = _hub->Hub] {
    if (hub) hub->ToggleVisibility(true, /*animate=*/true);
  });
  _hub->Hub->ToggleVisibility(false);
  _hub->Hub->PresentViewController(pass);
}

}  // namespace ui
