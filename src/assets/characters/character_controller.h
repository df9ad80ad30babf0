#pragma once

#include "assets/characters/look.h"
#include "engine/animation/controller.h"

namespace assets {

// A character's movements in a match, driven by the parameters that the match's animation systems set.
std::shared_ptr<const animation::Controller> MatchController(bool leftHanded);

// In menus, the character stands, and waves on "Taunt" unless "Neutral" is set.
std::shared_ptr<const animation::Controller> MenuController(bool leftHanded, MenuStance stance);

// The winner of a cup lifts it ("Lift") and then holds it up ("Held").
std::shared_ptr<const animation::Controller> CupController(bool leftHanded);

// At the prize wheel, the character serves on "Service_Prepare", cheers on "Celebration" and starts again on
// "Reset".
std::shared_ptr<const animation::Controller> WheelController(bool leftHanded);

// Resets "FlyBy", a ball that the character let pass, when the animation leaves that state.
struct FlyByBehaviour : animation::StateBehaviour {
  void OnExit(animation::Animator& animator) override;
};

}  // namespace assets
