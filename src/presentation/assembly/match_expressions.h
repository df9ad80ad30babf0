#pragma once

namespace match {
class GameEntity;
struct MatchBuildContext;
}  // namespace match

namespace render {
class Camera;
}

namespace presentation {

class GameplayCamera;
class GameplayViewController;

// Lets players express themselves: creates the bubbles of both and the local player's panel. Emojis are no
// longer sent once `camera` is gone, which is destroyed when the match ends.
void CreateExpressions(GameplayViewController& screen, GameplayCamera& camera, render::Camera& victoryCamera,
                       match::MatchBuildContext& context, match::GameEntity& player,
                       match::GameEntity& opponent);

}  // namespace presentation
