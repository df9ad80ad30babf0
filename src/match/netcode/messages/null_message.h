#pragma once

#include "match/netcode/messages/gameplay_message.h"

namespace match {

// For messages that consist of their code alone. Anything that follows is ignored.
struct NullMessage final : IGameplayMessage {
  void Serialize(INetworkWriter&) const override {}
  void Deserialize(INetworkReader&) override {}
};

}  // namespace match
