#include <gtest/gtest.h>

#include "platform/api/config_scope.h"
#include "platform/api/platform_environment.h"
#include "platform/api/provider_type.h"

namespace platform {
namespace {

TEST(ProviderTypesTest, BothFormsLeadBack) {
  for (const auto& member : core::Members<ProviderType>()) {
    const auto type = static_cast<ProviderType>(member.value);
    EXPECT_EQ(ProviderTypes::From(ProviderTypes::ToCanonicalString(type)), type);
    EXPECT_EQ(ProviderTypes::From(ProviderTypes::ToDisplayString(type)), type);
  }
  EXPECT_EQ(ProviderTypes::From("AppleId"), ProviderType::SignInWithApple);
  for (const char* text : {"", "carrier pigeon"}) EXPECT_FALSE(ProviderTypes::From(text)) << text;
}

TEST(PlatformEnvironmentTest, OldNamesShareABackEnd) {
  EXPECT_EQ(ToLowercaseString(PlatformEnvironment::Sandbox), "development");
  EXPECT_EQ(ToLowercaseString(PlatformEnvironment::Internal), "staging");
  EXPECT_EQ(ToLowercaseString(static_cast<PlatformEnvironment>(6)), "unknown");
  EXPECT_EQ(PlatformEnvironmentEvaluator().DetermineEnvironment(), PlatformEnvironment::Production);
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

}  // namespace
}  // namespace platform
