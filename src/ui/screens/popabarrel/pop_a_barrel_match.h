#pragma once

#include "modes/pop_a_barrel/pop_a_barrel_match.h"
#include "ui/screens/match/ball_machine_match.h"

namespace match {
struct PlayerGameplayProfile;
struct PopABarrelMatchData;
}  // namespace match

namespace ui {

class MatchFrame;
class PopABarrelGameplayHUDView;
class ViewController;
inline constexpr const char* kPopABarrelTour = "PopABarrel";  // the tour whose arena is used

// A match against barrels, from its first tick or from where the player left it. It shows in `frame`, and
// closes the frame at the end.
class PopABarrelMatch final : public core::Object {
 public:
  using Callback = modes::PopABarrelSetup::Callback;

  // `track` receives the state of the match now and then, `finish` once at its end. The match may be
  // destroyed then, but not within the call.
  PopABarrelMatch(const Services& services, std::shared_ptr<MatchFrame> frame,
                  match::PopABarrelMatchData record, match::PlayerGameplayProfile player, int32_t initialXp,
                  Callback track, Callback finish);
  ~PopABarrelMatch() override;

  match::ClientMatch& Match() const { return *_built.Match; }
  ViewController& Screen() const;
  void HideHud();

 private:
  const std::shared_ptr<MatchFrame> _frame;
  const BallMachineMatch _built;
  core::Ref<PopABarrelGameplayHUDView> _hud;
};

}  // namespace ui
