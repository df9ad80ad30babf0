#include "ui/screens/matchmaking/matchmaking.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "foundation/client/haptic_service.h"
#include "liveops/api/liveops_tools.h"
#include "match/assembly/client/metagame_pause.h"
#include "match/assembly/matchmaking/booster_util.h"
#include "match/assembly/matchmaking/equipped_strings.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "metagame/session_clients.h"
#include "net/metagame/failure.h"
#include "net/metagame/metagame_async_client.h"
#include "net/metagame/request_options.h"
#include "ui/cards/build_deck.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/player_title.h"
#include "ui/screens/common/tour_lock.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/match/enter_match.h"
#include "ui/screens/match/match_frame.h"
#include "ui/screens/match/match_warmup.h"
#include "ui/screens/matchmaking/match_strings.h"
#include "ui/screens/season/quests_wheel.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using match::PlayerGameplayProfile;

namespace {

const char* ReasonOf(std::string_view code) {
  if (code == foundation::TarrowCodes::UnprocessableEntity) return "match_not_affordable";
  return code == foundation::TarrowCodes::Forbidden ? "match_not_open" : "overlay_find_match";
}

// A server that has just been started takes a moment until the back end sends it matches.
core::Task<> WaitForServers(std::shared_ptr<net::IMetagameClientQueue> queue, core::CancelToken cancelled) {
  constexpr double patience = 10, pause = 0.1;  // seconds
  net::MetagameClientQueueRequestOptions options = net::kMayFail;
  options.Cancel = cancelled;
  for (const double begin = core::Time::UnscaledNow();;) {
    const json::Value rooms =
        co_await queue->RequestAsync("metagame.matchmakingHandler.getRoomsForPing", json::Object(), options);
    if (rooms["ips"].Size() > 0) co_return;
    if (core::Time::UnscaledNow() - begin >= patience)
      throw core::InvalidOperation("no match server is running");
    co_await core::Delay(pause, cancelled);
  }
}

// Returns the local player first.
std::pair<const PlayerGameplayProfile&, const PlayerGameplayProfile&> PlayersOf(
    const match::ClientMatch::Settings& match) {
  const match::MatchData& data = match.Match;
  const bool isFirst = data.P1.PlayerId == match.PublicId;
  return {isFirst ? data.P1 : data.P2, isFirst ? data.P2 : data.P1};
}

std::vector<std::string> ItemIdsOf(const PlayerGameplayProfile& player) {
  std::vector<std::string> ids;
  for (const match::PlayerItem& item : player.EquippedItems) ids.push_back(item.Id);
  return ids;
}

}  // namespace

// Operators choose the look of searches, but not for opponents who are known from the start.
static MatchmakingLook LookOf(const Services& services, const MatchSearch& search) {
  if (search.Opponent) return search.Opponent->IsGiant ? MatchmakingLook::Giant : MatchmakingLook::Halves;
  const bool isSecond = services->Configuration->RemoteConfiguration().MatchmakingScreenConfiguration.Enabled;
  return isSecond ? MatchmakingLook::Characters : MatchmakingLook::Halves;
}

MatchmakingViewController::MatchmakingViewController(const Services& services, MatchSearch search)
    : ViewControllerImplementation(MatchmakingView::Create(LookOf(services, search))),
      _services(services),
      _search(std::move(search)),
      _wallet(CreateWalletViewController(services)) {
  TView().CancelClicked.Add<&MatchmakingViewController::Cancel>(this);
  TView().Own(TView().GiantLeaned.Add([audio = _services->MetagameAudio] { audio->PlayGiantLeaned(); }));
  Setup();
}

MatchmakingViewController::~MatchmakingViewController() = default;

// What the screen shows

std::shared_ptr<const metagame::Deck> MatchmakingViewController::PlayersDeck() const {
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  return inventory.GetDecks().at(size_t(_search.DeckId.value_or(inventory.ActiveDeckId())));
}

void MatchmakingViewController::Setup() {
  const metagame::Deck& deck = *PlayersDeck();
  TView().SetupPlayer(Player(), _services->ItemAssets->GetLook(deck.ItemIds(), deck.Skin));
  if (const auto& known = _search.Opponent)
    TView().SetOpponent(_services->ItemAssets->GetLook(known->ItemIds, known->SkinId), known->HeadingKey,
                        known->MessageKey);
  else
    TView().SetCharacterPool(BuildCharacterPool());
  TView().SetPrize(_search.Prize, _search.EntryFee, _search.IsForGems);
  TView().Quests().SetDataFetcher([services = _services] { return GetQuestsAvailableToWheel(services); });
  if (deck.Cap(_search.LevelCap).Capped) TView().SetCapText(_search.CapTextKey);
  if (!_search.CanBeCancelled) TView().HideCancelForever();
  if (!_search.ChoosesString) TView().KeepQuests();
  if (_search.Dress) _search.Dress(TView());
}

