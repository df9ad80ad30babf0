#include "backend/controls.h"
#include "backend/database.h"
#include "backend/http/http_service.h"
#include "backend/http/web_client.h"
#include "backend/platform/platform_services.h"
#include "engine/core/engine_test.h"
#include "engine/core/json.h"

namespace backend {
namespace {

struct AccountsTest : core::EngineTest {
  const std::filesystem::path data = core::Folders::Data() / "backend";
  const Controls controls{data / "controls.json"};
  const Clock clock{controls};
  const HttpService service{"127.0.0.1", 0, [this](httplib::Server& server) {
                              AddPlatformServices(server, data, {}, controls, clock);
                            }};
  testing::WebClient http{service.Port()};
  const std::string ana = "0f8fad5b-d9cb-469f-a165-70867728950e",
                    eve = "7c9e6679-7425-40de-944b-e07fc1f90ae7";
  const std::string token = std::string(64, 'a'), players = "/providers/googleplay/accounts";

  struct Answer {
    int status;
    json::Value body;
  };
  static Answer Read(const httplib::Response& response) {
    return {response.status, json::Parse(response.body)};
  }
  Answer Post(const std::string& path, const json::Value& body, const httplib::Headers& headers = {}) {
    return Read(http.Post(path, json::Write(body), headers));
  }
  static httplib::Headers By(const std::string& id, const std::string& token) {
    return {{"Orvane-Platform-Player-Id", id}, {"Orvane-Platform-Player-Token", token}};
  }
  std::string Create(const std::string& id) {
    return Post("/accounts", json::Object({{"tenantId", "t"}, {"id", id}}))
        .body["account"]["securityToken"]
        .Text();
  }
  int Authenticate(const std::string& id, const std::string& token) {
    return Post("/accounts:authenticate",
                json::Object({{"tenantId", "t"}, {"accountId", id}, {"securityToken", token}}))
        .status;
  }
  int Link(const std::string& user, const std::string& userToken, const std::string& id,
           const std::string& by) {
    return Post(players,
                json::Object({{"tenantId", "t"},
                              {"providerUserId", user},
                              {"providerUserToken", userToken},
                              {"accountId", id}}),
                By(id, by))
        .status;
  }
  Answer Recover(const std::string& user) {
    return Read(http.Get(players + "?tenantId=t&providerUserId=" + user + "&providerUserToken=test:" + user));
  }
};

TEST_F(AccountsTest, NobodyTakesTheIdOfAnother) {
  const json::Value wish = json::Object({{"tenantId", "t"}, {"id", ana}, {"securityToken", token}});
  EXPECT_EQ(Post("/accounts", wish).body["account"]["securityToken"].Text(), token);
  EXPECT_EQ(Post("/accounts", wish).status, 200);  // repeated because the first answer was lost
  EXPECT_EQ(Post("/accounts", json::Object({{"tenantId", "t"}, {"id", ana}})).status, 409);
  EXPECT_EQ(Authenticate(ana, std::string(64, 'b')), 401);
  EXPECT_EQ(Authenticate(ana, token), 200);
  EXPECT_EQ(Read(http.Get("/accounts/" + ana, By(ana, token))).body["account"]["id"].Text(), ana);
  EXPECT_EQ(http.Get("/accounts/" + ana, By(ana, "guess")).status, 401);
  EXPECT_EQ(http.Get("/accounts/" + ana, By(eve, Create(eve))).status, 401);
  EXPECT_EQ(Post("/accounts", json::Object({{"tenantId", "t"}, {"id", "../players/x"}})).status, 400);

  std::filesystem::remove_all(data / "accounts");  // the back end has lost its files
  EXPECT_EQ(Authenticate(ana, token), 200);
  EXPECT_EQ(Authenticate(ana, "guess"), 401);
}

TEST_F(AccountsTest, AProviderLeadsToOneAccountAndOnlyItsOwner) {
  const std::string anasToken = Create(ana), evesToken = Create(eve);
  EXPECT_EQ(Recover("g-1").status, 404);
  EXPECT_EQ(Link("g-1", "test:g-2", ana, anasToken), 401);  // somebody else's token
  EXPECT_EQ(Link("g-1", "test:g-1", ana, evesToken), 401);  // somebody else's account
  EXPECT_EQ(Link("g-1", "test:g-1", ana, anasToken), 200);
  EXPECT_EQ(Link("g-1", "test:g-1", eve, evesToken), 409);

  const json::Value found = Recover("g-1").body;
  EXPECT_EQ(found["account"]["id"].Text(), ana);
  EXPECT_EQ(json::Write(found["providers"]), R"([{"providerName":"googleplay","providerUserId":"g-1"}])");
  EXPECT_EQ(Authenticate(ana, found["account"]["securityToken"].Text()), 200);
  for (int i = 0; i < 20; ++i) Recover("g-1");
  // Newer recoveries have replaced this token.
  EXPECT_EQ(Authenticate(ana, found["account"]["securityToken"].Text()), 401);
  EXPECT_EQ(Authenticate(ana, anasToken), 200);  // the first device keeps its access

  const std::string body = json::Write(json::Object({{"tenantId", "t"}, {"accountId", ana}}));
  EXPECT_EQ(http.Put(players, body, By(ana, "guess")).status, 401);
  EXPECT_EQ(http.Put(players, body, By(ana, anasToken)).status, 200);
  EXPECT_EQ(Recover("g-1").status, 404);
}

TEST_F(AccountsTest, ACodeIsExchangedOnce) {
  const json::Value request =
      json::Object({{"code", R"({"token":"test:g-1","accessToken":"a1","number":7})"}});
  EXPECT_EQ(json::Write(Post("/exchange", request).body),
            R"({"token":"test:g-1","accessToken":"a1","metadata":{}})");
  EXPECT_EQ(Post("/exchange", request).status, 400);
  const std::string endless = R"({"token":"test:g-1","accessToken":")" + std::string(10'000, 'a') + "\"}";
  EXPECT_EQ(Post("/exchange", json::Object({{"code", endless}})).status, 400);
}

TEST_F(AccountsTest, NobodyReportsOrGetsPushesInAnothersName) {
  const httplib::Headers asAna = By(ana, Create(ana)), asEve = By(eve, Create(eve));
  const json::Value report = json::Object({{"account_id", ana},
                                           {"reason", json::Array({"HateSpeech"})},
                                           {"message_id", "m1"},
                                           {"chat_message", "…"}});
  EXPECT_EQ(Post("/user-report/chat-message", report, asEve).status, 401);
  EXPECT_FALSE(std::filesystem::exists(data / "reports.jsonl"));
  const Answer taken = Post("/user-report/chat-message", report, asAna);
  const json::Value line = json::ParseFile(data / "reports.jsonl");  // the only report
  EXPECT_EQ(line["id"], taken.body["report_id"]);
  EXPECT_EQ(line["path"].Text(), "/user-report/chat-message");
  EXPECT_EQ(line["body"], report);

  const std::string devices = "/apps/courtfall_production/notifiers/gcm/device";
  const auto device = [](const std::string& player, const std::string& token = "t1") {
    return json::Object({{"user_id", player}, {"token", token}, {"locale", "en"}});
  };
  const auto known = [this] {
    std::string devices;
    Database::OpenOrRecreate(data / "push_devices.db", "")
        ->Run("SELECT token, user_id FROM devices ORDER BY rowid", {}, [&](const Database::Row& row) {
          devices.append(row.Text(0)).append(row.Text(1) == eve ? " of Eve, " : " of Ana, ");
        });
    return devices;
  };
  EXPECT_EQ(Post(devices, device(ana), asEve).status, 401);
  EXPECT_EQ(Post(devices, device(ana), asAna).status, 200);
  EXPECT_EQ(Post(devices, device(eve), asEve).status, 200);  // another player now uses the device
  EXPECT_EQ(known(), "t1 of Eve, ");

  EXPECT_EQ(Post(devices, device(ana, std::string(1001, 't')), asAna).status, 400);
  for (int i = 2; i <= 12; ++i)
    EXPECT_EQ(Post(devices, device(eve, "t" + std::to_string(i)), asEve).status, 200);
  EXPECT_TRUE(known().starts_with("t3 of Eve, "));  // the oldest devices are forgotten
}

}  // namespace
}  // namespace backend
