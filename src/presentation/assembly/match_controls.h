#pragma once

namespace core {
class Transform;
}
namespace match {
class GameEntity;
struct MatchBuildContext;
}  // namespace match

namespace presentation {

class GameplayCamera;
class GameplayViewController;

// Matches on this device alone allow whatever their player brings.
bool AreEnergyDrinksAllowed(const match::MatchBuildContext& context);

// The button of the local player's energy drinks, if he has brought some that the match allows.
void CreateEnergyDrinkButton(core::Transform& screen, GameplayCamera& camera,
                             match::MatchBuildContext& context, const match::GameEntity& player);

// The signs of what both players can do, the local player's energy drinks and his way out. Nothing more is
// sent once the camera is gone, which goes with the match.
void CreateMatchControls(GameplayViewController& screen, GameplayCamera& camera,
                         match::MatchBuildContext& context, const match::GameEntity& player);

}  // namespace presentation
