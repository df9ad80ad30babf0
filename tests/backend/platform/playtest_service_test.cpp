#include "backend/controls.h"
#include "backend/http/object_storage.h"
#include "backend/http/web_client.h"
#include "backend/platform/platform_services.h"
#include "engine/core/engine_test.h"
#include "engine/core/json.h"

namespace backend {
namespace {

struct PlaytestServiceTest : core::EngineTest {
  const std::filesystem::path data = core::Folders::Data() / "backend";
  const Controls controls{data / "controls.json"};
  const Clock clock{controls};
  const std::unique_ptr<HttpService> storage =
      MakeObjectStorage("127.0.0.1", 0, data / "objects", {"key", "secret"}, controls, clock);
  const HttpService service{"127.0.0.1", 0, [this](auto& server) { AddServices(server, {}); }};
  testing::WebClient http{service.Port()}, files{storage->Port()};

  void AddServices(httplib::Server& server, const core::Environment::Address& storageForGames) {
    AddPlatformServices(server, data, core::Folders::Content(), controls, clock, nullptr,
                        {storage->Port(), "key", "secret", storageForGames});
  }
  int Put(const std::string& host, const std::string& path) {
    return files.Put(path, "pictures", {{"Host", host}, {"x-amz-acl", "public-read"}}, "application/zip")
        .status;
  }
};

TEST_F(PlaytestServiceTest, TakesFilesOfTheRecordingsThatItKnows) {
  const std::string all = "/experiments/first-match/recordings", one = all + "/r1";
  const auto create = [&](const std::string& path, const char* id) {
    const json::Value body = json::Object({{"recording", json::Object({{"id", id}})}});
    return http.Post(path, json::Write(body)).status;
  };
  EXPECT_EQ(http.Get(one + "/url/0001.zip").status, 404);
  EXPECT_EQ(create("/experiments/nobodys/recordings", "r1"), 404);
  EXPECT_EQ(create(all, "../r1"), 404);
  EXPECT_EQ(create(all, "r1"), 200);
  EXPECT_EQ(create(all, "r1"), 409);
  EXPECT_EQ(http.Put(one, R"({"recording":{"id":"r1","rejected":true}})").status, 200);
  EXPECT_EQ(http.Get(one).body, R"({"recordings":[{"id":"r1","rejected":true}]})");
  EXPECT_EQ(http.Get(one + "/url/..%2Fr2").status, 404);

  const std::string url = json::Parse(http.Get(one + "/url/0001.zip").body)["url"].Text();
  const std::string signedPath = url.substr(url.find("/first-match"));
  const std::string host = "playtest.localhost:" + std::to_string(storage->Port());
  EXPECT_EQ(Put(host, signedPath), 200);
  // Anybody gets such addresses, so nothing that comes by them may become public.
  EXPECT_EQ(files.Get("/first-match/r1/0001.zip", {{"Host", host}}).status, 403);
  EXPECT_EQ(Put(host, "/first-match/r1/0002.zip" + signedPath.substr(signedPath.find('?'))), 403);

  // Behind a TLS proxy, games only reach the storage at its own address.
  const HttpService behindProxy{"127.0.0.1", 0, [this](auto& server) {
                                  AddServices(server, {"play.example.com", 8443, /*secure=*/true});
                                }};
  testing::WebClient game{behindProxy.Port()};
  const std::string secureUrl = json::Parse(game.Get(one + "/url/0001.zip").body)["url"].Text();
  const std::string place = "https://play.example.com:8443";
  ASSERT_TRUE(secureUrl.starts_with(place + "/playtest/first-match/r1/0001.zip?")) << secureUrl;
  EXPECT_EQ(Put("play.example.com:8443", secureUrl.substr(place.size())), 200);
}

}  // namespace
}  // namespace backend
