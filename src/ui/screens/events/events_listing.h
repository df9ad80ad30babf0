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

// All events that run, and those that will.
class EventsListingViewController : public ViewControllerImplementation<EventsListingView> {
 public:
  using Event = std::shared_ptr<metagame::EventItem>;

  explicit EventsListingViewController(const HubRef& hub);

  core::Event<const Event&> EventClicked;  // that runs

  void Refresh();  // once there are others

 protected:
  void Present() override;

 private:
  struct Row {
    Event Of;
    core::Ref<EventCardView> Card;
  };
  void Add(std::string_view titleKey, const theme::Tone& tone, std::vector<Event> events);
  void OnClicked(const Event& event);
  void UpdateCards();

  const HubRef _hub;
  std::vector<Row> _rows;
};

}  // namespace ui
