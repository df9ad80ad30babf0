#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
class InputEntity;
struct GameplayRemoteConfig;
}  // namespace match

namespace presentation {

class InputSpeedMeterVisibilitySystem : public ecs::IExecuteSystem {
 public:
  InputSpeedMeterVisibilitySystem(match::Contexts& contexts,
                                  const std::shared_ptr<match::GameplayRemoteConfig>& remoteConfig);
  void Execute() override;

 private:
  void ShowSwipes();
  void ShowSavedStrokes();
  void ShowStrokes();
  void Hide(match::GameEntity& meter);
  void HideThoseOf(const ecs::Group<match::GameEntity>& players);

  match::Contexts& _contexts;
  const float _maxTimeToLand;
  const ecs::Group<match::GameEntity> _aiming, _stroking, _finished, _noStroke, _savedStrokes, _meters,
      _balls;
  const ecs::Group<match::GameStateEntity> _rallyStarts;
  const ecs::Group<match::InputEntity> _touchEnded;
};

// Keeps it beside its player, inside the picture and always of the same size there.
class InputSpeedMeterPositionAndScaleSystem : public ecs::IExecuteSystem {
 public:
  explicit InputSpeedMeterPositionAndScaleSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _meters, _cameras;
};

}  // namespace presentation
