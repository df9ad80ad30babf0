#include "ui/screens/match/minigame_match.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/core/delay.h"
#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/mini_game_memory.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "net/metagame/failure.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/tour_loader.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_requests.h"
#include "ui/screens/match/match_exits.h"
#include "ui/screens/match/match_frame.h"
#include "ui/screens/match/match_kinds.h"

namespace ui {

using metagame::MinigameFinishedMatch;

namespace {

metagame::MetagameEventsClient ClientOf(const Services& services) {
  return {services->ClientQueue, services->MetagameClient, services->Caches->RegionCache};
}

template <class T>
void LogFailure(std::string_view type, std::string_view step, const core::Task<T>& request) {
  logging::Error("[{type}] {step}: {reason}", {type, step, net::ErrorOf(request.Error()).Msg});
}

// Returns the match's data.
core::Task<json::Value> OpenMinigameMatch(Services services, std::string type, bool isContinue,
                                          int32_t extraRounds) {
  const auto starting = ClientOf(services).MiniGameStart(type, isContinue, extraRounds);
  co_await starting.Ended();
  json::Value answer;
  if (starting.HasSucceeded()) {
    answer = starting.Get();
  } else {
    LogFailure(type, "START MATCH", starting);
    if (net::IsRefusal(net::CodeOf(starting))) starting.Get();
    const auto asking = ClientOf(services).MiniGameRejoin(type);
    answer = co_await asking;
    if (answer.Contains("finishedMatch")) starting.Get();  // throws: the back end only knows an earlier match
  }
  metagame::MiniGameHelpers::SetRejoinMinigameMatch(type, true);
  co_return answer.At("matchData");
}

// Returns none if the back end hasn't confirmed the result. Then the player can only leave.
core::Task<std::optional<MinigameFinishedMatch>> FinishMinigameMatch(Services services, std::string type,
                                                                     json::Value report) {
  const auto finishing = services->Caches->EventsCache->MiniGameFinish(report);
  co_await finishing.Ended();
  const bool isOver = finishing.HasSucceeded() || net::IsRefusal(net::CodeOf(finishing));
  if (isOver) metagame::MiniGameHelpers::SetRejoinMinigameMatch(type, false);
  if (finishing.HasSucceeded()) co_return finishing.Get();
  LogFailure(type, "MATCH FINISH", finishing);
  co_return std::nullopt;
}

void LeaveUnfinishedMinigameMatch(const Services& services, std::string_view type, MatchExits& exits) {
  // The next session asks what became of the match, unless the back end has refused the result.
  const bool canAsk = metagame::MiniGameHelpers::CanRejoinMinigameMatch(type);
  ShowToast(services, canAsk ? "bullseye_match_error" : "match_result_lost");
  canAsk && services->RestartGame ? exits.Cancel() : exits.Leave();
}

// A match that the player has left, and its result if it has ended. If the match is gone or can't be loaded,
// FindLeftMinigameMatch tells the player and returns none.
struct LeftMinigameMatch {
  json::Value Data;
  std::optional<MinigameFinishedMatch> Finished;
};
core::Task<std::optional<LeftMinigameMatch>> FindLeftMinigameMatch(Services services, std::string type) {
  const auto asking = ClientOf(services).MiniGameRejoin(type);
  co_await asking.Ended();
  const json::Value answer = asking.HasSucceeded() ? asking.Get() : json::Value();
  if (!answer.Contains("matchData")) {
    // Only the back end can say that there is no match. After other errors, the next session tries again to
    // rejoin.
    const bool isOver = asking.HasSucceeded() || net::IsRefusal(net::CodeOf(asking));
    if (isOver) metagame::MiniGameHelpers::SetRejoinMinigameMatch(type, false);
    services->HubRequests->NextPlace = {MainHubTab::Events};
    ShowToast(services, isOver ? "match_server_canceled" : "unknown_error");
    co_return std::nullopt;
  }
  LeftMinigameMatch left{.Data = answer["matchData"]};
  if (answer.Contains("finishedMatch")) {
    metagame::MiniGameHelpers::SetRejoinMinigameMatch(type, false);
    left.Finished =
        json::Read<MinigameFinishedMatch>(answer["finishedMatch"], json::Lenient, "finished match");
  }
  co_return left;
}

}  // namespace

void TrackMinigameMatch(const Services& services, const json::Value& report) {
  if (services) ClientOf(services).MiniGameTrackProgress(report).Forget();  // a match may outlive its session
}

std::string Minigame::Outfit() const { return _services->Caches->PlayerInventoryCache->ActiveDeck().Skin; }

core::Task<bool> Minigame::LoadArena(core::Ref<ViewController> menu) const {
  return LoadTour(std::move(menu), _services, *_services->TourAssets, _kind.Tour, TourDownloadReason::Match,
                  _services->ItemAssets->GetItemBundleName(Outfit()));
}

core::Task<> Minigame::StartMatch(bool isContinue, int32_t extraRounds) {
  const auto opening = OpenMinigameMatch(_services, _kind.Type, isContinue, extraRounds);
  const json::Value match = co_await opening;
  if (!isContinue && Event().Instance())  // the back end has already deducted the tickets
    _services->Caches->PlayerTokensCache->Consume(Event().Instance()->GetEntryTokenCostForCurrentLevel(),
                                                  Event().TokenKind());
  ReadMatch(match);
}

void Minigame::ShowMatch(const Build& build) {
  const auto frame = core::Make<MatchFrame>(_services);
  frame->PresentLoading(MatchFrame::Build);
  _match = nullptr;  // the previous match has stayed on screen until now
  try {
    _match = build(frame);
  } catch (...) {
    frame->Close();
    throw;
  }
}

core::Task<> Minigame::Play() {
  const Services services = _services;
  services->HubRequests->NextPlace = _kind.Match.Place;
  _exits = core::Make<MatchExits>(services, _kind.Match);
  if (HasLesson()) {
    const core::Task<bool> learning = RunLesson();
    const bool playsOn = co_await learning;
    const auto exits = _exits;  // a copy: leaving may end the session
    if (!playsOn) co_return exits->Leave();
    exits->EndPlay();
    const core::Task<> starting = StartMatch();
    co_await starting.Ended();
    if (!starting.HasSucceeded()) {
      ShowToast(services, "unknown_error");
      co_return exits->Leave();
    }
  }
  for (bool goesOn = true; goesOn;) {
    _exits->BeginPlay();
    const core::Task<> playing = PlayMatch();
    co_await playing;
    _exits->EndPlay();
    co_await core::RealDelay(0);  // resumed from within the match: let its call return first
    const auto finishing = FinishMinigameMatch(services, _kind.Type, FinishReport());
    const std::optional<MinigameFinishedMatch> finished = co_await finishing;
    if (!finished) {
      const auto exits = _exits;
      co_return LeaveUnfinishedMinigameMatch(services, _kind.Type, *exits);
    }
    const core::Task<bool> shown = ShowEnd(*finished);
    goesOn = co_await shown;
  }
  const core::Task<> left = _exits->Left();
  _exits->ExitMatch();
  co_await left;
}

core::Task<> Minigame::RejoinMatch() {
  const Services services = _services;
  const auto frame = core::Make<MatchFrame>(services);
  {
    struct Closing {
      std::shared_ptr<MatchFrame> Frame;
      ~Closing() { Frame->Close(); }
    } const closing{frame};
    frame->PresentLoading(MatchFrame::Build);
    const auto asking = FindLeftMinigameMatch(services, _kind.Type);
    const std::optional<LeftMinigameMatch> left = co_await asking;
    if (!left) co_return;
    if (!left->Finished) ReadMatch(left->Data);
    RestoreMatch(left->Finished);
    if (left->Finished) {
      services->HubRequests->NextPlace = _kind.Match.Place;
      co_return;
    }
    const core::Task<bool> arena = LoadArena(nullptr);
    co_await arena.Ended();  // if the download fails, another arena stands in
  }
  const core::Task<> playing = Play();
  co_await playing;
}

core::Task<> Minigame::Begin(core::Ref<ViewController> menu, Services services,
                             std::shared_ptr<Minigame> game) {
  if (services->Matches->IsAway()) co_return;
  const core::Task<bool> loading = game->LoadArena(menu);
  co_await loading.Ended();
  if (!services || !loading.HasSucceeded() || !loading.Get()) co_return;
  if (!game->HasLesson()) {
    const core::Task<> starting = game->StartMatch();
    co_await starting.Ended();
    if (!services) co_return;
    if (!starting.HasSucceeded()) co_return ShowToast(services, "unknown_error");
  }
  IHubMatches::Elsewhere match = [game = std::exchange(game, nullptr)] { return game->Play(); };
  const core::Task<> away = services->Matches->Play(std::move(match));
  co_await away;
}

core::Task<> Minigame::Rejoin(const Services& services, std::shared_ptr<Minigame> game) {
  return services->Matches->Play([game = std::move(game)] { return game->RejoinMatch(); });
}

}  // namespace ui
