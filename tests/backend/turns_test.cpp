#include "backend/turns.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>

#include "engine/core/until.h"

namespace backend {

TEST(TurnsTest, WhoTakesMuchLetsOthersGoFirst) {
  struct Asker {
    const char *address, *player;
    int requests, milliseconds;  // that each takes
  };
  const struct {
    std::vector<Asker> askers;  // their requests are numbered in this order
    std::vector<int> served;
  } cases[] = {
      {{{"1.1.1.1", "ann", 4, 1}, {"1.1.1.1", "bob", 1, 1}, {"2.2.2.2", "cleo", 2, 1}},
       {1, 6, 5, 7, 2, 3, 4}},
      {{{"1.1.1.1", "ann", 2, 1}, {"1.1.1.1", "", 2, 1}, {"2.2.2.2", "cleo", 1, 1}}, {1, 5, 3, 2, 4}},
      // A proxy speaks for everybody.
      {{{"127.0.0.1", "ann", 3, 1}, {"127.0.0.1", "bob", 1, 1}, {"2.2.2.2", "cleo", 1, 1}}, {1, 4, 5, 2, 3}},
      // It's their time that counts.
      {{{"1.1.1.1", "ann", 3, 30}, {"2.2.2.2", "bob", 5, 12}}, {1, 4, 5, 6, 2, 7, 8, 3}},
  };
  Turns::Clock::time_point now{};
  for (const auto& [askers, served] : cases) {
    const auto turns = std::make_shared<Turns>([&] { return now; });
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

    now += std::chrono::seconds(11);  // that was long ago
    taken.clear();
    for (const Asker& asker : {askers.front(), askers.back(), askers.front()}) ask(asker, ++request);
    EXPECT_TRUE(core::testing::Until([&] { return taken.size() == 3; }));
    EXPECT_EQ(taken, (std::vector{request - 2, request - 1, request}));
  }
}

}  // namespace backend
