/*
 * Tests the quests of the battle pass: claiming and swapping them, their bags and videos, and the
 * places they lead to. In the tab's tests, Finish completes a quest in the account's data, Show
 * loads the seasons and quests and opens the tab with a wallet, and taps are then compared with
 * the caches and the texts on screen. What changes on the server after Show must be loaded into a
 * cache by hand. The redirect tests put in a navigation that just notes its target, and the hub
 * tests go through the home screen.
 */
#include "backend/events/daily_quests.h"
#include "backend/events/season_track.h"
#include "engine/core/format.h"
#include "engine/core/until.h"
#include "engine/ui/layout.h"
#include "liveops/api/i_automated_navigation.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/progress/metagame_quests_client.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/rewards/player_rewarder.h"
#include "metagame/session_clients.h"
#include "metagame/shop/premium.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/online_screens.h"
#include "ui/screens/screen_reports.h"
#include "ui/screens/season/battle_pass.h"
#include "ui/screens/season/battle_pass_state.h"
#include "ui/screens/season/pass_popup_trigger.h"
#include "ui/screens/season/quest_redirect_handler.h"
#include "ui/screens/season/quests_wheel.h"
#include "ui/screens/season/ticket_holder.h"

namespace ui {
namespace {

struct QuestsTabTest : OnlineScreensTest {
  // Gives the session a quests client that works with the fixture's online client, request queue
  // and caches. Only the Quests member of the new SessionClients is filled in here.
  QuestsTabTest() {
    const metagame::MetagameCacheCollection& caches = *services->Caches;
    const auto clients = std::make_shared<metagame::SessionClients>();
    clients->Quests =
        std::make_shared<metagame::MetagameQuestsClient>(metagame::MetagameQuestsClient::Services{
            online->client, online->queue, caches.QuestsCache, caches.PlayerCache, caches.BagCache,
            caches.SeasonCache, caches.PlayerTokensCache, services->RewardClaimer, services->Analytics});
    // Keeps the clients from before alive until the fixture is gone, instead of releasing them
    // here.
    former = std::exchange(services->Clients, clients);
  }

  // Waits for all earlier requests.
  ~QuestsTabTest() override { Wait(services->Clients->Quests->GetQuests()); }

  // Completes the day's quest of this difficulty. Returns its id.
  std::string Finish(const std::string& difficulty, const json::Value& rewards) {
    // The object is dropped at once. It is made for what its construction does to the account,
    // whose quests are read right after.
    backend::DailyQuests(*online->account, backend->GetServices());
    json::Value all = online->account->data["quests"], active = json::Array();
    // Stays empty if no quest has this difficulty. If several have it, all of them are finished
    // and the id of the last one is returned.
    std::string id;
    for (json::Value quest : all["active"].Items()) {
      if (quest["difficulty"].Text() == difficulty) {
        id = quest["id"].Text();
        // A score equal to the target completes the quest but leaves it unclaimed. The loop's
        // quest is a copy, so the changed ones are gathered in a new array that replaces the old
        // one.
        quest.Set("score", quest["targetScore"]);
        quest.Set("rewards", rewards);
      }
      active.Add(quest);
    }
    all.Set("active", active);
    online->account->data.Set("quests", all);
    return id;
  }
  void Show() {
    services->Caches->SeasonCache->UpdateCache(
        Wait(online->queue->RequestAsync("metagame.seasonHandler.getSeasons")));
    // Takes the season's present points as seen before the tab opens. The season must be in the
    // cache by then, so this comes after its update.
    services->BattlePassStates->SeenState(*services->Caches->SeasonCache->CurrentSeason());
    Wait(services->Clients->Quests->GetQuests());
    // A test may call Show more than once. The wallet is made and attached the first time, and
    // every later pass gets the same one.
    if (!wallet) {
      wallet = CreateWalletViewController(services.get());
      wallet->SetTrophyCountVisibility(false);
      screen->AttachViewController(wallet, RelativeViewPlacement::Above);
      wallet->AddOnView(screen->TView());
    }
    screen->PresentViewController(CreateBattlePassViewController(
        services.get(), wallet, BattlePassViewController::TabOption::Challenges));
    t.Step(2);
  }
  bool WalletShows(int64_t coins) const {
    return t.Read("WalletView/coin") == core::FormatNumber(coins, "N0");
  }
  void ClaimBag() {
    t.Click("Claim");
    ASSERT_TRUE(Until([&] { return t.Shown("BagOpenView"); }));
    SeePrizes();
  }
  void SeePrizes() {
    // Taps the bag's background between looks until the view is gone. The view can vanish during a
    // step, so the background is looked for anew before each tap.
    ASSERT_TRUE(core::testing::Until([&] { return !t.Shown("BagOpenView"); },
                                     [&] {
                                       t.Step(0.1);
                                       if (t.Shown("BagOpenView/Background"))
                                         t.Get<Button>("BagOpenView/Background").Clicked();
                                     }));
  }
  const metagame::MetagameQuestsCache& Quests() const { return *services->Caches->QuestsCache; }

