#include "match/assembly/factory/sandbox_match.h"

#include "engine/core/fields.h"
#include "match/assembly/factory/recorded_match.h"
#include "match/assembly/factory/scripted_state.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_timeout_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/receiver_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/stroke_type.h"
#include "match/model/timeout_context.h"
#include "match/netcode/replay/replay.h"

namespace match {
namespace {

struct SandboxMatch : ::testing::Test {
  static MatchData Data() {
    MatchData data;
    data.Seed = 1;
    for (PlayerGameplayProfile* player : {&data.P1, &data.P2}) {
      const bool first = player == &data.P1;
      player->Id = first ? 1 : 2;
      player->Team = first ? Team::A : Team::B;
      player->PlayerId = first ? "ann" : "ben";
      player->AttributesWrapper = testing::MatchContent().Gameplay->Presets.Get("average");
    }
    return data;
  }
  ServerMatch::Settings Settings() const {
    ServerMatch::Settings settings = SandboxMatchSettings(Data(), script, TerrainType::Hard);
    settings.Services.Provide<IGameplayMatchServer>(server);
    settings.Services.Provide<IMatchRelay>(relay);
    return settings;
  }
  core::Vector3 PlaceOfAnn() const {
    return match.Contexts().game.GetEntitiesWithPlayer(1).Single().position().Position;
  }
  core::Vector3 RunTowards(core::Vector3 target) {
    // The server simulates players only up to their latest input, hence the second one.
    for (const int32_t tick : {5, 50}) script->Inputs.push_back({tick, MoveInputComponent{tick, 1, target}});
    for (int step = 0; step < 60; ++step) match.Loop().Step();
    return PlaceOfAnn();
  }

  const std::shared_ptr<testing::MatchEndListener> server = std::make_shared<testing::MatchEndListener>();
  const std::shared_ptr<testing::MatchRelay> relay = std::make_shared<testing::MatchRelay>();
  const std::shared_ptr<Replay> script = std::make_shared<Replay>();
  ServerMatch match{testing::MatchContent(), Settings()};
};

TEST_F(SandboxMatch, RepeatsASituationFromItsScript) {
  StateOverrider overrider(match.Contexts(), script);
  const core::Vector3 start = PlaceOfAnn(), target = start + core::Vector3{1, 0, 0};
  const core::Vector3 reached = RunTowards(target);
  EXPECT_LT(Distance(reached, target), 0.2f);

  for (int held = 0; held < 3; ++held) overrider.ClearState();
  EXPECT_EQ(PlaceOfAnn(), start);
  EXPECT_EQ(match.Contexts().game.globalClockEntity()->clock().Tick, 0);
  EXPECT_EQ(match.Contexts().game.GetGroup(GameMatcher::Player).Count(), 2u);
  EXPECT_EQ(RunTowards(target), reached);
}

TEST_F(SandboxMatch, StagesWhatADocumentSays) {
  const core::Vector3 start = PlaceOfAnn(), target = start + core::Vector3{1, 0, 0};
  ScriptedState state = ScriptedState::Of(match.Contexts());
  Contexts writing;
  for (const int32_t tick : {5, 50}) {
    InputEntity& input = writing.input.CreateEntity();
    input.AddMoveInput(tick, 1, target);
    state.players[0].inputs.emplace_back().Save(input);
  }
  const std::string document = json::Write(json::From(state));

  RunTowards(start - core::Vector3{2, 0, 0});
  json::Read<ScriptedState>(json::Parse(document)).Stage(match.Contexts(), *script);
  EXPECT_EQ(PlaceOfAnn(), start);
  for (int step = 0; step < 60; ++step) match.Loop().Step();
  EXPECT_LT(Distance(PlaceOfAnn(), target), 0.2f);
}

TEST_F(SandboxMatch, StrokesFlyAsTheirScriptSays) {
  GameEntity& ann = match.Contexts().game.GetEntitiesWithPlayer(1).Single();
  ann.AddReceiver(0);
  TimeoutEntity& flight = match.Contexts().timeout.CreateEntity();
  flight.AddFlightTimeout(0, 100);
  flight.isStrokable(true);
  ann.AddStrokeContact(0, 5, {1, 1, -10}, StrokeType::Forehand, {}, false);
  const core::Vector3 velocity{1, 5, 20}, swipe{0, 0, 1};
  script->Inputs.push_back(
      {5, StrokeInputComponent{5, 1, {0, velocity, {0, 0, 9}, 0.5f, swipe, 40, 1, 1, 1, 1}}});
  for (int step = 0; step < 60 && !ann.hasStroking(); ++step) match.Loop().Step();
  ASSERT_TRUE(ann.hasStroking());
  EXPECT_EQ(ann.stroking().InitialVelocity, velocity);
}

TEST_F(SandboxMatch, ScriptsTakeInputsOfEveryKind) {
  Contexts writing;
  InputEntity& input = writing.input.CreateEntity();
  input.AddNoStrokeInput(9, 1);
  input.AddTimeToOpponentStrikeInput(8, 1, 0.5f);
  input.AddReceiveBallInput(7, 1, 3);
  input.AddThrowInput(6, 1);
  input.AddMoveInput(5, 1, {});
  input.AddStrokeInput(4, 1, {3, {}, {}, 1, {}, 1, 1, 1, 1, 1});
  input.AddForfeitInput(3, 1);
  input.AddBoosterInput(2, "water", 1);
  input.AddEmojiInput(1, 1, "smile");
  ScriptedState state = ScriptedState::Of(match.Contexts());
  state.players[0].inputs.emplace_back().Save(input);
  state.Stage(match.Contexts(), *script);

  ASSERT_EQ(script->Inputs.size(), 9u);
  for (size_t i = 0; i < 9; ++i) EXPECT_EQ(script->Inputs[i].tick, static_cast<int32_t>(i + 1));
  EXPECT_EQ(std::get<BoosterInputComponent>(script->Inputs[1].message).BoosterId, "water");
}

}  // namespace
}  // namespace match
