/*
 * Puts the practice targets and the hit words into the scene, and keeps a reference to each object
 * made so that the destructor can destroy it. Each visual also gets a game entity, through which
 * other systems find it.
 */
#include "modes/practice/ground_targets.h"

#include "engine/core/scene_object.h"
#include "match/model/components/ground_target_visual_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "presentation/aim/ground_target_visual.h"
#include "presentation/aim/target_hit_visual.h"
#include "presentation/gameplay_assets_factory.h"

namespace modes {

GroundTargets::GroundTargets(match::GameContext& game) : _game(game) {
  presentation::TargetHitVisual& words = presentation::GameplayAssetsFactory().CreateTargetHitVisual();
  _objects.emplace_back(&words.GetObject());
  game.CreateEntity().AddTargetHitVisual(&words);
}

GroundTargets::~GroundTargets() {
  // FadeAway does not take its destroyed targets off this list, hence the test of each reference.
  for (const core::Ref<core::SceneObject>& object : _objects)
    if (object) object->Destroy();
}

void GroundTargets::Show(const GroundTargetFactory::Targets& targets) {
  for (const match::GroundTargetParameters& parameters : targets) {
    presentation::GroundTargetVisual& target = presentation::GameplayAssetsFactory().CreateGroundTarget();
    target.SetupWithParameters(parameters);
    _objects.emplace_back(&target.GetObject());
    _game.CreateEntity().AddGroundTargetVisual(&target);
  }
}

void GroundTargets::FadeAway() {
  for (match::GameEntity& target : _game.GetGroup(match::GameMatcher::GroundTargetVisual)) {
    // The visual goes first, while the component still leads to it. Removing the component then
    // takes the entity out of the group, so a second call does not meet it again.
    target.groundTargetVisual().Visual->Destroy();
    target.RemoveGroundTargetVisual();
    target.isDelayedDestruction(true);
  }
}

}  // namespace modes
