/*
 * Puts one mistake after another into a copy of the content and expects the back end to name it in
 * the log and go on with the content it had. With makes each faulty document from the valid one,
 * the file on disk is replaced, and services.Change makes the back end read it. The file is put
 * back before the next mistake, so that each is judged alone. The second half starts from these
 * valid files, takes one away for a moment, and then lets valid changes pile up and be accepted.
 */
#include "backend/content_check.h"

#include <gtest/gtest.h>

#include "backend/services.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"

namespace backend {
namespace {

// Returns a document with another value at "place/of/it". Numbers in a place are positions in lists. A null
// removes a member, as if its name were misspelt.
json::Value With(json::Value document, std::string_view place, const json::Value& value) {
  // An empty place means the value itself, which ends the recursion. It also lets a case replace a
  // whole document, as the one that sets both required and latest in client_versions does.
  if (place.empty()) return value;
  // find returns npos if there is no slash. Capped to the length, it makes all that is left the
  // key: in "match/subType" slash is 5 and the key is match, in "subType" slash is 7, the whole
  // length.
  const size_t slash = std::min(place.find('/'), place.size());
  const std::string key(place.substr(0, slash));
  // After the last key, slash + 1 is one more than the length, for which substr would throw. With
  // the cap, rest is empty instead, and that marks the last step.
  const std::string_view rest = place.substr(std::min(slash + 1, place.size()));
  if (document.IsArray()) {
    // The list is built anew, item by item. A key that is no position in it matches nothing and
    // gives back an equal list. A null stays in a list as null, since only members of objects are
    // removed.
    json::Value changed = json::Array();
    // Size is read before Add, so it is the position of the item at hand. For
    // tours/1/trophiesToUnlock the first item meets size 0 and is taken over as it is, the second
    // meets size 1 and is changed further down.
    for (const json::Value& item : document.Items())
      changed.Add(std::to_string(changed.Size()) == key ? With(item, rest, value) : item);
    return changed;
  }
  // Only a null for the last key removes. Otherwise Set also adds members that weren't there,
  // which is how cases bring in misspelt names: secondUntilBot joins the members that matchmaking
  // has, and none goes missing.
  if (rest.empty() && value.IsNull())
    document.Remove(key);
  else
    document.Set(key, With(document[key], rest, value));
  // The changes are made to this call's own copy. The test needs that, as it writes the original
  // back afterwards.
  return document;
}

// Without the check, such mistakes ended the back end, or cost players their prizes and matches, as soon as
// somebody needed the document.
TEST(ContentCheckTest, AMistakeInADocumentIsNamedAndChangesNothing) {
  const auto folder = core::Folders::Data() / "content_check_test", content = folder / "metagame";
  // A run that was broken off may have left files here, and copy without options fails on a file
  // that already exists.
  std::filesystem::remove_all(folder);
  // copy creates only the last folder, metagame, so its parent has to be there first.
  std::filesystem::create_directories(folder);
  std::filesystem::copy(core::Folders::Content() / "metagame", content);
  const json::Value bags = json::ParseFile(content / "bags.json");
  json::Value bag = bags["match"]["subType"]["gold"];
  // Adds a bag like gold but with nothing for GrandTour; the {} is the null that makes With remove
  // that entry. The bag alone is no mistake. It becomes one when a milestone in minigames has it
  // as a prize, and the log then has to name notInGrandTour::GrandTour.
  core::ReplaceFile(content / "bags.json", json::Write(With(bags, "match/subType/notInGrandTour",
                                                            With(bag, "tours/GrandTour", {}))));
  // The services must start while the files are valid, with the added bag among them: what they
  // read now is what they have to keep when a mistake is refused.
  Services services(folder, content, "test");
  // The message names the place and the reason. Ids have one wrong letter.
  const struct {
    // mistake is JSON text, so "8s" in its own quotes is a string, 8 is a number, and null takes
    // the member out. message is a piece of a line expected in the log. It can differ from the
    // place, which counts list items from 0: tours/1 is logged as Tour2, piggyBanks/Tour3/1 as
    // level 2, and the first marker of the trophy road as markers/20.
    const char *document, *place, *mistake, *message;
  } cases[] = {
      {"population", "clubNames/first", "[]", "population: "},
      {"matchmaking", "botSkills", R"([{"fromTrophies": 0}])", "matchmaking"},
      {"matchmaking", "botSkills", R"([{"fromTrophies": 0, "skill": "esay"}])", "no skill of bots esay"},
      {"matchmaking", "botSkills", "[]", "matchmaking/botSkills"},
      {"matchmaking", "botSkills/0/fromTrophies", "1", "matchmaking/botSkills"},
      {"matchmaking", "secondsUntilBot", R"("8s")", "matchmaking"},
      {"matchmaking", "secondUntilBot", "8", "secondUntilBot: there is no such member"},
      {"client_versions", "requierd", R"("2.0")", "requierd: there is no such member"},
      {"client_versions", "latest", R"("v1.1.0")", "v1.1.0"},
      {"client_versions", "", R"({"required": "1.10", "latest": "1.1.0"})", "client_versions/required: 1.10"},
      {"remote_config", "Premium/Enabeld", "true", "Premium/Enabeld: there is no such member"},
      {"redemption_codes", "A", R"({"softCurrency": 1, "until": "soon"})", "A/until: "},
      {"featured_strings", "instances/0/end", R"("31.12.2027")", "deep_breath_weeks/end: 31.12.2027"},
      {"packs", "nameChange/hardCurrency", R"("100")", "packs/nameChange/hardCurrency"},
      {"tours", "tours/1/trophiesToUnlock", "0", "tours/Tour2/trophiesToUnlock: Tour1"},
      {"tours", "tours/1/registrationFee/currencyType", R"("hardCurrency")", "Tour2/registrationFee"},
      {"tours", "grandTour/trophiesToUnlock", "150", "tours/GrandTour/trophiesToUnlock: Tour4"},
      {"tours", "tours/2/trophiesToUnlock", "500", "tours/Tour3/trophiesToUnlock: 500 are out of reach"},
      {"tours", "tours/1/loser/trophy", "5", "tours/Tour2/loser/trophy"},

      // What players start with, and what everybody does
      {"new_player", "compensations/gift-2", R"({"softCurency": 1})", "softCurency: there is no such member"},
      {"new_player", "chests/matchChests", "null", "the first lessons"},
      {"tutorials", "v2_gameplay_match_tutorial/1/chest/position", "4", "there is no place 4"},
      {"tutorials", "v2_gameplay_match_tutorial/1/chest/subType", R"("tutoral")",
       "subType: there is no bag tutoral"},
      {"new_player", "chests/matchChests/0/subType", "null", "the first lessons"},
      {"new_player", "chests/freeChests", "[]", "new_player/chests/freeChests"},
      {"bags", "match/subType/tutorial/tutorials/v2_gameplay_startup_tutorial/steps/1/fixedItems", "{}",
       "the first bag lacks the racket"},
      {"racquets", "37f7510d-42fc-473c-b90d-60f4cf59480b/metagame/upgrades/0/softCost", "2000",
       "the first lessons"},
      {"packs", "nameChange/freeQuantity", "0", "packs/nameChange/freeQuantity"},
      {"bots", "botsPerSkill/tutorial", "null", "bots/botsPerSkill"},
      {"bots", "botsPerSkill/easy/strokeDecision/mode/returnBall", "null", "bots/easy"},
      {"leagues", "down", "null", "no member down"},
      {"leagues", "types/beginner/total", "5", "leagues/types/beginner/total: 5 are too few"},
      {"club_league", "divisions/rookie1/bucketSize", "9", "club_league/divisions/rookie1/bucketSize"},
      {"clubs", "ranks/permissions/member", "null", "clubs/ranks/permissions: there is no member"},
      {"league_points", "tour/0/loser", "null", "no member loser"},
      {"league_points", "clubSlam", "null", "no member clubSlam"},
      {"champion_badge", "championBadges/default", "null", "champion_badge"},

      // Bags and other prizes
      {"bags", "match/subType/gold/tours/Tour1/fixedItems", R"({"rare": 2})",
       "fixedItems: there is no card rare"},
      {"economy", "cheer/coins", "-5", "economy/cheer/coins: -5"},
      {"economy", "cheer/seconds", "null", "no member seconds"},
      {"economy", "coinsForSurplusWildcard/epic", "null", "no member epic"},
      {"economy", "welcomeBack/copies", "null", "no member copies"},
      {"economy", "wonBags/sequence", "[]", "wonBags/sequence"},
      {"economy", "wonBags/sequence/2", R"("sliver")", "wonBags/sequence: there is no bag sliver"},
      {"economy", "clubSlam/bags/1", R"("godl")", "clubSlam/bags: there is no bag godl"},
      {"economy", "clubSlam/tryAgainCost", "null", "no member tryAgainCost"},
      {"economy", "clubSlam/group/promote", "null", "no member promote"},
      {"economy", "clubSlam/group/size", "2", "economy/clubSlam/group/size"},
      {"economy", "welcomeBack/rewards/0/id", R"("softCurency")",
       "welcomeBack/rewards: there is no reward softCurency"},
      {"piggy_bank", "thresholdToOpen", "50", "piggy_bank/thresholdToOpen"},
      {"piggy_bank", "piggyBanks/Tour3", "[]", "piggy_bank/piggyBanks/Tour3"},
      {"piggy_bank", "piggyBanks/Tour3/1/rewards/currencies/0/type", R"("softCurrency")",
       "Tour3/level 2/rewards: there is no reward softCurrency"},
      {"piggy_bank", "piggyBanks/Tour3/0/rewards",
       R"({"currencies": [], "randomItemsByRarity": [], "fixedItems": []})", "Tour3/level 1/rewards"},
      {"leagues", "types/beginner/rewards/0/chests", R"({"golden": 1})", "chests: there is no bag golden"},
      {"season", "rewards", "[]", "season/rewards"},
      {"season", "rewards/0/chests", R"({"golden": 1})", "season/rewards/chests: there is no bag golden"},
      {"season", "rewards/0", R"({"titles": ["251dd201-e66d-521d-9465-7413da1fea54"]})", "can't show titles"},
      {"season", "rewards/0", R"({"items": {"rare": 2}})", "season/rewards/items: the game can't show"},
      {"daily_quests", "kinds", R"([{"templateId": "WinMatches"}])", "daily_quests/kinds"},
      {"daily_quests", "kinds/0/templateId", R"("PlayMatchs")", "there are no quests PlayMatchs"},
      {"daily_quests", "closed", R"(["PlayMatchs"])", "daily_quests/closed: there are no quests PlayMatchs"},
      {"daily_quests", "kinds/2/parameters/playerStrokeType", R"("voley")", "there is no voley"},
      {"daily_quests", "kinds/8/parameters/tourNumber", R"("<owned>")", "there is no <owned>"},
      {"daily_quests", "kinds/9/parameters/playerCharacter", R"("<tour>")", "there is no <tour>"},
      {"daily_quests", "rewards/easy", R"({"items": {"rare": 2}})",
       "rewards/easy/items: the game can't show"},
      {"trophy_road", "markers/0/rewards", R"({"softCurrency": 100})",
       "trophy_road/markers/20/rewards: there is no prize"},
      {"trophy_road", "markers/0/rewards", R"({"chests": {"gold": 1}})", "rewards: there is no reward gold"},
      {"trophy_road", "markers/0/rewards",
       R"({"fixedItems": [{"itemId": "53172691-7421-4652-81ea-b91be4bd8fex", "min": 1, "max": 1}]})",
       "itemId: there is no card"},
      {"trophy_road", "markers/0/type", R"("rewrad")", "markers/20/type: the road can't show"},
      {"grand_tour", "markers/0/trophyCount", R"("50")", "the trophy road"},

      {"tours", "grandTour/trophiesToUnlock", "1801", "tours/GrandTour/trophiesToUnlock: no prize of Tour4"},

      // Events
      {"events", "leagues/rookie/subLeagues", R"(["beginner", "rookie1", "rookie2"])", "players of rookie3"},
      {"event_calendar", "blitz/leagues/junior", "null", "event_calendar/blitz/leagues"},
      {"event_calendar", "blitz/days", "5", "event_calendar/blitz/openHour"},
      {"event_calendar", "tournament/days", "1", "tournaments/rounds/limitHour"},
      {"academy", "levels/0/entryFee", "0", "academy/levels/entryFee"},
      {"academy", "pities/0/prizeCodes", "[]", "academy/pities/shards/prizeCodes"},
      {"academy", "pities/0/prizeCodes/0", R"("shrads5")", "there is no prize shrads5"},
      {"academy", "odds", "[70, 25]", "academy/odds: there are none for tier 3"},
      {"academy", "fallbacks", "{}", "academy/outfit1: there is no Tier1Skin"},
      {"academy", "prizes/4/chest", R"("godl")", "academy/silverBag: there is no bag match::godl"},
      {"bullseye", "rewards", R"([{"score": 60, "bagType": "b", "items": {}, "fixedItmes": {}}])",
       "fixedItmes"},
      {"bullseye", "rewards/0/items", R"({"53172691-7421-4652-81ea-b91be4bd8fe5": 1})",
       "can't show single cards"},
      {"bullseye", "rewards/1/score", "60", "bullseye/rewards/score: 60"},
      {"bullseye", "ticketPacks/0", R"("bulseye1")", "no pack bulseye1"},
      {"bullseye", "premiumMultiplier", "null", "no member premiumMultiplier"},
      {"bullseye", "continues", R"([{"rounds": [4, 5], "gems": 50}, {"rounds": [5], "gems": 30}])",
       "bullseye/continues"},
      {"event_calendar", "boss_mode/metadata/stages/2/stage", "4", "metadata/stages/stage: 4 must be 3"},
      {"event_calendar", "boss_mode/metadata/giantCharacterId", R"("769722e0-5795-4a8e-8ae3-0ef6a259a18x")",
       "giantCharacterId: there is no card"},
      {"event_calendar", "boss_mode/metadata/stages/0/botDeck/0", R"("37f7510d-42fc-473c-b90d-60f4cf59480x")",
       "botDeck: there is no card"},
      {"event_calendar", "boss_mode/metadata/stages/0/reward",
       R"({"signatureMoves": {"0b8a3c52-6c1e-4f0b-9d55-2f4f1d7a6c01": 1}})", "can't show signature moves"},
      {"minigames", "pop_a_barrel/milestones/1/rewards",
       R"([{"rewardKind": "chest", "rewardGroup": "notInGrandTour", "amount": 1}])",
       "notInGrandTour::GrandTour"},
      {"minigames", "pop_a_barrel/match/barrels/4/rewards/rewardGroup", R"("godl")",
       "there is no bag match::godl"},
      {"minigames", "entryTokensPerLevel/5", "null", "no price for level 5"},
      {"minigames", "pop_a_barrel/milestones/5/requiredXP", "600", "milestones/requiredXP: 600"},
      {"minigames", "free_kick/pass/milestones/1/requiredScore", "10", "milestones/requiredScore: 10"},
      {"minigames", "free_kick/points/goals", "null", "no member goals"},
      {"minigames", "free_kick/match/totalBalls", "9", "free_kick/match/totalBalls"},
      {"tournaments", "leagues", "[]", "tournaments/leagues"},
      {"tournaments", "leagues/0/entryCost", "0", "prizeUnit"},
      {"tournaments", "leagues/0/matchRewrad", "5", "matchRewrad: there is no such member"},
      {"tournaments", "qualified", "11", "tournaments/finalPrizes"},
      {"tournaments", "qualified", "0", "nobody could reach the final"},
      {"tournaments", "minMatches", "6", "nobody could reach the final"},
      {"tournaments", "rounds/0/endHour", "42", "rounds/qualification"},
      {"tournaments", "rounds/1/startHour", "40", "rounds/final"},
      {"tournaments", "qualified", R"("half of them")", "tournaments/qualified"},
      {"tournaments", "winnerTitle", R"("nobody's")", "there is no title nobody's"},
      {"tournaments", "leagues/0/type", R"("nobody's")", "there is no league nobody's"},
      {"tournaments", "tours", "[]", "tournaments/tours"},
      {"tower_of_fortune", "prizes/SuperLucky/1/id", R"("match::godl")",
       "prizes/SuperLucky/id: there is no bag match::godl"},
      {"tower_of_fortune", "metadata/headerData/rewardIds/0", R"("string")", "games know no prize string"},
      {"tower_of_fortune", "metadata/announcedPrizes/0/id", R"("string")", "games know no prize string"},
      {"tower_of_fortune", "instance/continueCosts", "[]", "tower_of_fortune/instance/continueCosts"},
      {"tower_of_fortune", "instance/entryCosts/1/type", R"("gems")", "nobody can pay with gems"},
      {"wheel", "free/wedges/0/wieght", "5", "wieght: there is no such member"},

      // Videos
      {"ads", "widgetFreeReward/prizeSegments/default/default",
       R"({"wildcards": {"id": "80bfff08-a660-4aca-9287-5eb0b7ad3f96", "quantity": 1}})",
       "ads/widgetFreeReward"},
      {"ads", "widgetFreeReward/prizeSegments/default/default/wildcards",
       R"({"id": "4d27f572-bc23-45e5-8b2c-35f74990dc34", "quantity": 1})", "ads/widgetFreeReward"},

      // The shop
      {"store", "gemPack", "[]", "store/gemPack: there is no such section"},
      {"store", "goldPerGem/Tour2", "null", "store/goldPerGem: there is no rate for Tour2"},
      {"store", "goldPerGem", "0", "store/goldPerGem"},
      {"store", "goldPacks/GrandTour", "null", "store/goldPacks: there is none for GrandTour"},
      {"store", "chestPacks/GrandTour", "null", "store/chestPacks: GrandTour is missing"},
      {"store", "subscriptionPacks/1/packInfo/metadata/premiumDays", "7", "freeTrialDays 3"},
      {"premium", "products/weekly", R"("com.orvaneworks.courtfall.badge2")",
       "store/subscriptionPacks: no pack"},
      {"premium", "productsPerTestGroup", R"({"b": {"monthly": "com.orvaneworks.courtfall.badge2"}})",
       "store/subscriptionPacks: no pack"},
      {"store", "championBadgePacks/0/packInfo/buyInfo/productSku", R"("com.orvaneworks.courtfall.welcome")",
       "store/championBadgePacks: no pack"},
      {"store", "gemUpsellPack/packInfo/buyInfo", R"({"hardCurrency": -1})", "buyInfo/hardCurrency: -1"},
      {"store", "gemUpsellPack/packInfo/reward", R"({"hardCurency": 1})",
       "hardCurency: there is no such member"},
      {"store", "ticketPacks/1/packInfo/packId", R"("gacha_academy1")", "there are two packs gacha_academy1"},

      {"store", "ticketPacks/0", R"({"packnIfo": {"packId": "t"}})", "ticketPacks/packnIfo: "},
      {"store", "ticketPacks/0/packInfo/buyInfo", R"({"hardCurrency": 0})", "gacha_academy1 has no price"},
      {"store", "goldPacks/Tour1/0/packInfo/buyInfo", R"({"hardCurrency": 0})", "coins1000 has no price"},
      {"store", "specialPacks/0/packInfo/buyInfo", R"({"productSku": ""})", "welcome has no price"},
      {"store", "segmentedPacks/0/packInfo/buyInfo", "{}", "offer1 has no price"},
      {"store", "tourPacks/Tour1/packInfo/buyInfo", "{}", "pack_Tour1 has no price"},

      {"store", "itemPacks/2/packInfo/buyInfo/hardCurrency", "4", "common: it costs 4"},
      {"store", "itemPacks/2/packInfo/reward/items", R"({"common": 5})", "common: a deal for gems"},
      {"store", "itemPacks/2/packInfo/reward", R"({"boosters": {"80bfff08-a660-4aca-9287-5eb0b7ad3f96": 1}})",
       "common: a deal for gems"},
      {"store", "itemPacks/0/packInfo/reward", R"({"boosters": {"80bfff08-a660-4aca-9287-5eb0b7ad3f96": 1}})",
       "gift: a gift is"},
      {"store", "itemPacks/0/packInfo/reward", R"({"chests": {"gold": 2}})", "gift: a gift is"},
      {"store", "gemPacks/0/packInfo/reward/chests", R"({"gold": 1})", "gems80 may only have"},
      {"store", "gemPromotionPacks/0/packInfo/buyInfo", R"({"hardCurrency": 5})",
       "promotion100 needs a productSku"},
      {"store", "gemUpsellPack/packInfo/buyInfo", R"({"hardCurrency": 5})", "gems700 needs a productSku"},
      {"store", "gemPlusPromotionPacks",
       R"([{"packInfo": {"packId": "low", "reward": {"hardCurrency": 1},
                         "buyInfo": {"productSku": "com.orvaneworks.courtfall.gems80"}}}])",
       "low has no baseOfferValue"},
      {"store", "chestPacks/Tour1/0/packInfo/reward/softCurrency", "1", "bag_gold may only have one bag"},
      {"store", "chestPacks/Tour1/0/packInfo/reward/chests/gold", "2", "bag_gold may only have one bag"},
      {"store", "boosterPacks/0/packInfo/reward/boosters", R"({"4d27f572-bc23-45e5-8b2c-35f74990dc34": 1})",
       "drinks5 may only have energy drinks"},
      {"store", "consumablePacks/0/packInfo/buyInfo/softCurrency", "5", "nylon20 can only cost gems"},
      {"store", "bullseyeTicketPacks/0/packInfo/buyInfo/tokenCurrency", R"({"id": "free_kick", "cost": 1})",
       "bullseye1 can only cost gems"},
      {"store", "ticketPacks/0/packInfo/minTour", R"("Tour2")", "gacha_academy1 can't have a minTour"},

