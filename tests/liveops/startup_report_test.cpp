#include "analytics/reported_events.h"
#include "liveops/rudara_liveops_tools.h"

namespace liveops {
namespace {

using StartupReportTest = analytics::ReportedEvents;

TEST_F(StartupReportTest, ComesOnceWhenAllModulesRun) {
  const auto services = core::Make<ui::ClientServices>();
  services->Analytics = analytics;
  const auto report = std::make_shared<LiveopsSendStartupAnalyticsWrapper>(services);
  const auto popups = report->GetCompletionCallbackForModule(LiveopsModuleType::PopupTool);
  const auto rules = report->GetCompletionCallbackForModule(LiveopsModuleType::RemoteActions);
  rules();
  rules();
  EXPECT_TRUE(module->Events.empty());
  popups();
  popups();
  ASSERT_EQ(module->Events.size(), 1);
  EXPECT_NE(module->Events[0].find("PopupTool RemoteActions"), std::string::npos) << module->Events[0];
}

}  // namespace
}  // namespace liveops
