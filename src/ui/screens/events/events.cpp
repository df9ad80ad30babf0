/*
 * Runs the hub's tab for events, which holds either the list, a teaser or the screen of one event.
 * CurrentState sums up the caches, and the copy in _shown tells later whether a change needs a new
 * screen, a refreshed list or nothing. Clicks in the list arrive at PresentEvent, which opens the
 * event over the hub or has ShowEvent put its screen into the tab. _current is the kind of event
 * whose screen the tab holds, and null for the list and the teaser. The tab's button is worked out
 * separately, from the same caches.
 */
#include "ui/screens/events/events.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "foundation/client/game_monitor.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/free_kick_pass.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/events/tournament_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/events/event_kinds.h"
#include "ui/screens/events/event_teaser.h"
#include "ui/screens/events/events_listing.h"
#include "ui/screens/mainhub/hub_tabs.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"
#include "ui/screens/mainhub/scene/hub_scene.h"
#include "ui/screens/mainhub/scene/main_hub_camera.h"

namespace ui {

using metagame::MetagameEventsCache;

static const std::shared_ptr<MetagameEventsCache>& EventsOf(const HubRef& hub) {
  return hub->Services->Caches->EventsCache;
}

EventsViewController::EventsViewController(const HubRef& hub) : HubStage(hub, "EventsView") {
  const auto& caches = *_hub->Services->Caches;
  // These changes matter to the tab's button alone, so they don't touch the screen. Only the
  // events cache itself can lead to a new one.
  const auto update = [this](const auto&...) { UpdateTabBarItem(); };
  _observing.push_back(caches.EventsCache->AddCacheObserverCallback([this](const auto&) { EventsChanged(); },
                                                                    /*addOnly=*/true));
  _observing.push_back(caches.EventsCache->TournamentCache()->SeenTransition.Add(update));
  _observing.push_back(caches.EventsCache->BullseyeCache()->SeenTransition.Add(update));
  _observing.push_back(caches.FreeKickPassCache->AddCacheObserverCallback(update));
}

EventsViewController::Shown EventsViewController::CurrentState() const {
  const MetagameEventsCache& events = *EventsOf(_hub);
  const auto& [next, signedUp] =
      std::pair(events.TournamentCache()->NextTournament(), events.TournamentCache()->SignedTournament());
  // A tournament "t5" with two brackets gives "t5/2". When the player reaches the third round this
  // becomes "t5/3", which counts as a change although the id is the same. The tournament that the
  // player has signed up for goes before the next one.
  Shown shown{State::ListingEvents,
              signedUp ? signedUp->Id() + "/" + std::to_string(signedUp->Brackets.size())
              : next   ? next->Id
                       : "",
              events.RefreshToken()};
  const auto isOn = [&remote = _hub->Services->Configuration->RemoteConfiguration()](const Event& event) {
    return remote.EventTypeIsEnabled(event->Type);
  };
  const auto& list = events.EventsList();
  // Signing up for a tournament gives access to the list even while events are locked. The list
  // then leaves out all other kinds.
  if (!events.UnlockedEvents() && !signedUp)
    shown.Now = State::Locked;
  else if (!list || (std::ranges::none_of(list->Ongoing, isOn) && std::ranges::none_of(list->Upcoming, isOn)))
    shown.Now = State::NoEvents;
  return shown;
}

void EventsViewController::Present() {
  _hub->Services->FpsMonitor->Start("Events");
  UpdateViewController();
  _hub->Popups->PresentAny({MainHubTrigger::TournamentTransition});
  // The hub's camera stays off while the tab shows. Dismiss turns it on again.
  _hub->Scene->Camera().SetCameraActive(false);
  _hub->Services->Analytics->StartMarker("EventsView");
  // Comes before the button's update, which asks the same cache what to announce.
  EventsOf(_hub)->TournamentCache()->UpdateTournamentSeenInfo();
  UpdateTabBarItem();
}

void EventsViewController::Dismiss() {
  _hub->Services->Analytics->StopMarker("EventsView");
  // Forgets the event, so that the tab starts with the list or the teaser the next time.
  _current = nullptr;
  HubStage::Dismiss();
  // The scene may already be gone when the tab is dismissed.
  if (_hub->Scene) _hub->Scene->Camera().SetCameraActive(true);
  _hub->Services->FpsMonitor->Complete();
}

void EventsViewController::PresentListing() {
  _current = nullptr;
  UpdateViewController();
}

void EventsViewController::PresentEvent(const Event& event, bool isFromHome) {
  const EventKind* const kind = EventKind::Of(event->Type);
  // Events of unknown kinds are ignored, and so is any event while the tab would show a teaser
  // instead of the list.
  if (!kind || CurrentState().Now != State::ListingEvents) return;
  if (!kind->IsAvailable(*EventsOf(_hub))) {
    logging::Error("Multiple Events: Unsupported event type {0}", {core::Name(event->Type)});
    if (event->Ended()) ShowToast(_hub->Services, "event_ended");
    return;
  }
  // Opening the tab shows the end of a tournament's round. One that has ended since then is shown now.
  const bool hasRoundEnded = event->Type == configuration::MetagameEventType::Tournament &&
                             EventsOf(_hub)->TournamentCache()->HasPendingTransition() &&
                             !_hub->Hub->Presenting();
  // Both coroutines take their arguments by value, since they may still be running when
  // PresentEvent has returned and the caller's `event` is gone.
  _opening.Start([&] { return kind->Open ? kind->Open(_hub, event) : ShowEvent(kind, isFromHome); });
  if (hasRoundEnded) _hub->Popups->PresentAny({MainHubTrigger::TournamentTransition});
}

core::Task<> EventsViewController::ShowEvent(const EventKind* kind, bool isFromHome) {
  if (kind->Prepare) {
    const core::Task<bool> preparing = kind->Prepare(_hub);
    const bool isReady = co_await preparing;
    // The player may have moved to another tab while the art was loading. The event is then
    // dropped.
    if (!isReady || !_hub->Hub->IsShown(MainHubTab::Events)) co_return;
  }
  const Pointer screen = kind->CreateScreen(_hub);
  if (!screen) co_return;
  // The state changes only now that the screen exists. An opening that fails or is given up leaves
  // the previous screen and its state as they were.
  _current = kind;
  _isFromHome = isFromHome;
  _shown = CurrentState();
  ShowScreen(screen, ExitControl::Back);
}

void EventsViewController::OnBack() {
  if (_isFromHome) return _hub->Hub->Show(MainHubTab::MainMenu);
  PresentListing();
}

void EventsViewController::PresentEventByType(configuration::MetagameEventType type) {
  const auto& list = EventsOf(_hub)->EventsList();
  if (!list) return;
  // Looks at running events only. If none has this type, or the list hasn't arrived, nothing
  // happens.
  const auto event = std::ranges::find(list->Ongoing, type, [](const Event& event) { return event->Type; });
  if (event != list->Ongoing.end()) PresentEvent(*event);
}

void EventsViewController::UpdateViewController() {
  _shown = CurrentState();
  // The event's screen goes first, so a change of state creates it anew instead of leading back to
  // the list. Prepare needn't run again, since ShowEvent sets _current only after it has
  // succeeded. If no screen can be created, the tab falls back to the list or the teaser.
  if (_current)
    if (const Pointer screen = _current->CreateScreen(_hub)) return ShowScreen(screen, ExitControl::Back);
  _current = nullptr;
  if (_shown.Now == State::ListingEvents) {
    const auto listing = core::Make<EventsListingViewController>(_hub);
    listing->EventClicked.Add<&EventsViewController::OpenClicked>(this);
    return ShowScreen(listing, ExitControl::Tabs);
  }
  const auto teaser = core::Make<EventTeaserViewController>(_hub->Services);
  if (_shown.Now == State::Locked)
    teaser->SetUpEventsLocked(EventsOf(_hub)->MinEventTour());
  else
    teaser->SetUpComingSoon();
  ShowScreen(teaser, ExitControl::Tabs);
}

void EventsViewController::EventsChanged() {
  if (!_hub->Hub) return;  // a popup may keep this tab alive after its hub has closed
  // Comes before the early returns below, because the button needs updating even if this tab has
  // no screen at the moment.
  UpdateTabBarItem();
  const Shown now = CurrentState();
  if (!Screen() || now == _shown) return;
  // An event's own screen stays open, whatever else has changed.
  if (_current && now.Now == _shown.Now && now.Tournament == _shown.Tournament) {
    // Only the refresh token can differ here. Storing it keeps the next comparison from finding
    // the same change again.
    _shown = now;
    return;
  }
  const auto listing = std::dynamic_pointer_cast<EventsListingViewController>(Screen());
  // Covers a switch between list and teaser, and also an event's screen whose tournament has moved
  // on: _current is still set then, so that screen is created anew.
  if (!listing || now.Now != State::ListingEvents) return UpdateViewController();
  _shown = now;
  // Refreshing the list in place lets it keep its cards when the events are the same.
  listing->Refresh();
}

// The tab's button announces what the player shouldn't miss.
void EventsViewController::UpdateTabBarItem() {
  MainHubTabBarItemView* const button = FindTabItem(_hub, MainHubTab::Events);
  if (!button) return;
  const MetagameEventsCache& events = *EventsOf(_hub);
  const metagame::MetagameBullseyeCache& bullseye = *events.BullseyeCache();
  const metagame::MetagameTournamentCache& tournaments = *events.TournamentCache();
  const metagame::MetagameFreeKickPassCache& pass = *_hub->Services->Caches->FreeKickPassCache;
  const char* message = nullptr;
  const bool hasBullseye = bullseye.UnlockedBullseye() && (bullseye.CanStart() || bullseye.IsActive());
  // A bullseye that runs or can start claims the button's message. Tournaments then get neither
  // message nor highlight, even if bullseye has nothing to announce. The badge further down
  // doesn't depend on this, and can show along with a message.
  if (hasBullseye) {
    if (bullseye.ShouldSeeFreeTicket())
      message = "bullseye_free_ticket";
    else if (bullseye.ShouldSeeLastHours())
      message = "bullseye_last_days";
  } else if (tournaments.UnlockedTournaments() && tournaments.ShouldShowTournamentRegistration()) {
    message = "tab_bar_event_available";
  }
  if (message)
    button->ActivateMessage(Localizer::Localize(message));
  else if (!hasBullseye && tournaments.UnlockedTournaments() && tournaments.ShouldShowTournamentHighlight())
    button->ActivateHighlight();
  else
    button->DeactivateMessage();
  // Once free kick has left the list, the back end gives the remaining prizes by itself.
  const bool hasPassPrize =
      events.FreeKickCache()->IsViewable() &&
      (pass.HasUnclaimedReachedFreeMilestone() || pass.HasUnclaimedReachedPaidMilestone());
  if (hasPassPrize || (tournaments.UnlockedTournaments() && tournaments.ShouldShowTournamentTeaser()))
    button->ActivateBadge("!");
  else
    button->DeactivateBadge();
}

}  // namespace ui
