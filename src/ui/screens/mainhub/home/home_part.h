#pragma once

#include "configuration/performance_settings.h"
#include "engine/core/event.h"
#include "foundation/time/update_rate_limiter.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class MainMenuView;

// One element of the home screen: its button, and what that leads to. A part lives as long as the home screen
// and builds its view in its constructor, in the place that is meant for it:
//
//   SeasonButton(const HubRef& hub, MainMenuView& home)
//       : HomePart(hub), _view(&SeasonButtonView::Create(home.Place(HomePlace::Season))) {}
class HomePart : public core::Object {
 public:
  using Updates = configuration::UpdateFrequencyConfiguration;

  explicit HomePart(const HubRef& hub, float Updates::*frequency = &Updates::MainMenuView);

  // Called whenever home shows, even without Dismiss in between. Parts observe caches here, and show their
  // state.
  virtual void Present() {}
  virtual void Update() {}  // about once a second, while home shows
  void Tick() {             // each frame
    if (_updates.ShouldUpdate()) Update();
  }
  virtual void Dismiss() {}
  void StopObserving() { _observing.clear(); }  // called after Dismiss

 protected:
  // Keeps the connection until home is left.
  void Observe(core::Connection connection) { _observing.push_back(std::move(connection)); }

  const HubRef _hub;

 private:
  foundation::UpdateRateLimiter _updates;
  std::vector<core::Connection> _observing;
};

using HomeParts = std::vector<std::shared_ptr<HomePart>>;
HomeParts CreateHomeParts(const HubRef& hub, MainMenuView& home);

}  // namespace ui
