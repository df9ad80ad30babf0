#pragma once

#include "match/netcode/messages/gameplay_message.h"

namespace match {

// The code says it all. Whatever follows it is ignored.
struct NullMessage final : IGameplayMessage {
  void Serialize(INetworkWriter&) const override {}
  void Deserialize(INetworkReader&) override {}
};

}  // namespace match
