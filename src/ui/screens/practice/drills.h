#pragma once

#include "match/assembly/data/player_gameplay_profile.h"
#include "ui/screens/match/ball_machine_match.h"

namespace ui {

class MatchFrame;

// A coach's lessons with the ball machine: the player hits targets, for points, and then strikes hard. At the
// end the coach announces the match that `finished` may begin.
class Drills final : public core::Object {
 public:
  Drills(const Services& services, std::shared_ptr<MatchFrame> frame, match::PlayerGameplayProfile player,
         std::function<void()> finished);
  ~Drills() override;

  match::ClientMatch& Match() const { return *_built.Match; }

 private:
  void AddSteps(std::function<void()> finished);
  void ShowProgress();

  const std::shared_ptr<MatchFrame> _frame;
  const BallMachineMatch _built;
};

}  // namespace ui
