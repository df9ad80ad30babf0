/*
 * Brings entities forward again after the server has overwritten them. FastForwardSystem takes the
 * entities that carry a FastForward component and runs a whole feature of systems as many times as
 * the component says. FastForwardInputCreatorSystem supplies the input for such a tick by copying
 * matching entries from the history context into the input context. The registration at the end
 * sets up one FastForwardSystem for the ball and one for players, each with a feature of its own.
 */
#include "match/netcode/client/fast_forward_systems.h"

#include "engine/core/guard.h"
#include "match/ecs/feature.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/fast_forward_component.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_kinds.h"
#include "match/simulation/systems/add_system.h"

namespace match {

FastForwardSystem::FastForwardSystem(Contexts& contexts, ecs::Group<GameEntity> overwritten,
                                     std::shared_ptr<ecs::Feature> systems)
    : _contexts(contexts), _overwritten(overwritten), _systems(std::move(systems)) {}

void FastForwardSystem::Execute() {
  if (_overwritten.IsEmpty()) return;
  // Simulating ticks again destroys their inputs. Marking the new inputs as waiting protects them.
  const ecs::Group<InputEntity> inputs = _contexts.input.GetEntities();
  for (InputEntity& input : inputs) input.isWaiting(true);
  _systems->Clear();  // drops collected events, which the ordinary steps have handled
  for (GameEntity& entity : _overwritten) {
    // The flag is set for a single entity at a time and comes off again after its run.
    entity.isClockable(true);
    core::Guarded("Simulating again", [&] {  // the server's next state repairs what an error spoils
      // Ticks is read once, before the first round. A value of 3 gives three rounds of Cleanup()
      // and Execute(); 0 gives none, and the entity still loses its component below.
      for (int32_t left = entity.fastForward().Ticks; left > 0; --left) {
        _systems->Cleanup();
        _systems->Execute();
      }
    });
    entity.isClockable(false);
    // FastForward is part of the group's matcher, so removing it takes the entity out of
    // _overwritten, and the next Execute() doesn't repeat the run.
    entity.RemoveFastForward();
  }
  for (InputEntity& input : inputs) input.isWaiting(false);
}

FastForwardInputCreatorSystem::FastForwardInputCreatorSystem(Contexts& contexts)
    : _contexts(contexts),
      _localPlayers(contexts.game.GetGroup(
          GameMatcher::AllOf(GameMatcher::Clock, GameMatcher::Local, GameMatcher::Player))) {}

void FastForwardInputCreatorSystem::Execute() {
  for (const GameEntity& player : _localPlayers) Create(player);
}

// Returns whether the input is still possible after the server has corrected the player's state.
static bool MayRepeat(InputMessageType type, const GameEntity& player) {
  switch (type) {
    case InputMessageType::MoveInput:
    case InputMessageType::EmojiInput:
    // Boosters pass here whatever the player's state, because Create() checks them by id with
    // CanUse().
    case InputMessageType::BoosterActivationInput: return true;
    case InputMessageType::StrokeInput:
    case InputMessageType::NoStrokeInput: return player.hasReceiver() && player.hasStrokeContact();
    case InputMessageType::ThrowInput: return player.hasServer() && !player.hasStroking();
    case InputMessageType::ReceiveBallInput: return player.isStroker() || player.isServiceReceiver();
    case InputMessageType::TimeToOpponentStrikeInput:
      return player.isStroker() && !player.hasTimeToOpponentStrike();
    case InputMessageType::ForfeitInput:
    case InputMessageType::InvalidInput: return false;
  }
  return false;
}

void FastForwardInputCreatorSystem::Create(const GameEntity& player) {
  ForEachInputKind([&](auto kind) {
    if (!MayRepeat(kind.Type, player)) return;
    for (const HistoryEntity& entry : _contexts.history.GetGroup(kind.Record)) {
      const auto& input = RecordIn(entry, kind);
      // With the player's clock at tick 120, records of ticks 119 and 121 are skipped.
      if (input.SimulationTick != player.clock().Tick) continue;
      if constexpr (kind.Type == InputMessageType::BoosterActivationInput)
        if (!CanUse(input.BoosterId, player.player().Id)) continue;
      _contexts.input.CreateEntity().CopyComponent(kind.Input.component, entry, kind.Record.component);
    }
  });
}

bool FastForwardInputCreatorSystem::CanUse(const std::string& boosterId, int32_t ownerId) const {
  for (const GameEntity& entity : _contexts.game.GetEntitiesWithBoosters(ownerId)) {
    const PlayerBooster* booster = entity.boosters().GetPlayerBooster(boosterId);
    // One suitable entity is enough. Having consumed 1 of 2 passes, 2 of 2 doesn't; a fixed timer,
    // if the entity has one, must also have expired.
    if (booster && booster->ConsumedAmount < booster->InitialAmount &&
        (!entity.hasFixedTimer() || entity.isExpired()))
      return true;
  }
  return false;
}

void RegisterFastForwardSystems(SystemRegistry& registry) {
  AddSystem<FastForwardInputCreatorSystem>(registry);
  const auto add = [&registry](SystemId id, ecs::Holding<GameEntity> kind, SystemId simulation) {
    // The builder may run after this function has returned, so it copies kind and simulation. It
    // only refers to the registry, which must still exist by then.
    registry.Add(id, [&registry, kind, simulation](MatchBuild& build) {
      const auto overwritten = GameMatcher::AllOf(kind, GameMatcher::FastForward, GameMatcher::Clock);
      return std::make_shared<FastForwardSystem>(build.Contexts, build.Contexts.game.GetGroup(overwritten),
                                                 registry.MakeFeature(simulation, build));
    });
  };
  add("FastForwardBallSystem", GameMatcher::Ball, "FastForwardBallSystems");
  add("FastForwardPlayerSystem", GameMatcher::Player, "FastForwardPlayerSystems");
}

}  // namespace match
