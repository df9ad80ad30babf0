/*
 * Plays a seeded random client against a server match with a bot and checks that odd inputs don't
 * stop it. In each step, the client builds a message from the state of player 1. The message is
 * written into a packet and read back, so its values pass through the wire format before the relay
 * raises them and the loop takes a step. Position and ball velocity must still be finite then, and
 * the step's inputs are cleared away. After all seeds, the error log must be empty and enough
 * strokes must have been counted.
 */
#include <numeric>
#include <random>

#include "engine/core/json.h"
#include "match/assembly/factory/server_match.h"
#include "match/netcode/server/netcode_match.h"
#include "match/rules/rules_match.h"
#include "match/simulation/config/content_reader.h"
#include "metagame/model/metagame_config_collection.h"

using namespace match;
using namespace match::testing;

namespace {

// Takes part in the match, but sends inputs that make no sense and values that no real client would send.
class HostileClient {
 public:
  explicit HostileClient(uint32_t seed) : _random(seed) {}

  // A third of the calls play along, so that rallies can come about at all. Of the others, 7 in 20
  // send something odd and 13 in 20 send an empty message.
  InputMessage Say(const GameEntity& self, int32_t rally) {
    // Pick(8) gives 0 to 7, so the tick lies between one behind the clock and six ahead of it.
    const int32_t player = self.player().Id, tick = self.clock().Tick + Pick(8) - 1;
    const float forward = player == 1 ? 1 : -1;
    // Fifteen floats go through Near(), which replaces one in 60, so about 78 of 100 strokes keep
    // all their values: (59/60)^15 is 0.78.
    const auto stroke = [&] {
      return In(rally, StrokeInputComponent(tick, player,
                                            {0, Near({0, 5, 20 * forward}), Near({2, 0, 8 * forward}),
                                             Near(0.7f), Near({0.1f, 0, forward}), Near(0.3f), Near(1),
                                             Near(1.2f), Near(1.2f), Near(0.8f)}));
    };
    if (Pick(3) == 0) {
      if (self.hasServing() || self.hasReceiver()) return InputMessage({stroke()});
      if (self.hasServer()) return InputMessage({In(rally, ThrowInputComponent(tick, player))});
      return InputMessage({In(rally, ReceiveBallInputComponent(tick, player, 0))});
    }
    switch (Pick(20)) {
      case 0: return InputMessage({In(rally, BoosterInputComponent(tick, "drink", player))});
      case 1: return InputMessage({EmojiInputComponent(tick, player, "smile")});
      case 2: return InputMessage({stroke(), In(rally, MoveInputComponent(tick, player, Vector()))});
      case 3: return InputMessage({In(rally, MoveInputComponent(tick, player, Vector()))});
      case 4: return InputMessage({In(rally, TimeToOpponentStrikeInputComponent(tick, player, Number()))});
      case 5: return InputMessage({In(rally, ReceiveBallInputComponent(tick, player, 7)), stroke()});
      case 6: return InputMessage({In(rally, NoStrokeInputComponent(tick, player))});
      default: return {};
    }
  }

 private:
  // Takes the remainder rather than a standard distribution, whose results differ between
  // libraries, so that a seed repeats its inputs everywhere. `count` must be above zero.
  int Pick(int count) { return static_cast<int>(_random() % static_cast<uint32_t>(count)); }
  float Near(float value) { return Pick(60) ? value : Number(); }
  core::Vector3 Near(core::Vector3 value) { return {Near(value.x), Near(value.y), Near(value.z)}; }
  float Number() {
    constexpr float kOdd[] = {0, -0.f, -1, 1e-38f, 1e9f, -1e9f, 3e38f, -3e38f, NAN, INFINITY};
    // Two in three values lie between -20 and 19.99. The others come from kOdd, where 3e38f is so
    // close to the largest float that doubling it overflows.
    return Pick(3) ? static_cast<float>(Pick(4000)) / 100 - 20 : kOdd[Pick(std::size(kOdd))];
  }
  core::Vector3 Vector() { return {Number(), Number(), Number()}; }

  std::mt19937 _random;
};

}  // namespace

// An error in the simulation cancels the match, which losers could use as a way out.
TEST(HostileClient, NeverEndsAMatch) {
  static const auto content = ServerMatchContent::Load("content");
  const ContentReader levels =
      ContentReader(json::ParseFile("content/metagame/bots.json"), "bots.json").At("botsPerSkill");
  logging::Capture log(logging::Level::Error);
  int32_t strokes = 0;
  for (const uint32_t seed : {1, 2, 3, 4, 5, 107}) {
    SCOPED_TRACE("seed " + std::to_string(seed));
    const auto relay = std::make_shared<FakeRelay>();
    const auto server = std::make_shared<FakeMatchServer>();
    ServerMatch::Settings settings;
    settings.Match.Seed = static_cast<int32_t>(seed);
    settings.Match.PointsToWinGame = 1000;
    for (PlayerGameplayProfile* player : {&settings.Match.P1, &settings.Match.P2}) {
      const bool first = player == &settings.Match.P1;
      player->Id = first ? 1 : 2;
      player->Team = first ? Team::A : Team::B;
      player->AttributesWrapper = content.Gameplay->Presets.Get("average");
    }
    const auto& moves = content.Configs->SignatureMovesConfig->SignatureMoveCollection();
    for (PlayerGameplayProfile* player : {&settings.Match.P1, &settings.Match.P2}) {
      // The remainder keeps the index within the collection: with four moves, seed 5 would take
      // the second one.
      const auto& [id, move] = *std::next(moves.begin(), seed % moves.size());
      player->SignatureMove = {id, move.GetMaxLevel()};
    }
    settings.Bots.emplace_back(2, levels.At("medium"));
    settings.Services.Provide<IMatchRelay>(relay);
    settings.Services.Provide<IGameplayMatchServer>(server);
    // The settings are moved away here, so the test reaches the relay and the server through its
    // own pointers.
    ServerMatch match(content, std::move(settings));
    std::string failure;
    match.Loop().OnFailure = [&](const std::exception& error) { failure = error.what(); };

    RudaraContexts& contexts = match.Contexts();
    const GameStateEntity& state = contexts.gameState.GetGroup(GameStateMatcher::GameState).Single();
    const GameEntity& player = contexts.game.GetEntitiesWithPlayer(1).Single();
    const GameEntity& ball = contexts.game.GetGroup(GameMatcher::Ball).Single();
    HostileClient client(seed);
    for (int step = 0; step < 3000 && failure.empty(); ++step) {
      const Packet packet(GameplayMsg::Input, client.Say(player, state.rallyCounter().Rally));
      ByteReader reader(packet.Body());
      auto message = reader.ReadMessage<InputMessage>();
      relay->OnInputs.Raise(message);
      match.Loop().Step();
      ASSERT_TRUE(core::IsFinite(player.position().Position));
      ASSERT_TRUE(!ball.hasFlightState() || core::IsFinite(ball.flightState().InitialVelocity()));
      relay->Sent.clear();
      for (InputEntity& input : contexts.input.GetEntities())  // inputs live for one step
        if (!input.isWaiting()) input.Destroy();
    }
    const auto& lengths = state.score().RallyLengths;
    // Summed up because a match in which no input had any effect would also run without a failure.
    strokes += std::accumulate(lengths.begin(), lengths.end(), 0);
    EXPECT_EQ(failure, "");
    EXPECT_EQ(server->Calls, "start ");
  }
  EXPECT_EQ(log.Lines(), std::vector<std::string>());
  EXPECT_GT(strokes, 50);  // the match goes on meanwhile
}
