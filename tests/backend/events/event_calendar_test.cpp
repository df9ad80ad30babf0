#include "backend/events/event_calendar.h"

#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "metagame/model/events/events_list.h"

namespace backend {

using EventCalendarTest = core::EngineTest;

// Goes through two seasons day by day, reading the list of events as clients do.
TEST_F(EventCalendarTest, EachKindOfEventEndsAndComesAgain) {
  using enum metagame::MetagameEventType;
  Services services(core::Folders::Data(), core::Folders::Content() / "metagame", "");
  const std::shared_ptr<const foundation::IClock> clock(std::shared_ptr<void>(), &services.clock);
  std::map<metagame::MetagameEventType, std::set<std::string>> seen;
  std::set<std::string> seasons;
  for (int day = 0; day < 56; ++day, services.clock.Move(86400)) {
    const metagame::EventsList list(VisibleEvents(services), clock);
    ASSERT_EQ(list.Upcoming.size(), 7);
    for (const auto& event : list.Ongoing) {
      EXPECT_FALSE(event->Upcoming() || event->Ended()) << event->Id;
      seen[event->Type].insert(event->Id);
    }
    for (const auto& event : list.Upcoming) EXPECT_TRUE(event->Upcoming()) << event->Id;
    const bool isWeekend = (services.clock.Now() / 86400 + 3) % 7 >= 5;
    ASSERT_EQ(list.Ongoing.size(), isWeekend ? 7 : 6);
    for (const auto& event : list.Ongoing) {
      const auto next =
          std::ranges::find(list.Upcoming, event->Type, [](const auto& one) { return one->Type; });
      const auto pause = (*next)->StartDate - event->EndDate;
      EXPECT_EQ(pause, std::chrono::days(event->Type == Blitz ? 5 : 0)) << event->Id;
    }
    seasons.insert(FindEvent(services, "season").id);
  }
  for (const auto& [type, cycle] : {std::pair(Tournament, 3), {Bullseye, 7}, {BossMode, 7}, {Gacha, 28}}) {
    const auto count = static_cast<int>(seen[type].size());
    EXPECT_TRUE(count >= 56 / cycle && count <= 56 / cycle + 2) << count;
  }
  EXPECT_GE(seasons.size(), 2);
}

// Players' documents refer to seasons by number, so a new length must not renumber them.
TEST_F(EventCalendarTest, ChangesOfItsLengthHoldFromTheNextSeasonOn) {
  constexpr int64_t day = 86'400;
  const std::filesystem::path data = core::Folders::Data(), content = data / "content";
  std::filesystem::copy(core::Folders::Content() / "metagame", content);
  const json::Value boosters = json::ParseFile(content / "boosters.json");
  json::Value withDrink = boosters;
  withDrink.Set("drink", boosters.Members()[0].value);
  core::ReplaceFile(content / "boosters.json", json::Write(withDrink));
  auto services = std::make_unique<Services>(data, content, "");
  StoreCycleLengths(*services);
  CalendarEvent season = FindEvent(*services, "grand_tour");
  const auto save = [&](int days, const json::Value& withBoosters) {
    json::Value calendar = json::ParseFile(content / "event_calendar.json");
    json::Value rule = calendar["grand_tour"];
    rule.Set("days", days);
    rule.Set("entryHours", days * 24 - 2);
    calendar.Set("grand_tour", rule);
    core::ReplaceFile(content / "event_calendar.json", json::Write(calendar));
    core::ReplaceFile(content / "boosters.json", json::Write(withBoosters));
    services->Change([] { return true; });
  };
  save(56, boosters);  // refused: players may have the drink
  EXPECT_EQ(FindEvent(*services, "grand_tour", 1).end - season.end, season.end - season.start);
  for (const int days : {56, 7, 90, 28}) {
    save(days, withDrink);
    EXPECT_EQ(FindEvent(*services, "grand_tour").id, season.id);
    EXPECT_EQ(FindEvent(*services, "grand_tour").end, season.end);
    EXPECT_LE(FindEvent(*services, "grand_tour").entryLimit, season.end);

    const CalendarEvent next = FindEvent(*services, "grand_tour", 1);
    EXPECT_EQ(next.start, season.end);
    EXPECT_EQ(next.end - next.start, days * day);
    services = std::make_unique<Services>(data, content, "");
    services->clock.Move(next.start - services->clock.Now());
    EXPECT_EQ(FindEvent(*services, "grand_tour").number, season.number + 1);
    EXPECT_EQ(FindEvent(*services, "grand_tour", -1).start, season.start);
    season = next;
  }
}

}  // namespace backend
