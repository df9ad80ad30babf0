/*
 * Plays through the life of bags with the client, its caches and a running back end together. A
 * test prepares the account's data, lets the client load it through GiveBags or Restart, then
 * sends requests and compares both sides. A prize takes two steps: the back end draws it and keeps
 * it in the opening queue, and Take adds it to the client's caches and reports it as shown. Tests
 * write into player->account directly, so the caches know nothing of such a change until they are
 * loaded again.
 */
#include "metagame/inventory/metagame_bags_client.h"

#include "backend/bags.h"
#include "backend/draw.h"
#include "backend/events/season_track.h"
#include "backend/wallet.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "foundation/time/clock.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/fake_caches.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/pack_reward.h"
#include "metagame/online_player.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"
#include "metagame/real_claimer.h"

namespace metagame {
namespace {

using enum MetagameBagState;

// Adds up points in memory, so that a test can compare the client's season score with the back
// end's.
struct Season final : IMetagameSeasonCache {
  void UnlockPremiumTrack() override {}
  int32_t IncrementScore(int32_t amount) override { return score += amount; }
  int32_t score = 0;
};

}  // namespace

class MetagameBagsClientTest : public OnlineTest {
 protected:
  // The gems must be in the wallet before Restart, which copies the balances into the client's
  // cache. Tests spend them on bags that they open early.
  MetagameBagsClientTest() {
    StartBackend();
    player = std::make_unique<OnlinePlayer>(*backend);
    backend::Wallet(*player->account).Add("hardCurrency", 400);
    Restart();
  }

  // Loads all caches again, as at a start of the game.
  void Restart() {
    // Whatever only the old caches knew is gone after this. The season is the exception: its
    // object is made once per test and keeps its score.
    const auto configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>();
    money = std::make_shared<MetagamePlayerCache>(
        std::make_shared<Player>("server", player->accessToken, player->id),
        std::make_shared<NullLifetimeEvents>(),
        MetagamePlayerCache::Configs{configs.TourConfig, configs.PacksConfig, nullptr}, configuration);
    const backend::Wallet wallet(*player->account);
    // The currencies come from the wallet and not from the inventory document, so they need a step
    // of their own.
    money->UpdateCurrencyRewards(int32_t(wallet.Balance("hardCurrency")), wallet.Balance("softCurrency"));
    const auto premium = std::make_shared<FakePremium>();
    inventory = std::make_shared<PlayerInventoryCache>(configs, premium, configuration);
    const auto boosters =
        std::make_shared<PlayerBoosterInventoryCache>(configs.BoostersConfig, configs.ItemsConfig);
    caches = {std::make_shared<MetagameBagCache>(configs.BagsConfig, configuration, clock), money, premium,
              season};
    inventory->UpdateCache(player->account->data["inventory"]);
    boosters->UpdateCache(player->account->data["inventory"]);
    caches.bags->UpdateCache(player->account->data["chests"]);
    client = std::make_unique<MetagameBagsClient>(player->queue, caches);
    // Comes after the caches, because it has to write into those of this start and not into those
    // of the one before.
    rewarder = MakeRewarder({.PlayerCache = money,
                             .PlayerInventoryCache = inventory,
                             .PlayerBoosterInventoryCache = boosters,
                             .BagCache = caches.bags,
                             .PlayerTokensCache = std::make_shared<PlayerTokensCache>()},
                            configs, configuration);
  }

  // Takes a prize as screens do: it belongs to the player once they have seen it.
  void Take(const MetagameBagPrize& prize) {
    // The client's caches get the prize first, then the back end is told.
    // ExpectTheSameAsTheBackend can hold only after both steps.
    rewarder->ClaimRewards(prize.RewardContent);
    Wait(client->ApplyOpeningChestRewards(prize.Id));
  }

  // Puts the bags straight into the account and lets the client fetch them. The list replaces the
  // old one, so there are as many places as types. The year 1 in lockedUntil belongs to a bag that
  // nobody has begun to unlock. The refresh time in 2020 is past, so the 2 speed-ups no longer
  // count and the client reads 0.
  void GiveBags(std::initializer_list<const char*> types) {
    json::Value places = json::Array(), chests = player->account->data["chests"];
    for (const char* type : types)
      places.Add(json::Object({{"occupied", true},
                               {"tour", "Tour1"},
                               {"subType", type},
                               {"isNew", true},
                               {"rerolls", 9},
                               {"lockedUntil", "0001-01-01T00:00:00Z"},
                               {"speedUpCount", 0},
                               {"todaySpeedUpCount", 2},
                               {"speedUpRefreshTime", "2020-01-01T00:00:00Z"}}));
    chests.Set("matchChests", places);
    // Must come before the refresh, which brings the account's bags to the client.
    player->account->data.Set("chests", chests);
    Wait(client->TryRefreshBags());
  }
  std::vector<MetagameBagState> States() const {
    std::vector<MetagameBagState> states;
    for (const MetagameMatchBag& bag : caches.bags->MatchBags()) states.push_back(bag.GetBagState(*clock));
    return states;
  }

