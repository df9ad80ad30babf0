#pragma once

#include "engine/core/event.h"

namespace match {

class InputMessage;

// The server of a minigame, as the game sees it: it tells what its player does, and passes on how the game
// stands.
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
