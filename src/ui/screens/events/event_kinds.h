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

// What each kind of event has of its own: how its card looks, and where that leads.
struct EventKind {
  using Event = std::shared_ptr<metagame::EventItem>;

  configuration::MetagameEventType Type;
  std::string_view NameKey, DescriptionKey;
  const theme::Tone* Tone;
  void (*AddPicture)(RectTransform& place, const HubContext& hub);

  bool (*IsAvailable)(const metagame::MetagameEventsCache& events);
  // Its screen within the tab. Null: it hasn't been built yet, or opens over the hub.
  ViewController::Pointer (*CreateScreen)(const HubRef& hub);
  core::Task<> (*Open)(HubRef hub, Event event);
  // Before its screen within the tab shows: has its art ready. False: the player doesn't go there.
  core::Task<bool> (*Prepare)(HubRef hub) = nullptr;
  // What this very event has of its own on its card.
  void (*Dress)(EventCardView& card, const HubContext& hub, const metagame::EventItem& event) = nullptr;

  static const EventKind* Of(configuration::MetagameEventType type);  // null: none that players know
};

// What the card of an event that runs counts down: the same as the event's own screen.
int64_t EventCountdown(const metagame::MetagameEventsCache& events, const metagame::EventItem& event);

// In place of the countdown: what a player can do there now.
std::optional<LocalizedString> EventMessage(const metagame::MetagameEventsCache& events,
                                            const metagame::EventItem& event);
// A tournament that runs, without the player.
bool IsEntryOver(const metagame::MetagameEventsCache& events, const metagame::EventItem& event);

}  // namespace ui
