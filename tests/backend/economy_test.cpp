#include "backend/bags.h"
#include "backend/events/daily_quests.h"
#include "backend/events/season_track.h"
#include "backend/handlers/handlers.h"
#include "backend/inventory.h"
#include "backend/matches/match_results.h"
#include "backend/wallet.h"
#include "engine/core/folders.h"
#include "protos/match_ended.pb.h"

namespace backend {
namespace {

constexpr int64_t kHour = 3600;
constexpr const char* kWildShard = "bd6b35f0-e318-4458-8ced-f1c1d8ab116f";

// A player who wins half of the matches, opens every bag, claims everything and spends no money. Cards in use
// are improved as soon as possible, but the entry fees of three matches are kept.
class Career {
 public:
  explicit Career(Services& services) : _services(services) {
    AddBagHandler(_routes, services);
    AddSeasonHandler(_routes, services);
    AddTrophyRoadHandler(_routes, services);
    services.Change([&] {
      Player& player = services.players.Create().player;
      _id = player.id;
      // The lesson about upgrading cards is done. Until then, each win would bring the lesson's bag.
      player.data.Set("tutorials",
                      json::Object({{"v2_metagame_upgrade_tutorial", json::Object({{"step", 2}})}}));
      return true;
    });
  }

  void PlayDay() {
    improvedToday = false;
    for (const auto& [hours, games] : {std::pair{8, 1}, {5, 1}, {5, 2}, {6, 1}}) {
      _services.clock.Move(hours * kHour);
      _services.Change([&] {
        _player = _services.players.Find(_id);
        for (int i = 0; i < games; ++i) PlayMatch();
        OpenBags();
        Claim();
        while (Improve()) improvedToday = true;
        return true;
      });
    }
  }

  int32_t CopiesOf(std::string_view booster) const {
    const Inventory inventory(*_services.players.Find(_id), _services);
    const auto held = inventory.boosters.find(booster);
    return held == inventory.boosters.end() ? 0 : held->second.Quantity;
  }
  bool improvedToday = false;
  int32_t matches = 0, withoutFee = 0;

 private:
  int64_t Coins() const { return Wallet(*_player).Balance("softCurrency"); }
  json::Value Ask(const std::string& route, json::Value wish = json::Object()) {
    Session session;
    return (*_routes.Find("metagame." + route))({session, _player, Parameters(std::move(wish))});
  }
  static void UntilRefused(const std::function<void()>& ask) try {
    while (true) ask();
  } catch (const Refusal&) {
  }

  void PlayMatch() {
    const metagame::MetagameConfigCollection& configs = _services.documents.Configs();
    const metagame::TourConfig& highest = Wallet(*_player).HighestTour(_services);
    // Otherwise the best tour that the player can afford. The first tour is always open: players with too few
    // coins pay what they have.
    const metagame::TourConfig* tour = &highest;
    for (const metagame::TourConfig& each : configs.TourConfig->GetTours(true))
      if (!each.IsPractice && each <= highest &&
          (each.EntryFee <= Coins() || configs.TourConfig->IsPracticeTour(each.TourId)))
        tour = &each;
    withoutFee += tour != &highest;

    const bool wins = ++matches % 2 == 0;
    protos::MatchEndedArg match;
    match.set_matchid(std::to_string(matches));
    match.set_winnerpoints(configs.MatchesConfig->GetPointsToWinMatch("normalMatch", tour->TourId));
    match.set_loserpoints(_services.random.Next() % match.winnerpoints());
    protos::MatchEndedTeamPlayer &own = wins ? *match.add_winnerteam() : *match.add_loserteam(),
                                 &bot = wins ? *match.add_loserteam() : *match.add_winnerteam();
    own.set_publicid(_id);
    own.mutable_stats()->set_forehandwinner(wins ? match.winnerpoints() : match.loserpoints());
    bot.set_botskill("easy");
    for (auto* player : {&own, &bot}) player->set_tourid(tour->TourId);
    RecordMatch(_services, match);
  }

  void OpenBags() {
    using enum metagame::MetagameBagState;
    const auto open = [&](const char* route, json::Value wish = json::Object()) {
      const json::Value bag = Ask(std::string("chestHandler.") + route, std::move(wish));
      Ask("chestHandler.applyOpeningChestRewards", json::Object({{"openingChestId", bag["openingChestId"]}}));
    };
    if (const auto bag = BagPlaces(*_player, _services.clock).Find(BAG_COLLECT))
      open("openMatchChest", json::Object({{"position", bag->BagIndex}}));
    while (!BagList(*_player, "pendingChests").empty()) open("openPendingChest");
    for (const char* recurring : {"openFreeChest", "openVictoryChest"})
      UntilRefused([&] { open(recurring); });
    const BagPlaces places(*_player, _services.clock);
    if (const auto next = places.Find(BAG_READY_TO_OPEN); next && !places.Find(BAG_OPENING))
      Ask("chestHandler.startUnlockingMatchChest", json::Object({{"position", next->BagIndex}}));
  }

