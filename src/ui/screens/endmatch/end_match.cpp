/*
 * Runs the screen that follows a match, from the winner's celebration to the exit or a rematch.
 * SetupResults stores both results and fills the view, Show hands the screen to the gameplay
 * controller, Present plays the celebration, and ShowResult then makes the screen visible and
 * plays its animation tracks. SetupResults has to come before Present, because the rematch, the
 * tracks and the comparison read what it stores. The base controller holds this whole flow, and
 * the derived ones for tournaments, clubs, friends, replays and others replace single steps,
 * mostly the tracks and the way the results are drawn.
 */
#include "ui/screens/endmatch/end_match.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/bag_assets_repository.h"
#include "configuration/runtime_configuration.h"
#include "liveops/api/rudara_ads.h"
#include "match/assembly/client/client_match.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/events/wheel_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "presentation/assembly/match_presentation.h"
#include "presentation/endmatch/end_match_camera.h"
#include "presentation/hud/expressions/gameplay_emoji_panel_view.h"
#include "presentation/hud/gameplay_view_controller.h"
#include "ui/cards/build_deck.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/tour_lock.h"
#include "ui/screens/endmatch/rematch.h"
#include "ui/screens/lineup/compare_player_popup.h"
#include "ui/screens/match/celebration.h"
#include "ui/screens/match/shown_match.h"
#include "ui/screens/matchmaking/match_search.h"
#include "ui/screens/tournament/match_panel.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using match::PlayerGameplayProfile;

// Gathers what the screen needs, so that it can also be built without a ShownMatch. The client is
// held by address and so has to outlive its use here. Celebrated isn't set, which ShowResult
// allows for.
EndedMatch EndedMatch::Of(const ShownMatch& match) {
  return {.Player = match.Match->LocalPlayer(),
          .Opponent = match.Match->Opponent(),
          .TourId = match.Match->Match().TourId,
          .RematchCount = match.Match->Match().RematchCount,
          .Terms = match.Terms,
          .Client = &match.Match->Client(),
          .Camera = match.Presentation->EndCamera()};
}

// Fills in what is known before the results arrive: names, champions, clubs and titles. Until Show
// is called, _frame is the same as _services.
EndMatchViewControllerBase::EndMatchViewControllerBase(const Services& services, EndedMatch match)
    : ViewControllerImplementation(EndMatchView::Create()),
      _services(services),
      _match(std::move(match)),
      _frame(services),
      _savings(services) {
  const auto describe = [&](const PlayerGameplayProfile& player, bool isLocal) {
    return EndMatchPlayer{player.Name, presentation::ChampionOf(player, isLocal, *services->ItemAssets)};
  };
  TView().Setup(describe(_match.Player, true), describe(_match.Opponent, false));
  SetupClubInfo();
  SetupTitles();
  TView().ContinueClicked.Add<&EndMatchViewControllerBase::Exit>(this);
  TView().CompareClicked.Add<&EndMatchViewControllerBase::OnCompare>(this);
  TView().AdsClicked.Add<&EndMatchViewControllerBase::OnEndMatchAdsButton>(this);
  TView().ChampionBadgeOnboarding.Add<&EndMatchViewControllerBase::OnChampionBadgeOnboarding>(this);
  // The handler holds the sounds itself and so doesn't need this controller.
  _coinSounds = TView().CoinsLanded.Add([sounds = _services->MetagameAudio] { sounds->PlayGoldEarn(); });
}

EndMatchViewControllerBase::~EndMatchViewControllerBase() = default;

// Null if the config doesn't know the tour of this match. LevelCap and the ad button test for
// that.
const metagame::TourConfig* EndMatchViewControllerBase::Tour() const {
  const metagame::MetagameTourConfigs& tours = *_services->Configs->TourConfig;
  return tours.TourExists(_match.TourId) ? &tours.GetTourById(_match.TourId) : nullptr;
}

void EndMatchViewControllerBase::SetupClubInfo() {
  if (AreClubsOpen(_services)) TView().SetupClubInfo(_match.Player.Club, _match.Opponent.Club);
}

