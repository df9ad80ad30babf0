/*
 * Declares the system that applies the requests in ServerCheats. Execute empties the lists of
 * requests step by step through the private methods, while HandicapReach and SlowDown are called
 * from events.
 */
#pragma once

#include "engine/core/event.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/signature_move_type.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
struct GameplayConfig;
struct ServerCheats;

// Applies developers' cheats. An id that no player has changes nothing.
class ServerCheatsHandlerSystem : public ecs::IExecuteSystem {
 public:
  ServerCheatsHandlerSystem(Contexts& contexts, std::shared_ptr<ServerCheats> cheats,
                            std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  void AddSignatureMove(int16_t playerId, SignatureMoveType type);
  void RemoveAllSignatureMoves(int16_t playerId);
  // The first and second id get different powers, so callers must keep the order of the list.
  void StrengthenDecks(const std::vector<int16_t>& players, bool everyone);
  void AddTrigger(int16_t playerId);
  void RemoveTrigger(int16_t playerId);
  void ShrinkMaxStack(int16_t playerId);
  void HandicapReach(int16_t playerId);
  void SlowDown(float factor);

  Contexts& _contexts;
  const std::shared_ptr<ServerCheats> _cheats;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameStateEntity> _startGame;
  // Must stay below _cheats: members are initialised in the order of declaration, and these
  // subscribe to its events.
  const core::Connection _onHandicapReach, _onSlowdown;
};

}  // namespace match
