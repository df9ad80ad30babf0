/*
 * Steps complete server matches in this process, without a network, to time single steps, many
 * matches in turn and whole matches, and to count allocations. Match puts a ServerMatch together
 * from the shared content and two player profiles, and connects it to a Server and a Relay that
 * discard what they are sent. The one thing that comes back is the flag Server::ended, which tells
 * a benchmark that its match is over.
 */
#include <benchmark/benchmark.h>

#include "../../engine/core/allocations.h"
#include "engine/core/dispatch_queue.h"
#include "match/assembly/factory/server_match.h"
#include "match/model/contexts.h"
#include "match/netcode/match_relay.h"
#include "match/netcode/messages/packet.h"
#include "match/rules/i_gameplay_match_server.h"
#include "match/rules/match_end.h"
#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/gameplay_content.h"
#include "match/simulation/giants/boss_mode_giant_systems.h"
#include "metagame/model/metagame_config_collection.h"

using namespace match;

namespace {

const ServerMatchContent& Content() {
  // Loaded by the first call and then kept until the program ends, so all matches share one copy.
  // The path is relative: the program must start in the directory that holds "content".
  static const auto content = ServerMatchContent::Load("content");
  return content;
}

// Both a regular end and a cancelled match set ended. Otherwise a loop that waits for the end
// would run forever after a cancellation.
struct Server final : core::Object, IGameplayMatchServer {
  void SendStartGame() override {}
  void UploadReplay(const ReplayOutcome&) override {}
  void SendMatchEnd(MatchEnd) override { ended = true; }
  void SendReplayMatchEnd(const ReplayMatchEndedMessage&) override {}
  void SendMatchCancel() override { ended = true; }
  bool ended = false;
};

struct Relay final : core::Object, IMatchRelay {
  void Send(const Packet&, std::span<const int16_t>) override {}
  void SendToAll(const Packet&) override {}
};

struct Match {
  // With `move`, the players get two neighbouring signature moves. Numbers beyond the last move begin anew.
  explicit Match(bool hasBots, std::optional<size_t> move = std::nullopt) {
    // Parsed anew for each Match, even without bots, so building a Match reads from the disk.
    const ContentReader levels =
        ContentReader(json::ParseFile("content/metagame/bots.json"), "bots.json").At("botsPerSkill");
    ServerMatch::Settings settings;
    settings.Match.PointsToWinGame = 7;
    for (PlayerGameplayProfile* player : {&settings.Match.P1, &settings.Match.P2}) {
      const bool isFirst = player == &settings.Match.P1;
      player->Id = isFirst ? 1 : 2;
      player->Team = isFirst ? Team::A : Team::B;
      player->AttributesWrapper = Content().Gameplay->Presets.Get("average");
      // The bool adds one for P1 only: with move = 4, P1 gets move 5 and P2 gets move 4.
      if (move) player->SignatureMove = {MoveId(*move + isFirst), 0};
      // Without bots, a player keeps the default PlayerId and gets no entry in settings.Bots.
      if (!hasBots) continue;
      player->PlayerId = PlayerGameplayProfile::BotId;
      settings.Bots.emplace_back(player->Id, levels.At("medium")).StrokeConfig->PlayAgainstBot();
    }
    settings.Services.Provide<IGameplayMatchServer>(server);
    settings.Services.Provide<IMatchRelay>(relay);
    match.emplace(Content(), std::move(settings));
  }
  // Walks to the entry in the collection's own order and returns its key. The remainder keeps the
  // index in range: with 30 moves, index 31 gives the second key. An empty collection would divide
  // by zero.
  static const std::string& MoveId(size_t index) {
    const auto& moves = Content().Configs->SignatureMovesConfig->SignatureMoveCollection();
    return std::next(moves.begin(), static_cast<ptrdiff_t>(index % moves.size()))->first;
  }

