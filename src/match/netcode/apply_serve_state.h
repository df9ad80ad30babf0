#pragma once

namespace match {

class GameStateEntity;
struct GameStateRemoteStateComponent;

// Takes over from a record whether a serve is under way, and the time that is left for it.
void ApplyServeState(GameStateEntity& entity, const GameStateRemoteStateComponent& gameState);

}  // namespace match