// Does nothing while titles are switched off in the remote configuration. A player whose title is
// empty gets none, without effect on the other player.
void EndMatchViewControllerBase::SetupTitles() {
  if (!_services->Configuration->RemoteConfiguration().PlayerTitlesConfiguration.Enabled) return;
  for (const bool isOpponent : {false, true}) {
    const match::PlayerTitle& title = (isOpponent ? _match.Opponent : _match.Player).EquippedPlayerTitle;
    if (!metagame::MetagamePlayerTitlesCache::IsEmptyTitle(title.Id))
      TView().SetupTitle(isOpponent, Localizer::Localize(title.LocalizationKey));
  }
}

// Of the two actions only the exit is kept. It may be empty, which Exit tests before calling it.
void EndMatchViewControllerBase::SetupActions(std::function<void()>, std::function<void()> exit) {
  _exit = std::move(exit);
}

// The result

void EndMatchViewControllerBase::SetupResults(
    const core::OrderedMap<std::string, match::EndMatchPlayerResult>& byPublicId) {
  // A player who is missing from the map keeps the result that the field already holds.
  const auto own = byPublicId.find(_match.Player.PlayerId), other = byPublicId.find(_match.Opponent.PlayerId);
  if (own != byPublicId.end()) _myResult = own->second;
  if (other != byPublicId.end()) _opponentResult = other->second;
  SetupResultsView(_myResult, _opponentResult, BagOf(_myResult));
  SetupCoinsAnimation();
  // The tracks are only kept here. ShowResult plays them after the screen's own.
  if (ShowsSavings()) _savingTracks = _savings.Setup(TView(), _myResult.Score);
  SetupEndMatchAdButtons();
}

// Gives an empty bag if the prize names no bag type or there are no assets for it. If the tour is
// unknown or a grand tour, the bag still has its picture and name, but no tour label.
EndMatchBag EndMatchViewControllerBase::BagOf(const Result& result) const {
  if (result.Prize.BagType.empty()) return {};
  const auto bag = _services->BagAssets->GetBagAssetsByType(result.Prize.BagType);
  if (!bag) return {};
  EndMatchBag made{.Sprite = _services->BagAssets->GetBagSpritePromise(bag),
                   .Name = MetagameUtil::GetBagLabelByAssetName(bag->NameKey)};
  const metagame::MetagameTourConfigs& tours = *_services->Configs->TourConfig;
  if (!tours.TourExists(result.Prize.TourId)) return made;
  const metagame::TourConfig& tour = tours.GetTourById(result.Prize.TourId);
  if (!tour.IsGrandTour()) made.Tour = MetagameUtil::GetTourLabel(tour.TourNumber);
  return made;
}

// Derived controllers replace this to draw another kind of result, or call it and then adjust the
// view.
void EndMatchViewControllerBase::SetupResultsView(const Result& player, const Result& opponent,
                                                  const EndMatchBag& bag) {
  const metagame::TrophyRoadCache& road = *_services->Caches->TrophyRoadCache;
  TView().SetupNormalMatchResultsView(player, opponent, road.IsCharacterTrophiesOnGrandTour(player.Trophies),
                                      road.IsCharacterTrophiesOnGrandTour(opponent.Trophies), bag);
}

// Trophies are hidden in tours that are matched by TrueSkill. This removes both their track and
// their number in the comparison.
bool EndMatchViewControllerBase::ShowTrophies() const {
  return !_services->Configuration->RemoteConfiguration().MatchmakingConfiguration.IsTrueSkillEnabled(
      _match.TourId);
}

// The tracks that a derived controller can exchange while AnimationTracks still adds the buttons
// that depend on the match.
std::vector<EndMatchTrack> EndMatchViewControllerBase::AnimationCoreTracks() const {
  return {ScoreAnimation,        ContinueButtonAnimation, CompareButtonAnimation,
          PlayerAvatarAnimation, PlayerTrophiesAnimation, RewardsAnimation};
}

// Starts from the core tracks, six in the base class. After a win with an ad button but no rematch
// there are seven, and six again if trophies are hidden. Reads _showsAdsButton, so the results
// have to be set up first.
std::vector<EndMatchTrack> EndMatchViewControllerBase::AnimationTracks() const {
  Tracks tracks = AnimationCoreTracks();
  if (RematchEnabled()) tracks.emplace_back(RematchButtonAnimation);
  if (_showsAdsButton) tracks.emplace_back(HasWon() ? DuplicateRewardAdsButton : RecoveryFeeAdsButton);
  if (!ShowTrophies()) std::erase(tracks, PlayerTrophiesAnimation);
  return tracks;
}

// On the screen

