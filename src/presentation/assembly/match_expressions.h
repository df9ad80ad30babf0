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

// Lets the players of a match say things: both their bubbles, and the local player's panel. Nothing more is
// sent once the camera is gone, which goes with the match.
void CreateExpressions(GameplayViewController& screen, GameplayCamera& camera, render::Camera& victoryCamera,
                       match::MatchBuildContext& context, match::GameEntity& player,
                       match::GameEntity& opponent);

}  // namespace presentation
