/*
 * Checks the rankings at two levels. The plain tests build entries by hand and check the row
 * models: how the top hundred and the player's surroundings are joined, how ties are ranked, where
 * a league's lines fall and how the player climbs. The RankingTest ones open the league hub over a
 * bare screen and check loading, scrolling and the choice of a champion.
 */
#include "ui/screens/ranking/ranking.h"

#include "metagame/inventory/player_inventory_cache.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/ranking/league_list.h"
#include "ui/screens/ranking/league_ranking_popups.h"

namespace ui {
namespace {

using metagame::RankingEntry;

// Both ends are included, and trophies fall as the rank number grows: rank 1 has 999, rank 150 has
// 850. Ranks here start at 1 or later, so the default player of 0 marks nobody.
std::vector<RankingEntry> Places(int32_t first, int32_t last, int32_t player = 0) {
  std::vector<RankingEntry> entries;
  for (int32_t rank = first; rank <= last; ++rank)
    entries.push_back({.Rank = rank, .Trophies = 1000 - rank, .IsPlayer = rank == player});
  return entries;
}

TEST(RankingRowsTest, TheBestAndThoseAroundThePlayerAreOneList) {
  // In the first case, 100 rows, a skip row and the 11 places from 150 to 160 make 112. Rank 155
  // is the sixth of those 11, so it is at row 100 + 1 + 5 = 106. In the last case, 101 follows 100
  // directly, so there is no gap to mark, and rank 105 is at row 104.
  const struct {
    int32_t First, Last, Player;
    int Rows;
    std::optional<int> SkipRow, PlayerRow;
  } cases[] = {
      {150, 160, 155, 112, 100, 106},         // far behind
      {95, 105, 100, 105, std::nullopt, 99},  // the two parts overlap
      {90, 100, 95, 100, std::nullopt, 94},
      {101, 110, 105, 110, std::nullopt, 104},  // right behind
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.First);
    // The player is marked in both parts, as in the second case, where rank 100 is in each and
    // must still give one row.
    const RankingRows rows = RankingRows::Join(Places(1, 100, c.Player), Places(c.First, c.Last, c.Player));
    EXPECT_EQ(rows.Count(), c.Rows);
    EXPECT_EQ(rows.PlayerRow(), c.PlayerRow);
    // A row without an entry is the skip row, so At must give null there and nowhere else.
    for (int row = 0; row < rows.Count(); ++row) EXPECT_EQ(!rows.At(row), row == c.SkipRow) << row;
    EXPECT_EQ(rows.HasSkipRow(), c.SkipRow.has_value());
    EXPECT_EQ(rows.At(rows.Count() - 1)->Rank, std::max(100, c.Last));
  }
}

TEST(RankingRowsTest, EqualsShareARank) {
  std::vector<RankingEntry> entries = Places(7, 10);
  // Sorted, these are 500, 480, 480 and 470. The ranks start from 7, as the entries' did; the two
  // equals share 8, and the next one is 10, not 9.
  for (size_t i = 0; const int32_t trophies : {470, 480, 500, 480}) entries[i++].Trophies = trophies;
  std::vector<int32_t> ranks;
  for (const RankingEntry& entry : RankingComparer::SortRanking(entries)) ranks.push_back(entry.Rank);
  EXPECT_EQ(ranks, (std::vector<int32_t>{7, 8, 8, 10}));
}

TEST(LeagueRowsTest, LinesPartThoseWhoGoUpAndDown) {
  LeagueRows rows{{.Promotion = 10, .Demotion = 10, .Entries = std::vector<metagame::LeaguePlayerEntry>(50)}};
  // Ranks 1 to 10 go up and 41 to 50 go down. The first line is at row 10, after ten players; the
  // second is at 10 + 1 + 30 = 41. The player, at index 45, has both lines above and so is at row
  // 47.
  for (int32_t i = 0; i < 50; ++i) rows.Ranking.Entries[size_t(i)].Rank = i + 1;
  rows.Ranking.Entries[45].IsPlayer = true;
  EXPECT_EQ(rows.Count(), 52);
  EXPECT_EQ(rows.PlayerRow(), 47);
  for (int row = 0; row < rows.Count(); ++row) EXPECT_EQ(!rows.At(row), row == 10 || row == 41) << row;
  // With nobody going up or down there are no lines, so rank 50 moves from row 51 to row 49. The
  // rows follow the ranking as it is now, not as it was when they were made.
  rows.Ranking.Promotion = rows.Ranking.Demotion = 0;
  EXPECT_EQ(rows.At(49)->Rank, 50);
}

TEST(LeagueRowsTest, AFewPlayersShowOnceEach) {
  // The sizes lie around 10 and 20, where the two zones of ten run out of players, meet or
  // overlap.
  for (const int32_t players : {0, 1, 8, 10, 11, 19, 20, 21}) {
    SCOPED_TRACE(players);
    LeagueRows rows{{.Promotion = 10, .Demotion = 10}};
    for (int32_t rank = 1; rank <= players; ++rank) rows.Ranking.Entries.push_back({.Rank = rank});
    int32_t shown = 0;
    for (int row = 0; row < rows.Count(); ++row) {
      const auto* entry = rows.At(row);
      // Counts up while the ranks come in order. A repeated or missing rank sets -1, and it stays
      // there, since no entry has rank 0, so the final check fails.
      if (entry) shown = entry->Rank == shown + 1 ? entry->Rank : -1;
    }
    EXPECT_EQ(shown, players);
  }
}

TEST(LeagueClimbTest, ThePlayerPassesThoseWithLessOnTheWayUp) {
  metagame::LeagueRanking before;
  // The size is read before the entry is added, so the ranks run from 1 to 4.
  for (const int64_t earnings : {400, 300, 200, 100})
    before.Entries.push_back({.Rank = int32_t(before.Entries.size()) + 1, .Earnings = earnings});
  before.Entries.push_back(
      // Earns as much as the second player.
      {.Rank = 5, .Earnings = 300, .IsPlayer = true, .PreviousEarnings = 50});
  const auto ranks = [](const LeagueClimb& climb) {
    std::vector<std::pair<int32_t, int64_t>> places;
    for (const auto& entry : climb.Ranking().Entries) places.emplace_back(entry.Rank, entry.Earnings);
    return places;
  };
  using Places = std::vector<std::pair<int32_t, int64_t>>;
  LeagueClimb climb(before, 2);
  EXPECT_FALSE(climb.CountTo(0.1f));
  // The earnings go from 50 to 300, so a tenth of the way is 50 + 25 = 75. That is still below the
  // last rival's 100, so no place changes and CountTo returns false.
  EXPECT_EQ(climb.Player().Earnings, 75);
  EXPECT_TRUE(climb.CountTo(0.5f));
  // Halfway is 50 + 125 = 175, which passes 100 but not 200. The player moves to 4 and the one
  // passed drops to 5.
  EXPECT_EQ(ranks(climb), (Places{{1, 400}, {2, 300}, {3, 200}, {4, 175}, {5, 100}}));
  EXPECT_TRUE(climb.CountTo(0.9f));
  // At 0.9 the player has 275: past 200, but still short of the second player's 300.
  EXPECT_EQ(climb.Player().Rank, 3) << "only who has less";
  EXPECT_TRUE(climb.CountTo(1.2f));
  // Anything past 1 counts as the end: the earnings stop at 300 rather than reaching 350. At the
  // end the player also goes ahead of the one with equal earnings, which the next check shows by
  // the player's mark.
  EXPECT_EQ(ranks(climb), (Places{{1, 400}, {2, 300}, {3, 300}, {4, 200}, {5, 100}}));
  EXPECT_TRUE(climb.Ranking().Entries[1].IsPlayer);
}

struct RankingTest : HubTest {
  void ShowLeagues() {
    // The hub is presented over `below`, so a test can send the back key there and ask whether the
    // hub is still open. Rankings load after the hub is shown, hence the wait for the notice to
    // go.
    services->Wireframe->PresentViewController(below);
    below->PresentViewController(CreateLeagueHubViewController(services, LeagueTab::Global));
    t.Until([&] { return !t.Shown("RankingView/LoadingNotice"); }, 60);
  }
  const std::shared_ptr<ViewController> below = core::Make<ViewControllerImplementation<CanvasView>>(
      Canvas::Create("Below").GetObject().Add<CanvasView>());
};

TEST_F(RankingTest, ThePlayersOwnRowStaysAtTheEdge) {
  ShowLeagues();
  t.Step(1);
  EXPECT_FALSE(t.Shown("OwnRow"));  // the player's own row is visible in the list
  auto& list = t.Get<RecyclingList>("RankingView/PinnedList/list");
  // As in the first joined case above: 100, a skip row and 11 around the player.
  EXPECT_EQ(list.Count(), 112);
  // The list opens at the player's row. Scrolling to the top moves it out of sight, which brings
  // up the copy at the edge.
  list.SetPositionAlong(0);
  t.Step();
  EXPECT_TRUE(t.Shown("OwnRow"));
  t.Click("OwnRow");
  t.Step(1);
  EXPECT_FALSE(t.Shown("OwnRow"));
  // The tap has scrolled the list back down to the player's surroundings.
  EXPECT_GT(list.FirstVisible(), 90);
  below->OnApplicationBackKeyPressed();
  EXPECT_FALSE(below->Presenting());
}

TEST_F(RankingTest, EachChampionHasTheirOwnRanking) {
  ShowLeagues();
  const auto& list = t.Get<RecyclingList>("RankingView/PinnedList/list");
  const auto choose = [&](const char* button) {
    t.Drag(button, {});  // a tap; Click refuses tabs, as their Toggle is switched off
    t.Step(0.1);
    // The notice must show soon after the tap. Without this check, the wait below could end before
    // loading began, and the old rows would be counted.
    EXPECT_TRUE(t.Shown("RankingView/LoadingNotice"));
    t.Until([&] { return !t.Shown("RankingView/LoadingNotice"); }, 60);
    t.Step(1);
  };
  choose("RankingView/Champions");
  EXPECT_EQ(list.Count(), 112);
  EXPECT_FALSE(t.Shown("RankingView/NoEntry"));
  // This champion, further along the strip, hasn't won any trophies yet.
  t.Drag("CharacterSelector", {-400, 0});
  t.Step(1);
  choose("CharacterSelector/cd29a05a-2253-5e23-8bfb-854792161ba7/ItemCardView");
  // The top hundred alone: a player without an entry has no surroundings, so there is no second
  // part and no skip row.
  EXPECT_EQ(list.Count(), 100);
  EXPECT_TRUE(t.Shown("RankingView/NoEntry"));
  choose("RankingView/TotalTrophies");
  EXPECT_FALSE(t.Shown("RankingView/NoEntry"));
}

TEST_F(RankingTest, TheChosenChampionIsSeenWhole) {
  metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  const std::vector<std::string> champions = CharacterRankingRoster(services).Build();
  const auto isOwned = [&](const std::string& id) { return inventory.HasItem(id); };
  // Searches from the end for the owned champion furthest along the strip, the one most likely to
  // need scrolling. The player must own at least one, as the result is used unchecked.
  const std::string champion = *std::find_if(champions.rbegin(), champions.rend(), isOwned);
  // Done before the screen opens, so that the ranking starts with this champion as the chosen one.
  inventory.EquipDeck(inventory.GetSelectedDeckAndTabIndex(champion).first->Id);
  ShowLeagues();
  t.Drag("RankingView/Champions", {});
  t.Step(1);
  // The first champion would be in view without any scrolling, and the check below would then
  // prove nothing.
  EXPECT_NE(champion, champions.front());
  EXPECT_TRUE(
      t.Find("CharacterSelector").WorldRect().Encloses(t.Find("CharacterSelector/" + champion).WorldRect()));
}

}  // namespace
}  // namespace ui
