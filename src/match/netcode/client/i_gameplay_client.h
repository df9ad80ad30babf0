#pragma once

namespace match {

class InputMessage;

// What a minigame tells its server.
class IGameplayClient {
 public:
  virtual ~IGameplayClient() = default;
  virtual void SendReadyForMatch() = 0;
  virtual void SendInputs(const InputMessage& inputs) = 0;
};

}  // namespace match
