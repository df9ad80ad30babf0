/*
 * Lists running and upcoming events as cards in one scrolling column, each group under a heading
 * with its count. Refresh filters the events from the cache into rows, and builds the column anew
 * only if the rows differ from those on screen. Between refreshes, the view's Updated event drives
 * UpdateCards, which renews countdowns and messages and requests new events when one is due.
 * Clicks that pass the checks in OnClicked go out through EventClicked, and whoever listens opens
 * the event.
 */
#include "ui/screens/events/events_listing.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/tween.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/kit/vertical_scroll_rect_fade.h"
#include "ui/screens/events/event_kinds.h"
#include "ui/screens/mainhub/hub_stage.h"

namespace ui {

EventsListingView& EventsListingView::Create() {
  RectTransform& whole = RectTransform::Create("EventsListingView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<EventsListingView>();
  RectTransform& room = CreateStageRoom(whole);
  const theme::ScrollColumn scroll = theme::CreateScrollColumn(room);
  scroll.content.GetObject().Get<Column>()->SetStyle(
      {.spacing = 34, .padding = {56, 60, 56, 24}, .stretch = true});
  VerticalScrollRectFade::CreateForPage(scroll.view);
  view._list = &scroll.content;
  return view;
}

void EventsListingView::AddHeading(std::string_view titleKey, const theme::Tone& tone, size_t count) {
  Image& heading = theme::CreateHeading(*_list, "", tone);
  heading.GetObject().name = titleKey;
  heading.takesTouches = false;
  Localizer::ApplyLocalization(&theme::CaptionOf(heading), titleKey);
  Text& number =
      theme::CreateText(heading, std::to_string(count), theme::Strong(theme::PaleGold, 50).At(Align::Right));
  number.GetRect().Fill(800, 0, 36, 0);
}

EventCardView& EventsListingView::AddCard(const EventKind& kind) {
  return EventCardView::Create(*_list, kind.NameKey, kind.DescriptionKey, *kind.Tone);
}

void EventsListingView::Clear() {
  for (core::Transform& row : _list->Children()) row.GetObject().Destroy();
}

void EventsListingView::PlayEntrance() {
  constexpr float between = 0.07f, growing = 0.3f;
  float delay = 0;
  for (core::Transform& row : _list->Children()) {
    // Rows that Clear has just destroyed may still be among the children. Skipping them keeps them
    // from using up delays.
    if (row.GetObject().IsLeaving()) continue;
    row.SetLocalScale({});
    // The exchange returns the old delay and stores the next one. The first row grows at once, the
    // fourth after 0.21 seconds, and is done at 0.51.
    core::Sequence::Create(row)
        .Wait(std::exchange(delay, delay + between))
        .Append(TweenLocalScale(row, core::Vector3::One, growing).Eased(core::Ease::OutBack));
  }
}

void EventsListingView::Update() {
  if (_updateRateLimiter.ShouldUpdate()) Updated();
}

EventsListingViewController::EventsListingViewController(const HubRef& hub)
    : ViewControllerImplementation(EventsListingView::Create()), _hub(hub) {
  TView().Updated.Add<&EventsListingViewController::UpdateCards>(this);
}

void EventsListingViewController::Present() {
  Refresh();
  TView().PlayEntrance();
}

void EventsListingViewController::Refresh() {
  const metagame::MetagameEventsCache& events = *_hub->Services->Caches->EventsCache;
  const std::vector<Event> ongoing = Listed(events.AllOnGoing()), upcoming = Listed(events.AllUpcoming());
  // Running events have to come before upcoming ones, since the rows are split by count below.
  // With two running and three upcoming, the first heading gets rows 0 and 1, the second rows 2 to
  // 4. An event that starts changes its key through IsUpcoming, so the column is rebuilt and its
  // card moves to the other heading.
  std::vector<Row> rows;
  for (const Event& event : ongoing) rows.push_back({event, false});
  for (const Event& event : upcoming) rows.push_back({event, true});
  // Keeps the cards if the events are still the same, since the player may be touching one.
  if (std::exchange(_hasHeadings, true) && std::ranges::equal(rows, _rows, {}, &Row::Key, &Row::Key)) {
    // The cards stay, but the rows take the new event objects, whose other data may have changed.
    for (size_t i = 0; i < rows.size(); ++i) _rows[i].Of = rows[i].Of;
  } else {
    // The first call always gets here, even without any rows, because _hasHeadings is still false.
    // Otherwise two empty lists would compare equal, and the heading of running events would be
    // missing.
    _rows = std::move(rows);
    TView().Clear();
    AddCards("events_ongoing_title", theme::Tone::Orange, std::span(_rows).first(ongoing.size()));
    if (!upcoming.empty())
      AddCards("events_upcoming_title", theme::Tone::Blue, std::span(_rows).subspan(ongoing.size()));
  }
  for (const Row& row : _rows) Dress(row);
  UpdateCards();
}

std::vector<EventsListingViewController::Event> EventsListingViewController::Listed(
    std::vector<Event> events) const {
  const auto& remote = _hub->Services->Configuration->RemoteConfiguration();
  // With events still locked, the list shows only because of a tournament that the player has
  // signed up for, so just tournaments remain.
  const bool isInCupOnly = !_hub->Services->Caches->EventsCache->UnlockedEvents();
  std::erase_if(events, [&](const Event& event) {
    // Dropping types without an EventKind matters beyond the looks: AddCards and Dress dereference
    // the result of EventKind::Of.
    return (isInCupOnly && event->Type != metagame::MetagameEventType::Tournament) ||
           !remote.EventTypeIsEnabled(event->Type) || !EventKind::Of(event->Type);
  });
  return events;
}

void EventsListingViewController::AddCards(std::string_view titleKey, const theme::Tone& tone,
                                           std::span<Row> rows) {
  TView().AddHeading(titleKey, tone, rows.size());
  for (Row& row : rows) {
    row.Card = &TView().AddCard(*EventKind::Of(row.Of->Type));
    row.Card->GetObject().name =
        std::string(row.IsUpcoming ? "Upcoming" : "") + std::string(core::Name(row.Of->Type));
    // The handler looks the event up by index when clicked, because Refresh may have replaced it
    // under the same card. It passes on a copy of the pointer, which keeps the event alive if the
    // click leads to new rows.
    row.Card->Own(row.Card->Clicked.Add(
        [self = core::Ref<EventsListingViewController>(this), index = size_t(&row - _rows.data())] {
          if (self) self->OnClicked(Event(self->_rows[index].Of));
        }));
  }
}

void EventsListingViewController::Dress(const Row& row) const {
  const EventKind& kind = *EventKind::Of(row.Of->Type);
  // Kept cards are dressed again at each refresh, so the previous picture has to go first.
  for (core::Transform& old : row.Card->Picture().Children()) old.GetObject().Destroy();
  kind.AddPicture(row.Card->Picture(), *_hub);
  if (kind.Dress) kind.Dress(*row.Card, *_hub, *row.Of);
}

void EventsListingViewController::OnClicked(const Event& event) {
  if (event->Upcoming()) return ShowToast(_hub->Services, "event_list_upcoming_description");
  // Once the sign-up has closed, the tournament's own screen would show the next tournament.
  if (IsEntryOver(*_hub->Services->Caches->EventsCache, *event))
    return ShowToast(_hub->Services, "tournaments_sign_up_closed");
  _hub->Services->Analytics->AccessedTournamentByEventsView(event->Type);
  EventClicked(event);
}

void EventsListingViewController::UpdateCards() {
  metagame::MetagameEventsCache& events = *_hub->Services->Caches->EventsCache;
  for (const Row& row : _rows) {
    const bool hasBegun = !row.Of->Upcoming();
    row.Card->SetCountdown(hasBegun, hasBegun ? EventCountdown(events, *row.Of) : row.Of->TimeToStart());
    // Comes after the countdown, since the message is shown in its place.
    if (const auto message = EventMessage(events, *row.Of)) row.Card->SetMessage(*message);
    // Nothing waits for the result here. The new events come in through the cache, whose observer
    // in the tab calls Refresh.
    if (row.Of->ShouldUpdate(events.Refreshing())) events.RefreshEvents().Forget();
  }
}

}  // namespace ui
