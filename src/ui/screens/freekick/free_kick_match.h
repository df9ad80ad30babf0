#pragma once

#include "modes/free_kick/free_kick_match.h"
#include "ui/screens/match/ball_machine_match.h"

namespace match {
struct PlayerGameplayProfile;
}

namespace ui {

class FreeKickTutorialView;
class MatchFrame;
inline constexpr const char* kFreeKickTour = "FreeKickWorldCup2026Grass";  // the tour whose arena is used

// A free kick match, from its first ball or from where the player left it, or the tutorial before the first
// match. It shows in `frame`, and closes the frame at the end.
class FreeKickMatch final : public core::Object {
 public:
  // Called by the match. The match may be destroyed afterwards, but not within the call.
  struct Callbacks {
    std::function<void(modes::FreeKickSetup::State)> Track;
    std::function<void(modes::FreeKickSetup::State, modes::FreeKickSetup::HUDController)> Finish;
    std::function<void()> Learned;
  };
  FreeKickMatch(const Services& services, std::shared_ptr<MatchFrame> frame,
                metagame::FreeKickMatchData record, match::PlayerGameplayProfile player, Callbacks callbacks);
  ~FreeKickMatch() override;

  match::ClientMatch& Match() const { return *_built.Match; }

  static metagame::FreeKickMatchData TutorialRecord(const std::string& characterId, bool isForced);

 private:
  const std::shared_ptr<MatchFrame> _frame;
  const BallMachineMatch _built;
};

}  // namespace ui
