#include "analytics/reported_events.h"
#include "liveops/rudara_liveops_tools.h"
#include "metagame/requests/external_request_handler.h"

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

TEST_F(StartupReportTest, TheLinkThatStartedTheGameComesOnceJourneysHearIt) {
  const auto services = core::Make<ui::ClientServices>();
  services->Analytics = analytics;
  services->ExternalRequestHandler = core::Make<metagame::ExternalRequestHandler>(
      nullptr, nullptr, std::make_shared<metagame::PromotionalEventRequestHandler>(), nullptr, nullptr);
  services->ExternalRequestHandler->PromotionalEventRequestHandler->AddPromotionalEventRequest("spring");
  const auto report = std::make_shared<LiveopsSendStartupAnalyticsWrapper>(services);
  const auto popups = report->GetCompletionCallbackForModule(LiveopsModuleType::PopupTool);
  const auto journeys = report->GetCompletionCallbackForModule(LiveopsModuleType::PlayerJourney);
  popups();
  EXPECT_TRUE(module->Events.empty());
  journeys();
  journeys();
  ASSERT_EQ(module->Events.size(), 2);
  EXPECT_NE(module->Events[0].find("spring"), std::string::npos) << module->Events[0];
}

}  // namespace
}  // namespace liveops
