#pragma once

#include "engine/core/task.h"
#include "engine/core/vector.h"

namespace modes {

// What new players see and hear of their first lesson, over the court. Tasks end once the player has gone on.
// Texts are keys.
class ILessonScreen {
 public:
  virtual ~ILessonScreen() = default;

  // Welcomes the player, who may skip everything here, explains how to swipe, and waits for a first swipe.
  // Calls `welcomed` and `explained` in between.
  virtual core::Task<> Welcome(std::function<void()> welcomed, std::function<void()> explained) = 0;
  virtual core::Task<> Say(std::string_view text) = 0;
  virtual core::Task<> FadeOut() = 0;  // darkens the screen, so that things can be moved unseen
  virtual core::Task<> FadeIn() = 0;
  virtual core::Task<> Congratulate() = 0;

  virtual void ShowHowToSwipe(bool isShown) = 0;  // beside the court, for as long as the player needs it
  virtual void ShowGoal(std::string_view text, int32_t goal) = 0;
  virtual void ShowScore(int32_t score) = 0;  // shown beside the goal; once it is reached, both disappear
  virtual void RateSwipe(bool isFast) = 0;

  virtual void PointAt(core::Vector3 place,
                       std::string_view text) = 0;  // on the court; the text may be empty
  virtual void StopPointing() = 0;
  virtual void LookFrom(core::Vector3 position, core::Vector3 eulerAngles) = 0;
  virtual void ResetCamera() = 0;
};

}  // namespace modes
