#include "backend/players.h"

#include "backend/bans.h"
#include "backend/clubs/chat_history.h"
#include "backend/handlers/handlers.h"
#include "backend/player_index.h"
#include "backend/refusal.h"
#include "backend/services.h"
#include "backend/wallet.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/until.h"

namespace backend {

class PlayersTest : public ::testing::Test {
 protected:
  PlayersTest() {
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    std::filesystem::copy("content/metagame", folder / "content");
    core::ReplaceFile(folder / "content/new_player.json", R"({"balances":{"coins":10},"since":"<+1d>"})");
    Restart();
  }
  void Restart() {
    services.reset();
    services = std::make_unique<Services>(folder, folder / "content", "test");
  }

  Players::Created Create() {
    return services->Change([&] { return services->players.Create(); });
  }
  Player* Find(const std::string& id) {
    return services->Change([&] { return services->players.Find(id); });
  }
  int64_t Coins(const std::string& id) { return Wallet(*Find(id)).Balance("coins"); }
  // Edits the database as operators do, with a separate program.
  void Edit(const std::string& sql) { Database(folder / "game.db", false).Run(sql); }

  const std::filesystem::path folder = core::Folders::Data() / "players_test";
  std::unique_ptr<Services> services;
};

TEST_F(PlayersTest, ChangesAreSavedTogetherOrNotAtAll) {
  const std::string a = Create().player.id, b = Create().player.id;
  std::string created, pushed;
  services->push = [&](const std::string& id, const std::string& route, const json::Value&) {
    pushed += route + id;
  };
  const auto give = [&](bool fails) {
    services->Change([&] {
      Wallet(*services->players.Find(a)).Pay("coins", 4);
      Wallet(*services->players.Find(b)).Add("coins", 4);
      services->clubs.Set("club", json::Object({{"members", 2}}));
      services->push(b, "gift", {});
      created = services->players.Create().player.id;
      services->players.Index();  // writes the changes so far, which must be undone, too
      // Belongs to the outer change.
      return services->Change([&] { return fails ? throw Refusal("DOZ-400", "no") : true; });
    });
  };
  EXPECT_THROW(give(true), Refusal);
  EXPECT_EQ(Coins(a) + 100 * Coins(b), 1010);
  EXPECT_EQ(Find(created), nullptr);
  EXPECT_TRUE(services->clubs.Find("club").IsNull());
  EXPECT_EQ(pushed, "");

  give(false);
  EXPECT_EQ(pushed, "gift" + b);
  Restart();
  EXPECT_EQ(Coins(a) + 100 * Coins(b), 1406);
  EXPECT_EQ(Coins(created), 10);
  EXPECT_EQ(services->clubs.Find("club")["members"], 2);
}

// One of these changes fails. The others are saved together, and nobody hears of them before that.
TEST_F(PlayersTest, ChangesOfTheSameMomentAreSavedAtOnce) {
  const std::string a = Create().player.id, b = Create().player.id;
  std::string heard;
  const auto pay = [&](const std::string& id, int64_t coins) {
    services->ChangeInBatch([&] {
      Wallet wallet(*services->players.Find(id));
      wallet.Add("coins", 1);
      wallet.Pay("coins", coins);
      return true;
    });
    services->WhenSaved([&heard, id] { heard += id; });
  };
  pay(a, 5);
  EXPECT_THROW(pay(b, 50), Refusal);
  pay(b, 1);
  EXPECT_EQ(heard, "");
  core::DispatchQueue::Run();
  EXPECT_EQ(heard, a + b);

  // Within another change, as when a match server answers at once, it belongs to that change.
  services->push = [&](const auto&, const std::string& route, const auto&) { heard = route; };
  services->Change([&] {
    services->ChangeInBatch([] { return true; });
    services->push(a, "inside", {});
    return true;
  });
  EXPECT_EQ(heard, "inside");
  services->push(a, "after", {});
  EXPECT_EQ(heard, "after");

  // A full disk undoes all changes that wait together.
  services->ChangeInBatch([&] {
    services->clubs.Set("club", json::Object());
    return Wallet(*services->players.Find(a)).Add("coins", 1);
  });
  EXPECT_THROW(services->ChangeInBatch([&]() -> bool {
    services->database.RollBack();
    throw Refusal("DOZ-500", "full");
  }),
               Refusal);
  EXPECT_EQ(Coins(a), 6);
  EXPECT_TRUE(services->clubs.Find("club").IsNull());
  Restart();
  EXPECT_EQ(Coins(a) + 100 * Coins(b), 1006);
}

// Limits how often a player's requests reach others, whatever the route. The back end's own pushes aren't
// limited.
TEST_F(PlayersTest, RequestsToOthersAreLimited) {
  const std::string asker = Create().player.id, other = Create().player.id;
  int pushed = 0;
  services->push = [&](const auto&, const auto&, const auto&) { ++pushed; };
  const auto push = [&](const std::string& from, const std::string& to, int pushes = 1) {
    return services->Change([&] {
      if (!from.empty()) services->Admit(*services->players.Find(from));
      for (int i = 0; i < pushes; ++i) services->push(to, "x", {});
      return true;
    });
  };
  for (int i = 0; i < 200; ++i) {
    push(asker, asker);
    push("", other);
  }
  // The limit refills while the test runs, so a slow machine sends a few more.
  const auto pushesUntilRefused = [&] {
    int sent = 0;
    EXPECT_THROW(for (; sent < 1000; ++sent) push(asker, other, 30), Refusal);
    return sent;
  };
  const int atOnce = pushesUntilRefused();
  EXPECT_GE(atOnce, 101);
  EXPECT_EQ(pushed, 400 + atOnce * 30);
  services->clock.Move(-10);  // nothing refills before the next lines have run
  EXPECT_THROW(push(asker, asker), Refusal);
  push(other, asker);
  services->clock.Move(11);
  EXPECT_GE(pushesUntilRefused(), 1);
  services->clock.Move(100);
  EXPECT_GE(pushesUntilRefused(), 100);
}

TEST_F(PlayersTest, NoRequestMakesTheAskersDocumentTooLarge) {
  const std::string asker = Create().player.id, other = Create().player.id;
  const auto keep = [&](const std::string& id, const json::Value& notes, bool isAsked = true) -> std::string {
    try {
      services->Change([&] {
        if (isAsked) services->Admit(*services->players.Find(asker));
        services->players.Find(other)->data.Set("noted", notes);
        services->players.Find(id)->data.Set("notes", notes);
        return true;
      });
    } catch (const Refusal& refusal) {
      return refusal.code;
    }
    return "";
  };
  const auto text = [](size_t length) { return json::Value(std::string(length, 'x')); };
  const auto texts = [](int count) {
    json::Value list = json::Array();
    for (int i = 0; i < count; ++i) list.Add("");
    return list;
  };
  EXPECT_EQ(keep(asker, text(500'000)), "");
  EXPECT_EQ(keep(asker, text(600'000)), "DOZ-400");
  EXPECT_EQ(keep(asker, texts(30'000)), "DOZ-400");
  for (const auto& [id, member] : {std::pair(asker, "notes"), std::pair(other, "noted")})
    EXPECT_EQ(Find(id)->data[member], text(500'000));
  EXPECT_EQ(keep(asker, texts(29'000)), "");
  EXPECT_EQ(keep(other, text(600'000)), "");
  // Documents that are too large already may shrink.
  for (const auto& [largest, larger, smaller] :
       {std::tuple(text(3'000'000), text(3'000'001), text(2'999'999)),
        std::tuple(texts(40'000), texts(40'001), texts(39'999))}) {
    EXPECT_EQ(keep(asker, largest, /*isAsked=*/false), "");
    EXPECT_EQ(keep(asker, larger), "DOZ-400");
    EXPECT_EQ(keep(asker, smaller), "");
  }

  core::ReplaceFile(folder / "controls.json", R"({"leastFreeDisk": 1e18})");  // the disk counts as full
  EXPECT_EQ(keep(asker, text(3'000'000)), "DOZ-400");
  EXPECT_EQ(keep(asker, text(290'000)), "");
  EXPECT_EQ(keep(asker, text(300'000)), "DOZ-400");
  EXPECT_EQ(keep(other, text(700'000)), "");
}

// Otherwise players would fill up their documents, so that only small prizes aren't refused.
TEST_F(PlayersTest, NobodyCanChooseTheirPrizesByAFullDocument) {
  const std::string asker = Create().player.id;
  const auto draw = [&](bool isAsked = true) {
    services->Change([&] {
      Player& player = *services->players.Find(asker);
      if (isAsked) services->Admit(player);
      Wallet(player).Pay("coins", 1);
      services->random.Next();
      player.data.Set("prizes", player.data["prizes"].Text() + std::string(400'000, 'x'));
      return true;
    });
  };
  services->Change([&] {
    services->players.Find(asker)->data.Set("prizes", std::string(599'000, 'x'));
    return true;
  });
  draw();
  draw();
  EXPECT_THROW(draw(), Refusal);
  EXPECT_EQ(Coins(asker), 8);
  draw(/*isAsked=*/false);  // as after a match
  EXPECT_EQ(Coins(asker), 7);
}

TEST_F(PlayersTest, OperatorsEditPlayersWhileTheBackEndRuns) {
  const auto [player, token] = Create();
  const std::string id = player.id, other = Create().player.id;
  const auto above = [&] { return services->players.Index().CountAbove(kTrophyBoard, 400); };
  Edit(
      "UPDATE players SET document = json_remove(json_set(document, '$.balances', json('{\"coins\": 500, "
      "\"trophies\": 450}')), '$.since') WHERE id = '" +
      id + "'");
  EXPECT_EQ(Coins(id), 500);
  EXPECT_EQ(services->players.FindByToken(token)->data["since"].Text().size(), 20u)
      << "as who is older than it";
  EXPECT_EQ(above(), 1);
  EXPECT_THROW(Edit("UPDATE players SET document = '{\"balances\": oops'"), core::InvalidOperation);
  EXPECT_EQ(Coins(id), 500);

  {  // restoring a copy changes players without the trigger that reports edits
    Database copy(folder / "game.db", false);
    copy.Run("DROP TRIGGER player_edited");
    copy.Run("UPDATE players SET document = json_set(document, '$.balances.coins', 70) WHERE id = ?",
             {other});
  }
  EXPECT_EQ(Coins(other), 70);

  services.reset();  // operators may edit while the back end is stopped
  Edit("UPDATE players SET document = json_set(document, '$.balances.trophies', 3) WHERE id = '" + id + "'");
  Restart();
  EXPECT_EQ(Coins(id), 500);
  EXPECT_EQ(above(), 0);
  Edit("DELETE FROM players WHERE id = '" + id + "'");
  EXPECT_EQ(Find(id), nullptr);
  EXPECT_EQ(services->players.FindByToken(token), nullptr);
  EXPECT_EQ(Coins(other), 70);

  // An older release has stored the players' summaries, but no rankings within clubs. One summary is damaged.
  const std::string damaged = Create().player.id;
  Edit(
      "UPDATE players SET revision = 9, summary = '{\"clubId\": \"club\", \"balances\": {\"trophies\": 5}}'");
  Edit("UPDATE players SET revision = 9, summary = '{' WHERE id = '" + damaged + "'");
  Edit("INSERT INTO rankings VALUES ('club/former', 'somebody', 8)");
  Edit("PRAGMA user_version = 0");
  Restart();
  EXPECT_EQ(services->players.Index().PeopleOf("club").trophies, 5);
  EXPECT_EQ(services->players.Index().PeopleOf("former").count, 0);
}

TEST_F(PlayersTest, ADamagedRecordHarmsNobodyElse) {
  const std::string a = Create().player.id, b = Create().player.id;
  for (const std::string& id : {a, b})
    services->Change([&] {
      services->players.Find(id)->data.Set(
          "league", json::Object({{"leaderboardId", "gold"}, {"earnings", id == a ? 1 : 2}}));
      return true;
    });
  services.reset();
  Edit("UPDATE groups SET record = '{\"earn' WHERE player = '" + a + "'");
  Edit("UPDATE players SET summary = '{\"name' WHERE id = '" + b + "'");
  Restart();
  const logging::Capture log;
  const auto group = services->players.Index().Group("gold");
  EXPECT_EQ(group.size(), 1u);
  EXPECT_EQ(group.at(b)["earnings"], 2);
  EXPECT_TRUE(log.Contains(a));
  const json::Value name = services->players.Summary(b).value().data["name"];
  EXPECT_EQ(name, Find(b)->data["name"]);
}

TEST_F(PlayersTest, ErrorsNameTheDatabase) {
  const auto errorOf = [](const auto& act) -> std::string {
    try {
      act();
    } catch (const core::Error& error) {
      return error.what();
    }
    return "";
  };
  EXPECT_EQ(errorOf([&] { services->database.Run("SELECT * FROM nowhere"); }),
            "game.db: the database refuses: no such table: nowhere")
      << "players' games get this text, so it has no folder";
  const std::filesystem::path damaged = folder / "damaged.db";
  core::ReplaceFile(damaged, std::string(10'000, 'x'));
  EXPECT_EQ(errorOf([&] { Database(damaged, false); }),
            damaged.string() + ": the database refuses: file is not a database");
}

TEST_F(PlayersTest, OperatorsEditClubsWhileTheBackEndRuns) {
  const auto name = [&] { return services->Change([&] { return services->clubs.Find("club")["name"]; }); };
  const auto rename = [&](const char* name, bool fails) {
    services->Change([&] {
      services->clubs.Set("club", json::Object({{"name", name}}));
      services->clubs.Save();
      return fails ? throw Refusal("DOZ-400", "no") : true;
    });
  };
  rename("first", false);
  Edit("UPDATE clubs SET document = json_set(document, '$.name', 'edited')");
  EXPECT_EQ(name(), "edited");
  EXPECT_THROW(rename("refused", true), Refusal);
  Edit("UPDATE clubs SET document = json_set(document, '$.name', 'refused')");
  EXPECT_EQ(name(), "refused");
  rename("last", false);
  Edit("UPDATE clubs SET document = json_set(document, '$.name', 'edited')");
  EXPECT_EQ(name(), "edited");
}

// Runs the handbook's commands literally in a shell.
TEST_F(PlayersTest, TheHandbooksCommandsDoWhatItSays) {
  const std::string id = "fb312bdd-7425-40de-944b-e07fc1f90ae7";
  services->Change([&] {
    services->players.ImportFormer(id, json::Parse(R"({
      "name": "player1234", "balances": {"coins": 7, "trophies": 40},
      "inventory": {"characters": {"maya": {"trophies": 40}}},
      "matchHistory": [{"createdAt": "2026-01-01T00:00:00Z",
                        "winnerTeam": [{"publicId": "fb312bdd-7425-40de-944b-e07fc1f90ae7", "reward": {"softCurrency": 5}}],
                        "loserTeam": [{"publicId": "bot"}]}]})"));
    return true;
  });
  const auto [phone, token] = Create();
  const auto [leaver, leaversToken] = Create();
  const std::string phoneId = phone.id, leaverId = leaver.id;
  const std::string handbook = core::ReadFile("docs/operating.md").value();
  std::vector<std::string> blocks;
  for (size_t at = 0; (at = handbook.find("```sh\n", at)) != handbook.npos;) {
    const size_t begin = at + 6;
    at = handbook.find("```", begin);
    std::string block = handbook.substr(begin, at - begin);
    for (const auto& [sample, real] :
         {std::pair{"<id>", id}, {"<champion>", "maya"}, {"<old id>", id}, {"<new id>", phoneId}})
      block = core::Replace(block, sample, real);
    blocks.push_back(block);
    at += 3;
  }
  std::filesystem::create_directories(folder / "data");
  std::filesystem::create_directory_symlink(folder, folder / "data/backend");
  const auto run = [&](const std::string& commands) {
    const std::unique_ptr<FILE, int (*)(FILE*)> shell(
        popen(("exec 2>&1; cd " + folder.string() + "\n" + commands).c_str(), "r"), pclose);
    std::string printed;
    for (int c; (c = fgetc(shell.get())) != EOF;) printed += static_cast<char>(c);
    return printed;
  };
  int changes = 0;
  for (const std::string& block : blocks)
    for (const std::string_view line : core::Split(block, '\n')) {
      if (!line.starts_with("sqlite3 data/") || line.find("VACUUM") != line.npos) continue;
      const std::string printed = run(std::string(line));
      if (line.find("UPDATE") == line.npos) {
        EXPECT_TRUE(printed.starts_with(id)) << line;
      } else {
        EXPECT_EQ(printed, "1\n") << line;
        ++changes;
      }
    }
  EXPECT_EQ(changes, 6);
  EXPECT_THROW(RequireNotBanned(*Find(id), *services), Refusal);
  EXPECT_EQ(Find(id)->data["compensations"]["sorry"]["hardCurrency"], 5);
  EXPECT_EQ(Find(id)->data["balances"]["trophies"], 30) << "all were taken, then 30 given back";
  EXPECT_EQ(Find(id)->data["inventory"]["characters"]["maya"]["trophies"], 30);
  EXPECT_EQ(services->players.FindByToken(token), Find(id));
  const auto isAbout = [&](const char* word) {
    return *std::ranges::find_if(blocks, [&](const std::string& b) { return b.find(word) != b.npos; });
  };
  EXPECT_EQ(run(isAbout("phone.id")), "0\n") << "the phone is in already";
  // When an operator has marked a player as deleted, the back end does the rest.
  EXPECT_EQ(services->players.TakeMarkedAsDeleted(), std::set{phoneId});
  services->Change([&] {
    DeleteAccount(*services, *services->players.Find(phoneId));
    return true;
  });
  EXPECT_EQ(services->players.FindByToken(token), Find(id)) << "the phone stays in";

  const auto openTo = [&](const std::string& old, const std::string& phoneOf) {
    const std::string command =
        core::Replace(isAbout("phone.id"), "players.id = '" + id, "players.id = '" + old);
    return run(core::Replace(command, "phone.id = '" + phoneId, "phone.id = '" + phoneOf));
  };
  EXPECT_EQ(openTo(leaverId, id), "0\n") << "several phones share this account";

  const std::string rude = R"({"id":"m1","message":"hate"})", kind = R"({"id":"m2","message":"it's fine"})";
  for (const std::string& message : {rude, kind})  // each ChatHistory writes its file when destroyed
    ChatHistory(folder / "chat/history", services->clock).Remember("club", message);
  EXPECT_EQ(run(core::Replace(isAbout("chat/history"), "<word>", "m1")), "");
  const json::Value chat = ChatHistory(folder / "chat/history", services->clock).Of("club");
  EXPECT_EQ(chat.Size(), 1u);
  EXPECT_EQ(chat[0]["payload"], kind);

  // A backup is put back, although a player has joined and another has deleted their account since.
  const auto [owner, lostToken] = Create();
  const std::string ownerId = owner.id;
  EXPECT_EQ(run(isAbout("copy.new")), "");
  const std::string newPhone = services->Change([&] {
    Player& player = *services->players.Find(id);
    Wallet(player).Add("coins", 1);
    player.data.Remove("ban");
    const std::string offered = services->players.OfferToken(player);
    services->players.AcceptOfferedToken(player);
    return offered;
  });
  const std::string newcomer = Create().player.id;
  services->Change([&] {
    Player& player = *services->players.Find(leaverId);
    player.data.Set("deletedAt", 1);
    services->players.ForgetTokens(player);
    return true;
  });
  EXPECT_EQ(openTo(leaverId, newcomer), "0\n") << "a deleted account stays closed";

  // Somebody else has the owner's old phone. For this case the handbook names another value for the command.
  const auto [latest, latestToken] = Create();
  const std::string latestId = latest.id;
  std::string command = isAbout("phone.id");
  const size_t usual = command.find("json_set("), end = command.find(" FROM players AS phone"),
               other = handbook.find("json_remove(json_set(players.document, '$.tokenHash'");
  command.replace(usual, end - usual, handbook.substr(other, handbook.find('`', other) - other));
  command = core::Replace(core::Replace(command, id, ownerId), phoneId, latestId);
  EXPECT_EQ(run(command), "1\n");
  services->Change([&] {
    DeleteAccount(*services, *services->players.Find(latestId));
    return true;
  });
  const auto expectOnlyTheNewPhone = [&, &lost = lostToken, &token = latestToken] {
    EXPECT_EQ(services->players.FindByToken(lost), nullptr);
    EXPECT_EQ(services->players.FindByToken(token), Find(ownerId));
  };
  expectOnlyTheNewPhone();
  services.reset();
  EXPECT_EQ(run(isAbout("cp copy.db")), "delete\n");  // printed by the command that sets the journal's mode
  EXPECT_EQ(run(isAbout("old.goods")), "");
  Restart();
  EXPECT_EQ(Coins(id), 7);
  EXPECT_EQ(services->players.FindByToken(newPhone), Find(id));
  EXPECT_NO_THROW(RequireNotBanned(*Find(id), *services));
  EXPECT_NE(Find(newcomer), nullptr);
  EXPECT_FALSE(services->players.Index().Has(kTrophyBoard, leaverId));
  EXPECT_EQ(services->players.FindByToken(leaversToken), nullptr);
  EXPECT_TRUE(services->players.BelongedToDeletedAccount(leaversToken));
  expectOnlyTheNewPhone();

  // The database is lost, or damaged.
  for (const char* const left : {"", "no database"}) {
    services.reset();
    if (*left)
      core::ReplaceFile(folder / "game.db", left);
    else
      std::filesystem::remove(folder / "game.db");
    run(isAbout("mkdir -p broken"));
    Restart();
    EXPECT_EQ(Coins(id), 7);
    EXPECT_EQ(Find(newcomer), nullptr);
  }
}

TEST_F(PlayersTest, AGiftThatComesLaterReachesFormerPlayersToo) {
  const auto offer = [&](const char* gifts) {
    json::Value newPlayer = json::ParseFile(core::Folders::Content() / "metagame/new_player.json");
    newPlayer.Set("compensations", json::Parse(gifts));
    core::ReplaceFile(folder / "content/new_player.json", json::Write(newPlayer));
  };
  offer(R"({"first": {"softCurrency": 1}})");
  Restart();
  const std::string id = Create().player.id;
  const char* const two = R"({"first": {"softCurrency": 9}, "second": {"softCurrency": 2}})";
  offer(two);  // the first one had a mistake
  Restart();
  EXPECT_EQ(Find(id)->data["compensations"], json::Parse(two));

  offer(R"({"third": {"softCurrency": 3}})");  // while the back end has the player in memory
  EXPECT_TRUE(core::testing::Until([&] { return Find(id)->data["compensations"].Contains("third"); }));
  EXPECT_EQ(Find(id)->data["compensations"].Size(), 3u);
}

TEST_F(PlayersTest, FilesFromBeforeTheDatabaseAreTakenOver) {
  services.reset();
  std::filesystem::remove(folder / "game.db");
  const auto write = [&](const char* file, const char* text) {
    std::filesystem::create_directories((folder / file).parent_path());
    core::ReplaceFile(folder / file, text);
  };
  write("players/ann.json", R"({"tokenHash": "a", "accounts": {"facebook": "7"}, "balances": {"coins": 7}})");
  write("players/ben.json", "{oops");
  write("clubs/club.json", R"({"name": "Aces"})");
  logging::Capture log;
  Restart();
  EXPECT_TRUE(log.Contains("ben.json"));
  EXPECT_EQ(services->players.FindLinked("facebook", "7"), Find("ann"));
  EXPECT_EQ(Coins("ann"), 7);
  EXPECT_EQ(services->clubs.Find("club")["name"], "Aces");
  EXPECT_TRUE(std::filesystem::exists(folder / "players.old/ann.json"));
  EXPECT_FALSE(std::filesystem::exists(folder / "clubs"));

  services->Change([&] { return Wallet(*services->players.Find("ann")).Add("coins", 1); });
  write("players/ben.json", R"({"balances": {"coins": 3}})");
  // As if the folder of an earlier version had been put back.
  write("players/ann.json", R"({"balances": {"coins": 0}})");
  Restart();
  EXPECT_EQ(Coins("ben"), 3);
  EXPECT_EQ(Coins("ann"), 8);
  EXPECT_FALSE(std::filesystem::exists(folder / "players"));
}

TEST_F(PlayersTest, RankingsKnowThePlaceOfEachPlayer) {
  std::vector<PlayerIndex::Place> places;
  services->Change([&] {
    for (const int64_t trophies : {0, 99, 100, 100, 150, 199, 200, 4000}) {
      Player& player = services->players.Create().player;
      player.data.Set("balances", json::Object({{"trophies", trophies}}));
      places.push_back({trophies, player.id});
    }
    return true;
  });
  std::ranges::sort(places, std::greater());
  const PlayerIndex& index = services->players.Index();
  EXPECT_EQ(index.After(kTrophyBoard, {INT64_MAX, ""}, 100), places);
  for (size_t i = 0; i < places.size(); ++i) {
    EXPECT_EQ(index.CountBefore(kTrophyBoard, places[i]), int64_t(i));
    const std::vector around(places.begin() + std::max<int64_t>(int64_t(i) - 1, 0),
                             places.begin() + std::min(i + 2, places.size()));
    auto found = index.Before(kTrophyBoard, places[i], 1);
    found.push_back(places[i]);
    std::ranges::copy(index.After(kTrophyBoard, places[i], 1), std::back_inserter(found));
    EXPECT_EQ(found, around);
  }
  services->Change([&] { return Wallet(*services->players.Find(places[0].id)).Add("trophies", -3950); });
  EXPECT_EQ(index.CountAbove(kTrophyBoard, 50), 6);
  EXPECT_EQ(index.Total(kTrophyBoard), 898);
  // Hundreds without players are deleted. Otherwise players could fill the database by changing their points.
  int64_t hundreds = 0;
  services->database.Run("SELECT count(*) FROM crowds", {}, [&](const auto& row) { hundreds = row.Int(0); });
  EXPECT_EQ(hundreds, 3);
}

}  // namespace backend
