#include "engine/core/tween.h"

#include "engine/core/engine_test.h"
#include "engine/core/scene.h"

using namespace core;

namespace {

struct Tweens : EngineTest {
  Object owner;
  float value = 0;
};

TEST_F(Tweens, ReportStartStepsAndEndOnceEach) {
  std::string told;
  value = 2;
  const Ref<Tween> tween = &TweenTo(owner, value, 4, 0.2f)
                                .Eased(Ease::Linear)
                                .Delayed(0.1f)
                                .OnStart([&] { told += "start "; })
                                .OnStep([&] { told += std::to_string(value).substr(0, 3) + " "; })
                                .OnEnd([&] { told += "end"; });
  Frame::Step(0.05, 1);
  value = 3;  // the tween begins with the value that it finds after the delay
  Frame::Step(0.05, 6);
  EXPECT_EQ(told, "start 3.0 3.2 3.5 3.7 4.0 end");
  EXPECT_FALSE(tween);
}

TEST_F(Tweens, EndWithoutCompletionWhenKilledOrWithoutTarget) {
  int ends = 0;
  auto target = std::make_unique<Object>();
  TweenTo(*target, value, 1, 1).OnEnd([&] { ++ends; });
  TweenTo(owner, value, 1, 1).Named("timer").OnEnd([&] { ++ends; });
  TweenTo(owner, value, 1, 1).Named("other").OnEnd([&] { ++ends; });
  target.reset();
  EXPECT_EQ(Tween::KillAll("timer"), 1);
  EXPECT_EQ(Tween::KillAll("timer"), 0);
  Frame::Step(2);
  EXPECT_EQ(ends, 1);
  TweenTo(owner, value, 7, 1).OnEnd([&] { ++ends; });
  EXPECT_EQ(Tween::CompleteAll(owner), 1);
  EXPECT_EQ(value, 7);
  EXPECT_EQ(ends, 2);
}

TEST_F(Tweens, LoopInThreeWays) {
  const std::pair<Tween::Loop, std::vector<float>> cases[] = {
      {Tween::Loop::Restart, {0.5f, 0, 0.5f, 1}},
      {Tween::Loop::BackAndForth, {0.5f, 1, 0.5f, 0}},
      {Tween::Loop::Incremental, {0.5f, 1, 1.5f, 2}},
  };
  for (const auto& [loop, expected] : cases) {
    value = 0;
    TweenTo(owner, value, 1, 1).Eased(Ease::Linear).Looped(2, loop);
    std::vector<float> seen;
    for (int i = 0; i < 4; ++i) {
      Frame::Step(0.5);
      seen.push_back(value);
    }
    EXPECT_EQ(seen, expected) << static_cast<int>(loop);
  }
}

TEST_F(Tweens, PlayInSequence) {
  std::string told;
  float other = 0;
  Sequence::Create(owner)
      .Append(TweenTo(owner, value, 1, 1).Eased(Ease::Linear).OnEnd([&] { told += "a"; }))
      .Join(TweenTo(owner, other, 1, 0.5f).Eased(Ease::Linear).OnEnd([&] { told += "b"; }))
      .Wait(1)
      .Call([&] { told += "c"; })
      .Looped(2)
      .OnEnd([&] { told += "!"; });
  Frame::Step(0.25);
  EXPECT_EQ(value, 0.25f);
  EXPECT_EQ(other, 0.5f);
  Frame::Step(0.5, 2);
  EXPECT_EQ(told, "ba");
  Frame::Step(1);  // past the end: the second round is under way
  EXPECT_EQ(told, "bac");
  EXPECT_EQ(value, 0.25f);
  Frame::Step(10);
  EXPECT_EQ(told, "bacabc!");
}

// A clock's hand: a quarter turn, a rest, and on from there.
TEST_F(Tweens, GoOnwardsInSequence) {
  float angle = 0;
  Sequence::Create(owner)
      .Append(Tween::Run(owner, 1, [&](float progress) { angle = 90 * progress; }).Eased(Ease::Linear))
      .Wait(1)
      .Looped(-1, Tween::Loop::Incremental);
  std::vector<float> seen;
  for (int i = 0; i < 5; ++i) {
    Frame::Step(1);
    seen.push_back(angle);
  }
  EXPECT_EQ(seen, (std::vector<float>{90, 90, 180, 180, 270}));
}

TEST_F(Tweens, SurviveWhatTheirCallbacksDo) {
  SceneObject& object = SceneObject::Create("card");
  Transform& place = object.GetTransform();
  int steps = 0;
  TweenPosition(place, {1, 0, 0}, 1).OnStep([&] {
    ++steps;
    object.DestroyNow();
    Tween::KillAll(place);
    TweenTo(owner, value, 5, 0);
  });
  TweenPosition(place, {2, 0, 0}, 1).OnStep([&] { ++steps; });
  Frame::Step(0.1, 3);
  EXPECT_EQ(steps, 1);
  EXPECT_EQ(value, 5);
}

TEST(Ease, StartsAndEndsWhereItShould) {
  for (const EnumMember& member : Members<Ease>()) {
    const Ease ease = static_cast<Ease>(member.value);
    const float early = Evaluate(ease, 0.001f), late = Evaluate(ease, 0.999f);
    EXPECT_NEAR(early, 0, 0.05f) << member.name;
    EXPECT_NEAR(late, 1, 0.05f) << member.name;
    if (member.name.starts_with("InOut")) {
      EXPECT_NEAR(Evaluate(ease, 0.5f), 0.5f, 0.001f) << member.name;
    }
  }
  EXPECT_GT(Evaluate(Ease::OutBack, 0.6f), 1.05f);
  EXPECT_NEAR(Evaluate(Ease::OutBounce, 1 / 2.75f), 1, 0.001f);
  EXPECT_NEAR(Evaluate(Ease::OutBounce, 1.5f / 2.75f), 0.75f, 0.001f);
}

}  // namespace
