/*
 * Points out the power display in the lineup, once, to players who have seen the popup about level
 * caps. A short storyboard waits and then presents an overlay on its own host. Finishing stops the
 * storyboard and records the tutorial as seen; dismissing only stops it, so it can be presented
 * again.
 */
#include "ui/screens/tutorial/level_cap_tutorial.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/lineup/lineup_view.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/tutorial/storyboard.h"
#include "ui/screens/tutorial/tutorial_overlay.h"

namespace ui {

using Seen = metagame::MetagamePlayerCache::Seen;

bool LineupLevelCapTutorial::HasToShowLevelCapTutorial() const {
  const metagame::MetagamePlayerCache& player = *_hub->Services->Caches->PlayerCache;
  return player.HasSeen(Seen::CapLevelPopup) && !player.HasSeen(Seen::LineupLevelCapTutorial);
}

void LineupLevelCapTutorial::PresentTutorial(const LineupView& lineup) {
  Dismiss();
  // The step keeps a reference to the lineup, which must outlive the delay. _storyboard is set
  // before Run because the step uses it.
  _storyboard = &StoryboardPresenter::Begin(_hub->Services, *_hub->Hub)
                     .Delay(0.1f)
                     .ThenExecuteAndPause([this, &lineup] { ShowTutorialOverlay(lineup); });
  _storyboard->Run();
}

void LineupLevelCapTutorial::ShowTutorialOverlay(const LineupView& lineup) {
  const auto overlay = CreateTutorialOverlayViewController(_hub->Services);
  _storyboard->Host().PresentViewController(overlay);
  overlay->Display({.Target = &lineup.PowerHolder(),
                    .Message = Localizer::Localize("lineup_level_cap_tutorial_button_description"),
                    .MessageOffset = {45, 75},
                    .MessageAnchor = TutorialOverlayConfig::DialogAnchorType::Right});
}

void LineupLevelCapTutorial::FinishTutorial() {
  // Finding the display without a tutorial on screen doesn't count as having seen it.
  if (!_storyboard) return;
  Dismiss();
  _hub->Services->Caches->PlayerCache->SetSeen(Seen::LineupLevelCapTutorial);
}

void LineupLevelCapTutorial::Dismiss() {
  if (_storyboard) _storyboard->Stop();
}

}  // namespace ui
