#pragma once

#include "match/netcode/messages/message_fields.h"

namespace match {

enum class Team : int32_t;

// How a replayed match ended. Both maps have the same teams.
struct ReplayMatchEndedMessage final : IGameplayMessage {
  core::OrderedMap<Team, int32_t> scores;  // travel as 16 bits
  core::OrderedMap<Team, bool> forfeited;

  void Serialize(INetworkWriter& writer) const override;
  void Deserialize(INetworkReader& reader) override;
};

}  // namespace match
