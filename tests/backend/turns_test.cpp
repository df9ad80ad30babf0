#include "backend/turns.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>

#include "engine/core/until.h"

namespace backend {

TEST(TurnsTest, CallersWhoTookMuchTimeLetOthersGoFirst) {
  struct Asker {
    const char *address, *player;
    int requests, milliseconds;  // milliseconds that each request takes
  };
  const struct {
    std::vector<Asker> askers;  // their requests are numbered in this order
    std::vector<int> served;
  } cases[] = {
      {{{"1.1.1.1", "ann", 4, 1}, {"1.1.1.1", "bob", 1, 1}, {"2.2.2.2", "cleo", 2, 1}},
       {1, 6, 5, 7, 2, 3, 4}},
      {{{"1.1.1.1", "ann", 2, 1}, {"1.1.1.1", "bob", 2, 1}, {"2.2.2.2", "cleo", 1, 1}}, {1, 5, 3, 2, 4}},
      // Behind a proxy, whose requests come from this machine, each player counts alone.
      {{{"127.0.0.1", "ann", 3, 1}, {"127.0.0.1", "bob", 1, 1}, {"2.2.2.2", "cleo", 1, 1}}, {1, 4, 5, 2, 3}},
      // The time taken counts, not the number of requests.
      {{{"1.1.1.1", "ann", 3, 30}, {"2.2.2.2", "bob", 5, 12}}, {1, 4, 5, 6, 2, 7, 8, 3}},
  };
  FairQueue::Clock::time_point now{};
  for (const auto& [askers, served] : cases) {
    const auto turns = std::make_shared<FairQueue>([&] { return now; });
    std::vector<int> taken;
    const auto ask = [&](const Asker& asker, int request) {
      turns->Wait(inet_addr(asker.address), asker.player, [&, request, asker] {
        taken.push_back(request);
        now += std::chrono::milliseconds(asker.milliseconds);
      });
    };
    int request = 0;
    for (const Asker& asker : askers)
      for (int i = 0; i < asker.requests; ++i) ask(asker, ++request);
    EXPECT_TRUE(core::testing::Until([&] { return taken.size() == served.size(); }));
    EXPECT_EQ(taken, served);

    now += std::chrono::seconds(11);  // time taken is forgotten after ten seconds
    taken.clear();
    for (const Asker& asker : {askers.front(), askers.back(), askers.front()}) ask(asker, ++request);
    EXPECT_TRUE(core::testing::Until([&] { return taken.size() == 3; }));
    EXPECT_EQ(taken, (std::vector{request - 2, request - 1, request}));
  }
}

TEST(TurnsTest, NewcomersWaitForPlayersButNotForLong) {
  FairQueue::Clock::time_point now{};
  const auto turns = std::make_shared<FairQueue>([&] { return now; });
  std::vector<std::string> taken;
  const auto ask = [&](const char* address, const std::string& player, const char* request,
                       int milliseconds) {
    turns->Wait(inet_addr(address), player, [&, request, milliseconds] {
      taken.push_back(request);
      now += std::chrono::milliseconds(milliseconds);
    });
  };
  ask("1.1.1.1", "", "old", 1);
  ask("1.1.1.1", "", "long", 30);
  ask("2.2.2.2", "", "other", 1);
  ask("1.1.1.1", "", "latest", 12);
  for (int i = 0; i < 4; ++i) ask("1.1.1.1", "ann", "ann", 20);
  EXPECT_TRUE(core::testing::Until([&] { return taken.size() == 8; }));
  // Time that an address's players have taken counts against its newcomers, too.
  EXPECT_EQ(taken, (std::vector<std::string>{"latest", "ann", "ann", "ann", "other", "ann", "long", "old"}));
}

// Games give up after 15 s without an answer and begin anew.
TEST(TurnsTest, HundredsOfGamesThatLogInAtOnceSoonSucceed) {
  using namespace std::chrono_literals;
  constexpr int requests = 30;  // requests of one login
  struct Game {
    int answers = 0, request = 0;
  };
  struct Patience {
    FairQueue::Clock::time_point end;
    uint32_t game;
    int request;
  };
  const std::function<uint32_t(uint32_t)> addresses[] = {[](uint32_t game) { return game + 1; },
                                                         [](uint32_t game) { return game % 5 + 1; },
                                                         [](uint32_t) { return inet_addr("127.0.0.1"); }};
  for (const auto& addressOf : addresses) {
    FairQueue::Clock::time_point now{};
    const auto turns = std::make_shared<FairQueue>([&] { return now; });
    std::vector<Game> games(500);
    size_t atHome = 0;
    std::deque<Patience> waiting;
    std::function<void(uint32_t)> ask = [&](uint32_t i) {
      Game& game = games[i];
      waiting.push_back({now + 15s, i, ++game.request});
      const std::string player = game.answers == 0 ? "" : std::to_string(i);
      turns->Wait(addressOf(i), player, [&, i, request = game.request] {
        now += 2ms;
        if (request == game.request) {
          if (++game.answers < requests)
            ask(i);
          else
            ++game.request, ++atHome;
        }
        for (; !waiting.empty() && waiting.front().end <= now; waiting.pop_front())
          if (const Patience late = waiting.front(); games[late.game].request == late.request) {
            games[late.game].answers = 0;
            ask(late.game);
          }
      });
    };
    for (uint32_t i = 0; i < games.size(); ++i) ask(i);
    EXPECT_TRUE(core::testing::Until([&] { return atHome == games.size() || now.time_since_epoch() > 60s; }));
    EXPECT_LT(now.time_since_epoch(), 40s) << atHome << " are at home";
  }
}

}  // namespace backend
