/*
 * Measures a back end that holds a hundred thousand stored players, with clients that connect to
 * it over the loopback address. One benchmark keeps the back end and thirty devices in one process
 * and times its start, logins, single requests, changes and end. The other lets a forked process
 * log in hundreds of games and counts the processor time of the back end's thread alone. Both
 * first build the same World on disk and take access tokens from it. Answers arrive through the
 * dispatch queue, so whoever waits for one must keep running that queue.
 */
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
#include "foundation/values/string_extensions.h"
#include "metagame/model/downloadable_configs.h"
#include "net/tarrow/tarrow_client.h"

namespace backend {
namespace {

using Clock = std::chrono::steady_clock;

constexpr int kPlayers = 100'000, kDevices = 30, kClubSize = 25;
// Also the number of tokens that World writes, which is why Logins divides by it.
constexpr int kLogins = 600;
// How many games LogIn keeps open together. The place of a finished one goes to the next token.
constexpr size_t kLoginsAtOnce = 64;

// Wall time, so waiting for answers and for the disk counts. ProcessorMilliseconds leaves such
// waiting out.
double Milliseconds(const std::function<void()>& work) {
  const auto start = Clock::now();
  work();
  return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

// Returns free heap pages to the system first, so that memory released earlier doesn't count. The
// second number in statm is the resident size in pages, hence the page size.
double ResidentMegabytes() {
  malloc_trim(0);
  int64_t total = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> total >> resident;
  return static_cast<double>(resident) * getpagesize() / 1e6;
}

// A hundred thousand players, as after some weeks, in leagues and clubs of their own, a fifth of them in the
// grand tour. Another process creates them, so that this one's memory is the back end's alone.
struct World {
  World() {
    const pid_t maker = fork();
    if (maker == 0) {
      Make();
      // The child must neither run on into the benchmark nor run the exit handlers it inherited.
      // Make has returned by now, so its files and services are closed.
      _exit(0);
    }
    waitpid(maker, nullptr, 0);
    sync();  // or the first answer would wait until all of that is on the disk
    // The child's memory is not shared with this process, so the tokens come back through a file.
    std::ifstream file(folder / "tokens");
    for (std::string token; file >> token;) tokens.push_back(token);
  }
  ~World() { std::filesystem::remove_all(folder); }

  void Make() const {
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "controls.json") << R"({"newPlayer": "seasoned_player"})";
    Services services(folder, content, "bench");
    std::ofstream list(folder / "tokens");
    // With a fixed seed, each World gets the same sequence of numbers.
    core::SeededRandom random(1);
    // Lives outside the loops, as 25 players in a row join the same club.
    metagame::Club club;
    for (int made = 0; made < kPlayers;) {
      services.Change([&] {
        for (int i = 0; i < 1000; ++i, ++made) {
          const auto [player, token] = services.players.Create();
          Wallet(player).Add("trophies", random.Next() % 2000 - 1000);
          // Fifty players share a leaderboard: 0 to 49 are in beginner-1-0, 50 to 99 in
          // beginner-1-1, and so on, 2,000 leaderboards in all.
          player.data.Set("league",
                          json::Object({{"type", "beginner"},
                                        {"leaderboardId", "beginner-1-" + std::to_string(made / 50)},
                                        {"maxLeagueType", "beginner"},
                                        {"week", 1},
                                        {"earnings", random.Next() % 1000}}));
          // Players 0, 25, 50 and so on each start a new club, which makes 4,000 of them.
          if (made % kClubSize == 0) {
            club = {};
            club.Id = foundation::UniqueId::Generate().ToString();
            club.Name = "Club " + std::to_string(made / kClubSize);
            club.Division = "beginner";
            club.AllowApplication = true;
          }
          Clubs(services).Join(club, player);
          // Picks 600 tokens spread evenly over the players, one in each stretch of 166 or 167.
          // Player 167 is taken, as 167 * 600 leaves 200, which is below 600. Player 168 leaves
          // 800 and is not.
          if (made * int64_t{kLogins} % kPlayers < kLogins) list << token << '\n';
        }
        return true;
      });
      services.players.Forget([](const std::string&) { return false; });
    }
  }

  // Set before the constructor forks, so the process id is the parent's and both processes use the
  // same folder.
  const std::filesystem::path folder = std::filesystem::temp_directory_path() /
                                       ("many_players." + std::to_string(getpid())),
                              content = core::Folders::Content() / "metagame";
  std::vector<std::string> tokens;
};

// A player's client that counts its open requests. The callbacks hold `this`, so a device must
// stay at its address until they have run. The owners below see to that with unique_ptr, a list or
// a local variable.
struct Device {
  explicit Device(uint16_t port) { client.Connect("127.0.0.1", port, ""); }
  bool IsConnected() const { return client.State() == net::TarrowClientState::Connected; }
  // Sends the request and returns without the answer, which comes while the queue runs. Another
  // code than DOZ-200, or no answer, throws from the callback. `take` runs before the count falls,
  // so its work is done once IsWaiting is false.
  void Ask(const std::string& route, const json::Value& wish = json::Object(),
           const std::function<void(const json::Value& payload)>& take = nullptr) {
    ++unanswered;
    client.Request(
        "metagame." + route, json::Write(wish), -1,
        [this, route, take](const std::string& text) {
          const json::Value answer = json::Parse(text);
          if (answer["code"] != json::Value("DOZ-200")) throw std::runtime_error(route + ": " + text);
          if (take) take(answer["payload"]);
          --unanswered;
        },
        [route](const net::TarrowError&) { throw std::runtime_error(route + ": no answer"); });
  }
  bool IsWaiting() const { return unanswered > 0; }
  net::TarrowClient client;
  int unanswered = 0;
};

// Checks the condition, waits briefly for a post, runs the queue and checks again. If the
// condition holds from the start, the queue isn't run at all. A condition may change things as
// well, as the one in LogIn does.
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
      backend = std::make_unique<Backend>(Options{
          .data = world.folder, .waitsForDisk = true, .checksRarely = true, .content = world.content});
    });
    // Declared after the back end, so the devices are destroyed before it even when a request
    // throws.
    std::vector<std::unique_ptr<Device>> devices;
    // Three rounds, each begun when all devices are through the one before: connecting,
    // authenticating and getting the player. The result is the time of all thirty together, not of
    // one login.
    state.counters["logins_ms"] = Milliseconds([&] {
      for (int i = 0; i < kDevices; ++i) devices.push_back(std::make_unique<Device>(backend->Port()));
      const auto all = [&](auto holds) {
        return [&devices, holds] { return std::ranges::all_of(devices, holds); };
      };
      Until(all([](const auto& device) { return device->IsConnected(); }));
      // Spreads the devices over the 600 tokens: device 0 takes token 0, device 1 token 20 and
      // device 29 token 580.
      for (size_t i = 0; i < devices.size(); ++i)
        devices[i]->Ask(
            "playerHandler.authenticate",
            json::Object({{"accessToken", world.tokens[i * kLogins / kDevices]}, {"clientVersion", "99"}}));
      Until(all([](const auto& device) { return !device->IsWaiting(); }));
      for (const auto& device : devices) device->Ask("playerHandler.getPlayer");
      Until(all([](const auto& device) { return !device->IsWaiting(); }));
    });

    // Each device asks once, and the next one waits for that answer, so requests don't compete. Of
    // the 30 sorted times, the one at index 15 is reported as the typical time and the last as the
    // longest.
    const auto measure = [&](const std::string& name, const std::string& route,
                             const json::Value& wish = json::Object()) {
      std::vector<double> times;
      for (const auto& device : devices)
        times.push_back(Milliseconds([&] {
          device->Ask(route, wish);
          Until([&] { return !device->IsWaiting(); });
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
    // Eleven club names begin with this, apart from the capital: Club 399 and Club 3990 to Club
    // 3999.
    measure("clubSearch", "clubHandler.searchClubs", json::Object({{"input", "club 399"}}));
    measure("clubs", "clubHandler.getRecommendedClubs");
    measure("ownClub", "clubHandler.getPlayerClub");

    // Changes wait for the disk. Measures them one after the other, then all at once. Each player changes
    // their name for the first time, which is free.
    const size_t half = devices.size() / 2;
    const json::Value name = json::Object({{"name", "Benny"}});
    // The first fifteen devices take turns here and the other fifteen go together below, so no
    // player changes their name twice.
    const double alone = Milliseconds([&] {
      for (size_t i = 0; i < half; ++i) {
        devices[i]->Ask("playerHandler.changeName", name);
        Until([&] { return !devices[i]->IsWaiting(); });
      }
    });
    const double together = Milliseconds([&] {
      for (size_t i = half; i < devices.size(); ++i) devices[i]->Ask("playerHandler.changeName", name);
      Until([&] {
        return std::ranges::none_of(devices, [](const auto& device) { return device->IsWaiting(); });
      });
    });
    state.counters["change_ms"] = alone / static_cast<double>(half);
    // The share of one change in the total, not how long a player waited: 15 changes that take 30
    // ms together show as 2.
    state.counters["change_together_ms"] = together / static_cast<double>(devices.size() - half);
    // Read while everything is still connected, so the thirty clients in this process are
    // included.
    state.counters["memory_MB"] = ResidentMegabytes();
    // The clients go first, so that end_ms times the back end's end alone.
    devices.clear();
    state.counters["end_ms"] = Milliseconds([&] { backend.reset(); });
  }
}
// A second iteration would use the same World, where the names have been changed already, so its
// changes would not be first ones.
BENCHMARK(ManyPlayers)->Iterations(1)->Unit(benchmark::kSecond);

// Sends the requests of a game between its login and the home screen. It has the documents already.
void AskForHome(Device& device, const std::string& token, const json::Value& documents) {
  // Nothing here waits for an answer. The device counts the open requests, and its caller goes on
  // when the count is back at 0.
  device.Ask("gameAdsHandler.getAdsConfig");
  device.Ask("metagameHandler.getSegmentedConfigs");
  device.Ask("metagameHandler.get", json::Object({{"files", documents}}));
  device.Ask("playerHandler.checkVersion");
  device.Ask("towerOfFortuneHandler.getPlayerTowerOfFortune");
  for (const char* route :
       {"trophyRoadHandler.getPlayerProgression", "playerHandler.getPlayer", "eventsHandler.getVisibleEvents",
        "gemStoreHandler.getPlayerStore", "maxedCardsTradeHandler.preparePlayerMaxedCardTrade",
        "stringTradeHandler.preparePlayerStringTrade", "seasonHandler.getSeasons",
        "rollingOfferHandler.fetchRollingOffers", "championBadgeHandler.getChampionBadgeInstances",
        "playerTokensHandler.getPlayerTokens", "itemHandler.getInventory", "clubHandler.getPlayerClub",
        "clubHandler.getClubCompetitionStatus", "clubSlamHandler.getClubSlamLineup",
        "clubSlamHandler.getClubSlamStatusForPlayer", "bullseyeHandler.getPlayerBullseye",
        "eventsHandler.getPlayerTournament", "gachaHandler.getAndPreparePlayerGacha",
        "clubChestCheerUpHandler.getRequests"})
    device.Ask(route, json::Object({{"accessToken", token}}));
  for (const char* game : {"pop_a_barrel", "free_kick"})
    device.Ask("miniGameHandler.getMinigameTemplate",
               json::Object({{"accessToken", token}, {"gameType", game}}));
  for (const char* route :
       {"featuredStringsHandler.getFeaturedStrings", "playerVIPStatusHandler.getVIPVisualsEnabled",
        "titlesHandler.getTitlesConfig", "blitzHandler.getBlitz", "matchmakingHandler.getRoomsForPing"})
    device.Ask(route);
  device.Ask("gameAdsHandler.getAdsPrizeConfig", json::Object({{"accessToken", token},
                                                               {"adsPlacementType", "endMatchVideoAds"},
                                                               {"adsImpressionId", foundation::kEmptyUuid}}));
  device.Ask("clubHandler.getInvitations");
  device.Ask("stringTradeHandler.preparePlayerStringTrade");
}

// The games' side of Logins, run in the child process. A first device gets the documents without
// logging in and keeps their hashes. Then the games take the tokens in turn, and each goes through
// connecting, authenticating and asking for the home screen.
void LogIn(const std::vector<std::string>& tokens, uint16_t port) {
  json::Value documents = json::Object();
  // Each name starts with an empty string, which the hash in the first device's answer replaces.
  // The games send these hashes later.
  for (const std::string& name : metagame::DownloadableConfigs::Load().GetAllConfigs())
    documents.Set(name, "");
  Device first(port);
  Until([&] { return first.IsConnected(); });
  first.Ask("metagameHandler.get", json::Object({{"files", documents}}), [&](const json::Value& answer) {
    for (const auto& [name, document] : answer["files"].Members()) documents.Set(name, document["hash"]);
  });
  Until([&] { return !first.IsWaiting(); });

  struct Game : Device {
    Game(uint16_t port, const std::string& token) : Device(port), token(token) {}
    // Refers to an element of `tokens`, which must outlive the games and stay unchanged meanwhile.
    const std::string& token;
    // Is 1 once the login is sent, 2 once the home screen's requests are sent, and 3 when those
    // are answered.
    int asked = 0;
  };
  // Takes a game one step further if nothing is open, and returns true when it is through. This
  // changes the game, so it must run once per game and round, as erase_if does on a list.
  const auto isAtHome = [&](Game& game) {
    if (!game.IsConnected() || game.IsWaiting()) return false;
    ++game.asked;
    if (game.asked == 1)
      game.Ask("playerHandler.authenticate",
               json::Object({{"accessToken", game.token}, {"clientVersion", "99"}}));
    else if (game.asked == 2)
      AskForHome(game, game.token, documents);
    return game.asked == 3;
  };
  // In a list, elements stay where they are while others are added and erased, which the
  // callbacks' pointers rely on.
  std::list<Game> games;
  auto next = tokens.begin();
  Until([&] {
    while (next != tokens.end() && games.size() < kLoginsAtOnce) games.emplace_back(port, *next++);
    std::erase_if(games, isAtHome);
    return games.empty();
  });
}

double ProcessorMilliseconds() {  // of this thread
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// What a login costs the back end's main thread, for which everybody else waits. The games run in another
// process.
void Logins(benchmark::State& state) {
  core::DispatchQueue::SetShouldThrow(true);
  const World world;
  for (auto _ : state) {
    // Brings the port to the child, which is forked before the back end exists. A later fork would
    // copy the back end's state but only the calling thread.
    std::array<int, 2> ports{};  // a pipe
    if (pipe(ports.data()) != 0) throw std::runtime_error("no pipe");
    const pid_t games = fork();
    if (games == 0) {
      uint16_t port = 0;
      // Blocks until the back end runs and the parent has written its port.
      if (read(ports[0], &port, sizeof port) == sizeof port) LogIn(world.tokens, port);
      // Gives 0 if a port came and 1 if none did. The parent checks this status at the end.
      _exit(port == 0);
    }
    Backend backend(
        {.data = world.folder, .waitsForDisk = true, .checksRarely = true, .content = world.content});
    const uint16_t port = backend.Port();
    // Taken once the back end is up, so its start isn't counted.
    const double start = ProcessorMilliseconds();
    if (write(ports[1], &port, sizeof port) != sizeof port) throw std::runtime_error("no games");
    int status = 0;
    // WNOHANG lets this thread keep serving while the child runs. A blocking wait would leave the
    // games without answers, and they would never end.
    while (waitpid(games, &status, WNOHANG) == 0) {
      // Sleeping here costs hardly any processor time, so the length of the wait doesn't distort
      // the result.
      core::DispatchQueue::WaitForPost(std::chrono::milliseconds(200));
      core::DispatchQueue::Run();
      backend.Update();
    }
    if (status != 0) throw std::runtime_error("not everybody got in");
    // Includes the first device's request for the documents, spread over all logins. A total of
    // 3,000 ms shows as 5.
    state.counters["login_ms"] = (ProcessorMilliseconds() - start) / kLogins;
    for (const int end : ports) close(end);
  }
}
BENCHMARK(Logins)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace backend
