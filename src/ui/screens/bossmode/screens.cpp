/*
 * Lists the boss mode menu and its stats popup as screens that can be opened on their own. Both
 * makers first wait in LoadBosses, because what they open reads the event from the cache.
 */
#include "engine/core/dispatch_queue.h"
#include "engine/core/frame.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "ui/screens/bossmode/main_menu.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/sample_hub.h"
#include "ui/screens/screen_list.h"

namespace ui {

namespace {

// Waits for the event: new accounts receive their events a little later.
const metagame::MetagameBossModeCache& LoadBosses(const Services& services) {
  const metagame::MetagameBossModeCache& bosses = *services->Caches->EventsCache->BossModeCache();
  // Has no time limit. Each pass handles posted work and steps a frame, so that the data can
  // arrive while this loop blocks the caller.
  while (!bosses.IsAvailable()) {
    core::DispatchQueue::WaitForPost(std::chrono::milliseconds(1));
    core::Frame::Step(0.01);
  }
  return bosses;
}

ViewController::Pointer MakeBossModeMenu(const Services& services) {
  // Only the wait matters here; the menu's controller reads the event itself.
  LoadBosses(services);
  return MakeHubThenOpen(services, [](MainHubViewController& hub) {
    hub.PresentViewController(CreateBossModeMainViewController(hub.Context()));
    hub.SetActiveStateTo(false);  // the hub can't be seen or touched
  });
}
ViewController::Pointer MakeBossModeStats(const Services& services) {
  // Needs an event with at least one stage.
  return CreateBossModeStatsInfoPopupViewController(services, LoadBosses(services).Stages().front());
}

constexpr ListedScreen kBossModeScreens[] = {{"BossModeMainMenuView", MakeBossModeMenu, 3},
                                             {"BossModeStatsInfoPopupView", MakeBossModeStats}};

}  // namespace

constinit const ScreenFolder BossModeScreens{"bossmode", kBossModeScreens, false, /*HasScene=*/true};

}  // namespace ui
