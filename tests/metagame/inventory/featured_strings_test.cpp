#include "metagame/inventory/featured_strings.h"

#include "configuration/card_settings.h"
#include "foundation/time/clock.h"
#include "metagame/model/clock_at.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/online_player.h"

namespace metagame {

class FeaturedStringsTest : public OnlineTest {
 protected:
  const std::shared_ptr<ClockAt> clock = std::make_shared<ClockAt>(foundation::SystemClock().Now());
};

TEST_F(FeaturedStringsTest, OnePopupForEachPlayerWhileItsTimeLasts) {
  StartBackend();
  const OnlinePlayer player(*backend);
  MetagameFeaturedStringsCache cache;
  cache.UpdateCache(Wait(MetagameFeaturedStringsClient(player.lanes).GetFeaturedStrings()));
  ASSERT_EQ(cache.FeaturedStrings.size(), 1);
  const FeaturedString& featured = cache.FeaturedStrings[0];

  MetagameLifetimeEvents seen([&] { return player.id; });
  const auto shows = [&](bool isShopUnlocked = true, bool isEnabled = true) {
    return featured.ShouldShow(seen, isShopUnlocked, {.Enabled = isEnabled}, *clock);
  };
  EXPECT_TRUE(shows());
  EXPECT_FALSE(shows(false));
  EXPECT_FALSE(shows(true, false));
  const int64_t now = clock->now;
  for (const int64_t days : {-2, 15}) {
    clock->now = now + days * 86'400;
    EXPECT_FALSE(shows()) << days;
  }
  clock->now = now;
  seen.MarkSeen(featured.Id);
  EXPECT_FALSE(shows());

  // An incomplete answer changes nothing.
  const json::Value incomplete = json::Parse(R"({"featuredStrings": {"instances": [{"id": "new"}]}})");
  EXPECT_THROW(cache.UpdateCache(incomplete), core::Error);
  EXPECT_EQ(cache.FeaturedStrings.size(), 1);
}

TEST_F(FeaturedStringsTest, MostUsedStringsAreThoseOfTheLastWeek) {
  using Uses = std::vector<std::pair<std::string, int32_t>>;
  const std::string ids[] = {"never", "old", "rare", "usual"};
  {
    LocalMostUsedStrings strings(ids, clock);
    strings.UpdateString("old");
    clock->now += 86'400;
    for (const char* id : {"rare", "usual", "usual"}) strings.UpdateString(id);
    EXPECT_THROW(strings.UpdateString("unknown"), core::OutOfRange);
  }
  const LocalMostUsedStrings strings(ids, clock);  // as after a restart
  clock->now += 7 * 86'400 - 1;
  EXPECT_EQ(strings.GetMostUsed(), (Uses{{"usual", 2}, {"old", 1}, {"rare", 1}}));
  clock->now += 1;  // "old" was used eight days ago, and only seven count
  EXPECT_EQ(strings.GetMostUsed(), (Uses{{"usual", 2}, {"rare", 1}}));
  clock->now += 86'400;
  EXPECT_EQ(strings.GetMostUsed(), Uses());
}

}  // namespace metagame
