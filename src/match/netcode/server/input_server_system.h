#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/netcode/messages/input_message_type.h"
#include "match/netcode/server/latest_tick.h"
#include "platform/modules/enrichers.h"

namespace match {

class Contexts;
class GameStateEntity;
class IMetagameBoostersConfig;
class InputEntity;
class TimeoutEntity;

// Approves the inputs whose turn has come if they make sense in the present state of the point. In place of
// those it rejects, their players are simulated up to the same tick and told their state.
class InputServerSystem : public ecs::IExecuteSystem {
 public:
  // `boosters` may be null.
  InputServerSystem(Contexts& contexts, const ServerInputConfig& config,
                    std::shared_ptr<const IMetagameBoostersConfig> boosters);
  void Execute() override;

  // Whether the client's clock can be that far. Keeps the players' statistics of it.
  bool InputTickValid(int32_t clientSimulationTick, int32_t playerId);

 private:
  struct Kind;
  static const Kind kBooster, kStroke, kNoStroke, kMove, kThrow, kReceiveBall, kTimeToOpponentStrike;

  const ecs::Group<InputEntity>& Released(InputMessageType type) const {
    return _inputs[static_cast<size_t>(type)];
  }
  void JudgeBoosters();
  template <InputMessageType type, class Condition>
  void Judge(const Kind& kind, const Condition& makesSense);
  void Approve(const Kind& kind, InputEntity& input);
  void Reject(const Kind& kind, const InputEntity& input, int32_t playerId, int32_t simulationTick);
  void UpdateInvalidTickStats(int32_t playerId, int32_t clientSimulationTick, int64_t latestTick);

  Contexts& _contexts;
  const LatestTick _latestTick;
  const bool _rejectsImpossibleTicks;
  const std::shared_ptr<const IMetagameBoostersConfig> _boostersConfig;
  const platform::FieldEnricher _match;
  const std::vector<ecs::Group<InputEntity>> _inputs;  // by InputMessageType
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<TimeoutEntity> _strokableFlights;
  const ecs::Group<GameStateEntity> _decidedRally, _serve;
};

}  // namespace match
