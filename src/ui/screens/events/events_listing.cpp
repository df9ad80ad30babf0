#include "ui/screens/events/events_listing.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/tween.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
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
  VerticalScrollRectFade::Create(scroll.view, theme::Navy);
  view._list = &scroll.content;
  return view;
}

void EventsListingView::AddHeading(std::string_view titleKey, const theme::Tone& tone, size_t count) {
  Image& heading = theme::CreateHeading(*_list, "", tone);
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
  constexpr float between = 0.15f, growing = 0.3f;
  float delay = 0;
  for (core::Transform& row : _list->Children()) {
    if (row.GetObject().IsLeaving()) continue;
    row.SetLocalScale({});
    core::Sequence::Create(row)
        .Wait(delay += between)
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
  _rows.clear();
  TView().Clear();
  Add("events_ongoing_title", theme::Tone::Orange, events.AllOnGoing());
  Add("events_upcoming_title", theme::Tone::Blue, events.AllUpcoming());
  UpdateCards();
}

void EventsListingViewController::Add(std::string_view titleKey, const theme::Tone& tone,
                                      std::vector<Event> events) {
  const auto& remote = _hub->Services->Configuration->RemoteConfiguration();
  std::erase_if(events, [&](const Event& event) {
    return !remote.EventTypeIsEnabled(event->Type) || !EventKind::Of(event->Type);
  });
  if (events.empty()) return;
  TView().AddHeading(titleKey, tone, events.size());
  for (const Event& event : events) {
    const EventKind& kind = *EventKind::Of(event->Type);
    EventCardView& card = TView().AddCard(kind);
    card.GetObject().name =
        std::string(event->Upcoming() ? "Upcoming" : "") + std::string(core::Name(event->Type));
    kind.AddPicture(card.Picture(), *_hub);
    if (kind.Dress) kind.Dress(card, *_hub, *event);
    card.Own(card.Clicked.Add([self = core::Ref<EventsListingViewController>(this), event] {
      if (self) self->OnClicked(event);
    }));
    _rows.push_back({event, &card});
  }
}

void EventsListingViewController::OnClicked(const Event& event) {
  if (event->Upcoming())
    return _hub->Services->Wireframe->ShowMessage(
        Localizer::Localize("event_list_upcoming_description").Text);
  _hub->Services->Analytics->AccessedTournamentByEventsView(event->Type);
  EventClicked(event);
}

void EventsListingViewController::UpdateCards() {
  metagame::MetagameEventsCache& events = *_hub->Services->Caches->EventsCache;
  for (const Row& row : _rows) {
    const bool hasBegun = !row.Of->Upcoming();
    row.Card->SetCountdown(hasBegun, hasBegun ? row.Of->CountdownTo() : row.Of->TimeToStart());
    if (const auto message = EventMessage(events, *row.Of)) row.Card->SetMessage(*message);
    if (row.Of->ShouldUpdate(events.Refreshing())) events.RefreshEvents().Forget();
  }
}

}  // namespace ui
