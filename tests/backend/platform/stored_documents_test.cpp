#include "backend/controls.h"
#include "backend/http/http_service.h"
#include "backend/http/httplib_server.h"
#include "backend/platform/platform_services.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/json.h"

namespace backend {
namespace {

struct StoredDocumentsTest : core::EngineTest {
  const std::filesystem::path data = core::Folders::Data() / "backend", content = core::Folders::Data();
  const Controls controls{data / "controls.json"};
  const Clock clock{controls};
  const HttpService service{"127.0.0.1", 0, [this](httplib::Server& server) {
                              AddPlatformServices(server, data, content, controls, clock);
                            }};
  httplib::Client http{"127.0.0.1", service.Port()};

  std::string Post(const std::string& path, const std::string& body, const httplib::Headers& headers = {}) {
    const auto answer = http.Post(path, headers, body, "application/json");
    return answer->status == 200 ? answer->body : std::to_string(answer->status);
  }
  std::string Scopes(const std::string& names) {
    const auto answer = http.Get("/v1/configurations", httplib::Params{{"configurationScopes", names}}, {});
    return json::Write(json::Parse(answer->body)["configurations"]);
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
  core::ReplaceFile(content / "platform" / "speed.json", R"({"Value")");  // takes only itself away
  EXPECT_EQ(Scopes("notice, speed"), R"({"notice":{"Enabled":true,"Title":"Hello"}})");
}

TEST_F(StoredDocumentsTest, OnlyPublicDocumentsAreForOthers) {
  const std::string ana = "0f8fad5b-d9cb-469f-a165-70867728950e",
                    eve = "7c9e6679-7425-40de-944b-e07fc1f90ae7";
  const auto signUp = [&](const std::string& id) {
    const json::Value answer = json::Parse(Post("/accounts", R"({"tenantId":"t","id":")" + id + "\"}"));
    return httplib::Headers{{"Orvane-Platform-Player-Id", id},
                            {"Orvane-Platform-Player-Token", answer["account"]["securityToken"].Text()}};
  };
  const httplib::Headers asAna = signUp(ana), asEve = signUp(eve);
  const std::string anas = R"({"account_id":")" + ana + "\",", eves = R"({"account_id":")" + eve + "\",";
  const std::string all = "\"public_account_ids\":[\"" + ana + "\",\"" + eve + "\"]}";

  Post("/documents/deck", anas + R"("document":{"cards":3}})", asAna);
  Post("/public-documents/profile", anas + R"("document":{"name":"Ana"}})", asAna);
  EXPECT_NE(http.Get("/documents/deck?account_id=" + ana, asAna)->body.find(R"("data":{"cards":3})"),
            std::string::npos);
  EXPECT_EQ(http.Get("/documents/profile?account_id=" + ana, asAna)->status, 404);
  EXPECT_EQ(http.Get("/documents/deck?account_id=" + ana, asEve)->status, 401);
  EXPECT_EQ(Post("/documents/deck", anas + R"("document":{}})", asEve), "401");
  EXPECT_EQ(Post("/get-public-documents/deck", eves + all, asEve), R"({"documents":[]})");
  EXPECT_EQ(Post("/get-public-documents/profile", eves + all, asEve),
            R"({"documents":[{"accountId":")" + ana + R"(","data":{"name":"Ana"}}]})");
  EXPECT_EQ(Post("/get-public-documents/x", eves + R"("public_account_ids":["../accounts/links"]})", asEve),
            "400");

  const std::string large = "\"document\":\"" + std::string(1'000'000, 'x') + "\"}";
  std::string answer;
  for (int i = 0; i < 5; ++i) answer = Post("/documents/" + std::to_string(i), eves + large, asEve);
  EXPECT_EQ(answer, "413");
}

}  // namespace
}  // namespace backend
