/*
 * Plays an online match in one process: a real ServerMatch, two OnlineClients that run the
 * client's fixed-step systems without a view, and Lines that delay the packets between them.
 * OnlineMatch::Play repeats Step, in which the server moves first and each client then receives,
 * plays and sends, so its inputs reach the server's relay for a later step. Server and clients
 * share one HistoryKeeper. Corrections collects where a client's prediction was replaced;
 * Mispredictions leaves out the ticks that the client played before it could know of a decision,
 * and explains wrong player states from the history.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/core/random.h"
#include "match/assembly/factory/client_systems.h"
#include "match/assembly/factory/match_world.h"
#include "match/assembly/factory/recorded_match.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/history_keeper_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/score_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/history_context.h"
#include "match/model/remote_state_context.h"
#include "match/netcode/client/fake_game_client.h"
#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/netcode/history_keeper.h"
#include "match/netcode/input_message.h"
#include "match/netcode/netcode_systems.h"
#include "match/netcode/server/server_cheats.h"
#include "match/rules/rules_systems.h"
#include "match/serializer/entity_network_serializer.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/receive/entity_copy_handler.h"
#include "match/simulation/receive/receive_strategy_wrapper.h"
#include "match/simulation/simulation_systems.h"
#include "match/simulation/systems/simulation_features.h"
#include "match/simulation/trajectory/world_constants.h"

namespace match::testing {

// All times are in steps of the match.
struct NetworkQuality {
  // Jitter adds between 0 and Jitter steps to the delay. Each loss adds two steps, and the draw
  // repeats for the resent packet, so LossPercent has to stay below 100 or Send doesn't return.
  int32_t Delay = 0, Jitter = 0, LossPercent = 0;
  int32_t LongestHang = 0;  // now and then, a player's device hangs for up to so long
  int32_t Gap = 0;          // every ten seconds, nothing arrives for so long
  // The first player leaves the match, joins it again and goes on playing once it is loaded.
  struct Absence {
    // The first client doesn't step from Left up to, but not including, Loaded, while its
    // transport still takes in packets; at Back the server is asked for a resync. Zeros mean no
    // absence.
    int32_t Left = 0, Back = 0, Loaded = 0;
  } Absence;
};

// One direction of a connection. Like the real transport, it resends lost packets and keeps the order.
// Everything sent in the same step travels together.
class Line {
 public:
  Line(const NetworkQuality& quality, int32_t seed) : _quality(quality), _random(seed) {}

  void Send(const Packet& packet, int32_t now) {
    constexpr int32_t kResendAfter = 2, kGapEvery = 200;
    // Only the first packet of a step draws an arrival; the others share it. The start value of -1
    // lets step 0 count as new.
    if (std::exchange(_latestDeparture, now) != now) {
      int32_t arrival = now + _quality.Delay + _random.Next() % (_quality.Jitter + 1);
      while (_random.Next() % 100 < _quality.LossPercent) arrival += kResendAfter;
      // An arrival inside a gap moves to its end: with a Gap of 30, 410 % 200 = 10 lies inside,
      // and 410 + 30 - 10 gives 430.
      if (arrival % kGapEvery < _quality.Gap) arrival += _quality.Gap - arrival % kGapEvery;
      // A packet that drew a short delay must not overtake an earlier one. Receive relies on this
      // order when it stops at the first packet that isn't due.
      _latestArrival = std::max(_latestArrival, arrival);
    }
    _packets.emplace_back(_latestArrival, packet);
  }
  std::vector<Packet> Receive(int32_t now) {
    std::vector<Packet> arrived;
    for (; !_packets.empty() && _packets.front().first <= now; _packets.pop_front())
      arrived.push_back(std::move(_packets.front().second));
    return arrived;
  }

 private:
  const NetworkQuality _quality;
  core::SeededRandom _random;
  int32_t _latestDeparture = -1, _latestArrival = 0;
  std::deque<std::pair<int32_t, Packet>> _packets;
};

// Records where the server's state replaced a client's prediction. States that the client doesn't predict,
// such as the opponent's, aren't corrections.
struct Corrections final : IGameplayAnalytics {
  struct Correction {
    std::string What;
    int32_t Tick;
    std::string Why;
  };

  void BallStateOverrideEvent(int32_t, int32_t remoteTick, int32_t, const std::string& why) override {
    // Relies on the exact wording of the reason; if the client's text changed, unpredicted states
    // would be listed as corrections.
    if (why != "Tick not found") list.push_back({"ball", remoteTick, why});
  }
  void PlayerStateOverrideEvent(int32_t, int32_t remoteTick, int32_t, const std::string& why) override {
    if (why != "Tick not found") list.push_back({"player", remoteTick, why});
  }
  void ReportMoreThanTwoPlayersInMatch(int32_t) override { ADD_FAILURE(); }
  void SetTimeScaleMonitoringResults(float, float, float) override {}

  std::vector<Correction> list;
};

inline std::string ScoreOf(Contexts& contexts) {
  const ScoreComponent& score = contexts.gameState.GetGroup(GameStateMatcher::Score).Single().score();
  return std::to_string(score.ScoreTeamA) + ":" + std::to_string(score.ScoreTeamB);
}
inline bool HasEnded(Contexts& contexts) {
  return !contexts.gameState.GetGroup(GameStateMatcher::EndGame).IsEmpty();
}

inline const GameEntity& PlayerIn(Contexts& contexts, int32_t id) {
  return contexts.game.GetEntitiesWithPlayer(id).Single();
}

// A player's client without anything visible.
struct OnlineClient {
  // `control` provides the source of the player's inputs.
  OnlineClient(const MatchData& data, int32_t playerId,
               const std::function<void(OnlineClient&, core::Services&)>& control, bool isOfDeveloper)
      : id(playerId), match(data), contexts(match.TimeScale, match.Seed) {
    transport->connected = true;
    const GameplayRemoteConfig remoteConfig = GameplayRemoteConfig::Online();
    RegisterClientFeatures(registry);
    RegisterSimulationFeatures(registry);
    RegisterSimulationSystems(registry);
    RegisterRulesSystems(registry);
    RegisterNetcodeSystems(registry);
    const auto config =
        std::make_shared<GameplayConfig>(MatchContent().Gameplay, remoteConfig, TerrainType::Hard,
                                         IntermissionParameters::Standard(remoteConfig.FixedDeltaTime));
    config->BoostersConfig = MatchContent().Configs->BoostersConfig;
    MatchBuild build{.Contexts = contexts,
                     .Config = config,
                     .RemoteConfig = std::make_shared<GameplayRemoteConfig>(remoteConfig),
                     .EntityCopy = std::make_shared<EntityCopyHandler>(),
                     .SignatureMovesMayChange = isOfDeveloper};
    build.Services.Provide(std::make_shared<GameplayClient>(ConnectionInfo(), transport));
    build.Services.Provide<IGameplayAnalytics>(corrections);
    // Called before the systems are made, since they are built from these services. At this time
    // `systems` is still null and the players' entities don't exist, so `control` may keep the
    // client but not use Player() yet.
    control(*this, build.Services);

    const auto rules = CreateOnlineRules(match, build.Config->Court);
    CreateGameStateEntity(match, rules, build);
    contexts.gameState.CreateEntity().isLocalGameState(true);
    // Precedes the loop, which creates the players from this match's profiles.
    SetGameplayProfileInitialPositions(match, *rules);
    for (const PlayerGameplayProfile* profile : match.Profiles()) {
      GameEntity& player = CreateBasePlayer(*profile, match, *MatchContent().Configs, build);
      const bool isOwn = profile->Id == id;
      player.isAutomaticWalker(true);
      player.isLocal(isOwn);
      player.isLocalPlayer(isOwn);
      player.isSwipeTime(isOwn);
      player.isRemote(!isOwn);
    }
    CreateBall(build);
    // Goes into `build` before MakeFeature, which hands `build` to the systems.
    build.ReceiveStrategy = ReceiveStrategyWrapper::Create(registry, build);
    systems = registry.MakeFeature("", ClientSystemListsOf(ClientMatchKind::Tour).Fixed, build);
  }

  const GameEntity& Player() { return PlayerIn(contexts, id); }
  void Step() {
    // Clears what the previous step left, not this one's, so AfterStep and the tests can still see
    // what Execute produced.
    systems->Cleanup();
    systems->Execute();
  }

  const int32_t id;
  // Declared ahead of `contexts`, whose initialiser reads TimeScale and Seed from this copy.
  MatchData match;
  RudaraContexts contexts;
  SystemRegistry registry;
  std::shared_ptr<FakeGameClient> transport = std::make_shared<FakeGameClient>();
  std::shared_ptr<Corrections> corrections = std::make_shared<Corrections>();
  std::shared_ptr<ecs::Feature> systems;
  std::set<int32_t> unaware;  // ticks that were played before news from the server arrived
};

// The match server and both players' clients, with a simulated network between them.
class OnlineMatch {
 public:
  // With cheats, the server is a development one.
  OnlineMatch(const MatchData& match, const NetworkQuality& quality,
              const std::function<void(OnlineClient&, core::Services&)>& control,
              const std::shared_ptr<ServerCheats>& cheats = nullptr)
      : _server(MatchContent(), ServerSettings(match, cheats)),
        _longestHang(quality.LongestHang),
        _absence(quality.Absence),
        _ends{{{{match, 1, control, cheats != nullptr},
                {quality, 1},
                {quality, 2},
                core::SeededRandom(match.Seed)},
               {{match, 2, control, cheats != nullptr},
                {quality, 3},
                {quality, 4},
                core::SeededRandom(~match.Seed)}}} {
    // Needs the players to exist, as it marks those found now. The server keeps both players'
    // history, a client that of entities marked as local.
    KeepHistory(_server.Contexts(), GameMatcher::Player);
    for (End& end : _ends) KeepHistory(end.client.contexts, GameMatcher::Local);
  }

  ServerMatch& Server() { return _server; }
  OnlineClient& Client(size_t index) { return _ends[index].client; }
  const ReplayOutcome& Outcome() const { return _listener->outcome; }

  std::function<void(OnlineClient&)> AfterStep;  // called after each step of a client
  // Inputs for which this returns true never reach the server.
  std::function<bool(const InputPayload& input)> Swallows;

  // Plays until the server and both clients know the result.
  void Play() {
    for (int32_t now = 0; now < 20'000; ++now) {
      Step(now);
      // The news of the end needs time to travel, so the server may be done some steps ahead of
      // the clients.
      if (HasEnded(_server.Contexts()) && HasEnded(Client(0).contexts) && HasEnded(Client(1).contexts))
        return;
    }
    ADD_FAILURE() << "the match hasn't ended";
  }

  using Strokes = std::set<std::pair<int32_t, int32_t>>;  // player and tick of each stroke
  const Strokes& StrokesMade() const { return _made; }
  Strokes StrokesRefused() {
    // Starts from all strokes that reached the server and removes those its replay contains. With
    // (1, 40) and (2, 75) sent and only the first in the replay, (2, 75) remains. Swallowed
    // strokes aren't in _made, so they don't count as refused.
    Strokes refused = _made;
    const Replay replay =
        ExtractReplay(_server.Contexts(), _server.Match(), GameplayRemoteConfig::Online(), Outcome());
    for (const Replay::Input& input : replay.Inputs)
      if (const auto* stroke = std::get_if<StrokeInputComponent>(&input.message))
        refused.erase({stroke->OwnerId, stroke->SimulationTick});
    return refused;
  }

  // Lists a client's wrong predictions and their reasons, except at ticks where it couldn't know yet of a new
  // rally or score.
  std::string Mispredictions(const OnlineClient& client) const {
    std::string text;
    for (const auto& [what, tick, why] : client.corrections->list) {
      if (client.unaware.contains(tick)) continue;
      text += what + " at tick " + std::to_string(tick) + ": " + why + "\n";
      if (what == "player") text += Differences(client.id, tick) + "\n";
    }
    return text;
  }

 private:
  struct End {
    OnlineClient client;
    Line down, up;
    // Decides when the device hangs. It is seeded with the match's seed for one player and its
    // complement for the other, so the two hang at different times, yet the same match repeats
    // them.
    core::SeededRandom random;
    int32_t hangsUntil = 0;
    // The player's tick on the server when the rules last decided something.
    std::optional<int32_t> newsSince;
  };

  // Runs while _server is being initialised, so it may use only members declared ahead of it, such
  // as _listener and _relay.
  ServerMatch::Settings ServerSettings(const MatchData& match, const std::shared_ptr<ServerCheats>& cheats) {
    ServerMatch::Settings settings{.Match = match, .RemoteConfig = GameplayRemoteConfig::Online()};
    settings.Services.Provide<IGameplayMatchServer>(_listener);
    settings.Services.Provide<IMatchRelay>(_relay);
    settings.Services.Provide(cheats);
    settings.Services.Provide(std::make_shared<ReplayCapture>(ReplayCapture{.Snapshots = true}));
    return settings;
  }

  void KeepHistory(Contexts& contexts, ecs::Holding<GameEntity> players) {
    contexts.game.CreateEntity().AddHistoryKeeper(_history);
    for (GameEntity& player : contexts.game.GetGroup(players)) player.isHistoryKeep(true);
  }

  void Step(int32_t now) {
    // Compared with the state after the server's step, to notice when the rules decided something
    // in it.
    const auto decided = RulesOf(_server.Contexts());
    if (_absence.Back && now == _absence.Back) _relay->OnResync.Raise(1);
    _server.Loop().Step();
    const bool isNew = RulesOf(_server.Contexts()) != decided;
    for (End& end : _ends) {
      OnlineClient& client = end.client;
      if (isNew) {
        const int32_t tick = PlayerIn(_server.Contexts(), client.id).clock().Tick;
        // News that the client hasn't caught up with may pile up; the earliest tick counts. With
        // 100 waiting and more news at 110, it stays 100.
        end.newsSince = std::min(tick, end.newsSince.value_or(tick));
      }
      for (const Packet& packet : std::exchange(_relay->toPlayers[client.id], {})) end.down.Send(packet, now);
      // Handed over even while the device hangs; only the client's own step is left out then.
      for (const Packet& packet : end.down.Receive(now)) client.transport->Receive(packet);
      if (!Hangs(end, now)) Play(end);
      for (const Packet& packet : std::exchange(client.transport->sent, {})) end.up.Send(packet, now);
      for (const Packet& packet : end.up.Receive(now)) {
        ByteReader body(packet.Body());
        auto inputs = body.ReadMessage<InputMessage>();
        if (Swallows) std::erase_if(inputs.Inputs, Swallows);
        for (const InputPayload& input : inputs.Inputs)
          if (const auto* stroke = std::get_if<size_t(InputMessageType::StrokeInput)>(&input))
            _made.emplace(stroke->Input.OwnerId, stroke->Input.SimulationTick);
        _relay->OnInputs(inputs);
      }
    }
  }

  void Play(End& end) {
    OnlineClient& client = end.client;
    // The ticks from the news up to this one were played without it: news from tick 100 that the
    // client takes in at 106 puts 100 to 106 into `unaware`. The clock is read ahead of the step,
    // which may already know the news.
    const int32_t before = client.Player().clock().Tick;
    client.Step();
    if (AfterStep) AfterStep(client);
    // Until the client's rules agree with the server's, the news is still on its way and newsSince
    // stays.
    if (!end.newsSince || RulesOf(client.contexts) != RulesOf(_server.Contexts())) return;
    for (int32_t tick = *end.newsSince; tick <= before; ++tick) client.unaware.insert(tick);
    end.newsSince.reset();
  }

  bool Hangs(End& end, int32_t now) const {
    if (end.client.id == 1 && now >= _absence.Left && now < _absence.Loaded) return true;
    // A new hang is drawn only after the last has ended, with a chance of 1 in 60 per step. With
    // _longestHang 10, a draw of 3 at step 500 gives 504, so steps 500 to 503 are missed. The test
    // for > 0 also keeps the modulo from dividing by zero.
    if (_longestHang > 0 && now >= end.hangsUntil && end.random.Next() % 60 == 0)
      end.hangsUntil = now + 1 + end.random.Next() % _longestHang;
    return now < end.hangsUntil;
  }

  // Returns the part of the rules' state that moves players, whatever they do.
  static std::tuple<int32_t, bool, bool, std::string> RulesOf(Contexts& contexts) {
    const GameStateEntity& state = contexts.gameState.GetGroup(GameStateMatcher::GameState).Single();
    // A first serve and a retried one count alike, so a change from one to the other isn't news by
    // itself.
    const bool isServeDue = state.hasStartRally() || state.hasRetryServe();
    return {state.rallyCounter().Rally, state.isIntermission(), isServeDue, ScoreOf(contexts)};
  }

  std::string Differences(int32_t playerId, int32_t tick) const {
    try {
      ByteReader predicted = _history->GetClientEntityReader(playerId, tick),
                 decided = _history->GetServerEntityReader(playerId, tick);
      // LogDiscrepancies is given a history entry and a remote state, so the client's data goes
      // through a game entity into such an entry. Contexts of their own keep this apart from the
      // running match.
      RudaraContexts contexts(1, 1);
      RemoteStateEntity &client = contexts.remoteState.CreateEntity(),
                        &server = contexts.remoteState.CreateEntity();
      EntityNetworkSerializer::Deserialize(client, predicted, WorldConstants());
      EntityNetworkSerializer::Deserialize(server, decided, WorldConstants());
      GameEntity& player = contexts.game.CreateEntity();
      EntityNetworkSerializer::Overwrite(player, client);
      HistoryEntity& entry = contexts.history.CreateEntity();
      EntityNetworkSerializer::Overwrite(entry, player);
      return EntityNetworkSerializer::LogDiscrepancies(entry, server);
    } catch (const std::out_of_range&) {  // the tick is missing on one side
      return "";
    }
  }

  const std::shared_ptr<MatchEndListener> _listener = std::make_shared<MatchEndListener>();
  const std::shared_ptr<MatchRelay> _relay = std::make_shared<MatchRelay>();
  const std::shared_ptr<HistoryKeeper> _history = std::make_shared<HistoryKeeper>();
  ServerMatch _server;
  Strokes _made;
  const int32_t _longestHang;
  const struct NetworkQuality::Absence _absence;
  std::array<End, 2> _ends;
};

}  // namespace match::testing
