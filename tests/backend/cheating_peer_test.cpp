#include "backend/clubs/club_slam_day.h"
#include "backend/events/event_calendar.h"
#include "backend/friends.h"
#include "backend/shop/champion_badges.h"
#include "backend/shop/store.h"
#include "backend/wallet.h"
#include "engine/core/log.h"
#include "metagame/model/clubs/chat_message.h"
#include "metagame/model/metagame_config_collection.h"
#include "request_test.h"

namespace backend {
namespace {

struct CheatingPeerTest : testing::RequestTest {
  Player* const player = &As(services->players.Create().player.id);
};

constexpr const char* kMira = "53172691-7421-4652-81ea-b91be4bd8fe5";
constexpr const char* kKeys[] = {"RollingOfferID",
                                 "amount",
                                 "applicantPublicId",
                                 "autoApprove",
                                 "boosterID",
                                 "bracketId",
                                 "card",
                                 "championID",
                                 "character",
                                 "characterId",
                                 "characterShardsOnly",
                                 "claimId",
                                 "clubId",
                                 "code",
                                 "coins",
                                 "config",
                                 "configName",
                                 "deck",
                                 "enabled",
                                 "equippedStatus",
                                 "files",
                                 "forceGems",
                                 "forceLoseRewards",
                                 "forceOpen",
                                 "formId",
                                 "friendPublicID",
                                 "friendPublicId",
                                 "friendsProviderIds",
                                 "friendsPublicIds",
                                 "gachaInstanceId",
                                 "gameType",
                                 "groupedWheelID",
                                 "id",
                                 "input",
                                 "instanceId",
                                 "inviteePublicId",
                                 "isContinue",
                                 "isTryAgainMatch",
                                 "itemID",
                                 "itemId",
                                 "itemIds",
                                 "language",
                                 "league",
                                 "matchCode",
                                 "matchId",
                                 "memberPublicId",
                                 "message",
                                 "metadata",
                                 "milestoneID",
                                 "milestoneXP",
                                 "name",
                                 "offerID",
                                 "offset",
                                 "onlyFriendsClubs",
                                 "openingChestId",
                                 "packId",
                                 "packType",
                                 "playerPublicID",
                                 "playerPublicId",
                                 "position",
                                 "providerUserIds",
                                 "providerUserToken",
                                 "pulls",
                                 "questId",
                                 "region",
                                 "requestId",
                                 "requestPrize",
                                 "requesterPublicId",
                                 "round",
                                 "signatureMoveIDs",
                                 "skinId",
                                 "sku",
                                 "slot",
                                 "step",
                                 "stringToLoseID",
                                 "ticketID",
                                 "titleId",
                                 "tour",
                                 "tourId",
                                 "track",
                                 "tradeOptionID",
                                 "transactionId",
                                 "type",
                                 "useGem",
                                 "wheelID"};

TEST_F(CheatingPeerTest, NonsenseIsRefusedAndBreaksNothing) {
  const json::Value values[] = {nullptr,
                                true,
                                false,
                                -1,
                                0,
                                1,
                                INT64_MAX,
                                INT32_MAX,
                                1e300,
                                "",
                                "x",
                                "../../x",
                                std::string(5000, 'x'),
                                "Tour1",
                                "free_kick",
                                "pop_a_barrel",
                                player->id,
                                kMira,
                                json::Array({}),
                                json::Array({1}),
                                json::Array({kMira, "x"}),
                                json::Object()};
  logging::Capture log;
  core::SeededRandom random(1);
  for (int round = 0; round < 10; ++round)
    for (const auto& [route, handler] : routes.All()) {
      if (route.ends_with("deleteAccountRequest") || route.ends_with("playerHandler.create")) continue;
      json::Value parameters = json::Object();
      for (const char* key : kKeys) parameters.Set(key, values[size_t(random.Next()) % std::size(values)]);
      EXPECT_NO_THROW(Ask(route, parameters)) << route;
    }
}

// Otherwise the player's next login would load a document that is unreadable, or so large that everybody
// waits.
TEST_F(CheatingPeerTest, StoredPlayerDataIsLimited) {
  const auto track = [&](const std::string& metadata) {
    const std::string match = R"({"gameType": "free_kick", "gameTicks": )" + metadata + "}";
    return Ask("metagame.miniGameHandler.trackProgress", json::Parse(match));
  };
  EXPECT_EQ(track(std::string(40, '[') + std::string(40, ']')), "DOZ-400");
  EXPECT_EQ(track('"' + std::string(70'000, 'x') + '"'), "DOZ-400");
  const auto pay = [&](size_t length) {
    return Ask("metagame.gemStoreHandler.claimOrder",
               json::Object({{"transactionId", std::string(length, 'x')},
                             {"sku", "com.orvaneworks.courtfall.gems80"},
                             {"packId", "gems80"},
                             {"packType", ""}}));
  };
  EXPECT_TRUE(pay(100).IsObject());
  EXPECT_EQ(pay(5000), "DOZ-400");
  // Everybody who finds the club would receive the long badge.
  EXPECT_EQ(CreateClub("Aces", "badge-lion-" + std::string(5000, 'x')), "DOZ-400");
  EXPECT_TRUE(CreateClub("Aces").IsObject());
  player->data.Set("accounts", json::Object({{"facebook", "me"}}));
  Ask("metagame.friendsHandler.loadFriendListWithProvider",
      json::Object({{"providerUserIds", json::Array({"friend", std::string(5000, 'x')})}}));
  EXPECT_EQ(player->data["facebookFriends"], json::Array({"friend"}));
}

TEST_F(CheatingPeerTest, OnlyTheLatestFriendRequestsAreKept) {
  std::vector<std::string> others;
  const auto ask = [&](const std::string& id) {
    return Ask("metagame.friendsHandler.createFriendRequest", json::Object({{"friendPublicID", id}}));
  };
  for (int i = 0; i < 101; ++i) {
    others.push_back(services->players.Create().player.id);
    EXPECT_TRUE(ask(others.back()).IsObject());
  }
  const auto requestsTo = [&](const std::string& id) {
    return FriendRequestsOf(*services->players.Find(id)).All().size();
  };
  EXPECT_EQ(FriendInvitesOf(*player).All().size(), 100u);
  EXPECT_EQ(requestsTo(others[0]), 0u);
  EXPECT_EQ(requestsTo(others[1]), 1u);
  EXPECT_TRUE(ask(others[0]).IsObject());
  EXPECT_EQ(requestsTo(others[1]), 0u);
}

TEST_F(CheatingPeerTest, OnlyTheLatestInvitationsAreKept) {
  const std::string invited = player->id;
  const auto invite = [&] {
    return Ask("metagame.clubHandler.invitePlayer", json::Object({{"inviteePublicId", invited}}));
  };
  const auto invitations = [&] { return services->players.Find(invited)->data["clubInvitations"]; };
  int told = 0;
  services->push = [&](const auto&, const auto&, const auto&) { ++told; };
  for (int i = 0; i < 52; ++i) {
    session.playerId = services->players.Create().player.id;
    EXPECT_TRUE(CreateClub("Club " + std::to_string(i)).IsObject());
    EXPECT_TRUE(invite().IsObject());
  }
  EXPECT_EQ(invitations().Size(), 50u);
  Ask("metagame.clubHandler.removeMember", json::Object({{"memberPublicId", session.playerId}}));
  EXPECT_TRUE(CreateClub("Another").IsObject());
  EXPECT_TRUE(invite().IsObject());
  EXPECT_EQ(invitations().Size(), 50u);
  EXPECT_EQ(invitations()[49]["clubId"], services->players.Find(session.playerId)->data["clubId"]);
  EXPECT_TRUE(invite().IsObject());
  EXPECT_EQ(told, 50);
  BlocksOf(*services->players.Find(invited)).Set(session.playerId, 1);
  EXPECT_EQ(invite(), "DOZ-409");
}

TEST_F(CheatingPeerTest, ClubChatsAcceptOnlyWhatGamesCanSend) {
  using enum metagame::ChatMessageType;
  const auto say = [&](metagame::ChatMessageType type, const std::string& message) {
    const json::Value said = json::Object({{"type", static_cast<int32_t>(type)}, {"message", message}});
    return Ask("metagame.clubHandler.sayInChat", said).IsObject();
  };
  EXPECT_FALSE(say(UserMessage, "nobody hears it"));
  player->data.Set("clubId", services->population.ClubSummaryAt(1).Id);
  const std::string longest(140, 'x'), id(2048, 'x');
  for (const auto type : {ReplayMessage, CheerUpRequestMessage, EmoticonMessage}) {
    EXPECT_TRUE(say(type, id));
    EXPECT_FALSE(say(type, id + "x"));
  }
  EXPECT_TRUE(say(UserMessage, longest));
  EXPECT_FALSE(say(UserMessage, longest + "x"));
  EXPECT_FALSE(say(UserMessage, ""));
  for (const auto type : {SystemMemberLeftMessage, SystemOwnerChangedMessage, Hidden, Reported})
    EXPECT_FALSE(say(type, "the leader has left")) << core::Name(type);
}

TEST_F(CheatingPeerTest, ASlamMatchUsesUpTheChampionWhoBeganIt) {
  player->data.Set("clubId", "some");
  ClubSlamDay day(*services, *player);
  const std::string played = day.BeginMatch();
  day.AddLineup();
  day.Equip(1);
  day.Play(metagame::ClubSlamCourt::Clay, true);
  EXPECT_EQ(day.Lineups()[0]["deck_state"], "Unavailable") << played;
  EXPECT_EQ(day.Lineups()[1]["deck_state"], "Available");
  EXPECT_THROW(day.SetCharacter(0, played), Refusal);  // a champion who has played can't be replaced
}

TEST_F(CheatingPeerTest, CheatersGetNothing) {
  Player& other = services->players.Create().player;
  const json::Value before = player->data["balances"];
  const struct {
    const char *route, *parameters, *code;
  } cases[] = {
      {"wildcardsHandler.buyItem", R"({"itemId": "<owned>", "amount": -5})", "DOZ-403"},
      {"wildcardsHandler.buyItem", R"({"itemId": "<owned>", "amount": 2000000000})", "DOZ-422"},
      {"gemStoreHandler.convertGemsToPayCoins", R"({"coins": -1000})", "DOZ-400"},
      {"gemStoreHandler.convertGemsToPayCoins", R"({"coins": 2000000000})", "DOZ-422"},
      {"gemStoreHandler.convertGemsToPayCoins", R"({"coins": 5000000000})", "DOZ-400"},
      {"gemStoreHandler.buyRemotePack", R"({"offerID": "<strange>", "forceGems": true})", "DOZ-404"},
      {"gemStoreHandler.claimOrder",
       R"({"transactionId": "1", "sku": "nothing", "packId": "nothing", "packType": ""})", "DOZ-404"},
      {"gachaHandler.drawGachaPrizes", R"({"gachaInstanceId": "gacha-1", "pulls": 1})", "DOZ-518"},
      {"miniGameHandler.claimMilestoneRewards", R"({"gameType": "free_kick", "milestoneXP": 100})",
       "DOZ-403"},
      {"miniGameHandler.finishMatch", R"({"gameType": "free_kick", "matchId": "1", "result": {"goals": 99}})",
       "DOZ-404"},
      {"trophyRoadHandler.claimMarker", R"({"id": "regular-20"})", "DOZ-403"},
      {"trophyRoadHandler.claimGrandTourMarker", R"({"id": "grand_tour-1-1", "instanceId": "grand_tour-1"})",
       "DOZ-404"},
      {"seasonHandler.claimNextMilestone", R"({"instanceId": "season-1", "track": "free"})", "DOZ-404"},
      {"eventsHandler.claimTournamentReward", R"({"round": 1})", "DOZ-404"},
      {"eventsHandler.findTournamentMatch", R"({"isTryAgainMatch": true})", "DOZ-403"},
      {"clubSlamHandler.claimRewards", "{}", "DOZ-403"},
      {"championBadgeHandler.claimFreeChampionBadge", "{}", "DOZ-404"},
      {"claimsHandler.claimReward", R"({"claimId": "1"})", "DOZ-404"},
      {"maxedCardsTradeHandler.buyRefreshPlayerMaxedCardTrade", "{}", "DOZ-403"},
      {"stringTradeHandler.confirmPlayerStringTradeOption",
       R"({"stringToLoseID": "x", "tradeOptionID": "0"})", "DOZ-403"},
      {"itemHandler.equipItem", R"({"deck": 0, "itemId": "<strange>"})", "DOZ-404"},
      {"friendsHandler.createFriendMatch",
       R"({"friendPublicId": "<other>", "tourId": "Tour1", "levelCap": 0, "allowAllStrings": true})",
       "DOZ-404"},
      {"clubHandler.removeMember", R"({"memberPublicId": "<other>"})", "DOZ-404"},
  };
  const auto& inventory = player->data["inventory"];
  const std::string owned = inventory["decks"][0]["racquet"].Text();
  std::string strange;
  for (const auto* character :
       services->documents.Configs().ItemsConfig->GetAllItemsOfType(match::ItemType::CHARACTER))
    if (!inventory["items"].Contains(character->Id)) strange = character->Id;
  ASSERT_NE(strange, "");
  Ask("metagame.gemStoreHandler.getNewCharacterUnlockedOffer", json::Object({{"characterId", strange}}));
  for (const auto& [route, parameters, code] : cases) {
    std::string text = parameters;
    for (const auto& [name, id] :
         {std::pair("<owned>", owned), {"<strange>", strange}, {"<other>", other.id}})
      if (const size_t place = text.find(name); place != std::string::npos)
        text.replace(place, std::strlen(name), id);
    EXPECT_EQ(Ask("metagame." + std::string(route), json::Parse(text)), code) << route << text;
  }
  EXPECT_EQ(player->data["balances"], before);

  const json::Value drinks = json::Object({{"itemID", "drinks5"}});  // sold from the second tour on
  EXPECT_TRUE(Ask("metagame.gemStoreHandler.buyPack", drinks).IsObject());
  player->data.Set("balances", json::Object({{"hardCurrency", 100}}));
  EXPECT_EQ(Ask("metagame.gemStoreHandler.buyPack", drinks), "DOZ-403");
}

TEST_F(CheatingPeerTest, GemsOfABadgeArePaidForAsTheyWereOffered) {
  const auto badge = [&] { return ChampionBadges(*services, *player); };
  const auto state = [&](const char* key) { return player->data["championBadge"][key]; };
  player->data.Set("numberOfWins", 10);
  badge().Fill(1000);
  badge().Claim("");
  const auto pay = [&](const char* transaction) {
    const json::Value before = player->data["balances"]["hardCurrency"];
    const json::Value answer =
        Ask("metagame.gemStoreHandler.claimOrder", json::Object({{"transactionId", transaction},
                                                                 {"sku", "com.orvaneworks.courtfall.badge2"},
                                                                 {"packId", "badge2"},
                                                                 {"packType", ""}}));
    if (answer.IsText()) return answer.Text();
    return std::to_string(player->data["balances"]["hardCurrency"].Int() - before.Int());
  };
  EXPECT_EQ(pay("1"), "DOZ-403");  // the badge is empty
  badge().Fill(1000);
  const std::string full = std::to_string(state("hardCurrency").Int());
  badge().UseLastChance();
  badge().Fill(1);  // filled again before the order arrives
  EXPECT_LT(state("hardCurrency").Int(), 20);
  EXPECT_EQ(pay("1"), full);
  EXPECT_EQ(state("hardCurrency"), 0);
  EXPECT_EQ(pay("2"), "DOZ-403");
}

TEST_F(CheatingPeerTest, AFullPiggyBankOutlivesItsSeason) {
  services->clock.Move(FindEvent(*services, "season", 1).start - 3600 - services->clock.Now());
  json::Value bank = player->data["piggyBank"];
  bank.Set("startedAt", services->clock.TimestampIn(-86'400));
  bank.Set("points", 5);
  bank.Set("level", 2);
  const auto points = [&](const char* expiresAt) {
    bank.Set("expiresAt",
             expiresAt ? json::Value(expiresAt) : json::Value(services->clock.TimestampIn(3600)));
    player->data.Set("piggyBank", bank);
    return Ask("metagame.gemStoreHandler.getPlayerStore")["piggyBank"]["points"];
  };
  services->clock.Move(7200);
  EXPECT_EQ(points(nullptr), 5);
  EXPECT_EQ(points("1970-01-01T00:00:00Z"), 0);  // banks that aren't full start over with each season
}

TEST_F(CheatingPeerTest, OffersOfAMatchExpire) {
  player->data.Set("lossStreak", 2);
  Wallet(*player).Add("hardCurrency", 1000);
  const auto buy = [&](int64_t seconds) {
    OfferAfterDefeat(*services, *player, "Tour1");
    services->clock.Move(seconds);
    return Ask("metagame.gemStoreHandler.buyTemporaryPack", json::Object({{"itemID", "double_defeat"}}));
  };
  EXPECT_EQ(buy(900), "DOZ-404");
  EXPECT_TRUE(buy(599).IsObject());
}

}  // namespace
}  // namespace backend
