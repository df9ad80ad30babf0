#pragma once

#include "engine/core/task.h"
#include "metagame/model/events/events_list.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/mainhub/hub_context.h"

namespace metagame {
class MetagameEventsCache;
}

namespace ui {

class EventCardView;
class RectTransform;
struct LocalizedString;

namespace theme {
struct Tone;
}

// What differs between kinds of events: the card's look, and the screen that it leads to.
struct EventKind {
  using Event = std::shared_ptr<metagame::EventItem>;

  configuration::MetagameEventType Type;
  std::string_view NameKey, DescriptionKey;
  const theme::Tone* Tone;
  void (*AddPicture)(RectTransform& place, const HubContext& hub);

  bool (*IsAvailable)(const metagame::MetagameEventsCache& events);
  // Creates the event's screen within the tab. Null for events that open over the hub.
  ViewController::Pointer (*CreateScreen)(const HubRef& hub);
  core::Task<> (*Open)(HubRef hub, Event event);
  // Called before the event's screen shows in the tab, to load its art. Returns false if the screen can't be
  // shown.
  core::Task<bool> (*Prepare)(HubRef hub) = nullptr;
  // Gives the card the look of this particular event.
  void (*Dress)(EventCardView& card, const HubContext& hub, const metagame::EventItem& event) = nullptr;

  static const EventKind* Of(configuration::MetagameEventType type);  // null: players see no such events
};

// Returns the seconds that the card of a running event counts down, as the event's own screen does.
int64_t EventCountdown(const metagame::MetagameEventsCache& events, const metagame::EventItem& event);

// Returns a text to show instead of the countdown, such as that a prize is waiting, or none.
std::optional<LocalizedString> EventMessage(const metagame::MetagameEventsCache& events,
                                            const metagame::EventItem& event);
// True for a running tournament that the player hasn't signed up for, and can't any more.
bool IsEntryOver(const metagame::MetagameEventsCache& events, const metagame::EventItem& event);

}  // namespace ui
