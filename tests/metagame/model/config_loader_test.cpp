/*
 * Loads configuration documents and checks which of their copies are used again: those just
 * received, those kept in the cache folder or those shipped with the game. `LoadConfig` takes an
 * answer and stores it on disk, `GetHash` tells which stored copy a new loader found, and
 * `LoadLocalConfig` reads that copy. The gameplay hash is computed from the stored and shipped
 * documents without a loader, so the tests change it by storing documents with short-lived
 * loaders. Merging and the complete collection build on the same documents.
 */
#include <gtest/gtest.h>

#include "backend/documents.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "metagame/model/metagame_config_collection.h"

namespace metagame {
namespace {

using ConfigLoaderTest = core::EngineTest;

// An answer as the back end gives it. The hash is chosen freely and needn't fit the content, so
// tests can change one without the other.
json::Value Served(const char* hash, const char* content) {
  return json::Object({{"code", "DOZ-200"}, {"msg", ""}, {"content", json::Parse(content)}, {"hash", hash}});
}

TEST_F(ConfigLoaderTest, OnlyAUsableCopyIsNamedToTheBackEnd) {
  const std::vector<std::string> names = {"shoes", "grips"};
  MetagameConfigLoader first(names);
  EXPECT_EQ(first.GetHash("shoes"), "");
  EXPECT_THROW(first.LoadLocalConfig("shoes"), core::Error);
  first.LoadConfig("shoes", Served("abc", R"({"a":{"reach":1}})"));
  first.LoadConfig("grips", Served("def", "{}"));
  // The document is loaded, but the hash still tells what was on disk when the loader was made.
  // Only `second` finds "abc".
  EXPECT_EQ(first.GetHash("shoes"), "");
  EXPECT_THROW(first.GetConfig("strings"), core::OutOfRange);

  logging::Capture log;
  // Cuts the copy off in the middle while its hash stays on disk. `second` must not name that
  // hash, or the back end could take the document for up to date.
  core::ReplaceFile(core::Folders::Data() / "cache/grips-data", "{\"content\":");
  MetagameConfigLoader second(names);
  EXPECT_EQ(second.GetHash("shoes"), "abc");
  EXPECT_EQ(second.GetHash("grips"), "");
  second.LoadLocalConfig("shoes");
  EXPECT_EQ(second.GetConfig("shoes")["content"]["a"]["reach"], json::Value(1));
}

// Replays need equal rules, so the hash covers values such as `reach`, but neither the upgrades
// under `metagame` nor the hash that was served.
TEST_F(ConfigLoaderTest, GameplayHashCoversWhatChangesAMatch) {
  MetagameConfigLoader loader({"characters"});
  const auto hashOf = [&](const char* hash, const char* content) {
    loader.LoadConfig("characters", Served(hash, content));
    return loader.GetGameplayConfigHash();
  };
  const std::string hash = hashOf("1", R"({"a":{"metagame":{"tour":"Tour1","upgrades":[1]},"reach":1}})");
  EXPECT_EQ(hashOf("2", R"({"a":{"metagame":{"tour":"Tour1","upgrades":[2,3]},"reach":1}})"), hash);
  // The served hash is "1" again, as in the first call, so the difference can only come from
  // `reach`.
  EXPECT_NE(hashOf("1", R"({"a":{"metagame":{"tour":"Tour1","upgrades":[1]},"reach":2}})"), hash);
}

// Match servers download their documents, but their replays are watched with clients that use the shipped
// ones.
TEST_F(ConfigLoaderTest, GameplayHashIsTheSameForShippedAndDownloadedDocuments) {
  const std::string shipped = MetagameConfigLoader::GetGameplayConfigHash();
  const backend::Documents documents(core::Folders::Content() / "metagame");
  // The copies stay on disk from one round to the next, so the first rounds also test a mixture of
  // downloaded and shipped documents.
  for (const char* name : {"characters", "racquets", "strings"}) {
    MetagameConfigLoader({}).LoadConfig(name, documents.Get(name, ""));
    EXPECT_EQ(MetagameConfigLoader::GetGameplayConfigHash(), shipped) << name;
  }
  // A real change in a stored copy does alter the hash, which shows that the loop compared
  // downloaded copies and not just the shipped documents with themselves.
  MetagameConfigLoader({}).LoadConfig("grips", Served("1", R"({"a":{"reach":1}})"));
  EXPECT_NE(MetagameConfigLoader::GetGameplayConfigHash(), shipped);
}

TEST_F(ConfigLoaderTest, ADamagedCopyOrAFullDiskNeverKeepsPlayersOut) {
  const std::string shipped = MetagameConfigLoader::GetGameplayConfigHash();
  const auto cache = core::Folders::Data() / "cache";
  MetagameConfigLoader({}).LoadConfig("characters", Served("1", R"({"a":{"reach":1}})"));
  logging::Capture log;
  // An unreadable copy counts as none, and the shipped document takes its place.
  core::ReplaceFile(cache / "characters-data", "x");
  EXPECT_EQ(MetagameConfigLoader::GetGameplayConfigHash(), shipped);

  // A folder in the copy's place can't be overwritten, not even by root.
  std::filesystem::remove(cache / "characters-data");
  // The inner folder matters: `std::filesystem::remove` deletes an empty folder, but not a full
  // one.
  std::filesystem::create_directories(cache / "characters-data/full");
  MetagameConfigLoader loader({});
  loader.LoadConfig("characters", Served("2", R"({"a":{"reach":2}})"));
  // The document can be used from memory although it couldn't be stored.
  EXPECT_EQ(loader.GetConfig("characters")["hash"], "2");
  EXPECT_FALSE(std::filesystem::exists(cache / "characters-hash")) << "the next start would trust the copy";
}

TEST_F(ConfigLoaderTest, LaterDocumentsOverwriteEarlierOnes) {
  MetagameConfigLoader loader({});
  loader.LoadConfig("a", Served("1", R"({"x":{"n":1},"y":{"n":1}})"));
  loader.LoadConfig("b", Served("2", R"({"x":{"n":2},"z":5})"));
  loader.LoadConfig("c", json::Object({{"hash", "3"}}));
  logging::Capture log;
  // Later names win for each entry as a whole: `x` comes from "b" and `y` remains from "a". The 5
  // isn't an object and becomes null. "c" has no content and removes nothing, but as the last
  // document it gives the hash.
  const json::Value merged = MetagameConfigHelper::MergeConfigs({"a", "b", "c"}, loader);
  EXPECT_EQ(json::Write(merged["content"]), R"({"x":{"n":2},"y":{"n":1},"z":null})");
  EXPECT_EQ(merged["hash"], "3");
}

TEST_F(ConfigLoaderTest, ShippedDocumentsMakeACompleteCollection) {
  const MetagameConfigCollection shipped = MetagameConfigCollection::Offline();
  EXPECT_TRUE(shipped.TourConfig->TourExists("Tour2"));
  EXPECT_TRUE(shipped.ItemsConfig->HasItem(ItemConfigCollection::ROOKIE_STRING_ID));
  EXPECT_EQ(shipped.MatchesConfig->GetPointsToWinMatch("botMatch", "Tour1"), 5);
  EXPECT_TRUE(shipped.ChatConfig->Enabled);
  EXPECT_EQ(shipped.AdsConfig->CoinsLimitForAdsForGold(), 1000);
  EXPECT_TRUE(shipped.ShopConfig->Skus().contains(MetagameShopConfig::WelcomePackSKU));
  EXPECT_EQ(shipped.PlayerConfig->InitialDecksQty, 3);
  EXPECT_EQ(shipped.PacksConfig->NameChange.NameChangeCost, 100);
  EXPECT_EQ(shipped.CheerUpBagConfig->MaxCheerUpPerBag, 5);
  EXPECT_EQ(shipped.PartyMatchConfig->GetConfig("default")->TourId, "Tour3");
  EXPECT_EQ(shipped.TokensConfig->CoinsPerExpiredToken("free_kick"), 50);
  EXPECT_EQ(shipped.QuestsConfig->PremiumMaxNumberOfRerolls("default"), 3);

  DownloadableConfigs few;
  // A blank name counts as no name, so there is nothing to load.
  few.ChatConfig = " ";
  EXPECT_TRUE(few.GetAllConfigs().empty());
  MetagameConfigCollection empty;
  empty.UpdateConfigs(MetagameConfigLoader({}), few,
                      std::make_shared<configuration::ReleaseRuntimeConfiguration>());
  // Without its document, the tour configuration is a null pointer, while the chat gets an object
  // that is switched off. Code that uses a partial collection must check the former.
  EXPECT_FALSE(empty.TourConfig);
  EXPECT_FALSE(empty.ChatConfig->Enabled);
}

}  // namespace
}  // namespace metagame
