#pragma once

#include "match/model/input_kinds.h"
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

template <class Kind>
using MessageOf =
    std::conditional_t<Kind::Scope == InputScope::Rally,
                       RallyIdentifiedInputMessage<typename Kind::Component>, typename Kind::Component>;

// One input of any kind as it travels.
using InputPayload = VariantOfInputKinds<MessageOf>;

inline InputMessageType TypeOf(const InputPayload& input) {
  return static_cast<InputMessageType>(input.index());
}

// What a player did in one step.
class InputMessage final : public IGameplayMessage {
 public:
  static constexpr int32_t MaxInputs = 32;  // a message with more throws PacketError

  InputMessage() = default;
  explicit InputMessage(std::vector<InputPayload> inputs) : Inputs(std::move(inputs)) {}

  std::vector<InputPayload> Inputs;

  void Serialize(INetworkWriter& writer) const override;
  void Deserialize(INetworkReader& reader) override;  // an unknown kind reads as InvalidInput
};

}  // namespace match
