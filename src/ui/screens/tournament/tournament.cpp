/*
 * Runs the screen of a tournament for which the player has signed up, and decides what to open
 * when there is none. The bracket is the shared state: Present subscribes to its updates,
 * RequestStandings asks the back end for new data, and each update redraws the screen through
 * LoadView. Matches start through Play, which admits one at a time; RequestMatch then settles
 * gems, coins and the starter card question before matchmaking. PrepareTournament loads the data
 * and art for opening, and CreateTournamentViewController picks this screen, the sign-up, a teaser
 * or nothing.
 */
#include "ui/screens/tournament/tournament.h"

#include "analytics/rudara_analytics.h"
#include "assets/bundles/asset_bundle_info.h"
#include "assets/bundles/asset_bundle_library.h"
#include "assets/factories/downloader.h"
#include "assets/factories/item_assets_factory.h"
#include "assets/factories/tour_assets.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_purchase_broker.h"
#include "metagame/shop/metagame_shop_client.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/common/champion_card.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/remote_download_popup.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/events/event_teaser.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/champions.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/match_entry.h"
#include "ui/screens/matchmaking/match_search.h"
#include "ui/screens/shop/buy_coins_popup.h"
#include "ui/screens/tournament/custom_popups.h"
#include "ui/screens/tournament/deck_selection.h"
#include "ui/screens/tournament/prize_list.h"
#include "ui/screens/tournament/prize_popup.h"
#include "ui/screens/tournament/ranking_list.h"
#include "ui/screens/tournament/sign_up.h"
#include "ui/screens/tournament/tournament_profile.h"
#include "ui/screens/tournament/try_again.h"
#include "ui/support/customer_support.h"

