#include "ui/screens/match/minigame_match.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/mini_game_memory.h"
#include "metagame/events/minigame_cache.h"
#include "net/metagame/failure.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_requests.h"
#include "ui/screens/match/match_exits.h"

namespace ui {

using metagame::MinigameFinishedMatch;

namespace {

metagame::MetagameEventsClient ClientOf(const Services& services) {
  return {services->ClientQueue, services->MetagameClient, services->Caches->RegionCache};
}

const metagame::MetagameMinigameCache& EventOf(const Services& services, std::string_view type) {
  const metagame::MetagameEventsCache& events = *services->Caches->EventsCache;
  if (type == events.FreeKickCache()->TokenKind()) return *events.FreeKickCache();
  return *events.PopABarrelCache();
}

void TellPlayer(const Services& services, std::string_view key) {
  services->Wireframe->ShowMessage(Localizer::Localize(key).Text);
}

template <class T>
void LogFailure(std::string_view type, std::string_view step, const core::Task<T>& request) {
  logging::Error("[{type}] {step}: {reason}", {type, step, net::ErrorOf(request.Error()).Msg});
}

// The back end has said no. Otherwise the request may have arrived and its answer is lost.
template <class T>
bool IsRefused(const core::Task<T>& request) {
  return net::CodeOf(request).starts_with("DOZ-4");
}

}  // namespace

core::Task<json::Value> OpenMinigameMatch(Services services, std::string type, bool isContinue,
                                          int32_t extraRounds) {
  const auto starting = ClientOf(services).MiniGameStart(type, isContinue, extraRounds);
  co_await starting.Ended();
  json::Value answer;
  if (!starting.HasFailed()) {
    answer = starting.Get();
  } else {
    LogFailure(type, "START MATCH", starting);
    if (IsRefused(starting)) starting.Get();
    const auto asking = ClientOf(services).MiniGameRejoin(type);
    answer = co_await asking;
    if (answer.Contains("finishedMatch")) starting.Get();  // the one before: this one was never opened
  }
  metagame::MiniGameHelpers::SetRejoinMinigameMatch(type, true);
  const metagame::MetagameMinigameCache& event = EventOf(services, type);
  if (!isContinue && event.Instance())
    services->Caches->PlayerTokensCache->Consume(event.Instance()->GetEntryTokenCostForCurrentLevel(),
                                                 event.TokenKind());
  co_return answer.At("matchData");
}

void TrackMinigameMatch(const Services& services, const json::Value& report) {
  if (services) ClientOf(services).MiniGameTrackProgress(report).Forget();  // a match may outlive its session
}

core::Task<std::optional<MinigameFinishedMatch>> FinishMinigameMatch(Services services, std::string type,
                                                                     json::Value report) {
  const auto finishing = services->Caches->EventsCache->MiniGameFinish(report);
  co_await finishing.Ended();
  const bool isOver = !finishing.HasFailed() || IsRefused(finishing);
  if (isOver) metagame::MiniGameHelpers::SetRejoinMinigameMatch(type, false);
  if (!finishing.HasFailed()) co_return finishing.Get();
  LogFailure(type, "MATCH FINISH", finishing);
  co_return std::nullopt;
}

void LeaveUnfinishedMinigameMatch(const Services& services, std::string_view type, MatchExits& exits) {
  // The next session asks what became of it, unless the back end has refused it.
  const bool canAsk = metagame::MiniGameHelpers::CanRejoinMinigameMatch(type);
  TellPlayer(services, canAsk ? "bullseye_match_error" : "match_result_lost");
  canAsk && services->RestartGame ? exits.Cancel() : exits.Leave();
}

core::Task<std::optional<LeftMinigameMatch>> FindLeftMinigameMatch(Services services, std::string type) {
  const auto asking = ClientOf(services).MiniGameRejoin(type);
  co_await asking.Ended();
  const json::Value answer = asking.HasFailed() ? json::Value() : asking.Get();
  if (!answer.Contains("matchData")) {
    // Only the back end can say that there is none: otherwise he is taken there with the next session.
    const bool isOver = !asking.HasFailed() || IsRefused(asking);
    if (isOver) metagame::MiniGameHelpers::SetRejoinMinigameMatch(type, false);
    services->HubRequests->NextPlace = {MainHubTab::Events};
    TellPlayer(services, isOver ? "match_server_canceled" : "unknown_error");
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

}  // namespace ui
