#include "backend/events/daily_quests.h"
#include "backend/events/event_calendar.h"
#include "backend/handlers/handlers.h"
#include "backend/wallet.h"
#include "engine/core/fields.h"
#include "foundation/values/generators.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/listed_prizes.h"
#include "metagame/tower/tower_of_fortune.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::TowerOfFortuneCurrency;
using metagame::TowerOfFortuneReward;
using enum metagame::TowerOfFortuneGameState;

namespace {

constexpr int64_t kDay = 86400;
constexpr int32_t kCards = 4;  // on each floor, one of them a bomb
constexpr const char* kOpenedCard = "towerOfFortuneCard";

// The tower that stands now, and the player's run in it.
class Tower {
 public:
  Tower(Services& services, Player& player)
      : document(services.documents.Content("tower_of_fortune")), _player(player) {
    const CalendarEvent event = FindEvent(services, "tower");
    json::Value data = document.At("instance");
    data.Set("id", event.id);
    data.Set("startDate", Clock::ToText(event.start));
    data.Set("endDate", Clock::ToText(event.end));
    instance = metagame::TowerOfFortuneInstance::Read(data);
    if (const json::Value* kept = player.data.Find("towerOfFortune"))
      run = json::Read<metagame::TowerOfFortunePlayerStatus>(*kept);
  }

  json::Value Status() const { return json::From(run, {.enumNames = true}); }
  void Save() const { _player.data.Set("towerOfFortune", Status()); }
  void Pay(const TowerOfFortuneCurrency& cost) const {
    if (!cost.IsFree()) Wallet(_player).Pay(cost.Type, cost.Amount);
  }

  const json::Value document;
  metagame::TowerOfFortuneInstance instance;
  metagame::TowerOfFortunePlayerStatus run;

 private:
  Player& _player;
};

// The opened card first. Once the bomb is out, it comes last.
std::vector<TowerOfFortuneReward> Deal(const Tower& tower, core::SeededRandom& random) {
  const metagame::TowerOfFortuneFloor floor = tower.instance.FloorAt(tower.run.TowerLevel);
  const json::Value prize = tower.document.At("prizes").At(core::Name(floor.Kind));
  TowerOfFortuneReward card{.Id = prize.At("id").Text()};
  card.Amount = static_cast<int32_t>(prize.At("amountPerFloor").Int() * floor.DisplayFloorNumber);
  std::vector<TowerOfFortuneReward> cards(kCards, card);
  const int32_t bomb = tower.run.FloorFirstTryUsed ? kCards - 1 : random.Next() % kCards;
  cards[bomb] = {.Id = std::string(TowerOfFortuneReward::kBomb)};
  return cards;
}

}  // namespace

// A client that hasn't heard an answer asks again: what has been done already succeeds without a second charge
// or prize.
void AddTowerHandler(Routes& routes, Services& services) {
  const std::string handler = "metagame.towerOfFortuneHandler.";

  routes.Add(handler + "getPlayerTowerOfFortune", [&](const Request& request) {
    const Tower tower(services, request.Asker());
    return json::Object({{"playerStatus", tower.Status()},
                         {"instance", json::From(tower.instance, {.enumNames = true})},
                         {"metadata", tower.document["metadata"]}});
  });

  routes.Add(handler + "startTowerOfFortune", [&](const Request& request) {
    Tower tower(services, request.Asker());
    if (tower.run.GameState != Finished) return json::Object();
    const int64_t now = services.clock.Now();
    const int32_t entries = tower.run.CountEntries(now);
    tower.Pay(tower.instance.GetEntryCost(entries));
    tower.run = {.PlaythroughId = foundation::GuidGenerator().GenerateId(),
                 .InstanceId = tower.instance.Id,
                 .EntriesCount = entries,
                 .GameState = Playing,
                 .EntryIntervalStartTime = core::DateTime::FromUnixSeconds(now),
                 .NextEntryIntervalResetTime = core::DateTime::FromUnixSeconds((now / kDay + 1) * kDay)};
    tower.Save();
    DailyQuests(request.Asker(), services).Count({{"PlayTowerOfFortuneMatches"}});
    return json::Object();
  });

  routes.Add(handler + "chooseCard", [&](const Request& request) {
    Player& player = request.Asker();
    Tower tower(services, player);
    const json::Value& opened = player.data[kOpenedCard];
    if (const json::Value& card = request.parameters["card"];
        !card.IsNull() && opened["card"] == card && opened["run"] == json::Value(tower.run.PlaythroughId))
      return json::Object({{"rewards", opened["rewards"]}});
    if (tower.run.GameState != Playing || tower.run.TowerLevel > tower.instance.NumberOfFloors)
      throw Refusal(TarrowCodes::Forbidden, "there is no card to open");
    const std::vector<TowerOfFortuneReward> cards = Deal(tower, services.random);
    const json::Value rewards = json::From(cards);
    player.data.Set(kOpenedCard, json::Object({{"run", tower.run.PlaythroughId},
                                               {"card", tower.run.CardNumber()},
                                               {"rewards", rewards}}));
    tower.run.Open(cards.front());
    tower.Save();
    return json::Object({{"rewards", rewards}});
  });

  routes.Add(handler + "continuePlaying", [&](const Request& request) {
    Tower tower(services, request.Asker());
    if (tower.run.GameState == Finished) throw Refusal(TarrowCodes::Forbidden, "there is no run");
    if (tower.run.GameState == Playing) return json::Object();
    tower.Pay(tower.instance.GetContinueCost(tower.run.ContinuesUsed));
    tower.run.SetStatusAfterContinue();
    tower.Save();
    return json::Object();
  });

  routes.Add(handler + "finishTowerOfFortune", [&](const Request& request) {
    Player& player = request.Asker();
    Tower tower(services, player);
    json::Value answer = json::Object();
    if (tower.run.GameState == Finished) return answer;
    const json::Value isLost = request.parameters["forceLoseRewards"];
    if (tower.run.GameState == Playing && !(isLost.IsBool() && isLost.Bool())) {
      const auto prizes = metagame::PackOf(tower.run.Rewards, services.documents.Configs());
      const json::Value granted = Wallet(player).Grant(services, prizes, "towerOfFortune");
      answer.Set("boostersReward", BoostersReward(services, granted));
    }
    tower.run.Rewards.clear();
    tower.run.FinishedAt = core::DateTime::FromUnixSeconds(services.clock.Now());
    if (tower.run.InstanceId == tower.instance.Id)
      tower.run.SetStatusToFinished();
    else
      tower.run.ResetStatusOnNewInstance();
    tower.Save();
    return answer;
  });
}

}  // namespace backend
