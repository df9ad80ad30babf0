/*
 * Provides a small server match for tests, in which only the systems they name are running. The
 * constructor sets up clocks, players and statistics on top of a simulated world and then builds
 * the systems through the same registry function that registers the netcode systems. A test
 * creates inputs directly or passes them through the network encoding, runs a step and looks at
 * the entities or at what the relay has kept. Anything that the systems take at their creation has
 * to be set before Use is called.
 */
#pragma once

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/object.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_matcher.h"
#include "match/model/remote_state_context.h"
#include "match/netcode/input_message.h"
#include "match/netcode/match_relay.h"
#include "match/netcode/messages/byte_reader.h"
#include "match/netcode/messages/packet.h"
#include "match/netcode/netcode_systems.h"
#include "match/netcode/server/server_cheats.h"
#include "match/netcode/server/server_input_config.h"
#include "match/simulation/match_world.h"

namespace match::testing {

// Stands in for the connections, and keeps what was sent to each participant.
struct FakeRelay : core::Object, IMatchRelay {
  void Send(const Packet& packet, std::span<const int16_t> gameIds) override {
    for (const int16_t gameId : gameIds) Sent.emplace_back(gameId, packet);
  }
  void SendToAll(const Packet& packet) override { Sent.emplace_back(0, packet); }

  // Returns recipients and codes since the last call, such as "1:2030 2:2030". Recipient 0 means everybody.
  std::string TakeSent() {
    // Moves the list out and leaves an empty one, so a packet is reported once.
    std::string text;
    for (const auto& [gameId, packet] : std::exchange(Sent, {}))
      text += std::to_string(gameId) + ":" + std::to_string(static_cast<int>(packet.Code())) + " ";
    return text;
  }

  std::vector<std::pair<int16_t, Packet>> Sent;
};

// Lets a test write In(4, input) and have the message type deduced from the input.
template <class Input>
RallyIdentifiedInputMessage<Input> In(int32_t rally, Input input) {
  return {rally, std::move(input)};
}

// A server's match between players 1 and 2 in rally 4, without its simulation: players stand at the ticks
// that a test gives them. It runs the systems that the test names.
class NetcodeMatch : public MatchWorld {
 public:
  // Prepares the world before it builds the systems, so they find the clock, the rally and both
  // players in place when they are created.
  explicit NetcodeMatch(std::initializer_list<const char*> systems = {}, ServerInputConfig inputs = {})
      : MatchWorld({}) {
    clock.AddClock(50);
    clock.isGlobalClock(true);
    clock.AddMatchStartTimestamp(0);
    // The frame time is static and would carry over from an earlier test. After the reset it is
    // moved to 50 fixed steps, to agree with the clock's tick of 50.
    core::Frame::Reset();
    core::Frame::Step(50 * contexts.time.FixedStep);
    gameState.AddRallyCounter(4, 4);
    for (GameEntity* player : {&one, &two}) {
      // The players' clocks stand at 40, ten ticks behind the server's.
      player->ReplaceClock(40);
      player->AddLastBallSynchronization(0);
      player->AddReceivedInputServerTimestamp(0);
      contexts.gameState.CreateEntity().AddMatchStatsInvalidTick(player->player().Id, 0, 0, 0, 0, 0, 0, 0, 0,
                                                                 0, 0, 0);
    }
    Use(systems, std::move(inputs));
  }

  // Replaces the systems built before, along with their input config. A test that changes the
  // config or the cheats calls it again, because systems built earlier were given the old
  // services.
  void Use(std::initializer_list<const char*> systems, ServerInputConfig inputs = {}) {
    SystemRegistry registry;
    RegisterNetcodeSystems(registry);
    MatchBuild build{.Contexts = contexts, .Config = config, .RemoteConfig = remoteConfig};
    // The type is named so that the relay is registered as the interface and not as FakeRelay.
    build.Services.Provide<IMatchRelay>(relay);
    build.Services.Provide(std::make_shared<ServerInputConfig>(std::move(inputs)));
    build.Services.Provide(cheats);
    _systems = registry.MakeFeature("", std::vector<SystemId>(systems.begin(), systems.end()), build);
  }

  // Delivers a client's inputs, encoded as on the network.
  void Receive(std::vector<InputPayload> inputs) {
    // Encodes and decodes the inputs before raising the event, so a handler sees what survives the
    // network format and not the test's own objects.
    const Packet packet(GameplayMsg::Input, InputMessage(std::move(inputs)));
    ByteReader reader(packet.Body());
    auto message = reader.ReadMessage<InputMessage>();
    relay->OnInputs.Raise(message);
  }

  void Run() { _systems->Execute(); }
  void EndStep() {
    // Waiting inputs stay for a later step; the others last for one step only.
    for (InputEntity& input : contexts.input.GetEntities())
      if (!input.isWaiting()) input.Destroy();
  }
  void Step() {
    Run();
    EndStep();
  }

  uint32_t Count(const ecs::Matcher<InputEntity>& matcher) {
    return contexts.input.GetGroup(matcher).Count();
  }

  std::shared_ptr<FakeRelay> relay = std::make_shared<FakeRelay>();
  std::shared_ptr<ServerCheats> cheats;  // set before calling Use
  // The entities are created in the order of these lines, before the constructor body uses them.
  // The context they come from belongs to the base class and exists by then.
  GameEntity& clock = contexts.game.CreateEntity();
  // The players stand at opposite ends, and the ball starts above player 1, its owner, and flies
  // towards player 2.
  GameEntity& one = AddPlayer(1, {0, 0, -10});
  GameEntity& two = AddPlayer(2, {0, 0, 10});
  GameEntity& ball = AddBall(1, {0, 1, -10}, {0, 5, 20});

 private:
  // Declared last and so destroyed first, while the relay and the contexts still exist.
  std::shared_ptr<ecs::Feature> _systems;
};

}  // namespace match::testing
