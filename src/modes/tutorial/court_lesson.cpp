/*
 * Runs a lesson as one coroutine that lives inside the match's steps. The match gets the system
 * only if its services hold a lesson; the first Execute starts Tell, which makes each chapter just
 * before playing it, reports it as learned, and after the last one shows the praise and calls
 * Finished. Tell itself never waits for a step directly: each Execute goes to the current chapter,
 * whose Step resumes what waits there, and through it the story.
 */
#include "modes/tutorial/court_lesson.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/error.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/rules/input/i_court_view.h"
#include "match/simulation/systems/add_system.h"
#include "modes/practice/ground_targets.h"
#include "modes/tutorial/coach_match_chapter.h"
#include "modes/tutorial/lesson_screen.h"
#include "modes/tutorial/placing_chapter.h"
#include "modes/tutorial/rolling_balls.h"
#include "modes/tutorial/running_chapter.h"
#include "modes/tutorial/swipe_chapter.h"

namespace modes {

std::vector<CourtChapter> CourtLesson::From(int32_t first) {
  std::vector<CourtChapter> chapters{CourtChapter::Swipe, CourtChapter::Run, CourtChapter::BeatCoach};
  // The clamp keeps the erased range within the list: -1 or 0 leaves all three chapters, 2 leaves
  // only BeatCoach, and 3 or more gives an empty list.
  chapters.erase(chapters.begin(), chapters.begin() + std::clamp(first, 0, int32_t(chapters.size())));
  return chapters;
}

class CourtLessonSystem::Story final : public core::Object {
 public:
  Story(const LessonCourt& court, std::shared_ptr<const CourtLesson> lesson)
      : _court(court), _lesson(std::move(lesson)) {}

  void Step() {
    // The exchange sets the flag and returns its old value, so only the first step starts the
    // story.
    if (!std::exchange(_hasBegun, true)) Tell().Forget();
    // The local copy keeps the chapter alive during its own Step, because the code resumed there
    // may run on into Tell, which replaces or clears `_chapter`.
    if (const auto chapter = _chapter) chapter->Step();
  }

 private:
  core::Task<> Tell() {
    _court.Contexts.game.GetGroup(match::GameMatcher::LocalPlayer).Single().isPracticePlayer(true);
    _court.Contexts.game.CreateEntity().isTutorialDisplayMissHint(true);
    for (const CourtChapter chapter : _lesson->Chapters) {
      _chapter = Make(chapter);
      const core::Task<> learned = _chapter->Play();
      co_await learned;
      _lesson->Learned(chapter);
    }
    // Steps that come during the praise or after it find no chapter and do nothing.
    _chapter = nullptr;
    const core::Task<> praise = _lesson->Screen->Congratulate();
    co_await praise;
    _lesson->Finished();
  }

  std::shared_ptr<LessonChapter> Make(CourtChapter chapter) const {
    switch (chapter) {
      case CourtChapter::Swipe: return core::Make<SwipeChapter>(_court);
      case CourtChapter::Run: return core::Make<RunningChapter>(_court);
      case CourtChapter::BeatCoach: return core::Make<CoachMatchChapter>(_court);
      case CourtChapter::Place: return core::Make<PlacingChapter>(_court);
    }
    // Each case returns, so only a value outside the enumeration gets here.
    throw core::OutOfRange("there is no such chapter");
  }

  const LessonCourt _court;
  const std::shared_ptr<const CourtLesson> _lesson;
  std::shared_ptr<LessonChapter> _chapter;
  bool _hasBegun = false;
};

CourtLessonSystem::CourtLessonSystem(const LessonCourt& court, std::shared_ptr<const CourtLesson> lesson)
    : _story(core::Make<Story>(court, std::move(lesson))) {}

CourtLessonSystem::~CourtLessonSystem() = default;

void CourtLessonSystem::Execute() { _story->Step(); }

void RegisterCourtLesson(match::SystemRegistry& registry) {
  match::AddSystem<CourtLessonSystem>(
      registry, [](match::MatchBuild& build) -> std::shared_ptr<CourtLessonSystem> {
        const auto lesson = build.Services.Find<CourtLesson>();
        // Returning here keeps ordinary matches from looking up the targets, view and screen,
        // which only a lesson uses.
        if (!lesson) return nullptr;
        const LessonCourt court{.Contexts = build.Contexts,
                                .Config = build.Config,
                                .Targets = build.Services.Get<GroundTargets>(),
                                .Balls = std::make_shared<RollingBalls>(build.Contexts.game),
                                .View = build.Services.Get<match::ICourtView>(),
                                .Screen = lesson->Screen,
                                .Analytics = build.Services.Find<analytics::RudaraAnalytics>()};
        return std::make_shared<CourtLessonSystem>(court, lesson);
      });
}

}  // namespace modes
