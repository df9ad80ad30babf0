#include "backend/turns.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>

namespace backend {

TEST(TurnsTest, WhoHasManyConnectionsLetsOthersGoFirst) {
  struct Asker {
    const char *address, *player;
    int requests;
  };
  const struct {
    std::vector<Asker> askers;  // their requests are numbered in this order
    std::vector<uint64_t> served;
  } cases[] = {
      {{{"1.1.1.1", "ann", 4}, {"1.1.1.1", "bob", 1}, {"2.2.2.2", "cleo", 2}}, {1, 6, 5, 7, 2, 3, 4}},
      {{{"1.1.1.1", "ann", 2}, {"1.1.1.1", "", 2}, {"2.2.2.2", "cleo", 1}}, {1, 5, 3, 2, 4}},
      // A proxy speaks for everybody.
      {{{"127.0.0.1", "ann", 3}, {"127.0.0.1", "bob", 1}, {"2.2.2.2", "cleo", 1}}, {1, 4, 5, 2, 3}},
  };
  for (const auto& [askers, served] : cases) {
    Turns turns;
    uint64_t request = 0;
    for (const auto& [address, player, requests] : askers)
      for (int i = 0; i < requests; ++i) turns.Add(inet_addr(address), player, ++request);
    std::vector<uint64_t> taken;
    while (const auto next = turns.Take()) taken.push_back(*next);
    EXPECT_EQ(taken, served);
  }
}

}  // namespace backend
