#include "engine/animation/clip_player.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"

namespace animation {
namespace {

using core::Frame;
using core::SceneObject;

// Moves "Hand" along x from one place to another.
std::shared_ptr<Clip> Slide(std::string name, float from, float to, float seconds = 1, bool loops = false) {
  auto clip = std::make_shared<Clip>(std::move(name), seconds, loops);
  clip->Record({"Hand"}, [=](float time, std::span<JointPose> pose) {
    pose[0].position = {from + (to - from) * time / seconds, 0, 0};
  });
  return clip;
}

struct AnimatorTest : core::EngineTest {
  SceneObject& root = SceneObject::Create("Body");
  SceneObject& hand =
      SceneObject::Create("Hand", &SceneObject::Create("Arm", &root.GetTransform()).GetTransform());
  float X() const { return hand.GetTransform().LocalPosition().x; }
};

TEST_F(AnimatorTest, ChangesStatesWithoutAJump) {
  struct Counts : StateBehaviour {
    int entered = 0, left = 0;
    void OnEnter(Animator&) override { ++entered; }
    void OnExit(Animator& animator) override {
      ++left;
      animator.SetBool("FlyBy", false);
    }
  };
  const auto counts = std::make_shared<Counts>();
  Controller c;
  c.parameters = {{"Go", Parameter::Kind::Trigger}, {"FlyBy", Parameter::Kind::Bool, 1}};
  c.layers = {
      {.states = {
           {.name = "Rest",
            .motion = Slide("Rest", 0, 0),
            .transitions = {{"Away", {{"Go"}}, 0.5f}},
            .behaviours = {counts}},
           {.name = "Away", .motion = Slide("Away", 10, 10), .transitions = {{"Rest", {}, 0.5f, 1.f}}}}}};
  auto& animator = root.Add<Animator>(std::make_shared<Controller>(c));
  Frame::Step(0.1);
  EXPECT_TRUE(animator.GetBool("FlyBy"));
  animator.SetTrigger("Go");
  Frame::Step(0.1);
  EXPECT_NEAR(X(), 0, 0.01);  // the new state begins where the old one was
  EXPECT_FALSE(animator.GetBool("Go"));
  EXPECT_FALSE(animator.GetBool("FlyBy"));
  EXPECT_EQ(counts->left, 1);
  float last = X();
  for (int i = 0; i < 5; ++i) {
    Frame::Step(0.1);
    EXPECT_GT(X(), last);
    EXPECT_LT(X() - last, 4);
    last = X();
  }
  EXPECT_FLOAT_EQ(X(), 10);
  Frame::Step(0.1, 12);  // the state has ended
  EXPECT_EQ(animator.Current().state, core::NameId("Rest"));
  EXPECT_EQ(counts->entered, 1);
}

TEST_F(AnimatorTest, IsPosedInItsFirstFrameThoughItWasSwitchedOnLate) {
  Controller c;
  c.layers = {{.states = {{.name = "Go", .motion = Slide("Go", 5, 15)}}}};
  root.Add<Animator>(std::make_shared<Controller>(c));
  root.SetActive(false);
  const core::Connection late = Frame::Add(core::Phase::LateUpdate, "show", [&] { root.SetActive(true); });
  for (const float x : {5, 6, 7}) {
    Frame::Step(0.1);
    EXPECT_FLOAT_EQ(X(), x);
  }
}

TEST_F(AnimatorTest, BlendsClipsAndFollowsATimeParameter) {
  Controller c;
  c.parameters = {{"Time", Parameter::Kind::Float}};
  c.layers = {{.states = {{.name = "Run",
                           .motion = {"Speed",
                                      {{Slide("Slow", 0, 0), {-1, 0}},
                                       {Slide("Even", 4, 4), {0, 0}},
                                       {Slide("Fast", 8, 12), {1, 0}}}},
                           .timeParameter = "Time"}}}};
  auto& animator = root.Add<Animator>(std::make_shared<Controller>(c));
  for (const auto& [speed, time, x] : {std::tuple(0.f, 0.f, 4.f),
                                       {0.5f, 0.f, 6.f},
                                       {1.f, 0.5f, 10.f},
                                       {7.f, 1.f, 12.f},
                                       {-0.25f, 0.f, 3.f},
                                       {1.f, 1.7f, 12.f}}) {
    animator.SetFloat("Speed", speed);
    animator.SetFloat("Time", time);
    Frame::Step();
    EXPECT_NEAR(X(), x, 1e-4) << speed << " at " << time;
  }
}

TEST_F(AnimatorTest, LayersCoverAndAddAndDriveParameters) {
  const auto tired = Slide("Tired", 3, 5);
  tired->values = {{"Grip", core::Curve::Constant(0.8f)}};
  Controller c;
  c.layers = {{.states = {{.name = "Base", .motion = Slide("Base", 1, 1)}}},
              {.states = {{.name = "Empty"}, {.name = "Cover", .motion = Slide("Cover", 7, 7)}}},
              {.states = {{.name = "Tired", .motion = tired}}, .weight = 0.5f, .isAdditive = true}};
  auto& animator = root.Add<Animator>(std::make_shared<Controller>(c));
  Frame::Step(1);
  EXPECT_NEAR(X(), 1 + 2 * 0.5f, 1e-4);
  EXPECT_FLOAT_EQ(animator.GetFloat("Grip"), 0.4f);
  animator.SetLayerWeight(2, 0);
  animator.Play("Cover", 1);
  Frame::Step();
  EXPECT_NEAR(X(), 7, 1e-4);
  EXPECT_FLOAT_EQ(animator.GetFloat("Grip"), 0);
}

TEST_F(AnimatorTest, EventsHappenOnceEachRound) {
  auto step = Slide("Run", 0, 1, 1, true);
  step->events = {{0, "Left"}, {0.5f, "Right"}};
  auto& player = root.Add<ClipPlayer>(std::vector<std::shared_ptr<const Clip>>{step});
  std::string heard;
  const auto connection =
      player.ClipEventReached.Add([&](const ClipEvent& event) { heard += event.name[0]; });
  Frame::Step(0.05, 39);  // 1.95 s
  EXPECT_EQ(heard, "LRLR");
  player.speed = 0;
  Frame::Step(1);
  EXPECT_EQ(heard, "LRLR");
}

TEST_F(AnimatorTest, BeginsAnewWithItsObjectAndPausesAlone) {
  auto& player = root.Add<ClipPlayer>(std::vector<std::shared_ptr<const Clip>>{Slide("In", 0, 1)});
  int ends = 0;
  const auto connection = player.Finished.Add([&](core::NameId) { ++ends; });
  Frame::Step(0.5);
  player.SetEnabled(false);
  Frame::Step(0.5);
  player.SetEnabled(true);
  Frame::Step(0.25);
  EXPECT_NEAR(X(), 0.75f, 1e-4);
  EXPECT_TRUE(player.IsPlaying());
  Frame::Step(0.5, 3);
  EXPECT_FALSE(player.IsPlaying());
  EXPECT_EQ(ends, 1);
  root.SetActive(false);
  root.SetActive(true);
  Frame::Step(0.25);
  EXPECT_NEAR(X(), 0.25f, 1e-4);

  auto& copy = Instantiate(root);
  Frame::Step(0.5);
  EXPECT_NEAR(copy.GetTransform().Find("Arm/Hand")->LocalPosition().x, 0.5f, 1e-4);
  EXPECT_NEAR(X(), 0.75f, 1e-4);
}

}  // namespace
}  // namespace animation
