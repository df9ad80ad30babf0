/*
 * Follows the warnings about a lagging player from the first message to the recovery. The test
 * sets the remaining ticks by hand, since no system that counts them down is running, and reads
 * the messages from the fake relay.
 */
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/netcode/messages/latency_level_message.h"
#include "match/netcode/server/netcode_match.h"

using namespace match;
using namespace match::testing;

// Players have 14 ticks to send where they will receive the ball. With 4 ticks left, they count as lagging.
TEST(LatencyCheck, AnnouncesALaggingPlayerOnceAndTheirRecoveryAfterTwoTimelyInputs) {
  NetcodeMatch match{"LatencyCheckSystem"};
  TimeoutEntity& timeout = match.contexts.timeout.CreateEntity();
  timeout.AddReceivePositionTimeout(1, Team::B, 14);
  timeout.AddFixedTimer(14);
  // Empties the relay's list while reading it, so each call reports only what was sent since the
  // one before.
  const auto announced = [&]() -> std::string {
    std::string text;
    for (const auto& [recipient, packet] : std::exchange(match.relay->Sent, {})) {
      ByteReader reader(packet.Body());
      const auto message = reader.ReadMessage<LatencyLevelMessage>();
      text +=
          std::string(core::Name(message.Latency)) + " of " + std::to_string(message.LaggedPlayerId) + " ";
    }
    return text;
  };
  // The input is already approved, as InputServerSystem isn't there to do it. The step removes it
  // again.
  const auto receive = [&](int32_t player) {
    InputEntity& input = match.contexts.input.CreateEntity();
    input.AddPreReceiveBallInput({45, player, 1});
    input.AddReceivedInputServerTimestamp(50);
    input.isApproved(true);
    match.Step();
  };

  timeout.ReplaceFixedTimer(5);
  match.Step();
  EXPECT_EQ(announced(), "");
  timeout.ReplaceFixedTimer(4);
  match.Step();
  // The second step finds the same 4 ticks and must not repeat the message.
  match.Step();
  EXPECT_EQ(announced(), "HighLatency of 2 ");

  timeout.ReplaceFixedTimer(10);
  // An input of player 1 doesn't help player 2, whose own first timely input isn't enough either.
  receive(1);
  receive(2);
  EXPECT_EQ(announced(), "");
  receive(2);
  EXPECT_EQ(announced(), "LowLatency of 2 ");
  receive(2);
  // Even a single remaining tick brings no second warning for a player who has recovered.
  timeout.ReplaceFixedTimer(1);
  match.Step();
  EXPECT_EQ(announced(), "");
}
