#include "metagame/inventory/metagame_bags_client.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "foundation/time/clock.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"

namespace metagame {

using MetagameBagsClientTest = OnlineTest;
using enum MetagameBagState;

TEST_F(MetagameBagsClientTest, BagsOpenOneAfterTheOther) {
  StartBackend();
  OnlinePlayer player(*backend);
  json::Value places = json::Array(), chests = player.account->data["chests"];
  for (const char* type : {"silver", "gold", "silver"})
    places.Add(json::Object({{"occupied", true},
                             {"tour", "Tour1"},
                             {"subType", type},
                             {"isNew", true},
                             {"lockedUntil", "0001-01-01T00:00:00Z"},
                             {"speedUpCount", 0},
                             {"todaySpeedUpCount", 2},
                             {"speedUpRefreshTime", "2020-01-01T00:00:00Z"}}));
  chests.Set("matchChests", places);
  player.account->data.Set("chests", chests);

  player.account->data.Set("premium", json::Object({{"startsAt", "2020-01-01T00:00:00.000Z"},
                                                    {"endsAt", "2100-01-01T00:00:00.000Z"}}));

  const auto clock = std::make_shared<foundation::SystemClock>();
  const auto bags = std::make_shared<MetagameBagCache>(
      MetagameConfigCollection::Offline().BagsConfig,
      std::make_shared<configuration::ReleaseRuntimeConfiguration>(), clock);
  MetagameBagsClient client(player.queue, bags);
  const auto states = [&] {
    std::vector<MetagameBagState> states;
    for (const MetagameMatchBag& bag : bags->MatchBags()) states.push_back(bag.GetBagState(*clock));
    return states;
  };
  const core::Task<> refresh = client.TryRefreshBags();
  EXPECT_TRUE(client.WaitingForRefresh());
  Wait(refresh);
  EXPECT_FALSE(client.WaitingForRefresh());
  EXPECT_FALSE(bags->Expired());
  EXPECT_EQ(bags->MatchBags()[0].TodaySpeedUpCount, 0);  // a new day

  Wait(client.UnlockBag(0));
  Wait(client.AddBagToQueue(1));
  Wait(client.AddBagToQueue(2));  // takes the other one's place
  Wait(client.MarkBagNotNew(1));
  const std::vector expected{BAG_OPENING, BAG_READY_TO_OPEN, BAG_QUEUED};
  EXPECT_EQ(states(), expected);
  const MetagameMatchBag waiting = bags->MatchBags()[2];
  EXPECT_EQ(waiting.UnlockAt - waiting.Queue.StartUnlockingAt, 3 * 3600);
  Wait(client.TryRefreshBags());
  EXPECT_EQ(states(), expected);  // the back end agrees
  EXPECT_EQ(bags->MatchBags()[2].UnlockAt, waiting.UnlockAt);
  EXPECT_FALSE(bags->MatchBags()[1].IsNew);
  EXPECT_TRUE(bags->MatchBags()[0].IsNew);

  // Nobody opens two at once, or what isn't there.
  logging::Capture log;
  for (const int32_t place : {1, 7, -1}) {
    const auto refused = player.queue->RequestOffQueueAsync("metagame.chestHandler.startUnlockingMatchChest",
                                                            json::Object({{"position", place}}));
    EXPECT_TRUE(Until([&] { return refused.IsEnded(); }));
    EXPECT_TRUE(refused.HasFailed()) << place;
  }
}

}  // namespace metagame
