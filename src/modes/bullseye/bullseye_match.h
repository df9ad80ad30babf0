#pragma once

#include "engine/core/ref.h"
#include "match/assembly/client/client_match.h"

namespace core {
class Transform;
}
namespace match {
class BullseyeMatchSetup;
}

namespace modes {

class BullseyeGameplayCamera;
class BullseyeHUDView;

// Where a player starts a game.
class BullseyeSetupViewController {
 public:
  virtual ~BullseyeSetupViewController() = default;
  virtual void ShowView() = 0;
};

struct BullseyeSetup {
  core::Ref<BullseyeHUDView> HUD;
  core::Ref<BullseyeGameplayCamera> Camera;
  std::shared_ptr<BullseyeSetupViewController> SetupView;  // may be null
  bool IsRejoined = false;                                 // in the middle of a game: nobody shows him around
};

// How it ends shows the match::IBullseyeResult among the settings' services.
//
// Of a match at the target, which is the same as its server's: whoever plays has the game's own cards, and his own hand.
match::ClientMatch::Settings BullseyeSettings(const match::BullseyeMatchSetup& rules,
                                              match::PlayerGameplayProfile player,
                                              const metagame::MetagameConfigCollection& configs);

// Puts the target on its court. What is shown of it goes below `court`.
void SetupBullseye(match::ClientMatch& match, const match::BullseyeMatchSetup& rules,
                   const BullseyeSetup& setup, core::Transform& court);

void RegisterBullseyeSystems(match::SystemRegistry& registry);

}  // namespace modes
