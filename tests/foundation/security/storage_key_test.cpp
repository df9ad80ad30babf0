#include "foundation/security/storage_key.h"

#include <gtest/gtest.h>

#include <future>

#include "engine/core/engine_test.h"
#include "engine/core/error.h"
#include "engine/core/files.h"

namespace foundation {
namespace {

struct StorageKeyTest : core::EngineTest {
  const std::filesystem::path folder = core::Folders::Data() / "backend", file = folder / "storage_key";
};

TEST_F(StorageKeyTest, IsMadeOnceForAllProgramsAndOnlyForTheirUser) {
  EXPECT_THROW(StorageKey::Read(folder), core::InvalidOperation);
  std::vector<std::future<std::string>> programs;
  for (int i = 0; i < 8; ++i)
    programs.push_back(
        std::async(std::launch::async, [this] { return StorageKey::ReadOrMake(folder).secret; }));
  const std::string first = programs.front().get();
  EXPECT_EQ(first.size(), 64);
  for (size_t i = 1; i < programs.size(); ++i) EXPECT_EQ(programs[i].get(), first);
  EXPECT_EQ(StorageKey::Read(folder).secret, first);
  EXPECT_EQ(std::filesystem::status(file).permissions(),
            std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

TEST_F(StorageKeyTest, ADamagedFileGetsANewKey) {
  const std::string lost = StorageKey::ReadOrMake(folder).secret;
  for (const std::string& damaged : {std::string(), lost.substr(1), std::string(64, '\0')}) {
    core::ReplaceFile(file, damaged);
    EXPECT_THROW(StorageKey::Read(folder), core::InvalidOperation);
    const std::string made = StorageKey::ReadOrMake(folder).secret;
    EXPECT_EQ(made.size(), 64);
    EXPECT_NE(made, lost);
    EXPECT_NE(made, damaged);
  }
}

}  // namespace
}  // namespace foundation