  void Claim() {
    const json::Value quests = DailyQuests(*_player, _services).Answer();
    for (const char* list : {"activeQuests", "seasonalQuests", "unclaimedExpiredQuests"})
      for (const json::Value& quest : quests[list].Items())
        if (quest["class"] != "seasonalPremium" && quest["score"] == quest["targetScore"])
          UntilRefused([&] { Ask("questsHandler.claimQuest", json::Object({{"questId", quest["id"]}})); });
    const std::string season = SeasonTrack(*_player, _services).Id();
    UntilRefused([&] {
      Ask("seasonHandler.claimNextMilestone", json::Object({{"instanceId", season}, {"track", "free"}}));
    });
    const json::Value road = _services.documents.Content("trophy_road");
    for (const json::Value& marker : road["markers"].Items())
      if (const Wallet wallet(*_player); marker["trophyCount"].Int() <= wallet.Balance("maxTrophies") &&
                                         !wallet.HasClaimed("trophyRoad/" + marker["UID"].Text()))
        Ask("trophyRoadHandler.claimMarker", json::Object({{"id", marker["UID"]}}));
  }

  // Improves the cheapest affordable card, first among the best cards of each type, then among the others.
  bool Improve() {
    const metagame::ItemConfigCollection& cards = *_services.documents.Configs().ItemsConfig;
    Inventory inventory(*_player, _services);
    Wallet wallet(*_player);
    const int64_t budget = Coins() - 3 * wallet.HighestTour(_services).EntryFee;
    const auto infoOf = [&](const metagame::PlayerItemInfo& card) -> const metagame::MetagameItemInfo& {
      return cards.GetItemConfig(card.ItemId).MetagameInfo;
    };
    std::map<metagame::ItemType, int32_t> best;
    for (const auto& [id, card] : inventory.items)
      best[infoOf(card).Type] = std::max(best[infoOf(card).Type], infoOf(card).BaseLevel + card.Level);
    metagame::PlayerItemInfo* next = nullptr;
    std::pair<bool, int32_t> rank;
    for (auto& [id, card] : inventory.items) {
      const metagame::MetagameItemInfo& info = infoOf(card);
      if (info.Type == metagame::ItemType::STRING || cards.IsSecondary(id) ||
          !info.IsUpgradeAvailable(card.Level, card.CopiesOwned))
        continue;
      const std::pair its(info.BaseLevel + card.Level < best[info.Type],
                          info.GetMetagameItemUpgradeInfo(card.Level).SoftCurrencyCost);
      if (its.second > budget || (next && its >= rank)) continue;
      rank = its;
      next = &card;
    }
    if (!next) return false;
    next->CopiesOwned -= infoOf(*next).GetMetagameItemUpgradeInfo(next->Level).Quantity;
    ++next->Level;
    inventory.Save();
    wallet.Pay("softCurrency", rank.second);
    DailyQuests(*_player, _services).Count({{"UpgradeItems"}});
    return true;
  }

  Services& _services;
  Routes _routes;
  std::string _id;
  Player* _player = nullptr;  // set during a change
};

}  // namespace

// The documents together must still give players a reason to play in the third month.
TEST(Economy, APlayerWithFiveMatchesADayKeepsImproving) {
  const std::filesystem::path folder = core::Folders::Data() / "economy_test";
  std::filesystem::remove_all(folder);
  Services services(folder, core::Folders::Content() / "metagame", "test");
  services.random.Seed(1);
  constexpr int64_t monday = 1'801'440'000;  // the start of a season
  services.clock.Move(monday - services.clock.Now());
  Career career(services);
  int32_t idleDays = 0;  // days without an improved card, in the third month
  for (int day = 0; day < 90; ++day) {
    career.PlayDay();
    idleDays += day >= 60 && !career.improvedToday;
    if (day != 27) continue;
    const auto& moves = services.documents.Configs().SignatureMovesConfig->SignatureMoveCollection();
    EXPECT_GE(career.CopiesOf(kWildShard), moves.begin()->second.RequiredShards.front());
  }
  EXPECT_LE(idleDays, 10);
  EXPECT_LE(career.withoutFee, career.matches / 10);
}

}  // namespace backend
