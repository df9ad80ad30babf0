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

// Matches that run on this device alone allow all energy drinks, unless these are switched off altogether.
bool AreEnergyDrinksAllowed(const match::MatchBuildContext& context);

// Creates the button for the local player's energy drinks, if the player has some and the match allows them.
void CreateEnergyDrinkButton(core::Transform& screen, GameplayCamera& camera,
                             match::MatchBuildContext& context, const match::GameEntity& player);

// Creates the signs of both players' skills, the local player's energy drinks and the button to give up.
// Inputs are no longer sent once `camera` is gone, which is destroyed when the match ends.
void CreateMatchControls(GameplayViewController& screen, GameplayCamera& camera,
                         match::MatchBuildContext& context, const match::GameEntity& player);

}  // namespace presentation
