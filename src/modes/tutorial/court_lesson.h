#pragma once

#include "engine/core/enumeration.h"
#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"

namespace analytics {
class RudaraAnalytics;
}

namespace modes {

class ILessonScreen;
struct LessonCourt;

// What can be learned on the court: to swipe, to run, to win two points against the coach. New players learn
// these, in this order. Placing the ball is a chapter for those who want more.
ENUM(CourtChapter, int32_t, Swipe, Run, BeatCoach, Place)

// A match is a lesson when its services have one of these.
struct CourtLesson {
  std::shared_ptr<ILessonScreen> Screen;
  std::vector<CourtChapter> Chapters;
  std::function<void(CourtChapter chapter)> Learned;  // each once
  std::function<void()> Finished;                     // may not end the match within the call

  static std::vector<CourtChapter> From(int32_t first);  // a new player's chapters from this one on
};

class CourtLessonSystem : public ecs::IExecuteSystem {
 public:
  CourtLessonSystem(const LessonCourt& court, std::shared_ptr<const CourtLesson> lesson);
  ~CourtLessonSystem() override;
  void Execute() override;

 private:
  class Story;
  const std::shared_ptr<Story> _story;
};

void RegisterCourtLesson(match::SystemRegistry& registry);

}  // namespace modes
