#include "metagame/caches/metagame_cache.h"

#include <gtest/gtest.h>

namespace metagame {
namespace {

struct Coins : MetagameCache<Coins> {
  int32_t count = 5;
};

struct Watcher : core::Object {
  std::string name, *heard;
  void Hear(const Coins& coins) { *heard += name + std::to_string(coins.count) + " "; }
};

TEST(MetagameCacheTest, ObserversHearAtOnceAndInOrder) {
  Coins coins;
  std::string heard;
  const auto a = core::Make<Watcher>(), b = core::Make<Watcher>();
  a->name = "a";
  b->name = "b";
  a->heard = b->heard = &heard;
  coins.AddCacheObserverCallback<&Watcher::Hear>(a.get());
  coins.AddCacheObserverCallback<&Watcher::Hear>(b.get(), true);
  EXPECT_EQ(heard, "a5 ");
  coins.AddCacheObserverCallback<&Watcher::Hear>(a.get(), true);  // now the last one
  const auto last = coins.AddCacheObserverCallback([&](const Coins&) { heard += "last "; });
  heard.clear();
  coins.count = 7;
  coins.NotifyObservers();
  EXPECT_EQ(heard, "b7 a7 last ");
  coins.RemoveObserverCallback<&Watcher::Hear>(b.get());
  coins.NotifyObservers();
  EXPECT_EQ(heard, "b7 a7 last a7 last ");
}

}  // namespace
}  // namespace metagame
