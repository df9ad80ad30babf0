#include "ui/screens/bullseye/play_bullseye.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/core/delay.h"
#include "engine/core/fields.h"
#include "match/assembly/client/match_factory.h"
#include "match/assembly/factory/bullseye_player.h"
#include "match/model/match_type.h"
#include "match/simulation/config/gameplay_content.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "modes/bullseye/bullseye_gameplay_camera.h"
#include "modes/bullseye/bullseye_match.h"
#include "presentation/hud/gameplay_basic_view_controller.h"
#include "presentation/input/gesture_recognizer.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/bullseye/bullseye_match.h"
#include "ui/screens/bullseye/bullseye_match_handler.h"
#include "ui/screens/bullseye/prizes.h"
#include "ui/screens/bullseye/result_popup.h"
#include "ui/screens/bullseye/setup_screen.h"
#include "ui/screens/common/tour_loader.h"
#include "ui/screens/events/mini_game_rewards.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_requests.h"
#include "ui/screens/match/account_profile.h"
#include "ui/screens/match/match_exits.h"
#include "ui/screens/match/match_frame.h"
#include "ui/screens/match/match_kinds.h"

namespace ui {

namespace {

constexpr HubPlace kBullseyeMenu{MainHubTab::Events, configuration::MetagameEventType::Bullseye};
constexpr MatchKind kBullseyeKind{match::MatchType::MatchTypeBullseye, nullptr, nullptr, kBullseyeMenu};

// Lets the player play as many runs as they like. Lives until they return to the hub.
class BullseyeGame final : public core::Object {
 public:
  explicit BullseyeGame(const Services& services) : _services(services) {}

  core::Task<> Play(std::optional<metagame::BullseyeMatchInfo> running);
  core::Task<> PlayOn(json::Value running);  // a running match, as the back end describes it

 private:
  class SetupView;
  class ResultView;

  metagame::MetagameBullseyeCache& Event() const { return *_services->Caches->EventsCache->BullseyeCache(); }
  void Create(bool isRejoined);
  core::Task<> Rejoin(metagame::BullseyeMatchInfo running);
  void ChargeRejoined() const;
  void ShowSetup();
  void OnPlay() { Start().Forget(); }
  core::Task<> Start();
  void OnEnded(const match::BullseyeEndMatchMessage& end) {
    _end = end;
    if (_handler->IsContinue() && !std::exchange(_hasReserved, false)) ChargeRejoined();
    _exits->EndPlay();
  }
  void ShowResult();
  core::Task<> Continue(BullseyeContinueOption option);
  void OnLeft() { Settle().Forget(); }
  core::Task<> Settle();
  void Exit();
  void Leave() { _exits->Leave(); }

  const Services _services;
  std::shared_ptr<MatchExits> _exits;
  std::shared_ptr<BullseyeMatch> _match;
  std::shared_ptr<BullseyeMatchHandler> _handler;
  std::shared_ptr<BullseyeSetupViewController> _setup;              // while it shows
  std::shared_ptr<SuperBullseyeInGamePopupViewController> _result;  // while it shows
  match::BullseyeEndMatchMessage _end;                              // of the last match
  bool _hasClaimed = false, _hasPlayed = false;
  bool _hasReserved = false;  // gems for the running match
};

// SetupView and ResultView let the match open its screens through BullseyeGame.
class BullseyeGame::SetupView final : public modes::BullseyeSetupViewController {
 public:
  explicit SetupView(BullseyeGame* game) : _game(game) {}
  void ShowView() override {
    if (_game) _game->ShowSetup();
  }

 private:
  const core::Ref<BullseyeGame> _game;
};
class BullseyeGame::ResultView final : public match::IBullseyeResult {
 public:
  explicit ResultView(BullseyeGame* game) : _game(game) {}
  bool Open() const override { return _game && _game->_result; }
  void ShowView(int32_t, int32_t) override {
    if (_game) _game->ShowResult();
  }