bool MatchmakingViewController::ShowsTrophies() const {
  return _search.ShowsTrophies &&
         !_services->Configuration->RemoteConfiguration().MatchmakingConfiguration.IsTrueSkillEnabled(
             _search.TourId);
}

// Leaves out the signature move: only the match tells whether it is allowed.
MatchmakingPlayer MatchmakingViewController::Player() const {
  const auto caches = _services->Caches;
  const auto& remote = _services->Configuration->RemoteConfiguration();
  // All of the player's trophies, as for opponents.
  const int32_t trophies = caches->TrophyRoadCache->RegularToursProgress().Trophies;
  MatchmakingPlayer player{.Name = caches->PlayerCache->Name(),
                           .Vip = LoadVipVisuals(_services, caches->PlayerCache->Profile().VIPTier),
                           .IsGrandTour = caches->TrophyRoadCache->IsCharacterTrophiesOnGrandTour(trophies),
                           .Bet = _search.EntryFee,
                           .BetsGems = _search.IsForGems};
  if (ShowsTrophies()) player.Trophies = trophies;
  if (remote.PlayerTitlesConfiguration.Enabled)
    player.TitleKey =
        caches->PlayerTitlesCache->GetTitleLocalization(caches->PlayerTitlesCache->EquippedTitleId());
  return player;
}

MatchmakingPlayer MatchmakingViewController::Opponent(const PlayerGameplayProfile& opponent) const {
  const auto& remote = _services->Configuration->RemoteConfiguration();
  MatchmakingPlayer player{
      .Name = opponent.Name,
      .Vip = LoadVipVisuals(_services, opponent.VIPTier),
      .IsGrandTour = _services->Caches->TrophyRoadCache->IsCharacterTrophiesOnGrandTour(opponent.Trophies),
      .ShowsClub = !(_search.Opponent && _search.Opponent->IsGiant) && AreClubsOpen(_services),
      .Club = opponent.Club,
      .Bet = _search.EntryFee,
      .BetsGems = _search.IsForGems};
  if (ShowsTrophies()) player.Trophies = opponent.Trophies;
  if (remote.PlayerTitlesConfiguration.Enabled)
    player.TitleKey = opponent.EquippedPlayerTitle.LocalizationKey;
  if (_search.Opponent) player.TitleKey = _search.Opponent->TitleKey;
  player.SignatureMoveLevel = MoveLevelOf(opponent);
  return player;
}

// Returns the move's level in this match, whose tour may cap it.
std::optional<int32_t> MatchmakingViewController::MoveLevelOf(const PlayerGameplayProfile& player) const {
  const bool hasMove = _services->Configuration->RemoteConfiguration().SignatureMovesConfiguration.Enabled &&
                       !player.SignatureMove.IsNull();
  return hasMove ? std::optional(player.SignatureMove.Level + 1) : std::nullopt;
}

// Returns the champions whose models are loaded: the search doesn't load any.
std::vector<assets::Look> MatchmakingViewController::BuildCharacterPool() const {
  const metagame::ItemConfigCollection& items = *_services->Configs->ItemsConfig;
  std::vector<assets::Look> pool;
  for (const metagame::ItemConfig* character : items.GetAllItemsOfType(metagame::ItemType::CHARACTER))
    if (_services->ItemAssets->IsCharacterBundleLoaded(character->Id))
      pool.push_back(_services->ItemAssets->GetLook(
          assets::ItemAssetsFactory::OfferItems(character->Id, items, true), ""));
  return pool;
}

void MatchmakingViewController::Present() {
  AttachViewController(std::dynamic_pointer_cast<WalletViewController>(_wallet),
                       RelativeViewPlacement::Above);
  _wallet->AddStaticOnView(TView());
  _services->LiveopsTools->BlockPopups();
  Run().Forget();
}

void MatchmakingViewController::Dismiss() {
  _left.Cancel();
  _pause = nullptr;
  if (_services && _search.ReservedGems > 0) _services->Caches->PlayerCache->ClearReservedHardCurrency();
}

// Finding and entering a match

