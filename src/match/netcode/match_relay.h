#pragma once

#include "engine/core/event.h"

namespace match {

class Packet;
class InputMessage;

// How the match's systems talk to its participants: players and spectators, by their game ids. Implemented by
// the match server, and provided as a service of the match's build.
class IMatchRelay {
 public:
  virtual ~IMatchRelay() = default;

  core::Event<InputMessage&> OnInputs;  // from players, each sender's own inputs only
  core::Event<int16_t> OnResync;        // somebody needs the whole state
  core::Event<int16_t> OnSpectatorJoin, OnSpectatorLeft;

  // Sends to those participants who are connected.
  virtual void Send(const Packet& packet, std::span<const int16_t> gameIds) = 0;
  virtual void SendToAll(const Packet& packet) = 0;
};

}  // namespace match
