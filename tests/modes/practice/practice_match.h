/*
 * Builds a client match against a ball machine and plays it for player 1 without a screen or a
 * finger. Each step first queues a stroke if the ball can be played, then advances the match by
 * one tick, so the input is there when its tick is simulated. Tests set the aim to have balls
 * struck, or leave it empty to let them pass. The content and the factory are shared by all
 * matches, while settings are made anew for each.
 */
#pragma once

#include "engine/core/engine_test.h"
#include "match/assembly/client/ball_machine_settings.h"
#include "match/assembly/client/match_factory.h"
#include "match/assembly/factory/match_world.h"
#include "match/assembly/factory/server_match.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/trajectory/quadratic_drag_trajectory_math.h"
#include "modes/practice/ball_machine_commands_factory.h"
#include "modes/practice/practice_systems.h"
#include "presentation/audio/gameplay_audio_objects.h"
#include "presentation/presentation_systems.h"

namespace modes::testing {

// A match against an invisible ball machine, stepped by hand. Tests add the rest that they need.
class PracticeMatch {
 public:
  using Change = std::function<void(match::ClientMatch::Settings&)>;

  explicit PracticeMatch(match::ClientMatchKind kind, core::Vector3 machine = match::kBallMachinePosition,
                         const Change& change = nullptr)
      : match(Create(kind, machine, change)) {}

  match::GameContext& Game() const { return match->Contexts().game; }
  match::GameEntity& Player() const { return Game().GetEntitiesWithPlayer(1).Single(); }
  match::GameEntity& Ball() const { return Game().GetGroup(match::GameMatcher::Ball).Single(); }

  // The player plays each ball that comes within reach to this place, or lets it pass if this is empty.
  std::optional<core::Vector3> aim;
  // With 2, a stroke due at tick 100 is played at tick 102.
  int stepsLate = 0;  // of each strike
  int strokes = 0;

  void Step(int steps = 1) {
    for (int step = 0; step < steps; ++step) {
      Strike();
      match->Loop().Step();
    }
  }

  // For tests in which the match's own loop steps the match. Call this before each step.
  void Strike() {
    const match::GameEntity& player = Player();
    // The input is meant for the tick that the coming step simulates, so the contact is compared
    // with that tick and not with the current one.
    const int32_t next = player.clock().Tick + 1;
    if (!aim || !player.hasStrokeContact() || player.isStroker() || player.isMissedStroke() ||
        next < player.strokeContact().StrokeTick + stepsLate)
      return;
    // Each stroke takes 1.3 s to land. The starting velocity is solved from this time, the contact
    // point and the aim, with air drag included.
    constexpr float flight = 1.3f;
    match::StrokeInputComponent stroke;
    stroke.SimulationTick = next;
    stroke.OwnerId = 1;
    stroke.TargetPosition = *aim;
    stroke.InitialVelocity = match::QuadraticDragTrajectoryMath().GetWorldSpaceInitialVelocity(
        *_constants, player.strokeContact().StrokePoint, *aim, flight);
    stroke.TimeToLand = flight;
    match->Contexts().input.CreateEntity().AddStrokeInput(next, 1, stroke);
    // Counts the strokes that were queued, whatever the match then makes of them.
    ++strokes;
  }

  const std::shared_ptr<match::ClientMatch> match;

 private:
  static std::shared_ptr<match::ClientMatch> Create(match::ClientMatchKind kind, core::Vector3 machine,
                                                    const Change& change) {
    // Loaded on the first call and kept for the whole run. The factory is built from the content,
    // so the content must come first.
    static const auto content = match::ServerMatchContent::Load("content");
    static const auto factory = [] {
      match::MatchFactory made{match::ClientMatchContent(content)};
      presentation::RegisterPresentationSystems(made.Systems());
      RegisterPracticeSystems(made.Systems());
      return made;
    }();
    match::PlayerGameplayProfile player{.PlayerId = "ann"};
    player.AttributesWrapper = content.Gameplay->Presets.Get("average");
    auto settings = match::BallMachineSettings(kind, std::move(player), "Tour1", *content.Configs);
    settings.BallMachine = machine;
    settings.Services.Provide(
        std::make_shared<presentation::GameplayAudioObjects>(presentation::GameplayAudioObjects{
            .ambianceAudioPlayer = presentation::ArenaAmbienceAudioCollection(match::ArenaSize())}));
    // Runs after the defaults are set, so that a test can replace them, and before the settings
    // are moved into the match.
    if (change) change(settings);
    return factory.CreateClientMatch(std::move(settings));
  }

  // Strike solves its velocities with these constants. They must agree with those of the match, or
  // the ball would miss the aim.
  const std::shared_ptr<const match::WorldConstants> _constants =
      match::GameplayConfig(match::ServerMatchContent::Load("content").Gameplay, {}, match::TerrainType::Hard,
                            {})
          .WorldConstants;
};

}  // namespace modes::testing
