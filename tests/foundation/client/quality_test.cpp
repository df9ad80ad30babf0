/*
 * Checks how the client fits picture, frame rate, quality level and layout to a device. The
 * wrappers hold static state, so the fixture's destructor puts back resolution, refresh rates and
 * screen size. The fixture also serves as the session cache and counts how often it is asked to
 * evaluate a change. Safe area and keyboard are simulated, and the layout is read after a frame
 * step, in which the widgets react. The last tests go from remote tables through classification to
 * a level that a player's own choice overrides.
 */
#include "engine/core/engine_test.h"
#include "engine/core/fields.h"
#include "engine/core/preferences.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "foundation/client/device_quality.h"
#include "foundation/client/frame_rate_wrapper.h"
#include "foundation/client/keyboard_area.h"
#include "foundation/client/quality_wrapper.h"
#include "foundation/client/resolution_wrapper.h"
#include "foundation/client/safe_area.h"
#include "foundation/client/session_cache.h"
#include "foundation/client/vulkan_gate.h"

using namespace foundation;

namespace {

struct Quality : core::EngineTest, ISessionCache {
  int evaluations = 0;
  void EvaluateQualityChanges() override { ++evaluations; }
  ~Quality() override {
    ResolutionWrapper::Level = -1;
    ResolutionWrapper::BaseResolution = {};
    FPSSettings::RefreshRates = {30, 60};
    render::Screen::SetResolution(1125, 2436);
  }
  static Resolution Picture() { return {render::Screen::Width(), render::Screen::Height()}; }
};

}  // namespace

TEST_F(Quality, TheChosenResolutionFollowsTheWindow) {
  // The window's size is remembered although the picture doesn't change yet: "high" is then 0.85
  // of it, 1080 x 2400 giving 918 x 2040.
  ResolutionWrapper::ReapplyForWindow(1080, 2400);
  EXPECT_EQ(Picture(), (Resolution{1125, 2436}));  // nothing was chosen yet
  ResolutionWrapper::SetResolution("high", this);
  EXPECT_EQ(Picture(), (Resolution{918, 2040}));
  ResolutionWrapper::SetResolution("ULTRA", this);
  EXPECT_EQ(Picture(), (Resolution{1080, 2400}));
  EXPECT_EQ(ResolutionWrapper::Chosen(), "ULTRA");
  EXPECT_EQ(render::Screen::Picture().Samples(), 4);
  QualityWrapper::SetQuality(1);
  ResolutionWrapper::SetResolution("ULTRA", this);
  EXPECT_EQ(render::Screen::Picture().Samples(), 1);
  // An unknown name falls back to level 1, whose scale of 0.75 shows in the sizes below.
  ResolutionWrapper::SetResolution("huge", this);
  EXPECT_EQ(ResolutionWrapper::Level, 1);
  // A window without width is ignored, so the picture stays at 0.75 of 1080 x 2400.
  ResolutionWrapper::ReapplyForWindow(0, 800);
  EXPECT_EQ(Picture(), (Resolution{810, 1800}));
  ResolutionWrapper::ReapplyForWindow(540, 1170);
  EXPECT_EQ(Picture(), (Resolution{405, 878}));  // rounded from 877.5
  // One for each of the four SetResolution calls; following the window adds none.
  EXPECT_EQ(evaluations, 4);
}

TEST_F(Quality, FrameRatesAreTheScreensOwn) {
  // 24 is dropped, and 30 is offered although the screen doesn't list it. A wish gets the highest
  // rate that isn't above it, 100 giving 90, and one below them all gets the lowest, 20 giving 30.
  FPSSettings::EvaluateAvailableRefreshRates(std::array{120, 60, 90, 120, 24});
  for (const auto& [wanted, given] : {std::pair{45, 30}, {120, 120}, {20, 30}, {100, 90}}) {
    FrameRateWrapper::SetFrameRate(wanted, this);
    EXPECT_EQ(FrameRateWrapper::Chosen(), given) << wanted;
  }
  // An index past the end means the last, highest rate.
  FrameRateWrapper::SetFrameRateByIndex(9, this);
  EXPECT_EQ(FrameRateWrapper::Chosen(), 120);
}

