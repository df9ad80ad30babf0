#pragma once

#include "engine/core/event.h"

namespace match {

class Packet;
class InputMessage;

// The match server as the match's systems see it when they talk to its participants: players and spectators,
// by their game ids. A service of the match's build.
class IMatchRelay {
 public:
  virtual ~IMatchRelay() = default;

  core::Event<InputMessage&> OnInputs;  // from players, each sender's own inputs only
  core::Event<int16_t> OnResync;        // somebody needs the whole state
  core::Event<int16_t> OnSpectatorJoin, OnSpectatorLeft;

  // To those of the participants who are connected.
  virtual void Send(const Packet& packet, std::span<const int16_t> gameIds) = 0;
  virtual void SendToAll(const Packet& packet) = 0;
};

}  // namespace match
