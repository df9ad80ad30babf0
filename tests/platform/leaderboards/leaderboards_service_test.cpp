/*
 * Checks leaderboards against a local backend: rankings read from the service, scores entered by
 * players, refusals with their status, and a cache on the disk that answers without a network. A
 * board is taken from the device with Fetch, asked through its asynchronous methods, and may then
 * be asked for its cached results. The cache keeps results apart by metadata type, so what was
 * fetched as one type isn't found as another. Restarting the device shows what was really written.
 */
#include "platform/leaderboards/leaderboards_service.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "metagame/online_platform.h"
#include "platform/api/player_headers.h"
#include "platform/api/recording_logger.h"
#include "platform/api/recording_networking.h"
#include "platform/leaderboards/rostrel_api.h"

namespace platform {

struct RankedProfile {
  std::string Name;
};

}  // namespace platform

// The macro is used outside the namespaces, so platform is closed before it and opened again after
// it.
FIELDS(platform::RankedProfile, {"Name", &R::Name})

namespace platform {
namespace {

using metagame::OnlinePlatform;
using metagame::OnlinePlayer;

struct LeaderboardsTest : metagame::OnlineTest {
  LeaderboardsTest() { StartBackend(); }

  // With a single attempt a refused request comes back at once and isn't repeated.
  static void WithBoards(OrvanePlatformBuilder& builder) {
    builder.WithLeaderboards().WithNetworkingOptions({.ExponentialBackoffMaxAttempts = 1});
  }
  // A null or different exception gives 0, which is none of the statuses that the tests expect.
  static int32_t StatusOf(const ExceptionPtr& error) {
    const auto* const known = dynamic_cast<const LeaderboardException*>(error.get());
    return known ? known->StatusCode : 0;
  }
  template <class Members>
  static std::string Describe(const Members& members) {  // each place with its score
    // The last part ends with a space too: ranks 1 and 2 with 9000 and 8370 give "1:9000 2:8370 ".
    std::string text;
    for (const auto& member : members)
      text += std::to_string(member.rank) + ":" + std::to_string(member.score) + " ";
    return text;
  }
};

TEST_F(LeaderboardsTest, TheGamesRankingCanBeSeenWithoutANetwork) {
  const OnlinePlayer player(*backend);
  OnlinePlatform device(*backend, player, WithBoards);
  auto board = device->Leaderboards->Fetch<RankedProfile>("trophies");
  EXPECT_FALSE(board.TryGetCachedTopEntities(2));
  const auto top = Wait(board.FetchTopEntities(2));  // also waits for the authentication
  ASSERT_TRUE(top.IsSuccessful()) << top.Exception()->what();
  EXPECT_EQ(Describe(top.Value()), "1:9000 2:8370 ");
  EXPECT_NE(top.Value()[0].metadata.Name, "");
  const std::string second = top.Value()[1].id;
  const auto both = Wait(board.FetchEntities({player.id, second}));
  // The members come in the order in which their ids were given, not by rank.
  EXPECT_EQ(both.Value().at(0).id, player.id);
  EXPECT_EQ(both.Value().at(1).rank, 2);
  const auto neighbours = Wait(board.FetchEntitiesAroundEntity(player.id, 5)).Value();
  EXPECT_EQ(neighbours.size(), 5u);
  // Being the player and having the player's rank must go together, so no neighbour may share that
  // rank.
  for (const auto& each : neighbours) EXPECT_EQ(each.id == player.id, each.rank == both.Value()[0].rank);
  // The size has a lower and an upper limit, and 0 and 101 lie beyond them.
  for (const int32_t size : {0, 101}) EXPECT_FALSE(Wait(board.FetchTopEntities(size)).IsSuccessful());
  // Players can't enter scores in this ranking, not even for their own id.
  EXPECT_EQ(StatusOf(Wait(board.UpsertScore(player.id, 9999)).Exception()), 403);

  // With the backend gone, whatever the restarted device knows comes from its disk.
  backend.reset();
  device.Restart();
  board = device->Leaderboards->Fetch<RankedProfile>("trophies");
  const auto cached = board.TryGetCachedTopEntities(2);
  ASSERT_TRUE(cached);
  EXPECT_EQ(Describe(*cached), "1:9000 2:8370 ");
  EXPECT_EQ(cached->front().metadata.Name, top.Value()[0].metadata.Name);
  // This leaderboard was never requested with this type.
  EXPECT_FALSE(device->Leaderboards->Fetch("trophies").TryGetCachedTopEntities(2));
}

TEST_F(LeaderboardsTest, GamesFillTheirOwn) {
  const OnlinePlayer ana(*backend), eve(*backend);
  OnlinePlatform first(*backend, ana, WithBoards), second(*backend, eve, WithBoards);
  const auto anas = first->Leaderboards->Fetch("weekly race"),
             eves = second->Leaderboards->Fetch("weekly race");
  EXPECT_EQ(StatusOf(Wait(anas.FetchTopEntities(10)).Exception()), 404);  // the board is still empty
  EXPECT_EQ(Wait(anas.UpsertScore(ana.id, 50)).Value().rank, 1);
  // Eve's score is given a life of 3600 seconds and Ana's none, which is why only Ana's is left
  // when the clock has moved that far.
  EXPECT_EQ(Wait(eves.UpsertScore(eve.id, 70, 3600)).Value().rank, 1);
  // No member was fetched successfully so far, so the cached one comes from Ana's own UpsertScore.
  EXPECT_EQ(anas.TryGetCachedEntity(ana.id)->score, 50);
  EXPECT_EQ(Describe(Wait(anas.FetchTopEntities(10)).Value()), "1:70 2:50 ");
  EXPECT_EQ(Describe(Wait(anas.FetchEntitiesAroundEntity(ana.id, 1)).Value()), "2:50 ");
  // With one member to a page, page 2 holds just the second place, which is Ana's. The space in
  // the board's name has to be written as %20 in this address.
  const auto page = Wait(http::Send(
      {"http://127.0.0.1:" + std::to_string(backend->PlatformPort()) + "/l/weekly%20race/top/2?pageSize=1",
       "GET",
       {{PlayerIdHeader, ana.id}, {PlayerTokenHeader, ana.accessToken}}}));
  const json::Value members = json::Parse(page.body)["members"];
  ASSERT_EQ(members.Size(), 1u) << page.body;
  EXPECT_EQ(members[0]["publicID"], json::Value(ana.id));
  EXPECT_EQ(members[0]["rank"], 2);

  // Eve can't write for Ana, and her own score can't be negative. Ana still has 50 in the last
  // ranking, so the refused 0 didn't touch her score.
  EXPECT_EQ(StatusOf(Wait(eves.UpsertScore(ana.id, 0)).Exception()), 401);
  EXPECT_EQ(StatusOf(Wait(eves.UpsertScore(eve.id, -1)).Exception()), 400);
  backend->GetServices().clock.Move(3600);  // Eve's score expires
  EXPECT_EQ(Describe(Wait(anas.FetchTopEntities(10)).Value()), "1:50 ");
}

TEST_F(LeaderboardsTest, RefusalsSayWhyTheyCantBeRead) {
  const OnlinePlayer player(*backend);
  OnlinePlatform device(*backend, player, WithBoards);
  const auto networking = std::make_shared<RecordingNetworking>();
  // The interface is built by hand on a network with a fixed answer, so that each status can be
  // tried without a backend that produces it.
  const auto api = core::Make<RostrelApi>(networking, core::Make<AuthenticationGate>(*device->Account),
                                          std::make_shared<RecordingLogger>());
  const ExceptionPtr noJson = MakeException(core::Format("no JSON"));
  for (const int32_t status : {400, 401, 404, 500, 503}) {
    // Each answer carries both an error and a failed parse. With 400 the parse failure is dropped;
    // with the other statuses tried here it is kept as the inner exception.
    networking->Answer = {
        .StatusCode = status, .Error = NetworkResponseError{"no"}, .DeserializationException = noJson};
    const auto answer = Wait(api->GetMembers("weekly", {}));
    EXPECT_EQ(StatusOf(answer.Exception()), status);
    EXPECT_EQ(dynamic_cast<const LeaderboardException&>(*answer.Exception()).InnerException,
              status == 400 ? nullptr : noJson);
  }
}

TEST_F(LeaderboardsTest, ACacheThatDoesntFitIsAMiss) {
  const OnlinePlayer player(*backend);
  OnlinePlatform device(*backend, player, WithBoards);
  const std::filesystem::path file = device.Folder() / "player" / "platform_leaderboard_cache.json";
  EXPECT_TRUE(Wait(device->Leaderboards->Fetch("trophies").FetchTopEntities(1)).IsSuccessful());
  EXPECT_TRUE(
      Wait(device->Leaderboards->Fetch<RankedProfile>("trophies").FetchTopEntities(1)).IsSuccessful());
  // Asks for the same place without a type and as RankedProfile, in this order, so the pair tells
  // which of the two cache entries was readable.
  const auto hasTop = [&] {
    return std::pair(
        device->Leaderboards->Fetch("trophies").TryGetCachedTopEntities(1).has_value(),
        device->Leaderboards->Fetch<RankedProfile>("trophies").TryGetCachedTopEntities(1).has_value());
  };
  const std::string written = *core::ReadFile(file);
  const json::Value entries = json::Parse(written);
  EXPECT_EQ(entries.Size(), 2u);
  EXPECT_TRUE(entries.Contains("1238217991")) << "files of earlier versions are known by the old keys";

  // Damages all names. Only the entries of RankedProfile contain any.
  core::ReplaceFile(file, core::Replace(written, R"("name":)", R"("name":[],"was":)"));
  device.Restart();
  // A "name":"x" has become "name":[],"was":"x", which is still valid JSON but no text. Only the
  // typed entry is lost: one that doesn't fit leaves the others usable.
  EXPECT_EQ(hasTop(), std::pair(true, false));

  // The extra bracket breaks the document as a whole, so both entries are gone, but the device
  // still starts.
  core::ReplaceFile(file, "[" + written);
  logging::Capture log;
  device.Restart();
  EXPECT_EQ(hasTop(), std::pair(false, false));

  // Goes back to the undamaged entries and changes nothing but their time, so their age is the
  // only reason for a miss.
  json::Value old = entries;
  for (const auto& [key, entry] : entries.Members()) {
    json::Value older = entry;
    older.Set("WriteTime", "2026-01-01T00:00:00Z");
    old.Set(key, older);
  }
  core::ReplaceFile(file, json::Write(old));
  device.Restart();
  EXPECT_EQ(hasTop(), std::pair(false, false));
  // Entries that are too old are removed from the file as well, not merely skipped.
  EXPECT_EQ(core::ReadFile(file), "{}");
}

}  // namespace
}  // namespace platform