TEST_F(Quality, LevelsDecideWhatRuns) {
  EXPECT_TRUE(QualityWrapper::EnableCloth());
  std::vector<std::pair<int32_t, int32_t>> changes;
  const core::Connection listening =
      QualityWrapper::QualityChanged.Add([&](int32_t from, int32_t to) { changes.emplace_back(from, to); });
  // The level starts at 2, and setting 1 again reports nothing, so four calls give three changes.
  for (const int32_t level : {1, 1, 2, 1}) QualityWrapper::SetQuality(level);
  EXPECT_EQ(changes, (std::vector<std::pair<int32_t, int32_t>>{{2, 1}, {1, 2}, {2, 1}}));
  EXPECT_FALSE(QualityWrapper::EnableCloth() || QualityWrapper::EnableVideo());
  EXPECT_TRUE(QualityWrapper::EnableDualCharacterGyro());
  EXPECT_EQ(QualityWrapper::QualityName(7), "high");
  EXPECT_EQ(QualityWrapper::QualityName(-1), "low");
}

TEST_F(Quality, ConformanceLevelsAreDates) {
  // The year sits in the upper 16 bits, month and day in a byte each.
  EXPECT_EQ(VulkanGateAndroid::FormatDeqpLevel(2023 * 65536 + 3 * 256 + 1), "2023-03-01");
  EXPECT_EQ(VulkanGateAndroid::FormatDeqpLevel(-1), "none");
  EXPECT_EQ(VulkanGateAndroid::FormatDeqpLevel(-2), "error");
}

TEST_F(Quality, WidgetsStayInTheSafeArea) {
  ui::Canvas& canvas = ui::Canvas::Create("HUD");
  ui::RectTransform& bar = ui::RectTransform::Create("Bar", &canvas.GetTransform());
  bar.SetAnchors({0, 0}, {1, 1});
  bar.SetOffsets({7, 50}, {-7, -50});
  SafeArea& area = bar.GetObject().Add<SafeArea>();
  area.top.enabled = area.bottom.enabled = true;
  area.top.safeAreaExtraOffset = 10;
  // Larger than the bottom inset, so the sum would be negative; the offset stops at 0 instead.
  area.bottom.safeAreaExtraOffset = -500;
  area.left.reverse = true;

  const float height = ui::Canvas::ScreenSize().y;
  for (int i = 0; i < 2; ++i) {  // the second time changes nothing
    SafeAreaUtils::Simulate(SimulatedDeviceType::iPhoneX);
    core::Frame::Step();
    // The top inset is what remains above the safe area, 1 - 0.0419 - 0.9212 = 0.0369 of the
    // height. With the extra 10 it replaces the bar's own -50 instead of adding to it.
    EXPECT_NEAR(bar.OffsetMax().y, -(1 - 0.04187192f - 0.9211823f) * height - 10, 0.01f);
    EXPECT_NEAR(bar.OffsetMin().y, 0, 0.01f);
    EXPECT_NEAR(bar.OffsetMin().x, 0, 0.01f);
    EXPECT_NEAR(bar.OffsetMax().x, -7, 0.01f);
  }
  EXPECT_NEAR(SafeAreaUtils::GetNormalizedSafeArea().y, 0.04187192f, 1e-5f);
  SafeAreaUtils::Simulate(SimulatedDeviceType::None);
  core::Frame::Step();
  EXPECT_EQ(bar.OffsetMax().y, 0);  // without an inset, the extra offset isn't applied either
}

TEST_F(Quality, WidgetsStayAboveTheKeyboard) {
  input::Input::Reset();
  input::Input::ReportScreen({1125, 2436}, 460);
  ui::RectTransform& card =
      ui::RectTransform::Create("Card", &ui::Canvas::Create("Chat").GetTransform());  // in the middle
  card.SetSize({800, 1000});
  ui::RectTransform& messages = ui::RectTransform::Create("Messages", &card);
  messages.SetAnchors({0, 0}, {1, 1});
  // Inactive while the component is added, so that its offset is set before it goes to work.
  messages.GetObject().SetActive(false);
  messages.GetObject().Add<KeyboardArea>().staticBottomOffset = 20;
  messages.GetObject().SetActive(true);
  const auto offsetWith = [&](float keyboard) {
    input::Input::ReportKeyboardHeight(keyboard);
    core::Frame::Step();
    return messages.OffsetMin().y;
  };
  EXPECT_EQ(offsetWith(0), 20);
  // The card's lower edge is (2436 - 1000) / 2 = 718 above the screen's, so the keyboard covers
  // 182 of it. That takes the place of the static 20.
  EXPECT_NEAR(offsetWith(900), 900 - (2436 - 1000) / 2, 0.01f);
  render::Screen::SetResolution(1125, 2036);  // the card is nearer to the edge now
  input::Input::ReportScreen({1125, 2036}, 460);
  EXPECT_NEAR(offsetWith(900), 900 - (2036 - 1000) / 2, 0.01f);
  EXPECT_EQ(offsetWith(0), 20);
  input::Input::Reset();
}

