#pragma once

#include "match/model/components/booster_input_component.h"
#include "match/model/components/emoji_input_component.h"
#include "match/model/components/forfeit_input_component.h"
#include "match/model/components/move_input_component.h"
#include "match/model/components/no_stroke_input_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/throw_input_component.h"
#include "match/model/components/time_to_opponent_strike_input_component.h"
#include "match/netcode/messages/input_message_type.h"
#include "match/netcode/messages/message_fields.h"

namespace match {

// An input that only counts in the rally in which it was made.
template <std::derived_from<IGameplayMessage> T>
struct RallyIdentifiedInputMessage final : IGameplayMessage {
  RallyIdentifiedInputMessage() = default;
  RallyIdentifiedInputMessage(int32_t rally, T input) : Rally(rally), Input(std::move(input)) {}

  int32_t Rally = 0;
  T Input;
  MESSAGE_FIELDS(Rally, Input)
};

// One input of any kind. The alternatives stand in the order of InputMessageType, the last one being none.
using InputPayload = std::variant<
    RallyIdentifiedInputMessage<BoosterInputComponent>, EmojiInputComponent, ForfeitInputComponent,
    RallyIdentifiedInputMessage<StrokeInputComponent>, RallyIdentifiedInputMessage<MoveInputComponent>,
    RallyIdentifiedInputMessage<ThrowInputComponent>, RallyIdentifiedInputMessage<ReceiveBallInputComponent>,
    RallyIdentifiedInputMessage<TimeToOpponentStrikeInputComponent>,
    RallyIdentifiedInputMessage<NoStrokeInputComponent>, std::monostate>;

inline InputMessageType TypeOf(const InputPayload& input) {
  return static_cast<InputMessageType>(input.index());
}

// What a player did in one step.
class InputMessage final : public IGameplayMessage {
 public:
  static constexpr int32_t MaxInputs = 32;  // more in one message is a PacketError

  InputMessage() = default;
  explicit InputMessage(std::vector<InputPayload> inputs) : Inputs(std::move(inputs)) {}

  std::vector<InputPayload> Inputs;

  void Serialize(INetworkWriter& writer) const override;
  void Deserialize(INetworkReader& reader) override;  // an unknown kind reads as InvalidInput
};

}  // namespace match
