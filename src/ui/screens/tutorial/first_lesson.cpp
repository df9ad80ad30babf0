#include "ui/screens/tutorial/first_lesson.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/frame.h"
#include "engine/core/numbers.h"
#include "engine/core/time.h"
#include "match/assembly/client/ball_machine_settings.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "modes/practice/ball_machine_presentation.h"
#include "modes/tutorial/court_lesson.h"
#include "modes/tutorial/onboard_handler.h"
#include "presentation/hud/gameplay_basic_view_controller.h"
#include "presentation/input/court_view.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/match/match_frame.h"
#include "ui/screens/match/match_warmup.h"
#include "ui/screens/tutorial/lesson_screen.h"
#include "ui/screens/tutorial/tutorial_assets.h"

namespace ui {

// How many frames a second the device manages in each chapter. Of the last one the first frame is reported, before all
// others: so it always was.
class ChapterFrameRates final : public core::Object {
 public:
  explicit ChapterFrameRates(std::shared_ptr<analytics::RudaraAnalytics> analytics)
      : _analytics(std::move(analytics)),
        _measuring(core::Frame::Add(core::Phase::Update, "frame rates of lessons", [this] { Measure(); })) {}

  void Report(std::string_view chapter) {
    if (_analytics && _frames > 0)
      _analytics->LogOnboardingStagePerformance(chapter, _least, _most, int32_t(_sum / _frames));
    _sum = _frames = 0;
  }
  void OnLearned(modes::CourtChapter chapter) {
    if (chapter == modes::CourtChapter::Swipe) Report("BasicSwipe");
    if (chapter == modes::CourtChapter::Run) Report("TapToMove");
  }

 private:
  void Measure() {
    const float delta = core::Time::UnscaledDelta();
    if (delta <= 0) return;
    const int32_t rate = core::TruncToInt32(1 / delta);
    _least = _frames == 0 ? rate : std::min(_least, rate);
    _most = _frames == 0 ? rate : std::max(_most, rate);
    _sum += rate;
    ++_frames;
    if (std::exchange(_isFirst, false)) Report("BeginnerMatch");
  }

  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;  // may be null
  const core::Connection _measuring;
  int32_t _least = 0, _most = 0;
  int64_t _sum = 0, _frames = 0;
  bool _isFirst = true;
};

static BallMachineMatch BuildLesson(const Services& services, const MatchFrame& frame,
                                    match::PlayerGameplayProfile player, modes::CourtLesson lesson) {
  match::ClientMatch::Settings settings = match::BallMachineSettings(
      match::ClientMatchKind::Practice, std::move(player), "Tour1", *services->Configs);
  settings.Coach = ProfileOf(services, *GetTutorialAssets(services));
  settings.Services.Provide(std::make_shared<modes::CourtLesson>(std::move(lesson)));
  if (services->Analytics) settings.Services.Provide(services->Analytics);
  return BallMachineMatch::Build(std::move(settings), services, frame.Wireframe());
}

FirstLesson::FirstLesson(const Services& services, std::shared_ptr<MatchFrame> frame,
                         match::PlayerGameplayProfile player, modes::CourtLesson lesson)
    : _frame(std::move(frame)),
      _frameRates(core::Make<ChapterFrameRates>(services->Analytics)),
      _screen(core::Make<LessonScreen>(services)),
      _built([&] {
        lesson.Screen = _screen;
        lesson.Learned = [rates = _frameRates,
                          tell = std::move(lesson.Learned)](modes::CourtChapter chapter) {
          rates->OnLearned(chapter);
          tell(chapter);
        };
        return BuildLesson(services, *_frame, std::move(player), std::move(lesson));
      }()) {
  constexpr int32_t stage = 8;  // as reports count the first steps
  if (services->Analytics) services->Analytics->SetOnboardMemory(stage);
  _built.Match->Contexts().gameState.CreateEntity().AddOnboardHandler(
      std::make_shared<modes::OnboardHandler>(nullptr));  // its strokes are reported as a lesson's
  _screen->ShowOver(_built);
  _frame->Present(_built.Screen);
  WarmUpLesson(services, _left.Token());
}

std::optional<core::Vector2> FirstLesson::PlaceToTap() const {
  const std::optional<core::Vector3> place = _screen->Place();
  if (!place) return std::nullopt;
  return presentation::CourtView(_built.Presentation->Camera()).WorldToScreenPoint(*place);
}

FirstLesson::~FirstLesson() {
  _left.Cancel();
  _frame->Close();
}

}  // namespace ui
