#include "backend/controls.h"
#include "backend/http/http_service.h"
#include "backend/http/web_client.h"
#include "backend/platform/platform_services.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/http/url.h"

namespace backend {
namespace {

struct StoredDocumentsTest : core::EngineTest {
  const std::filesystem::path data = core::Folders::Data() / "backend", content = core::Folders::Data();
  const Controls controls{data / "controls.json"};
  const Clock clock{controls};
  const HttpService service{"127.0.0.1", 0, [this](httplib::Server& server) {
                              AddPlatformServices(server, data, content, controls, clock);
                            }};
  testing::WebClient http{service.Port()};

  std::string Post(const std::string& path, const std::string& body, const httplib::Headers& headers = {}) {
    const httplib::Response answer = http.Post(path, body, headers);
    return answer.status == 200 ? answer.body : std::to_string(answer.status);
  }
  // Returns the headers by which the account's owner is known.
  httplib::Headers SignUp(const std::string& id) {
    const json::Value answer = json::Parse(Post("/accounts", R"({"tenantId":"t","id":")" + id + "\"}"));
    return {{"Orvane-Platform-Player-Id", id},
            {"Orvane-Platform-Player-Token", answer["account"]["securityToken"].Text()}};
  }
  std::string Scopes(const std::string& names) {
    const std::string path = "/v1/configurations?configurationScopes=" + http::PercentEncoded(names);
    return json::Write(json::Parse(http.Get(path).body)["configurations"]);
  }
};

TEST_F(StoredDocumentsTest, OperatorsWriteScopesWhileClientsAsk) {
  std::filesystem::create_directories(content / "platform");
  core::ReplaceFile(content / "platform" / "notice.json", R"({"Enabled":false,"Title":"Hello"})");
  core::ReplaceFile(content / "platform" / "speed.json", R"({"Value":1})");
  core::ReplaceFile(content / "secret.json", R"({"key":1})");
  EXPECT_EQ(Scopes("notice, speed"), R"({"notice":{"Enabled":false,"Title":"Hello"},"speed":{"Value":1}})");
  EXPECT_EQ(Scopes("../secret, none"), "{}");
  core::ReplaceFile(data / "controls.json", R"({"scopes":{"notice":{"Enabled":true}}})");
  // A broken file only removes its own scope.
  core::ReplaceFile(content / "platform" / "speed.json", R"({"Value")");
  EXPECT_EQ(Scopes("notice, speed"), R"({"notice":{"Enabled":true,"Title":"Hello"}})");
}

TEST_F(StoredDocumentsTest, OnlyPublicDocumentsAreForOthers) {
  const std::string ana = "0f8fad5b-d9cb-469f-a165-70867728950e",
                    eve = "7c9e6679-7425-40de-944b-e07fc1f90ae7";
  const httplib::Headers asAna = SignUp(ana), asEve = SignUp(eve);
  const std::string anas = R"({"account_id":")" + ana + "\",", eves = R"({"account_id":")" + eve + "\",";
  const std::string all = "\"public_account_ids\":[\"" + ana + "\",\"" + eve + "\"]}";

  Post("/documents/deck", anas + R"("document":{"cards":3}})", asAna);
  Post("/public-documents/profile", anas + R"("document":{"name":"Ana"}})", asAna);
  EXPECT_NE(http.Get("/documents/deck?account_id=" + ana, asAna).body.find(R"("data":{"cards":3})"),
            std::string::npos);
  EXPECT_EQ(http.Get("/documents/profile?account_id=" + ana, asAna).status, 404);
  EXPECT_EQ(http.Get("/documents/deck?account_id=" + ana, asEve).status, 401);
  EXPECT_EQ(Post("/documents/deck", anas + R"("document":{}})", asEve), "401");
  EXPECT_EQ(Post("/get-public-documents/deck", eves + all, asEve), R"({"documents":[]})");
  EXPECT_EQ(Post("/get-public-documents/profile", eves + all, asEve),
            R"({"documents":[{"accountId":")" + ana + R"(","data":{"name":"Ana"}}]})");
  EXPECT_EQ(Post("/get-public-documents/x", eves + R"("public_account_ids":["../accounts/links"]})", asEve),
            "400");

  std::string twice = R"("public_account_ids":[")" + ana + "\",\"" + ana + '"', many = twice;
  for (int i = 100; i < 200; ++i) many += ",\"0f8fad5b-d9cb-469f-a165-708677289" + std::to_string(i) + '"';
  EXPECT_EQ(Post("/get-public-documents/profile", eves + twice + "]}", asEve),
            R"({"documents":[{"accountId":")" + ana + R"(","data":{"name":"Ana"}}]})");
  EXPECT_EQ(Post("/get-public-documents/profile", eves + many + "]}", asEve), "413");
  const std::string deep = std::string(66, '[') + std::string(66, ']');
  EXPECT_EQ(Post("/documents/deck", anas + "\"document\":" + deep + "}", asAna), "400");

  const std::string large = "\"document\":\"" + std::string(1'000'000, 'x') + "\"}";
  std::string answer;
  for (int i = 0; i < 5; ++i) answer = Post("/documents/" + std::to_string(i), eves + large, asEve);
  EXPECT_EQ(answer, "413");
}

