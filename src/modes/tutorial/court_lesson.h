#pragma once

#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"

namespace analytics {
class RudaraAnalytics;
}

namespace modes {

class ILessonScreen;
class LessonChapter;
struct LessonCourt;

// A new player's first lesson: how to swipe, how to run, two points against the coach. A match has it whose services
// have one of these.
struct CourtLesson {
  static constexpr int32_t Chapters = 3;

  std::shared_ptr<ILessonScreen> Screen;
  int32_t FirstChapter = 0;                      // that he hasn't learned yet
  std::function<void(int32_t chapter)> Learned;  // each once
  std::function<void()> Finished;                // may not end the match within the call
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
