#include "match/rules/flow/flow_systems.h"

#include "match/ecs/feature.h"
#include "match/model/game_state_entity.h"
#include "match/model/game_state_matcher.h"
#include "match/rules/flow/client_early_point_system.h"
#include "match/rules/flow/client_game_state_systems.h"
#include "match/rules/flow/deuce_counter_systems.h"
#include "match/rules/flow/end_point_systems.h"
#include "match/rules/flow/flight_outcome_system.h"
#include "match/rules/flow/flight_timeout_systems.h"
#include "match/rules/flow/forfeit_system.h"
#include "match/rules/flow/game_state_cleanup_systems.h"
#include "match/rules/flow/game_state_resync_systems.h"
#include "match/rules/flow/inbounds_update_system.h"
#include "match/rules/flow/match_end_server_system.h"
#include "match/rules/flow/player_score_validation_system.h"
#include "match/rules/flow/receive_position_timeout_systems.h"
#include "match/rules/flow/replay_match_end_server_system.h"
#include "match/rules/flow/review_systems.h"
#include "match/rules/flow/score_update_system.h"
#include "match/rules/flow/serve_position_enforce_system.h"
#include "match/rules/flow/serve_receiver_state_system.h"
#include "match/rules/flow/serve_state_broadcast_system.h"
#include "match/rules/flow/serve_timeout_systems.h"
#include "match/rules/flow/start_game_serializer_system.h"
#include "match/rules/flow/start_rally_systems.h"
#include "match/rules/flow/string_skill_systems.h"
#include "match/rules/flow/winner_counter_system.h"
#include "match/rules/i_gameplay_match_server.h"
#include "match/rules/replay_divergence_stats.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

const FeatureOrder kFeatures[] = {
    {"GameStateFlowSystems",
     "Game State Flow Systems",
     {"GameStateCleanupSystems",
      "EndServeSystem",
      "EndRallySystem",
      "RallyCounterSystem",
      "StartRallyWhenGameStartsSystem",
      "StartRallySystem",
      "RetryServeSystem",
      "ServePositionEnforceSystem",
      "FlightTimeoutResetSystem",
      "ServeReceiverStateSystem",
      "ServeStateBroadcastSystem",
      "StrokeTimeoutSystem",
      "ThrowMissedCleanupSystem",
      "FlightOutcomeSystem",
      "IndividualMatchStatsSystems",
      "ServeTimeoutSystems",
      "OfficialReviewSystem",
      "ScoreUpdateSystem",
      "PlayerScoreValidationSystem",
      "IntermissionSystem",
      "InboundsUpdateSystem"}},
    {"GameStateCleanupSystems",
     "Game State Cleanup Systems",
     {"StartRallyCleanupSystem", "RetryServeCleanupSystem"}},
    {"IndividualMatchStatsSystems",
     "",
     {"WinnerCounterSystem", "StringSkillOccurrenceKeepSystem", "StringSkillOccurenceSystem",
      "StringSkillOcurrenceResetSystem"}},
    {"ServeTimeoutSystems",
     "Serve Timeout Systems",
     {"ServeTimeoutCancelSystem", "ServeTimeoutSystem", "ServeTimeoutCreateSystem"}},

    {"PlayerTimeoutSystems",
     "Player Timeout Systems",
     {"ReceivePositionTimeoutCancelSystem", "ReceivePositionTimeoutCreateSystem", "FlightTimeoutSystems"}},
    {"FlightTimeoutSystems",
     "Flight Timeout Systems",
     {"FlightTimeoutUpdateSystem", "FlightTimeoutUpdateOnStrokeMissSystem", "StrokeFlightTimeoutCancelSystem",
      "ThrowFlightTimeoutCreateSystem", "StrokeFlightTimeoutCreateSystem"}},

    // The last three follow what the server has decided, as it did itself before it sent that: the player's
    // next input must meet the same areas and marks on both sides.
    {"ClientGameStateSystems",
     "Client Game State Systems",
     {"ClientGameStateSystem", "ClientFaultSystem", "ClientIntermissionSystem", "ClientLetSystem",
      "ClientOfficialReviewSystem", "ClientEarlyPointSystem", "PlayerScoreValidationSystem",
      "CleanServeSystem", "InboundsUpdateSystem"}},
    {"DeuceCounterSystems", "Deuce Counter Systems", {"DeuceCounterResetSystem", "DeuceCounterSystem"}},
};

