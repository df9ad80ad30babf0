/*
 * Offers one ongoing event on a button at PLAY and keeps its icon and text up to date. Present
 * subscribes Update to the events cache. Update asks Find for the event, keeps it in _event and
 * draws the button from it. OpenEvent works on that same _event, so a press leads to the event
 * that was drawn last.
 */
#include "ui/screens/mainhub/home/play_event.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/boss_mode.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/events/tournament_cache.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/events/event_kinds.h"
#include "ui/screens/events/events.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu_view.h"
#include "ui/theme/widgets.h"

namespace ui {

using configuration::MetagameEventType;
using metagame::MetagameEventsCache;

namespace {

// Ties an event's name in the configuration to its type, icon and condition. Find looks a row up
// by Name, Update by Type, so both have to be unique in the table.
struct EventRow {
  std::string_view Name;  // as operators write it
  MetagameEventType Type;
  const char* Icon;
  bool (*IsShown)(const MetagameEventsCache& events, const configuration::RemoteConfiguration& remote);
};
// The order of the rows has no influence on which event wins, because the configured priority list
// decides that. A new kind of event needs a row here, or Find skips its name.
constexpr EventRow kEvents[] = {
    {"tournament", MetagameEventType::Tournament, "trophy",
     [](const MetagameEventsCache& events, const configuration::RemoteConfiguration&) {
       return events.TournamentCache()->UnlockedTournaments() &&
              events.TournamentCache()->ShouldShowMainMenuPlayButton();
     }},
    {"free_kick", MetagameEventType::FreeKick, "football",
     [](const MetagameEventsCache& events, const configuration::RemoteConfiguration& remote) {
       return remote.FreeKickConfiguration.MainMenuPlayButtonEnabled && events.FreeKickCache()->IsAvailable();
     }},
    {"boss_mode", MetagameEventType::BossMode, "crown",
     [](const MetagameEventsCache& events, const configuration::RemoteConfiguration& remote) {
       return remote.BossModeConfiguration.MainMenuPlayButtonEnabled && events.BossModeCache()->IsAvailable();
     }},
};

}  // namespace

PlayEvent::PlayEvent(const HubRef& hub, MainMenuView& home) : HomePart(hub) {
  auto& button =
      theme::CreateButton<AnimatedButton>(home.Place(HomePlace::Play), "", theme::ButtonStyle::Orange);
  button.GetObject().name = "PlayEvent";
  button.GetObject().Get<Image>()->surface.Round(35);
  button.GetObject().Get<Image>()->touchMargin = 14;  // PLAY is right below
  theme::Pin(button, {0.5f, 1}, {0, 13}, {301, 70});
  button.Clicked.Add<&PlayEvent::OpenEvent>(this);
  _button = &button;
  _icon = &theme::Pin(theme::CreateIcon(button, ""), {0, 0.5f}, {46, 0}, {52, 52});
  _countdown = &theme::CaptionOf(button);
  _countdown->SetStyle(theme::Caption(theme::ButtonStyle::Orange, 40).style);  // Dress would keep capitals
  _countdown->GetRect().Fill(76, 0, 24, 0);
}

// The callback holds a bare this, so the subscription must not outlive this part.
void PlayEvent::Present() {
  Observe(_hub->Services->Caches->EventsCache->AddCacheObserverCallback([this](const auto&) { Update(); }));
}

std::shared_ptr<metagame::EventItem> PlayEvent::Find() const {
  const MetagameEventsCache& events = *_hub->Services->Caches->EventsCache;
  const auto& remote = _hub->Services->Configuration->RemoteConfiguration();
  // Until both lists are there no event is chosen, and Update hides the button.
  if (!events.EventsList() || !events.UnlockedEvents()) return nullptr;
  const auto ongoing = events.AllOnGoing();
  for (const std::string& name : remote.MainMenuPlayButtonConfiguration.EventTypePriorityOrder) {
    const auto row = std::ranges::find(kEvents, name, &EventRow::Name);
    // The end check has to come first, because a configured name without a row gives an iterator
    // that must not be dereferenced.
    if (row == std::end(kEvents) || !row->IsShown(events, remote)) continue;
    const auto event =
        std::ranges::find_if(ongoing, [&](const auto& item) { return item->Type == row->Type; });
    // A type that may be shown but has no ongoing event doesn't end the search. With the order
    // boss_mode, tournament and no boss event running, the tournament is tried next.
    if (event != ongoing.end()) return *event;
  }
  return nullptr;
}

// Reads _event without a null check, so Update calls it after its own early return.
bool PlayEvent::ShouldShowCountdown() const {
  if (_event->TimeToEnd() == 0) return false;
  if (_event->Type != MetagameEventType::Tournament) return true;
  const auto tournaments = _hub->Services->Caches->EventsCache->TournamentCache();
  // A tournament counts down while the player can still join or has signed up. When its rewards
  // transition is due, Update falls back to the event's message.
  return !tournaments->ShouldShowTournamentRewardsTransition() &&
         (_event->CanSubscribe() || tournaments->SignedTournament());
}

// Needed even if no cache has changed, because rounds and registrations open and close as time passes.
void PlayEvent::Update() {
  const auto events = _hub->Services->Caches->EventsCache;
  // Asks the event shown so far, before Find replaces it. The refresh isn't awaited, so the lines
  // below draw what the cache holds now.
  if (_event && _event->ShouldUpdate(events->Refreshing())) events->RefreshEvents().Forget();
  _event = Find();
  _button->GetObject().SetActive(_event != nullptr);
  if (!_event) return;
  // The lookup can't miss, because Find returns events whose type has a row.
  _icon->sprite = Sprites::Find(std::ranges::find(kEvents, _event->Type, &EventRow::Type)->Icon);
  const auto message = EventMessage(*events, *_event);
  _countdown->SetText(ShouldShowCountdown() ? MetagameUtil::PrettyStringFromSeconds(_event->CountdownTo())
                      : message             ? message->Text
                                            : "");
}

void PlayEvent::OpenEvent() {
  if (_event && _event->Type == MetagameEventType::Tournament)
    _hub->Services->Analytics->AccessedTournamentByMainView(_event->Type);
  // The callback takes copies, so it still opens the event that was pressed if Update replaces
  // _event in the meantime. Without an event the tab is shown and nothing is presented in it.
  _hub->Hub->Show(MainHubTab::Events, [hub = _hub, event = _event] {
    const auto tab = hub ? hub->Hub->GetViewControllerByType<EventsViewController>() : nullptr;
    if (tab && event) tab->PresentEvent(event, /*isFromHome=*/true);
  });
}

}  // namespace ui
