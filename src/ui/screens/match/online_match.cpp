#include "ui/screens/match/online_match.h"

#include "analytics/analytics_adapters.h"
#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "match/assembly/client/match_handler.h"
#include "metagame/player/metagame_player_client.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/match/end_match_screen.h"
#include "ui/screens/match/enter_match.h"
#include "ui/screens/match/match_kinds.h"
#include "ui/screens/match/match_warmup.h"
#include "ui/screens/match/post_match_refresh.h"

namespace ui {

void ReportLatency(const Services& services, match::GameplayClient& client, const std::string& matchId,
                   const std::string& region) {
  const int32_t period = services->Configuration->RemoteConfiguration().GameplayLatencySamplingPeriod;
  client.StartLatencyMonitor(
      period, [services, period, matchId, region](const match::ILatencyMonitor::Samples& samples) {
        if (!services) return;
        services->Analytics->GameplayLatency(samples, period);
        CreatePlayerClient(services).SendLatencyAnalytics(matchId, region, samples, period);
      });
}

OnlineMatch::OnlineMatch(const Services& services, std::shared_ptr<MatchFrame> frame,
                         match::ClientMatch::Settings settings, const MatchTerms& terms)
    : _frame(std::move(frame)),
      _shown(ShownMatch::Build(std::move(settings), services, terms)),
      _exits(core::Make<MatchExits>(services, MatchKind::Of(_shown.Match->Match().MatchType))) {
  const MatchKind& kind = MatchKind::Of(_shown.Match->Match().MatchType);
  const std::shared_ptr<IEndMatchScreen> endMatch = kind.CreateEndScreen(services, _shown);
  endMatch->Rematch.Add<&MatchExits::PlayRematch>(_exits.get());
  _handler = core::Make<match::MatchHandler>(
      _shown.Match,
      match::MatchHandler::Dependencies{
          .Screen = _frame,
          .EndMatch = endMatch,
          .Navigation = _exits,
          .Rewards = kind.CreateRewards({.Match = std::make_shared<match::MatchData>(_shown.Match->Match()),
                                         .Caches = services->Caches,
                                         .Configs = services->Configs,
                                         .Analytics = services->Analytics,
                                         .Clock = services->Clock,
                                         .IsTryAgain = terms.IsTryAgain}),
          .Refresh = std::make_shared<PostMatchRefresh>(services),
          .Analytics = _shown.Reports});
  _frame->Show(_shown, _handler, endMatch);
}

OnlineMatch::~OnlineMatch() {
  _shown.Match->Client().StopLatencyMonitor();
  _handler->Destroy();
  _frame->Close();
}

std::shared_ptr<OnlineMatch> StartMatch(const Services& services, std::shared_ptr<MatchFrame> frame,
                                        match::ClientMatch::Settings settings, const MatchTerms& terms) {
  MatchKind::Of(settings.Match.MatchType);  // throws before anything is built
  const auto client = settings.Client;
  const std::string publicId = settings.PublicId;
  const auto device = settings.Services.Find<LocalMatchEvents>();
  auto match = core::Make<OnlineMatch>(services, std::move(frame), std::move(settings), terms);
  if (device) device->AsksForResult.Add<&OnlineMatch::EndPlay>(match.get());
  WarmUpMatchStart(services, match->Match().Match(), publicId);
  // Joins again if the connection was lost while the court was loading. Earlier attempts may have failed
  // unnoticed, but by now the match listens.
  client->IsConnected() ? client->SendReadyForMatch() : client->ForceDisconnect();
  ReportLatency(services, *client, match->Match().Match().MatchId, match->Match().Match().Region);
  return match;
}

}  // namespace ui
