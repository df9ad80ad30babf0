#include "engine/core/frame.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/engine_log.h"
#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "engine/core/routine.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"

using namespace core;

namespace {

struct Frames : EngineTest {
  std::string told;
  Connection Tell(Phase phase, std::string what) {
    return Frame::Add(phase, what, [this, what] { told += what + " "; });
  }
};

Routine TellEach(std::string& told, std::string name, Wait (*wait)()) {
  for (;;) {
    co_await wait();
    told += name + " ";
  }
}

TEST_F(Frames, RunTheirPhasesInOrder) {
  std::vector<Connection> steps;
  for (const EnumMember& phase : Members<Phase>())
    steps.push_back(Tell(static_cast<Phase>(phase.value), std::string(phase.name)));
  const Ref<RunningRoutine> routines[] = {Start(TellEach(told, "(frame)", NextFrame)),
                                          Start(TellEach(told, "(fixed)", NextFixedStep)),
                                          Start(TellEach(told, "(end)", EndOfFrame))};
  DispatchQueue::Post([&] { told += "(posted) "; });
  Frame::Step(0.1);
  EXPECT_EQ(told,
            "Input (posted) Dispatch (fixed) FixedUpdate (fixed) FixedUpdate Update (frame) Animate "
            "LateUpdate Camera "
            "AfterCamera Layout Draw (end) EndOfFrame Destroy ");
  for (const auto& routine : routines) routine->Stop();
  steps.clear();
  told.clear();
  Frame::Step(0.1);
  EXPECT_EQ(told, "");
}

TEST_F(Frames, TakeStepsInAnyPlace) {
  using Place = Frame::Place;
  std::vector<Connection> steps;
  const auto add = [&](std::string name, Place place = {}) {
    steps.push_back(Frame::Add(
        Phase::Camera, name, [this, name] { told += name; }, place));
  };
  const auto run = [&] {
    told.clear();
    Frame::Step();
    return told;
  };
  add("X");
  add("R");
  add("Y");
  add("a", {Place::Before, "R"});
  add("b", {Place::After, "R"});
  add("c", {Place::First});
  add("d", {Place::Last});
  EXPECT_EQ(run(), "cXaRbYd");

  logging::Capture capture;
  add("e", {Place::Before, "nobody"});
  add("f", {Place::After, "nobody"});
  EXPECT_EQ(run(), "ecXaRbYdf");
  EXPECT_EQ(capture.Lines().size(), 2);

  // A step that is added while its phase runs waits for the next frame, and no step runs twice.
  steps.push_back(Frame::Add(Phase::Camera, "adder", [&, isFirst = true]() mutable {
    if (std::exchange(isFirst, false)) add("g", {Place::First});
  }));
  EXPECT_EQ(run(), "ecXaRbYdf");
  EXPECT_EQ(run(), "gecXaRbYdf");
}

TEST_F(Frames, GoOnAfterAStallWhereTheyStoodAndServersCatchUp) {
  int steps = 0;
  const Connection count = Frame::Add(Phase::FixedUpdate, "count", [&] { ++steps; });
  const auto stepsOf = [&](double seconds) {
    steps = 0;
    Frame::RunAfter(seconds);
    return steps;
  };
  EXPECT_EQ(stepsOf(0.5), 6);  // of 10 that are due: a frame runs at most 6
  EXPECT_EQ(Time::Delta(), 0.3f);
  EXPECT_EQ(Time::UnscaledDelta(), 0.5f);
  EXPECT_EQ(stepsOf(0.05), 1);
  EXPECT_NEAR(Time::Now(), 0.35, 1e-6);
  EXPECT_NEAR(Time::FixedNow(), 0.35, 1e-6);
  EXPECT_NEAR(Time::UnscaledNow(), 0.55, 1e-6);

  Frame::SetMaxFixedSteps(6);
  EXPECT_EQ(stepsOf(0.5), 6);
  EXPECT_EQ(stepsOf(0.05), 5);
  EXPECT_EQ(stepsOf(0.05), 1);
  EXPECT_NEAR(Time::Now(), 0.95, 1e-6);

  Time::SetScale(0);
  EXPECT_EQ(stepsOf(1), 0);
  Time::SetScale(1);
  steps = 0;
  Frame::Step(1.0 / 60, 300);
  EXPECT_EQ(steps, 100);  // no step is lost to rounding
}

TEST_F(Frames, OutliveErrorsOfTheirCallbacks) {
  struct Faulty : Behaviour {
    int updates = 0;
    void Update() override {
      ++updates;
      throw std::runtime_error("out of balls");
    }
  };
  logging::Capture capture;
  std::string reported;
  const Connection listener =
      EngineLog::Listen([&](std::string_view message, std::string_view, LogType) { reported = message; });
  Faulty& first = SceneObject::Create("first").Add<Faulty>();
  Faulty& second = SceneObject::Create("second").Add<Faulty>();
  Frame::Step(0.1, 2);
  EXPECT_EQ(first.updates, 2);
  EXPECT_EQ(second.updates, 2);
  EXPECT_NE(reported.find("Faulty::Update of \"second\" failed: out of balls"), std::string::npos)
      << reported;
}

TEST_F(Frames, NameWhatFailsInEachOfThemOnce) {
  bool isBroken = true;
  const Connection step = Frame::Add(Phase::Update, "match", [&] {
    if (isBroken) throw std::runtime_error("out of balls");
  });
  const logging::Capture log;
  const auto linesOf = [&](int frames) {
    const size_t before = log.Lines().size();
    Frame::Step(0.1, frames);
    return log.Lines().size() - before;
  };
  EXPECT_EQ(linesOf(100), 1);
  isBroken = false;
  EXPECT_EQ(linesOf(1), 0);
  isBroken = true;
  EXPECT_EQ(linesOf(100), 1);
}

struct Bell : Behaviour {
  std::string told;
  struct Leaving {
    std::string& told;
    ~Leaving() { told += "left "; }
  };
  Routine Strike(std::string name) {
    told += name + "1 ";
    co_await NextFrame();
    told += name + "2 ";
  }
  Routine Ring(std::string name, double delay) {
    const Leaving leaving{told};
    co_await Seconds(delay);
    co_await Strike(name);
    GetObject().SetActive(false);
    told += "switched-off ";
    co_await NextFrame();
    told += "never ";
  }
  Routine Fail() {
    co_await NextFrame();
    throw std::runtime_error("cracked");
  }
  Routine Hear() {
    try {
      co_await Fail();
    } catch (const std::exception& error) {
      told += error.what();
    }
  }
};

TEST_F(Frames, CarryRoutinesOnInTheOrderInWhichTheyWait) {
  Bell& bell = SceneObject::Create("bell").Add<Bell>();
  bell.StartRoutine(bell.Ring("a", 0));
  const Ref<RunningRoutine> late = bell.StartRoutine(bell.Ring("b", 0.2));
  bell.StartRoutine(bell.Ring("c", 0));
  float volume = 0;
  TweenTo(bell, volume, 1, 0.4f);
  EXPECT_EQ(bell.told, "");
  Frame::Step(0.1);
  EXPECT_EQ(bell.told, "a1 c1 ");
  Frame::Step(0.1);  // the first routine to end switches the bell off, which ends the others
  EXPECT_EQ(bell.told, "a1 c1 b1 a2 left left switched-off left ");
  EXPECT_FALSE(late);
  Frame::Step(0.2);
  EXPECT_EQ(volume, 1);  // tweens go on
  logging::Capture capture;
  EXPECT_FALSE(bell.StartRoutine(bell.Strike("d")));  // refused while inactive
  EXPECT_EQ(capture.Lines().size(), 1);
}

TEST_F(Frames, PassErrorsFromRoutineToRoutine) {
  Bell& bell = SceneObject::Create("bell").Add<Bell>();
  bell.StartRoutine(bell.Hear());
  Frame::Step(0.1);
  EXPECT_EQ(bell.told, "cracked");
}

}  // namespace
