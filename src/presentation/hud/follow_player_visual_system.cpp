/*
 * Moves each follower's visual to its player's place on the canvas once per Execute. The player's
 * world position goes through the camera to canvas coordinates, gets the follower's offset, is
 * kept within limits, and is then approached smoothly.
 */
#include "presentation/hud/follow_player_visual_system.h"

#include "engine/core/approach.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/ui/rect_transform.h"
#include "match/model/components/follow_player_component.h"
#include "match/model/components/gameplay_camera_component.h"
#include "match/model/components/position_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/camera/i_gameplay_camera.h"

namespace presentation {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;

namespace {
constexpr float kRoomForText = 150;  // on either side
constexpr float kRoomForHud = 570;   // for the scores and the banner below them
}  // namespace

FollowPlayerVisualSystem::FollowPlayerVisualSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _followers(contexts.game.GetGroup(G::FollowPlayer)),
      _cameras(contexts.game.GetGroup(G::GameplayCamera)) {}

void FollowPlayerVisualSystem::Execute() {
  // Derived from the frame's duration, and the same for all followers in this frame.
  const float share = core::ShareOfWay(0.6f, core::Time::Delta());
  for (const GameEntity& follower : _followers) {
    auto& following = follower.followPlayer();
    // Counts on exactly one entity having this player id.
    const GameEntity& player = _contexts.game.GetEntitiesWithPlayer(following.PlayerId).Single();
    for (const GameEntity& camera : _cameras) {
      const ui::RectTransform& canvas = *following.CanvasRectTransform;
      Vector3 target =
          GetScreenPosition(canvas, camera.gameplayCamera().Interface->Camera(), player.position().Position) +
          following.Offset;
      // On a canvas 1080 wide, x stays between -390 and 390. Below a width of 300 the difference
      // would be negative and the limits would swap, so it stops at 0 and the visual stays in the
      // middle.
      const float farthest = std::max(canvas.Size().x / 2 - kRoomForText, 0.f);
      target.x = core::Clamp(target.x, -farthest, farthest);
      // Only the top is limited: on a canvas 1920 high, y goes no higher than 960 - 570 = 390.
      target.y = std::min(target.y, canvas.Size().y / 2 - kRoomForHud);
      core::Transform& visual = following.Visual->GetTransform();
      const Vector3 from = visual.LocalPosition();
      // While `Lerp` is false, the factor is 1 and the visual jumps straight to its target instead
      // of gliding in from an old place. Afterwards it covers only a share of the way: from 100
      // towards 200 with a share of 0.25, it reaches 125.
      visual.SetLocalPosition(from + (target - from) * (following.Lerp ? share : 1));
      following.Lerp = true;
    }
  }
}

Vector3 FollowPlayerVisualSystem::GetScreenPosition(const ui::RectTransform& canvas,
                                                    const render::Camera& camera, Vector3 position) {
  const core::Vector2 size = canvas.Size();
  // The viewport runs from 0 to 1, so 0.5 is the middle. A point at 0.75 on a canvas 1080 wide
  // gives x = 270.
  const Vector3 seen = camera.WorldToViewport(position);
  return {size.x * (seen.x - 0.5f), size.y * (seen.y - 0.5f), 0};
}

void RegisterFollowPlayerVisualSystem(match::SystemRegistry& registry) {
  match::AddSystem<FollowPlayerVisualSystem>(registry);
}

}  // namespace presentation
