#include "modes/tutorial/court_lesson.h"

#include "match/assembly/client/i_match_presentation.h"
#include "match/assembly/client/match_build_context.h"
#include "match/model/components/gameplay_short_lived_message_request_component.h"
#include "match/model/components/position_component.h"
#include "match/rules/input/i_court_view.h"
#include "modes/practice/ground_targets.h"
#include "modes/practice/practice_match.h"
#include "modes/tutorial/lesson_screen.h"
#include "ui/kit/localization/localizer.h"

namespace modes {
namespace {

using core::Task;
using core::Vector3;

// Records what the lesson shows, and confirms everything at once.
struct ToldLesson final : ILessonScreen {
  std::string told;
  std::optional<Vector3> place;  // the place that the lesson points at
  bool showsHowToSwipe = false;

  Task<> Tell(std::string_view what) {
    told += std::string(what) + " ";
    return Task<>::Completed();
  }
  Task<> Welcome(std::function<void()> welcomed, std::function<void()> explained) override {
    welcomed();
    explained();
    return Tell("welcome");
  }
  Task<> Say(std::string_view text) override { return Tell(text); }
  Task<> FadeOut() override { return Tell("dark"); }
  Task<> FadeIn() override { return Tell("bright"); }
  Task<> Congratulate() override { return Tell(showsHowToSwipe ? "end with a hand" : "end"); }
  void ShowHowToSwipe(bool isShown) override { showsHowToSwipe = isShown; }
  void ShowGoal(std::string_view, int32_t goal) override { Tell("goal" + std::to_string(goal)).Get(); }
  void ShowScore(int32_t score) override { Tell(std::to_string(score)).Get(); }
  void RateSwipe(bool) override { showsHowToSwipe = true; }  // as if each swipe were too slow
  void PointAt(Vector3 at, std::string_view) override {
    place = at;
    Tell("tap").Get();
  }
  void StopPointing() override { place.reset(); }
  void LookFrom(Vector3, Vector3) override {}
  void ResetCamera() override {}
};

// A view from above, in which pixels are metres.
struct SeenFromAbove final : match::ICourtView {
  core::Ray ScreenPointToRay(core::Vector2 point) const override {
    return {{point.x, 9, point.y}, Vector3::Down};
  }
  core::Vector2 WorldToScreenPoint(Vector3 point) const override { return {point.x, point.z}; }
  Vector3 Forward() const override { return Vector3::Forward; }
  Vector3 Right() const override { return Vector3::Right; }
  std::optional<Vector3> PickGround(const core::Ray& ray, float) const override {
    return Vector3{ray.origin.x, 0, ray.origin.z};
  }
};

struct Court final : match::IMatchPresentation {
  void CreateClientMatchObjects(match::MatchBuildContext& context) override {
    context.Build.Services.Provide(std::make_shared<GroundTargets>(context.Build.Contexts.game));
    context.Build.Services.Provide<match::ICourtView>(std::make_shared<SeenFromAbove>());
  }
};

struct CourtLessonTest : core::EngineTest {
  const std::shared_ptr<ToldLesson> screen = std::make_shared<ToldLesson>();
  std::string learned;
  std::set<std::string> advice;
  bool hasFinished = false;
  int unseen = 0;  // steps in which the player had to strike an invisible ball

  testing::PracticeMatch Begin(std::vector<CourtChapter> chapters) {
    return testing::PracticeMatch(
        match::ClientMatchKind::Practice, match::kBallMachinePosition,
        [&](match::ClientMatch::Settings& match) {
          match.Services.Provide(std::make_shared<CourtLesson>(
              CourtLesson{.Screen = screen,
                          .Chapters = std::move(chapters),
                          .Learned = [this](CourtChapter chapter) { learned += core::Name(chapter); },
                          .Finished = [this] { hasFinished = true; }}));
          match.Coach = match::PlayerGameplayProfile{.EquippedSkin = "Coach"};
          match.Presentation = std::make_shared<Court>();
        });
  }

  bool Play(testing::PracticeMatch& match, double minutes) {
    const auto hints = match.Game().GetGroup(match::GameMatcher::GameplayShortLivedMessageRequest);
    using G = match::GameMatcher;
    const auto strikers = match.Game().GetGroup(G::AllOf(G::Player, G::Receiver, G::StrokeContact));
    for (int step = 0; step < 20 * 60 * minutes && !hasFinished; ++step) {
      for (const match::GameEntity& hint : hints)
        advice.insert(hint.gameplayShortLivedMessageRequest().Message);
      if (screen->place)
        match.match->Contexts().input.CreateEntity().AddTap({screen->place->x, screen->place->z, 0});
      match.Step();
      for (const match::GameEntity& striker : strikers)
        if (!striker.isMissedStroke() && match.Ball().isInvisible()) ++unseen;
    }
    return hasFinished;
  }
};

TEST_F(CourtLessonTest, LeadsFromTheFirstSwipeToTwoPointsAgainstTheCoach) {
  testing::PracticeMatch match = Begin(CourtLesson::From(0));
  match.aim = Vector3{2, 0, 9};
  EXPECT_TRUE(Play(match, 4));
  EXPECT_EQ(learned, "SwipeRunBeatCoach");
  EXPECT_EQ(screen->told,
            "welcome goal5 1 2 3 4 5 "
            "tutorial_v2_tap_to_move_intro tap tap "
            "tutorial_v2_beginner_match_intro dark bright goal2 1 2 end ");
  EXPECT_EQ(unseen, 0);
}

TEST_F(CourtLessonTest, IsPatientInEveryChapter) {
  for (const CourtChapter chapter : {CourtChapter::Swipe, CourtChapter::BeatCoach, CourtChapter::Place}) {
    testing::PracticeMatch match = Begin({chapter});
    learned.clear();
    advice.clear();
    hasFinished = false;
    for (const std::optional<Vector3> aim :
         {std::optional<Vector3>(), std::optional(Vector3{0, 0, 20}),
          std::optional(Vector3{7, 0, 8})}) {  // lets it pass, too far, too wide
      match.aim = aim;
      EXPECT_FALSE(Play(match, 0.75));
    }
    EXPECT_EQ(learned, "");
    EXPECT_TRUE(advice.contains(ui::Localizer::Localize("gameplay_hint_swipe_shorter").Text));
    match.aim = Vector3{2, 0, 9};
    if (chapter == CourtChapter::Place) {
      EXPECT_FALSE(Play(match, 0.5)) << "the second ball goes to the other side";
      match.aim = Vector3{-2, 0, 9};
    }
    EXPECT_TRUE(Play(match, 4)) << core::Name(chapter);
  }
}

// Players who don't learn to run here will learn it in matches.
TEST_F(CourtLessonTest, EndsForPlayersWhoNeverLearnToRun) {
  testing::PracticeMatch match = Begin({CourtChapter::Run});
  EXPECT_TRUE(Play(match, 4));
}

}  // namespace
}  // namespace modes