void EndMatchViewControllerBase::Show(const Services& frame,
                                      std::shared_ptr<presentation::GameplayViewController> match) {
  // From here on, toasts appear in the frame that shows the match.
  _frame = frame;
  // Set before presenting, because Present can go straight on to ShowResult, which takes the chat
  // and the expressions from it.
  _gameplay = match.get();
  // Uses shared_from_this, so the controller must already be owned by a shared pointer.
  match->PresentViewController(std::dynamic_pointer_cast<ViewController>(shared_from_this()));
}

// Hides the screen until the celebration is over. Without a camera, there is nothing to celebrate
// with and the result is shown at once.
void EndMatchViewControllerBase::Present() {
  SetActiveStateTo(false);
  if (RematchEnabled()) {
    // Created before the celebration, but opened only when the result's animation has ended. It
    // takes the results as they are now.
    _rematch = core::Make<EndMatchRematch>(
        _services, _match, _myResult, _opponentResult, *this, TView(),
        EndMatchRematch::Terms{.IsBetweenFriends = FriendRematch(), .LevelCap = LevelCap()});
    _rematch->Found.Add<&EndMatchViewControllerBase::OnRematchFound>(this);
  }
  if (!_match.Camera) return ShowResult();
  const bool isWon = HasWon();
  const core::Ref<EndMatchViewControllerBase> self(this);
  // The celebration shows the winner's look, which may be the opponent's. The controller can be
  // gone when it ends, so the callback tests its reference.
  Celebrate(*_match.Camera, _services->MetagameAudio, isWon,
            presentation::LookNameOf(isWon ? _match.Player : _match.Opponent, isWon), [self] {
              if (self) self->ShowResult();
            });
}

void EndMatchViewControllerBase::ShowResult() {
  _hasCelebrated = true;
  // Not set for matches that nobody wants to be told about.
  if (_match.Celebrated) _match.Celebrated();
  // Null if the screen wasn't opened through Show. It then has no chat and no expressions.
  if (_gameplay) {
    if (presentation::GameplayEmojiPanelView* chat = _gameplay->Chat()) TView().SetupChat(*chat);
    const presentation::PlayerExpressions& expressions = _gameplay->TView().Expressions;
    for (const PlayerGameplayProfile* player : {&_match.Player, &_match.Opponent})
      TView().SetupExpressionHandler(player->Id, expressions.HandlerOf(player->Id), player == &_match.Player);
  }
  // Undoes the hiding in Present, before the animation starts.
  SetActiveStateTo(true);
  Tracks tracks = AnimationTracks();
  tracks.insert(tracks.end(), _savingTracks.begin(), _savingTracks.end());
  // The rematch opens only now, once its button and the result have been animated in.
  TView().PlayAnimation(tracks, [this] {
    if (_rematch) _rematch->Open();
  });
}

// Returns 0 if the tour isn't known.
int32_t EndMatchViewControllerBase::LevelCap() const { return Tour() ? Tour()->CapLevel : 0; }

// The opponent is already found, so the search gets the match ready-made and can't be cancelled
// any more.
void EndMatchViewControllerBase::OnRematchFound(const metagame::FoundMatch& match) {
  MatchSearch search = MatchSearch::OfTour(_services, *Tour());
  search.Match = match;
  search.CanBeCancelled = false;
  Rematch(search);
}

void EndMatchViewControllerBase::OnChampionBadgeOnboarding() { _savings.Explain(*this, TView()); }

// Videos

void EndMatchViewControllerBase::SetupEndMatchAdButtons() {
  liveops::IRudaraAds& ads = *_services->Ads;
  if (_match.Client) ads.ReportRewardedButtonAnalytics("endMatchVideoAds");  // replays have no such button
  // The order of the tests matters: Tour() has to be known before it is dereferenced. The stored
  // flag also decides whether AnimationTracks adds a track for the button.
  _showsAdsButton = AdsEnabled() && Tour() && ads.CanEndMatchAds(*Tour(), HasWon());
  if (!_showsAdsButton) return;
  TView().SetupEndMatchAdButtons(
      Localizer::Localize(HasWon() ? "end_match_ad_button_winner" : "end_match_ad_button_loser"),
      ads.GetEndMatchAdsPrize(*Tour(), HasWon()));
  _services->Analytics->AdButtonImpression("EndMatchScreen", "EndMatchCoins");
}

