#pragma once

#include "engine/core/event.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class MainMenuView;

// One thing of the home screen: its button, and what that leads to. It lives as long as the home screen and builds
// its view in the constructor, in the place that is meant for it:
//
//   SeasonButton(const HubRef& hub, MainMenuView& home)
//       : HomePart(hub), _view(&SeasonButtonView::Create(home.Place(HomePlace::Season))) {}
class HomePart : public core::Object {
 public:
  explicit HomePart(const HubRef& hub) : _hub(hub) {}

  virtual void Present() {}  // home shows, perhaps again: observe caches, show what they say
  virtual void Update() {}   // about once a second, while home shows
  virtual void Dismiss() {}
  void StopObserving() { _observing.clear(); }  // after Dismiss

 protected:
  // Until home is left.
  void Observe(core::Connection connection) { _observing.push_back(std::move(connection)); }

  const HubRef _hub;

 private:
  std::vector<core::Connection> _observing;
};

using HomeParts = std::vector<std::shared_ptr<HomePart>>;
HomeParts CreateHomeParts(const HubRef& hub, MainMenuView& home);

}  // namespace ui
