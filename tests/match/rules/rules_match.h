/*
 * Runs the rules of a match step by step, with a fake server that writes down what it is told. The
 * constructor sets up the game state, registers the rules systems and builds the chosen ones into
 * a feature of its own. Step then moves time on, executes that feature and clears the inputs.
 * Tests read the game state, the score or the server's calls afterwards.
 */
#pragma once

#include "engine/core/frame.h"
#include "engine/core/object.h"
#include "match/model/remote_state_context.h"
#include "match/rules/i_gameplay_match_server.h"
#include "match/rules/match_end.h"
#include "match/rules/rules_systems.h"
#include "match/simulation/match_world.h"

namespace match::testing {

// Records the calls that a match makes to its server.
class FakeMatchServer : public IGameplayMatchServer, public core::Object {
 public:
  void SendStartGame() override { Calls += "start "; }
  void UploadReplay(const ReplayOutcome& outcome) override {
    Calls += "replay ";
    Recorded = outcome;
  }
  // Calls gets one word and a space for each call, so a test can compare the order of calls with a
  // single string. The latest outcome and end replace those before.
  void SendMatchEnd(MatchEnd end) override {
    Calls += "end ";
    End = std::move(end);
  }
  void SendReplayMatchEnd(const ReplayMatchEndedMessage&) override { Calls += "replay-end "; }
  void SendMatchCancel() override {
    Calls += "cancel ";
    // An empty std::function throws when it is called, so tests that don't care about cancelling
    // can leave it unset. The word is added first, so the callback already finds it in Calls.
    if (OnCancel) OnCancel();
  }

  std::string Calls;
  ReplayOutcome Recorded;
  MatchEnd End;
  std::function<void()> OnCancel;
};

// The systems that a server runs for the rules.
inline const std::vector<SystemId> kServerRules = {
    "GameStatePreResyncSystem",  "FixedTimerSystems",         "ForfeitSystem",
    "PlayerTimeoutSystems",      "GameStateFlowSystems",      "StringsEffectResetSystem",
    "GameStateWatcherSystem",    "StartGameSerializerSystem", "MatchEndServerSystem",
    "ReplayMatchEndServerSystem"};

// The rules of a match between player 1 and player 2, without the simulation of players and ball. Player 2
// serves first.
class RulesMatch : public MatchWorld {
 public:
  // The names must be among those that RegisterRulesSystems registers. The base class gets no
  // systems, as this class keeps and executes its own. The server, the players and the ball are
  // members with initializers, so they exist before this body runs.
  explicit RulesMatch(const std::vector<SystemId>& systems = kServerRules,
                      std::shared_ptr<ReplayOutcome> recorded = nullptr)
      : MatchWorld({}) {
    core::Frame::Reset();
    const std::vector<ServingPlayer> order = {{1, Team::A}, {2, Team::B}};
    rules = std::make_shared<Rules>(5, std::make_unique<FixedAlternatedServer>(0, 0, 0, order),
                                    std::make_unique<AdDeuceServeSideRule>(),
                                    std::make_unique<FixedCourtSideRule>(), config->Court, true);
    gameState.ReplaceRules(rules);
    gameState.AddRallyCounter(0, 0);
    gameState.isStartGame(true);
    contexts.game.CreateEntity().AddMatchStartTimestamp(-1);

    SystemRegistry registry;
    RegisterRulesSystems(registry);
    MatchBuild build{
        .Contexts = contexts, .Config = config, .RemoteConfig = remoteConfig, .ForfeitAllowed = true};
    build.Services.Provide<IGameplayMatchServer>(server);
    build.Services.Provide(std::move(recorded));
    _systems = registry.MakeFeature("", systems, build);
  }

  void Step(int32_t steps = 1) {
    for (; steps > 0; --steps) {
      ++StepsTaken;
      // Time moves before the systems run, so they see the new time in the same step. Inputs are
      // destroyed after them, so an input added between steps is seen by one step only.
      contexts.time.Now += contexts.time.FixedStep;
      _systems->Execute();
      for (InputEntity& input : contexts.input.GetEntities()) input.Destroy();
    }
  }
  // Steps until the condition holds for the game state. Fails after ten minutes of match time.
  template <class Condition>
  void StepUntil(const Condition& condition) {
    // 12000 steps of 0.05 s are the ten minutes. The condition is checked after a step, so at
    // least one is taken even if it holds already. A failure leaves only this method, and the
    // calling test goes on.
    for (int32_t i = 0; i < 12000; ++i) {
      Step();
      if (condition(gameState)) return;
    }
    FAIL() << "this never happened";
  }

  std::string Score() const {
    return std::to_string(gameState.score().ScoreTeamA) + "-" + std::to_string(gameState.score().ScoreTeamB);
  }

  std::shared_ptr<FakeMatchServer> server = std::make_shared<FakeMatchServer>();
  GameEntity& one = AddPlayer(1, {0, 0, -10});
  GameEntity& two = AddPlayer(2, {0, 0, 10});
  GameEntity& ball = AddBall(1, {0, 1, -10}, {0, 5, 20});
  int32_t StepsTaken = 0;

 private:
  std::shared_ptr<ecs::Feature> _systems;
};

}  // namespace match::testing
