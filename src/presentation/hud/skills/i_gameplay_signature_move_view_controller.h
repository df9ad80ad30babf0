#pragma once

namespace presentation {

// The sign of a player's signature move, as the match's systems steer it.
class IGameplaySignatureMoveViewController {
 public:
  virtual ~IGameplaySignatureMoveViewController() = default;
  virtual void DisplaySignatureMove() = 0;
  virtual void HideSignatureMove() = 0;
  virtual void SetStackCount(int32_t amount, float delaySeconds) = 0;
  virtual bool IsSignatureMoveIconActive() const = 0;
};

}  // namespace presentation
