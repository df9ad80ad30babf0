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
  // `lesson` says where he begins and who wants to know what he has learned. Its screen is made here.
  FirstLesson(const Services& services, std::shared_ptr<MatchFrame> frame,
              match::PlayerGameplayProfile player, modes::CourtLesson lesson);
  ~FirstLesson() override;

  std::optional<core::Vector2> PlaceToTap() const;  // while the court beckons, in pixels
  match::ClientMatch& Match() const { return *_built.Match; }

 private:
  const std::shared_ptr<MatchFrame> _frame;
  const std::shared_ptr<ChapterFrameRates> _frameRates;
  const std::shared_ptr<LessonScreen> _screen;
  const BallMachineMatch _built;
  core::CancelSource _left;
};

}  // namespace ui
