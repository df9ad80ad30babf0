#pragma once

#include "modes/tutorial/lesson_chapter.h"

namespace modes {

// A machine throws, and the player swipes until they have hit the far court often enough.
class SwipeChapter final : public LessonChapter {
 public:
  using LessonChapter::LessonChapter;
  core::Task<> Play() override;

 private:
  core::Task<> Explain();
  bool HasMissed() const;
  void RequestBallLater();
};

}  // namespace modes
