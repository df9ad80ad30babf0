/*
 * Examines one input before the server keeps it, and names the first fault found. FindFault
 * unpacks the variant, takes the inner input out of messages that carry a rally, and hands it to
 * FindFaultIn. That template runs the checks common to the kinds first and then those for the
 * fields which a kind has. The results are string literals, so callers may keep the pointer; they
 * are worded to complete a sentence that begins with "it is".
 */
#include "match/netcode/server/received_input_check.h"

#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"

namespace match {

namespace {

constexpr size_t kLongestId = 128;
constexpr uint32_t kMaxPendingInputs = 256;  // of one player
constexpr int64_t kMaxTicksAhead = 100;      // the server simulates the player up to an input's tick
constexpr float kLongestSwipe = 1e5f;        // longer than any screen, but the ball's flight stays finite
constexpr float kOffGround = 0.1f;           // in metres; honest moves are off by millionths

bool AreFinite(std::initializer_list<float> values) {
  return std::ranges::all_of(values, [](float value) { return std::isfinite(value); });
}
bool IsFinite(const StrokeInputComponent& stroke) {
  return core::IsFinite(stroke.InitialVelocity) && core::IsFinite(stroke.TargetPosition) &&
         core::IsFinite(stroke.SwipeDirection) &&
         AreFinite({stroke.SwipeNormalizedSpeed, stroke.SwipeLength, stroke.SwipeSpeed, stroke.TimeToLand,
                    stroke.TimeToLandWithoutPowerDump, stroke.MinTimeToLand});
}

template <class Input>
const char* FindFaultIn(const Input& input, Contexts& contexts, int64_t latestTick) {
  // The order decides which fault is reported when there are several.
  if (contexts.game.GetEntitiesWithPlayer(input.OwnerId).IsEmpty()) return "nobody's";
  // With a latest tick of 500, tick 600 passes and 601 is refused. The sum is made in 64 bits, so
  // it does not overflow near the end of the 32-bit range.
  if (input.SimulationTick > latestTick + kMaxTicksAhead) return "from the future";
  // Counts what is already stored, so the 256th input still passes and the next one is refused.
  // Inputs taken earlier from the same message count too.
  if (contexts.input.GetEntitiesWithOwner(input.OwnerId).Count() >= kMaxPendingInputs) return "too many";
  // Kinds without the field skip the check at compile time, so a new kind with a BallId is covered
  // without a change here.
  if constexpr (requires { input.BallId; })
    if (contexts.game.GetEntitiesWithBall(input.BallId).IsEmpty()) return "without a ball";
  if constexpr (requires { input.EmojiId; })
    if (input.EmojiId.size() > kLongestId) return "too long an id";
  if constexpr (requires { input.BoosterId; })
    if (input.BoosterId.size() > kLongestId) return "too long an id";
  if constexpr (requires { input.SwipeLength; })
    if (std::abs(input.SwipeLength) > kLongestSwipe) return "too long a swipe";
  if constexpr (std::same_as<Input, MoveInputComponent>)
    if (std::abs(input.Position.y) > kOffGround) return "above or below the ground";
  // Kinds without floats keep true. The limits above do not catch NaN, because comparisons with it
  // are false, so this check is needed as well.
  bool isFinite = true;
  if constexpr (std::same_as<Input, StrokeInputComponent>) isFinite = IsFinite(input);
  if constexpr (std::same_as<Input, MoveInputComponent>) isFinite = core::IsFinite(input.Position);
  if constexpr (std::same_as<Input, TimeToOpponentStrikeInputComponent>)
    isFinite = std::isfinite(input.Value);
  return isFinite ? nullptr : "not finite";
}

}  // namespace

const char* FindFault(const InputPayload& payload, Contexts& contexts, int64_t latestTick) {
  return std::visit(
      [&]<class Message>(const Message& message) {
        // Must be the first case: monostate has no OwnerId, so FindFaultIn would not compile for
        // it.
        if constexpr (std::same_as<Message, std::monostate>)
          return "of no known kind";
        else if constexpr (requires { message.Rally; })
          return FindFaultIn(message.Input, contexts, latestTick);
        else
          return FindFaultIn(message, contexts, latestTick);
      },
      payload);
}

}  // namespace match