core::Task<> MatchmakingViewController::Run() {
  metagame::FoundMatch found;
  if (_search.Match) {
    found = *_search.Match;
  } else {
    const core::Task<metagame::FoundMatch> search = RequestMatch();
    co_await search.Ended();
    if (!View()) co_return;  // the program ends
    if (search.IsCancelled()) co_return Leave("").Forget();
    if (search.HasFailed()) {
      const auto error = net::ErrorOf(search.Error());
      _search.Reports->NotRequested(error.Code.empty() ? error.Msg : error.Code, error.Msg);
      co_return Leave(ReasonOf(error.Code)).Forget();
    }
    found = search.Get();
  }
  _hasFound = true;
  // The match only needs its own server, so the connection to the back end is paused.
  if (_services->MetagamePause)
    _pause = std::make_unique<match::MetagamePauseScope>(_services->MetagamePause);
  const core::Task<match::ClientMatch::Settings> entered = Enter(std::move(found));
  co_await entered.Ended();
  if (!View()) co_return;
  if (entered.IsCancelled()) co_return OnMatchCancelled();
  if (entered.HasFailed()) co_return Leave("match_connection_error").Forget();
  if (std::exchange(_isLeaving, true)) co_return;
  const match::ClientMatch::Settings& settings = entered.Get();
  const auto [player, opponent] = PlayersOf(settings);
  _search.Reports->Started(settings.Match, player, opponent);
  _result.Complete(settings);
}

core::Task<metagame::FoundMatch> MatchmakingViewController::RequestMatch() {
  const Services services = _services;
  const auto& remote = services->Configuration->RemoteConfiguration();
  if (!_search.Opponent) TView().HideCancel(remote.TimeToAllowCancelMatchmaking);
  const double begin = core::Time::UnscaledNow();
  const std::shared_ptr<metagame::IMatchmakingClient> matchmaking =
      _search.Client
          ? _search.Client
          : std::make_shared<metagame::MatchmakingClient>(*_search.Mode, services->Clients->Matchmaking);
  _matchmaking = matchmaking;
  if (!_search.Client) co_await WaitForServers(services->ClientQueue, _givenUp.Token());

  if (_search.ReservedGems > 0) services->Caches->PlayerCache->ReserveHardCurrency(_search.ReservedGems);
  const core::Task<metagame::FoundMatch> search = matchmaking->RequestMatch(
      _search.TourId, _search.Keys,
      [self = core::Ref<MatchmakingViewController>(this), reports = _search.Reports](double seconds) {
        reports->Requested();
        if (self) self->TView().SetEstimatedTime(seconds);
      });
  co_await search.Ended();
  if (search.HasSucceeded() &&
      core::Time::UnscaledNow() - begin >= remote.VibrateOnMatchFoundAfterElapsedTime)
    foundation::HapticService::Continuous(1, 0.5f, 0.4f);
  co_return search.Get();
}

// If the player cancels at the very moment when an opponent is found, the match still starts.
core::Task<> MatchmakingViewController::CancelMatch() {
  if (_hasFound || std::exchange(_isCancelling, true)) co_return;
  _search.Reports->PressedCancel();
  _givenUp.Cancel();
  const core::Task<> cancelled = _matchmaking->CancelMatch();
  co_await cancelled.Ended();
  if (!cancelled.HasFailed()) co_return;
  const std::string code = net::CodeOf(cancelled);
  const bool isRefused = code.find("400") != std::string::npos;
  if (!isRefused) _search.Reports->Failed(code);
  if (!isRefused && code.find("404") != std::string::npos)
    _matchmaking->UnsubscribeFromMatchFoundRoute();  // the search was over already
  else
    _isCancelling = false;
}

void MatchmakingViewController::Back() {
  if (TView().CancelButtonVisible()) Cancel();
}

void MatchmakingViewController::OnApplicationPause(bool pause) {
  if (!pause || _hasFound || !_matchmaking || std::exchange(_isCancelling, true)) return;
  _search.Reports->Minimized();
  _givenUp.Cancel();
  _matchmaking->CancelMatch().Forget();
  _matchmaking->UnsubscribeFromMatchFoundRoute();
}