TEST_F(Quality, TiersOfDevicesStartWithTheirOwnSettings) {
  const json::Value remote = json::Parse(
      R"({"DeviceTierSettings": {"Tier2QualityConfiguration": {"Tier": "Tier 2", "TargetResolution": "Ultra"}}})");
  auto configuration = json::Read<configuration::QualityConfiguration>(remote);
  // The remote data names just Tier 2; the other six tiers come from built-in values, among them
  // 0.65 and 30 for Tier 6.
  configuration.SetupRemoteQualityConfiguration();
  const auto& tiers = configuration.TierQualityConfigurations;
  EXPECT_EQ(tiers.size(), 7u);
  EXPECT_EQ(tiers.at("Tier 2").ResolutionClamp.ClampedResolution, 1);
  EXPECT_EQ(tiers.at("Tier 6").ResolutionClamp.ClampedResolution, 0.65f);
  EXPECT_EQ(tiers.at("Tier 6").FramerateClampSettings.ClampedFramerate, 30);
}

TEST_F(Quality, ADeviceGetsWhatTheTablesSay) {
  const configuration::QualityConfig tables{.deviceTierMapping = {{"Tier 1", 2}, {"Tier 1", 0}},
                                            .deviceModelMapping = {{"ABC-1", 1}, {"", 0}},
                                            .graphicCardNameMapping = {{"Card", 0}}};
  const auto all = ClassificationStrategy::Named("ClampTargetFramerateStrategy"),
             withoutTier = ClassificationStrategy::Named("IgnoreDeviceTierStrategy");
  // The model is looked up first, then the graphics card, then the tier. "abc-1" finds no model
  // because case counts, so the card decides. Of two entries for one tier, the first is taken.
  EXPECT_EQ(all.Classify(tables, {.tier = "Tier 1", .model = "ABC-1", .graphicCardName = "Card"}), 1);
  EXPECT_EQ(all.Classify(tables, {.tier = "Tier 1", .model = "abc-1", .graphicCardName = "Card"}), 0);
  EXPECT_EQ(all.Classify(tables, {.tier = "Tier 1"}), 2);
  EXPECT_EQ(withoutTier.Classify(tables, {.tier = "Tier 1"}), std::nullopt);
}

TEST_F(Quality, WhatAPlayerChoseOutlivesTheClassification) {
  const configuration::QualityConfig tables{.deviceModelMapping = {{"phone", 1}, {"tablet", 0}}};
  QualitySettings::Strategy = ClassificationStrategy::Named("");
  int changes = 0;
  const core::Connection listening = QualityWrapper::QualityChanged.Add([&](auto...) { ++changes; });
  const auto classify = [&](const char* model) {
    QualitySettings::UpdateQuality({.persistAutomaticClassification = false}, tables, {.model = model});
    return QualityWrapper::Level();
  };
  // A choice stored earlier would override the classification from the first call on.
  core::Preferences::Delete(QualitySettings::GetCustomQualityLevelKey());
  EXPECT_EQ(classify("other"), 2);
  EXPECT_EQ(QualitySettings::GetFirstClassificationQualityLevel(), std::nullopt);
  EXPECT_EQ(classify("phone"), 1);
  EXPECT_EQ(classify("tablet"), 0);
  // The first result found in the tables is kept, so "tablet" doesn't replace the 1 from "phone";
  // "other" was in no table.
  EXPECT_EQ(QualitySettings::GetFirstClassificationQualityLevel(), 1);
  EXPECT_EQ(changes, 2);
  // The level is 0 already, yet the call marks it as the player's choice, so "phone" no longer
  // changes it.
  QualityWrapper::SetQuality(0);
  EXPECT_EQ(classify("phone"), 0);
  QualityWrapper::Give(2);
  QualitySettings::Strategy.reset();
}