TEST_F(StoredDocumentsTest, ARequestWithTooMuchJsonIsRefusedAndTheSaveStays) {
  const std::string ana = "0f8fad5b-d9cb-469f-a165-70867728950e";
  const httplib::Headers asAna = SignUp(ana);
  const auto save = [&](const char* document, int values) {
    std::string list = "0";
    for (int i = 1; i < values; ++i) list += ",0";
    return http
        .Post(std::string("/documents/") + document,
              R"({"account_id":")" + ana + "\",\"document\":[" + list + "]}", asAna)
        .status;
  };
  EXPECT_EQ(save("deck", 200'000), 200);
  EXPECT_EQ(save("other", 200'000), 413);  // together with the stored ones
  EXPECT_EQ(http.Get("/documents/deck?account_id=" + ana, asAna).status, 200);
}

TEST_F(StoredDocumentsTest, TheHeadersOfABatchOfEventsAreLimited) {
  const auto send = [&](size_t headers, int events) {
    std::string body = R"({"install":"0f8fad5b-d9cb-469f-a165-70867728950e","batch":1,"headers":{"a":")" +
                       std::string(headers, 'x') + R"("},"events":[{})";
    for (int i = 1; i < events; ++i) body += ",{}";
    return Post("/events", body + "]}");
  };
  EXPECT_EQ(send(9000, 1), "413");
  EXPECT_EQ(send(7000, 1000), "413");
  EXPECT_EQ(send(7000, 30), R"({"batch":1})");
  EXPECT_LT(std::filesystem::file_size(data / "events.jsonl"), 30 * 7200);
}

// Otherwise strangers could fill the disk with installs that they make up.
TEST_F(StoredDocumentsTest, ABatchWithoutEventsLeavesNothing) {
  const auto send = [&](int batch, const std::string& events) {
    return Post("/events", R"({"install":"0f8fad5b-d9cb-469f-a165-70867728950e","batch":)" +
                               std::to_string(batch) + R"(,"events":[)" + events + "]}");
  };
  EXPECT_EQ(send(2, ""), R"({"batch":2})");
  EXPECT_EQ(send(1, "{}"), R"({"batch":1})");
  EXPECT_GT(std::filesystem::file_size(data / "events.jsonl"), 0u);  // batch 2 left no trace, so 1 is new
}

// Strangers can make up any number of games, and each opened link reads and writes the device's whole file.
TEST_F(StoredDocumentsTest, ADeviceKeepsLinksToTheLatestHundredGames) {
  const auto open = [&](int game) {
    const json::Value made =
        json::Parse(Post("/cross-promo/click-link", R"({"campaign_id":"game)" + std::to_string(game) +
                                                        R"(","source_device":{"aid":"a"}})"));
    EXPECT_EQ(http.Get("/go/" + made["click_link"]["id"].Text()).status, 200);
  };
  for (int game = 0; game < 100; ++game) open(game);
  open(0);
  open(100);
  const std::filesystem::path file = std::filesystem::directory_iterator(data / "links/device")->path();
  const json::Value opened = json::ParseFile(file)["opened"];
  EXPECT_EQ(opened.Size(), 100u);
  EXPECT_TRUE(opened.Members()[99].key.starts_with("game100"));
  EXPECT_TRUE(opened.Members()[98].key.starts_with("game0")) << "it was opened again";
}

