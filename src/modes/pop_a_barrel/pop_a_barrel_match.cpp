/*
 * Builds a pop-a-barrel match on top of an existing client match, either fresh or as the player
 * left it. The shared PopABarrelGameState supplies the layout, the clock and the saved progress.
 * SetupPopABarrel first prepares the game state entity, the player and the ball machine, then
 * creates entities with views for the barrels, the bomb boxes and the bomb explosion. The
 * collision systems later find these entities by their components. At least one gameplay interval
 * is required, since the first one gives the places of the barrels.
 */
#include "modes/pop_a_barrel/pop_a_barrel_match.h"

#include "engine/core/scene_object.h"
#include "match/assembly/client/client_match.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/pop_a_barrel_game_state.h"
#include "match/simulation/config/mini_game_positions.h"
#include "match/simulation/config/rules.h"
#include "modes/pop_a_barrel/barrel_views.h"
#include "modes/practice/ball_machine_commands_factory.h"

namespace modes {

using match::GameEntity;
using match::GameStateEntity;
using match::PopABarrelGameState;

namespace {

// Template is a reference, so the template has to outlive this object.
struct RestoredBarrel {
  const match::PopABarrelBarrelTemplate& Template;
  int32_t QueueIndex;
};

// Expects exactly one GameState entity. The game state and end game components, together with its
// clock, are what the collision systems select a match by. Progress tracking, HUD and rewards are
// optional and are left out if the setup has none.
void SetupState(match::ClientMatch& match, const PopABarrelSetup& setup) {
  constexpr float endMatchTimeout = 3;  // seconds
  match::GameContext& game = match.Contexts().game;
  GameStateEntity& entity = match.Contexts().gameState.GetGroup(match::GameStateMatcher::GameState).Single();
  entity.AddPopABarrelGameState(setup.State, setup.LegacyCollisionDetection,
                                setup.EarlyMissedTimeoutMultiplier);
  entity.AddPopABarrelEndGame(false, setup.EndMatch, 0, endMatchTimeout);
  entity.AddPopABarrelInterval(nullptr, setup.State->GameplayIntervals);
  if (setup.TrackMatchProgress) entity.AddPopABarrelRemoteTracking(setup.TrackMatchProgress);
  if (setup.HUD) game.CreateEntity().AddPopABarrelHUD(setup.HUD);
  if (setup.Rewards) game.CreateEntity().AddPopABarrelBarrelReward(setup.Rewards);

  // Stamina depends on all clocks being the same.
  entity.ReplaceClock(setup.State->GameTicks);
  for (GameEntity& one : game.GetGroup(match::GameMatcher::Clock)) one.ReplaceClock(setup.State->GameTicks);
}

void SetupPlayer(match::ClientMatch& match, const PopABarrelSetup& setup) {
  // Without this fixed score nobody could aim, because the machine's balls are so fast.
  constexpr int32_t ballScore = 85;
  const int16_t id = match.LocalPlayer().Id;
  GameEntity& player = match.Contexts().game.GetEntitiesWithPlayer(id).Single();
  player.AddBallScoreOverride(id, ballScore);
  player.isRandomPolarIntersectionError(true);
  player.isMinigamePlayer(true);
  // The setup says whether the behaviour is enabled, the flag whether it is disabled, hence the
  // negation.
  player.isDisablePendingAutomaticWalkBehaviour(!setup.PendingAutomaticWalkBehaviourEnabled);
  const float stamina = setup.State->Metadata.CurrentStamina;
  // A negative value means that no stamina was saved, and the player keeps the current one. A
  // saved 0 is restored.
  if (stamina >= 0) player.stamina().CurrentValue = stamina;
}

void SetupMachine(match::GameContext& game) {
  constexpr int32_t ticksToNextBall = 5;
  GameEntity& machine = game.GetGroup(match::GameMatcher::BallMachine).Single();
  machine.AddMinigameBallMachineInterval(0, 0);  // PopABarrelGameplayIntervalSystem sets it
  machine.AddBallMachineState(false);
  game.CreateEntity().AddBallMachineCommandDelay(ticksToNextBall);
  BallMachineCommandsFactory(game, BallMachineScript::MinigameControl).AddCommands();
}

// Returns the barrel that was at a place when the player left, standing or broken, or nullopt if none was
// saved.
std::optional<RestoredBarrel> FindSaved(PopABarrelGameState& state, size_t place) {
  if (place >= state.Metadata.SpawnedBarrels.size()) return std::nullopt;
  const match::SpawnedBarrel& saved = state.Metadata.SpawnedBarrels[place];
  // Saved numbers are checked against the present configuration before they are used as indices.
  // If one doesn't fit, the place is treated as if nothing had been saved.
  if (saved.SpawnInterval < 0 || size_t(saved.SpawnInterval) >= state.GameplayIntervals.size())
    return std::nullopt;
  auto& places = state.GameplayIntervals[size_t(saved.SpawnInterval)]->BarrelConfigurations;
  // Tested again because the barrel may come from another interval than the first, with fewer
  // places.
  if (place >= places.size() || saved.QueuePosition < 0 ||
      size_t(saved.QueuePosition) >= places[place].BarrelTemplateQueue.size())
    return std::nullopt;
  // Has to come before GetNextBarrelTemplate, which takes no index and goes by the state of the
  // queue. This changes the shared state, not a copy.
  places[place].SetTemplateQueueIndex(saved.QueuePosition);
  const auto [barrel, index] = places[place].GetNextBarrelTemplate();
  return RestoredBarrel{barrel, index};
}

void CreateBarrel(match::GameContext& game, PopABarrelGameState& state, size_t place, core::Vector2 position,
                  core::Transform& court) {
  constexpr float height = 0.8f;
  PopABarrelBarrelView& view = PopABarrelBarrelView::Create();
  view.GetTransform().SetParent(&court);
  // Court positions are flat: their y becomes the world's z.
  view.SetPosition({position.x, height, position.y});
  view.SetGoldenClock(state.GoldenClockMatch);
  const match::PositionPercentage configured =
      state.GameplayIntervals.front()->BarrelConfigurations[place].Position;
  GameEntity& entity = game.CreateEntity();
  const auto saved = FindSaved(state, place);
  if (!saved) {
    // With 0 hit points the barrel is passed over by FindBarrel, and its view stays unseen until
    // it gets some.
    entity.AddPopABarrelBarrel("", 0, 0, position, &view, -1, configured, 0, "", -1, -1);
    return;
  }
  const match::PopABarrelBarrelTemplate& barrel = saved->Template;
  const match::SpawnedBarrel& left = state.Metadata.SpawnedBarrels[place];
  // A barrel that was broken when the player left comes back with its saved hit points and respawn
  // tick, so it goes on waiting instead of standing again at once.
  entity.AddPopABarrelBarrel(barrel.Type, left.HitPoints, barrel.HitPoints, position, &view, left.RespawnTick,
                             configured, std::chrono::duration<double>(barrel.RespawnTime).count(),
                             barrel.TemplateId, left.SpawnInterval, saved->QueueIndex);
  view.SetBarrelType(barrel.Type);
  // A barrel saved with 2 of 3 hit points grows into place with 2. A broken one is skipped here,
  // or its view would be told of a break that happened long ago.
  if (left.HitPoints > 0) view.SetHitPoints(left.HitPoints, barrel.HitPoints, false, true);
}

}  // namespace

void SetupPopABarrel(match::ClientMatch& match, const PopABarrelSetup& setup, core::Transform& court) {
  match::GameContext& game = match.Contexts().game;
  PopABarrelGameState& state = *setup.State;
  SetupState(match, setup);
  SetupPlayer(match, setup);
  SetupMachine(game);
  const int32_t interval = state.Metadata.CurrentInterval;
  // Puts the bomb shots of the saved interval back to where they were. An interval out of range
  // leaves the queues as they are.
  if (interval >= 0 && size_t(interval) < state.GameplayIntervals.size())
    state.GameplayIntervals[size_t(interval)]->SetBombShotQueuePosition(state.Metadata.ShotIndex);

  const GameStateEntity& entity =
      match.Contexts().gameState.GetGroup(match::GameStateMatcher::GameState).Single();
  const auto placesOf = [&](std::span<const match::PositionPercentage> percentages) {
    return match::MiniGameHelpers::ConvertPercentageToPositions(
        percentages, entity.rules().Rules->CourtProperties(), match::HalfCourtSide::Negative);
  };
  std::vector<match::PositionPercentage> barrels;
  for (const auto& place : state.GameplayIntervals.front()->BarrelConfigurations)
    barrels.push_back(place.Position);
  // The index ties a position to its configuration and its saved barrel, so the converted
  // positions must keep the order of the percentages.
  for (size_t i = 0; const core::Vector2 place : placesOf(barrels))
    CreateBarrel(game, state, i++, place, court);
  for (const core::Vector2 place : placesOf(state.BombBoxTemplate.Positions)) {
    PopABarrelBombBoxView& box = PopABarrelBombBoxView::Create();
    box.GetTransform().SetParent(&court);
    box.SetPosition({place.x, 0, place.y});
    // The component needs the place as well as the view: legacy detection compares it with the
    // ball, while the other detection asks the view about its collider.
    game.CreateEntity().AddPopABarrelBombBox(place, &box);
  }
  // One view serves all bombs; ExplodeBomb finds it through this component and passes the place
  // each time.
  PopABarrelBombView& explosion = PopABarrelBombView::Create();
  explosion.GetTransform().SetParent(&court);
  game.CreateEntity().AddPopABarrelBombExplosion(&explosion.GetObject());
}

}  // namespace modes
