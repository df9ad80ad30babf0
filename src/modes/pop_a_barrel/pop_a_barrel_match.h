#pragma once

#include "engine/core/vector.h"

namespace core {
class Transform;
}
namespace match {
class ClientMatch;
class PopABarrelGameState;
}  // namespace match

namespace modes {

class IPopABarrelHUD;
class IPopABarrelRewards;

// The place of the ball machine, far from the player.
inline constexpr core::Vector3 kPopABarrelMachine{0, 0, 12.5f};

struct PopABarrelSetup {
  using Callback = std::function<void(std::shared_ptr<match::PopABarrelGameState>)>;

  std::shared_ptr<match::PopABarrelGameState> State;
  bool LegacyCollisionDetection = false, PendingAutomaticWalkBehaviourEnabled = false;
  float EarlyMissedTimeoutMultiplier = 1;
  // All of these may be null.
  Callback TrackMatchProgress, EndMatch;
  std::shared_ptr<IPopABarrelHUD> HUD;
  std::shared_ptr<IPopABarrelRewards> Rewards;
};

// Turns a new match of ClientMatchKind::PopABarrel into the one that `setup.State` describes, from its first
// tick or from where the player left it. Barrels and bomb boxes become children of `court`.
void SetupPopABarrel(match::ClientMatch& match, const PopABarrelSetup& setup, core::Transform& court);

}  // namespace modes
