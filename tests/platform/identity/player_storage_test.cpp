/*
 * Checks that a saved player record can be loaded again without its token, that damaged records
 * give way to usable ones, and where an account id is taken from. All tests share one JSON file in
 * the data folder. They also write or delete it directly between calls of Load, so the order of
 * these steps matters.
 */
#include "platform/identity/player_storage.h"

#include "engine/core/engine_test.h"
#include "foundation/security/uuid_validator.h"

namespace platform {
namespace {

using foundation::UUIDValidator;

struct PlayerStorageTest : core::EngineTest {
  // The members are initialised in this order: both file and storage are built from folder.
  const std::filesystem::path folder = core::Folders::Data() / "Production-Data";
  const std::filesystem::path file = folder / "player_data.json";
  const PlayerStorage storage{folder};
};

TEST_F(PlayerStorageTest, TheRecordOutlastsTheRunWithoutItsToken) {
  PlatformPlayer player = storage.Load();
  EXPECT_TRUE(UUIDValidator::IsValidUUID(player.AccountId));
  EXPECT_TRUE(UUIDValidator::IsValidUUID(player.PrivatePlayerId));
  player.AuthenticationToken = "secret-token";
  player.BannedUntil = core::DateTime::FromUnixSeconds(2'000'000'000);
  player.BanReason = "cheating";
  storage.Save(player);
  EXPECT_EQ(core::ReadFile(file)->find("secret-token"), std::string::npos);

  const PlatformPlayer loaded = storage.Load();
  EXPECT_EQ(loaded.AuthenticationToken, "");
  player.AuthenticationToken = "";
  EXPECT_TRUE(loaded.IsEqualTo(player)) << loaded.ToString();
  EXPECT_EQ(loaded.PrivatePlayerId, player.PrivatePlayerId);
}

TEST_F(PlayerStorageTest, DamagedRecordsAreReplaced) {
  std::filesystem::create_directories(folder);
  for (const char* content : {"", "{", "[]", R"({"accountId":"","name":"x"})"}) {
    core::ReplaceFile(file, content);
    // The second Load must give the same id. A replacement that wasn't kept would get another id
    // with each call.
    const std::string id = storage.Load().AccountId;
    EXPECT_TRUE(UUIDValidator::IsValidUUID(id)) << content;
    EXPECT_EQ(storage.Load().AccountId, id) << content;
  }
}

TEST_F(PlayerStorageTest, AnAccountIsTakenOver) {
  core::Preferences::SetText("Orvane.PlayerProfile.PlayerId", "old");
  EXPECT_EQ(storage.Load().AccountId, "old");
  EXPECT_EQ(storage.Load("chosen").AccountId, "chosen");
  EXPECT_EQ(storage.Load().AccountId, "chosen");
  std::filesystem::remove(file);
  core::Preferences::SetText("Qel.Core.PlayerProfile.PlayerId", " ");  // stored, but useless
  // Neither the blank text nor "old", which was stored under the first key, is a UUID, so neither
  // may come back here.
  EXPECT_TRUE(UUIDValidator::IsValidUUID(storage.Load().AccountId));
}

}  // namespace
}  // namespace platform
