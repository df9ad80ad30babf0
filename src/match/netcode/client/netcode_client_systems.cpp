#include "match/netcode/client/netcode_client_systems.h"

#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/netcode/client/ball_remote_state_process_system.h"
#include "match/netcode/client/client_history_cleanup_system.h"
#include "match/netcode/client/client_history_writer_systems.h"
#include "match/netcode/client/fast_forward_systems.h"
#include "match/netcode/client/game_state_client_system.h"
#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/netcode/client/input_serializer_system.h"
#include "match/netcode/client/late_destroy_system.h"
#include "match/netcode/client/local_ball_system.h"
#include "match/netcode/client/player_remote_state_process_system.h"
#include "match/netcode/client/receive_position_wait_timer.h"
#include "match/netcode/client/state_deserializer_systems.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/timers/player_counter_system.h"

namespace match {

namespace {

using G = GameMatcher;

const FeatureOrder kFeatures[] = {
    {"ClientReconciliationSystems",
     "Client Reconciliation Systems",
     {"ClientRemoteStateParserSystems", "ClientHistoryCleanupSystem", "FastForwardBallSystem",
      "FastForwardPlayerSystem"}},
    {"ClientRemoteStateParserSystems",
     "Client Parser Systems",
     {"BallStateDeserializerSystem", "PlayerStateDeserializerSystem", "LocalRemoteBallSystem",
      "BallRemoteStateProcessSystem", "PlayerRemoteStateProcessSystem", "GameStateClientSystem"}},

    // One tick of the ball, and of the local player, when they are simulated again.
    {"FastForwardBallSystems",
     "Client Ball FF Systems",
     {"ClockSystem", "StrokeInputTimeoutCreateSystem", "FastForwardInputCreatorSystem",
      "BallSimulationSystems", "LocalBallSystem", "BallHistoryWriterSystem",
      "StrokeInputTimeoutCleanupSystem", "InputCleanupSystem"}},
    {"FastForwardPlayerSystems",
     "Client Player FF Systems",
     {"ClockSystem", "StrokeInputTimeoutCreateSystem", "FastForwardInputCreatorSystem",
      "PlayerSimulationSystems", "PlayerHistoryWriterSystem", "StrokeInputTimeoutCleanupSystem",
      "InputCleanupSystem"}},

    {"ClientHistoryWriterSystems",
     "Client History Systems",
     {"BallHistoryWriterSystem", "PlayerHistoryWriterSystem", "ClientInputHistoryWriterSystem"}},
};

template <class System>
void AddDeserializer(SystemRegistry& registry) {
  AddSystem<System>(registry, [](MatchBuild& build) {
    return std::make_shared<System>(build.Services.Get<GameplayClient>(), build.Contexts,
                                    build.Config->WorldConstants);
  });
}

void RegisterReconciliation(SystemRegistry& registry) {
  AddDeserializer<BallStateDeserializerSystem>(registry);
  AddDeserializer<PlayerStateDeserializerSystem>(registry);
  AddSystem<LocalRemoteBallSystem>(registry);
  AddSystem<BallRemoteStateProcessSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BallRemoteStateProcessSystem>(build.Contexts,
                                                          build.Services.Get<IGameplayAnalytics>());
  });
  AddSystem<PlayerRemoteStateProcessSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<PlayerRemoteStateProcessSystem>(build.Contexts,
                                                            build.Services.Find<ReceivePositionWaitTimer>(),
                                                            build.Services.Get<IGameplayAnalytics>());
  });
  AddSystem<GameStateClientSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<GameStateClientSystem>(build.Services.Get<GameplayClient>(), build.Contexts);
  });
  AddSystem<ClientHistoryCleanupSystem>(registry);
  AddSystem<FastForwardInputCreatorSystem>(registry);

  const auto addFastForward = [&registry](SystemId id, ecs::Holding<GameEntity> kind, SystemId simulation) {
    registry.Add(id, [&registry, kind, simulation](MatchBuild& build) {
      return std::make_shared<FastForwardSystem>(
          build.Contexts, build.Contexts.game.GetGroup(G::AllOf(kind, G::FastForward, G::Clock)),
          registry.MakeFeature(simulation, build));
    });
  };
  addFastForward("FastForwardBallSystem", G::Ball, "FastForwardBallSystems");
  addFastForward("FastForwardPlayerSystem", G::Player, "FastForwardPlayerSystems");
}

}  // namespace

void RegisterNetcodeClientSystems(SystemRegistry& registry) {
  RegisterFeatures(registry, kFeatures);
  RegisterReconciliation(registry);

  AddSystem<LocalBallSystem>(registry);
  AddSystem<BallHistoryWriterSystem>(registry);
  AddSystem<PlayerHistoryWriterSystem>(registry);
  AddSystem<ClientInputHistoryWriterSystem>(registry);
  AddSystem<InputSerializerSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<InputSerializerSystem>(build.Services.Get<GameplayClient>(), build.Contexts);
  });

  const auto addLateDestroy = [&registry](SystemId id, ecs::Holding<GameEntity> mark) {
    registry.Add(id, [mark](MatchBuild& build) {
      return std::make_shared<LateDestroySystem>(build.Contexts.game.GetGroup(mark));
    });
  };
  addLateDestroy("FixedLateDestroySystem", G::FixedLateDestroy);
  addLateDestroy("LateDestroySystem", G::LateDestroy);

  AddSystem<PlayerCounterSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<PlayerCounterSystem>(
        build.Contexts, [analytics = build.Services.Get<IGameplayAnalytics>()](int32_t players) {
          analytics->ReportMoreThanTwoPlayersInMatch(players);
        });
  });
}

}  // namespace match
