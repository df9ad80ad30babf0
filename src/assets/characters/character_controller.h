#pragma once

#include "assets/characters/look.h"
#include "engine/animation/controller.h"

namespace assets {

// What a character does in a match, steered by the parameters that the match's animation systems write.
std::shared_ptr<const animation::Controller> MatchController(bool leftHanded);

// In menus: it stands, and waves on "Taunt" unless it is "Neutral".
std::shared_ptr<const animation::Controller> MenuController(bool leftHanded, MenuStance stance);

// Who has won a cup lifts it ("Lift"), and then holds it up ("Held").
std::shared_ptr<const animation::Controller> CupController(bool leftHanded);

// At the prize wheel: serves on "Service_Prepare", cheers on "Celebration", and begins anew on "Reset".
std::shared_ptr<const animation::Controller> WheelController(bool leftHanded);

// A ball that was let pass is forgotten as the character leaves that state.
struct FlyByBehaviour : animation::StateBehaviour {
  void OnExit(animation::Animator& animator) override;
};

}  // namespace assets