TEST_F(StoredDocumentsTest, AFullDiskRefusesWhatPlayersCanDoWithout) {
  const std::string id = "0f8fad5b-d9cb-469f-a165-70867728950e";
  const json::Value account = json::Parse(Post("/accounts", R"({"tenantId":"t","id":")" + id + "\"}"));
  const httplib::Headers asAna{{"Orvane-Platform-Player-Id", id},
                               {"Orvane-Platform-Player-Token", account["account"]["securityToken"].Text()}};
  core::ReplaceFile(data / "controls.json", R"({"leastFreeDisk":1e18})");
  const logging::Capture log;
  for (const char* path : {"/accounts", "/events", "/support/tickets", "/install", "/cross-promo/campaign"})
    EXPECT_EQ(Post(path, R"({"tenantId":"t","id":"7c9e6679-7425-40de-944b-e07fc1f90ae7"})"), "503") << path;
  // The platform's accounts need not belong to players, so there may be any number of them.
  EXPECT_EQ(Post("/documents/deck", R"({"account_id":")" + id + R"(","document":{}})", asAna), "503");
  EXPECT_EQ(log.Lines().size(), 1u);
  core::ReplaceFile(data / "controls.json", "{}");
  EXPECT_EQ(Post("/support/tickets", R"({"name":"Ana","email":"a@b.c","message":"Hello"})"), "{}");
}

// Strangers must not take the disk space that players need.
TEST_F(StoredDocumentsTest, StrangersDataIsLimitedAndNeedsMuchFreeSpace) {
  constexpr uint32_t proxy = 0x0100007f, somebody = 0x0200007f, another = 0x0300007f;
  constexpr size_t film = 100 << 20;  // uses up what an address may store in 100 seconds
  EXPECT_TRUE(controls.HasRoomFor(somebody, 1));
  EXPECT_TRUE(controls.HasRoomFor(somebody, film)) << "a busy address must not keep out large files";
  EXPECT_FALSE(controls.HasRoomFor(somebody, 1));
  EXPECT_TRUE(controls.HasRoomFor(another, 1));
  for (int i = 0; i < 2; ++i) EXPECT_TRUE(controls.HasRoomFor(proxy, film));
  const double free = double(std::filesystem::space(data).available);
  core::ReplaceFile(data / "controls.json", json::Write(json::Object({{"leastFreeDisk", free / 1.5}})));
  EXPECT_FALSE(controls.HasRoomFor(proxy, 1));
  EXPECT_TRUE(controls.HasRoomOnDisk());
}

TEST_F(StoredDocumentsTest, DamagedFilesWithCallersDataDontStopTheBackEnd) {
  const std::filesystem::path former = data / "former";
  std::filesystem::create_directories(former);
  core::ReplaceFile(former / "push_devices.json", std::string(600, '[') + std::string(600, ']'));
  core::ReplaceFile(former / "events_taken.db", std::string(10'000, 'x'));
  core::ReplaceFile(former / "events.jsonl", "{}\n");
  core::ReplaceFile(former / "events_taken.json",
                    R"({"size":3,"batches":{"0f8fad5b-d9cb-469f-a165-70867728950e":7}})");
  const logging::Capture log;
  const HttpService next("127.0.0.1", 0, [&](httplib::Server& server) {
    AddPlatformServices(server, former, content, controls, clock);
  });
  testing::WebClient client(next.Port());
  const std::string id = "0f8fad5b-d9cb-469f-a165-70867728950e", token(64, 'a');
  const auto post = [&](const char* path, const std::string& body) {
    const httplib::Headers asAna{{"Orvane-Platform-Player-Id", id}, {"Orvane-Platform-Player-Token", token}};
    EXPECT_EQ(client.Post(path, body, asAna).status, 200) << path;
  };
  post("/accounts", R"({"tenantId":"t","id":")" + id + R"(","securityToken":")" + token + "\"}");
  post("/apps/a/notifiers/gcm/device", R"({"token":"t1","user_id":")" + id + "\"}");
  for (const char* batch : {"7", "8"})
    post("/events", R"({"install":")" + id + R"(","batch":)" + batch + R"(,"events":[{"id":"a"}]})");
  EXPECT_TRUE(log.Contains("push_devices.json.unreadable"));
  EXPECT_TRUE(log.Contains("events_taken.db.unreadable"));
  const std::string events = core::ReadFile(former / "events.jsonl").value();
  EXPECT_TRUE(events.starts_with("{}\n{"));        // earlier events stay
  EXPECT_EQ(std::ranges::count(events, '\n'), 2);  // the seventh batch was known already
}

}  // namespace
}  // namespace backend