// The reward depends on the result, so HasWon goes along with the request.
void EndMatchViewControllerBase::OnEndMatchAdsButton() {
  _services->Ads->EndMatchFreeCoins(HasWon()).Then(
      this, [this](const core::Task<liveops::IRudaraAds::Coins>& video) {
        // Hidden before the outcome is looked at, so the button goes away after a failed video
        // too.
        TView().HideEndMatchAdsButtons();
        try {
          // Get throws if the video failed. The coins are then neither reported nor animated, and
          // only the error's text is shown.
          const int32_t coins = video.Get().Amount;
          ShowToast(_frame, "popup_coins_description", {coins});
          _services->Analytics->CoinsVariation(coins, "Ads");
          TView().PlayEndMatchAdsFreeCoins(coins);
        } catch (const core::Error& error) {
          ShowToast(_frame, error.what());
        }
      });
}

// Both lineups

ComparedPlayer EndMatchViewControllerBase::Describe(const PlayerGameplayProfile& player,
                                                    const Result& result) const {
  // The trophies come from the result, not from the profile, and are taken out again where this
  // match shows none.
  ComparedPlayer compared = DescribePlayer(_services, player, result.Boosters, result.Trophies);
  if (!ShowTrophies()) compared.Trophies.reset();
  return compared;
}

// Describes the players anew at each click. The score is given with the own one first, in the
// order of Player and Opponent.
void EndMatchViewControllerBase::OnCompare() {
  PresentViewController(
      CreateComparePlayerViewController(_services, {.Player = Describe(_match.Player, _myResult),
                                                    .Opponent = Describe(_match.Opponent, _opponentResult),
                                                    .HasWon = HasWon(),
                                                    .Score = {{_myResult.Score, _opponentResult.Score}},
                                                    .HasTournamentCap = HasTournamentCap()}));
}

// With a rematch, the exit is handed to Cancel instead of being called here, so that the rematch
// is given up on the way out.
void EndMatchViewControllerBase::Exit() {
  if (_rematch)
    _rematch->Cancel(_exit);
  else if (_exit)
    _exit();
}

void EndMatchViewController::Exit() {
  // Started without waiting, so that leaving the screen isn't held up by the update.
  _services->Caches->WheelCache->UpdateWheelsAsync({}).Forget();
  EndMatchViewControllerBase::Exit();
}

// Creates the panel only if the player is signed up for a tournament. Otherwise _panel stays null,
// and SetupResultsView leaves it out.
TournamentEndMatchViewController::TournamentEndMatchViewController(const Services& services, EndedMatch match)
    : EndMatchViewControllerBase(services, std::move(match)) {
  const auto tournament = services->Caches->EventsCache->TournamentCache()->SignedTournament();
  if (!tournament) return;
  // Placed within the score's track, so that it appears together with the score.
  _panel = &TournamentMatchView::Create(TView().Track(ScoreAnimation));
  _panel->Setup(services, *tournament, _match.Terms.IsTryAgain);
}

// Places the tournament's panel on the loser's side, because the winner's side has the crown. If somebody
// gave up, the panel leaves room for their flag.
void TournamentEndMatchViewController::SetupResultsView(const Result& player, const Result& opponent,
                                                        const EndMatchBag& bag) {
  EndMatchViewControllerBase::SetupResultsView(player, opponent, bag);
  const float top = player.Forfeited || opponent.Forfeited ? 640 : 770;
  // After a win the panel goes to x 660, the opponent's side, and after a loss to 35. A win in
  // which nobody gave up puts it at 660, 770.
  if (_panel) EndMatchView::Place(*_panel, HasWon() ? 660 : 35, top, TournamentMatchView::Size);
}

std::vector<EndMatchTrack> ClubSlamEndMatchViewController::AnimationCoreTracks() const {
  // The reward track is overwritten in its place, so the order stays the same. This relies on the
  // base list containing RewardsAnimation.
  Tracks tracks = EndMatchViewControllerBase::AnimationCoreTracks();
  *std::ranges::find(tracks, RewardsAnimation) = ClubSlamRewardsAnimation;
  return tracks;
}

// Double points count only if the local player used that booster in this match. The bag isn't
// shown, so the parameter has no name.
void ClubSlamEndMatchViewController::SetupResultsView(const Result& player, const Result& opponent,
                                                      const EndMatchBag&) {
  const bool hasDoublePoints =
      std::ranges::find(player.Boosters, metagame::MetagameBoostersConfig::kDoubleSPBoosterId,
                        &match::EndMatchConsumedBoosters::Id) != player.Boosters.end();
  TView().SetupClubSlamMatchResultsView(player, opponent, hasDoublePoints);
}

