#include "engine/core/transform.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/aim_component.h"
#include "match/model/components/ball_score_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/gameplay_camera_component.h"
#include "match/model/components/input_speed_meter_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/saved_stroke_input_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/camera/i_gameplay_camera.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/effects/visible_area_at.h"
#include "presentation/input/input_speed_meter.h"
#include "presentation/input/swipe_bar_systems.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;
constexpr float kHeightShare = 0.05f;  // of the picture

class InputSpeedMeterVisibilitySystem : public ecs::IExecuteSystem {
 public:
  InputSpeedMeterVisibilitySystem(match::Contexts& contexts,
                                  const std::shared_ptr<match::GameplayRemoteConfig>& remoteConfig)
      : _contexts(contexts),
        _maxTimeToLand(remoteConfig->MaxTTL),
        _aiming(contexts.game.GetGroup(G::AllOf(G::Aim, G::Player, G::StrokeContact))),
        _stroking(contexts.game.GetGroup(G::AllOf(G::Player, G::Stroking))),
        _finished(contexts.game.GetGroup(G::AllOf(G::Player, G::Stroker).NoneOf(G::Stroking))),
        _noStroke(contexts.game.GetGroup(G::AllOf(G::MinigamePlayer, G::MinigameNoStroke, G::Player))),
        _savedStrokes(contexts.game.GetGroup(G::SavedStrokeInput)),
        _meters(contexts.game.GetGroup(G::InputSpeedMeter)),
        _balls(contexts.game.GetGroup(G::BallScore)),
        _rallyStarts(
            contexts.gameState.GetGroup(match::GameStateMatcher::AnyOf(S::StartRally, S::RetryServe))),
        _touchEnded(contexts.input.GetGroup(match::InputMatcher::TouchEnded)) {}

  void Execute() override {
    HideMetersOf(_noStroke);
    if (!_touchEnded.IsEmpty()) ShowSwipes();
    ShowSavedStrokes();
    ShowStrokes();
    HideMetersOf(_finished);
    if (!_rallyStarts.IsEmpty())
      for (GameEntity& meter : _meters) Hide(meter);
  }

 private:
  void ShowSwipes() {
    for (const GameEntity& player : _aiming)
      for (GameEntity& meter : _contexts.game.GetEntitiesWithInputSpeedMeter(player.player().Id)) {
        meter.inputSpeedMeter().Visual->ShowWhenAiming(player.aim().NormalizedSpeed);
        meter.isShowed(true);
        meter.isVisible(true);
      }
  }

  void ShowSavedStrokes() {
    for (const GameEntity& saved : _savedStrokes) {
      const auto& stroke = saved.savedStrokeInput();
      const float used = NormalizedSpeedOf(stroke.TimeToLand, stroke.MinTimeToLand, _maxTimeToLand);
      for (GameEntity& meter : _contexts.game.GetEntitiesWithInputSpeedMeter(stroke.PlayerId))
        for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(stroke.PlayerId))
          if (player.hasStrokeContact())
            for (const GameEntity& ball : _balls)
              meter.inputSpeedMeter().Visual->ShowFromSavedInput(stroke.SwipeNormalizedSpeed, used,
                                                                 float(ball.ballScore().Score) / 100);
    }
  }

  void ShowStrokes() {
    for (const GameEntity& player : _stroking) {
      const auto& stroke = player.stroking();
      const float used = NormalizedSpeedOf(stroke.TimeToLand, stroke.MinTimeToLand, _maxTimeToLand);
      for (GameEntity& meter : _contexts.game.GetEntitiesWithInputSpeedMeter(player.player().Id)) {
        if (meter.isShowed()) continue;
        for (const GameEntity& ball : _balls)
          meter.inputSpeedMeter().Visual->ShowFromStroking(stroke.SwipeNormalizedSpeed, used,
                                                           float(ball.ballScore().Score) / 100);
        meter.isShowed(true);
        meter.isVisible(true);
      }
    }
  }

  void Hide(GameEntity& meter) {
    meter.inputSpeedMeter().Visual->ForceHide();
    meter.isShowed(false);
    meter.isVisible(false);
  }

  void HideMetersOf(const ecs::Group<GameEntity>& players) {
    for (const GameEntity& player : players)
      for (GameEntity& meter : _contexts.game.GetEntitiesWithInputSpeedMeter(player.player().Id)) Hide(meter);
  }

  match::Contexts& _contexts;
  const float _maxTimeToLand;
  const ecs::Group<match::GameEntity> _aiming, _stroking, _finished, _noStroke, _savedStrokes, _meters,
      _balls;
  const ecs::Group<match::GameStateEntity> _rallyStarts;
  const ecs::Group<match::InputEntity> _touchEnded;
};

// Keeps the meter beside its player, inside the picture and always of the same size there.
class InputSpeedMeterPositionAndScaleSystem : public ecs::IExecuteSystem {
 public:
  explicit InputSpeedMeterPositionAndScaleSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _meters(contexts.game.GetGroup(G::AllOf(G::InputSpeedMeter, G::RootTransform, G::Visible))),
        _cameras(contexts.game.GetGroup(G::GameplayCamera)) {}

  void Execute() override {
    for (const GameEntity& camera : _cameras)
      for (GameEntity& meter : _meters)
        for (const GameEntity& player :
             _contexts.game.GetEntitiesWithPlayer(meter.inputSpeedMeter().OwnerId)) {
          const Vector3 feet = player.characterVisual().Visual->GetTransform().Position();
          const VisibleAreaAt view(camera.gameplayCamera().Interface->Camera(), feet);
          const float height = view.Size.y * kHeightShare, scale = height / InputSpeedMeter::Height;
          const float halfWidth = InputSpeedMeter::HalfWidth * scale;
          meter.inputSpeedMeter().Visual->SetScale(scale);

          // The smaller the player looks, the farther aside the meter is, up to beyond the racket's reach.
          constexpr float nearest = 0.3f, beyondReach = 1.1f;
          const match::GameplayAttributes& body = *player.gameplayAttributes().CharacterAttributes;
          const float nearness = core::Clamp01(height / body.Height());
          const float aside = halfWidth + core::Lerp(nearest, beyondReach * body.Reach(), nearness);
          meter.rootTransform().Transform->SetPosition(
              view.Inside(feet - view.Right * aside + view.Up * (height / 2), {2 * halfWidth, height}));
        }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _meters, _cameras;
};

}  // namespace

void RegisterInputSpeedMeterSystems(match::SystemRegistry& registry) {
  match::AddSystems<InputSpeedMeterVisibilitySystem, InputSpeedMeterPositionAndScaleSystem>(registry);
}

}  // namespace presentation