core::Task<match::ClientMatch::Settings> MatchmakingViewController::Enter(metagame::FoundMatch found) {
  const auto reports = _search.Reports;
  const FoundOpponent opponent(found, _services->Caches->PlayerCache->PublicId());
  TView().HideCancelForever();
  reports->Found(opponent);
  const StringChooser choose = [self = core::Ref<MatchmakingViewController>(this),
                                opponent](const match::ClientMatch::Settings& match) {
    if (!self) return core::CompletionSource<std::string>().GetTask();  // cancelled
    self->_search.Reports->Entered(opponent);
    return self->ChooseString(match);
  };
  const core::Task<match::ClientMatch::Settings> entered =
      EnterMatch(_services, std::move(found), choose, _search.AllowsStrings);
  co_await entered.Ended();
  if (entered.HasFailed()) {
    const auto error = net::ErrorOf(entered.Error());
    reports->Failed(error.Code.empty() ? error.Msg : error.Code);
  }
  const match::ClientMatch::Settings& match = entered.Get();
  const std::string string = match::StringOf(PlayersOf(match).first);
  if (_services->Caches->PlayerInventoryCache->GetPlayerItemInfo(string))
    _services->Caches->PlayerInventoryCache->EquipItem(string, _search.DeckId);
  co_return match;
}

// Lets the player choose a string while the countdown runs.
core::Task<std::string> MatchmakingViewController::ChooseString(const match::ClientMatch::Settings& match) {
  const auto delay = static_cast<float>(match.Match.Delay);
  co_await PresentOpponent(match);
  co_await TView().CountDown(delay);
  if (_strings) _strings->SetStarting();
  const metagame::PlayerItemInfo* string = PlayersDeck()->TryGetItemInfo(metagame::ItemType::STRING);
  co_return string ? string->ItemId : "";
}

core::Task<> MatchmakingViewController::PresentOpponent(const match::ClientMatch::Settings& match) {
  const metagame::MetagameConfigCollection& configs = *_services->Configs;
  const auto [player, opponent] = PlayersOf(match);
  const bool hasDrinks = match::BoosterUtil::ShouldDisplayEnergyDrink(
      match.Match, *configs.BoostersConfig, *configs.TourConfig,
      _services->Configuration->RemoteConfiguration().BoostersConfiguration.Enabled);
  const auto lineupOf = [&](const PlayerGameplayProfile& of) {
    MatchmakingView::Lineup lineup{
        GetMatchAttributes(of, configs, _services->Configuration, _search.LevelCap)};
    for (const match::PlayerBooster& booster : of.Boosters)
      if (hasDrinks && configs.BoostersConfig->GetEnergyDrinkConfig(booster.BoosterId))
        lineup.EnergyDrinks = booster.InitialAmount;
    return lineup;
  };
  MatchmakingView::Lineup own = lineupOf(player), others = lineupOf(opponent);
  if (_search.ModifyStats) _search.ModifyStats(own.Attributes, others.Attributes);
  if (_search.ChoosesString) {
    _strings = core::Make<MatchStrings>(_services, PlayersDeck(), *this, TView().StringPlace(),
                                        _search.ReplacedStringId);
    _strings->SetRecommendedString(others.Attributes, own.Attributes);
    TView().CountingDown.Add<&MatchStrings::TimerUpdate>(_strings.get());
  }
  std::vector<std::string> strings{match::StringOf(player)};
  if (_strings && _strings->Recommended() != strings[0]) strings.push_back(_strings->Recommended());
  WarmUpFoundMatch(_services, match.Match, match.PublicId, strings, _left.Token());
  MatchmakingPlayer self = Player();
  MatchmakingPlayer other = Opponent(opponent);
  self.ShowsClub = other.ShowsClub;
  self.Club = player.Club;
  self.SignatureMoveLevel = MoveLevelOf(player);
  return TView().ShowOpponent(std::move(self), std::move(other),
                              _services->ItemAssets->GetLook(ItemIdsOf(opponent), opponent.EquippedSkin), own,
                              others, _services->Caches->PlayerCache->SlowdownFactor());
}

void MatchmakingViewController::OnMatchCancelled() {
  if (!_isLeaving) _services->Analytics->MatchCancelled();
  Leave("match_timeout_error").Forget();
}

core::Task<> MatchmakingViewController::Leave(std::string messageKey) {
  if (std::exchange(_isLeaving, true)) co_return;
  const Services services = _services;
  const auto result = _result;
  co_await TView().PlayExitSequenceAnimation();
  result.Complete(std::nullopt);
  if (!messageKey.empty() && services) ShowToast(services, messageKey);
}

core::Task<MatchmakingViewController::Match> FindOpponent(const Services& services, MatchFrame& frame,
                                                          MatchSearch search) {
  const auto screen = core::Make<MatchmakingViewController>(services, std::move(search));
  frame.Present(screen);
  return screen->Result();
}

}  // namespace ui
