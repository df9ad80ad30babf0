/*
 * Times how long a player waits for the league standing of their club, depending on the number of
 * clubs. Services in a temporary folder get their clock moved into a contest week, and one change
 * fills the league. One player of each club then asks in turn. Afterwards the clock moves to the
 * following week, where the first twenty requests are averaged into a counter.
 */
#include <benchmark/benchmark.h>
#include <unistd.h>

#include "backend/clubs/club_contest.h"
#include "engine/core/folders.h"

namespace backend {
namespace {

// With many clubs in the league, members ask for their own club's rank, as at each login. The first requests
// of the next week are measured apart.
void ManyClubs(benchmark::State& state) {
  const auto count = static_cast<int>(state.range(0));
  const auto folder = std::filesystem::temp_directory_path() / ("many_clubs." + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  {
    // Lives in an inner block, so that it is destroyed before its folder is removed.
    Services services(folder, core::Folders::Content() / "metagame", "bench");
    const auto moveTo = [&](const ContestWeek& week) {
      // Move takes a difference, not a time. This one leads to a day after the week's start,
      // wherever the clock stood.
      services.clock.Move(week.start + 86'400 - services.clock.Now());
    };
    const ContestWeek week = ContestWeek::Next(ContestKind::League, services.clock.Now());
    moveTo(week);
    std::vector<std::string> lookers;
    const auto look = [&](const std::string& id) {
      return services.Change([&] {
        const Player& player = *services.players.Find(id);
        return LeagueOf(*Clubs(services).Of(player), player, services);
      });
    };
    services.Change([&] {
      for (int i = 0; i < count; ++i) {
        Player& player = services.players.Create().player;
        metagame::Club club;
        club.Id = club.Name = "club " + std::to_string(i);
        club.Division = "beginner";
        Clubs(services).Join(club, player);
        ClubContest contest(services, ContestKind::League, club);
        constexpr int members = 25;
        for (int member = 0; member < members; ++member) contest.Add(player.id + std::to_string(member), i);
        lookers.push_back(player.id);
      }
      return true;
    });
    size_t next = 0;
    for (auto _ : state) benchmark::DoNotOptimize(look(lookers[next++ % lookers.size()]));

    moveTo(ContestWeek::Next(ContestKind::League, week.End()));
    constexpr int firstLooks = 20;
    const auto start = std::chrono::steady_clock::now();
    // Indexes without wrapping around, so there must be at least 20 clubs.
    for (int i = 0; i < firstLooks; ++i) look(lookers[i]);
    state.counters["first_of_a_week_ms"] =
        std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count() /
        firstLooks;
  }
  std::filesystem::remove_all(folder);
}
BENCHMARK(ManyClubs)->Arg(100)->Arg(4000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace backend
