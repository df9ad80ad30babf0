#include "platform/popups/popup_events.h"

#include "engine/core/dispatch_queue.h"
#include "platform/api/recording_analytics.h"

namespace platform {
namespace {

TEST(PopupEventsTest, SayWhichToolShowsWhatInWhichLanguage) {
  const auto analytics = std::make_shared<RecordingAnalytics>();
  PopupEvents events("popuptool:", "2.3.0-alpha.2", analytics);
  events.SendEvent("load-popup-success", {{"popup_id", "welcome"}, {"impression", " "}});
  EXPECT_TRUE(analytics->Events.empty());
  core::DispatchQueue::Run();
  EXPECT_EQ(analytics->Events,
            std::vector<std::string>{
                R"(popuptool:load-popup-success {"popup_id":"welcome","impression":"null-impression",)"
                R"("language":"en","sdk_version":"2.3.0-alpha.2","renderer":"null-renderer"})"});
  PopupEvents("popuptool:", "1", nullptr).SendEvent("sdk-initialized");  // without analytics, nothing happens
}

TEST(PopupEventsTest, AreInEnglishWhereNobodyKnowsTheLanguage) {
  const auto analytics = std::make_shared<RecordingAnalytics>();
  PopupEvents events("popuptool:", "1", analytics);
  EXPECT_EQ(events.UpdateLanguage([] { return "de"; }), "de");
  EXPECT_EQ(events.UpdateLanguage([]() -> std::string { throw core::Error("not now"); }), "en");
  core::DispatchQueue::Run();
  ASSERT_EQ(analytics->Events.size(), 1);
  EXPECT_TRUE(analytics->Events[0].starts_with(R"(popuptool:language-retrieve-failed {"language":"en")"));
  EXPECT_EQ(events.UpdateLanguage(nullptr), "en");
}

}  // namespace
}  // namespace platform
