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

// The screen from which a player starts a game.
class BullseyeSetupViewController {
 public:
  virtual ~BullseyeSetupViewController() = default;
  virtual void ShowView() = 0;
};

struct BullseyeSetup {
  core::Ref<BullseyeHUDView> HUD;
  core::Ref<BullseyeGameplayCamera> Camera;
  std::shared_ptr<BullseyeSetupViewController> SetupView;  // may be null
  bool IsRejoined = false;  // true in the middle of a game, which has no introduction
};

// Returns the settings of a bullseye match, which are the same as its server's. All players get the same
// cards; only whether they play left-handed depends on their own champion.
//
// The match::IBullseyeResult among the settings' services shows how the match ends.
match::ClientMatch::Settings BullseyeSettings(const match::BullseyeMatchSetup& rules,
                                              match::PlayerGameplayProfile player,
                                              const metagame::MetagameConfigCollection& configs);

// Puts the target on the match's court. Its visuals go below `court`.
void SetupBullseye(match::ClientMatch& match, const match::BullseyeMatchSetup& rules,
                   const BullseyeSetup& setup, core::Transform& court);

void RegisterBullseyeSystems(match::SystemRegistry& registry);

}  // namespace modes
