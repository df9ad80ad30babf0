#pragma once

#include "modes/tutorial/lesson_chapter.h"

namespace modes {

// Points against the coach, who serves and returns two balls at most, until the player has won two.
class CoachMatchChapter final : public LessonChapter {
 public:
  using LessonChapter::LessonChapter;
  core::Task<> Play() override;

 protected:
  void OnStep() override;

 private:
  void ReplaceMachineWithCoach() const;
  void PreparePoint();
  core::Task<bool> PlayPoint();  // true if the player has won it
  std::optional<bool> Result() const;
  core::Task<> LetRoll(float seconds);  // the ball of a point that is over

  // What the coach does
  void Serve();
  void Return();
  void Strike(core::Vector3 velocity, core::Vector3 target) const;
  void Receive() const;
  void RateSwipe() const;

  bool _isRunning = false;  // a point
  int32_t _returned = 0;
};

}  // namespace modes
