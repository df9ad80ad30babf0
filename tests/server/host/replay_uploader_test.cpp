/*
 * Tests how replays are stored and under which address they are found. The local uploader writes
 * into a folder, the address functions are run against a rewritten environment.json, and
 * ReplayUploader sends to an HttpRecorder that plays the object storage. The tests of
 * ReplayUploader first let a replay wait, then make the storage or the key available, and step
 * frames until IsIdle() says that nothing is left to send.
 */
#include "server/host/replay_uploader.h"

#include <gtest/gtest.h>

#include <future>

#include "engine/core/engine_test.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/until.h"
#include "server/remote/http_recorder.h"

namespace server {
namespace {

// A server ends only once its uploader is idle.
TEST(LocalReplayUploader, IsBusyUntilTheFileIsThere) {
  const auto folder = core::Folders::Data() / "replay_uploader_test";
  std::filesystem::remove_all(folder);
  LocalReplayUploader uploader(folder);
  EXPECT_TRUE(uploader.IsIdle());
  std::promise<std::vector<uint8_t>> written;
  // The callback blocks until the promise has a value, which keeps the uploader busy for the check
  // below. Upload() must not wait for it: this thread sets the value only afterwards, so the test
  // would never end.
  uploader.Upload("m1.qvr", [&] { return written.get_future().get(); });
  EXPECT_FALSE(uploader.IsIdle());
  written.set_value({'o', 'k'});
  while (!uploader.IsIdle()) std::this_thread::yield();
  EXPECT_EQ(core::ReadFile(folder / "m1.qvr"), "ok");
}

// If the storage has no host of its own, its buckets need neither DNS entries nor certificates.
TEST(ReplayFolder, IsReachedWithoutAnEntryForItsBucket) {
  // In these cases the metagame host counts only for secure storage without a host of its own,
  // where the bucket becomes the first part of the path. A host of its own gets the bucket in
  // front of it, and port 443 is left out of the address.
  const struct {
    const char *metagame, *storage, *url;
  } cases[] = {
      {"10.0.0.5", R"({"port": 9004})", "http://replays.localhost:9004/courtfall/replay/m1.qvr"},
      {"play.example.com", R"({"port": 9004})", "http://replays.localhost:9004/courtfall/replay/m1.qvr"},
      {"127.0.0.1", R"({"port": 20004})", "http://replays.localhost:20004/courtfall/replay/m1.qvr"},
      {"play.example.com", R"({"port": 8443, "secure": true})",
       "https://play.example.com:8443/replays/courtfall/replay/m1.qvr"},
      {"play.example.com", R"({"host": "files.example.com", "port": 443})",
       "https://replays.files.example.com/courtfall/replay/m1.qvr"},
  };
  const auto file = core::Folders::Data() / "environment.json";
  const auto former = core::ReadFile(file);
  for (const auto& [metagame, storage, url] : cases) {
    // Both functions below have to follow the file as it is now, not as it was in an earlier case.
    core::ReplaceFile(file, R"({"metagame": {"host": ")" + std::string(metagame) +
                                R"(", "port": 3250}, "objectStorage": )" + storage + "}");
    EXPECT_EQ(ReplayFolder("replays").Url("m1.qvr"), url);
    // What a match server beside the back end has stored is reached in the same way.
    EXPECT_EQ(ReachableReplayUrl("http://replays.localhost:9004/courtfall/replay/m1.qvr"), url);
    // This address does not belong to replays.localhost, so it stays as it is in each environment.
    EXPECT_EQ(ReachableReplayUrl("http://replays.old.example/m1.qvr"), "http://replays.old.example/m1.qvr");
  }
  // Without a former file there is nothing to restore, so the test's own is removed. The cast to
  // void gives both branches the same type.
  former ? core::ReplaceFile(file, *former) : void(std::filesystem::remove(file));
}

struct ReplayUploaderTest : core::EngineTest {};

TEST_F(ReplayUploaderTest, ReplaysWaitWhileTheStorageTakesNoneAlsoForTheNextServer) {
  // The storage is away, or has another key than this server.
  const foundation::StorageKey key{"key", "secret"};
  for (const int32_t refusal : {503, 403}) {
    const auto folder = core::Folders::Data() / "replay_uploader_test" / "waiting";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    core::ReplaceFile(folder / "m0.qvr", "old");  // the last server ended before it could upload this
    HttpRecorder storage;
    // The port is what follows the last colon: an address that ends in ":5000" gives "5000".
    const auto port = storage.Url().substr(storage.Url().rfind(':') + 1);
    core::Environment::Set("objectStorage", {"127.0.0.1", static_cast<uint16_t>(std::stoi(port))});
    storage.AnswerWith(refusal, "");
    // Each refusal gets its own capture, so the two expected lines and the search for the key's
    // name concern this pass only.
    logging::Capture log;
    ReplayUploader uploader("replays", key, folder);
    uploader.Upload("m1.qvr", [] { return std::vector<uint8_t>{'o', 'k'}; });
    const auto until = [](const std::function<bool()>& holds) {
      ASSERT_TRUE(core::testing::Until(holds, [] { core::Frame::Step(0.1); }));
    };
    // The storage may accept replays only after this point; otherwise they could go out before a
    // refusal was met.
    until([&] { return core::ReadFile(folder / "m1.qvr") == "ok" && log.Lines().size() == 2; });
    // Drops the refused requests, so that the next Take() returns only what arrives from here on.
    storage.Take();
    storage.AnswerWith(200, "");
    until([&] { return uploader.IsIdle(); });
    const std::vector<std::string> taken = storage.Take();
    // As a set, because neither the order of the two replays nor a repeated upload matters here.
    EXPECT_EQ(std::set<std::string>(taken.begin(), taken.end()),
              (std::set<std::string>{"/courtfall/replay/m0.qvr old", "/courtfall/replay/m1.qvr ok"}));
    EXPECT_TRUE(std::filesystem::is_empty(folder));
    // Only the 403 is about the key, so only then does the log name the setting for it.
    EXPECT_EQ(log.Contains("AWS_S3_SECRET_KEY"), refusal == 403);
  }
}

TEST_F(ReplayUploaderTest, WithoutAKeyReplaysWaitForTheBackEndsOwn) {
  const auto folder = core::Folders::Data() / "replay_uploader_test" / "waiting";
  HttpRecorder storage;
  const auto port = storage.Url().substr(storage.Url().rfind(':') + 1);
  core::Environment::Set("objectStorage", {"127.0.0.1", static_cast<uint16_t>(std::stoi(port))});
  storage.AnswerWith(200, "");
  logging::Capture log;
  ReplayUploader uploader("replays", {}, folder);
  uploader.Upload("m1.qvr", [] { return std::vector<uint8_t>{'o', 'k'}; });
  const auto step = [] { core::Frame::Step(0.1); };
  ASSERT_TRUE(core::testing::Until([&] { return log.Contains("no back end has made a key"); }, step));
  // The storage would accept the replay with 200, but without a key nothing is even sent.
  EXPECT_TRUE(storage.Take().empty());
  // Makes the key that the uploader has been waiting for. The replay must then go out without
  // another call of Upload().
  const std::string secret = foundation::StorageKey::ReadOrMake(core::Folders::Data() / "backend").secret;
  ASSERT_TRUE(core::testing::Until([&] { return uploader.IsIdle(); }, step));
  EXPECT_EQ(storage.Take(), std::vector<std::string>{"/courtfall/replay/m1.qvr ok"});
  EXPECT_FALSE(log.Contains(secret));
}

}  // namespace
}  // namespace server
