#pragma once

#include "engine/core/cancel.h"
#include "match/assembly/data/player_gameplay_profile.h"
#include "ui/screens/match/ball_machine_match.h"

namespace modes {
struct CourtLesson;
}

namespace ui {

class ChapterFrameRates;
class LessonScreen;
class MatchFrame;

// The match in which a new player learns to swipe and to run, and beats the coach.
class FirstLesson : public core::Object {
 public:
  // `lesson` has the chapters that the player still needs, and the callbacks for their progress. The
  // constructor sets its Screen.
  FirstLesson(const Services& services, std::shared_ptr<MatchFrame> frame,
              match::PlayerGameplayProfile player, modes::CourtLesson lesson);
  ~FirstLesson() override;

  std::optional<core::Vector2> PlaceToTap() const;  // in pixels; none unless the lesson points at a place
  match::ClientMatch& Match() const { return *_built.Match; }

 private:
  const std::shared_ptr<MatchFrame> _frame;
  const std::shared_ptr<ChapterFrameRates> _frameRates;
  const std::shared_ptr<LessonScreen> _screen;
  const BallMachineMatch _built;
  core::CancelSource _left;
};

}  // namespace ui
