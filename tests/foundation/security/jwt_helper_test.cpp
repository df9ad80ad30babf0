#include "foundation/security/jwt_helper.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "foundation/modules/platform_service.h"
#include "foundation/security/crypto.h"
#include "foundation/security/uuid_validator.h"
#include "foundation/time/date_extensions.h"
#include "foundation/values/string_extensions.h"

using namespace foundation;

namespace {

struct FixedDate : IDateGenerator {
  core::DateTime now = core::DateTime::FromUnixSeconds(1'700'000'000);
  core::DateTime Now() const override { return now; }
  int64_t NowUnixTimeInSeconds() const override { return now.UnixSeconds(); }
};

std::string Token(std::string_view payload) {
  std::string text = ToBase64(payload);
  text.resize(text.find_last_not_of('=') + 1);
  std::ranges::replace(text, '+', '-');
  std::ranges::replace(text, '/', '_');
  return "head." + text + ".signature";
}

}  // namespace

TEST(JWTHelper, SaysWhyATokenCannotBeReadWithoutShowingIt) {
  const std::pair<std::string, std::string> cases[] = {{"", "null or empty"},
                                                       {"secret.part", "got {count}"},
                                                       {"a..c", "payload part is empty"},
                                                       {"a.sec!.c", "Base64"},
                                                       {Token("[\"secret\"]"), "not valid JSON"},
                                                       {Token("{secret"), "not valid JSON"},
                                                       {Token("null"), "is null"}};
  for (const auto& [token, reason] : cases) {
    logging::Capture log;
    EXPECT_FALSE(JWTHelper().IsJWTToken(token)) << token;
    EXPECT_TRUE(log.Contains(reason)) << token;
    EXPECT_FALSE(log.Contains("sec")) << log.Lines().front();
  }
  for (const char* name : {"", "x", "xy", "xyz", "ÿ?>>?"}) {  // all paddings, and the two special digits
    const auto claims = JWTHelper().DecodePayload(Token("{\"name\":\"" + std::string(name) + "\"}"));
    ASSERT_TRUE(claims);
    EXPECT_EQ((*claims)["name"].Text(), name);
  }
}

TEST(JWTHelper, ExpiresOnceItsTimeHasPassed) {
  const auto date = std::make_shared<FixedDate>();
  const JWTHelper helper(date);
  const auto isExpired = [&](std::string_view exp) {
    return helper.IsTokenExpired(Token("{\"exp\":" + std::string(exp) + "}"));
  };
  EXPECT_FALSE(isExpired("1700000000"));
  EXPECT_TRUE(isExpired("1699999999.9"));
  date->now = date->now + core::TimeSpan(1);
  EXPECT_TRUE(isExpired("1700000000"));
  logging::Capture log;
  EXPECT_FALSE(helper.IsTokenExpired(Token("{}")));
  EXPECT_TRUE(log.Lines().empty());
  for (const char* odd : {"0", "-5", "1e300", "\"1\"", "true", "18446744073709551615"})
    EXPECT_FALSE(isExpired(odd)) << odd;
  EXPECT_EQ(log.Lines().size(), 6u);
}

TEST(PlatformUtilities, AgreeWithTheirStandards) {
  EXPECT_EQ(GetHashString("abc"), "BA7816BF8F01CFEA414140DE5DAE2223B00361A396177A9CB410FF61F20015AD");
  EXPECT_TRUE(UUIDValidator::IsValidUUID("6BA7b810-9dad-11d1-80b4-00c04fd430c8"));
  for (const char* bad :
       {"", "{6ba7b810-9dad-11d1-80b4-00c04fd430c8}", "6ba7b8109-dad-11d1-80b4-00c04fd430c8",
        "6ba7b810-9dad-11d1-80b4-00c04fd430cg", "6ba7b810-9dad-11d1-80b4-00c04fd430c8\n"})
    EXPECT_FALSE(UUIDValidator::IsValidUUID(bad)) << bad;

  setenv("TZ", "America/Sao_Paulo", 1);
  tzset();
  const core::DateTime utc = *core::DateTime::Parse("2024-03-05T10:20:30.7Z");
  EXPECT_EQ(utc.ToLocal().Format("HH:mm"), "07:20");
  EXPECT_EQ(ToISO8601String(utc.ToLocal()), "2024-03-05T10:20:30Z");
  EXPECT_EQ(ToTimestamp(utc.ToLocal()), 1'709'634'030'700);
  unsetenv("TZ");
  tzset();

  EXPECT_EQ(PlatformServices::ToCanonicalString(static_cast<PlatformService>(27)), "Singular");
  EXPECT_EQ(PlatformServices::ToCanonicalString(static_cast<PlatformService>(32)), "Wallet");
  EXPECT_THROW(PlatformServices::ToCanonicalString(static_cast<PlatformService>(26)), core::OutOfRange);
}