  std::shared_ptr<const metagame::SessionClients> former;
  std::shared_ptr<WalletViewController> wallet;
};

TEST_F(QuestsTabTest, AClaimedQuestsPointsFillTheBarAndOpenTheNextLevel) {
  // Starts the bar at 15 of 25. The medium quest brings 20 points, so 15 + 20 = 35 fills the level
  // and leaves 10 of 25 in the next.
  backend::SeasonTrack(*online->account, backend->GetServices()).AddPoints(15);
  const std::string id = Finish("medium", json::Object({{"softCurrency", 100}}));
  Show();
  const int64_t coins = Has()["coins"];
  EXPECT_EQ(t.Read("Tab1/Badge"), "1");
  EXPECT_GT(t.Get<Row>("Quest[2]/Card/Rewards").GetTransform().LocalPosition().x, 0);  // on the right
  EXPECT_EQ(t.Read("BattlePassProgressBarView/bar"), "15 / 25");
  t.Click("Claim");
  ASSERT_TRUE(Until([&] { return t.Read("BattlePassProgressBarView/bar") == "10 / 25"; }));
  EXPECT_FALSE(t.Shown("Claim") || t.Shown("Tab1/Badge"));
  EXPECT_TRUE(WalletShows(coins + 100));
  // Loads the player again, so coins that were added just for display wouldn't pass the last
  // check.
  Load();
  EXPECT_EQ(Has()["coins"], coins + 100);
}

// After a failed request, the tab pauses, so the next login may load new quests first.
TEST_F(QuestsTabTest, NewQuestsShowEvenIfTheTabDidntRequestThem) {
  Show();
  // Keeps a real answer for later, before such requests are refused.
  const json::Value today = Wait(online->queue->RequestAsync("metagame.questsHandler.getQuests"));
  Refuse("questsHandler.getQuests");
  // An answer without active quests empties the list, and the refusal keeps the tab from filling
  // it again by itself.
  services->Caches->QuestsCache->UpdateCache(
      json::Parse(R"({"lockedBySeasonChange": false, "rerollCount": 0})"));
  t.Step(0.1);
  // The refused request must have ended before the refusal is lifted, or it could succeed and
  // bring the quests on its own.
  ASSERT_TRUE(Until([&] { return online->lanes->GetIndependentSize() == 0; }));
  Refuse("");
  t.Step(1);
  EXPECT_FALSE(t.Shown("Quest[2]"));
  // Just the cache changes here, so the list must follow the cache and not wait for a request of
  // the tab.
  services->Caches->QuestsCache->UpdateCache(today);
  t.Step(1);
  EXPECT_TRUE(t.Shown("Quest[2]"));
}

TEST_F(QuestsTabTest, AfterRefusalsEverythingCanBeTriedAgain) {
  // Coins and tickets are kept in different places, and a refused claim must leave both as they
  // were.
  Finish("easy", json::Object({{"softCurrency", 50}, {"tickets", json::Object({{"gacha_academy", 2}})}}));
  Show();
  const int64_t coins = Has()["coins"];
  const metagame::PlayerTokensCache& tickets = *services->Caches->PlayerTokensCache;
  const int32_t ticketsBefore = tickets.GetAmountOf("gacha_academy");
  Refuse("questsHandler.claimQuest");
  t.Click("Claim");
  ASSERT_TRUE(Until([&] { return t.Shown("ShortLivedMessage"); }));
  ASSERT_TRUE(Until([&] { return t.Shown("Claim") && Has()["coins"] == coins && WalletShows(coins); }));
  EXPECT_EQ(tickets.GetAmountOf("gacha_academy"), ticketsBefore);

  Refuse("questsHandler.rerollQuest");
  const auto swap = [&](const std::string& row) {
    t.Click("Quest[" + row + "]/Swap");
    t.Step(1);
    t.Click("QuestRerollPopupView/Confirm");
  };
  // The quest to swap is the first incomplete one. It is in row 3 here, after the finished quest,
  // and in row 2 in the tests where no quest is finished.
  const auto hardest = Quests().GetIncompleteQuests().front()->Id;
  swap("3");
  // The popup and the loading cover must both be gone before the next swap can be tapped.
  ASSERT_TRUE(Until([&] { return !t.Shown("QuestRerollPopupView") && !t.Shown("PurchaseLoadingModal"); }));
  EXPECT_TRUE(Quests().GetQuestById(hardest));
  Refuse("nothing");
  swap("3");
  // A swapped quest is replaced by another, so its id can no longer be found.
  ASSERT_TRUE(Until([&] { return !Quests().GetQuestById(hardest) && !t.Shown("PurchaseLoadingModal"); }));
  t.Click("Claim");
  EXPECT_TRUE(Until([&] { return Has()["coins"] == coins + 50 && !t.Shown("Claim"); }));
}

TEST_F(QuestsTabTest, AQuestThatIsClaimedWhileAnotherIsBeingSwappedStaysClaimed) {
  Finish("easy", json::Object({{"softCurrency", 50}}));
  Show();
  const int64_t coins = Has()["coins"];
  // Holds back the requests, so the swap and the claim are both waiting when the queue goes on.
  // The answer to the swap, which comes while the claim is under way, must not bring the claimed
  // quest back.
  online->lanes->PauseRequests();
  t.Click("Quest[3]/Swap");
  t.Step(1);
  t.Click("QuestRerollPopupView/Confirm");
  t.Step(1);
  t.Click("Claim");
  t.Step(2);
  online->lanes->ResumeRequests();
  ASSERT_TRUE(Until([&] { return online->lanes->GetQueueSize() == 0; }));
  t.Step(1);
  EXPECT_FALSE(t.Shown("Claim"));
  EXPECT_EQ(Has()["coins"], coins + 50);
}

TEST_F(QuestsTabTest, AQuestOfTheSeasonBeforeMayBeRefusedOnce) {
  Finish("easy", json::Object({{"softCurrency", 50}}));
  json::Value all = online->account->data["quests"], active = json::Array(), former = json::Array();
  // Moves the finished easy quest from the active ones to the unclaimed ones of another season.
  // Its claim then goes out as claimQuestFromAnotherSeason, the request that is refused below.
  for (json::Value quest : all["active"].Items()) {
    const bool isFormer = quest["difficulty"].Text() == "easy";
    if (isFormer) quest.Set("seasonId", "former");
    (isFormer ? former : active).Add(quest);
  }
  all.Set("active", active);
  all.Set("unclaimedExpired", former);
  online->account->data.Set("quests", all);
  Show();
  const int64_t coins = Has()["coins"];
  Refuse("questsHandler.claimQuestFromAnotherSeason");
  t.Click("Claim");
  ASSERT_TRUE(Until([&] { return t.Shown("ShortLivedMessage"); }));
  Refuse("nothing");
  // After the refusal the quest must be offered again and the coins must be back at their old
  // number, or the second tap would have nothing to claim.
  ASSERT_TRUE(Until([&] { return t.Shown("Claim") && Has()["coins"] == coins; }));
  t.Click("Claim");
  EXPECT_TRUE(Until([&] { return Has()["coins"] == coins + 50 && !t.Shown("Claim"); }));
}

TEST_F(QuestsTabTest, AQuestGivesNoPointsToASeasonThatHasBegunMeanwhile) {
  Finish("easy", json::Object({{"softCurrency", 50}}));
  Show();
  // Makes up the answer after a change of season: the present season becomes the previous one, and
  // a copy of it with another id becomes the current one. The client's cache alone gets it, while
  // the quest was loaded under the old season.
  json::Value seasons = Wait(online->queue->RequestAsync("metagame.seasonHandler.getSeasons"));
  json::Value next = seasons["currentSeason"], its = next["season"];
  its.Set("id", "next");
  next.Set("season", its);
  seasons.Set("previousSeason", seasons["currentSeason"]);
  seasons.Set("currentSeason", next);
  services->Caches->SeasonCache->UpdateCache(seasons);
  const int64_t coins = Has()["coins"];
  t.Click("Claim");
  ASSERT_TRUE(Until([&] { return Has()["coins"] == coins + 50 && !t.Shown("Claim"); }));
  // The copied season had no points, so a score above 0 could come from nothing but the quest.
  EXPECT_EQ(services->Caches->SeasonCache->CurrentSeason()->RewardsTrack.Score, 0);
}

// Players without the pass might buy it for a prize that nobody gets any more.
TEST_F(QuestsTabTest, OnceTheSeasonIsOverQuestsOfThePassSaySo) {
  const std::string id = Finish("easy", json::Object({{"softCurrency", 50}}));
  Show();
  // Changes the cached quest itself, and the next line does the same to the season. Neither change
  // tells anyone, so the observers are notified by hand before the tap.
  Quests().GetQuestById(id)->Type = metagame::QuestType::Premium;
  services->Caches->SeasonCache->CurrentSeason()->Season.EndDate = core::DateTime::UnixEpoch;
  services->Caches->QuestsCache->NotifyObservers();
  t.Step(0.1);
  t.Click("Claim");
  t.Step(0.1);
  EXPECT_EQ(t.Read("ShortLivedMessage"), Localizer::Localize("quest_blocked_by_end_season").Text);
}

// Stands in for the videos, which the player watches to their end.
struct SwapVideos final : liveops::NullRudaraAds {
  core::Task<std::string> RerollQuest() override {
    // A source that was completed stays so, and each further video therefore needs a new one.
    video = core::CompletionSource<std::string>();
    // A short video is over before the task is returned. Otherwise the test completes the source
    // itself, at the moment it wants to look at.
    if (isShort) video.Complete("impression");
    return video.GetTask();
  }
  bool IsQuestRerollWithAdsEnabled() const override { return true; }
  bool CanRerollQuestWithAds() const override { return true; }

