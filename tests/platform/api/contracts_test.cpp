#include <gtest/gtest.h>

#include "platform/api/config_scope.h"
#include "platform/api/platform_environment.h"
#include "platform/api/provider_type.h"
#include "platform/api/service_options.h"
#include "platform/api/service_records.h"

namespace platform {
namespace {

TEST(ProviderTypesTest, BothFormsLeadBack) {
  for (const auto& member : core::Members<ProviderType>()) {
    const auto type = static_cast<ProviderType>(member.value);
    EXPECT_EQ(ProviderTypes::From(ProviderTypes::ToCanonicalString(type)), type);
    EXPECT_EQ(ProviderTypes::From(ProviderTypes::ToDisplayString(type)), type);
  }
  EXPECT_EQ(ProviderTypes::From("AppleId"), ProviderType::SignInWithApple);
  constexpr auto newer = static_cast<ProviderType>(7);
  EXPECT_EQ(ProviderTypes::From(ProviderTypes::ToCanonicalString(newer)), newer);
  for (const char* text : {"", "carrier pigeon", "7x"}) EXPECT_FALSE(ProviderTypes::From(text)) << text;
}

TEST(PlatformEnvironmentTest, OldNamesShareABackEnd) {
  EXPECT_EQ(ToLowercaseString(PlatformEnvironment::Sandbox), "development");
  EXPECT_EQ(ToLowercaseString(PlatformEnvironment::Internal), "staging");
  EXPECT_EQ(ToLowercaseString(static_cast<PlatformEnvironment>(6)), "unknown");
  EXPECT_EQ(PlatformEnvironmentEvaluator().DetermineEnvironment(), PlatformEnvironment::Production);
}

TEST(MetagameConnectionOptionsTest, BecomeThoseOfTheClient) {
  const auto client =
      MetagameConnectionOptions{.Host = "h", .CertificateName = "c"}.ToMetagameClientOptions();
  EXPECT_EQ(std::tie(client.Host, client.CertificateName), std::make_tuple("h", "c"));
  EXPECT_EQ(std::tie(client.ConnectionTimeout, client.ConnectionRetries), std::make_tuple(4, 0));
  EXPECT_TRUE(client.EnableReconnect);
}

TEST(ConfigScopeTest, ContentThatDoesNotFitGivesAnEmptyRecord) {
  using Limits = std::map<std::string, int32_t>;
  const Scopes scopes({{"limits", {"limits", json::Parse(R"({"matches":3})")}},
                       {"broken", {"broken", json::Parse(R"({"matches":"many"})")}},
                       {" ", {" ", json::Object()}}});
  EXPECT_EQ(scopes.GetConfigScope("limits")->Parse<Limits>(), (Limits{{"matches", 3}}));
  EXPECT_EQ(scopes.GetConfigScope("broken")->Parse<Limits>(), Limits());
  EXPECT_FALSE(scopes.GetConfigScope("Limits"));
  EXPECT_FALSE(scopes.GetConfigScope(" "));
}

TEST(ABTestTest, CountsUntilItIsBurntOrOver) {
  auto config = json::Read<ABTestConfig>(json::Parse(R"({"tests":[
      {"name":"aim","group":"B","version":2,"state":"running","isSegxpExperiment":true},
      {"name":"net","group":"","version":3,"state":"noanalytics","isSegxpExperiment":false}],
      "SegXPTracking":{"trackingKey":"k","trackingValue":"v"}})"));
  ABTestTest& aim = config.tests.at(0);
  EXPECT_TRUE(aim.IsTrackable());
  for (int i = 0; i < 2; ++i) aim.Burn();
  EXPECT_FALSE(aim.IsTrackable());
  EXPECT_EQ(aim.ToString(), "aim:-2=B");
  EXPECT_FALSE(config.tests.at(1).IsTrackable());
  EXPECT_EQ(config.tests.at(1).ToString(), "net:3=(undef)");
}

}  // namespace
}  // namespace platform
