#include "engine/core/dispatch_queue.h"
#include "engine/core/frame.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/blitz.h"
#include "metagame/events/gacha.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "ui/screens/events/blitz.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/sample_hub.h"
#include "ui/screens/screen_list.h"

namespace ui {

namespace {

using metagame::MetagameEventType;

// Waits for the events, which new accounts receive a little later, and starts the blitz as if it were a
// weekend.
void LoadEvents(metagame::MetagameEventsCache& events) {
  if (!events.UnlockedEvents()) throw core::InvalidOperation("this player has no events yet");
  while (!events.TournamentCache()->IsAvailable() || !events.GachaCache()->IsAvailable() ||
         !events.BlitzCache()->IsAvailable()) {
    core::DispatchQueue::WaitForPost(std::chrono::milliseconds(1));
    core::Frame::Step(0.01);
  }
  const auto isBlitz = [](const auto& event) { return event->Type == MetagameEventType::Blitz; };
  if (std::ranges::any_of(events.EventsList()->Ongoing, isBlitz)) return;
  const auto next = std::ranges::find_if(events.EventsList()->Upcoming, isBlitz);
  (*next)->StartDate = (*next)->VisibleDate;
  (*next)->ShouldUpdate(events.Refreshing());  // marks the change as known, or the real list would be loaded
  events.EventsList()->Rebuild();
}

void ShowEvents(MainHubViewController& hub) { hub.Show(MainHubTab::Events); }

ViewController::Pointer MakeListing(const Services& services) {
  LoadEvents(*services->Caches->EventsCache);
  return MakeHubThenOpen(services, ShowEvents);
}

ViewController::Pointer MakeTeaser(const Services& services) {
  services->Caches->EventsCache->Update(std::make_shared<metagame::EventsList>());
  return MakeHubThenOpen(services, ShowEvents);
}

ViewController::Pointer MakeBlitz(const Services& services) {
  LoadEvents(*services->Caches->EventsCache);
  return MakeHubThenOpen(services, [](MainHubViewController& hub) {
    for (const auto& event : hub.Context()->Services->Caches->EventsCache->EventsList()->Ongoing)
      if (event->Type == MetagameEventType::Blitz) OpenBlitz(hub.Context(), event).Forget();
    hub.SetActiveStateTo(false);  // the hub is hidden behind the event
  });
}

constexpr ListedScreen kScreens[] = {{"EventsListingView", MakeListing, 4},
                                     {"BlitzMainView", MakeBlitz, 2},
                                     {"EventTeaserView", MakeTeaser, 2}};  // last, as it removes all events

}  // namespace

constinit const ScreenFolder EventScreens{"events", kScreens, false, /*HasScene=*/true};

}  // namespace ui
