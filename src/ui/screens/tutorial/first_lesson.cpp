/*
 * Runs the match that teaches a new player, and reports frame rates as chapters are learned. The
 * constructor makes the lesson's screen first, puts it into the lesson, builds the match around
 * that lesson, and then attaches the screen to the finished match, since each needs the other.
 * News of a learned chapter passes through the frame rate reporter on its way to the caller's
 * callback. Destruction cancels the warm-up and closes the frame.
 */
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
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/gameplay_basic_view_controller.h"
#include "presentation/input/court_view.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/match/match_frame.h"
#include "ui/screens/match/match_warmup.h"
#include "ui/screens/practice/practice.h"
#include "ui/screens/tutorial/lesson_screen.h"
#include "ui/screens/tutorial/tutorial_assets.h"

namespace ui {

// Reports the device's frame rate in each chapter. "BeginnerMatch", the last chapter, is reported first and
// covers only the lesson's first frame: reports have always been like this.
class ChapterFrameRates final : public core::Object {
 public:
  explicit ChapterFrameRates(std::shared_ptr<analytics::RudaraAnalytics> analytics)
      : _analytics(std::move(analytics)),
        _measuring(core::Frame::Add(core::Phase::Update, "frame rates of lessons", [this] { Measure(); })) {}

  // Starts a new count even when there is no analytics to report to. The lowest and highest rates
  // aren't cleared here, as Measure overwrites them on the first frame of the next count. Checking
  // _frames also prevents a division by zero.
  void Report(std::string_view chapter) {
    if (_analytics && _frames > 0)
      _analytics->LogOnboardingStagePerformance(chapter, _lowestRate, _highestRate, int32_t(_sum / _frames));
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
    // Rates are truncated, then averaged per frame: frames of 0.03 and 0.02 seconds count as 33
    // and 50, and are reported as (33 + 50) / 2 = 41.
    const int32_t rate = core::TruncToInt32(1 / delta);
    _lowestRate = _frames == 0 ? rate : std::min(_lowestRate, rate);
    _highestRate = _frames == 0 ? rate : std::max(_highestRate, rate);
    _sum += rate;
    ++_frames;
    if (std::exchange(_isFirst, false)) Report("BeginnerMatch");
  }

  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;  // may be null
  const core::Connection _measuring;
  int32_t _lowestRate = 0, _highestRate = 0;
  int64_t _sum = 0, _frames = 0;
  bool _isFirst = true;
};

static BallMachineMatch BuildLesson(const Services& services, const MatchFrame& frame,
                                    match::PlayerGameplayProfile player, modes::CourtLesson lesson) {
  match::ClientMatch::Settings settings = match::BallMachineSettings(
      match::ClientMatchKind::Practice, std::move(player), kPracticeTour, *services->Configs);
  settings.Coach = ProfileOf(services, *GetTutorialAssets(services));
  settings.Services.Provide(std::make_shared<modes::CourtLesson>(std::move(lesson)));
  if (services->Analytics) settings.Services.Provide(services->Analytics);
  const auto presentation = std::make_shared<modes::BallMachinePresentation>(
      std::make_shared<presentation::GameplayAssetsFactory>(), services->MatchArt);
  presentation->CourtLook = kPracticeCourt;
  return BallMachineMatch::Build(std::move(settings), services, frame.Wireframe(), presentation);
}

// Members are initialized in the header's order, and the lambda for _built uses the three before
// it. Moving _built up in the header would hand it members that don't exist yet.
FirstLesson::FirstLesson(const Services& services, std::shared_ptr<MatchFrame> frame,
                         match::PlayerGameplayProfile player, modes::CourtLesson lesson)
    : _frame(std::move(frame)),
      _frameRates(core::Make<ChapterFrameRates>(services->Analytics)),
      _screen(core::Make<LessonScreen>(services)),
      _built([&] {
        lesson.Screen = _screen;
        // Shares ownership of the reporter, so that it lives as long as this callback can be
        // called. A learned Swipe is reported as "BasicSwipe" before the caller hears of it.
        lesson.Learned = [rates = _frameRates,
                          tell = std::move(lesson.Learned)](modes::CourtChapter chapter) {
          rates->OnLearned(chapter);
          tell(chapter);
        };
        return BuildLesson(services, *_frame, std::move(player), std::move(lesson));
      }()) {
  constexpr int32_t stage = 8;  // the number of this step in reports
  if (services->Analytics) services->Analytics->SetOnboardMemory(stage);
  _built.Match->Contexts().gameState.CreateEntity().AddOnboardHandler(
      std::make_shared<modes::OnboardHandler>(nullptr));  // marks strokes as a lesson's for reports
  _screen->AttachTo(_built);
  _frame->Present(_built.Screen);
  WarmUpLesson(services, _left.Token());
}

// Projects the place through the camera as it stands now, so ask again after the camera has moved.
std::optional<core::Vector2> FirstLesson::PlaceToTap() const {
  const std::optional<core::Vector3> place = _screen->Place();
  if (!place) return std::nullopt;
  return presentation::CourtView(_built.Presentation->Camera()).WorldToScreenPoint(*place);
}

// The body runs before members are destroyed, so _built still exists while the frame closes.
FirstLesson::~FirstLesson() {
  _left.Cancel();
  _frame->Close();
}

}  // namespace ui
