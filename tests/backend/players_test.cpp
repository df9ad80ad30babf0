#include "backend/players.h"

#include "backend/refusal.h"
#include "backend/services.h"
#include "backend/wallet.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"

namespace backend {

class PlayersTest : public ::testing::Test {
 protected:
  PlayersTest() {
    std::filesystem::remove_all(_folder);
    std::filesystem::create_directories(_folder);
    std::filesystem::copy("content/metagame", _folder / "content");
    core::ReplaceFile(_folder / "content/new_player.json", R"({"balances":{"coins":10},"since":"<+1d>"})");
    Restart();
  }
  void Restart() { services = std::make_unique<Services>(_folder, _folder / "content", "test"); }

  // As an operator does, whose clock may be coarse.
  void Edit(const std::string& id, std::string_view text) {
    const auto file = _folder / "players" / (id + ".json");
    const auto before = std::filesystem::last_write_time(file);
    core::ReplaceFile(file, text);
    std::filesystem::last_write_time(file, before + std::chrono::seconds(1));
  }
  int64_t Coins(const std::string& id) { return Wallet(*services->players.Find(id)).Balance("coins"); }

  std::unique_ptr<Services> services;

 private:
  const std::filesystem::path _folder = core::Folders::Data() / "players_test";
};

TEST_F(PlayersTest, ChangesAreSavedTogetherOrNotAtAll) {
  const std::string a = services->players.Create().player.id, b = services->players.Create().player.id;
  std::string created, pushed;
  services->push = [&](const std::string& id, const std::string& route, const json::Value&) {
    pushed += route + id;
  };
  const auto give = [&](bool fails) {
    services->Change([&] {
      Wallet(*services->players.Find(a)).Pay("coins", 4);
      Wallet(*services->players.Find(b)).Add("coins", 4);
      services->push(b, "gift", {});
      created = services->players.Create().player.id;
      // A part of the same change.
      return services->Change([&] { return fails ? throw Refusal("DOZ-400", "no") : true; });
    });
  };
  EXPECT_THROW(give(true), Refusal);
  EXPECT_EQ(Coins(a) + 100 * Coins(b), 1010);
  EXPECT_EQ(services->players.Find(created), nullptr);
  EXPECT_EQ(pushed, "");

  give(false);
  EXPECT_EQ(pushed, "gift" + b);
  Restart();
  EXPECT_EQ(Coins(a) + 100 * Coins(b), 1406);
  EXPECT_EQ(Coins(created), 10);
}

TEST_F(PlayersTest, OperatorsEditFilesWhileTheBackEndRuns) {
  const auto [player, token] = services->players.Create();
  const std::string id = player.id;
  json::Value edited = player.data;
  edited.Set("balances", json::Object({{"coins", 500}}));
  edited.Remove("since");  // as in files older than what new players get
  Edit(id, json::Write(edited));
  EXPECT_EQ(Coins(id), 500);
  EXPECT_EQ(services->players.FindByToken(token)->data["since"].Text().size(), 20u);

  // A slip costs nobody his progress, and the operator finds his text again.
  logging::Capture log;
  Edit(id, "{\"balances\": oops");
  EXPECT_EQ(Coins(id), 500);
  EXPECT_TRUE(log.Contains("Unreadable player"));
  services->Change([&] { return Wallet(*services->players.Find(id)).Add("coins", 1); });
  const auto file = core::Folders::Data() / "players_test/players" / (id + ".json");
  EXPECT_EQ(core::ReadFile(file.string() + ".unreadable"), "{\"balances\": oops");
  Restart();
  EXPECT_EQ(Coins(id), 501);

  std::filesystem::remove(file);
  EXPECT_EQ(services->players.FindByToken(token), nullptr);
  EXPECT_EQ(services->players.Find("../content/new_player"), nullptr);
}

}  // namespace backend
