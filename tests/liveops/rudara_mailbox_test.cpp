#include "liveops/rudara_mailbox.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/engine_test.h"
#include "foundation/network/secure_networking.h"
#include "foundation/tasks/engine_main_thread_dispatcher.h"
#include "foundation/time/clock.h"

namespace liveops {
namespace {

using foundation::SecureNetworking;

struct Clock final : foundation::IClock {
  int64_t Now() const override { return 1'000'000'000; }
  int64_t NowInMilliseconds() const override { return Now() * 1000; }
  std::string UTCDateTimeNow() const override { return {}; }
};

struct RudaraMailboxTest : core::EngineTest {
  RudaraMailboxTest() {
    foundation::EngineMainThreadDispatcher::Initialize();
    SecureNetworking::Transport = [this](const http::Request&) {
      ++requests;
      core::CompletionSource<http::Response> source;
      http::Response response;
      response.status = 200;
      response.body = mails;
      source.Complete(response);
      return source.GetTask();
    };
  }
  ~RudaraMailboxTest() override { SecureNetworking::Transport = original; }

  void Configure(const std::string& json) {
    configuration->UpdateRemoteConfiguration(configuration::RemoteConfiguration::FromJson(json::Parse(json)));
  }
  std::array<int32_t, 4> Unread() const {
    return {mailbox->UnreadNewsCount(), mailbox->UnreadInboxCount(), mailbox->UnreadEventsCount(),
            mailbox->UnreadCount()};
  }

  const decltype(SecureNetworking::Transport) original = SecureNetworking::Transport;
  int requests = 0;
  std::string mails = R"([{"id":"a","type":"news","releaseEpoch":999999000},
      {"id":"b","type":"news","releaseEpoch":999000000}, {"id":"c","type":"claim:message","releaseEpoch":5},
      {"id":"d","type":"Community","releaseEpoch":7}, {"id":"e","type":"Community","releaseEpoch":8}])";
  const std::shared_ptr<configuration::IRuntimeConfiguration> configuration =
      std::make_shared<configuration::ReleaseRuntimeConfiguration>();
  const std::shared_ptr<RudaraMailbox> mailbox = core::Make<RudaraMailbox>(
      RudaraMailbox::Options{configuration, std::make_shared<Clock>(), "es", "https://mail.example"});
};

TEST_F(RudaraMailboxTest, CountsWhatIsNewAndWhatWasRead) {
  Configure(R"({"CommunityEventsConfiguration":{"Enabled":true}})");
  int updates = 0;
  const core::Connection listening = mailbox->UpdatedMetadata.Add([&] { ++updates; });
  mailbox->Initialize();
  mailbox->Initialize();
  EXPECT_EQ(requests, 1);
  EXPECT_EQ(updates, 1);
  EXPECT_EQ(Unread(), (std::array{1, 1, 1, 3}));  // old news don't count, and all events count as one
  mailbox->ReadNews();
  EXPECT_EQ(Unread(), (std::array{0, 1, 1, 2}));
  Configure(R"({"MailboxInboxMailTypes":["claim:resource"],"EnableMailbox":false})");
  // The inbox no longer lists mails of type claim:message, and the news were read.
  EXPECT_EQ(Unread(), (std::array{0, 0, 0, 0}));
  mailbox->RequestMetadata();
  EXPECT_EQ(requests, 1);
  Configure(R"({"MailboxInboxEventTypes":[]})");
  EXPECT_EQ(mailbox->UnreadEventsCount(), 0);

  Configure(R"({"CommunityEventsConfiguration":{"Enabled":true}})");
  EXPECT_EQ(mailbox->UnreadCount(), 2);
  EXPECT_EQ(updates, 2);
  mailbox->ReadAll();
  EXPECT_EQ(mailbox->UnreadCount(), 0);
  EXPECT_EQ(updates, 3);
  EXPECT_EQ(mailbox->Mails().size(), 5u);
}

TEST_F(RudaraMailboxTest, TheEventsPageGetsTheCountsThatOperatorsWant) {
  Configure(R"({"CommunityEventsConfiguration":{"Enabled":true,"Counters":{
      "mine":{"JourneyID":"cup","EventName":"Won"}, "all":{"IsGlobal":true,"JourneyID":"cup","EventName":"Won"},
      "other":{"JourneyID":"cup","EventName":"Lost"}, "none":{"JourneyID":"league","EventName":"Won"}}}})");
  const auto before = mailbox->Events();
  mailbox->UpdateEventsTab({{{"league 2", {}, {}}}});
  EXPECT_EQ(mailbox->Events(), before);
  mailbox->UpdateEventsTab({{{"cup", {{"Won", "3"}}, {{"Won", "1204"}}}}});
  std::vector<std::pair<std::string, std::string>> counts;
  for (const auto& [name, value] : mailbox->Events()->GetParams())
    if (name.starts_with("count_") || name == "template" || name == "language")
      counts.emplace_back(name, value);
  EXPECT_EQ(counts, (decltype(counts){{"language", "es"},
                                      {"count_mine", "3"},
                                      {"count_all", "1204"},
                                      {"count_other", "0"},
                                      {"template", "main_template_community"}}));
}

}  // namespace
}  // namespace liveops
