#include "match/assembly/loops/game_loop.h"

#include <gtest/gtest.h>

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "match/assembly/loops/server_game_loop.h"
#include "match/model/contexts.h"
#include "match/model/input_context.h"

using namespace match;

namespace {

struct Recorder : ecs::IExecuteSystem, ecs::ICleanupSystem {
  Recorder(std::string name, std::string& record) : name(std::move(name)), record(record) {}
  void Execute() override {
    record += name + "+ ";
    if (throws) throw core::InvalidOperation("broken");
  }
  void Cleanup() override { record += name + "- "; }
  std::string name;
  std::string& record;
  bool throws = false;
};

class GameLoopTest : public ::testing::Test {
 protected:
  void SetUp() override { core::Frame::Reset(); }
  void TearDown() override { core::Frame::Reset(); }

  std::shared_ptr<ecs::Feature> Systems(std::string name) {
    auto feature = std::make_shared<ecs::Feature>();
    feature->Add(last = std::make_shared<Recorder>(std::move(name), record));
    return feature;
  }

  std::shared_ptr<RudaraContexts> contexts = std::make_shared<RudaraContexts>(1);
  std::shared_ptr<Recorder> last;
  std::string record;
};

}  // namespace

TEST_F(GameLoopTest, AClientRunsItsListsInTheirOrderWhileStarted) {
  GameLoop loop(contexts, Systems("fixed"), Systems("update"), Systems("late"), Systems("camera"), nullptr);
  core::Frame::StepFixed();
  EXPECT_EQ(record, "");
  loop.Start();
  core::Frame::StepFixed();
  EXPECT_EQ(record, "fixed- fixed+ update+ update- late- late+ camera- camera+ ");
  EXPECT_FLOAT_EQ(contexts->time.Now, 0.05f);
  loop.Stop();
  core::Frame::StepFixed();
  EXPECT_FLOAT_EQ(contexts->time.Now, 0.05f);
}

TEST_F(GameLoopTest, AMatchKeepsItsOwnPace) {
  contexts->time.FixedStep = 0.02f;
  GameLoop loop(contexts, Systems("."), Systems(""), Systems(""), Systems(""), nullptr);
  loop.Start();
  core::Frame::StepFixed(20);
  EXPECT_EQ(std::ranges::count(record, '.'), 2 * 50);
}

TEST_F(GameLoopTest, AFailureStopsOneServerMatchAndIsReportedOnce) {
  std::string heard;
  ServerGameLoop broken(contexts, Systems("a"), Systems(""), nullptr);
  last->throws = true;  // when the last of the frame's systems runs
  broken.OnFailure = [&](const std::exception& failure) { heard += failure.what(); };
  ServerGameLoop other(std::make_shared<RudaraContexts>(1), Systems("b"), Systems(""), nullptr);
  broken.Start();
  other.Start();
  core::Frame::StepFixed(3);
  EXPECT_EQ(heard, "broken");
  EXPECT_FALSE(broken.IsRunning());
  EXPECT_EQ(std::ranges::count(record, 'a'), 2);
  EXPECT_EQ(std::ranges::count(record, 'b'), 6);
}

TEST_F(GameLoopTest, AServerPlaysWholeStepsOnlyWhenSomethingMayHappen) {
  ServerGameLoop loop(contexts, Systems("whole"), nullptr, nullptr, Systems("quiet"));
  const auto steps = [&](int count) {
    record.clear();
    for (int i = 0; i < count; ++i) loop.Step();
    return record;
  };
  EXPECT_EQ(steps(3), "whole- whole+ quiet+ quiet+ ");
  contexts->time.RequireStepIn(3);
  contexts->time.RequireStepIn(5);
  EXPECT_EQ(steps(4), "quiet+ quiet+ whole- whole+ quiet+ ");
  contexts->input.CreateEntity();
  EXPECT_EQ(steps(2), "whole- whole+ quiet+ ");
}
