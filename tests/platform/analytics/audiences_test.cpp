/*
 * Checks the request that Audiences sends for a player and how it reads the answer.
 * RecordingNetworking keeps the requests and returns whatever Answer holds, so a test sets Answer
 * first, calls Fetch and then looks at the result or the request.
 */
#include "platform/analytics/audiences.h"

#include "engine/core/engine_test.h"
#include "platform/api/recording_logger.h"
#include "platform/api/recording_networking.h"

namespace platform {
namespace {

struct AudiencesTest : core::EngineTest {
  const std::shared_ptr<RecordingNetworking> networking = std::make_shared<RecordingNetworking>();
  std::shared_ptr<Audiences> audiences;

  AudiencesTest() {
    const auto identification = std::make_shared<Identification>();
    identification->ProjectId = "courtfall";
    identification->Player.AccountId = "maya";
    audiences = core::Make<Audiences>(identification, "http://audience", "token", networking,
                                      std::make_shared<RecordingLogger>());
  }
  Result<std::vector<Audience>> Fetch() const {
    // Runs the game until the task has ended, so the tests can read the result straight away.
    return core::RunUntilEnded(audiences->Fetch(json::Object({{"tour", 3}})));
  }
};

TEST_F(AudiencesTest, AsksForThePlayersAudiences) {
  networking->Answer.RawData = R"({"segments":[{"id":7},{"id":8,"is_default":true}]})";
  const auto fetched = Fetch();
  ASSERT_TRUE(fetched.IsSuccessful()) << fetched.ToString();
  ASSERT_EQ(fetched.Value().size(), 2);
  EXPECT_EQ(fetched.Value()[1].Id, 8);
  EXPECT_TRUE(fetched.Value()[1].IsDefault);
  const NetworkRequest& request = networking->Requests.at(0);
  EXPECT_EQ(request.Url, "http://audience/api/v1/segments/evaluate");
  EXPECT_EQ(request.Headers, (NameValues{{"Authorization", "keypair token"}}));
  // The tenant is the project id with ":production" behind it, and the given attributes go in
  // unchanged.
  EXPECT_EQ(request.Body,
            R"({"tenant_id":"courtfall:production","player_id":"maya","attributes":{"tour":3}})");
  // An answer without segments is a success too, not an error.
  networking->Answer.RawData = "{}";
  EXPECT_TRUE(Fetch().IsSuccessful());
}

TEST_F(AudiencesTest, ErrorsNameTheirReason) {
  for (const auto& [status, message] : {std::pair(401, "unauthorized access: "),
                                        {403, "unknown error: raw data: no; error message: refused"}}) {
    // A 403 gets the general message, which quotes both the body "no" and the error "refused".
    networking->Answer = {.RawData = "no", .StatusCode = status, .Error = NetworkResponseError{"refused"}};
    const auto fetched = Fetch();
    ASSERT_FALSE(fetched.IsSuccessful());
    const auto* error = dynamic_cast<const AudienceException*>(fetched.Exception().get());
    ASSERT_TRUE(error);
    EXPECT_EQ(error->StatusCode, status);
    EXPECT_STREQ(error->what(), message);
  }
}

}  // namespace
}  // namespace platform
