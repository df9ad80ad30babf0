#pragma once

#include "engine/core/event.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/netcode/server/latest_tick.h"
#include "platform/modules/enrichers.h"

namespace match {

class Contexts;
class GameStateEntity;
class IMatchRelay;
class InputEntity;
class InputMessage;

// Keeps what players send until it is their turn: one tick's inputs of a player in each step, however far
// ahead they lie. Inputs that came too late are answered with the player's state.
class ServerInputHandlerSystem : public ecs::IExecuteSystem {
 public:
  ServerInputHandlerSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay,
                           const ServerInputConfig& config);
  void Execute() override;

  // Between two steps. Nothing in a message can fail.
  void CreateInputs(const InputMessage& message);
  void CreatePlayerStateResync(int16_t playerId);

 private:
  struct Kind;
  static const Kind kKinds[];

  template <class Input>
  void Receive(const Kind& kind, const Input& input, std::optional<int32_t> rally);
  void Release(const GameEntity& player);
  void Discard(InputEntity& late, const GameEntity& player);
  void Warn(std::string_view text, logging::Values values) const;

  Contexts& _contexts;
  const LatestTick _latestTick;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameStateEntity> _runningGame;
  const platform::FieldEnricher _matchId;
  const core::Connection _onInputs, _onResync;
};

}  // namespace match