  core::CompletionSource<std::string> video;
  bool isShort = true;
};

TEST_F(QuestsTabTest, VideosPayForMoreSwaps) {
  services->Ads = std::make_shared<SwapVideos>();
  Show();
  // Uses up the swaps that cost no video, so the popup's button now leads to a video and then to
  // rerollQuestWithAd.
  services->Caches->QuestsCache->RerollCount = services->Caches->QuestsCache->MaxNumberOfRerolls();
  const auto hardest = Quests().GetIncompleteQuests().front()->Id;
  // The first round is refused after the video and must leave the quest in place. The second shows
  // that the refusal doesn't block another try.
  for (const bool isRefused : {true, false}) {
    Refuse(isRefused ? "questsHandler.rerollQuestWithAd" : "nothing");
    t.Click("Quest[2]/Swap");
    t.Step(1);
    t.Click("QuestRerollPopupView/Confirm");
    ASSERT_TRUE(Until([&] { return !t.Shown("QuestRerollPopupView") && !t.Shown("PurchaseLoadingModal"); }));
    EXPECT_EQ(Quests().GetQuestById(hardest) != nullptr, isRefused);
  }
}

TEST_F(QuestsTabTest, AVideoSwapsTheQuestEvenIfThePlayerHasLeftTheTab) {
  const auto ads = std::make_shared<SwapVideos>();
  // The video stays open until the test completes it, which leaves time to close the pass in
  // between.
  ads->isShort = false;
  services->Ads = ads;
  Show();
  services->Caches->QuestsCache->RerollCount = services->Caches->QuestsCache->MaxNumberOfRerolls();
  const auto hardest = Quests().GetIncompleteQuests().front()->Id;
  t.Click("Quest[2]/Swap");
  t.Step(1);
  t.Click("QuestRerollPopupView/Confirm");
  t.Step(1);
  t.Click("BattlePassView/Back");
  t.Until([&] { return !t.Shown("BattlePassView"); });
  // The view is gone by now, so the end of the video must send the swap without any help from the
  // tab.
  ads->video.Complete("impression");
  EXPECT_TRUE(Until([&] { return !Quests().GetQuestById(hardest); }));
}

TEST_F(QuestsTabTest, ThePassMayCloseWhilePointsFly) {
  // The easy quest's pass is closed right after the tap. The medium quest's is closed after 12
  // steps of 0.1 seconds, when some points have arrived and others are still on their way.
  for (const char* difficulty : {"easy", "medium"}) {
    const std::string id = Finish(difficulty, json::Object({{"softCurrency", 50}}));
    Show();
    t.Click("Claim");
    // Waits until some points have arrived.
    for (int i = 0; i < (id.ends_with("medium") ? 12 : 0); ++i) t.Step(0.1);
    t.Click("BattlePassView/Back");
    t.Until([&] { return !t.Shown("BattlePassView"); });
    // Three more seconds let everything that is still flying come to its end after the view has
    // closed.
    for (int i = 0; i < 30; ++i) t.Step(0.1);
    EXPECT_TRUE(Quests().GetQuestById(id)->Claimed);
  }
}

TEST_F(QuestsTabTest, ABagOfAQuestOpensAndTheListGoesOn) {
  Finish("hard", json::Object({{"chests", json::Object({{"silver", 1}})}}));
  Show();
  ClaimBag();
  EXPECT_TRUE(Until([&] { return t.Shown("QuestsTabItemView/Strip"); }));  // the strip on a claimed quest
  // A bag that was still pending here would be waiting to be opened although the player has just
  // seen its prizes.
  EXPECT_FALSE(services->Caches->BagCache->HasPendingChest());
}

TEST_F(QuestsTabTest, AFullPointsBagCountsForTheSeason) {
  json::Value chests = online->account->data["chests"], bags = json::Array();
  for (json::Value bag : chests["victoryChests"].Items()) {
    // The new array is empty for the first bag alone, so that one gets the 25 points that fill it
    // and the others stay as they are.
    if (bags.Items().empty()) bag.Set("tours", json::Object({{"Tour1", 25}}));
    bags.Add(bag);
  }
  chests.Set("victoryChests", bags);
  online->account->data.Set("chests", chests);
  services->Caches->BagCache->UpdateCache(
      Wait(online->queue->RequestAsync("metagame.chestHandler.getPlayerChests"))["chests"]);
  // Takes the place of services->Analytics for what is created from now on, so it has to come
  // before Show. The quests client was given the earlier one in the fixture's constructor.
  const ScreenReports reports(*services);
  Show();
  t.Click("Claim");
  ASSERT_TRUE(Until([&] { return t.Shown("BagOpenView"); }));
  ASSERT_TRUE(Until([&] { return !reports.Of("OpenVictoryBag", {"Tour"}).empty(); }))
      << "the player may end the game before the last prize";
  SeePrizes();
  // The season had no points before, so the 20 on the bar are what the full bag brought.
  EXPECT_TRUE(Until([&] { return t.Read("BattlePassProgressBarView/bar") == "20 / 25"; }));
}

TEST_F(QuestsTabTest, TheWheelShowsOneQuestAfterTheOther) {
  Finish("easy", json::Object());
  Wait(services->Clients->Quests->GetQuests());
  auto quests = GetQuestsAvailableToWheel(services.get());
  ASSERT_EQ(quests.size(), 3);  // the points bag and two quests
  EXPECT_EQ(quests[0].Name.Text, "Points bag");
  auto& wheel = QuestsWheelView::Create(screen->TView());
  wheel.SetDataFetcher([&] { return quests; });
  // Three quests take turns: 0, 1, 2 and then 0 again. At the fourth look the list loses its last
  // quest, and the wheel must go on with quest 1 of the two that are left.
  for (int rolls = 0; const size_t shown : {0, 1, 2, 0, 1}) {
    t.Step(1);
    EXPECT_EQ(t.Read("QuestsWheelView/Quest"), quests[shown].Name.Text);
    if (++rolls == 4) quests.pop_back();
    // Together with the second at the start of the loop, each round lasts exactly
    // kSecondsToRefreshQuest, so every look comes a second after a change.
    t.Step(QuestsWheelView::kSecondsToRefreshQuest - 1);
  }
  // With nothing to show, the wheel must switch itself off instead of keeping its last quest.
  wheel.SetDataFetcher([] { return std::vector<QuestsWheelViewModel>(); });
  EXPECT_FALSE(wheel.GetObject().IsActive());
}

TEST_F(QuestsTabTest, TicketsOfEachKindAreCountedOnTheirOwn) {
  auto& holder = TicketHolderView::Create(100);
  // The first number is where a counter begins and the second is what it adds: {7, 5} counts from
  // x7 to x12. The two animations run at once on counters of their own, 130 apart, while
  // RunAfterOthers waits for them and then uses the first counter, beginning at x20.
  holder.RunAnimation({7, 5});
  holder.RunAnimation({0, 1});
  holder.RunAfterOthers({20, 1});
  t.Step(1);
  EXPECT_EQ(t.Read("TicketHolderView/Counter[0]"), "x7");
  EXPECT_NEAR(
      t.Find("TicketHolderView/Counter[0]").Offset().y - t.Find("TicketHolderView/Counter[1]").Offset().y,
      130, 0.1f);
  t.Until([&] { return t.Read("TicketHolderView/Counter[0]") == "x12"; }, 4);
  t.Until([&] { return t.Read("TicketHolderView/Counter[0]") == "x20"; }, 4);
  EXPECT_FALSE(t.Shown("TicketHolderView/Counter[1]"));
  t.Until([&] { return !t.Shown("TicketHolderView/Counter[0]"); }, 8);
  // The view was created without a screen as its parent, so the test removes it itself.
  holder.GetObject().Destroy();
}

// Where quests lead

struct Navigation final : liveops::IAutomatedNavigation {
  void Execute(const metagame::NavigationData& data) override { target = data.Target; }
  void SetNavigations(Requests) override {}
  std::string target;
};

struct QuestRedirectTest : HubTest {
  QuestRedirectTest() { services->AutomatedNavigation = navigation; }

