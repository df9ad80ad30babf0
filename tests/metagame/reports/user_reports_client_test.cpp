/*
 * Checks that UserReportsClient turns each kind of report into the right platform call and passes
 * the outcome to the right callback. The fake service joins the arguments it gets into one string,
 * so a swapped field or a wrong reason shows up at once.
 */
#include "metagame/reports/user_reports_client.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"

namespace metagame {

// Accepts only reports about players.
struct FakeUserReport final : platform::IUserReport {
  using Reported = platform::Result<platform::UserReportResult>;
  using Sending = core::Task<Reported>;
  // Holds just the latest report, so it has to be checked before the next one is sent.
  std::string sent;

  Sending SendChatMessageReport(const Reasons& reasons, const std::string& message,
                                const std::string& account, const std::string& id, const std::string& text,
                                int64_t timestamp, const std::string& email) override {
    // Only the first reason is kept, and at() throws if the list is empty.
    sent = std::string(core::Name(reasons.at(0))) + message + account + id + text +
           std::to_string(timestamp) + email;
    return Sending::Completed(Reported::Error(core::InvalidOperation("closed")));
  }
  Sending SendClanReport(const Reasons& reasons, const std::string& message, const std::string& id,
                         const std::string& name, const std::string& description, const std::string& tag,
                         const std::string& email) override {
    sent = std::string(core::Name(reasons.at(0))) + message + id + name + description + tag + email;
    return Sending::Completed(Reported::Error(core::InvalidOperation("closed")));
  }
  Sending SendPlayerReport(const Reasons& reasons, const std::string& message, const std::string& id,
                           const std::string& name, const std::string& email) override {
    sent = std::string(core::Name(reasons.at(0))) + message + id + name + email;
    return Sending::Completed(Reported::Success({"r"}));
  }
};

TEST(UserReportsClientTest, SendsEachKindAndTellsHowThatWent) {
  logging::Capture log;
  const auto service = std::make_shared<FakeUserReport>();
  UserReportsClient client(service);
  int successes = 0, failures = 0;
  const auto success = [&] { ++successes; };
  const auto failure = [&] { ++failures; };
  client.RegisterPlayerReport({"i", "n", ReportReasonType::Harassment, "x", "@"}, success, failure);
  // The reason's platform name, then message x, id i, name n and email @.
  EXPECT_EQ(service->sent, "ViolenceOrHarassmentxin@");
  // A reason without a counterpart is sent as Spam. The failure callback may be null here, as this
  // report succeeds.
  client.RegisterPlayerReport({"i", "n", static_cast<ReportReasonType>(77), "x", "@"}, success, nullptr);
  EXPECT_EQ(service->sent, "Spamxin@");
  EXPECT_EQ(successes, 2);
  client.RegisterClubReport({"i", "n", "d", "t", ReportReasonType::ThreatToChild, "x", "@"}, success,
                            failure);
  EXPECT_EQ(service->sent, "ChildSafetyxindt@");
  client.RegisterMessageReport({"i", "text", "m", 5, ReportReasonType::Spam, "x", "@"}, success, failure);
  // The order differs from the one given: message x, account i, message id m, then text, time and
  // email.
  EXPECT_EQ(service->sent, "Spamximtext5@");
  // The club and the message report were refused, the two player reports accepted.
  EXPECT_EQ(failures, 2);
  EXPECT_TRUE(log.Contains("Failed to send club report"));
  EXPECT_TRUE(log.Contains("closed"));
}

}  // namespace metagame
