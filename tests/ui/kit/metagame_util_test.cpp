/*
 * Checks how durations, large numbers, file sizes, places and dates are written for players. Many
 * of the words depend on the selected language, so the fixture starts each test in English, and
 * some tests change to Spanish on the way.
 */
#include "ui/kit/metagame_util.h"

#include "engine/core/engine_test.h"
#include "foundation/time/clock.h"
#include "ui/kit/localization/localization.h"

namespace ui {
namespace {

struct MetagameUtilTest : core::EngineTest {
  MetagameUtilTest() {
    Localization::Reset();
    Localization::SetPreferredLanguageAsync("en").Forget();
  }
  ~MetagameUtilTest() override { Localization::Reset(); }
};

using U = MetagameUtil;

TEST_F(MetagameUtilTest, FormatsDurations) {
  struct Case {
    int64_t seconds;
    std::string_view pretty, toDays, full, simple, ago;
  };
  // The formats differ in how much they leave out. 91800 s are 1 day, 1 hour and 30 minutes: the
  // full form shows all of it, the short one stops after the hour, and the simple one counts 25
  // whole hours. Below a minute, a chat message is from just now.
  for (const auto& c : std::vector<Case>{
           {0, "0s", "0s", "0s", "0s", "Just now"},
           {59, "59s", "59s", "59s", "59s", "Just now"},
           {120, "2m 0s", "2m 0s", "2m 0s", "2m", "2m ago"},
           {3600, "1h", "1h", "1h 0m 0s", "1h", "1h 0m ago"},
           {3720, "1h 2m", "1h 2m", "1h 2m 0s", "1h", "1h 2m ago"},
           {86400, "1d", "1 day", "1d 0h 0m 0s", "24h", "1d 0h 0m ago"},
           {91800, "1d 1h", "1 day", "1d 1h 30m 0s", "25h", "1d 1h 30m ago"},
           {2 * 86400, "2d", "2 days", "2d 0h 0m 0s", "48h", "2d 0h 0m ago"},
       }) {
    EXPECT_EQ(U::PrettyStringFromSeconds(c.seconds), c.pretty);
    EXPECT_EQ(U::PrettyStringFromSecondToDays(c.seconds), c.toDays);
    EXPECT_EQ(U::PrettyStringFromSecondsFull(c.seconds), c.full);
    EXPECT_EQ(U::SimplePrettyStringFromSeconds(c.seconds).Text, c.simple);
    EXPECT_EQ(U::PrettyStringFromSecondsChatMessage(c.seconds).Text, c.ago);
  }
}

TEST_F(MetagameUtilTest, OffersEndByTheServersTime) {
  constexpr int64_t serverTime = 1'500'000'000;  // different from the device's clock
  // The clock is given milliseconds, but Now returns seconds.
  const foundation::SafeClock clock(serverTime * 1000);
  // The 30 minutes beyond 1d 1h leave room for time that passes during the test.
  EXPECT_EQ(U::PrettyStringFromSeconds(serverTime + 91'800 - clock.Now()), "1d 1h");
}

TEST_F(MetagameUtilTest, ShortensNumbers) {
  EXPECT_EQ(U::FormatBigNumber(9999, 1), "9,999");
  EXPECT_EQ(U::FormatBigNumber(12345, 1), "12.3K");
  // A decimal of zero is left out.
  EXPECT_EQ(U::FormatBigNumber(-12000, 1), "-12K");
  // The smallest value has no positive counterpart in int64_t, so simply negating it would
  // overflow.
  EXPECT_EQ(U::FormatBigNumber(std::numeric_limits<int64_t>::min(), 0), "-9Qi");
  struct Short {
    int64_t number;
    std::string western, cjk;
  };
  // Western steps are thousands and CJK steps ten thousands: 12,345 is 12.3a in one and 1.2a in
  // the other. Beyond the last step the number itself grows, so 5'000'000'000'000 gives 50,000b,
  // that is 50,000 times 100,000,000.
  constexpr std::string_view steps[] = {"", "a", "b"};
  for (const auto& [number, western, cjk] : {Short{999, "999", "999"},
                                             {5000, "5a", "0.5a"},
                                             {12'345, "12.3a", "1.2a"},
                                             {200'000'000, "200b", "2b"},
                                             {5'000'000'000'000, "5,000,000b", "50,000b"}}) {
    EXPECT_EQ(U::FormatBigNumberWestern(number, steps), western);
    EXPECT_EQ(U::FormatBigNumberCJK(number, steps), cjk);
  }
  EXPECT_EQ(U::FormatBytesWithSuffix(1023, "0.0").first, "1023.0 B");
  EXPECT_EQ(U::FormatBytesWithSuffix(1536, "0.0"), std::pair(std::string("1.5 KB"), U::SizeFormat::KBytes));
  // The cast comes before the shift, as 3 << 40 doesn't fit an int. Sizes go no higher than GB
  // here.
  EXPECT_EQ(U::FormatBytesWithSuffix(uint64_t(3) << 40, "0").first, "3072 GB");
  std::string places;
  // 11, 12, 13 and 111 take "th" in spite of their last digit.
  for (const int place : {1, 2, 3, 4, 11, 12, 13, 21, 111}) places += U::FormatOrdinal(place) + " ";
  EXPECT_EQ(places, "1st 2nd 3rd 4th 11th 12th 13th 21st 111th ");
  Localization::SetPreferredLanguageAsync("es").Forget();
  EXPECT_EQ(U::FormatOrdinal(5), "#5");
}

TEST_F(MetagameUtilTest, NamesTheDaysOfTournaments) {
  // Takes the end of a range that starts on 5 March 2026. Month and year are written once where
  // both ends share them.
  const auto range = [](int month, int day, int year, bool displayYear) {
    constexpr int noon = 12;  // the same day nearly everywhere
    return U::TournamentDateFormat(*core::DateTime::FromDate(2026, 3, 5, noon),
                                   *core::DateTime::FromDate(year, month, day, noon), displayYear);
  };
  EXPECT_EQ(range(3, 5, 2026, false), "5 MAR");
  EXPECT_EQ(range(3, 9, 2026, true), "5 - 9 MAR 2026");
  EXPECT_EQ(range(4, 3, 2026, false), "5 MAR  - 3 APR");
  EXPECT_EQ(range(1, 3, 2027, true), "5 MAR  2026 - 3 JAN 2027");
  Localization::SetPreferredLanguageAsync("es").Forget();
  EXPECT_EQ(range(1, 3, 2027, false), "5 MAR  - 3 ENE");

  // The sign in TZ is reversed, so JST-9 is nine hours ahead of UTC. 20:00 on 5 March is then
  // 05:00 on 6 March. tzset makes the change take effect.
  setenv("TZ", "JST-9", 1);
  tzset();
  const core::DateTime evening = *core::DateTime::FromDate(2026, 3, 5, 20);
  EXPECT_EQ(U::TournamentDateFormat(evening, evening, false), "6 MAR") << "the device's date";
  // The environment belongs to the whole process, so the zone is put back for later tests.
  unsetenv("TZ");
  tzset();
}

}  // namespace
}  // namespace ui