  // Returns where a tap on such a quest leads, or an empty string if nowhere.
  std::string Follow(const char* templateId, const char* parameter = "", const std::string& value = "") {
    metagame::Quest quest;
    quest.TemplateId = templateId;
    quest.TargetScore = 3;
    // The quest must still be running, so it ends 100 seconds from now.
    quest.ExpiresAtUnixTimestamp = services->Clock->Now() + 100;
    if (*parameter) quest.Parameters[parameter] = value;
    // A test follows many quests with one navigation, so the target of the one before is cleared.
    // If it is still empty afterwards, nothing was executed.
    navigation->target.clear();
    bool hasClosed = false;
    QuestRedirectHandler(services.get()).Redirect(quest, [&] { hasClosed = true; });
    // The screen may close exactly when there is somewhere to go. Otherwise the player would lose
    // the list for nothing.
    EXPECT_EQ(hasClosed, !navigation->target.empty()) << templateId;
    return navigation->target;
  }
  metagame::PlayerInventoryCache& Inventory() const { return *services->Caches->PlayerInventoryCache; }

  const std::shared_ptr<Navigation> navigation = std::make_shared<Navigation>();
};

TEST_F(QuestRedirectTest, EachQuestLeadsToWhereItCanBeDone) {
  // One template can lead to different places: PlayMatchesWithCharacter leads home without a
  // parameter, but nowhere if it names a character that doesn't exist. An empty target means that
  // the tap does nothing.
  const std::array<const char*, 4> cases[] = {
      {"PlayMatches", "", "", "home"},
      {"SeasonalWinMatches", "", "", "home"},
      {"BuyItems", "", "", "dailydeals"},
      {"EquipNonStarterItem", "", "", "lineup"},
      {"PlayClubSlamMatches", "", "", ""},
      {"PlayMatchesWithCharacter", "", "", "home"},
      {"PlayMatchesWithCharacter", "playerCharacter", "nobody", ""},
      {"PlayMatchesWithSkin", "playerSkin", "none", "outfits"},
      {"ScorePointsWithStrokes", "playerStrokeType", "sneeze", "home"},
      {"WinMatchesWithString", "playerString", "none", "strings"},
      {"WinRalliesWithStringSkill", "playerStringSkill", "magic", "strings"},
      {"JuggleBalls", "", "", ""}};
  for (const auto& [templateId, parameter, value, target] : cases)
    EXPECT_EQ(Follow(templateId, parameter, value), target) << templateId << " " << value;
}

TEST_F(QuestRedirectTest, TheLineupIsMadeReady) {
  const auto playing = [&] { return std::string(Inventory().ActiveDeck().CharacterItemId()); };
  const std::string before = playing();
  std::string other;
  for (const metagame::ItemConfig* character : Inventory().GetAllCharacters())
    if (character->Id != before) other = character->Id;
  ASSERT_NE(other, "");
  const auto decks = Inventory().GetDecksByCharacter(other);
  // With all decks of the other champion locked, the tap leads home but the lineup stays. Then the
  // last deck alone is unlocked, so it is the one that must become active.
  for (const auto& deck : decks) deck->Locked = true;
  EXPECT_EQ(Follow("WinMatchesWithCharacter", "playerCharacter", other), "home");
  EXPECT_EQ(playing(), before);
  decks.back()->Locked = false;
  EXPECT_EQ(Follow("WinMatchesWithCharacter", "playerCharacter", other), "home");
  EXPECT_EQ(playing(), other);
  EXPECT_EQ(Inventory().ActiveDeckId(), decks.back()->Id);

  // The champion with the best volley is chosen, with the deck selected for them.
  const auto volley = [&](metagame::Deck deck) {
    // The deck is passed by value, so taking out the empty slots before the sum changes this copy
    // and not the inventory.
    std::erase_if(deck.Items, [](const auto& card) { return card.second->ItemId.empty(); });
    return deck.GetDeckAttributesValues(*services->Configs->AttributesConfig)[3];
  };
  EXPECT_EQ(Follow("ScorePointsWithStrokes", "playerStrokeType", "volley"), "home");
  for (const metagame::ItemConfig* character : Inventory().GetAllCharacters()) {
    const auto deck = Inventory().GetSelectedDeckAndTabIndex(character->Id).first;
    // Champions without a selected deck are passed over, and no other champion's selected deck may
    // have a better volley than the active one.
    EXPECT_TRUE(!deck || volley(Inventory().ActiveDeck()) >= volley(*deck)) << character->Id;
  }
}

// Each new kind of quest must be added in several places. This test names the ones that were forgotten.
TEST_F(QuestsTabTest, EveryKindOfQuestHasTextsAnIconAndAWay) {
  const auto ways = core::Make<QuestRedirectHandler>(services.get());
  // The kinds are read from the backend's own document, so a kind that is added there is checked
  // here without a change to this test.
  const json::Value rules = backend->GetServices().documents.Content("daily_quests");
  for (const json::Value& kind : rules.At("kinds").Items()) {
    metagame::Quest quest;
    quest.TemplateId = kind.At("templateId").Text();
    quest.TargetScore = 1;
    quest.ExpiresAtUnixTimestamp = services->Clock->Now() + 1000;
    SCOPED_TRACE(quest.TemplateId);
    // A missing text comes back as its key, so a result equal to the key is a failure, and the
    // message names the file to add it to.
    for (const std::string& key :
         {quest.NameKey(), quest.ShortDescriptionKey(), quest.ShortDescriptionKey() + "_singular"})
      EXPECT_NE(Localizer::Localize(key, {1, 1}).Text, key) << "content/texts/en/quests.json";
    EXPECT_NE(quest.IconType(*services->Configs->QuestsConfig, ""), "") << "content/metagame/quests.json";
    EXPECT_TRUE(ways->CanRedirect(quest)) << "quest_redirect_handler.cpp";
  }
}

TEST_F(HubTest, ATapOnAQuestLeadsHomeWithItsChampion) {
  Show();
  const metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  const std::string before(inventory.ActiveDeck().CharacterItemId());
  metagame::Quest quest;
  quest.Id = quest.TemplateId = "PlayMatchesWithCharacter";
  quest.Type = metagame::QuestType::Daily;
  quest.Difficulty = metagame::QuestDifficulty::Easy;
  quest.TargetScore = 1;
  quest.ExpiresAtUnixTimestamp = services->Clock->Now() + 1000;
  // Asks for a champion who isn't playing now, the last such one in the list, so the tap has to
  // change the lineup to pass.
  for (const metagame::ItemConfig* character : inventory.GetAllCharacters())
    if (character->Id != before) quest.Parameters["playerCharacter"] = character->Id;
  // Write gives the made-up quest the form of a server's answer, so it enters the cache the same
  // way as a loaded one.
  services->Caches->QuestsCache->UpdateCache(json::Object(
      {{"lockedBySeasonChange", false}, {"rerollCount", 0}, {"activeQuests", json::Array({quest.Write()})}}));
  t.Click("content/Season");
  t.Step(2);
  t.Click("BattlePassView/Tab1");
  t.Step(1);
  t.Click("Quest[2]/Card");
  t.Until([&] { return t.Shown("MainMenuView/Play") && !t.Shown("BattlePassView"); });
  // The quest has a single parameter, so index 0 is the champion.
  EXPECT_EQ(inventory.ActiveDeck().CharacterItemId(), quest.Parameters.AtIndex(0).second);
}

// The hub is destroyed during matches, so it can't hear of quests that are completed there.
TEST_F(HubTest, CompletingAQuestOfThePassOffersThePassAtHomeOnceADay) {
  // An empty answer leaves the player without the pass, and such players are the ones to whom it
  // is offered.
  services->Caches->PremiumCache->UpdateCache(json::Object());
  const auto trigger = core::Make<BattlePassConversionPopupTrigger>(services);
  const auto quest = std::make_shared<metagame::Quest>();
  quest->Type = metagame::QuestType::Premium;
  quest->Score = quest->TargetScore = 3;
  const auto complete = [&] { services->Caches->QuestsCache->QuestsProgressed({{quest, 2}}); };
  // The quest is completed before Show, so the trigger has to keep this in mind until the hub asks
  // for its popups.
  complete();
  Show();
  MainHubPresentRequestPool& popups = *hub->Context()->Popups;
  popups.Popups = MainHubPopups();
  EXPECT_TRUE(popups.Present(MainHubTrigger::DailyQuestCompleted));
  EXPECT_EQ(hub->PresentedViewController()->View()->GetTransform().GetObject().name,
            "BattlePassConversionPopupView");
  hub->DismissPresentedViewController(true);
  // This second completion falls on the same day, so the hub may present nothing for it.
  complete();
  EXPECT_FALSE(popups.Present(MainHubTrigger::DailyQuestCompleted));
}

// A new day may begin while the player is looking at the pass.
TEST_F(HubTest, NewQuestsComeToTheOpenPass) {
  Show();
  t.Click("content/Season");
  t.Step(2);
  t.Click("BattlePassView/Tab1");
  metagame::Quest old;
  old.Id = old.TemplateId = "PlayMatches";
  old.Type = metagame::QuestType::Daily;
  old.TargetScore = 1;
  // The quest expires at this very moment, so the open pass has to ask for new ones by itself.
  old.ExpiresAtUnixTimestamp = services->Clock->Now();
  metagame::MetagameQuestsCache& quests = *services->Caches->QuestsCache;
  quests.UpdateCache(json::Object(
      {{"lockedBySeasonChange", false}, {"rerollCount", 0}, {"activeQuests", json::Array({old.Write()})}}));
  // Lets time pass until the expired quest has been replaced in the cache. The test loads nothing
  // itself, and the pass must stay open meanwhile.
  EXPECT_TRUE(core::testing::Until([&] { return !quests.Expired(); }, [&] { t.Step(); }));
  EXPECT_TRUE(t.Shown("BattlePassView"));
}

}  // namespace
}  // namespace ui
