/*
 * Measures scrolling the trophy road's list to its end and back, with friends placed along it. The
 * friends go into the cache before the road is created and presented. It then runs 600 frames, ten
 * seconds of game time, and is scrolled twice unmeasured before the timing begins.
 */
#include "engine/core/scene.h"
#include "engine/ui/recycling_list.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/leagues/ranking_entry.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/social/metagame_friends_cache.h"
#include "screens_bench.h"
#include "ui/screens/trophyroad/trophy_road.h"

namespace {

// Scrolls up and down the whole road, once its cells exist.
void TrophyRoadScroll(benchmark::State& state) {
  const ScreensBench screens;
  const ui::Services services = screens.services;
  std::vector<metagame::RankingEntry> friends;  // beside each marker
  // Twenty friends, at 20, 60 and so on up to 780. The trophies differ, so they serve as unique
  // ids too.
  for (int32_t trophies = 20; trophies < 820; trophies += 40)
    friends.push_back({.Trophies = trophies, .PublicId = std::to_string(trophies)});
  const auto& player = *services->Caches->PlayerCache;
  services->Caches->FriendsCache->FriendListUpdate(friends, {.PublicID = player.PublicId()});
  const auto road = ui::CreateTrophyRoadMainViewController(services);
  services->Wireframe->PresentViewController(road);
  core::Frame::Step(1.0 / 60, 600);
  ui::RecyclingList& list = *road->TView().GetRoad(false).Front;
  const auto scroll = [&] {
    for (int way = 0; way < 2; ++way)
      for (int step = 0; step <= 60; ++step) {
        // Both ways include steps 0 and 60, so one scroll is 122 frames.
        const float share = float(step) / 60;
        list.SetPositionAlong(list.End().y * (way == 0 ? share : 1 - share));
        core::Frame::Step(1.0 / 60);
      }
  };
  scroll();
  scroll();
  ScreensBench::Measure(state, scroll);
}
BENCHMARK(TrophyRoadScroll)->Unit(benchmark::kMillisecond);

}  // namespace
