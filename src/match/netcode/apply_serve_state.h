#pragma once

namespace match {

class GameStateEntity;
struct GameStateRemoteStateComponent;

// Copies from `gameState` whether a serve is under way, and the time that is left for it.
void ApplyServeState(GameStateEntity& entity, const GameStateRemoteStateComponent& gameState);

}  // namespace match
