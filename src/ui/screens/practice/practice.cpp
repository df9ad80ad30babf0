/*
 * Sets up a match of one player against the ball machine, either against the clock or without end.
 * The constructor builds the match, prepares the player, the first target, the machine's script
 * and the umpire, and then adds one practice entity whose components depend on the type. Callbacks
 * on that entity lead back here, to show the final score or to leave. The ways out that run
 * through this class meet in Leave, which calls the caller's exit function once.
 */
#include "ui/screens/practice/practice.h"

#include "engine/core/scene_object.h"
#include "match/assembly/client/ball_machine_settings.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/swipe_time_gameplay_parameters.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/player/player_highscore.h"
#include "modes/practice/ball_machine_commands_factory.h"
#include "modes/practice/ball_machine_presentation.h"
#include "modes/practice/ground_target_factory.h"
#include "modes/practice/ground_targets.h"
#include "modes/practice/practice_views.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/gameplay_basic_view_controller.h"
#include "presentation/hud/messages/referee_message_view.h"
#include "presentation/input/gesture_recognizer.h"
#include "presentation/input/swipe_calibration_view.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/match/match_frame.h"

namespace ui {

using match::GameEntity;
using metagame::PlayerHighscore;
using modes::PracticeTimeTrialView;
using presentation::GestureRecognizer;

namespace {

// The look of the court and the rules come from different tours: kPracticeCourt goes into the
// presentation, and kPracticeTour into the settings. Set the look before Build receives the
// presentation.
BallMachineMatch BuildPractice(const Services& services, const MatchFrame& frame,
                               match::PlayerGameplayProfile player) {
  const auto presentation = std::make_shared<modes::BallMachinePresentation>(
      std::make_shared<presentation::GameplayAssetsFactory>(), services->MatchArt);
  presentation->CourtLook = kPracticeCourt;
  return BallMachineMatch::Build(
      match::BallMachineSettings(match::ClientMatchKind::Practice, std::move(player), kPracticeTour,
                                 *services->Configs),
      services, frame.Wireframe(), presentation);
}

}  // namespace

// The initializers depend on the order of the members: `_frame` must be filled before `_built`
// uses it, as the parameter is empty after the move.
Practice::Practice(const Services& services, std::shared_ptr<MatchFrame> frame, PracticeType type,
                   match::PlayerGameplayProfile player, std::function<void()> exit)
    : _services(services),
      _frame(std::move(frame)),
      _exit(std::move(exit)),
      _built(BuildPractice(services, *_frame, std::move(player))),
      _formerBest(PlayerHighscore::GetHighscore()) {
  match::GameContext& game = Match().Contexts().game;
  GameEntity& local = game.GetEntitiesWithPlayer(Match().LocalPlayer().Id).Single();
  local.isRandomPolarIntersectionError(true);
  local.isPracticePlayer(true);
  // Gives the player's strokes a fixed score. Otherwise the machine's fast balls would make it too hard to
  // learn to aim.
  constexpr int32_t ballScore = 85;
  local.AddBallScoreOverride(Match().LocalPlayer().Id, ballScore);
  // Shows a first target at once, before the machine has been given its commands.
  _built.Presentation->Targets().Show(modes::GroundTargetFactoryTargetHitPractice().GenerateNextTarget());
  modes::BallMachineCommandsFactory(game, modes::BallMachineScript::Practice).AddCommands();

  // The umpire's view becomes a child of the screen, and an entity carries its address into the
  // match.
  auto& umpire = _built.Presentation->Pool(presentation::GameplayAssetsFactory().CreateRefereeMessageView());
  umpire.GetTransform().SetParent(&_built.Screen->TView().GetTransform(), false);
  game.CreateEntity().AddRefereeMessageViewVisual(&umpire);

  GameEntity& practice = CreatePracticeEntity();
  type == PracticeType::TimeTrial ? SetupPracticeTimeTrial(practice) : SetupPracticeEndless(practice);
  _frame->Present(_built.Screen);
}

Practice::~Practice() { _frame->Close(); }

// Holds what both types share: counters that start from zero and the two ways back into this
// object. The callbacks capture `this`, so the match must not run them once the Practice is gone.
GameEntity& Practice::CreatePracticeEntity() {
  GameEntity& practice = Match().Contexts().game.CreateEntity();
  practice.AddPracticeScore(0, 0, 0);
  practice.AddPracticeNoStrokeStreak(0);
  practice.AddPracticeTargetMissStreak(0);
  practice.isPracticeScoreOnTargetHit(true);
  practice.AddPracticeEndViewPresent([this](int32_t score) { PresentEnd(score); }, [this] { Leave(); });
  return practice;
}

void Practice::SetupPracticeTimeTrial(GameEntity& practice) {
  constexpr float seconds = PracticeTimeTrialView::InitialTime;
  // The timer wants the duration both in ticks and in seconds. With a fixed step of 0.02 seconds,
  // for example, 60 seconds would make 3000 ticks.
  practice.AddTimerDuration(core::SecondsToTicks(seconds, Match().Contexts().time.FixedStep), seconds);
  auto& view = PracticeTimeTrialView::Create(_built.Screen->TView().GetTransform());
  view.SetupHighscore(_formerBest);
  practice.AddPracticeTimeTrialView(&view);
  // The back button acts through the view, so the handler holds a Ref and checks it, in case the
  // view has gone before the screen.
  _clicks.push_back(_built.Screen->OnBackClicked.Add([view = core::Ref<PracticeTimeTrialView>(&view)] {
    if (view) view->ExitClicked();
  }));
}

void Practice::SetupPracticeEndless(GameEntity& practice) {
  // This type has no time limit, so -1 stands in place of a number of ticks.
  practice.AddTimerDuration(-1, 0);
  constexpr int32_t forever = std::numeric_limits<int32_t>::max();
  GameEntity& last = Match().Contexts().game.CreateEntity();  // repeats forever after the machine's script
  // The largest int32_t serves twice: here it places the command behind those of the script, and
  // below it is the number of repetitions.
  last.AddBallMachineCommand(forever);
  last.AddBallMachineVelocity(core::Vector3{0, 3, -30});
  last.AddBallMachineRepetitions(forever);
  auto& view = presentation::PracticeCalibrationView::Create(_built.Screen->TView().GetTransform());
  // Both back buttons share this handler. It does not call Leave but puts an exit event into the
  // match, which then decides how the practice ends. It captures the game context alone, not this
  // object.
  const auto leave = [game = &Match().Contexts().game] {
    GameEntity& event = game->CreateEntity();
    event.AddPracticeExitEvent(0, 0, 0, 0, "PressedExit");
    event.isPracticeValidEvent(true);
  };
  _clicks.push_back(view.BackClicked.Add(leave));
  _clicks.push_back(_built.Screen->OnBackClicked.Add(leave));
  view.AdjustSensitivityClicked.Add<&Practice::AdjustSensitivity>(this);
}

// The chosen sensitivity applies from the next swipe on. Gamepads need their cursor to choose it.
void Practice::AdjustSensitivity() {
  const auto slider = presentation::CreateSwipeCalibrationViewController(_services);
  _clicks.push_back(slider->SensitivityUpdated.Add([game = &Match().Contexts().game](float offset) {
    // Keeps a single modifier in the match: the first change creates the entity, and later ones
    // replace its value. The slider gives an offset from normal, so 0 becomes a factor of 1 and
    // 0.25 becomes 1.25.
    GameEntity* modifier = game->GetGroup(match::GameMatcher::SwipeModifier).GetSingleEntity();
    (modifier ? *modifier : game->CreateEntity()).ReplaceSwipeModifier(offset + 1);
  }));
  // Lets the cursor show while the slider is open; the handler below suppresses it again on
  // closing.
  GestureRecognizer::SetCursorSuppressed(false);
  _clicks.push_back(slider->Closed.Add([] { GestureRecognizer::SetCursorSuppressed(true); }));
  _built.Screen->PresentViewController(slider);
}

void Practice::PresentEnd(int32_t score) {
  // Changes the machine's state before the end view appears. Single expects exactly one ball
  // machine in the match.
  Match().Contexts().game.GetGroup(match::GameMatcher::BallMachine).Single().ReplaceBallMachineState(true);
  // Compares with the highscore read at the start, not with the stored one. Closing this view
  // leads to Leave.
  const auto end = core::Make<modes::PracticeEndViewController>(score, _formerBest);
  end->Closed.Add<&Practice::Leave>(this);
  GestureRecognizer::SetCursorSuppressed(false);
  _built.Screen->PresentViewController(end);
}

void Practice::Leave() {
  // The flag is set before `_exit` runs, so a second call does nothing, even one made from within
  // `_exit`. The match's own callback and the closing of the end view can both arrive here.
  if (!std::exchange(_hasLeft, true)) _exit();
}

}  // namespace ui
