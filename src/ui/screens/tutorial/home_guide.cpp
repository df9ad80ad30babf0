/*
 * Keeps an overlay above the hub while a guide runs, and asks the derived class in each Dispatch
 * phase what to point at. Look decides whether hints may show at all, and Show passes on only
 * changes. End may be called at any time, also by the destructor.
 */
#include "ui/screens/tutorial/home_guide.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/frame.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/tutorial/tutorial_overlay.h"

namespace ui {

HomeGuide::~HomeGuide() { End(); }

ViewController& HomeGuide::Top() const { return _hub->Hub->TopPresentedViewController(); }
bool HomeGuide::IsHomeOnTop() const {
  return !_hub->Hub->Presenting() && _hub->Hub->IsShown(MainHubTab::MainMenu);
}

void HomeGuide::Begin() {
  if (IsRunning()) return;
  // Matches the new overlay, which shows nothing yet. _reported is kept, so a restarted guide
  // doesn't report a step again.
  _shown = {};
  _overlay = CreateTutorialOverlayViewController(_hub->Services);
  _hub->Hub->AttachViewController(_overlay, RelativeViewPlacement::Above);
  _looking = core::Frame::Add(core::Phase::Dispatch, "guide at home", [this] { Look(); });
}

void HomeGuide::End() {
  _looking = {};
  const auto overlay = std::exchange(_overlay, nullptr);
  if (!overlay || !_hub || !_hub->Hub) return;  // the hub is being left
  _hub->Hub->DettachViewController(*overlay);
}

void HomeGuide::Look() {
  if (!_hub->Hub || _hub->Services->Matches->IsAway()) return Show({});
  const Hint next = Next();
  // Next() may have called End, which leaves no overlay to show the hint on.
  if (IsRunning()) Show(next);
}

void HomeGuide::Show(const Hint& hint) {
  if (hint == _shown) return;
  _shown = hint;
  if (!hint.Target) return _overlay->Hide();
  if (hint.Reached && std::ranges::find(_reported, hint.Reached) == _reported.end()) {
    _reported.push_back(hint.Reached);
    (*_hub->Services->Analytics.*hint.Reached)();
  }
  constexpr float gap = 50, nearest = 180;
  // Half the target's height plus the gap, but at least 180: a target 300 high gives 200, one 100
  // high gives 180.
  TutorialOverlayConfig config{.Target = hint.Target,
                               .BlocksBackground = hint.BlocksBackground,
                               .MessageOffset = {0, std::max(nearest, hint.Target->Rect().height / 2 + gap)}};
  if (!hint.Text.empty()) config.Message = Localizer::Localize(hint.Text);
  _overlay->Display(config);
}

}  // namespace ui