      {"store", "rollingOffers/0/start", R"("<+2d>")", "streak1/start: "},
      {"store", "rollingOffers/0/end", R"("3d")", "streak1/end: "},
      {"store", "rollingOffers/0/milestones/0/packInfo/buyInfo", R"({"hardCurrency": 10})",
       "streak1-1 must cost money or nothing"},
      {"store", "rollingOffers/0/milestones/0/packInfo/packId", R"("streak1-3")", "streak1: another step"},
      {"store", "popupPacks/0/packInfo/reward", R"({"items": {}})", "rush100 has nothing"},
      {"store", "popupPacks/0/packInfo/reward", R"({"chests": {"golden": 1}})",
       "chests: there is no bag golden"},
      {"store", "popupPacks/0/packInfo/reward", R"({"tickets": {"free_kik": 1}})",
       "tickets: there is no ticket free_kik"},
      {"store", "popupPacks/0/packInfo/reward", R"({"skins": ["96baf8d1-e609-565f-8fe9-e31aad1d800x"]})",
       "skins: there is no outfit"},
      {"store", "popupPacks/0/packInfo/reward", R"({"titles": ["251dd201-e66d-521d-9465-7413da1fea5x"]})",
       "titles: there is no title"},
      {"store", "popupPacks/0/packInfo/reward",
       R"({"signatureMoves": {"0b8a3c52-6c1e-4f0b-9d55-2f4f1d7a6c0x": 1}})",
       "signatureMoves: there is no signature move"},
      {"store", "segmentedPacks/0/packInfo/reward", R"({"titles": ["251dd201-e66d-521d-9465-7413da1fea54"]})",
       "can't show titles"},
      {"store", "specialPacks/0/packInfo/reward", R"({"items": {"rare": 2}})",
       "can't show cards of a rarity"},
  };
  // Some values are fine by themselves and wrong only next to others: required 1.10 with latest
  // 1.1.0, as 10 is more than 1, or a second pack called gacha_academy1. Others clash with another
  // document, as when premium names a product for which the store has no pack. So a change to the
  // real content can also make a row miss its message.
  for (const auto& [name, place, mistake, message] : cases) {
    const auto file = content / (std::string(name) + ".json");
    // Read in each round from the file that the round before has left valid. It serves three
    // times: the mistake is put into it, the services must still hold it, and it is written back
    // at the end.
    const json::Value before = json::ParseFile(file);
    // All but the place stays valid, so the refusal comes from this mistake. For
    // chestPacks/Tour1/0/packInfo/reward/chests/gold, just the first pack of Tour1 changes and
    // gives 2 gold bags.
    core::ReplaceFile(file, json::Write(With(before, place, json::Parse(mistake))));
    core::Frame::Step(1);  // the log leaves out lines if too many begin alike within a second
    // Each row needs its own capture. With one for all, a line from an earlier row could meet the
    // expectation, as some messages, such as "the first lessons", are expected more than once.
    logging::Capture log;
    // The function given has nothing to do. The call is made because Change also reads and checks
    // the files, and is done with it when it returns, so nothing has to wait below.
    services.Change([] { return 0; });
    // With EXPECT rather than ASSERT, a row that fails doesn't keep its file from being put back
    // or the later rows from running. The text added tells which row it was, since they all share
    // this line.
    EXPECT_TRUE(log.Contains(message)) << name << "/" << place << ": " << message;
    // The message alone may not name the document that was changed. A wrong product in premium is
    // reported with store/subscriptionPacks, yet whoever edited premium.json has to find that name
    // in the log too.
    EXPECT_TRUE(log.Contains(name)) << name;
    // The file still holds the mistake, so equality shows that the services kept their former
    // content. Values are compared, not text, so the layout of the file doesn't matter.
    EXPECT_EQ(services.documents.Content(name), before);
    // If the mistake stayed, the next Change would meet two at once, and a next row for the same
    // document would take the faulty file for the valid one.
    core::ReplaceFile(file, json::Write(before));
  }

