/*
 * Runs the coach's lessons as a match against the ball machine. The constructor builds the match
 * with a coach as one of its services, marks the local player, adds a progress display and the
 * lesson steps as entities, and then presents the screen in the frame. From there the match works
 * through the steps, and the last one carries the caller's callback. The frame is closed on
 * destruction.
 */
#include "ui/screens/practice/drills.h"

#include "match/assembly/client/ball_machine_settings.h"
#include "match/assembly/local/onboard_local_match_configuration.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "modes/practice/ball_machine_commands_factory.h"
#include "modes/practice/ground_target_factory.h"
#include "modes/practice/practice_steps.h"
#include "modes/tutorial/onboard_handler.h"
#include "presentation/hud/gameplay_basic_view_controller.h"
#include "presentation/hud/tutorial_progress_view.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/match/match_frame.h"
#include "ui/screens/practice/practice.h"
#include "ui/screens/tutorial/match_coach.h"

namespace ui {

// The coach takes part in two stages. It must be in the settings before Build, which consumes
// them, but it can speak over the screen only after Build has made one.
static BallMachineMatch BuildDrills(const Services& services, const MatchFrame& frame,
                                    match::PlayerGameplayProfile player) {
  match::ClientMatch::Settings settings = match::BallMachineSettings(
      match::ClientMatchKind::Practice, std::move(player), kPracticeTour, *services->Configs);
  const auto coach = core::Make<MatchCoach>(services);
  settings.Services.Provide<modes::ICoach>(coach);
  const BallMachineMatch built = BallMachineMatch::Build(std::move(settings), services, frame.Wireframe());
  coach->SpeakOver(*built.Screen);
  return built;
}

// Uses the member `_frame` to build the match, since the parameter has been moved from by then.
// This relies on `_frame` being declared before `_built`.
Drills::Drills(const Services& services, std::shared_ptr<MatchFrame> frame,
               match::PlayerGameplayProfile player, std::function<void()> finished)
    : _frame(std::move(frame)), _built(BuildDrills(services, *_frame, std::move(player))) {
  match::GameContext& game = Match().Contexts().game;
  // Single expects exactly one entity for the local player, so the match must have created it by
  // now.
  game.GetEntitiesWithPlayer(Match().LocalPlayer().Id).Single().isPracticePlayer(true);
  ShowProgress();
  AddSteps(std::move(finished));
  _frame->Present(_built.Screen);
}

Drills::~Drills() { _frame->Close(); }

void Drills::AddSteps(std::function<void()> finished) {
  using modes::BallMachineScript;
  match::Contexts& contexts = Match().Contexts();
  const auto commands = [&](BallMachineScript script) {
    return std::make_shared<modes::BallMachineCommandsFactory>(contexts.game, script);
  };
  // The callback does nothing, so the handler's reports of tutorial progress have no effect here.
  const auto handler =
      std::make_shared<modes::OnboardHandler>([](metagame::Tutorials, int32_t, const auto&) {});
  contexts.gameState.CreateEntity().AddOnboardHandler(handler);
  // Creates a step and registers it with the handler in one go. Steps are registered in the order
  // of these calls, so a new lesson belongs at its place in the sequence.
  const auto add = [&]() -> match::GameStateEntity& {
    match::GameStateEntity& step = contexts.gameState.CreateEntity();
    handler->AddStep(step);
    return step;
  };

  match::GameStateEntity& before = add();  // has ended already, so that the first real step begins
  before.isCurrent(true);
  before.isFinished(true);
  // The target step and both sets of statistics sit on the same entity as the setup, with the
  // statistics starting from zero.
  match::GameStateEntity& points = add();
  points.AddPracticePointsSetup(modes::kDrillPoints, commands(BallMachineScript::PointsSequenced),
                                std::make_shared<modes::GroundTargetFactorySequencedTargetHitPractice>());
  points.AddPracticePointsTargetStep({0, 0.25f, 0.5f, 0.75f}, 0);
  points.AddPracticePointsRoundStats(0, 0, 0, 0, 0, 0, 0);
  points.AddPracticePointsStepStats(0, 0, 0, 0, 0, 0, 0, 0);
  add().AddPracticeStrongShotSetup(modes::kDrillStrongShots, commands(BallMachineScript::StrongStrokes),
                                   false,
                                   std::make_shared<modes::GroundTargetFactoryStrongStrokePractice>(false));
  // The points to win are read from the configuration of the onboarding match instead of being
  // repeated here. `finished` is moved into this step, so nothing else in this class can call it.
  add().AddPracticeFakeMatchSetup(
      false, match::OnboardLocalServerMatchConfiguration::GetFakeMatchConfig().PointsToWinGame,
      std::move(finished));
}

void Drills::ShowProgress() {
  // Passes the placeholder as its own argument, so that it survives localization: a text such as
  // "Score {0}" comes back unchanged, ready for a number to be put in later.
  const auto withHole = [](std::string_view key) { return Localizer::Localize(key, {"{0}"}).Text; };
  auto& progress = presentation::GameplayTutorialProgressView::Create(_built.Screen->TView().GetTransform());
  progress.GoalSetup(modes::kDrillPoints, withHole("tutorial_progress_score_ongoing_label"),
                     withHole("tutorial_progress_score_done_label"));
  // The entity stores just the address of the view, which itself belongs under the screen's
  // transform.
  Match().Contexts().game.CreateEntity().AddGameplayTutorialProgressVisual(&progress);
}

}  // namespace ui
