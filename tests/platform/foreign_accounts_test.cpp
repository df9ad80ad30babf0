/*
 * Checks that the platform's HTTP port refuses requests in which the player id and the access
 * token belong to different players. Each case is sent with the thief's token and the victim's id
 * in the headers. Where the path or body names the victim, it is sent again with the thief's own
 * id and token. Every answer must be 401, and the victim's account must end as it began.
 */
#include "engine/http/http_client.h"
#include "metagame/online_player.h"
#include "platform/api/player_headers.h"

namespace platform {
namespace {

struct ForeignAccountsTest : metagame::OnlineTest {
  ForeignAccountsTest() { StartBackend(); }
};

TEST_F(ForeignAccountsTest, NobodyActsInAnothersName) {
  const metagame::OnlinePlayer victim(*backend), thief(*backend);
  // The test creates no clan called "any", but 401 is still expected for its paths.
  const std::string game = "/games/courtfall:production", clan = game + "/clans/any",
                    self = game + "/players/" + victim.id, claims = self + "/claims";
  const auto body = [&](const char* member) { return json::Write(json::Object({{member, victim.id}})); };
  struct Case {
    const char* method;
    std::string path, body;
    // Set this to false when the thief may send the same request under their own id. Blocking the
    // victim is such a case: the body names the victim as the target, not as the one who acts.
    bool namesVictim = true;  // also in the path or body, not only in the headers
  };
  const Case cases[] = {{"GET", "/l/trophies/top/1?pageSize=5", "", false},
                        {"PUT", "/l/weekly/members/" + victim.id + "/score", R"({"score":1})"},
                        {"GET", claims, ""},
                        {"PUT", claims + "/gift-1/claim", "{}"},
                        {"PUT", "/v2" + claims + "/gift-1/claim", "{}"},
                        {"POST", "/v2" + claims, "{}"},
                        {"GET", "/api/v1/relationships", "", false},
                        {"POST", "/api/v1/invites/token", "", false},
                        {"POST", "/api/v1/blocks/create", body("destinationAccountId"), false},
                        {"PUT", self, "{}"},
                        {"POST", game + "/clans", body("ownerPublicID")},
                        {"POST", clan + "/memberships/application", body("playerPublicID")},
                        {"POST", clan + "/memberships/promote", body("requestorPublicID")},
                        {"POST", clan + "/transfer-ownership", body("playerPublicID"), false},
                        {"GET", "/v1/wallet", "", false},
                        {"POST", "/v1/wallet/deduct", R"({"currencies":{"hardCurrency":1}})", false},
                        {"POST", "/v1/products/buy", R"({"productId":"coins1000"})", false}};
  // Taken before the first request, so the comparison at the end also catches a request that was
  // refused but still changed the account.
  const json::Value before = victim.account->data;
  const auto ask = [&](const Case& c, const std::string& id) {
    return Wait(http::Send({"http://127.0.0.1:" + std::to_string(backend->PlatformPort()) + c.path,
                            c.method,
                            {{PlayerIdHeader, id}, {PlayerTokenHeader, thief.accessToken}},
                            c.body}))
        .status;
  };
  for (const Case& c : cases) {
    EXPECT_EQ(ask(c, victim.id), 401) << c.path;
    if (c.namesVictim) {
      EXPECT_EQ(ask(c, thief.id), 401) << c.path;
    }
  }
  EXPECT_EQ(victim.account->data, before);
}

}  // namespace
}  // namespace platform
