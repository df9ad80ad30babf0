#pragma once

#include "foundation/time/update_rate_limiter.h"
#include "metagame/model/events/events_list.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/events/event_card.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

struct EventKind;

class EventsListingView : public RegularView {
 public:
  static EventsListingView& Create();

  core::Event<> Updated;  // every second

  void AddHeading(std::string_view titleKey, const theme::Tone& tone, size_t count);
  EventCardView& AddCard(const EventKind& kind);
  void Clear();
  void PlayEntrance();  // one row after the other

 protected:
  void Update() override;

 private:
  core::Ref<RectTransform> _list;
  foundation::UpdateRateLimiter _updateRateLimiter{1};
};

// All running events, and the upcoming ones. The heading of running events also shows if there are none.
class EventsListingViewController : public ViewControllerImplementation<EventsListingView> {
 public:
  using Event = std::shared_ptr<metagame::EventItem>;

  explicit EventsListingViewController(const HubRef& hub);

  core::Event<const Event&> EventClicked;  // only for running events

  void Refresh();  // after the events have changed

 protected:
  void Present() override;

 private:
  struct Row {
    Event Of;
    bool IsUpcoming;
    core::Ref<EventCardView> Card = nullptr;
    auto Key() const { return std::tuple(Of->Type, Of->Id, IsUpcoming); }
  };
  std::vector<Event> Listed(std::vector<Event> events) const;  // without those that this game doesn't show
  void AddCards(std::string_view titleKey, const theme::Tone& tone, std::span<Row> rows);
  void Dress(const Row& row) const;
  void OnClicked(const Event& event);
  void UpdateCards();

  const HubRef _hub;
  std::vector<Row> _rows;
  bool _hasHeadings = false;
};

}  // namespace ui
