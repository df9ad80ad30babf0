#include "match/netcode/input_message.h"

namespace match {
namespace {

// Creates an empty payload of this kind.
template <size_t... Index>
InputPayload MakePayload(int32_t type, std::index_sequence<Index...>) {
  InputPayload payload(std::in_place_type<std::monostate>);
  ((type == static_cast<int32_t>(Index) && (payload.emplace<Index>(), true)) || ...);
  return payload;
}

template <class Input, class Action>
void IfThere(Input& input, Action action) {
  if constexpr (!std::is_same_v<std::remove_const_t<Input>, std::monostate>) action(input);
}

}  // namespace

void InputMessage::Serialize(INetworkWriter& writer) const {
  writer.Write(static_cast<int32_t>(Inputs.size()));
  for (const InputPayload& payload : Inputs) {
    writer.Write(static_cast<int32_t>(TypeOf(payload)));
    std::visit([&](const auto& input) { IfThere(input, [&](const auto& body) { writer.Write(body); }); },
               payload);
  }
}

void InputMessage::Deserialize(INetworkReader& reader) {
  Inputs.clear();
  const int32_t count = reader.ReadInt32();
  if (count > MaxInputs) throw PacketError(std::to_string(count) + " inputs in one message");
  for (int32_t i = 0; i < count; ++i) {
    constexpr auto kinds = std::make_index_sequence<std::variant_size_v<InputPayload>>();
    InputPayload& payload = Inputs.emplace_back(MakePayload(reader.ReadInt32(), kinds));
    std::visit([&](auto& input) { IfThere(input, [&](auto& body) { body.Deserialize(reader); }); }, payload);
  }
}

}  // namespace match
