/*
 * Plays the battle pass against the test's backend: points go to the account, the seasons are
 * loaded into the cache, the screen is presented and taps claim its prizes. What Track changes is
 * on the server's side and reaches the season cache when LoadSeasons fetches it, so a test that
 * leaves out that call makes the screen work with outdated seasons. Refused claims, the season
 * before, and a pass or season that has ended are covered too. The last two tests reach the screen
 * through the season button of the hub.
 */
#include "ui/screens/season/battle_pass.h"

#include "backend/events/season_track.h"
#include "engine/ui/button.h"
#include "engine/ui/recycling_list.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/premium.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/mainhub/hub_context.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/mainhub/popups/season_popups.h"
#include "ui/screens/online_screens.h"
#include "ui/screens/season/battle_pass_state.h"
#include "ui/screens/season/reward_track_view.h"

namespace ui {
namespace {

struct BattlePassTest : OnlineScreensTest {
  // Here 0 means the current season and -1 the one before it.
  backend::SeasonTrack Track(int64_t cyclesAhead = 0) {
    return backend::SeasonTrack(*online->account, backend->GetServices(), cyclesAhead);
  }
  metagame::MetagameSeasonCache& Seasons() const { return *services->Caches->SeasonCache; }
  // Loads the seasons as the player's next start would.
  void LoadSeasons() {
    Seasons().UpdateCache(Wait(online->queue->RequestAsync("metagame.seasonHandler.getSeasons")));
  }
  // Sets the end on both sides, in the account's data and in the client's cache, because
  // LoadSeasons doesn't load the pass. With -10 the pass began 1000 seconds ago and ended 10
  // seconds ago, so it is over but did exist.
  void EndPassIn(int64_t seconds) {
    const backend::Clock& clock = backend->GetServices().clock;
    online->account->data.Set("premium", json::Object({{"startsAt", clock.TimestampIn(-1000)},
                                                       {"endsAt", clock.TimestampIn(seconds)}}));
    services->Caches->PremiumCache->End = clock.Now() + seconds;
  }
  // The caller has made the controller before the seasons are loaded here. A test whose controller
  // needs the new state at its creation must call LoadSeasons itself first.
  void Present(const std::shared_ptr<BattlePassViewController>& pass) {
    LoadSeasons();
    screen->PresentViewController(pass);
    t.Step(3);
  }
  metagame::RewardsTrack& Shown() const { return Seasons().CurrentSeason()->RewardsTrack; }
};

TEST_F(BattlePassTest, TheFirstVisitShowsTheWholeLockAboveTheFirstPrize) {
  Present(CreateBattlePassViewController(services.get(), nullptr));
  const auto* list = t.Find("RewardTrackTabItemView").GetObject().GetInChildren<RecyclingList>();
  EXPECT_EQ(list->PositionAlong(), 0);
}

TEST_F(BattlePassTest, PrizesAreClaimedInOrderAndStayClaimed) {
  // A level takes 25 points here, so two free prizes are waiting and the badge shows 2.
  Track().AddPoints(2 * 25);
  LoadSeasons();
  Present(CreateBattlePassViewController(services.get(), nullptr));
  const auto before = Has();
  EXPECT_EQ(t.Read("Tab0/Badge"), "2");

  t.Click("Row[1]/Free");  // the first row's prize must be claimed before this one
  t.Step(1);
  // The index is -1 as long as nothing is claimed, and 0 once the first row's prize is.
  EXPECT_EQ(Shown().FreeTrack.LastClaimedMilestoneIndex, -1);
  t.Click("Tab0");  // closes the tooltip that shows what the bag may contain
  t.Step(1);
  t.Click("Row[0]/Free");
  ASSERT_TRUE(Until([&] { return Has()["coins"] > before.at("coins"); }));
  EXPECT_EQ(Has()["coins"], before.at("coins") + 200);
  Load();
  // Replaces the client's own view of the track with the server's answer, so the claim must have
  // been stored there to pass the checks below.
  LoadSeasons();
  EXPECT_EQ(Has()["coins"], before.at("coins") + 200);
  EXPECT_EQ(Shown().FreeTrack.LastClaimedMilestoneIndex, 0);
}

TEST_F(BattlePassTest, AfterARefusedClaimTheTrackIsRightAndGoesOn) {
  Track().AddPoints(25);
  LoadSeasons();
  Present(CreateBattlePassViewController(services.get(), nullptr));
  // The cache isn't told of this claim, so the screen still offers the first prize and the server
  // refuses the tap.
  Track().ClaimNext("free");  // claimed on another device
  t.Click("Row[0]/Free");
  ASSERT_TRUE(Until([&] { return t.Shown("ShortLivedMessage"); }));

  // Five more levels make six. Prizes are claimed in order, so ClaimNext now takes the one of the
  // second row, and Row[2] is the next in turn with its 5 gems.
  for (int level = 0; level < 5; ++level) Track().AddPoints(25);
  Track().ClaimNext("free");
  LoadSeasons();
  t.Step(3);
  const int64_t gems = Has()["gems"];
  t.Click("Row[2]/Free");
  EXPECT_TRUE(Until([&] { return Has()["gems"] == gems + 5; }));
}

TEST_F(BattlePassTest, RefusedPrizesOfEachTrackCanBeClaimedAfterwards) {
  EndPassIn(1000);
  Track().AddPoints(10000);
  LoadSeasons();
  Present(CreateBattlePassViewController(services.get(), nullptr));
  const int32_t all = Shown().CountClaimableRewards();
  // Each prize is refused once and then claimed. The third case is the bonus, which lies in row 30
  // and has a button of its own.
  for (const auto& [row, prize] : {std::pair(0, "Row[0]/Free"), {0, "Row[0]/Premium"}, {30, "ClaimExtra"}}) {
    const int64_t coins = Has()["coins"];
    const int32_t claimable = Shown().CountClaimableRewards();
    t.ShowRow("Area/list", row);
    Refuse("seasonHandler.claimNextMilestone");
    t.Click(prize);
    ASSERT_TRUE(Until([&] { return t.Shown("ShortLivedMessage"); })) << prize;
    EXPECT_EQ(Shown().CountClaimableRewards(), claimable) << prize << " can be claimed again at once";
    // This name belongs to no request, so it lifts the refusal before the second tap.
    Refuse("nothing");
    // The message has to be gone before the next prize's turn, or that one would take it for its
    // own.
    ASSERT_TRUE(Until([&] { return !t.Shown("ShortLivedMessage"); })) << prize;
    EXPECT_EQ(Has()["coins"], coins) << prize;
    t.Click(prize);
    ASSERT_TRUE(Until([&] { return Has()["coins"] > coins; })) << prize;
    ASSERT_TRUE(Until([&] {  // taps through the rewards
      t.Step(0.1);
      if (t.Shown("BagOpenView/Background")) t.Get<Button>("BagOpenView/Background").Clicked();
      return !t.Shown("BagOpenView");
    }));
  }
  // Three claims lower the count by two, because the free and the premium prize of row 0 belong to
  // one level.
  LoadSeasons();
  EXPECT_EQ(Shown().CountClaimableRewards(), all - 2);  // two fewer: a level and a bonus
}

TEST_F(BattlePassTest, PrizesOfTheSeasonBeforeAreNotLeftBehindByMistake) {
  Track(-1).AddPoints(25);
  LoadSeasons();
  const auto pass = CreatePendingSeasonBattlePassViewController(services.get(), nullptr);
  bool isClosed = false;
  const auto closing = pass->Closed.Add([&] { isClosed = true; });
  Present(pass);
  EXPECT_FALSE(t.Shown("BuyProPass") || t.Shown("BattlePassView/Back"));
  // Leaving with an open prize asks first: Button1 returns to the prizes, and Button2 closes the
  // screen.
  t.Click("BattlePassView/Skip");
  t.Step(1);
  t.Click("GenericPopupView/Button1");
  t.Until([&] { return !t.Shown("GenericPopupView"); });
  EXPECT_FALSE(isClosed);
  // The back key must ask the same question as Skip instead of closing the screen at once.
  pass->OnApplicationBackKeyPressed();
  t.Step(1);
  t.Click("GenericPopupView/Button2");
  t.Until([&] { return isClosed; });
  // Holds once the server gives 0, the index of the first milestone, as the last one claimed on
  // the free track. So leaving has claimed the open prize for the player.
  EXPECT_TRUE(
      Until([&] { return !Track(-1).Answer()["rewardsTrack"]["lastClaimedMilestone"]["free"].Int(); }));
}

TEST_F(BattlePassTest, PrizesOfThePassCanBeClaimedAfterItHasEnded) {
  // The points are earned while the pass is running and the free prize is taken, so the premium
  // prize of the first level is what remains due after the pass has ended.
  EndPassIn(1000);
  Track(-1).AddPoints(25);
  Track(-1).ClaimNext("free");
  EndPassIn(-10);
  LoadSeasons();
  HubContext hub;
  hub.Services = services.get();
  EXPECT_TRUE(ArePreviousSeasonRewardsDue(hub));

  Present(CreatePendingSeasonBattlePassViewController(services.get(), nullptr));
  t.Click("BattlePassView/Skip");
  t.Step(1);
  t.Click("GenericPopupView/Button1");
  t.Until([&] { return !t.Shown("GenericPopupView"); });
  const int64_t coins = Has()["coins"];
  EXPECT_EQ(t.Read("BattlePassView/Skip"), "Skip");
  t.Click("Row[0]/Premium");
  EXPECT_TRUE(Until([&] { return Has()["coins"] > coins; }));
  EXPECT_FALSE(ArePreviousSeasonRewardsDue(hub));
  EXPECT_EQ(t.Read("BattlePassView/Skip"), "Continue") << "there is nothing left to skip";
}

TEST_F(BattlePassTest, ASeasonThatIsOverSellsNothing) {
  // The screen offers the pass to players without one, and that offer must be there first to be
  // seen vanishing.
  EndPassIn(-10);
  LoadSeasons();
  Present(CreateBattlePassViewController(services.get(), nullptr));
  t.Until([&] { return t.Shown("BattlePassView/BuyProPass"); });
  // The season ends while the player is looking at the pass.
  Seasons().CurrentSeason()->Season.EndDate = core::DateTime::UnixEpoch;
  // No observer is told of the new end date, so the open screen has to notice by itself that the
  // season is over.
  t.Step(0.1);
  EXPECT_FALSE(t.Shown("BattlePassView/BuyProPass"));
  screen->DismissPresentedViewController(/*forceDestroy=*/true);

  Track(-1).AddPoints(25);
  Present(CreatePendingSeasonBattlePassViewController(services.get(), nullptr));
  // The player has no pass, but a tap on a premium prize may not lead to the purchase popup for a
  // season that is over.
  t.Click("Row[0]/Premium");
  t.Step(0.1);
  EXPECT_EQ(t.Read("ShortLivedMessage"), Localizer::Localize("season_ended").Text);
  EXPECT_FALSE(t.Shown("BattlePassConversionPopupView"));
}

TEST_F(BattlePassTest, PointsFromBeforeTheGamesStartCountAsSeen) {
  Track(-1).AddPoints(7);
  LoadSeasons();
  // The handler is made after the 7 points were loaded and must begin with them as the previous
  // score. If it began with 0, old points would look newly won.
  const auto states = core::Make<BattlePassStateHandler>(services.get());
  EXPECT_EQ(states->GetCurrentState(*Seasons().PreviousSeason()).PreviousScore, 7);
}

TEST(TrackDataTest, TheBestPrizeIsTheLastOfItsTier) {
  TrackData track;
  for (const int32_t tier : {1, 1, 1, 2, 2}) track.Rewards.push_back({.Tier = tier});
  // The tiers 1, 1, 1, 2, 2 lie at the indices 0 to 4. From 0 or 2 the last prize of tier 1 is at
  // 2, from 3 or 4 the last of tier 2 is at 4, and 5 is past the end, which gives no prize.
  const std::pair<int32_t, std::optional<int32_t>> cases[] = {{0, 2}, {2, 2}, {3, 4}, {4, 4}, {5, {}}};
  for (const auto& [from, best] : cases) EXPECT_EQ(track.BestPrizeFrom(from), best) << from;
}

TEST_F(HubTest, TheSeasonsButtonOpensThePassAndBackLeadsHome) {
  Show();
  t.Click("content/Season");
  t.Step(2);
  ASSERT_TRUE(t.Shown("BattlePassView"));
  EXPECT_FALSE(t.Shown("MainMenuView"));
  t.Click("BattlePassView/Back");
  t.Step(1);
  EXPECT_TRUE(t.Shown("MainMenuView") && !t.Shown("BattlePassView"));
}

TEST_F(HubTest, TheSeasonsButtonTellsOfPrizesOfTheSeasonBefore) {
  Show();
  hub->Context()->Popups->Popups = MainHubPopups();
  const auto isInvited = [&] { return t.Read("content/Season/Invitation") == "CLAIM"; };
  EXPECT_FALSE(isInvited());
  metagame::MetagameSeasonCache& seasons = *services->Caches->SeasonCache;
  // Unlocks the first milestone in the cache alone. A field that is set directly tells nobody, so
  // the observers are notified by hand.
  seasons.PreviousSeason()->RewardsTrack.FreeTrack.LastUnlockedMilestoneIndex = 0;
  seasons.NotifyObservers();
  EXPECT_TRUE(isInvited());
  t.Click("content/Season");
  t.Step(2);
  EXPECT_FALSE(t.Shown("BattlePassBestNextPrize")) << "nobody can reach it any more";
  t.Click("BattlePassView/Skip");
  t.Step(1);
  t.Click("GenericPopupView/Button2");
  t.Until([&] { return !t.Shown("BattlePassView"); });
  EXPECT_FALSE(isInvited());
}

}  // namespace
}  // namespace ui
