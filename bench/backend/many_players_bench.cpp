#include <benchmark/benchmark.h>
#include <malloc.h>
#include <sys/wait.h>
#include <unistd.h>

#include "backend/backend.h"
#include "backend/clubs/clubs.h"
#include "backend/services.h"
#include "backend/wallet.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/folders.h"
#include "foundation/security/unique_id.h"
#include "net/tarrow/tarrow_client.h"

namespace backend {
namespace {

using Clock = std::chrono::steady_clock;

constexpr int kPlayers = 100'000, kDevices = 30, kClubSize = 25;

double Milliseconds(const std::function<void()>& work) {
  const auto start = Clock::now();
  work();
  return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

double ResidentMegabytes() {
  malloc_trim(0);
  int64_t total = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> total >> resident;
  return static_cast<double>(resident) * getpagesize() / 1e6;
}

// A hundred thousand players as those of some weeks, in leagues and clubs of their own, a fifth of them in the grand
// tour. Made by another process, so that this one's memory is the back end's.
struct World {
  World() {
    const pid_t maker = fork();
    if (maker == 0) {
      Make();
      _exit(0);
    }
    waitpid(maker, nullptr, 0);
    std::ifstream file(folder / "tokens");
    for (std::string token; file >> token;) tokens.push_back(token);
  }
  ~World() { std::filesystem::remove_all(folder); }

  void Make() const {
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "controls.json") << R"({"newPlayer": "seasoned_player"})";
    Services services(folder, content, "bench");
    std::ofstream list(folder / "tokens");
    core::SeededRandom random(1);
    metagame::Club club;
    for (int made = 0; made < kPlayers;) {
      services.Change([&] {
        for (int i = 0; i < 1000; ++i, ++made) {
          const auto [player, token] = services.players.Create();
          Wallet(player).Add("trophies", random.Next() % 2000 - 1000);
          player.data.Set("league",
                          json::Object({{"type", "beginner"},
                                        {"leaderboardId", "beginner-1-" + std::to_string(made / 50)},
                                        {"maxLeagueType", "beginner"},
                                        {"week", 1},
                                        {"earnings", random.Next() % 1000}}));
          if (made % kClubSize == 0) {
            club = {};
            club.Id = foundation::UniqueId::Generate().ToString();
            club.Name = "Club " + std::to_string(made / kClubSize);
            club.Division = "beginner";
            club.AllowApplication = true;
          }
          Clubs(services).Join(club, player);
          if (made % (kPlayers / kDevices) == 0) list << token << '\n';
        }
        return true;
      });
      services.players.Forget([](const std::string&) { return false; });
    }
  }

  const std::filesystem::path folder = std::filesystem::temp_directory_path() /
                                       ("many_players." + std::to_string(getpid())),
                              content = core::Folders::Content() / "metagame";
  std::vector<std::string> tokens;
};

struct Device {
  explicit Device(uint16_t port) { client.Connect("127.0.0.1", port, ""); }
  bool IsConnected() const { return client.State() == net::TarrowClientState::Connected; }
  void Ask(const std::string& route, const json::Value& wish = json::Object()) {
    isWaiting = true;
    client.Request(
        "metagame." + route, json::Write(wish), -1,
        [this, route](const std::string& text) {
          if (json::Parse(text)["code"] != json::Value("DOZ-200"))
            throw std::runtime_error(route + ": " + text);
          isWaiting = false;
        },
        nullptr);
  }
  net::TarrowClient client;
  bool isWaiting = false;
};

void Until(const std::function<bool()>& holds) {
  while (!holds()) {
    core::DispatchQueue::WaitForPost(std::chrono::milliseconds(1));
    core::DispatchQueue::Run();
  }
}

void ManyPlayers(benchmark::State& state) {
  core::DispatchQueue::SetShouldThrow(true);
  const World world;
  for (auto _ : state) {
    std::unique_ptr<Backend> backend;
    state.counters["start_ms"] = Milliseconds([&] {
      backend = std::make_unique<Backend>(
          Options{.data = world.folder, .waitsForDisk = true, .looksSeldom = true, .content = world.content});
    });
    std::vector<std::unique_ptr<Device>> devices;
    state.counters["logins_ms"] = Milliseconds([&] {
      for (size_t i = 0; i < world.tokens.size(); ++i)
        devices.push_back(std::make_unique<Device>(backend->Port()));
      const auto all = [&](auto holds) {
        return [&devices, holds] { return std::ranges::all_of(devices, holds); };
      };
      Until(all([](const auto& device) { return device->IsConnected(); }));
      for (size_t i = 0; i < devices.size(); ++i)
        devices[i]->Ask("playerHandler.authenticate",
                        json::Object({{"accessToken", world.tokens[i]}, {"clientVersion", "99"}}));
      Until(all([](const auto& device) { return !device->isWaiting; }));
      for (const auto& device : devices) device->Ask("playerHandler.getPlayer");
      Until(all([](const auto& device) { return !device->isWaiting; }));
    });

    const auto measure = [&](const std::string& name, const std::string& route,
                             const json::Value& wish = json::Object()) {
      std::vector<double> times;
      for (const auto& device : devices)
        times.push_back(Milliseconds([&] {
          device->Ask(route, wish);
          Until([&] { return !device->isWaiting; });
        }));
      std::ranges::sort(times);
      state.counters[name + "_ms"] = times[times.size() / 2];
      state.counters[name + "_most_ms"] = times.back();
    };
    measure("getPlayer", "playerHandler.getPlayer");
    measure("top", "rankingHandler.getTopnGlobal");
    measure("around", "rankingHandler.getPlayersAroundPlayerGlobal");
    measure("country", "leaderboardHandler.getTopn");
    measure("character", "rankingHandler.getCharacterTopnGlobal",
            json::Object({{"characterId", "53172691-7421-4652-81ea-b91be4bd8fe5"}}));
    measure("grandTour", "rankingHandler.getTopnGlobal", json::Object({{"type", "globalgrandtour"}}));
    measure("league", "leagueHandler.getTopnLeague");
    measure("trophyRoad", "trophyRoadHandler.getPlayerProgression");
    measure("clubSearch", "clubHandler.searchClubs", json::Object({{"input", "club 399"}}));
    measure("clubs", "clubHandler.getRecommendedClubs");
    measure("ownClub", "clubHandler.getPlayerClub");

    // A change waits for the disk: one after the other, and all at once. New names, as the first is free.
    const size_t half = devices.size() / 2;
    const json::Value name = json::Object({{"name", "Benny"}});
    const double alone = Milliseconds([&] {
      for (size_t i = 0; i < half; ++i) {
        devices[i]->Ask("playerHandler.changeName", name);
        Until([&] { return !devices[i]->isWaiting; });
      }
    });
    const double together = Milliseconds([&] {
      for (size_t i = half; i < devices.size(); ++i) devices[i]->Ask("playerHandler.changeName", name);
      Until([&] {
        return std::ranges::none_of(devices, [](const auto& device) { return device->isWaiting; });
      });
    });
    state.counters["change_ms"] = alone / static_cast<double>(half);
    state.counters["change_together_ms"] = together / static_cast<double>(devices.size() - half);
    state.counters["memory_MB"] = ResidentMegabytes();
    devices.clear();
    state.counters["end_ms"] = Milliseconds([&] { backend.reset(); });
  }
}
BENCHMARK(ManyPlayers)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace backend