void RegisterTimeouts(SystemRegistry& registry) {
  AddSystem<ServeTimeoutCancelSystem>(registry);
  AddSystem<ServeTimeoutSystem>(registry);
  AddSystem<ServeTimeoutCreateSystem>(registry);
  AddSystem<ReceivePositionTimeoutCancelSystem>(registry);
  AddSystem<ReceivePositionTimeoutCreateSystem>(registry);
  AddSystem<FlightTimeoutUpdateSystem>(registry);
  AddSystem<FlightTimeoutUpdateOnStrokeMissSystem>(registry);
  AddSystem<StrokeFlightTimeoutCancelSystem>(registry);
  AddSystem<ThrowFlightTimeoutCreateSystem>(registry);
  AddSystem<StrokeFlightTimeoutCreateSystem>(registry);
  AddSystem<FlightTimeoutResetSystem>(registry);
  AddSystem<StrokeTimeoutSystem>(registry);
}

void RegisterServerReports(SystemRegistry& registry) {
  AddSystem<GameStateWatcherSystem>(registry);
  AddSystem<GameStatePreResyncSystem>(registry);
  AddSystem<ServeStateBroadcastSystem>(registry);
  AddSystem<StartGameSerializerSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<StartGameSerializerSystem>(build.Contexts,
                                                       build.Services.Get<IGameplayMatchServer>());
  });
  AddSystem<MatchEndServerSystem>(registry, [](MatchBuild& build) {
    const auto limits = build.Services.Find<StuckMatchLimits>();
    return std::make_shared<MatchEndServerSystem>(build.Contexts, build.Services.Get<IGameplayMatchServer>(),
                                                  limits ? *limits : StuckMatchLimits());
  });
  AddSystem<ReplayMatchEndServerSystem>(registry, [](MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
    const auto outcome = build.Services.Find<ReplayOutcome>();
    if (!outcome) return nullptr;  // not a replay
    return std::make_shared<ReplayMatchEndServerSystem>(build.Contexts,
                                                        build.Services.Get<IGameplayMatchServer>(), *outcome,
                                                        build.Services.Find<ReplayDivergenceStats>());
  });
}

void RegisterClientMirror(SystemRegistry& registry) {
  using S = GameStateMatcher;
  AddSystem<ClientGameStateSystem>(registry);
  AddSystem<ClientEarlyPointSystem>(registry);
  const auto mirror = [&](SystemId id, std::initializer_list<ecs::Holding<GameStateEntity>> flags) {
    registry.Add(id, [flags = std::vector(flags)](MatchBuild& build) {
      auto mirrors = std::make_shared<ecs::Feature>();
      for (const auto flag : flags)
        mirrors->Add(std::make_shared<ClientFlagMirrorSystem>(build.Contexts, flag));
      return mirrors;
    });
  };
  mirror("ClientFaultSystem", {S::Fault});
  mirror("ClientIntermissionSystem", {S::Intermission});
  mirror("ClientLetSystem", {S::Let});
  mirror("ClientOfficialReviewSystem", {S::OfficialReview, S::NoReview});
}

}  // namespace

void RegisterFlowSystems(SystemRegistry& registry) {
  RegisterFeatures(registry, kFeatures);

  AddSystem<StartRallyCleanupSystem>(registry);
  AddSystem<RetryServeCleanupSystem>(registry);
  AddSystem<ThrowMissedCleanupSystem>(registry);
  AddSystem<EndServeSystem>(registry);
  AddSystem<EndRallySystem>(registry);
  AddSystem<RallyCounterSystem>(registry);
  AddSystem<StartRallyWhenGameStartsSystem>(registry);
  AddSystem<StartRallySystem>(registry);
  AddSystem<RetryServeSystem>(registry);
  AddSystem<ServePositionEnforceSystem>(registry);
  AddSystem<ServeReceiverStateSystem>(registry);
  AddSystem<FlightOutcomeSystem>(registry);
  AddSystem<OfficialReviewSystem>(registry);
  AddSystem<IntermissionSystem>(registry);
  AddSystem<ScoreUpdateSystem>(registry);
  AddSystem<PlayerScoreValidationSystem>(registry);
  AddSystem<InboundsUpdateSystem>(registry);
  AddSystem<PracticeInboundsUpdateSystem>(registry);

  AddSystem<WinnerCounterSystem>(registry);
  AddSystem<StringSkillOccurrenceKeepSystem>(registry);
  AddSystem<StringSkillOccurenceSystem>(registry);
  AddSystem<StringSkillOcurrenceResetSystem>(registry);
  AddSystem<StringsEffectResetSystem>(registry);
  AddSystem<DeuceCounterSystem>(registry);
  AddSystem<DeuceCounterResetSystem>(registry);
  AddSystem<ForfeitSystem>(registry, [](MatchBuild& build) {
    return build.ForfeitAllowed ? std::make_shared<ForfeitSystem>(build.Contexts) : nullptr;
  });

  RegisterTimeouts(registry);
  RegisterServerReports(registry);
  RegisterClientMirror(registry);
}

}  // namespace match
