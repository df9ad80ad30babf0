/*
 * Checks the statistics of frame times and rates and the way they are collected. Markers decide
 * which frames count towards a summary, warm-up frames are left out, and the results come back as
 * text under keys made of marker, logger and statistic. Stepping frames of exact length lets the
 * expected numbers be worked out by hand. A streamer writes raw measurements to a file, and the
 * monitors for slow frames and memory are tested by themselves.
 */
#include "foundation/client/lumetta/lumetta.h"

#include <fstream>

#include "engine/core/engine_test.h"
#include "engine/core/scene.h"
#include "engine/ui/text.h"
#include "foundation/client/frame_rate_wrapper.h"
#include "foundation/client/lumetta/streamers.h"

namespace foundation {
namespace {

struct LumettaTest : core::EngineTest {
  LumettaTest() {
    settings.Enabled = true;
    settings.Loggers.FrameTimeLogger = {.Enabled = true, .FrameTimeTargetPercentage = 1};
    settings.Loggers.SegmentedIdleTimeLogger = {.Enabled = true, .FrameTimeTargetPercentage = 0.2f};
  }
  static std::map<std::string_view, float> ResultsOf(const ILumettaStats& stats) {
    std::vector<LumettaStat> results;
    stats.PopulateStats(results);
    std::map<std::string_view, float> byName;
    // The views stay in the map after results is gone, so Name has to refer to text that the
    // vector doesn't own.
    for (const LumettaStat& result : results) byName[result.Name] = result.Value;
    return byName;
  }
  configuration::LumettaConfiguration settings;
  Lumetta lumetta;
};

TEST_F(LumettaTest, FramesAreComparedWithTheWantedRate) {
  const int32_t wanted = 30;
  const auto stats = MakeFrameTimeStats(wanted, 1, false);
  // A rate of 30 allows 33.33 ms. Just the 40 ms frame exceeds it, by 6.67 ms, which spread over
  // five frames gives the Mae of 4/3. Median and quartiles are middles of 1 ms steps, hence 20.5
  // for 20.
  for (const float milliseconds : {10, 20, 20, 30, 40}) stats->AddMeasurement(milliseconds);
  const auto results = ResultsOf(*stats);
  for (const auto& [name, value] : std::map<std::string_view, float>{{"Min", 10},
                                                                     {"Max", 40},
                                                                     {"Med", 20.5f},
                                                                     {"Qt1", 20.5f},
                                                                     {"Qt3", 30.5f},
                                                                     {"Stb", 0.4f},
                                                                     {"Mae", 4.f / 3},
                                                                     {"Vrb", 5.f / 3}})
    EXPECT_NEAR(results.at(name), value, 1e-4f) << name;

  const auto fast = MakeFrameRateStats(wanted, 2);
  for (const float rate : {60, 90}) fast->AddMeasurement(rate);
  // Both rates are above the wanted 30, so neither adds to the error.
  EXPECT_EQ(ResultsOf(*fast).at("Mae"), 0);
  EXPECT_TRUE(std::isnan(ResultsOf(*fast).at("Med")));  // two values have no median
  EXPECT_EQ(ResultsOf(*fast).at("Max"), 90);
}

TEST_F(LumettaTest, EachMarkerSumsUpItsOwnFrames) {
  settings.WarmUpFrames = 4;  // two frames, as each of the two loggers counts them
  settings.MinimumSamples = 6;
  lumetta.Configure(settings);
  lumetta.StartMarker("Main Menu_View");
  core::Frame::Step(0.5, 2);  // still warming up
  core::Frame::Step(0.02, 5);
  lumetta.StartMarker("ShopView");
  core::Frame::Step(0.02, 5);
  lumetta.StopMarker("Main Menu_View");
  // The main menu has ten frames of 20 ms and is stopped before the slow ones. ShopView has five
  // of 20 ms and ten of 40 ms, so its median lies among the latter. Warm-up frames, had they
  // counted, would show as 500 in Max.
  core::Frame::Step(0.04, 10);

  const auto data = lumetta.GetFormattedData();
  EXPECT_EQ(data.at("MainMenuView_FrameTimeLogger_Max"), "20");
  EXPECT_EQ(data.at("ShopView_FrameTimeLogger_Max"), "40");
  EXPECT_EQ(data.at("ShopView_FrameTimeLogger_Med"), "40.5");
  // When tests step frames, all time passes between them, so it counts as idle.
  EXPECT_EQ(data.at("ShopView_SegmentedIdleTimeLogger_Qt3"), "40.5");
  EXPECT_EQ(data.size(), 4 * 8u);

  lumetta.StartMarker("MainMenuView");  // has the same keys as "Main Menu_View", which came first and counts
  core::Frame::Step(0.06, 10);
  EXPECT_EQ(lumetta.GetFormattedData().at("MainMenuView_FrameTimeLogger_Max"), "20");

  lumetta.ClearData(true);
  // Twenty frames exceed the six samples needed, so an empty result means that ClearData(true)
  // also ended the markers still running.
  core::Frame::Step(0.02, 20);
  EXPECT_TRUE(lumetta.GetFormattedData().empty());
  EXPECT_EQ(lumetta.GetFormattedMetadata().size(), 8u);
  EXPECT_EQ(lumetta.GetFormattedMetadata().at("NonStandardSettings"), "False");
  FrameRateWrapper::SetFrameRate(60);
  FrameRateWrapper::SetTarget(25);  // the device is too slow for the player's choice
  EXPECT_EQ(lumetta.GetFormattedMetadata().at("TargetFPS"), "25");
  // With the target back at 60, the 144 below can come from the argument alone.
  FrameRateWrapper::SetTarget(60);
  const auto reported = lumetta.GetFormattedMetadata(true, "5", "144");
  EXPECT_EQ(reported.at("NonStandardSettings"), "True");
  EXPECT_EQ(reported.at("QualityLevel"), "5");
  EXPECT_EQ(reported.at("TargetFPS"), "144");
}

TEST_F(LumettaTest, ToolsReadWhatWasMeasured) {
  settings.Loggers.SegmentedIdleTimeLogger.Enabled = false;
  const std::filesystem::path file = core::Folders::Data() / "readings.bin";
  {
    Lumetta streamed;
    streamed.Stream(std::make_shared<LumettaProfilingStreamer>(file));
    streamed.Configure(settings);
    core::Frame::Step(0.5);
    streamed.StartMarker("Café");
    core::Frame::Step(0.25);
    EXPECT_EQ(core::Scene::FindFirst<ui::Text>()->GetText(), "Lumetta Profiling Active");
  }
  core::Frame::Step();
  EXPECT_FALSE(core::Scene::FindFirst<ui::Text>());
  std::ifstream stream(file, std::ios::binary);
  const std::string written(std::istreambuf_iterator<char>(stream), {});
  using namespace std::string_view_literals;
  // The sv suffix keeps the zero bytes, at which a plain literal would be cut off. The marker's
  // length is 5 because é takes two bytes in UTF-8, each written as a question mark. The literal
  // is split after \x0f since the F that follows would be read as another hex digit.
  EXPECT_EQ(written,
            "\1\0\0\0\x0f"
            "FrameTimeLogger"
            "\0\0\0\xfa\x43"
            "\1\5Caf??"
            "\0\0\0\x7a\x43"sv);
}

TEST_F(LumettaTest, SlowFramesAndMemoryAreCounted) {
  SegmentedFrameTimer timer;
  SlowSessionMonitor slow(timer, 0.05f);
  for (const double seconds : {0.016, 0.016, 0.07, 0.016}) {
    core::Frame::Step(seconds);
    slow.Update();
  }
  // One of four frames, the one of 0.07 s, is over the limit of 0.05 s.
  EXPECT_EQ(slow.GetSlowSessionPercentile(), 0.25f);

  std::istringstream status("Name:\trudara\nVmRSS:\t     500 kB\nRssAnon:\t 9 kB\nVmSwap:\t      12 kB\n"),
      empty("");
  // VmRSS and VmSwap add up, 500 + 12 kB, while RssAnon is left out; the result is in bytes.
  EXPECT_EQ(NativeMemoryMonitor::Read(status), 512 * 1024);
  EXPECT_TRUE(std::isnan(NativeMemoryMonitor::Read(empty)));
}

}  // namespace
}  // namespace foundation
