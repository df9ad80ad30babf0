#pragma once

#include <gtest/gtest.h>

#include "../backend/after_lessons.h"
#include "backend/backend.h"
#include "backend/services.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/until.h"
#include "engine/http/http_client.h"
#include "foundation/security/request_signer.h"
#include "net/metagame/metagame_async_client.h"
#include "net/metagame/metagame_client.h"
#include "net/metagame/metagame_client_queue.h"

namespace metagame {

// For tests in which clients send requests to a real back end.
class OnlineTest : public core::EngineTest {
 protected:
  static bool Until(const std::function<bool()>& holds) {
    return core::testing::Until(holds, [] { core::Frame::Step(0.01); });
  }
  template <class T>
  static T Wait(const core::Task<T>& task) {
    EXPECT_TRUE(Until([&] { return task.IsEnded(); }));
    return core::Task<T>(task).Take();
  }

  // Returns the refusal's code, or an empty string.
  template <class T>
  static std::string CodeOf(const core::Task<T>& task) {
    EXPECT_TRUE(Until([&] { return task.IsEnded(); }));
    try {
      task.Get();
      return "";
    } catch (const net::MetagameClientResponseException& error) {
      return error.Code();
    }
  }

  void StartBackend(bool hasChat = false) {
    backend::Options options;
    options.data = core::Folders::Data() / "backend";
    options.content = content;
    options.hasChat = hasChat;
    options.isForThisMachine = true;
    options.storageAccessKey = "key";
    options.storageSecretKey = "secret";
    options.print = print;
    backend = std::make_unique<backend::Backend>(options);
  }

  // Sends a player into a match on their own device that has run long enough to have ended.
  void BeginLocalMatch(const std::string& playerId, const json::Value& matchId, const char* tourId) {
    backend::Services& services = backend->GetServices();
    services.matches.Enter(
        playerId, json::Object({{"matchId", matchId}, {"tourId", tourId}, {"localMatchOnly", true}}));
    services.clock.Move(30);
  }

  // Stores a file where everybody may read it. `name` is its bucket and key. Returns its address.
  std::string Store(const std::string& name, const std::string& content) {
    const std::string host = "127.0.0.1:" + std::to_string(backend->ObjectStoragePort());
    const std::string time = core::DateTime::Now().Format("yyyyMMddTHHmmssZ");
    const foundation::RequestSigner signer("key", "secret");
    foundation::RequestSigner::Request file{"PUT", "/" + name};
    file.contentHash = foundation::RequestSigner::HashOf(content);
    file.headers = {{"host", host},
                    {"x-amz-acl", "public-read"},
                    {"x-amz-content-sha256", file.contentHash},
                    {"x-amz-date", time}};
    http::Request request{
        "http://" + host + file.path, "PUT", {file.headers.begin(), file.headers.end()}, content};
    request.headers.emplace_back("Authorization", signer.Authorization(file, time));
    EXPECT_EQ(Wait(http::Send(request)).status, 200);
    return request.url;
  }

  // Gives the back end its own copy of the documents, for tests that change them. Call it before the back end
  // starts.
  void CopyContent() {
    const std::filesystem::path own = core::Folders::Data() / "content" / "metagame";
    std::filesystem::create_directories(own);
    std::filesystem::copy(content, own, std::filesystem::copy_options::recursive);
    content = own;
  }
  // Changes a document as operators do: running games go on with the version that they have loaded.
  void SaveDocument(const std::string& name, const std::function<void(json::Value& document)>& change) {
    json::Value document = json::ParseFile(content / (name + ".json"));
    change(document);
    core::ReplaceFile(content / (name + ".json"), json::Write(document));
  }
  // Changes a document for everybody at once, as after a restart of the back end.
  void ChangeDocument(const std::string& name, const std::function<void(json::Value& document)>& change) {
    SaveDocument(name, change);
    if (backend) backend->GetServices().ReloadDocuments();
  }

  std::filesystem::path content = core::Folders::Content() / "metagame";
  std::function<void(const std::string& line)> print;  // Called with each request and answer as a JSON line.
  std::unique_ptr<backend::Backend> backend;
};

// A player who has just finished the first lessons, with a connection to the back end.
struct OnlinePlayer {
  explicit OnlinePlayer(backend::Backend& backend) : OnlinePlayer(backend.Port()) {
    account = backend.GetServices().players.Find(id);
    backend::testing::EndLessons(*account, backend.GetServices());
  }
  explicit OnlinePlayer(uint16_t port)  // of a back end in another process
      : client(core::Make<net::MetagameClient>("127.0.0.1", port, std::make_shared<net::TarrowClient>(),
                                               std::make_shared<foundation::SimpleJsonProcessor>(), 0)),
        lanes(core::Make<net::MetagameClientQueue>(client)),
        queue(net::MetagameAsyncClientQueueFactory::CreateMetagameAsyncClientQueue(client, lanes)) {
    client->Connect();
    while (!client->IsConnected()) core::Frame::Step(0.01);
    const auto created = queue->RequestAsync("metagame.playerHandler.create", json::Object());
    while (!created.IsEnded()) core::Frame::Step(0.01);
    id = created.Get()["playerPublicID"].Text();
    accessToken = created.Get()["playerAccessToken"].Text();
  }
  ~OnlinePlayer() {
    lanes->Dispose();
    client->Dispose();
  }

  std::shared_ptr<net::MetagameClient> client;
  std::shared_ptr<net::MetagameClientQueue> lanes;
  std::shared_ptr<net::IMetagameAsyncClientQueue> queue;
  std::string id, accessToken;
  backend::Player* account = nullptr;  // the back end's record of the player
};

}  // namespace metagame
