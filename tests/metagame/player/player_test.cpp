/*
 * Exercises how a player's account is saved, found again after a restart, and copied to or removed
 * from a backup store. Load builds a new Player, which stands for the next start of the game, so
 * what that object knows must come from storage and not from the first object. SlowBackup holds
 * writes and deletions back until a test answers them, which exposes the time between a request
 * and its answer.
 */
#include "metagame/player/player.h"

#include "engine/core/engine_test.h"
#include "engine/core/preferences.h"
#include "platform/modules/backup_prefs.h"

using namespace metagame;

namespace {

// A backup that answers only when the test says so.
struct SlowBackup final : platform::IBackupPreferences {
  platform::Texts texts;
  // Pairs the source that finishes a caller's task with the change it asked for. The change runs
  // at the answer, so failing a source leaves texts as they were.
  std::vector<std::pair<core::CompletionSource<>, std::function<void()>>> waiting;

  core::Task<> Later(std::function<void()> change) {
    waiting.emplace_back(core::CompletionSource<>(), std::move(change));
    return waiting.back().first.GetTask();
  }
  core::Task<> SetStringAsync(std::string key, std::string value) override {
    // Key and value are captured by copy, because the parameters are gone by the time the change
    // runs.
    return Later([=, this] { texts[key] = value; });
  }
  core::Task<> SetStringsAsync(const platform::Texts& values) override {
    return Later([=, this] {
      for (const auto& [key, value] : values) texts[key] = value;
    });
  }
  core::Task<platform::Texts> GetStringsAsync(std::vector<std::string>) override {
    // Reads don't wait, and they see just the changes that have been answered so far.
    return core::Task<platform::Texts>::Completed(texts);
  }
  core::Task<> DeleteKeysAsync(std::vector<std::string> keys) override {
    return Later([=, this] {
      for (const std::string& key : keys) texts.erase(key);
    });
  }
  // Answers the latest call first, as a store without a fixed order may do.
  void AnswerAll() {
    while (!waiting.empty()) {
      auto [source, change] = std::move(waiting.back());
      // The entry leaves the list before its task completes, since completing it may resume code
      // that queues another call. The loop then answers that call too.
      waiting.pop_back();
      change();
      source.Complete();
    }
  }
};

class PlayerTest : public core::EngineTest {
 protected:
  PlayerTest() { platform::BackupPrefs::Use(backup); }
  ~PlayerTest() override { platform::BackupPrefs::Use(nullptr); }

  Player Load() const {
    // The function reads the fixture's field when it is called, so assigning configuration also
    // affects players that already exist.
    return Player("server", [this] { return configuration; });
  }

  std::shared_ptr<SlowBackup> backup = std::make_shared<SlowBackup>();
  configuration::RecoverBackupConfig configuration{true, false};
};

}  // namespace

TEST_F(PlayerTest, IsFoundAgainAtTheNextStartAndInTheBackup) {
  Player player = Load();
  EXPECT_FALSE(player.HasServerAccount());
  player.Save("token", "id");
  player.SaveTrophies(12);
  backup->AnswerAll();
  EXPECT_EQ(Load().AccessToken(), "token");

  const auto found = player.HasBackupToRecoverAsync().Get();
  EXPECT_TRUE(found.HasBackup);
  // No name was saved, so the backup reports "..." in its place.
  EXPECT_EQ(std::tuple(found.AccessToken, found.PublicId, found.Name, found.Trophies),
            std::tuple("token", "id", "...", 12));

  player.RestoreBackup("token", "id");
  EXPECT_TRUE(Load().IsRestoredFromBackup());
  player.Save("token", "id");  // an earlier back end returns the backup's token instead of a new one
  EXPECT_TRUE(Load().SharesToken());
  // A token of its own ends the sharing, but the account stays marked as restored.
  player.Save("own", "id");
  EXPECT_FALSE(Load().SharesToken());
  EXPECT_TRUE(Load().IsRestoredFromBackup());
  player.ClearAccount();
  EXPECT_EQ(player.PublicId(), "id");  // stays known until the restart
  EXPECT_FALSE(Load().HasServerAccount());
  EXPECT_FALSE(Load().IsRestoredFromBackup());
  // Calls made after AnswerAll are still unanswered, so the texts stored at the start are still
  // there.
  EXPECT_TRUE(player.HasBackupToRecoverAsync().Get().HasBackup);
}

TEST_F(PlayerTest, ANewAccountsBackupOutlivesTheDeletionOfTheOld) {
  Player player = Load();
  player.Save("old", "1");
  player.ClearAccountAndBackup();
  player.Save("new", "2");
  // The latest call is answered first. If the deletion and the new account's save waited side by
  // side, the deletion would be applied last and could erase the new account.
  backup->AnswerAll();
  EXPECT_EQ(player.HasBackupToRecoverAsync().Get().AccessToken, "new");
}

TEST_F(PlayerTest, OperatorsDecideWhatBecomesOfTheBackup) {
  Player player = Load();
  player.Save("token", "id");
  backup->AnswerAll();
  // With both flags off, neither saving nor clearing may reach the backup. With just the second
  // one on, as further below, the next save empties it.
  configuration = {false, false};
  player.SaveName("Ana");
  player.ClearAccountAndBackup();
  EXPECT_TRUE(backup->waiting.empty());
  configuration = {false, true};
  player.SaveName("Ana");
  backup->AnswerAll();
  EXPECT_TRUE(backup->texts.empty());
}

TEST_F(PlayerTest, ARestoredAccountKeepsItsMarkIfTheBackupCannotBeDeleted) {
  Player player = Load();
  player.RestoreBackup("token", "id");
  configuration = {false, true};
  player.SaveName("Ana");
  ASSERT_EQ(backup->waiting.size(), 1);
  // The source fails and its change is dropped, so the deletion hasn't happened and the mark must
  // stay.
  backup->waiting.front().first.Fail(core::InvalidOperation("the device refuses"));
  EXPECT_TRUE(Load().IsRestoredFromBackup());
}