namespace ui {

using metagame::PlayerTournament;
using metagame::PlayerTournamentState;
using metagame::TournamentBracket;
using metagame::TournamentRoundType;

static metagame::MetagameTournamentCache& TournamentsOf(const Services& services) {
  return *services->Caches->EventsCache->TournamentCache();
}

// The constructor takes the last bracket once, and the screen keeps to it. An empty list throws
// here, because back() on an empty vector is undefined.
static std::shared_ptr<TournamentBracket> LastBracketOf(const PlayerTournament& tournament) {
  if (tournament.Brackets.empty())
    throw core::InvalidOperation("tournament " + tournament.Id() + " has no bracket");
  return tournament.Brackets.back();
}

static const metagame::TournamentLeague& LeagueOf(const PlayerTournament& tournament) {
  if (const metagame::TournamentLeague* league = tournament.League()) return *league;
  throw core::InvalidOperation("tournament " + tournament.Id() + " has no league " + tournament.LeagueType);
}

// Needs a signed tournament with at least one bracket, which CreateTournamentViewController checks
// first. Several members are computed from others, such as the cap level from the league, so the
// order of their declaration matters.
TournamentViewController::TournamentViewController(const HubRef& hub)
    : ViewControllerImplementation(TournamentView::Create()),
      _hub(hub),
      _services(hub->Services),
      _tournament(TournamentsOf(_services).SignedTournament()),
      _bracket(LastBracketOf(*_tournament)),
      _league(LeagueOf(*_tournament)),
      _capLevel(_services->Configs->EventsConfig->GetCapLevel(_league.Type)),
      _look(LoadTournamentAssets(_services, _tournament->Tournament.CustomizationAsset)),
      _tryAgain(core::Make<TournamentTryAgainManager>(hub)) {
  TournamentView& view = TView();
  view.PlayClicked.Add<&TournamentViewController::OnPlay>(this);
  view.TryAgainClicked.Add<&TournamentViewController::OnTryAgain>(this);
  view.DeckClicked.Add<&TournamentViewController::ShowDeckSelector>(this);
  view.RulesClicked.Add<&TournamentViewController::ShowRules>(this);
  view.RankingClicked.Add<&TournamentViewController::ShowRanking>(this);
  view.PrizesClicked.Add<&TournamentViewController::ShowPrizes>(this);
  view.RetryClicked.Add<&TournamentViewController::RequestStandings>(this);
  view.Updated.Add<&TournamentViewController::UpdateView>(this);
  view.Ranking().CellClicked.Add<&TournamentViewController::ShowProfile>(this);
  view.Ranking().TiedClicked.Add<&TournamentViewController::OpenFaqTournamentRules>(this);
  view.Prizes().RewardSelected.Add<&TournamentViewController::ShowReward>(this);

  const TournamentRoundType round = _bracket->Round.RoundType;
  view.Setup(_league.Type,
             ToUpper(Localizer::Localize(metagame::TournamentRoundExtensions::GetBracketName(round),
                                         {Localizer::Localize(_league.NameKey)})),
             _capLevel);
  view.SetFee(_league.MatchRegistrationFee, IsForGems());
  view.Header().Timeline().Setup(_tournament->Tournament);
  view.Header().Timeline().SetActiveRound(_tournament->Tournament.DisplayRound()->RoundType);
  // The look may arrive after the screen has been built, so it is applied in a callback that the
  // view owns. A null look leaves the header as it is.
  view.Own(_look->ApplyToCallback([this](const auto& look) {
    if (look) TView().Header().SetCustomization(_services, *look);
  }));
}

TournamentViewController::~TournamentViewController() = default;

// The view

void TournamentViewController::Present() {
  // Removing each handler first keeps it registered once if Present runs again without a Dismiss
  // in between; otherwise one update would load the view twice.
  _bracket->Updated.Remove<&TournamentViewController::LoadView>(this);
  _bracket->Updated.Add<&TournamentViewController::LoadView>(this);
  // The offer to try again depends on the last match's result, which arrives with the back end's update.
  _bracket->Updated.Remove<&TournamentViewController::ShowTryAgainByMatchIfNeeded>(this);
  _bracket->Updated.Add<&TournamentViewController::ShowTryAgainByMatchIfNeeded>(this);
  _observing.clear();
  _observing.push_back(_services->Caches->PlayerInventoryCache->AddCacheObserverCallback([this](const auto&) {
    const std::string champion(_services->Caches->PlayerInventoryCache->ActiveDeck().CharacterItemId());
    TView().SetupDeckButton(_services->ItemAssets->GetCharacterCardSprite(champion),
                            ChampionFill(_services->ItemAssets->GetCharacterItemAsset(champion)));
  }));
  // Lets the first load with players jump to the player's row. LoadView then draws what the
  // bracket already holds, while RequestStandings below asks for newer data.
  _hasStandings = false;
  LoadView();
  // A climb waits until the transition has ended. The controller may be gone by then, hence the
  // checked reference.
  TView().TransitionEnter([self = core::Ref<TournamentViewController>(this)] {
    if (!self) return;
    self->_hasEntered = true;
    self->ShowClimb();
  });
  RequestStandings();
}

// Old standings stay visible during a refresh: the loading sign and the connection error appear
// only while the bracket has no players. New standings reach the view through the bracket's
// Updated event.
void TournamentViewController::RequestStandings() {
  TView().SetLoading(_bracket->Players.empty());
  const auto refreshing = _services->Caches->EventsCache->RefreshTournamentAsync("");
  refreshing.Then(this, [this] {
    if (View() && _bracket->Players.empty()) TView().ShowConnectionError();
  });
  refreshing.Forget();
}

// Undoes the subscriptions made by Present, so a dismissed screen no longer reacts to the bracket
// or the inventory.
void TournamentViewController::Dismiss() {
  _observing.clear();
  _bracket->Updated.Remove<&TournamentViewController::LoadView>(this);
  _bracket->Updated.Remove<&TournamentViewController::ShowTryAgainByMatchIfNeeded>(this);
}

void TournamentViewController::LoadView() {
  const bool hasPlayers = !_bracket->Players.empty();
  TView().SetLoading(!hasPlayers);
  // Must come before SetRanking: it updates `_climbsFrom`, the place at which the list draws the
  // player while a climb is still to be shown.
  const bool climbs = NoteClimb();
  if (hasPlayers)
    TView().Ranking().SetRanking(_services, climbs ? TournamentRanking(*_bracket, _league.Type, _climbsFrom)
                                                   : TournamentRanking(*_bracket, _league.Type));
  // Only the first load with players jumps here. Jumping on each update would pull the list away
  // from where the player has scrolled.
  if (hasPlayers && !std::exchange(_hasStandings, true)) TView().Ranking().JumpToPlayer(false);
  TView().SetTryAgainEnabled(_tryAgain->IsDefaultTryAgainButtonEnabled(*_bracket));
  SetMatchCount();
  // Zero makes UpdateView below do its work even if the second hasn't changed since the last call.
  _shownSecond = 0;
  UpdateView();
  ShowClimb();
}

// Each answer of the back end overwrites the player's former place. `_climbsFrom` therefore keeps the climb
// that the player hasn't seen yet. Returns whether there is one.
bool TournamentViewController::NoteClimb() {
  const auto& remote = _services->Configuration->RemoteConfiguration();
  const int32_t now = _bracket->CurrentPlayerPosition, before = _bracket->PreviousPlayerPosition;
  // A lower number is a better place. If the player goes from 12 to 7 and then to 5 before seeing
  // it, `_climbsFrom` first becomes 12 and then stays at max(12, 7) = 12, so a single climb from
  // 12 to 5 is shown. A current place of 0 starts no climb.
  if (remote.EnableTournamentRankUpAnimation && now > 0 && before > now) {
    _climbsFrom = std::max(_climbsFrom, before);
    _bracket->UpdatePlayerPosition();
  }
  return _climbsFrom > now;
}

void TournamentViewController::ShowClimb() {
  // Called both from LoadView and at the end of the transition, since either the standings or the
  // screen may be ready first. Whichever comes last starts the climb.
  if (_hasEntered && _climbsFrom > 0 && !_bracket->Players.empty()) Climb().Forget();
}

core::Task<> TournamentViewController::Climb() {
  constexpr double wait = 0.4;
  constexpr float seconds = 1;
  // Cleared before the first await, so that an update during the delay doesn't start the same
  // climb again.
  _climbsFrom = 0;
  TView().Ranking().JumpToPlayer(false);
  co_await core::Delay(wait);
  TView().Ranking().Climb(TournamentRanking(*_bracket, _league.Type), seconds);
}

void TournamentViewController::SetMatchCount() {
  TView().SetMatch(_bracket->MatchNumber(_tryAgain->CanShowTryAgainAfterMatchPopup(*_bracket)),
                   _bracket->Round.MaxMatches);
}

LocalizedString TournamentViewController::TimeOf(const metagame::TournamentRound& round) const {
  // Less than one second gives an empty text instead of a countdown at zero.
  const auto in = [](const char* key, int64_t seconds) {
    return seconds < 1 ? LocalizedString()
                       : Localizer::Localize(key, {MetagameUtil::PrettyStringFromSeconds(seconds)});
  };
  if (!round.Started()) return in("tournaments_time_to_start", round.TimeToStart());
  if (round.Active()) return in("tournaments_time_left", round.RemainingActiveTime());
  if (!round.WaitingResults()) return {};
  return Localizer::Localize(round.RoundType == TournamentRoundType::Final ? "tournaments_check_back_soon"
                                                                           : "tournaments_next_round_soon");
}

void TournamentViewController::UpdateView() {
  const metagame::TournamentRound& round = _bracket->Round;
  // Does the work once for each value of Now(). The exchange stores the new time and returns the
  // old one: with 99 stored and Now() at 100 the update goes on, and a second call at 100 returns.
  // Code that changes what is shown sets `_shownSecond` to 0 to get past this check.
  if (std::exchange(_shownSecond, round.Now()) == round.Now()) return;
  TView().SetTime(TimeOf(round));
  const PlayerTournamentState state = _tryAgain->ShowWaitingResultsForTryAgain(*_bracket)
                                          ? PlayerTournamentState::WaitingResults
                                          : _tournament->State();
  TView().SetState(state);
  TView().SetPlayEnabled(round.Active() && !_isBusy);
  using Flag = TournamentTimelineView::FlagType;
  Flag flag = Flag::None;
  // A player disqualified with two brackets gets NotQualified2; another count, such as one, gives
  // NotQualified.
  if (state == PlayerTournamentState::Disqualified)
    flag = _tournament->Brackets.size() == 2 ? Flag::NotQualified2 : Flag::NotQualified;
  if (state == PlayerTournamentState::Claim || state == PlayerTournamentState::Finished)
    flag = Flag::Finished;
  TView().Header().Timeline().SetFlag(flag);
}

// Matches

core::Task<> TournamentViewController::Play(bool isTryAgain) {
  // Set before any await, so a second touch during the checks or the match returns at once. While
  // it is set, UpdateView also disables the play button and ShowTryAgainByMatchIfNeeded holds its
  // offer back.
  if (std::exchange(_isBusy, true)) co_return;
  const core::Task<> match = RequestMatch(isTryAgain);
  co_await match.Ended();
  match.Forget();
  _isBusy = false;
  _shownSecond = 0;
  // Updates that arrived during the match could not bring up the offer because `_isBusy` was set,
  // so this has to follow its reset.
  ShowTryAgainByMatchIfNeeded();  // the player may still be on this screen
}

// Returns a pending task that the popup's buttons complete later, with true for play and false for
// close. They hold copies of `answer`, because the local one is gone once this function has
// returned.
static core::Task<bool> AskAboutStarterCard(ViewController& over) {
  using Make = GenericPopupFactory;
  const core::CompletionSource<bool> answer;
  const auto say = [&](bool yes) { return [answer, yes] { answer.Complete(yes); }; };
  const auto popup = core::Make<GenericPopupViewController>();
  popup->SetupSingleButton({Localizer::Localize("starter_item_equipped_title"),
                            Localizer::Localize("starter_item_equipped_match_description")},
                           Make::CreateConfirmButton(Localizer::Localize("cell_dialog_play"), say(true)),
                           Make::CreateCloseButton(say(false)));
  over.PresentViewController(popup);
  return answer.GetTask();
}

bool TournamentViewController::IsForGems() const {
  return _tournament->Tournament.TournamentPaymentType == metagame::MatchPaymentMethod::HardCurrency;
}

// The back end takes the fee at the end of the match, so the player must have the coins before.
core::Task<bool> TournamentViewController::EnsureCoins(int32_t fee, int32_t reservedGems) {
  constexpr const char* location = "TournamentMatchEntryFee";
  const auto caches = _services->Caches;
  const metagame::MetagamePurchaseBroker broker(caches->PlayerCache, caches->PlayerShopCache,
                                                caches->PlayerTokensCache);
  if (broker.HasSoftCurrency(fee)) co_return true;
  const core::Ref<ViewController> hub(_hub->Hub);
  const auto lacking = broker.CalculateCurrencyValues(fee);
  const core::Task<bool> asking = AskToReplaceCoins(hub, lacking, _hub->Wallet);
  const bool wantsThem = co_await asking;
  if (!wantsThem) co_return false;
  // The conversion may not use up the gems set aside for trying again. With a conversion for 30
  // gems, 20 reserved and 40 owned, 30 + 20 - 40 = 10 are missing; with 60 owned the result is -10
  // and the purchase goes ahead.
  const int32_t missing = lacking.GemsCost + reservedGems - caches->PlayerCache->HardCurrency();
  if (missing > 0) {
    const GemsPromotion promotion{.MissingGems = missing, .Location = location};
    const core::Task<bool> offer = OfferGems(hub, _services, promotion, _hub->Wallet);
    co_await offer;
    co_return false;  // the player has to tap again
  }
  const core::Task<> buying = CreateShopClient(_services)->ConvertGemsToPayCoins(fee);
  co_await buying;
  _services->Analytics->ConvertedGemsToCoins(fee, lacking.MissingCoins, reservedGems, "TournamentMatch");
  co_return true;
}

core::Task<> TournamentViewController::RequestMatch(bool isTryAgain) {
  const int32_t fee = _league.MatchRegistrationFee;
  // Trying again costs gems even in a tournament for coins. With a price of 20 gems and a fee of
  // 500 coins, `gems` is 20 and EnsureCoins(500, 20) follows below; for the ordinary next match it
  // is 0, and EnsureCoins(500, 0) follows.
  const int32_t gems = isTryAgain    ? TournamentsOf(_services).CalculateNextTryAgainMatchCost(*_bracket)
                       : IsForGems() ? fee
                                     : 0;
  const int32_t missing = gems - _services->Caches->PlayerCache->HardCurrency();
  if (gems > 0 && missing > 0) {
    const GemsPromotion promotion{
        .MissingGems = missing,
        .Location = isTryAgain ? TournamentTryAgainManager::ShopLocation : "tournament"};
    const core::Task<bool> offer =
        OfferGems(core::Ref<ViewController>(_hub->Hub), _services, promotion, _hub->Wallet);
    const bool hasGems = co_await offer;
    if (!hasGems || !isTryAgain) co_return;  // for the next match, the player has to tap again
  }
  if (!IsForGems()) {
    const core::Task<bool> ensuring = EnsureCoins(fee, gems);
    const bool hasCoins = co_await ensuring;
    if (!hasCoins) co_return;
  }
  // Asked after the payment checks, so a player who can't pay isn't asked about the card.
  if (_services->Caches->PlayerInventoryCache->ShouldShowStartItemEquippedPopup()) {
    const core::Task<bool> asking = AskAboutStarterCard(*_hub->Hub);
    const bool plays = co_await asking;
    if (!plays) co_return;
  }
  const core::Task<> match =
      EnterMatchmaking(*_hub, MatchSearch::OfTournament(_services, _tournament, isTryAgain, gems));
  co_await match;
}

// A yes leads straight to a new match, a no just refreshes the match number, and a failed question
// changes nothing.
void TournamentViewController::ShowTryAgainByMatchIfNeeded() {
  if (_isBusy) return;
  _tryAgain->ShowTryAgainAfterMatchPopupIfNeeded(_tournament)
      .Then(this, [this](const core::Task<bool>& answer) {
        if (!answer.HasSucceeded()) return;
        if (answer.Get()) return Play(/*isTryAgain=*/true).Forget();
        SetMatchCount();
      });
}

void TournamentViewController::OnTryAgain() {
  _services->Analytics->TournamentTryAgainButtonClicked(*_tournament);
  const auto popup = core::Make<TournamentTryAgainViewController>(_services, *_tournament, _bracket);
  _hub->Wallet->AddOnView(popup->TView());
  // The popup may outlive this controller, hence the checked reference. The cost goes to analytics
  // only; RequestMatch works out the price again.
  popup->TView().Own(popup->TryAgain.Add([self = core::Ref<TournamentViewController>(this)](int32_t cost) {
    if (!self) return;
    self->_services->Analytics->TournamentTryAgainAccepted(*self->_tournament, /*isAfterMatch=*/false, cost);
    self->Play(/*isTryAgain=*/true).Forget();
  }));
  _hub->Hub->PresentViewController(popup);
}

// Other screens

void TournamentViewController::ShowDeckSelector() {
  _services->Analytics->ClickedTournamentDeck(*_tournament);
  const auto popup = CreateTournamentDeckSelectionViewController(_services, _capLevel);
  // The lambda takes the hub's reference and not `this`, so opening the line-up doesn't depend on
  // this controller being alive.
  popup->TView().Own(popup->OpenDeck.Add([hub = _hub->Hub] {
    if (hub) ShowLineup(*hub);
  }));
  _hub->Hub->PresentViewController(popup);
}

void TournamentViewController::ShowRules() {
  _services->Analytics->ClickedTournamentRules(_tournament->Tournament);
  const auto look = _look->AssetOrDefault();
  _hub->Hub->PresentViewController(CreateTournamentRulesViewController(
      _services, look ? look->CustomRulesPopup : "", _tournament->Tournament));
}

void TournamentViewController::ShowProfile(const metagame::TournamentPlayerEntry& entry) {
  _services->Analytics->ClickedTournamentPlayer(*_tournament, entry);
  _hub->Hub->PresentViewController(
      CreateTournamentProfileViewController(_services, _tournament, entry, _capLevel));
}

void TournamentViewController::ShowReward(const metagame::TournamentReward& reward) {
  _services->Analytics->ClickedTournamentReward(_tournament->Tournament, reward.Rank, "Tournament View");
  ShowTournamentPrize(*_hub->Hub, _services, _hub->Wallet, {_league, reward, _look});
}

void TournamentViewController::ShowRanking() {
  _services->Analytics->ClickedTournamentRanking(*_tournament);
  TView().ShowRanking();
}
void TournamentViewController::ShowPrizes() {
  _services->Analytics->ClickedTournamentPrizes(*_tournament);
  TView().Prizes().Setup(_services, _league, _look);  // opens on the first page
  TView().ShowPrizes();
}

void TournamentViewController::OpenFaqTournamentRules() {
  support::DefaultCustomerSupport::ShowHelpCenterSection(
      _services->Configuration->RemoteConfiguration().TournamentFaqSectionId);
}

// Opening a tournament

// Includes the tournament's arena if operators want it loaded in advance. Unknown bundles are left out:
// without them, the tournament has the game's own look.
std::set<std::string> GetBundlesToDownload(const Services& services, const metagame::Tournament& tournament) {
  std::vector<std::string> names{tournament.CustomizationAsset.Bundle};
  if (services->Configuration->RemoteConfiguration().BackgroundDownloadQueue.EventsFallback) {
    for (std::string& bundle : services->TourAssets->GetSceneAssetBundleById(tournament.TourId))
      names.push_back(std::move(bundle));
    if (tournament.IsFootballTournament())
      names.insert(names.end(), {"footballassetbundle", "arenafootballgrassassetbundle"});
  }
  // A set, because the names gathered above may overlap. Definitions are looked up by the bare
  // name; only the result carries the extension.
  std::set<std::string> bundles;
  for (const std::string& name : names)
    if (services->AssetBundleLibrary->HasBundleDefinition(name))
      bundles.insert(assets::AssetBundleExtension::AddExtensionToBundleName(name));
  return bundles;
}

// Returns true if a screen can be opened. The hub is taken by value because the coroutine still
// uses it after waiting.
core::Task<bool> PrepareTournament(HubRef hub) {
  const Services services = hub->Services;
  const core::CancelToken left = hub->Token;
  const auto tournaments = services->Caches->EventsCache->TournamentCache();
  if (!tournaments->UnlockedTournaments() && !tournaments->SignedTournament())
    co_return true;  // the teaser needs no data
  if (!tournaments->IsAvailable()) {
    const core::Task<> update = services->Caches->EventsCache->UpdateTournament();
    co_await update.Ended();
    update.Forget();
    // The end of an update doesn't mean that the data has come, so availability is tested again,
    // and so is whether the player has left the hub meanwhile.
    if (left.IsCancelled() || !tournaments->IsAvailable()) co_return false;
  }
  const metagame::Tournament& tournament = tournaments->SignedTournament()
                                               ? tournaments->SignedTournament()->Tournament
                                               : *tournaments->NextTournament();
  // Worked out before the next await; `tournament` refers to the cache's data and isn't used after
  // it.
  const std::set<std::string> bundles = GetBundlesToDownload(services, tournament);
  const auto art = core::Make<assets::Downloader>(std::vector(bundles.begin(), bundles.end()),
                                                  services->AssetBundleLibrary);
  RemoteDownloadTexts texts{.Title = "download_tournament_title",
                            .Description = "download_tournament_description"};
  texts.Headline = {};
  const core::Task<bool> loading = DownloadBehindPopup(core::Ref<ViewController>(hub->Hub), art, texts);
  const bool isThere = co_await loading;
  // A finished download doesn't count if the hub was left in the meantime, since no screen should
  // open then.
  co_return isThere && !left.IsCancelled();
}

// Waits for nothing, so the data must be there already. A signed tournament without brackets can't
// open its screen, because the constructor would throw; it falls through to the later checks.
ViewController::Pointer CreateTournamentViewController(const HubRef& hub) {
  const metagame::MetagameTournamentCache& tournaments = TournamentsOf(hub->Services);
  // Players who have signed up play on, even if operators have since reserved tournaments for higher tours.
  if (const auto& signedUp = tournaments.SignedTournament(); signedUp && !signedUp->Brackets.empty())
    return core::Make<TournamentViewController>(hub);
  if (!tournaments.UnlockedTournaments()) {
    const auto teaser = core::Make<EventTeaserViewController>(hub->Services);
    teaser->SetUpTournamentLocked(tournaments.MinTournamentTour());
    return teaser;
  }
  // The caller must expect null: if tournaments are unlocked but none is coming up, there is no
  // screen to show.
  if (!tournaments.NextTournament()) return nullptr;
  return core::Make<TournamentSignUpViewController>(hub);
}

}  // namespace ui
