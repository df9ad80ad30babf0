#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/event.h"
#include "ui/screens/match/ball_machine_match.h"

namespace match {
class GameEntity;
}

namespace ui {

class MatchFrame;

ENUM(PracticeType, int32_t, TimeTrial, SwipeCalibration)
inline constexpr const char* kPracticeTour = "Tour1";          // sets the rules
inline constexpr const char* kPracticeCourt = "TourPractice";  // is shown

// The player alone with the ball machine: for a minute, to beat their highscore, or without end, to adjust
// the sensitivity of swipes. It shows in `frame`, and closes the frame at the end.
class Practice final : public core::Object {
 public:
  // `exit` is called when the player leaves. The practice may be destroyed then, but not within the call.
  Practice(const Services& services, std::shared_ptr<MatchFrame> frame, PracticeType type,
           match::PlayerGameplayProfile player, std::function<void()> exit);
  ~Practice() override;

  match::ClientMatch& Match() const { return *_built.Match; }

 private:
  match::GameEntity& CreatePracticeEntity();
  void SetupPracticeTimeTrial(match::GameEntity& practice);
  void SetupPracticeEndless(match::GameEntity& practice);
  void PresentEnd(int32_t score);
  void AdjustSensitivity();
  void Leave();

  const Services _services;
  const std::shared_ptr<MatchFrame> _frame;
  const std::function<void()> _exit;
  const BallMachineMatch _built;
  const int32_t _formerBest;  // kept, as the match overwrites the stored one before the end shows
  std::vector<core::Connection> _clicks;
  bool _hasLeft = false;
};

}  // namespace ui
