/*
 * Passes touches through the input systems of a match and shows what they make of them. The
 * constructor makes what lasts as long as the study: the gesture recognizer, the tap log's
 * connections and the speed bar. Read builds the rest anew, namely the trail, a world and three
 * features. Update runs one feature each frame and the other two at step times, with Measure
 * between them.
 */
#include "app/studies/swipe_study.h"

#include "engine/core/fields.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "match/assembly/factory/match_world.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/swipe_component.h"
#include "match/model/components/swipe_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/swipe_buffer.h"
#include "match/rules/fixed_timer_systems.h"
#include "match/rules/input/input_systems.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/match_build.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/input/gesture_recognizer.h"
#include "presentation/input/input_systems.h"
#include "presentation/input/swipe_speed_bar.h"
#include "presentation/input/swipe_trail.h"

namespace app {

using core::SceneObject;

// The recognizer, the bar's canvas and the trail's parts are all placed below this object, so the
// destructor has only one thing to destroy.
SwipeFeedbackTest::SwipeFeedbackTest(std::shared_ptr<const match::GameplayContent> content)
    : BallStudy(std::move(content)), _stage(&SceneObject::Create("SwipeFeedback")) {
  const presentation::GameplayAssetsFactory assets;
  _gestures = &SceneObject::Create("GestureRecognizer", &_stage->GetTransform())
                   .Add<presentation::GestureRecognizer>();
  _tapped = _gestures->Tapped.Add([this](core::Vector2) { Log("TAPPED"); });
  _doubleTapped = _gestures->DoubleTapped.Add([this](core::Vector2) { Log("double TAPPED"); });
  ui::Canvas& screen = ui::Canvas::Create("SwipeSpeedBar", 2);
  screen.GetTransform().SetParent(&_stage->GetTransform());
  _bar = &assets.CreateSwipeSpeedBar();
  _bar->GetTransform().SetParent(&screen.GetTransform(), false);
}

SwipeFeedbackTest::~SwipeFeedbackTest() {
  if (_stage) _stage->Destroy();
}

// Runs the same systems as matches, in a world that has only the finger.
void SwipeFeedbackTest::Read(const json::Value& fields) {
  SetGround(fields);
  _gestures->SetSwipeParameters({_config, &_config->SwipeTimeParameters});
  _rows = json::Read<size_t>(fields.At("log").At("rows"));
  if (_trail) _trail->GetObject().Destroy();
  const presentation::GameplayAssetsFactory assets;
  const auto trail = assets.CreateSwipeLineTrail();
  _trail = trail->SwipeTrail;
  for (SceneObject* part : {&trail->SwipeTrail->GetObject(), &trail->SwipeTrailColor->GetObject()})
    part->GetTransform().SetParent(&_stage->GetTransform());

  // The features were built with a reference to the old contexts, so they are dropped before those
  // are replaced.
  _eachFrame = _eachStep = _afterStep = nullptr;
  _contexts = std::make_unique<match::RudaraContexts>(1);
  _contexts->gameState.CreateEntity().AddRules(match::CreatePracticeRules(_content->Court));
  _contexts->game.CreateEntity().isSwipeTime(true);
  match::GameEntity& swipe = _contexts->game.CreateEntity();
  swipe.AddSwipeVisual(trail->SwipeTrail, trail->SwipeTrailColor);
  swipe.AddOwner(1);
  swipe.isTouchFeedback(true);

  // Filled on the first Read and shared by later ones. It is never destroyed, so nothing depends
  // on the order of destruction at exit.
  static const match::SystemRegistry& registry = *[] {
    auto* const made = new match::SystemRegistry;
    match::RegisterFixedTimerSystems(*made);
    match::RegisterInputSystems(*made);
    presentation::RegisterInputSystems(*made);
    return made;
  }();
  match::MatchBuild build{.Contexts = *_contexts,
                          .Config = _config,
                          .RemoteConfig = std::make_shared<match::GameplayRemoteConfig>()};
  // The services want a shared pointer, but the scene owns the recognizer, so the deleter does
  // nothing. This pointer doesn't keep the recognizer alive, and the features must not run once
  // the stage is destroyed.
  const std::shared_ptr<presentation::GestureRecognizer> source(_gestures.Get(), [](auto*) {});
  build.Services.Provide<match::ISwipeSource>(source);
  // Points to a member of the recognizer while sharing the count of the pointer above.
  build.Services.Provide(std::shared_ptr<presentation::InputThrottle>(source, &source->InputThrottle));
  const auto make = [&](std::vector<match::SystemId> ids) { return registry.MakeFeature("", ids, build); };
  _eachFrame = make({"SwipeVisualSystem"});
  _eachStep = make({"FixedTimerSystems", "InputHandlerSystem", "SwipeColorVisualSystem",
                    "SwipeEnableVisualSystem", "TouchFeedbackVisibilitySystem"});
  // Kept apart from the step's other systems so that Measure can look at the swipe and the ended
  // touch before the cleanup runs.
  _afterStep = make({"SwipeCleanupSystem", "InputCleanupSystem"});
}

void SwipeFeedbackTest::Update() {
  if (render::Camera* const camera = render::Camera::Main()) _trail->SetCamera(*camera);
  // At most one step runs per frame, and the wait starts afresh after it. If Step() were 0.02 with
  // frames of 0.016 s, the first frame would run a step, the second would leave 0.004 s, and the
  // third would run the next step.
  _untilStep -= core::Time::Delta();
  if (_untilStep <= 0) {
    _untilStep = Step();
    _eachStep->Execute();
    Measure();
    _afterStep->Execute();
  }
  _eachFrame->Execute();
}

void SwipeFeedbackTest::Measure() {
  const bool hasEnded = !_contexts->input.GetGroup(match::InputMatcher::TouchEnded).IsEmpty();
  for (const match::GameEntity& entity : _contexts->game.GetGroup(match::GameMatcher::Swipe)) {
    const match::SwipeBuffer& swipe = *entity.swipe().Buffer;
    const auto& parameters = _config->SwipeTimeParameters;
    // The speed comes from the time spent swiping, not from the distance, so the bar can already
    // show it for a swipe with a single point.
    const float speed = parameters.GetSpeedNormalizedWithTimeSwiping(swipe.GetSwipeTime());
    _bar->Show();
    _bar->SetRatio(speed, speed);
    if (hasEnded) _bar->TriggerFeedback();
    // One point has no length or direction yet. The values of the previous swipe stay listed until
    // there are two.
    if (swipe.PointCount() < 2) continue;
    Tell("Seconds", swipe.GetSwipeTime());
    Tell("Speed, 0 to 1", speed);
    Tell("Length", parameters.LengthNormalizationWithSwipeLength(swipe.GetSwipeVector().Magnitude()));
    Tell("Straightness", swipe.GetStraightness());
  }
}

// Read can lower the number of rows while lines are kept, which is why a loop trims them: with 20
// lines and rows cut to 5, the next tap makes 21 and drops the 16 oldest. Until that tap the old
// list stays. Each line begins with a line break, so the list starts below its name.
void SwipeFeedbackTest::Log(const std::string& gesture) {
  _lines.push_back(gesture + " - frame " + std::to_string(core::Time::FrameCount()));
  while (_lines.size() > _rows) _lines.pop_front();
  std::string text;
  for (const std::string& line : _lines) text += "\n" + line;
  Tell("Taps", text);
}

}  // namespace app