  // One capture lasts for the rest of the test, as it has to show an order: no line that all
  // changes hold while wheel.json is gone, and such a line once it is back.
  logging::Capture log;
  std::filesystem::rename(content / "wheel.json", folder / "wheel.json");
  services.Change([] { return 0; });
  EXPECT_TRUE(log.Contains("there is no wheel.json"));
  std::filesystem::rename(folder / "wheel.json", content / "wheel.json");

  // Valid documents must still be accepted.
  EXPECT_FALSE(log.Contains("all changes hold now"));
  // The first Change since the mistakes that finds all files valid. The added bag notInGrandTour
  // passes as well, so it was wrong only as a prize.
  services.Change([] { return 0; });
  EXPECT_TRUE(log.Contains("all changes hold now"));
  // Copied into a string of its own before the codes change, so that the comparison below is with
  // the old version and not with what the services hold by then.
  const std::string version = *services.documents.RetainVersion("", 0);
  const auto file = content / "redemption_codes.json";
  core::ReplaceFile(file, R"({"NEW": {"softCurrency": 1, "until": "2030-01-01T00:00:00Z"}})");
  services.Change([] { return 0; });
  // Checked before the version: if the new codes had been refused, the version would stay the same
  // for the wrong reason.
  EXPECT_TRUE(services.documents.Content("redemption_codes").Contains("NEW"));
  EXPECT_EQ(*services.documents.RetainVersion("", 0), version) << "games would start anew after a restart";

