#include "backend/events/tower.h"
#include "backend/handlers/handlers.h"
#include "backend/wallet.h"
#include "engine/core/fields.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/listed_prizes.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::TowerOfFortuneReward;
using enum metagame::TowerOfFortuneGameState;

constexpr const char* kOpenedCard = "towerOfFortuneCard";

// A client that got no answer asks again: what has been done already succeeds without a second charge or
// prize.
void AddTowerHandler(Routes& routes, Services& services) {
  const std::string handler = "metagame.towerOfFortuneHandler.";

  routes.Add(handler + "getPlayerTowerOfFortune", [&](const Request& request) {
    const Tower tower(services, request.Asker());
    return json::Object({{"playerStatus", tower.Status()},
                         {"instance", json::From(tower.instance, {.enumNames = true})},
                         {"metadata", tower.Metadata()}});
  });

  routes.Add(handler + "startTowerOfFortune", [&](const Request& request) {
    Tower tower(services, request.Asker());
    if (tower.run.GameState != Finished) return json::Object();
    tower.PayEntry(tower.run.RefreshEntriesCount(services.clock.Now()));
    tower.Begin();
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
    const std::vector<TowerOfFortuneReward> cards = tower.Deal();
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
    tower.PayContinue();
    tower.run.SetStatusAfterContinue();
    tower.Save();
    return json::Object();
  });

  routes.Add(handler + "finishTowerOfFortune", [&](const Request& request) {
    const bool losesPrizes = request.parameters["forceLoseRewards"] == json::Value(true);
    return Tower(services, request.Asker()).Finish(losesPrizes);
  });
}

}  // namespace backend
