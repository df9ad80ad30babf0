/*
 * Lists the screens of the barrel event in one folder, with fixed sample data where they need it.
 * The table pairs a name with a factory that takes the services and returns a view controller. The
 * menu waits for the event's cache and adds progress to it first, whereas the three summaries go
 * through one helper with made-up results.
 */
#include "engine/core/dispatch_queue.h"
#include "engine/core/fields.h"
#include "engine/core/frame.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/minigame_cache.h"
#include "ui/screens/popabarrel/main_menu.h"
#include "ui/screens/popabarrel/match_summary.h"
#include "ui/screens/popabarrel/tutorial.h"
#include "ui/screens/screen_list.h"

namespace ui {

namespace {

// Waits for the event: new accounts receive their events a little later.
metagame::MetagamePopABarrelCache& LoadBarrels(const Services& services) {
  metagame::MetagamePopABarrelCache& barrels = *services->Caches->EventsCache->PopABarrelCache();
  // Has no time limit: the loop ends only once the cache says that it is available. Frames are
  // stepped by hand, as this call holds up its caller meanwhile.
  while (!barrels.IsAvailable()) {
    core::DispatchQueue::WaitForPost(std::chrono::milliseconds(1));
    core::Frame::Step(0.01);
  }
  return barrels;
}

// Gives the player some progress, with a prize to claim.
ViewController::Pointer MakeMenu(const Services& services) {
  constexpr int32_t xp = 190;
  // Must come before the menu is created, so that the menu is built on a cache that has the
  // points.
  LoadBarrels(services).EarnXP(xp);
  return CreatePopABarrelMainMenuViewController(services);
}

ViewController::Pointer MakeTutorial(const Services& services) {
  return core::Make<PopABarrelTutorialViewController>(services);
}

// The total of 232 equals the 190 that MakeMenu earns plus the 42 earned here, so change these
// numbers together.
ViewController::Pointer MakeSummary(const Services& services, std::optional<match::GoldenClockOptions> clocks,
                                    float penalty = 0) {
  const auto reward = [](const char* id, int32_t quantity) {
    return std::make_shared<metagame::RewardBase>(id, quantity);
  };
  return CreatePopABarrelMatchSummaryViewController(
      services,
      {.Loot = {reward("softCurrency", 60), reward("hardCurrency", 2), reward("common", 4)},
       .PenaltyPercentage = penalty,
       .EarnedXp = 42,
       .TotalXp = 232,
       .GoldenClock = std::move(clocks)},
      nullptr);
}
ViewController::Pointer MakeTimesUp(const Services& services) {
  return MakeSummary(services, match::GoldenClockOptions{{20, "", 60}, {35, "", 120}});
}
ViewController::Pointer MakeEnd(const Services& services) { return MakeSummary(services, std::nullopt); }
ViewController::Pointer MakePenalty(const Services& services) {
  return MakeSummary(services, std::nullopt, 0.25f);
}

// The summaries leave out the third value and take the default of ListedScreen.
constexpr ListedScreen kScreens[] = {{"PopABarrelMainMenuView", MakeMenu, 3},
                                     {"PopABarrelTutorialView", MakeTutorial, 3},
                                     {"PopABarrelMatchSummaryPopup", MakeTimesUp},
                                     {"PopABarrelMatchSummaryEnd", MakeEnd},
                                     {"PopABarrelMatchSummaryPenalty", MakePenalty}};

}  // namespace

constinit const ScreenFolder PopABarrelScreens{"popabarrel", kScreens};

}  // namespace ui
