#include "app/client/client_matches.h"
#include "app/studies/arena_benchmark.h"
#include "app/studies/camera_study.h"
#include "app/studies/effects_scene.h"
#include "app/studies/scene_fields.h"
#include "app/studies/study.h"
#include "app/studies/swipe_study.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "match/assembly/local/local_match.h"

namespace app {
namespace {

struct StudiesTest : core::EngineTest {
  static std::string Result(const Study& study, std::string_view name) {
    for (const auto& [told, value] : study.Results())
      if (told == name) return value;
    return "";
  }
};

TEST_F(StudiesTest, AllWorkWithWhatTheirScenesSay) {
  const std::map<std::string_view, std::pair<const char*, const char*>> expected{
      {"TrajectoryStudy", {"Bounce 1", "1.01"}},  // seconds, as for the same stroke in a match
      {"NetCollisionTest", {"Meets the net", "yes"}},
      {"NetPositionTest", {"Share", "0."}},
      {"GaussianErrorTest", {"Lands at", "-2.00, 0.0"}},
      {"InboundsEllipseTest", {"Call", "Inbounds!"}},
      {"BallTimeWarpCalibration", {"Time", "0.000"}},
      {"CameraPositionTest", {"Opponent", ""}},
      {"ComputeTargetPositionManualTest", {"Call", "in"}},
      {"ScoreStudy", {"Best score", "83."}},
      {"SwipeFeedbackTest", {"Taps", ""}}};
  for (const auto& [name, make] : Study::All()) {
    const auto study = make(MatchContent().Server.Gameplay);
    study->Read(SceneFields(std::string(name)).Get());
    study->Update();
    const auto& [result, value] = expected.at(name);
    EXPECT_TRUE(Result(*study, result).starts_with(value)) << name << ": " << Result(*study, result);
  }
}

TEST_F(StudiesTest, AFingerIsMeasuredAsInAMatch) {
  input::Input::Reset();
  input::Input::Start();
  input::Input::ReportScreen({540, 1170}, 220);
  SwipeFeedbackTest study(MatchContent().Server.Gameplay);
  study.Read(json::Parse(R"({"view": {"terrain": "Hard"}, "log": {"rows": 2}})"));
  const auto touch = [&](input::TouchPhase phase, float y) {
    input::Input::ReportTouch(1, phase, {270, y});
    core::Frame::Step(0.05);
    study.Update();
  };
  touch(input::TouchPhase::Began, 300);
  for (float y = 350; y < 700; y += 50) touch(input::TouchPhase::Moved, y);
  touch(input::TouchPhase::Ended, 700);
  for (int i = 0; i < 3; ++i) {
    core::Frame::Step(0.05);
    study.Update();
  }
  EXPECT_EQ(Result(study, "Straightness"), "1.000");
  EXPECT_EQ(Result(study, "Taps"), "");
  for (int tap = 0; tap < 3; ++tap) {
    touch(input::TouchPhase::Began, 300);
    touch(input::TouchPhase::Ended, 300);
    core::Frame::Step(0.5, 2);
  }
  const std::string taps = Result(study, "Taps");
  EXPECT_EQ(std::ranges::count(taps, '\n'), 2) << taps;
  input::Input::Reset();
}

TEST_F(StudiesTest, PlayersCircleTheirArea) {
  core::SceneObject& object = core::SceneObject::Create("Walker");
  object.Add<CourtAutoWalk>().Setup({0, 0, 2, 1}, 1);
  const auto after = [&](int steps) {
    core::Frame::Step(0.25, steps);
    return object.GetTransform().Position();
  };
  EXPECT_EQ(after(1), (core::Vector3{0, 0, 0}));
  EXPECT_EQ(after(4), (core::Vector3{1, 0, 0}));
  EXPECT_EQ(after(8), (core::Vector3{2, 0, 1}));
  EXPECT_EQ(after(12), (core::Vector3{0, 0, 0}));
}

TEST_F(StudiesTest, ABenchmarkFliesOnceAroundTheCourt) {
  std::string calls;
  SceneBenchmark::Run([&] { calls += "complete"; }, [&] { calls += "setup "; }, [&] { calls += "finish "; });
  EXPECT_EQ(calls, "setup ");
  core::Frame::Step(0.1, 198);
  EXPECT_EQ(calls, "setup ");
  core::Frame::Step(0.1, 5);
  EXPECT_EQ(calls, "setup finish complete");
  EXPECT_FALSE(render::Camera::Main());
}

TEST_F(StudiesTest, EffectsAreReadByName) {
  const render::PostStage post = ReadEffects(SceneFields("EffectsScene").Get().At("post"));
  EXPECT_TRUE(post.bloom.enabled);
  EXPECT_EQ(post.dof.blurMode, render::BlurMode::Hexagon);
  EXPECT_FALSE(post.distortion.distortionTex);
  const auto chosen = ReadEffects(json::Parse(
      R"({"depthOfField": {"samples": "Random"}, "distortion": {"distortionTex": "pictures/ripples.png"},
          "grade": {"LUT": "pictures/ripples.png", "intensity": 0.5}})"));
  EXPECT_EQ(chosen.depthOfField.samples, render::LensSamples::Random);
  EXPECT_TRUE(chosen.distortion.distortionTex && chosen.grade.LUT);
  EXPECT_EQ(chosen.grade.intensity, 0.5f);
  EXPECT_THROW(ReadEffects(json::Parse(R"({"bloom": {"blurLevels": "many"}})")), core::Error);
}

}  // namespace
}  // namespace app
