#include <benchmark/benchmark.h>

#include "../../engine/core/allocations.h"
#include "engine/core/frame.h"
#include "engine/core/scene.h"
#include "engine/render/screen.h"
#include "engine/ui/recycling_list.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/leagues/ranking_entry.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/social/metagame_friends_cache.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/sample_services.h"
#include "ui/screens/trophyroad/trophy_road.h"

namespace {

// The whole road, up and down, once its cells exist. That makes nothing anew: the few allocations are those that the
// session's other threads make meanwhile.
void TrophyRoadScroll(benchmark::State& state) {
  render::Screen::SetResolution(540, 1170);
  ui::art::ProvideIcons();
  ui::Localization::SetPreferredLanguageAsync("en").Forget();
  const auto services = ui::SampleServices();
  std::vector<metagame::RankingEntry> friends;  // beside each marker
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
        const float share = float(step) / 60;
        list.SetPositionAlong(list.End().y * (way == 0 ? share : 1 - share));
        core::Frame::Step(1.0 / 60);
      }
  };
  scroll();
  scroll();
  const int64_t before = Allocations();
  for (auto _ : state) scroll();
  state.counters["allocations"] =
      benchmark::Counter(double(Allocations() - before), benchmark::Counter::kAvgIterations);
  services->Wireframe->Destroy();
}
BENCHMARK(TrophyRoadScroll)->Unit(benchmark::kMillisecond);

}  // namespace