  // The stubs are declared before match, so they exist when the constructor passes them on, and
  // are destroyed only after the match that uses them.
  const std::shared_ptr<Server> server = std::make_shared<Server>();
  const std::shared_ptr<Relay> relay = std::make_shared<Relay>();
  std::optional<ServerMatch> match;
};

// Two connected players send nothing while the time for the serve runs.
void StepWithoutInputs(benchmark::State& state) {
  constexpr int kWarm = 20, kSteps = 150;
  int64_t allocations = 0;
  // One batch counts as 150 iterations, so the reported time and the average of allocations are
  // for a single step. Each batch starts a new match, which therefore never gets beyond 170 steps,
  // the 20 for warming up included.
  while (state.KeepRunningBatch(kSteps)) {
    state.PauseTiming();
    Match game(false);
    for (int i = 0; i < kWarm; ++i) game.match->Loop().Step();
    const int64_t before = Allocations();
    state.ResumeTiming();
    for (int i = 0; i < kSteps; ++i) game.match->Loop().Step();
    state.PauseTiming();
    allocations += Allocations() - before;
    state.ResumeTiming();
  }
  state.counters["allocations"] = benchmark::Counter(double(allocations), benchmark::Counter::kAvgIterations);
}
BENCHMARK(StepWithoutInputs)->Unit(benchmark::kMicrosecond);

// What the systems for giants add to each step of matches without giants.
void StepWithoutGiant(benchmark::State& state) {
  Match game(true);
  // Brings the match to a state with play under way before the systems are measured on its
  // contexts.
  for (int i = 0; i < 200; ++i) game.match->Loop().Step();
  Contexts& contexts = game.match->Contexts();
  // These are separate instances next to the match's own loop, which stands still from here on. So
  // the time is that of these three systems alone.
  BossModeGiantTargetSystem targets(contexts);
  BossModeGiantDebuffSystem debuffs(contexts);
  BossModeServeHoldSystem hold(contexts);
  for (auto _ : state) {
    targets.Execute();
    debuffs.Execute();
    hold.Execute();
  }
}
BENCHMARK(StepWithoutGiant);

// A server steps its matches in turn. If there are many, each finds that its memory has left the processor's
// caches.
void ManyMatches(benchmark::State& state) {
  std::vector<std::unique_ptr<Match>> games;
  for (int i = 0; i < state.range(0); ++i) {
    // With moves, match i gets the moves i and i + 1, so that the matches differ in what they use.
    // Without them, the profiles name no move.
    games.push_back(std::make_unique<Match>(true, state.range(1) ? std::optional<size_t>(i) : std::nullopt));
    // Spreads the matches over different moments of play, from 100 to 399 steps: match 0 takes 100
    // and match 10 takes 100 + 370 % 300 = 170. Otherwise all would do the same work in the same
    // round.
    for (int step = 0; step < 100 + i * 37 % 300; ++step) games.back()->match->Loop().Step();
  }
  for (auto _ : state) {
    for (const auto& game : games) game->match->Loop().Step();
    // Runs the queue once a round, after all matches have stepped, and within the time.
    core::DispatchQueue::Run();
  }
  state.SetItemsProcessed(state.iterations() * state.range(0));  // steps
}
BENCHMARK(ManyMatches)
    ->ArgNames({"matches", "moves"})
    ->ArgsProduct({{10, 1000}, {false, true}})
    ->Iterations(300)
    ->Unit(benchmark::kMillisecond);

// Bots play a match to seven points, from its first step to its result.
void WholeMatchOfBots(benchmark::State& state) {
  int64_t allocations = 0, steps = 0;
  for (auto _ : state) {
    Match game(true);
    const int64_t before = Allocations();
    // steps goes on counting over all iterations, as the counters below need the sum. Nothing but
    // the flag ends this loop, so a match that neither ends nor is cancelled would hang the
    // benchmark.
    for (; !game.server->ended; ++steps) {
      game.match->Loop().Step();
      core::DispatchQueue::Run();
    }
    allocations += Allocations() - before;
  }
  state.counters["steps"] = benchmark::Counter(double(steps), benchmark::Counter::kAvgIterations);
  // An average over steps and not over matches: 2,000 allocations in two matches of 500 steps each
  // show as 2.
  state.counters["allocations a step"] = double(allocations) / double(steps);
}
BENCHMARK(WholeMatchOfBots)->Unit(benchmark::kMillisecond);

}  // namespace
