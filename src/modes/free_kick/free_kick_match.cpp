/*
 * Turns a freshly created client match into a free kick match, either new or resumed.
 * SetupFreeKick first rebuilds the saved progress as a FreeKickGameState and attaches it, with the
 * match's settings and callbacks, to the single game state entity. It then prepares the player,
 * the ball machine and the court, taking both the machine's and the goal's geometry from the court
 * properties in the match's rules. The state is held by shared pointer, so the component, the
 * callbacks and the caller all work on the same object.
 */
#include "modes/free_kick/free_kick_match.h"

#include "engine/core/random.h"
#include "engine/core/scene_object.h"
#include "match/assembly/client/client_match.h"
#include "match/model/components/rules_component.h"
#include "match/model/contexts.h"
#include "match/model/free_kick_game_state.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/mini_game_positions.h"
#include "match/simulation/config/rules.h"
#include "modes/free_kick/free_kick_gameplay_assets_factory.h"
#include "modes/free_kick/free_kick_hud.h"
#include "modes/free_kick/free_kick_obstacle_swapper.h"
#include "modes/free_kick/free_kick_tutorial.h"
#include "modes/practice/ball_machine_commands_factory.h"
#include "presentation/aim/net_visual.h"

namespace modes {

using match::GameEntity;

namespace {

// Returns the match's state as the player left it.
FreeKickSetup::State RestoreState(const metagame::FreeKickMatchData& data) {
  // The state is rebuilt from the saved data alone, so what is not copied here keeps the default
  // of a new FreeKickGameState.
  auto state = std::make_shared<match::FreeKickGameState>();
  state->MatchId = data.MatchId;
  state->IsTutorial = data.IsTutorial;
  state->IsForcedTutorial = data.IsForcedTutorial;
  state->MaxScore = data.MaxGoals;
  // GameTicks serves here as the number of balls already played. Both counters start from it, so
  // no ball counts as launched but unresolved: with a value of 4, the next launch makes
  // BallsLaunched 5.
  state->BallsLaunched = state->BallsResolved = static_cast<int32_t>(data.GameTicks);
  state->Score = data.Result.Goals;
  for (const metagame::FreeKickBallResultData& ball : data.Result.ScoreTracker) {
    // An outcome text that does not parse becomes None instead of dropping the entry, so the
    // tracker keeps one entry for each saved ball. A ball without a position gets a default one,
    // marked by the false flag beside it.
    const auto outcome = core::Parse<match::FreeKickBallOutcome>(ball.Outcome);
    const auto at = ball.Position.value_or(metagame::FreeKickBallPositionData());
    state->ScoreTracker.push_back({outcome.value_or(match::FreeKickBallOutcome::None), ball.Score,
                                   ball.Position.has_value(), at.X, at.Y});
  }
  return state;
}

void SetupFreeKickPlayer(match::ClientMatch& match) {
  // Without this fixed score nobody could aim, because the machine's balls are so fast.
  constexpr int32_t ballScore = 85;
  const int16_t id = match.LocalPlayer().Id;
  GameEntity& player = match.Contexts().game.GetEntitiesWithPlayer(id).Single();
  player.AddBallScoreOverride(id, ballScore);
  player.isRandomPolarIntersectionError(true);
  player.isMinigamePlayer(true);
  player.isPracticePlayer(true);
  player.isDisablePendingAutomaticWalkBehaviour(true);
}

// Lets the machine throw to random places on a line across the player's half.
void SetupFreeKickMachine(match::ClientMatch& match, const match::RudaraCourtProperties& court) {
  constexpr int shots = 10;
  constexpr float reach = 0.7f, timeToLand = 1.2f;
  // Seeding with the match's own seed gives the same places whenever the same match is set up
  // again.
  core::SeededRandom random(match.Match().Seed);
  std::vector<match::PositionPercentage> places;
  // Maps a random number from 0 to 1 onto -0.7 to 0.7. For example, 0.75 becomes 0.7 * (1.5 - 1) =
  // 0.35. The second coordinate stays 0, which keeps the places on one line.
  for (int shot = 0; shot < shots; ++shot)
    places.push_back({reach * static_cast<float>(2 * random.NextDouble() - 1), 0});
  match::GameContext& game = match.Contexts().game;
  GameEntity& machine = game.GetGroup(match::GameMatcher::BallMachine).Single();
  machine.AddMinigameBallMachineControl(
      0, match::MiniGameHelpers::ConvertPercentageToPositions(places, court, match::HalfCourtSide::Positive),
      timeToLand, true);
  // The free kick systems find the machine through this component when they stop it after the last
  // ball.
  machine.AddBallMachineState(false);
  machine.AddMinigameBallMachineInterval(0, 0);
  BallMachineCommandsFactory(game, BallMachineScript::MinigameControl).AddCommands();
}

void SetupFreeKickCourt(match::GameContext& game, const metagame::FreeKickMatchData& data,
                        const match::RudaraCourtProperties& court, core::Transform& place) {
  const FreeKickGoal goal = FreeKickGoal::Of(court);
  // The factory is shared with the swapper, which still needs it during the match to build later
  // stages.
  const auto factory = core::Make<FreeKickGameplayAssetsFactory>(place);
  game.CreateEntity().AddFreeKickGameplayAssetsFactory(factory);
  for (presentation::NetVisual* net : presentation::NetVisual::CreateInGoal(factory->CreateGoal(goal))) {
    net->EnableCloth();
    game.CreateEntity().AddNetVisual(net);
  }
  auto& swapper = core::SceneObject::Create("FreeKickObstacleSwapper", &place).Add<FreeKickObstacleSwapper>();
  // Each goal moves the match one stage on, so a match resumed with 3 goals starts at stage index
  // 3. The swapper limits an index beyond the last stage.
  swapper.Setup(factory, BuildFreeKickStages(data.Stages, court), goal,
                CountScoredGoals(data.Result.ScoreTracker));
  game.CreateEntity().AddFreeKickObstacleSwapper(&swapper);

  core::SceneObject &vfx = factory->CreateGoalVFX(), &bonus = factory->CreateGoalBonusVFX();
  for (core::SceneObject* effect : {&vfx, &bonus}) {
    // Both effects are created once and stay hidden, waiting in the middle of the goal mouth until
    // they are activated.
    effect->SetActive(false);
    effect->GetTransform().SetPosition({(goal.XMin + goal.XMax) / 2, goal.TopY / 2, goal.Z});
  }
  game.CreateEntity().AddFreeKickGoalVfx(&vfx, &bonus);
}

}  // namespace

FreeKickSetup::State SetupFreeKick(match::ClientMatch& match, const FreeKickSetup& setup,
                                   core::Transform& court) {
  constexpr float endMatchTimeout = 3;  // seconds
  const metagame::FreeKickMatchData& data = setup.Match;
  const FreeKickSetup::State state = RestoreState(data);
  match::GameContext& game = match.Contexts().game;
  match::GameStateEntity& entity =
      match.Contexts().gameState.GetGroup(match::GameStateMatcher::GameState).Single();
  entity.AddFreeKickGameState(state);
  entity.AddFreeKickConfig(data.TotalBalls, data.CharacterID, data.SecondsToBegin);
  entity.AddFreeKickEndGame(false, false, endMatchTimeout, setup.EndMatch);
  // Tracking starts from the restored count, so resuming does not report old balls again. With 4
  // balls resolved, the first report comes at 5.
  entity.AddFreeKickProgressTracking(setup.TrackMatchProgress, state->BallsResolved);
  // The tutorial needs both a view and a match marked as a tutorial; a view alone adds nothing.
  if (setup.Tutorial && data.IsTutorial) entity.AddFreeKickTutorial(setup.Tutorial, setup.TutorialCompleted);
  // Without a HUD there is no HUD entity, and the end callback then receives a null controller.
  if (setup.HUD) game.CreateEntity().AddFreeKickHUD(setup.HUD);

  const match::RudaraCourtProperties& properties = entity.rules().Rules->CourtProperties();
  SetupFreeKickPlayer(match);
  SetupFreeKickMachine(match, properties);
  SetupFreeKickCourt(game, data, properties, court);
  return state;
}

}  // namespace modes
