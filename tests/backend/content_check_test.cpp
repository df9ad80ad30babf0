#include "backend/content_check.h"

#include <gtest/gtest.h>

#include "backend/services.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"

namespace backend {
namespace {

// Without the check, such mistakes ended the back end, or every match, as soon as a player needed the
// document.
TEST(ContentCheckTest, AMistakeInADocumentIsNamedAndChangesNothing) {
  const auto folder = core::Folders::Data() / "content_check_test", content = folder / "metagame";
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder);
  std::filesystem::copy(core::Folders::Content() / "metagame", content);
  json::Value bags = json::ParseFile(content / "bags.json"), match = bags["match"], kinds = match["subType"],
              bag = kinds["gold"], tours = bag["tours"];
  tours.Remove("GrandTour");
  bag.Set("tours", tours);
  kinds.Set("notInGrandTour", bag);
  match.Set("subType", kinds);
  bags.Set("match", match);
  core::ReplaceFile(content / "bags.json", json::Write(bags));
  Services services(folder, content, "test");
  const struct {
    const char *document, *place, *key, *mistake;
  } cases[] = {
      {"population", "clubNames", "first", "[]"},
      {"tournaments", "", "qualified", R"("half of them")"},
      {"tournaments", "", "winnerTitle", R"("nobody's")"},
      {"tournaments", "", "leagues",
       R"([{"type": "nobody's", "name": "league", "entryCost": 1, "matchBagTourId": "Tour4"}])"},
      {"economy", "wonBags", "sequence", "[]"},
      {"remote_config", "Premium", "Enabeld", "true"},
      {"client_versions", "", "requierd", R"("2.0")"},
      {"matchmaking", "", "botSkills", R"([{"fromTrophies": 0}])"},
      {"matchmaking", "", "botSkills", R"([{"fromTrophies": 0, "skill": "esay"}])"},
      {"matchmaking", "", "secondsUntilBot", R"("8s")"},
      {"matchmaking", "", "secondUntilBot", "8"},
      {"daily_quests", "", "kinds", R"([{"templateId": "PlayMatchs"}])"},
      {"daily_quests", "", "kinds",
       R"([{"templateId": "PlayMatches"}, {"templateId": "WinMatches"}, {"templateId": "OpenChests"},
           {"templateId": "ScorePointsWithStrokes", "parameters": {"playerStrokeType": "voley"}}])"},
      {"bullseye", "", "rewards", R"([{"score": 60, "bagType": "b", "items": {}, "fixedItmes": {}}])"},
      {"store", "", "goldPerGem", R"({"Tour1": 20})"},
      {"store", "", "goldPerGem", "0"},
      {"store", "", "gemPack", "[]"},
      {"economy", "cheer", "coins", "-5"},
      {"packs", "nameChange", "hardCurrency", R"("100")"},
      {"tours", "", "tours",
       R"([{"id": "Tour1", "arena": "Tour1", "terrain": "Hard", "trophiesToUnlock": 50},
           {"id": "Tour2", "arena": "Tour2", "terrain": "Clay", "trophiesToUnlock": 50}])"},
      {"store", "", "itemPacks",
       R"([{"packInfo": {"packId": "d", "buyInfo": {"hardCurrency": 2}, "reward": {"items": {"common": 1}},
                     "metadata": {"initialPurchasePrice": 3}}}])"},
      {"store", "", "ticketPacks",
       R"([{"packInfo": {"packId": "t", "buyInfo": {"hardCurrency": 2}, "reward": {"tickets": {"free_kick": 1}}}},
           {"packInfo": {"packId": "t", "buyInfo": {"hardCurrency": 9}, "reward": {"tickets": {"free_kick": 9}}}}])"},
      {"store", "goldPacks", "Tour1",
       R"([{"packInfo": {"packId": "g", "buyInfo": {"hardCurrency": 0}, "reward": {"softCurrency": 1000}}}])"},
      {"store", "", "ticketPacks",
       R"([{"packInfo": {"packId": "t", "buyInfo": {}, "reward": {"tickets": {"free_kick": 1}}}}])"},
      {"minigames", "pop_a_barrel", "milestones",
       R"([{"requiredXP": 0, "type": "level", "rewards": []}, {"requiredXP": 9, "type": "level",
            "rewards": [{"rewardKind": "chest", "rewardGroup": "notInGrandTour", "amount": 1}]}])"},
      {"academy", "", "levels",
       R"([{"jackpot": {"prizeCode": "j", "prizeType": "HardCurrency", "amount": 1}, "maxDraws": 1, "entryFee": 0}])"},
      {"store", "gemUpsellPack", "packInfo",
       R"({"packId": "p", "buyInfo": {"hardCurrency": -1}, "reward": {"hardCurrency": 1}})"},
      {"store", "gemUpsellPack", "packInfo",
       R"({"packId": "p", "buyInfo": {"hardCurrency": 1}, "reward": {"hardCurency": 1}})"},
      {"new_player", "compensations", "gift-2", R"({"softCurency": 1})"},
      {"redemption_codes", "", "A", R"({"softCurrency": 1, "until": "soon"})"},
      {"wheel", "free", "wedges", R"([{"category": "coins", "quantity": 1, "weight": 1, "wieght": 5}])"}};
  for (const auto& [name, place, key, mistake] : cases) {
    const auto file = content / (std::string(name) + ".json");
    const json::Value before = json::ParseFile(file);
    json::Value wrong = before, part = *place ? before[place] : before;
    part.Set(key, json::Parse(mistake));
    if (*place)
      wrong.Set(place, part);
    else
      wrong = part;
    core::ReplaceFile(file, json::Write(wrong));
    logging::Capture log;
    services.Change([] { return 0; });
    EXPECT_TRUE(log.Contains(name)) << name;
    EXPECT_EQ(services.documents.Content(name), before);
    core::ReplaceFile(file, json::Write(before));
  }

  logging::Capture log;
  std::filesystem::rename(content / "wheel.json", folder / "wheel.json");
  services.Change([] { return 0; });
  EXPECT_TRUE(log.Contains("there is no wheel.json"));
  std::filesystem::rename(folder / "wheel.json", content / "wheel.json");

  // Valid documents must still be accepted.
  EXPECT_FALSE(log.Contains("all changes hold now"));
  services.Change([] { return 0; });
  EXPECT_TRUE(log.Contains("all changes hold now"));
  const std::string version = *services.documents.RetainVersion("", 0);
  const auto file = content / "redemption_codes.json";
  core::ReplaceFile(file, R"({"NEW": {"softCurrency": 1, "until": "2030-01-01T00:00:00Z"}})");
  services.Change([] { return 0; });
  EXPECT_TRUE(services.documents.Content("redemption_codes").Contains("NEW"));
  EXPECT_EQ(*services.documents.RetainVersion("", 0), version) << "games would start anew after a restart";

  // Also the form that grand_tour.json had before seasons had looks.
  json::Value tour = json::ParseFile(content / "grand_tour.json");
  tour.Remove("seasons");
  tour.Set("names", json::Array({"grand_tour_season_1"}));
  core::ReplaceFile(content / "grand_tour.json", json::Write(tour));
  services.Change([] { return 0; });
  EXPECT_EQ(services.documents.Content("grand_tour"), tour);
}

}  // namespace
}  // namespace backend