// A fixed list that doesn't ask the base class, so there are no tracks for comparing, trophies, a
// rematch or ads.
std::vector<EndMatchTrack> GuidedEndMatchViewController::AnimationTracks() const {
  return {ScoreAnimation, ContinueButtonAnimation, PlayerAvatarAnimation, RewardsAnimation};
}

// The base class draws the bag first, and it is hidden afterwards if there is no prize. The text
// to try again appears unless the player's result beats the opponent's.
void GuidedEndMatchViewController::SetupResultsView(const Result& player, const Result& opponent,
                                                    const EndMatchBag& bag) {
  EndMatchViewControllerBase::SetupResultsView(player, opponent, bag);
  if (player.Prize.IsEmpty()) TView().HideBag();
  if (!player.WonAgainst(opponent)) TView().ShowRetry(Localizer::Localize("build_try_again"));
}

// Has no track for trophies or rewards, in line with the results view below.
std::vector<EndMatchTrack> PartyMatchEndMatchViewController::AnimationTracks() const {
  return {ScoreAnimation, ContinueButtonAnimation, CompareButtonAnimation, PlayerAvatarAnimation};
}

void PartyMatchEndMatchViewController::SetupResultsView(const Result& player, const Result& opponent,
                                                        const EndMatchBag&) {
  TView().SetupNoRewardsResultsView(player, opponent);
}

// Adds the rematch button without asking RematchEnabled, unlike the base class.
std::vector<EndMatchTrack> FriendsEndMatchViewController::AnimationTracks() const {
  Tracks tracks = PartyMatchEndMatchViewController::AnimationTracks();
  tracks.emplace_back(RematchButtonAnimation);
  return tracks;
}

// Takes the place of the base class's search by tour: the friend's match is started from the tour
// id and the agreed terms, without a need for the tour's config.
void FriendsEndMatchViewController::OnRematchFound(const metagame::FoundMatch& match) {
  Rematch(MatchSearch::OfFriend(_services, _match.TourId, match, _match.Terms));
}

// Without a cap, returns a level that no card can have.
int32_t FriendsEndMatchViewController::LevelCap() const {
  // If the highest level in the config is 15, a match without a cap gives 16, so a comparison with
  // the cap never limits a card.
  return _match.Terms.LevelCap > 0 ? _match.Terms.LevelCap
                                   : _services->Configs->ItemsConfig->GetMaximumLevelAnItemMayHave() + 1;
}

// Works out trophies and coins from the tour's config and the profiles instead of taking them from
// the results. The tour of the replay has to be in the config, because it is looked up without a
// test.
void EndReplayMatchViewController::SetupResultsView(const Result& player, const Result& opponent,
                                                    const EndMatchBag& bag) {
  const metagame::TourConfig& tour = _services->Configs->TourConfig->GetTourById(_match.TourId);
  // Takes the result by value, so the stored results stay as they were.
  const auto with = [&](Result result, const PlayerGameplayProfile& profile, bool hasWon) {
    // A loss can't take more trophies than the player has. With LossTrophies at -30 and 20
    // trophies, the larger of -30 and -20 is -20, which leaves 0.
    result.TrophiesDelta = hasWon ? tour.WinTrophies : std::max(tour.LossTrophies, -profile.Trophies);
    result.Trophies = profile.Trophies + result.TrophiesDelta;
    result.SoftCurrencyDelta = hasWon ? tour.Prize : 0;
    return result;
  };
  const metagame::TrophyRoadCache& road = *_services->Caches->TrophyRoadCache;
  // The grand tour marks go by the trophies before the match, while the numbers shown include the
  // change.
  TView().SetupNormalMatchResultsView(with(player, _match.Player, HasWon()),
                                      with(opponent, _match.Opponent, !HasWon()),
                                      road.IsCharacterTrophiesOnGrandTour(_match.Player.Trophies),
                                      road.IsCharacterTrophiesOnGrandTour(_match.Opponent.Trophies), bag);
  // Comes after the results, since setting them up passes a bag to the view.
  TView().HideBag();
  TView().SetReplay();
}

}  // namespace ui
