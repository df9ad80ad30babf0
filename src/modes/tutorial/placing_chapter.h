#pragma once

#include "modes/tutorial/lesson_chapter.h"

namespace modes {

// The coach stands on one side, and the ball has to go to the other: first right, then left.
class PlacingChapter final : public LessonChapter {
 public:
  using LessonChapter::LessonChapter;
  core::Task<> Play() override;

 private:
  void PlacePlayers(int32_t point) const;
  core::Task<bool> PlayBall();  // true if the ball has landed on the right side
};

}  // namespace modes
