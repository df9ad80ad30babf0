#pragma once

#include "engine/core/ref.h"
#include "engine/core/vector.h"
#include "metagame/model/minigames/free_kick.h"

namespace core {
class Transform;
}
namespace match {
class ClientMatch;
class FreeKickGameState;
}  // namespace match

namespace modes {

class FreeKickGameplayHUDViewController;
class IFreeKickTutorialView;

// The place of the ball machine, beside the goal.
inline constexpr core::Vector3 kFreeKickMachine{4.115f, 0, 11.89f};

struct FreeKickSetup {
  using State = std::shared_ptr<match::FreeKickGameState>;
  using HUDController = std::shared_ptr<FreeKickGameplayHUDViewController>;

  metagame::FreeKickMatchData Match;
  // All of these may be null.
  std::function<void(State)> TrackMatchProgress;
  std::function<void(State, HUDController)> EndMatch;
  HUDController HUD;
  core::Ref<IFreeKickTutorialView> Tutorial;
  std::function<void()> TutorialCompleted;
};

// Turns a new match of ClientMatchKind::FreeKick into the one that `setup.Match` describes, from its first
// ball or from where the player left it. Goal and obstacles go below `court`.
FreeKickSetup::State SetupFreeKick(match::ClientMatch& match, const FreeKickSetup& setup,
                                   core::Transform& court);

}  // namespace modes