  // These rows show where the rules end. No piggy banks at all are allowed, though an empty list
  // for Tour3 is refused, and a bullseye pack may have a productSku, though a tokenCurrency is
  // refused. A null removes the member here too.
  const struct {
    const char *document, *place, *value;
  } valid[] = {
      {"ads", "freeCoinsVideoAds/compoundRateLimiter/limit", "0"},  // a video that is switched off
      {"bags", "free/tours/Tour1/tickets", R"({"free_kick": 1})"},
      {"coins_piggy_bank", "tourToTourRange/Tour4", "null"},  // the bank for coins is switched off
      {"minigames", "dailyTickets", "0"},                     // players buy them, or get them from bags
      {"piggy_bank", "piggyBanks", "{}"},                     // no piggy bank
      {"store", "bullseyeTicketPacks/0/packInfo/buyInfo",
       R"({"productSku": "com.orvaneworks.courtfall.gems80"})"},
  };
  const auto fileOf = [&](const char* document) { return content / (std::string(document) + ".json"); };
  // Nothing is put back from here on. All rows are written before the one Change, so they are
  // judged together. Each reads its file anew, so two rows for one document would both count.
  for (const auto& [document, place, value] : valid)
    core::ReplaceFile(fileOf(document),
                      json::Write(With(json::ParseFile(fileOf(document)), place, json::Parse(value))));
  services.Change([] { return 0; });
  // A refused document would keep its former content and differ from its file. So equality with
  // the file, which above would have been a failure, means here that the document was accepted.
  for (const auto& [document, place, value] : valid)
    EXPECT_EQ(services.documents.Content(document), json::ParseFile(fileOf(document))) << document;

  // Also the form that grand_tour.json had before seasons had looks.
  json::Value tour = json::ParseFile(content / "grand_tour.json");
  tour.Remove("seasons");
  tour.Set("names", json::Array({"grand_tour_season_1"}));
  core::ReplaceFile(content / "grand_tour.json", json::Write(tour));
  services.Change([] { return 0; });
  // The document has to come out as it was written, with names and without seasons, so it is taken
  // over as it is and not turned into the newer form.
  EXPECT_EQ(services.documents.Content("grand_tour"), tour);
}

}  // namespace
}  // namespace backend
