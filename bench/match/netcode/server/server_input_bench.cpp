/*
 * Times the way of inputs through the server's systems and counts allocations for each input
 * message or acknowledgement. A NetcodeMatch runs only the systems named in its constructor, so
 * each benchmark covers one part of the way, and one Step handles what was added before it.
 */
#include <benchmark/benchmark.h>

#include "../../../engine/core/allocations.h"
#include "match/model/replay_context.h"
#include "match/netcode/server/netcode_match.h"

using namespace match;
using namespace match::testing;

namespace {

void Count(benchmark::State& state, int64_t allocations) {
  state.counters["allocations"] = benchmark::Counter(double(allocations), benchmark::Counter::kAvgIterations);
}

// A client's message with a move and a time, from its arrival to its approval.
void ReceiveAndRelease(benchmark::State& state) {
  NetcodeMatch match{"ServerInputHandlerSystem", "InputServerSystem"};
  const int64_t before = Allocations();
  for (auto _ : state) {
    match.Receive({In(4, MoveInputComponent(45, 1, {1, 0, -9})),
                   In(4, TimeToOpponentStrikeInputComponent(45, 1, 0.5f))});
    match.Step();
    // Keeps the replay from growing with the number of iterations. The reset is timed too, but its
    // cost is spread over many messages.
    if (match.contexts.replay.Count() > 1000) match.contexts.replay.Reset();
  }
  Count(state, Allocations() - before);
}
BENCHMARK(ReceiveAndRelease);

// Acknowledges an input and sends it to both players.
void AcknowledgeAndSend(benchmark::State& state) {
  NetcodeMatch match{"InputAckSystem", "ServerSerializerSystems", "StateCleanupSystem"};
  const int64_t before = Allocations();
  for (auto _ : state) {
    InputEntity& input = match.contexts.input.CreateEntity();
    input.AddPreMoveInput({45, 1, {}});
    // Set by hand, because the systems chosen here don't include the one that handles arriving
    // inputs.
    input.isApproved(true);
    match.Step();
    // The relay keeps what it was sent. Without this, the list would grow with each iteration.
    match.relay->Sent.clear();
  }
  Count(state, Allocations() - before);
}
BENCHMARK(AcknowledgeAndSend);

}  // namespace
