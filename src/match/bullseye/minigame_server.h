#pragma once

#include "engine/core/event.h"

namespace match {

class InputMessage;

// A minigame's view of its server: events that report what the player does, and methods that send the player
// the state of the game.
class IMinigameServer {
 public:
  core::Event<> OnJoinMatch, OnReadyForMatch;
  core::Event<const InputMessage&> OnInput;
  core::Event<> OnDisconnectionTimeout;  // the player has been away for too long

  virtual ~IMinigameServer() = default;
  virtual void SendJoined() = 0;
  virtual void SendStateChangeGameState(int32_t turn, int32_t score, int32_t ballsLeft) = 0;
  virtual void SendGameEnd(int32_t score, bool forceEndMatch) = 0;
};

}  // namespace match
