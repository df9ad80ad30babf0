#pragma once

#include "foundation/security/unique_id.h"
#include "metagame/model/events/events_list.h"
#include "ui/kit/press_guard.h"
#include "ui/screens/mainhub/hub_stage.h"

namespace ui {

struct EventKind;

// The hub's tab for events: the list of all events, or the screen of one. Events that need more room open
// over the hub.
class EventsViewController : public HubStage {
 public:
  using Event = std::shared_ptr<metagame::EventItem>;

  explicit EventsViewController(const HubRef& hub);

  void PresentEvent(const Event& event, bool isFromHome = false);  // `isFromHome`: back leads to the home tab
  void PresentEventByType(configuration::MetagameEventType type);  // the first one that runs
  void PresentListing();
  bool IsPresenting() const { return _current != nullptr; }  // true if an event's screen shows in the tab

 protected:
  void Present() override;
  void Dismiss() override;
  void OnBack() override;

 private:
  enum class State : uint8_t { Locked, NoEvents, ListingEvents };
  // What the current screen depends on. When this changes, the screen is created anew.
  struct Shown {
    State Now = State::Locked;
    std::string Tournament;  // its id, and the number of rounds that the player has reached
    foundation::UniqueId RefreshToken;
    bool operator==(const Shown&) const = default;
  };
  Shown CurrentState() const;
  core::Task<> ShowEvent(const EventKind* kind, bool isFromHome);
  void UpdateViewController();
  void EventsChanged();
  void UpdateTabBarItem();

  void OpenClicked(const Event& event) { PresentEvent(event); }

  const EventKind* _current = nullptr;
  bool _isFromHome = false;
  const PressGuard _opening;
  Shown _shown;
  std::vector<core::Connection> _observing;
};

}  // namespace ui
