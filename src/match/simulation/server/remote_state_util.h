#pragma once

#include "match/model/components/game_state_remote_state_component.h"

namespace match {

class GameStateEntity;

namespace RemoteStateUtil {

// The game state as clients and replays get it.
GameStateRemoteStateComponent CreateGameStateRemoteState(const GameStateEntity& entity);

}  // namespace RemoteStateUtil
}  // namespace match
