#include "backend/events/tower.h"
#include "backend/wallet.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/club_player.h"
#include "metagame/events/metagame_providers_collection.h"
#include "metagame/inventory/metagame_bags_client.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/rewards/player_rewarder.h"
#include "metagame/session_clients.h"
#include "metagame/shop/rolling_offer.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/deck_recommendation.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/online_hub_test.h"
#include "ui/screens/mainhub/popups/popup_sequence.h"
#include "ui/screens/mainhub/popups/reward_popups.h"

namespace ui {
namespace {

using enum MainHubTrigger;

struct GreetingsTest : OnlineHubTest {};

TEST_F(GreetingsTest, InterruptedBagsOpenOnceAndThenThoseThatWait) {
  Load();
  Wait(CreateBagsClient(services)->CollectFreeChest());  // the program ends before the bag is shown
  const json::Value given = json::Object({{"id", "match::gold::Tour1"}, {"quantity", 1}});
  backend::Wallet(*me->account).Grant(backend->GetServices(), json::Array({given}), "ps");
  Load();
  const int64_t coins = services->Caches->PlayerCache->SoftCurrency();
  ComeHomeTo(InterruptedBagOpening);
  SeeRewardsUntil([&] { return finished > 0; });
  EXPECT_EQ(finished, 1);
  const int64_t now = services->Caches->PlayerCache->SoftCurrency();
  EXPECT_GT(now, coins);
  const json::Value player = Load();
  EXPECT_EQ(services->Caches->PlayerCache->SoftCurrency(), now);
  EXPECT_FALSE(services->Caches->BagCache->HasPendingChest());
  EXPECT_FALSE(services->Caches->BagCache->NextOpeningBagInQueue());
}

TEST_F(GreetingsTest, AllPrizesThatWaitInTheBullseyeAreShownOneAfterTheOther) {
  me->account->data.Set("bullseye", json::Parse(R"({"event": "bullseye-1", "prizes": [0, 1]})"));
  Load();
  CreateClients();
  const int64_t coins = services->Caches->PlayerCache->SoftCurrency();
  ComeHome();
  const core::Task<> shown = ShowBullseyeReward(*hub->Context());
  SeeRewardsUntil([&] { return shown.IsEnded(); });
  EXPECT_EQ(services->Caches->PlayerCache->SoftCurrency(), coins + 100 + 150);
}

TEST_F(GreetingsTest, NewPlayersGetNoUnaskedOffers) {
  services->Caches->RollingOfferCache->UpdateCache(
      Wait(me->queue->RequestAsync("metagame.rollingOfferHandler.fetchRollingOffers")));
  Load();
  ComeHome();
  const MainHubPresentRequestPool& popups = *hub->Context()->Popups;
  EXPECT_FALSE(popups.ShouldShowPopupTrigger(RollingOffer));
  me->account->data.Set("numberOfWins", 3);
  Load();
  EXPECT_TRUE(popups.ShouldShowPopupTrigger(RollingOffer));
}

TEST_F(GreetingsTest, ReturningPlayersPlayWithTheirPresent) {
  me->account->data.Set("lastLogin", backend->GetServices().clock.Now() - 30 * 86400);
  Wait(me->queue->RequestOffQueueAsync("metagame.playerHandler.authenticate",
                                       json::Object({{"accessToken", me->accessToken}})));
  Load();
  const std::string champion =
      services->Caches->PlayerCache->ReengagementData()->WelcomeBackCharacterData->ChampionID;
  const int64_t coins = services->Caches->PlayerCache->SoftCurrency();
  ComeHomeTo(ReengagementWelcomeBackCharacterPopup);
  hub->OnApplicationBackKeyPressed();
  t.Step(1);
  t.Click("ReengagementWelcomeBackCharacterPopupView/Claim");
  SeeRewardsUntil([&] { return !matches->played.empty(); });
  EXPECT_FALSE(matches->canBeCancelled);
  EXPECT_EQ(finished, 1);
  EXPECT_EQ(services->Caches->PlayerInventoryCache->ActiveDeck().CharacterItemId(), champion);
  Load();
  EXPECT_EQ(services->Caches->PlayerInventoryCache->ActiveDeck().CharacterItemId(), champion);
  const metagame::Deck& deck = services->Caches->PlayerInventoryCache->ActiveDeck();
  const metagame::Deck best = *DeckRecommendationEngine(services, champion)
                                   .GetRecommendation(DeckRecommendationStrategyKind::MaxPower);
  EXPECT_EQ(DeckRecommendationEngine::GetRecommendedDeckItems(best, deck), std::vector{champion});
  EXPECT_EQ(services->Caches->PlayerInventoryCache->GetPlayerItemInfo(champion)->CopiesOwned, 1);
  EXPECT_EQ(services->Caches->PlayerCache->SoftCurrency(), coins + 2000);
  EXPECT_FALSE(services->Caches->PlayerCache->IsReengagementWelcomeBackCharacter());
}

// Players who own all champions get wildcards as a welcome-back present. Presents from earlier back ends,
// which may still wait to be claimed, are copies of a champion who may have the highest level already.
TEST_F(GreetingsTest, ReturningPlayersWithAllChampionsAreLedToAMatchToo) {
  const auto champions = services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::CHARACTER);
  metagame::PackReward all;
  for (const metagame::ItemConfig* champion : champions) all.Items[champion->Id] = 1;
  backend::Services& server = backend->GetServices();
  server.Change([&] { return backend::Wallet(*me->account).Grant(server, all); });
  json::Value inventory = me->account->data["inventory"], items = inventory["items"],
              first = items[champions.front()->Id];
  first.Set("level", champions.front()->GetMaxLevel());
  items.Set(champions.front()->Id, first);
  inventory.Set("items", items);
  me->account->data.Set("inventory", inventory);
  for (const bool isOfEarlier : {false, true}) {
    me->account->data.Set("lastLogin", server.clock.Now() - 15 * 86400);
    Wait(me->queue->RequestOffQueueAsync("metagame.playerHandler.authenticate",
                                         json::Object({{"accessToken", me->accessToken}})));
    if (isOfEarlier) {
      json::Value reengagement = me->account->data["reengagement"],
                  present = reengagement["welcomeCharacter"];
      present.Set("characterId", champions.front()->Id);
      present.Set("characterQuantity", 5);
      present.Set("isUpgrade", true);
      reengagement.Set("welcomeCharacter", present);
      me->account->data.Set("reengagement", reengagement);
    }
    Load();
    ComeHomeTo(ReengagementWelcomeBackCharacterPopup);
    t.Step(1);
    t.Click("ReengagementWelcomeBackCharacterPopupView/Claim");
    SeeRewardsUntil([&] { return !matches->played.empty(); });
    EXPECT_EQ(finished, 1);
    matches->match.Complete();
    matches->played.clear();
  }
}

TEST_F(GreetingsTest, AnInvitationIsAskedAboutOnceAndAcceptedLeadsToTheClubs) {
  for (const char* trophies : {"trophies", "maxTrophies"}) backend::Wallet(*me->account).Add(trophies, 500);
  const std::string huge = "<size=999>";  // if it counted as a tag, no button would stay on the screen
  metagame::ClubPlayer ann(*backend, huge, 500);
  const metagame::Club club =
      Wait(ann.client->CreateClub({.Name = huge, .Badge = "badge-crown-blue", .Language = "en-US"}));
  Load();
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  const auto clients = std::const_pointer_cast<metagame::SessionClients>(services->Clients);
  clients->Club = std::make_shared<metagame::MetagameClubClient>(
      metagame::MetagameClubClient::Services{.Queue = me->queue,
                                             .Client = me->client,
                                             .ClubCache = caches.ClubCache,
                                             .ClubLeagueCache = caches.ClubLeagueCache,
                                             .PlayerCache = caches.PlayerCache,
                                             .ClubSlamCache = caches.ClubSlamCache,
                                             .ClubSlamClient = ann.slam,
                                             .ClubsConfig = services->Configs->ClubsConfig,
                                             .Clock = services->Clock,
                                             .Configuration = services->Configuration});
  Wait(ann.client->InvitePlayer(me->id));
  ASSERT_TRUE(Until([&] { return caches.ClubCache->LatestInvitation(); }));
  caches.ClubCache->SetClubCompetitionStatus(
      {.CurrentCompetitionType = metagame::ClubCompetitionType::ClubLeagues,
       .CurrentCompetitionEndTime = services->Clock->Now() + 3600});
  std::string& opensIn = services->Configs->ClubsConfig->UnlocksOnTourId;
  const std::string usual = std::exchange(opensIn, "GrandTour");
  ComeHome();
  EXPECT_FALSE(hub->Context()->Popups->ShouldShowPopupTrigger(ClubInvitation)) << "nobody could accept yet";
  hub->Context()->Popups->Popups = {};  // this hub would ask as soon as clubs are open
  opensIn = usual;
  ComeHomeTo(ClubInvitation);
  const MainHubPresentRequestPool& popups = *hub->Context()->Popups;
  // Players without a club don't hear of competitions.
  EXPECT_FALSE(popups.ShouldShowPopupTrigger(ClubCompetitionAnnouncement));
  t.Step(1);
  t.Click("GenericPopupView/Button1");
  ASSERT_TRUE(Until([&] { return hub->IsShown(MainHubTab::Social); }));
  EXPECT_EQ(finished, 1);
  EXPECT_TRUE(caches.ClubCache->IsInAClub());
  EXPECT_EQ(Wait(ann.client->GetClub(club.Id)).Club.MemberCount, 2);
  EXPECT_FALSE(popups.ShouldShowPopupTrigger(ClubInvitation));
  EXPECT_TRUE(popups.ShouldShowPopupTrigger(ClubCompetitionAnnouncement));
  services->Configs->ClubsConfig->Enabled = false;
  EXPECT_FALSE(popups.ShouldShowPopupTrigger(ClubCompetitionAnnouncement));
}

TEST_F(GreetingsTest, ASecondChampionBeginsWithTheGearOfTheFirst) {
  const auto give = [&](const std::string& id) {
    metagame::PackReward reward;
    reward.Items[id] = 1;
    const json::Value content = backend::Wallet(*me->account).Grant(backend->GetServices(), reward);
    services->PlayerRewarder->ClaimRewards(
        metagame::RewardBase::GetRewardContentFromJson(json::Object({{"content", content}}), "content"));
  };
  const metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  const auto findNew = [&](metagame::ItemType type) {
    for (const metagame::ItemConfig* item : services->Configs->ItemsConfig->GetAllItemsOfType(type))
      if (!inventory.HasItem(item->Id)) return item->Id;
    return std::string();
  };
  Load();
  ASSERT_EQ(inventory.CharacterUnlockedCount(), 1);
  const std::string racket = findNew(metagame::ItemType::RACKET);
  const std::string champion = findNew(metagame::ItemType::CHARACTER);
  ComeHome();
  give(racket);
  Wait(CreateItemClient(services)->EquipItem(racket, "Test"));
  give(champion);
  const auto racketOfHis = [&] {
    return inventory.GetSelectedDeckAndTabIndex(champion).first->Items.at(metagame::ItemType::RACKET)->ItemId;
  };
  EXPECT_EQ(racketOfHis(), racket);
  Load();
  EXPECT_EQ(racketOfHis(), racket);
}

TEST_F(GreetingsTest, TheTowerIsShownOnceAndItsTopBringsTheLoot) {
  for (const char* trophies : {"trophies", "maxTrophies"}) backend::Wallet(*me->account).Add(trophies, 500);
  Load();
  services->Caches->TutorialCache->SetTutorialStep(
      metagame::TutorialExtensions::GetTutorialId(metagame::Tutorials::ChampionBadgeTutorial), 2);
  services->Providers = std::make_shared<const metagame::MetagameProvidersCollection>(
      me->queue, services->Configuration, nullptr, [] { ADD_FAILURE() << "the game restarts"; });
  metagame::TowerOfFortuneProvider& tower = *services->Providers->TowerOfFortune;
  Wait(tower.Update(false));
  ComeHomeTo(TowerOfFortuneUnlockedPopup);
  ASSERT_TRUE(Until([&] {
    t.Step(0.2);
    return t.Shown("TowerOfFortunePopupView");
  }));
  t.Step(1);
  t.Click("TowerOfFortunePopupView/Close");
  ASSERT_TRUE(Until([&] {
    t.Step(0.2);
    return finished > 0;
  }));
  const MainHubPresentRequestPool& popups = *hub->Context()->Popups;
  EXPECT_FALSE(popups.ShouldShowPopupTrigger(TowerOfFortuneUnlockedPopup));
  EXPECT_FALSE(popups.ShouldShowPopupTrigger(TowerOfFortuneFinalLevelReached));

  backend::Tower run(backend->GetServices(), *me->account);
  run.Begin();
  run.run.TowerLevel = run.instance.NumberOfFloors + 1;
  run.run.Rewards["softCurrency"] = 500;
  run.Save();
  Wait(tower.Update(false));
  const int64_t coins = services->Caches->PlayerCache->SoftCurrency();
  ASSERT_TRUE(hub->Context()->Popups->Present(TowerOfFortuneFinalLevelReached));
  t.Step(1);
  t.Click("TowerOfFortuneFinalLevelReachedPopupView/Collect");
  SeeRewardsUntil([&] { return finished > 1; });
  EXPECT_EQ(services->Caches->PlayerCache->SoftCurrency(), coins + 500);
  EXPECT_FALSE(tower.HasStartedPlaying());

  // Another run has waited since last week.
  run.Begin();
  run.run.InstanceId = "last week's tower";
  run.run.EntryIntervalStartTime =
      core::DateTime::FromUnixSeconds(backend->GetServices().clock.Now() - 7 * 86400);
  run.run.Rewards["softCurrency"] = 70;
  run.Save();
  Wait(tower.Update(false));
  hub->Show(MainHubTab::Shop);
  t.Step(1);
  hub->Show(MainHubTab::MainMenu);
  t.Step(1);
  ASSERT_TRUE(Until([&] { return me->lanes->GetQueueSize() == 0; }));
  EXPECT_TRUE(popups.ShouldShowPopupTrigger(TowerOfFortunePendingRewards));
}

}  // namespace
}  // namespace ui
