#pragma once

#include "match/bullseye/bullseye_result.h"
#include "modes/bullseye/bullseye_hud.h"
#include "ui/screens/match/ball_machine_match.h"

namespace match {
struct GameplayRemoteConfig;
struct PlayerGameplayProfile;
}  // namespace match
namespace modes {
class BullseyeGameplayCamera;
class BullseyeSetupViewController;
}  // namespace modes

namespace ui {

class MatchFrame;

// The court of a bullseye match, on which the player can play one run after the other. BullseyeConnection
// connects the court to servers. The court shows in `frame`, and closes the frame at the end.
class BullseyeMatch final : public core::Object {
 public:
  struct Views {
    std::shared_ptr<modes::BullseyeSetupViewController> Setup;
    std::shared_ptr<match::IBullseyeResult> Result;
  };
  BullseyeMatch(const Services& services, std::shared_ptr<MatchFrame> frame,
                match::PlayerGameplayProfile player, std::vector<modes::BullseyeHUDRewardInfo> rewards,
                Views views, bool isRejoined);
  ~BullseyeMatch() override;

  const std::shared_ptr<match::ClientMatch>& Match() const { return _built.Match; }
  const std::shared_ptr<match::GameplayRemoteConfig>& Timing() const { return _timing; }
  presentation::GameplayBasicViewController& Screen() const { return *_built.Screen; }
  modes::BullseyeHUDView& Hud() const { return *_hud; }
  modes::BullseyeGameplayCamera& Camera() const { return *_camera; }

 private:
  const std::shared_ptr<MatchFrame> _frame;
  const std::shared_ptr<match::GameplayRemoteConfig> _timing;
  const BallMachineMatch _built;
  core::Ref<modes::BullseyeHUDView> _hud;
  core::Ref<modes::BullseyeGameplayCamera> _camera;
};

}  // namespace ui
