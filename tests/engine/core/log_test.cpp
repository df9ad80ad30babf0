#include "engine/core/log.h"

#include <gtest/gtest.h>

#include "engine/core/frame.h"
#include "engine/core/log_length.h"

namespace {
struct MatchEnricher : logging::Enricher {
  void Enrich(logging::Properties& properties) const override {
    properties.AddIfAbsent("MatchId", "m7");
    properties.Set("App", "Client");
  }
};
}  // namespace

TEST(Log, WritesOneJsonLineWithTheTemplateItsValuesAndTheContext) {
  logging::Capture capture(logging::Level::Information);
  const MatchEnricher match;
  {
    logging::Scope scope(match);
    logging::Information("{MatchId} lost {@bytes} after {seconds:0.0} \"s\"", {"own", 5u, 1.25});
  }
  logging::Debug("filtered");
  logging::Error(std::runtime_error("broken\npipe"), "send");
  logging::Error("{name}", {"\xC3("});
  ASSERT_EQ(capture.Lines().size(), 3u);
  // An invalid byte is replaced, or it would spoil the line.
  EXPECT_TRUE(capture.Lines()[2].ends_with("\"name\":\"\uFFFD(\"}"));
  const std::string line = capture.Lines()[0];
  EXPECT_EQ(line.substr(line.find("\"msg\"")),
            R"("msg":"{MatchId} lost {@bytes} after {seconds:0.0} \"s\"","@r":["1.3"],"level":"Information",)"
            R"("MatchId":"own","@@bytes":5,"seconds":1.25,"App":"Client"})");
  EXPECT_TRUE(capture.Lines()[1].ends_with(
      R"("msg":"send","level":"Error","@x":"std::runtime_error: broken\npipe"})"));
}

// Otherwise strangers could fill a server's disk.
TEST(Log, CutsLongTextsWhereAsked) {
  logging::Capture capture;
  const std::vector<std::string> list{"short", std::string(50, 'l')};
  logging::LimitTextLength(30);
  logging::Error(std::runtime_error(std::string(50, 'e')), "{id} {format:0} {list}",
                 {std::string(50, 'i'), std::string(50, 'f'), list});
  logging::LimitTextLength(std::string::npos);
  logging::Error("{id}", {std::string(50, 'i')});
  const std::string line = capture.Lines().front();
  EXPECT_EQ(line.substr(line.find("\"@r\"")),
            R"("@r":["ffffffffffffffffffffffffffffff..."],"level":"Error",)"
            R"("@x":"std::runtime_error: eeeeeeeeee...","id":"iiiiiiiiiiiiiiiiiiiiiiiiiiiiii...",)"
            R"("format":"ffffffffffffffffffffffffffffff...",)"
            R"("list":["short","llllllllllllllllllllllllllllll..."]})");
  EXPECT_TRUE(capture.Lines().back().ends_with(std::string(50, 'i') + "\"}"));
}

TEST(Log, LeavesOutWhatComesInFloodsAndSaysSo) {
  core::Frame::Reset();
  logging::Capture capture;
  for (int i = 0; i < 1000; ++i) logging::Error("flood {i}", {i});
  logging::Error("something else");
  ASSERT_EQ(capture.Lines().size(), 101u);
  core::Frame::Step(1);
  logging::Error("flood {i}", {1000});
  EXPECT_TRUE(capture.Lines().back().ends_with(R"("i":1000,"LeftOutBefore":900})"));
}