 private:
  const core::Ref<BullseyeGame> _game;
};

void BullseyeGame::Create(bool isRejoined) {
  std::vector<modes::BullseyeHUDRewardInfo> prizes;
  for (const metagame::BullseyeRewards& reward : Event().Rewards())
    prizes.push_back({reward.Score, BullseyeBagIcon(_services, reward)});
  const auto frame = core::Make<MatchFrame>(_services);
  frame->PresentLoading(MatchFrame::Build);
  try {
    _match = core::Make<BullseyeMatch>(
        _services, frame, DescribePlayer(_services), std::move(prizes),
        BullseyeMatch::Views{std::make_shared<SetupView>(this), std::make_shared<ResultView>(this)},
        isRejoined);
  } catch (...) {
    frame->Close();
    throw;
  }
  _handler = core::Make<BullseyeMatchHandler>(_services, frame, _match->Match(), _match->Timing(),
                                              _services->MatchFactory->Gameplay().Bullseye);
  _handler->Ended.Add<&BullseyeGame::OnEnded>(this);
  _handler->Cancelled.Add<&BullseyeGame::ShowSetup>(this);
  _handler->UnableToConnect.Add<&BullseyeGame::Leave>(this);
  _match->Screen().SetOnApplicationPauseCallback(
      [handler = core::Ref<BullseyeMatchHandler>(_handler.get())](bool pause) {
        if (handler) handler->OnApplicationPause(pause);
      });
}

core::Task<> BullseyeGame::Play(std::optional<metagame::BullseyeMatchInfo> running) {
  _services->HubRequests->NextPlace = kBullseyeMenu;
  _exits = core::Make<MatchExits>(_services, kBullseyeKind);
  Create(running.has_value());
  const core::Task<> joined = running ? Rejoin(*std::move(running)) : core::Task<>::Completed();
  const core::Task<> left = _exits->Left();
  co_await left;
  co_await core::RealDelay(0);  // the screen that ended the match may still be running: lets it finish
  _handler->Destroy();
  if (_services) _services->Caches->PlayerCache->ClearReservedHardCurrency();  // if the match was abandoned
  co_await joined;
}

core::Task<> BullseyeGame::PlayOn(json::Value running) {
  // After a restart, no home screen has loaded the champion's outfit yet.
  const std::string outfit = _services->Caches->PlayerInventoryCache->ActiveDeck().Skin;
  const core::Task<bool> arena =
      LoadTour(nullptr, _services, *_services->TourAssets, match::kBullseyeTour, TourDownloadReason::Match,
               _services->ItemAssets->GetItemBundleName(outfit));
  co_await arena.Ended();  // if the download fails, another arena stands in
  const core::Task<> playing =
      Play(json::Read<metagame::BullseyeMatchInfo>(running, json::Lenient, "the running match"));
  co_await playing;
}

core::Task<> BullseyeGame::Rejoin(metagame::BullseyeMatchInfo running) {
  const core::Task<> joining = _handler->RejoinMatch(std::move(running));
  co_await joining.Ended();
  if (!joining.HasSucceeded()) Leave();
  joining.Get();
}

// Charges the gems for continuing a run that the player has left and joined again since. Only the back end
// still knows how many.
void BullseyeGame::ChargeRejoined() const {
  _services->Caches->EventsCache
      ->RefreshEvents([services = _services](metagame::MetagameEventType type) {
        if (!services || type != metagame::MetagameEventType::Bullseye) return;
        const auto& latest = services->Caches->EventsCache->BullseyeCache()->LatestMatchSummary();
        if (latest && latest->MatchMetadata && !latest->MatchMetadata->ContinueProgress.empty())
          services->Caches->PlayerCache->RemoveHardCurrency(
              latest->MatchMetadata->ContinueProgress.back().HardCurrencyCost);
      })
      .Forget();
}

// A run

void BullseyeGame::ShowSetup() {
  _exits->EndPlay();
  _match->Hud().HideView();
  _setup = CreateBullseyeSetupViewController(_services);
  _setup->Play.Add<&BullseyeGame::OnPlay>(this);
  _setup->Exit.Add<&BullseyeGame::Exit>(this);
  _match->Screen().PresentViewController(_setup);
  if (!std::exchange(_hasClaimed, true) && Event().HasPendingRewards())  // from a run whose end was missed
    ClaimAndPresentMiniGameRewards(_services, core::Ref<ViewController>(_setup.get()), "").Forget();
}

core::Task<> BullseyeGame::Start() {
  if (!_setup) co_return;
  const auto setup = std::exchange(_setup, nullptr);
  setup->Close();
  presentation::GestureRecognizer::SetCursorSuppressed(true);
  _hasReserved = false;
  const core::Task<> starting = _handler->StartNewMatch();
  co_await starting.Ended();
  if (!starting.HasSucceeded()) {
    starting.Forget();
    co_return ShowSetup();
  }
  _exits->BeginPlay();
  const auto& event = Event().CurrentBullseye();
  _services->Analytics->StartMinigameMatch({.MinigameType = "super_bullseye",
                                            .EntryType = setup->EntryType(),
                                            .Sku = setup->TicketSku(),
                                            .MatchId = Event().CurrentMatchId,
                                            .EventId = event ? event->Id : "",
                                            .MatchCount = event ? event->MatchCount : 0});
}

// Clears `_setup`, so that a second tap does nothing while an advertisement loads.
void BullseyeGame::Exit() {
  if (!_hasPlayed) return Leave();
  if (std::exchange(_setup, nullptr)) _exits->ExitMatch();
}

void BullseyeGame::ShowResult() {
  Event().UpdateHighscore(_end.Score);
  _match->Hud().HideView();
  const core::Ref<BullseyeGame> self(this);
  _result = CreateSuperBullseyeInGamePopupViewController(_services, _end, [self](const auto& option) {
    return self ? self->Continue(option) : core::Task<>::Completed();
  });
  _result->Left.Add<&BullseyeGame::OnLeft>(this);
  _match->Screen().PresentViewController(_result);
}

// Reserves the gems. They are charged when the match ends.
core::Task<> BullseyeGame::Continue(BullseyeContinueOption option) {
  const auto player = _services->Caches->PlayerCache;
  if (!player->ReserveHardCurrency(option.HardCurrencyCost)) co_return;
  const core::Task<> joining = _handler->ContinueMatch(option.ExtraRounds);
  co_await joining.Ended();
  if (!joining.HasSucceeded()) {
    player->ClearReservedHardCurrency();
    joining.Get();
  }
  _hasReserved = true;
  _exits->BeginPlay();
  presentation::GestureRecognizer::SetCursorSuppressed(true);
  _match->Camera().SetMainCamera();
  std::exchange(_result, nullptr)->Close();
}

core::Task<> BullseyeGame::Settle() {
  const auto popup = _result;
  _hasClaimed = _hasPlayed = true;
  if (_end.Reward >= 0) {
    const auto& rewards = Event().Rewards();
    const std::string bag = size_t(_end.Reward) < rewards.size() ? rewards[size_t(_end.Reward)].BagType : "";
    const core::Task<> claiming =
        ClaimAndPresentMiniGameRewards(_services, core::Ref<ViewController>(popup.get()), bag);
    co_await claiming.Ended();
    claiming.Forget();
  } else {
    // Waits for the bullseye's own state. If none comes, the cache drops the callback and thereby ends the task.
    core::Task<> updated;
    {
      const auto update = std::make_shared<core::CompletionSource<>>();
      updated = update->GetTask();
      _services->Caches->EventsCache
          ->RefreshEvents([update](configuration::MetagameEventType type) {
            if (type == configuration::MetagameEventType::Bullseye) update->Complete();
          })
          .Forget();
    }
    co_await updated.Ended();
  }
  _result = nullptr;
  // If the event is over, the popup stays open to cover the match until the match closes.
  if (!Event().IsActive() && !Event().CanStart()) co_return _exits->ExitMatch();
  popup->Close();
  _match->Camera().SetMainCamera();
  ShowSetup();
}

}  // namespace

core::Task<> PlayBullseye(core::Ref<ViewController> menu, Services services) {
  if (services->Matches->IsAway()) co_return;
  const core::Task<bool> loading =
      LoadTour(menu, services, *services->TourAssets, match::kBullseyeTour, TourDownloadReason::Match);
  co_await loading.Ended();
  if (!services || !loading.HasSucceeded() || !loading.Get()) co_return;
  const core::Task<> away = services->Matches->Play(
      [game = core::Make<BullseyeGame>(services)] { return game->Play(std::nullopt); });
  co_await away;
}

IHubMatches::Elsewhere RejoinBullseye(const Services& services, const json::Value& running) {
  return [game = core::Make<BullseyeGame>(services), running] { return game->PlayOn(running); };
}

}  // namespace ui
