#pragma once

namespace match {

class GameEntity;
class PopABarrelGameState;

struct PopABarrelEndGameComponent {
  bool GameTimeFinished = false;
  std::function<void(std::shared_ptr<PopABarrelGameState>)> EndMatchCallback;
  int32_t EndMatchTick = 0;
  float EndMatchTimeoutSeconds = 0;

  // True once time is up and the last ball is out of play, or if that takes too long.
  bool MatchFinished(const GameEntity& ball, int32_t currentTick, float unscaledFixedDeltaTime) const;
};

}  // namespace match
