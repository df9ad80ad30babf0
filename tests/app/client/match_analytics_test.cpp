#include "app/client/match_analytics.h"

#include "engine/core/engine_test.h"

namespace app {
namespace {

using MatchAnalyticsTest = core::EngineTest;

TEST_F(MatchAnalyticsTest, TellHowAMatchRanAndHowLongStrokesWaited) {
  std::vector<std::string> sent;
  MatchAnalytics analytics("m1", "eu", 2, [&](const std::string& event, const json::Value& parameters) {
    sent.push_back(event);
    if (event == "ReceivePositionWaitTime") {
      EXPECT_EQ(parameters["WaitSamples"].Text() + parameters["Region"].Text(), "100;151eu");
      EXPECT_EQ(parameters["WaitTimeAvg"], json::Value(125));
    }
  });
  analytics.StartFrameRate("gamePlay");
  core::Frame::Step(1.0 / 60, 100);
  analytics.CompleteFrameRate();
  analytics.ReceivePositionWaitTime({100, 151});
  EXPECT_EQ(sent,
            (std::vector<std::string>{"GameplayFramerate", "FramerateHistogram", "ReceivePositionWaitTime"}));
}

}  // namespace
}  // namespace app
