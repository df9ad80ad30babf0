/*
 * These tests cover the backup preferences on three levels: the pairing of keys with values from a
 * manager that answers late, a file that is opened again, and the device's own store. BackupPrefs
 * is a static front, so what Use installs stays for later tests until Use(nullptr) takes it away.
 */
#include "platform/modules/backup_prefs.h"

#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/device/backup_manager.h"

using namespace platform;

namespace {

// Keeps the callback of the last GetAll, so the test decides when and with how many values it is
// answered.
struct LateManager : device::IBackupManager {
  OnValues answer;
  void Set(const std::string&, const std::string&) override {}
  void SetAll(const std::vector<std::string>&, const std::vector<std::string>&) override {}
  void Delete(const std::vector<std::string>&) override {}
  void GetAll(const std::vector<std::string>&, OnValues onValues) override { answer = std::move(onValues); }
};

}  // namespace

TEST(BackupPrefs, PairsKeysWithTheValuesThatCame) {
  const auto manager = std::make_shared<LateManager>();
  KeyValueBackupPreferences preferences(manager);
  // Two keys are asked for, so 0, 1 and 3 values give 0, 1 and 2 pairs: keys without a value and
  // values without a key are dropped.
  for (const size_t count : {0, 1, 3}) {
    const auto task = preferences.GetStringsAsync({"token", "id"});
    EXPECT_FALSE(task.IsEnded());
    manager->answer(std::vector<std::string>(count, "v"));
    EXPECT_EQ(task.Get().size(), std::min<size_t>(count, 2));
  }
  const auto forgotten = preferences.GetStringsAsync({"token"});
  // Destroying the callback unanswered cancels the task, so nobody waits for it forever.
  manager->answer = nullptr;
  EXPECT_TRUE(forgotten.IsCancelled());
}

TEST(BackupPrefs, SurviveANewInstallation) {
  const auto file = std::filesystem::temp_directory_path() / "backup_prefs";
  const auto use = [&](const std::filesystem::path& path) {
    BackupPrefs::Use(std::make_shared<KeyValueBackupPreferences>(device::MakeFileBackupManager(path)));
  };
  use(file);
  EXPECT_TRUE(BackupPrefs::SetStrings({{"token", "t"}, {"id", "7"}, {"old", "x"}}).IsEnded());
  EXPECT_TRUE(BackupPrefs::DeleteKeys({"old"}).IsEnded());
  // A new manager on the same file has only what was written there. The deleted key is still in
  // the result, with an empty text.
  use(file);
  EXPECT_EQ(BackupPrefs::GetStrings({"id", "token", "old"}).Get(),
            (Texts{{"id", "7"}, {"token", "t"}, {"old", ""}}));
  // Only the owner may read or write the file, since it holds tokens.
  EXPECT_EQ(std::filesystem::status(file).permissions(),
            std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
  std::filesystem::remove(file);
  use("/nowhere/file");
  EXPECT_THROW(BackupPrefs::SetString("a", "b"), core::InvalidOperation);
  BackupPrefs::Use(nullptr);
}

struct BackupPrefsTest : core::EngineTest {
  ~BackupPrefsTest() override { BackupPrefs::Use(nullptr); }
};

TEST_F(BackupPrefsTest, OpenTheDevicesStoreAsSoonAsTheyCan) {
  const auto folder = core::Folders::Data() / "device";
  // A file in place of the folder keeps the store from opening. The failure isn't remembered, so
  // the same call succeeds once the file is gone.
  core::ReplaceFile(folder, "in the way");
  EXPECT_ANY_THROW(BackupPrefs::SetString("token", "t"));
  std::filesystem::remove(folder);
  EXPECT_TRUE(BackupPrefs::SetString("token", "t").IsEnded());
  EXPECT_EQ(BackupPrefs::GetStrings({"token"}).Get().at("token"), "t");
  EXPECT_TRUE(std::filesystem::exists(folder / "backup_prefs.json"));
}