  // Sends the route directly instead of through MetagameBagsClient, so it is the back end that has
  // to refuse. It waits for the end first, because a request that is still running has not failed
  // yet.
  void ExpectRefused(const char* route, const json::Value& parameters) {
    logging::Capture log;
    const auto request = player->queue->RequestOffQueueAsync(route, parameters);
    EXPECT_TRUE(Until([&] { return request.IsEnded(); }));
    EXPECT_TRUE(request.HasFailed()) << route << json::Write(parameters);
  }

  // Client and back end must count the same.
  void ExpectTheSameAsTheBackend() {
    // A second inventory cache is filled from the account and compared with the one that has
    // counted along on the client. Comparing the sizes as well finds a card that only the client
    // has, which the loop over the account's cards would miss.
    const json::Value file = player->account->data["inventory"];
    PlayerInventoryCache cards(configs, caches.premium,
                               std::make_shared<configuration::ReleaseRuntimeConfiguration>());
    cards.UpdateCache(file);
    EXPECT_EQ(cards.Inventory().size(), inventory->Inventory().size());
    for (const auto& [id, card] : cards.Inventory())
      EXPECT_EQ(card->CopiesOwned, inventory->GetCopiesOwned(id)) << id;
    EXPECT_EQ(cards.GetDecks().size(), inventory->GetDecks().size());
    EXPECT_EQ(money->SoftCurrency(), backend::Wallet(*player->account).Balance("softCurrency"));
    EXPECT_EQ(money->HardCurrency(), backend::Wallet(*player->account).Balance("hardCurrency"));
  }

