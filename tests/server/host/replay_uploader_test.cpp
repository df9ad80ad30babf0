#include "server/host/replay_uploader.h"

#include <gtest/gtest.h>

#include <future>

#include "engine/core/files.h"
#include "engine/core/folders.h"

namespace server {
namespace {

// A server that ends waits for it.
TEST(LocalReplayUploader, IsBusyUntilTheFileIsThere) {
  const auto folder = core::Folders::Data() / "replay_uploader_test";
  std::filesystem::remove_all(folder);
  LocalReplayUploader uploader(folder);
  EXPECT_TRUE(uploader.IsIdle());
  std::promise<std::vector<uint8_t>> written;
  uploader.Upload("m1.qvr", [&] { return written.get_future().get(); });
  EXPECT_FALSE(uploader.IsIdle());
  written.set_value({'o', 'k'});
  while (!uploader.IsIdle()) std::this_thread::yield();
  EXPECT_EQ(core::ReadFile(folder / "m1.qvr"), "ok");
}

}  // namespace
}  // namespace server
