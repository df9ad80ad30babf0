#include "match/netcode/client/fast_forward_systems.h"

#include "match/ecs/feature.h"
#include "match/model/components/booster_input_component.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/emoji_input_component.h"
#include "match/model/components/fast_forward_component.h"
#include "match/model/components/move_input_component.h"
#include "match/model/components/no_stroke_input_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/throw_input_component.h"
#include "match/model/components/time_to_opponent_strike_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/history_context.h"
#include "match/model/history_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"

namespace match {

FastForwardSystem::FastForwardSystem(Contexts& contexts, ecs::Group<GameEntity> overwritten,
                                     std::shared_ptr<ecs::Feature> systems)
    : _contexts(contexts), _overwritten(overwritten), _systems(std::move(systems)) {}

void FastForwardSystem::Execute() {
  if (_overwritten.IsEmpty()) return;
  // Repeated ticks end their inputs. What the player has asked for since the last step is still to come.
  const ecs::Group<InputEntity> inputs = _contexts.input.GetEntities();
  for (InputEntity& input : inputs) input.isWaiting(true);
  _systems->Clear();  // the ordinary steps since the last time have answered their own events
  for (GameEntity& entity : _overwritten) {
    entity.isClockable(true);
    for (int32_t left = entity.fastForward().Ticks; left > 0; --left) {
      _systems->Cleanup();
      _systems->Execute();
    }
    entity.isClockable(false);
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

template <auto Component>
static void Repeat(Contexts& contexts, int32_t tick, ecs::Holding<HistoryEntity> kept,
                   ecs::Holding<InputEntity> kind) {
  for (const HistoryEntity& entry : contexts.history.GetGroup(kept))
    if ((entry.*Component)().SimulationTick == tick)
      contexts.input.CreateEntity().CopyComponent(kind.component, entry, kept.component);
}

// Only what the player may still do in the state that the server corrected.
void FastForwardInputCreatorSystem::Create(const GameEntity& player) {
  using H = HistoryMatcher;
  using I = InputMatcher;
  const int32_t tick = player.clock().Tick;
  Repeat<&HistoryEntity::moveInput>(_contexts, tick, H::MoveInput, I::MoveInput);
  if (player.hasReceiver() && player.hasStrokeContact()) {
    Repeat<&HistoryEntity::strokeInput>(_contexts, tick, H::StrokeInput, I::StrokeInput);
    Repeat<&HistoryEntity::noStrokeInput>(_contexts, tick, H::NoStrokeInput, I::NoStrokeInput);
  }
  if (player.hasServer() && !player.hasStroking())
    Repeat<&HistoryEntity::throwInput>(_contexts, tick, H::ThrowInput, I::ThrowInput);
  if (player.isStroker() || player.isServiceReceiver())
    Repeat<&HistoryEntity::receiveBallInput>(_contexts, tick, H::ReceiveBallInput, I::ReceiveBallInput);
  Repeat<&HistoryEntity::emojiInput>(_contexts, tick, H::EmojiInput, I::EmojiInput);
  for (const HistoryEntity& entry : _contexts.history.GetGroup(H::BoosterInput)) {
    const BoosterInputComponent& input = entry.boosterInput();
    if (input.SimulationTick == tick && CanUse(input.BoosterId, player.player().Id))
      _contexts.input.CreateEntity().AddBoosterInput(input.SimulationTick, input.BoosterId, input.OwnerId);
  }
  if (player.isStroker() && !player.hasTimeToOpponentStrike())
    Repeat<&HistoryEntity::timeToOpponentStrikeInput>(_contexts, tick, H::TimeToOpponentStrikeInput,
                                                      I::TimeToOpponentStrikeInput);
}

bool FastForwardInputCreatorSystem::CanUse(const std::string& boosterId, int32_t ownerId) const {
  for (const GameEntity& entity : _contexts.game.GetEntitiesWithBoosters(ownerId)) {
    const PlayerBooster* booster = entity.boosters().GetPlayerBooster(boosterId);
    if (booster && booster->ConsumedAmount < booster->InitialAmount &&
        (!entity.hasFixedTimer() || entity.isExpired()))
      return true;
  }
  return false;
}

}  // namespace match
