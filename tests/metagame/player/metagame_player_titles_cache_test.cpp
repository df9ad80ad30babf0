/*
 * Checks how the cache of player titles loads, wears and earns titles, and that it agrees with the
 * back end's inventory. The first test copies the stored inventory into the cache with load, so a
 * change made through a request can be compared with what the account really holds. The second
 * parses broken input without a back end.
 */
#include "metagame/player/metagame_player_titles_cache.h"

#include "engine/core/log.h"
#include "metagame/model/rewards/reward_config.h"
#include "metagame/online_player.h"

namespace metagame {
namespace {

using MetagamePlayerTitlesCacheTest = OnlineTest;

TEST_F(MetagamePlayerTitlesCacheTest, OwnedTitlesAreWornOnBothSides) {
  const logging::Capture log;
  StartBackend();
  OnlinePlayer player(*backend);
  const auto titles = core::Make<MetagamePlayerTitlesCache>(player.queue);
  std::vector<std::string> rewards;
  titles->SetRewardConfigs([&](const RewardConfig& reward) { rewards.push_back(reward.Id); });
  const auto load = [&] { titles->UpdateCache(player.account->data["inventory"]); };
  load();
  const std::string rookie = titles->EquippedTitleId();
  ASSERT_FALSE(rookie.empty());
  EXPECT_EQ(titles->GetTitleLocalization(rookie), "");
  Wait(titles->LoadTitles());
  // Loading a second time must not report the rewards again: the list stays at 7 instead of
  // growing to 14.
  Wait(titles->LoadTitles());
  EXPECT_EQ(rewards.size(), 7) << "each once";
  EXPECT_EQ(titles->GetTitleLocalization(rookie), "player_title_rookie");

  int changes = 0;
  const core::Connection observer =
      titles->AddCacheObserverCallback([&](const MetagamePlayerTitlesCache&) { ++changes; }, true);
  Wait(titles->UnequipTitle());
  EXPECT_EQ(titles->EquippedTitleId(), "");
  // The title is still off after the stored inventory is read again, so the back end has taken it
  // off, too.
  load();
  EXPECT_EQ(titles->EquippedTitleId(), "");
  titles->EarnTitle(rewards[1]);
  titles->EarnTitle(rewards[1]);
  EXPECT_EQ(titles->EquippedTitleId(), rewards[1]) << "the first one is worn at once";
  // Four calls bring two notifications, which matches the two real changes: the title taken off
  // and the earned one put on.
  EXPECT_EQ(changes, 2);

  Wait(titles->EquipTitle(rewards[2]));  // refused by the back end, as the player doesn't own it
  EXPECT_EQ(titles->EquippedTitleId(), rewards[1]);
  Wait(titles->EquipTitle(rookie));
  EXPECT_EQ(titles->EquippedTitleId(), rookie);
  load();

  // Operators remove the title from the game. The player keeps it in case it returns.
  json::Value inventory = player.account->data["inventory"], renamed = json::Array();
  // The loop changes copies, so the renamed titles are gathered in a new array and put back into
  // the account below.
  for (json::Value title : std::as_const(inventory)["titles"].Items()) {
    title.Set("id", "not in the game");
    renamed.Add(title);
  }
  inventory.Set("titles", renamed);
  player.account->data.Set("inventory", inventory);
  // The answer leaves out titles without a config, but the account still holds them.
  const json::Value answer = Wait(player.queue->RequestAsync("metagame.itemHandler.getInventory"));
  EXPECT_EQ(answer["inventory"]["titles"].Size(), 0u);
  EXPECT_GT(player.account->data["inventory"]["titles"].Size(), 0u);
  EXPECT_EQ(titles->EquippedTitleId(), rookie);
}

TEST_F(MetagamePlayerTitlesCacheTest, OneUnreadableTitleCostsOnlyItself) {
  const logging::Capture log;
  // No queue is needed, because the test only parses and sends no requests.
  MetagamePlayerTitlesCache titles(nullptr);
  titles.UpdateCache(json::Parse(R"({"titles": [{"id": "a"}, {}, {"id": "b", "isEquipped": true}]})", "t"));
  EXPECT_EQ(titles.OwnedTitles().size(), 2);
  EXPECT_EQ(titles.EquippedTitleId(), "b");
  // An answer without a list of titles leaves the owned ones as they are. It doesn't mean an empty
  // list.
  titles.UpdateCache(json::Object());
  EXPECT_EQ(titles.OwnedTitles().size(), 2);
}

}  // namespace
}  // namespace metagame