  const MetagameConfigCollection configs = MetagameConfigCollection::Offline();
  std::unique_ptr<OnlinePlayer> player;
  // This is real time, so tests compare states and differences between times rather than fixed
  // times.
  std::shared_ptr<const foundation::IClock> clock = std::make_shared<foundation::SystemClock>();
  std::shared_ptr<MetagamePlayerCache> money;
  std::shared_ptr<PlayerInventoryCache> inventory;
  std::shared_ptr<const PlayerRewarder> rewarder;
  std::shared_ptr<Season> season = std::make_shared<Season>();
  MetagameBagsClient::Caches caches;
  // Declared last, so it is destroyed before the caches and the player whose queue it was given.
  std::unique_ptr<MetagameBagsClient> client;
};

TEST_F(MetagameBagsClientTest, BagsOpenOneAfterTheOther) {
  GiveBags({"silver", "gold", "silver"});
  EXPECT_FALSE(client->WaitingForRefresh());
  EXPECT_FALSE(caches.bags->Expired());
  EXPECT_EQ(caches.bags->MatchBags()[0].TodaySpeedUpCount, 0);  // a new day

  // This bag is the one that a queued bag will wait for.
  Wait(client->UnlockBag(0));
  ExpectRefused("metagame.chestHandler.addChestToQueue",
                json::Object({{"position", 1}}));  // only subscribers may
  // These dates span the present, so the account counts as a subscriber from here on.
  player->account->data.Set("premium", json::Object({{"startsAt", "2020-01-01T00:00:00.000Z"},
                                                     {"endsAt", "2100-01-01T00:00:00.000Z"}}));
  Wait(client->AddBagToQueue(1));
  const std::vector expected{BAG_OPENING, BAG_READY_TO_OPEN, BAG_QUEUED};
  const core::Task<> queueing = client->AddBagToQueue(2);  // replaces the other bag in the queue
  // The cache changes before the answer arrives. The gold bag is back to BAG_READY_TO_OPEN,
  // because the queue has room for one bag.
  EXPECT_EQ(States(), expected) << "while the player waits for the answer";
  // The queued bag starts in the second in which the first one is due.
  EXPECT_EQ(caches.bags->MatchBags()[2].Queue.StartUnlockingAt, caches.bags->MatchBags()[0].UnlockAt);
  Wait(queueing);
  Wait(client->MarkBagNotNew(1));
  EXPECT_EQ(States(), expected);
  // A copy, because the refresh below loads the bags anew and the time from before is needed for
  // the comparison.
  const MetagameMatchBag waiting = caches.bags->MatchBags()[2];
  EXPECT_EQ(waiting.UnlockAt - waiting.Queue.StartUnlockingAt, 3 * 3600);
  Wait(client->TryRefreshBags());
  EXPECT_EQ(States(), expected);  // the back end agrees
  EXPECT_EQ(caches.bags->MatchBags()[2].UnlockAt, waiting.UnlockAt);
  EXPECT_FALSE(caches.bags->MatchBags()[1].IsNew);
  EXPECT_TRUE(caches.bags->MatchBags()[0].IsNew);

  // Paying for the first bag lets the next one start. The answer is lost with the connection, but the bag
  // isn't.
  const backend::Wallet wallet(*player->account);
  const int64_t gems = wallet.Balance("hardCurrency");
  const auto controls = core::Folders::Data() / "backend/controls.json";
  // The back end still opens the bag and takes the gems, but its answer stays away.
  core::ReplaceFile(controls, R"({"answers": {"metagame.chestHandler.openMatchChest": {"silent": true}}})");
  const auto opening = client->CollectBagPrize(0, true);
  // The falling balance shows that the back end has done its part. Cutting the connection any
  // earlier could stop the request before it took effect.
  ASSERT_TRUE(Until([&] { return wallet.Balance("hardCurrency") < gems; }));
  core::ReplaceFile(controls, "{}");
  player->client->ForceDisconnect();
  ASSERT_TRUE(Until([&] { return player->client->IsInitialized(); }));
  player->client->Reconnect();
  ASSERT_TRUE(Until([&] { return player->client->IsConnected(); }));
  // The new connection is given the access token outside the queue, and only then may the waiting
  // requests go on.
  Wait(player->queue->RequestOffQueueAsync("metagame.seasonHandler.getSeasons",
                                           json::Object({{"accessToken", player->accessToken}})));
  player->lanes->ResumeRequests();
  // Only moments of the three hours have passed, so the price is still 30 gems. The balance falls
  // by 30 and not by 60: the bag was not paid for twice.
  EXPECT_EQ(Wait(opening).GemsSpent, 30);
  EXPECT_EQ(wallet.Balance("hardCurrency"), gems - 30);
  // Opening the first bag ahead of time empties its place and starts the queued bag at once, on
  // the client and on the back end alike.
  const std::vector next{BAG_EMPTY, BAG_READY_TO_OPEN, BAG_OPENING};
  EXPECT_EQ(States(), next);
  Wait(client->TryRefreshBags());
  EXPECT_EQ(States(), next);

  // The home screen asks again as soon as nothing is awaited.
  core::ReplaceFile(controls,
                    R"({"answers": {"metagame.chestHandler.getPlayerChests": {"code": "DOZ-500"}}})");
  {
    const logging::Capture log;
    EXPECT_EQ(CodeOf(client->TryRefreshBags()), "DOZ-500");
  }
  // After a refresh that failed, WaitingForRefresh stays true for a while: it still holds after 25
  // and has ended after 35.
  core::Frame::Step(1, 25);
  EXPECT_TRUE(client->WaitingForRefresh());
  core::Frame::Step(1, 10);
  EXPECT_FALSE(client->WaitingForRefresh());

  // Only one bag can be unlocked at a time, and it must exist.
  for (const int32_t place : {1, 7, -1})
    ExpectRefused("metagame.chestHandler.startUnlockingMatchChest", json::Object({{"position", place}}));
}

// The pass promises subscribers these swaps. Screens show as many as GetChestsRerolls returns.
TEST_F(MetagameBagsClientTest, SubscribersSwapCardsOfTheBagsOnTheirTrack) {
  player->account->data.Set("premium", json::Object({{"startsAt", "2020-01-01T00:00:00.000Z"},
                                                     {"endsAt", "2100-01-01T00:00:00.000Z"}}));
  backend::Services& services = backend->GetServices();
  backend::SeasonTrack season(*player->account, services);
  // Points come first, because the loop then claims one premium reward after the other until one
  // of them has put a bag into pendingChests.
  season.AddPoints(1000);
  while (player->account->data["chests"]["pendingChests"].IsNull())
    backend::Wallet(*player->account).Grant(services, season.ClaimNext(RewardsTrack::PremiumKey));
  // The bag was granted to the account alone, so the client's caches have to be loaded again to
  // find it.
  Restart();
  // Copied, because collecting the bag takes it out of the list that the pointer leads into.
  const MetagameMatchBag next = *caches.bags->NextPendingBag(RewardOrigin::Unknown).second;
  EXPECT_EQ(configs.BagsConfig->GetChestsRerolls(next.TourId, next.Rerolls), 1);
  const MetagameBagPrize drawn = Wait(client->CollectPendingChest(RewardOrigin::Unknown))->Prize;
  EXPECT_NE(Wait(client->RerollItem(drawn.Id, drawn.Items[0].Id)).Id, drawn.Items[0].Id);

  bool restarts = false;
  // The callback notes whether the lanes give up. A refused swap has to end with a code that
  // starts with DOZ-4 and leave the callback uncalled.
  player->lanes->SetAbortCallback([&](const auto&, const auto&) { restarts = true; });
  EXPECT_TRUE(CodeOf(client->RerollItem(drawn.Id, "a card of another bag")).starts_with("DOZ-4"));
  EXPECT_FALSE(restarts) << "the player keeps the card";
}

TEST_F(MetagameBagsClientTest, ABagCountsOnceAndComesBackUntilItWasShown) {
  GiveBags({"silver"});
  // Nobody has begun to unlock this bag. The true makes the client pay gems to open it at once.
  const MetagameBagPrize drawn = Wait(client->CollectBagPrize(0, true)).Prize;
  const auto card = Wait(client->RerollItem(drawn.Id, drawn.Items[0].Id));
  // A swap changes the card but not the number of copies, and the new card is not one that the bag
  // already had.
  EXPECT_EQ(card.Quantity, drawn.Items[0].Quantity);
  EXPECT_EQ(std::ranges::count(drawn.Items, card.Id, &BagItemPrize::Id), 0);

  Restart();  // before the player has seen all of the bag's cards
  // The bag was opened but never reported as shown, so the back end still has it in the queue and
  // the new caches find it there.
  const MetagameOpeningBag* const interrupted = caches.bags->NextOpeningBagInQueue();
  ASSERT_TRUE(interrupted);
  EXPECT_EQ(interrupted->RerollsLeft, 0);  // the only swap that this tour allows has been used
  // Copied, because interrupted points into the cache, which Take may change.
  const MetagameBagPrize shown = interrupted->Reward;
  EXPECT_EQ(shown.Items[0].Id, card.Id);
  // Restart has just read this balance from the back end. Both sides agree again after Take, which
  // shows that the coins are booked when the bag is reported as shown and not when it is drawn.
  const int64_t coins = money->SoftCurrency();
  Take(shown);
  EXPECT_EQ(money->SoftCurrency(), coins + drawn.BaseSoftCurrency);
  ExpectTheSameAsTheBackend();
  // A second report with the same id is accepted and adds nothing.
  Wait(client->ApplyOpeningChestRewards(shown.Id));  // repeated, because the first answer was lost
  ExpectTheSameAsTheBackend();
  Restart();
  EXPECT_FALSE(caches.bags->NextOpeningBagInQueue());
}

TEST_F(MetagameBagsClientTest, ACardThatWasSwappedAwayOnlyComesBackAfterAllOthers) {
  GiveBags({"silver"});
  const MetagameBagPrize drawn = Wait(client->CollectBagPrize(0, true)).Prize;
  backend::BagList openings(*player->account, "openingChestQueue");
  // The tour allows a single swap, too few to go through the cards.
  openings.back().Set("rerollsLeft", 1000);
  openings.Save();
  std::string id = drawn.Items[0].Id;
  // The cards that can turn up are those of the same rarity in Tour1, less the ones that the bag
  // already had.
  auto cards = backend::CardsInBags(backend->GetServices(),
                                    configs.ItemsConfig->GetItemConfig(id).MetagameInfo.Rarity, "Tour1");
  std::erase_if(
      cards, [&](const auto* card) { return std::ranges::count(drawn.Items, card->Id, &BagItemPrize::Id); });
  std::set<std::string> seen;
  // Swaps once for each card in the list and gives back the card just received. A card that came
  // twice would leave the set too small: with four cards, four swaps have to bring four different
  // ids.
  for (size_t i = 0; i < cards.size(); ++i) seen.insert(id = Wait(client->RerollItem(drawn.Id, id)).Id);
  EXPECT_EQ(seen.size(), cards.size());
  // The list is used up, so earlier cards may return, but not the one being given away.
  EXPECT_NE(Wait(client->RerollItem(drawn.Id, id)).Id, id);
}

TEST_F(MetagameBagsClientTest, FreeVictoryAndGivenBagsAreCollectedOnce) {
  // Added before the free bags are collected, or the bags that follow them would still belong to
  // the first tour.
  backend::Wallet(*player->account).Add("trophies", 150);
  // The number is read once at the start, because it goes down with the bags that are collected.
  for (int32_t i = caches.bags->AvailableFreeChests(); i > 0; --i) Take(Wait(client->CollectFreeChest()));
  EXPECT_EQ(caches.bags->AvailableFreeChests(), 0);
  // The next free bag belongs to the tour that the player has reached since.
  EXPECT_EQ(caches.bags->ClosestToOpenFreeBag()->TourId, "Tour2");
  ExpectRefused("metagame.chestHandler.openFreeChest", json::Object());
  ExpectRefused("metagame.chestHandler.openVictoryChest", json::Object());  // no points yet
  backend::Player& account = *player->account;
  backend::AddVictoryPoints(account, backend->GetServices(), "Tour1", 30);
  // AddVictoryPoints changed the account alone, so the cache is handed the result without a
  // request.
  caches.bags->UpdateCache(account.data["chests"]);
  Take(Wait(client->CollectVictoryChest()));
  const json::Value bags = account.data["chests"]["victoryChests"];
  EXPECT_EQ(std::ranges::count_if(bags.Items(), [](const auto& bag) { return bag["tours"].Size() == 0; }),
            std::ssize(bags.Items()) - 1)
      << "one has the 5 points that were left";
  // The client adds the bag's points to its own season, and the back end adds them to its track.
  // Both have to arrive at 20.
  EXPECT_EQ(season->score, 20);
  EXPECT_EQ(backend::SeasonTrack(account, backend->GetServices()).Answer()["rewardsTrack"]["score"], 20);
  ExpectRefused("metagame.chestHandler.openVictoryChest", json::Object());

  PackReward reward;
  reward.Chests = {{"king", 1}, {"gold", 1}};
  // The reward is booked on both sides: Grant puts the bags into the account, and the claimer puts
  // them into the client's cache. With one step left out, the two would disagree about which bags
  // are pending.
  backend::Wallet(account).Grant(backend->GetServices(), reward, "quest");
  RewardClaimer(rewarder).ClaimReward(reward);
  // The gold bag comes out first, although the reward names the king bag first.
  for (const char* type : {"gold", "king"}) {
    const auto bag = Wait(client->CollectPendingChest(RewardOrigin::Quest));
    ASSERT_TRUE(bag);
    EXPECT_EQ(bag->Bag.Type, type);
    EXPECT_EQ(bag->Prize.HardCurrency > 0, bag->Bag.Type == "king");
    Take(bag->Prize);
  }
  // With nothing pending, the result is empty and not an error.
  EXPECT_FALSE(Wait(client->CollectPendingChest(RewardOrigin::Quest)));
  ExpectTheSameAsTheBackend();
}

TEST_F(MetagameBagsClientTest, TheTutorialOpensTheFirstBagOnce) {
  // With no steps on record, the tutorial is still ahead of this player.
  player->account->data.Set("tutorials", json::Object());
  backend::AddWonBag(*player->account, backend->GetServices(), "Tour1");
  backend::AddWonBag(*player->account, backend->GetServices(), "Tour1");
  const json::Value step =
      json::Object({{"id", "v2_metagame_upgrade_tutorial"}, {"step", 1}, {"useGem", true}});
  // Sends the same step on each call, so the second call is an exact repetition of the first.
  const auto finish = [&] {
    return Wait(player->queue->RequestAsync("metagame.playerHandler.finishTutorialStep", step));
  };
  const MetagameBagPrize prize = MetagameBagPrize::Read(finish());
  // The repetition is accepted but opens no further bag, which is why place 1 is still filled
  // below.
  EXPECT_FALSE(finish().Contains("openingChestId"));
  // The step did not go through the bags client, so its cache has to fetch the places first.
  Wait(client->TryRefreshBags());
  EXPECT_EQ(States(), (std::vector{BAG_EMPTY, BAG_READY_TO_OPEN, BAG_EMPTY, BAG_EMPTY}));
  EXPECT_EQ(caches.bags->MatchBags()[1].Type, "tutorial");
  Take(prize);
}

}  // namespace metagame
