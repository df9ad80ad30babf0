/*
 * Builds the player's predicting world and hands it to a game loop. The order matters: contexts
 * and config come first, then the services, the game state, the players, the ball and what the
 * caller shows. The systems come last, because they are made from the finished build. The loop
 * stays stopped until the client gets the server's start message.
 */
#include "match/assembly/local/local_match_client.h"

#include "engine/core/ref.h"
#include "match/assembly/factory/match_world.h"
#include "match/assembly/local/local_match.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_state_context.h"
#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/receive/entity_copy_handler.h"
#include "match/simulation/receive/receive_strategy_wrapper.h"

namespace match {

namespace {

// Discards what is reported to it, so that a local match has an IGameplayAnalytics even if the
// caller brings none.
struct NoGameplayAnalytics final : IGameplayAnalytics {
  void BallStateOverrideEvent(int32_t, int32_t, int32_t, const std::string&) override {}
  void PlayerStateOverrideEvent(int32_t, int32_t, int32_t, const std::string&) override {}
  void ReportMoreThanTwoPlayersInMatch(int32_t) override {}
  void SetTimeScaleMonitoringResults(float, float, float) override {}
};

}  // namespace

LocalMatchClient::LocalMatchClient(const LocalMatchContent& content, const LocalMatch& local, MatchData match,
                                   core::Services services, const std::function<void(MatchBuild&)>& show)
    : _match(std::move(match)), _contexts(std::make_shared<RudaraContexts>(_match.TimeScale, _match.Seed)) {
  const GameplayRemoteConfig& remoteConfig = local.RemoteConfig();
  // The intermission parameters below are derived from the same step, so the two must come from
  // one remote config.
  _contexts->time.FixedStep = remoteConfig.FixedDeltaTime;
  const auto config =
      std::make_shared<GameplayConfig>(content.Server.Gameplay, remoteConfig, local.Terrain(),
                                       IntermissionParameters::Standard(remoteConfig.FixedDeltaTime));
  config->BoostersConfig = content.Server.Boosters;
  _build.reset(new MatchBuild{.Contexts = *_contexts,
                              .Config = config,
                              .RemoteConfig = std::make_shared<GameplayRemoteConfig>(remoteConfig),
                              .EntityCopy = std::make_shared<EntityCopyHandler>(),
                              .ForfeitAllowed = _match.IsAnyForfeitTypeAllowed(),
                              .Services = std::move(services)});
  _build->Services.Provide(local.Client());
  if (!_build->Services.Find<IGameplayAnalytics>())
    _build->Services.Provide<IGameplayAnalytics>(std::make_shared<NoGameplayAnalytics>());

  const auto rules = CreateOnlineRules(_match, config->Court);
  CreateGameStateEntity(_match, rules, *_build).isLocalGameState(true);
  // The start positions are written into the profiles, so this must come before the loop that
  // creates the players from them.
  SetGameplayProfileInitialPositions(_match, *rules);
  for (const PlayerGameplayProfile* profile : _match.Profiles()) {
    GameEntity& player = CreateBasePlayer(*profile, _match, *_build);
    // Ownership follows from not being a bot, not from being P1. With one player and one bot, each
    // flag set from isOwn lands on exactly one entity; two human profiles would both become the
    // camera's anchor.
    const bool isOwn = !profile->IsBot();
    player.isAutomaticWalker(true);
    player.AddInterpolation(0.2f);
    player.isLocal(isOwn);
    player.isLocalPlayer(isOwn);
    player.isClockable(isOwn);
    player.isCameraAnchor(isOwn);
    player.isHomeTeam(isOwn);
    player.isSwipeTime(isOwn);
    player.isRemote(!isOwn);
    player.isCameraOpponent(!isOwn);
  }
  CreateBall(*_build);
  if (show) show(*_build);

  const SystemRegistry& systems = *content.ClientSystems;
  _build->ReceiveStrategy = ReceiveStrategyWrapper::Create(systems, *_build);
  const ClientSystemLists& lists = ClientSystemListsOf(ClientMatchKind::Tour);
  // C++ leaves the order of evaluating arguments open, so these four features may be made in any
  // order. None may count on another being there already.
  _loop = core::Make<GameLoop>(_contexts, systems.MakeFeature("Client", lists.Fixed, *_build),
                               systems.MakeFeature("Client Update", lists.Update, *_build),
                               systems.MakeFeature("Client Late Update", lists.LateUpdate, *_build),
                               systems.MakeFeature("Client Post Camera", lists.LateUpdatePostCamera, *_build),
                               nullptr);
  // The client may outlive this object, so the callback tests a Ref to the loop, and a late start
  // message does nothing.
  local.Client()->OnMatchStarted([loop = core::Ref<GameLoop>(_loop.get())](const StartGameMessage&) {
    if (loop) loop->Start();
  });
}

}  // namespace match
