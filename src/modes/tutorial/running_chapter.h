#pragma once

#include "match/model/stroke_type.h"
#include "modes/tutorial/lesson_chapter.h"

namespace modes {

// Balls come to where the player isn't. At first the character runs by itself, then the player learns to
// choose a place.
class RunningChapter final : public LessonChapter {
 public:
  using LessonChapter::LessonChapter;
  core::Task<> Play() override;

 protected:
  void OnStep() override;

 private:
  enum class Outcome : uint8_t { Scored, Out, Missed };
  struct Place {
    core::Vector3 At, CameraPosition, CameraAngles;
    float Reach;  // in metres: this close, the player has arrived
  };

  core::Task<Outcome> PlayBall(core::Vector3 target, float delay);
  core::Task<> ReturnFromSideToSide();
  core::Task<> Walk(core::Vector3 to);
  core::Task<> ChoosePlace(Place place, std::string_view text, Event chosen = nullptr);
  core::Task<> WaitForTap(core::Vector3 place);
  core::Task<> ReturnEverywhere();

  void ShowReach(match::GameEntity& player) const;
  float Baseline() const;  // of the player

  enum class Freedom : uint8_t { None, Walks, AfterOwnStroke };
  Freedom _freedom = Freedom::None;
  match::StrokeType _reach = match::StrokeType::None;  // of the player's next stroke; None: unchanged
};

}  // namespace modes
