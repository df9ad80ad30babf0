#include "backend/documents.h"

#include <future>

#include "backend/backend.h"
#include "backend/events/season_track.h"
#include "backend/http/web_client.h"
#include "backend/inventory.h"
#include "backend/player_client.h"
#include "backend/services.h"
#include "backend/wallet.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "metagame/model/events/wheel_prize.h"
#include "metagame/model/metagame_config_collection.h"
#include "platform/api/player_headers.h"

namespace backend {
namespace {

// Operators save documents while players are connected.
class DocumentsTest : public ::testing::Test {
 protected:
  DocumentsTest() {
    std::filesystem::remove_all(_folder);
    std::filesystem::create_directories(_folder);
    std::filesystem::copy(core::Folders::Content() / "metagame", _folder / "metagame");
    Start();
  }

  void Start() {
    _backend.reset();
    _backend = std::make_unique<Backend>(Options{.data = _folder, .content = _folder / "metagame"});
  }
  Services& GetServices() { return _backend->GetServices(); }

  void Save(const std::string& name, const std::function<void(json::Value& document)>& change) {
    const auto file = _folder / "metagame" / (name + ".json");
    json::Value document = json::ParseFile(file);
    change(document);
    core::ReplaceFile(file, json::Write(document));
  }
  // Sets the price of a name change.
  void SavePrice(int32_t gems) {
    Save("packs", [&](json::Value& packs) {
      packs.Set("nameChange", json::Object({{"freeQuantity", 1}, {"hardCurrency", gems}}));
    });
  }
  int64_t PriceFor(PlayerClient& client) {
    const auto gems = [&] { return Wallet(*GetServices().players.Find(client.id)).Balance("hardCurrency"); };
    json::Value& player = GetServices().players.Find(client.id)->data;
    player.Set("balances", json::Object({{"hardCurrency", 10'000}}));
    player.Set("changeNameCount", 1);  // the first change is free
    const json::Value answer =
        client.Ask("metagame.playerHandler.changeName", json::Object({{"name", "Ann"}}));
    EXPECT_EQ(answer["code"].Text(), "DOZ-200");
    return 10'000 - gems();
  }
  // Logs in again as a game that has loaded these documents, or none if empty. Returns the version that it
  // plays with.
  static std::string LogIn(PlayerClient& client, const std::string& documents) {
    json::Value wish = json::Object({{"accessToken", client.accessToken}});
    if (!documents.empty()) wish.Set("documents", documents);
    return client.Ask("metagame.playerHandler.authenticate", wish)["payload"]["documents"].Text();
  }

  const std::filesystem::path _folder = core::Folders::Data() / "documents_test";
  std::unique_ptr<Backend> _backend;
};

TEST_F(DocumentsTest, PlayersPayTheLoadedPricesUntilTheirGameRestarts) {
  SavePrice(120);
  PlayerClient early(_backend->Port());
  const std::string loaded = LogIn(early, "");
  for (const int32_t price : {150, 180, 200}) {
    SavePrice(price);
    EXPECT_EQ(PriceFor(early), 120);
  }
  PlayerClient late(_backend->Port());
  EXPECT_EQ(PriceFor(late), 200);
  EXPECT_EQ(PriceFor(early), 120);

  // Games log in again after a lost connection, on phones perhaps much later.
  EXPECT_EQ(LogIn(early, loaded), loaded);
  EXPECT_EQ(PriceFor(early), 120);
  const std::string newest = LogIn(early, "");  // the game has restarted
  EXPECT_EQ(PriceFor(early), 200);
  GetServices().documents.Forget(GetServices().clock.Steady() + 1800);
  EXPECT_EQ(LogIn(early, loaded), loaded);
  EXPECT_EQ(LogIn(early, ""), newest);
  GetServices().documents.Forget(GetServices().clock.Steady() + 7200);
  EXPECT_EQ(LogIn(early, loaded), newest);
  EXPECT_EQ(PriceFor(early), 200);

  // Only content counts: a file that an editor has formatted anew is still the same version.
  const auto file = _folder / "metagame" / "tours.json";
  core::ReplaceFile(file, json::Write(json::ParseFile(file), 4));
  Start();
  PlayerClient next(_backend->Port());
  EXPECT_EQ(LogIn(next, newest), newest);
}

// Otherwise a changed game could ask for the documents with the wrong price for ever.
TEST_F(DocumentsTest, NobodyGetsAReplacedPriceADayLater) {
  SavePrice(1);
  PlayerClient honest(_backend->Port()), late(_backend->Port());
  const std::string wrong = LogIn(honest, "");
  SavePrice(80);
  EXPECT_EQ(LogIn(late, wrong), wrong);
  Documents& documents = GetServices().documents;
  documents.Forget(GetServices().clock.Steady());
  GetServices().clock.Move(86'400);
  documents.Forget(GetServices().clock.Steady());
  EXPECT_NE(LogIn(late, wrong), wrong);
  EXPECT_EQ(PriceFor(late), 80);
  EXPECT_EQ(PriceFor(honest), 1) << "players pay what they see";

  SavePrice(1);  // the newest again
  EXPECT_EQ(LogIn(late, wrong), wrong);
  documents.Forget(GetServices().clock.Steady());
  SavePrice(90);
  EXPECT_EQ(LogIn(late, wrong), wrong);
}

// What is computed from a version's documents is shared by all players with that version.
TEST_F(DocumentsTest, EachGameSeesTheSeasonOfItsOwnDocuments) {
  const auto save = [&](int32_t score) {
    Save("season", [&](json::Value& season) { season.Set("extraScoreToReach", score); });
  };
  const auto scoreIn = [](const json::Value& season) {
    return season["rewardsTrack"]["milestones"]["extra"][size_t{0}]["scoreToReach"].Int();
  };
  const auto ask = [&](PlayerClient& client) {
    return scoreIn(client.Ask("metagame.seasonHandler.getSeasons")["payload"]["currentSeason"]);
  };
  save(300);
  PlayerClient early(_backend->Port());
  EXPECT_EQ(ask(early), 300);
  save(400);
  PlayerClient late(_backend->Port());
  EXPECT_EQ(ask(late), 400);
  EXPECT_EQ(ask(early), 300);

  GetServices().Change([&] {
    json::Value season = GetServices().documents.Content("season");
    season.Set("extraScoreToReach", 500);
    const Documents::Reading with(GetServices().documents, json::Object({{"season", season}}));
    EXPECT_EQ(scoreIn(SeasonTrack(*GetServices().players.Find(late.id), GetServices()).Answer()), 500);
    return true;
  });
  EXPECT_EQ(ask(late), 400);
}

TEST_F(DocumentsTest, DocumentsThatMatchesDependOnChangeOnlyWithARestart) {
  const auto fee = [&] {
    GetServices().Change([] { return true; });
    return GetServices().documents.Configs().TourConfig->GetTourById("Tour2").EntryFee;
  };
  const int32_t before = fee();
  logging::Capture log;
  SavePrice(120);
  Save("tours", [&](json::Value& tours) {
    json::Value changed = json::Array();
    for (json::Value tour : tours["tours"].Items()) {
      if (tour["id"] == json::Value("Tour2"))
        tour.Set("registrationFee", json::Object({{"value", before + 5}}));
      changed.Add(tour);
    }
    tours.Set("tours", changed);
  });
  EXPECT_EQ(fee(), before);
  EXPECT_TRUE(log.Contains(R"("documents":"tours")"));
  PlayerClient client(_backend->Port());
  EXPECT_EQ(PriceFor(client), 120) << "the other documents don't wait";

  // Both opponents and the match server need the same cards, so documents about matches wait for a restart.
  // Documents that refer to one of them have to wait, too.
  Save("boosters", [&](json::Value& boosters) {
    const json::Value known = boosters.Members()[0].value;
    boosters.Set("new_drink", known);
  });
  Save("economy", [&](json::Value& economy) {
    economy.Set("metadata", json::Object({{"boosters", "new_drink"}}));
  });
  SavePrice(150);
  PlayerClient other(_backend->Port());
  EXPECT_EQ(PriceFor(other), 150);
  EXPECT_TRUE(log.Contains(R"("documents":"boosters, economy, tours")"));
  EXPECT_FALSE(log.Contains(R"("level":"Error")"));

  Start();
  EXPECT_EQ(fee(), before + 5);
  PlayerClient next(_backend->Port());
  EXPECT_EQ(PriceFor(next), 150);
}

TEST_F(DocumentsTest, ABackEndThatRanStartsAgainWhateverHasBeenSavedSince) {
  SavePrice(120);
  Start();
  _backend->Update();
  const std::pair<const char*, const char*> mistakes[] = {
      {"packs", "{"}, {"packs", R"({"nameChange": {"hardCurrency": -5}})"}, {"season", "{}"}};
  for (const auto& [name, content] : mistakes) {
    const auto file = _folder / "metagame" / (std::string(name) + ".json");
    const std::string sound = core::ReadFile(file).value();
    core::ReplaceFile(file, content);
    logging::Capture log;
    Start();
    EXPECT_TRUE(log.Contains("The documents have a mistake")) << content;
    PlayerClient client(_backend->Port());
    EXPECT_EQ(PriceFor(client), 120);
    core::ReplaceFile(file, sound);
  }
  SavePrice(150);
  PlayerClient client(_backend->Port());
  EXPECT_EQ(PriceFor(client), 150);
}

// Players who own something that the documents no longer list couldn't play any more.
TEST_F(DocumentsTest, NothingThatPlayersMayOwnDisappears) {
  const auto save = [&](const char* drink, bool isThere) {
    Save("boosters", [&](json::Value& boosters) {
      const json::Value known = boosters.Members()[0].value;
      isThere ? boosters.Set(drink, known) : void(boosters.Remove(drink));
    });
  };
  const auto look = [&] {
    GetServices().Change([] { return true; });
    GetServices().documents.Keep();
  };
  const auto hasDrink = [&] { return GetServices().documents.Content("boosters").Contains("drink"); };
  save("drink", true);
  Start();
  look();
  save("drink", false);
  {
    logging::Capture log;
    look();
    EXPECT_TRUE(log.Contains("boosters: there is no drink any more"));
    SavePrice(120);
    look();
    EXPECT_TRUE(log.Contains(R"("documents":"boosters, packs")"));
  }
  Start();
  EXPECT_TRUE(hasDrink());

  save("drink", true);
  look();
  save("not in use yet", true);
  look();
  save("not in use yet", false);
  look();
  logging::Capture log;
  Start();
  EXPECT_TRUE(hasDrink());
  EXPECT_FALSE(log.Contains(R"("level":"Error")"));
}

// A later release may find mistakes that an earlier one didn't.
TEST_F(DocumentsTest, KeptDocumentsStayInUseEvenIfThisReleaseFindsMistakes) {
  SavePrice(120);
  Start();
  _backend->Update();
  const auto file = _folder / "documents.json";
  json::Value kept = json::ParseFile(file), packs = kept["packs"], content = packs["content"];
  content.Set("nameChagne", 1);
  packs.Set("content", content);
  kept.Set("packs", packs);
  kept.Remove("wheel");  // as an earlier release would write it, before there was a wheel
  core::ReplaceFile(file, json::Write(kept));
  Save("packs", [](json::Value& packs) { packs.Set("nameChagne", 1); });
  SavePrice(150);
  logging::Capture log;
  Start();
  EXPECT_TRUE(log.Contains("packs/nameChagne: there is no such member"));
  EXPECT_TRUE(log.Contains(R"("documents":"packs")"));
  PlayerClient client(_backend->Port());
  EXPECT_EQ(PriceFor(client), 120);
}

// The documents may be the reason, but so may a second restart or a power failure.
TEST_F(DocumentsTest, DocumentsHoldUnlessTheBackEndEndsTwiceWhileItChecksThem) {
  SavePrice(120);
  Start();
  _backend->Update();
  SavePrice(150);
  const auto note = _folder / "documents_being_checked.json", left = _folder / "left.json";
  const auto endDuringCheck = [&] {
    Documents(_folder / "metagame", {}, _folder / "documents.json").CheckOnce([&] {
      std::filesystem::copy(note, left);
    });
    std::filesystem::rename(left, note);
    Save("packs", [](json::Value&) {});  // otherwise this process wouldn't check the same documents again
  };
  const auto price = [&] {
    return GetServices().documents.Content("packs")["nameChange"]["hardCurrency"].Int();
  };
  endDuringCheck();
  Start();
  EXPECT_EQ(price(), 150);

  SavePrice(170);
  endDuringCheck();
  endDuringCheck();
  logging::Capture log;
  Start();
  EXPECT_EQ(price(), 120);
  EXPECT_TRUE(log.Contains("the back end ended twice while it checked them"));
  SavePrice(180);
  GetServices().Change([] { return true; });  // checks the documents again
  EXPECT_EQ(price(), 180);
  EXPECT_FALSE(std::filesystem::exists(note));
}

// Players would pay and get nothing until the restart.
TEST_F(DocumentsTest, NoPopupSellsWhatWaitsForARestart) {
  std::filesystem::copy(core::Folders::Content() / "popups", _folder / "popups",
                        std::filesystem::copy_options::recursive);
  Start();
  Save("boosters", [](json::Value& boosters) {
    const json::Value known = boosters.Members()[0].value;
    boosters.Set("new_drink", known);
  });
  Save("store", [](json::Value& store) {
    json::Value packs = store["popupPacks"];
    packs.Add(json::Parse(R"({"packInfo": {"packId": "drink", "reward": {"boosters": {"new_drink": 1}},
                              "buyInfo": {"productSku": "com.orvaneworks.courtfall.rush100"}}})"));
    store.Set("popupPacks", packs);
  });
  std::filesystem::copy(_folder / "popups" / "welcome", _folder / "popups" / "drink");
  core::ReplaceFile(_folder / "popups" / "drink" / "popup.json",
                    R"({"offers": [{"id": "drink", "sku": "com.orvaneworks.courtfall.rush100"}]})");
  const auto shown = [&] {
    PlayerClient client(_backend->Port());
    const std::string path = "/api/v1/games/4/popups?ids=drink&ids=welcome&language=en";
    auto answer = std::async(std::launch::async, [&, port = _backend->PlatformPort()] {
      return testing::WebClient(port).Get(path, {{platform::PlayerTokenHeader, client.accessToken}}).body;
    });
    EXPECT_TRUE(Until([&] { return answer.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }));
    return json::Parse(answer.get())["popups"].Size();
  };
  EXPECT_EQ(shown(), 1);
  Start();
  EXPECT_EQ(shown(), 2);
}

// Orders may come late, because the game ended or the connection was lost.
TEST_F(DocumentsTest, APaidOrderBringsWhatWasShownWheneverItComes) {
  PlayerClient client(_backend->Port());
  LogIn(client, "");
  const std::string shown =
      client.Ask("metagame.gemStoreHandler.getPlayerStore")["payload"]["documents"].Text();
  // First the pack gets more gems. Then it is removed, and the wheel's product is replaced.
  const auto sell = [&](int32_t gems) {
    Save("store", [&](json::Value& store) {
      json::Value packs = json::Array();
      for (json::Value pack : store["gemPacks"].Items()) {
        json::Value info = pack["packInfo"];
        if (info["packId"] == json::Value("gems500")) {
          if (gems == 0) continue;
          info.Set("reward", json::Object({{"hardCurrency", gems}}));
          pack.Set("packInfo", info);
        }
        packs.Add(pack);
      }
      store.Set("gemPacks", packs);
    });
    Start();
    GetServices().Change([] { return true; });
  };
  sell(640);
  Save("wheel", [](json::Value& wheel) {
    json::Value premium = wheel["premium"];
    premium.Set("productSku", "com.orvaneworks.courtfall.gems80");
    premium.Set("wedges", json::Parse(R"([{"category": "coins", "quantity": 1, "weight": 1}])"));
    wheel.Set("premium", premium);
  });
  sell(0);

  PlayerClient payer(_backend->Port());
  int32_t orders = 0;
  const auto claim = [&](const std::string& documents, const std::string& sku, const std::string& pack,
                         const std::string& type = "", bool isRepeated = false) {
    const auto gems = [&] { return Wallet(*GetServices().players.Find(payer.id)).Balance("hardCurrency"); };
    const int64_t before = gems();
    const json::Value answer =
        payer.Ask("metagame.gemStoreHandler.claimOrder",
                  json::Object({{"transactionId", std::to_string(orders += !isRepeated)},
                                {"sku", "com.orvaneworks.courtfall." + sku},
                                {"packId", pack},
                                {"packType", type},
                                {"documents", documents}}));
    return answer["code"].Text() + " " + std::to_string(gems() - before);
  };
  EXPECT_EQ(claim(shown, "gems500", "gems500"), "DOZ-200 500");
  EXPECT_EQ(claim(shown, "gems500", "gems500", "", true), "DOZ-427 0");
  EXPECT_EQ(claim("", "gems500", "gems500"), "DOZ-200 640") << "the latest in which it was sold";
  EXPECT_EQ(claim("nobody's", "gems80", "gems80"), "DOZ-200 80");
  EXPECT_EQ(claim(shown, "gems80", "gems500"), "DOZ-404 0") << "that was never on sale";
  const std::string tickets[] = {"7ad0bd4c-9b6f-4a3f-8d0e-2d1f6a1c9b11",
                                 "7ad0bd4c-9b6f-4a3f-8d0e-2d1f6a1c9b12"};
  const auto buy = [&](const std::string& ticket) {
    return claim(shown, "wheel", "", metagame::WheelTicketOrder{"daily-premium", ticket, ""}.ToPackType());
  };
  EXPECT_EQ(buy(tickets[0]), "DOZ-200 0");
  GetServices().database.Run(  // rows of earlier versions don't contain the wheel's prizes
      "UPDATE goods SET content = json_set(content, '$.wheel', json_extract(content, '$.wheel.productSku'))");
  EXPECT_EQ(buy(tickets[1]), "DOZ-200 0");
  for (const std::string& ticket : tickets) {
    const json::Value spin = payer.Ask(
        "metagame.wheelHandler.spinWheel",
        json::Object({{"groupedWheelID", "daily"}, {"wheelID", "daily-premium"}, {"ticketID", ticket}}));
    const bool isSmallPrize = spin["payload"]["rewardedWedge"]["Reward"]["Quantity"] == json::Value(1) &&
                              spin["payload"]["rewardedWedge"]["Reward"]["Category"] == "coins";
    EXPECT_EQ(isSmallPrize, ticket == tickets[1]) << json::Write(spin);
  }
}

}  // namespace
}  // namespace backend
