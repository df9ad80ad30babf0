/*
 * Shows a message, then points at the lineup's button for the move. PresentTutorial starts a
 * storyboard whose last step puts up an overlay and pauses, so the storyboard stays until Dismiss
 * stops it, for instance when OnClickPresentSignatureMoves takes over with the info popup.
 */
#include "ui/screens/tutorial/signature_moves_tutorial.h"

#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/lineup/lineup_view.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/signaturemoves/shards_progress.h"
#include "ui/screens/tutorial/storyboard.h"
#include "ui/screens/tutorial/tutorial_overlay.h"

namespace ui {

using Seen = metagame::MetagamePlayerCache::Seen;

bool SignatureMovesTutorial::HasToShowTutorial() const {
  const metagame::MetagameCacheCollection& caches = *_hub->Services->Caches;
  return _hub->Services->Configuration->RemoteConfiguration().SignatureMovesConfiguration.Enabled &&
         caches.SignatureMoveCache->HasAnySignatureMove() &&
         !caches.PlayerCache->HasSeen(Seen::SignatureMoveTutorial);
}

void SignatureMovesTutorial::PresentTutorial(const LineupView& lineup) {
  // Ends an earlier run first, so that starting again doesn't leave two guides.
  Dismiss();
  // The last step captures this and lineup without owning them, so both have to outlive the
  // storyboard. The destructor's Dismiss takes care of this object.
  _storyboard = &StoryboardPresenter::Begin(_hub->Services, *_hub->Hub)
                     .Delay(0.1f)
                     .ThenShowMessage({.Text = Localizer::Localize("signature_move_tutorial_intro")})
                     .ThenExecuteAndPause([this, &lineup] { PresentClickOnSignatureMoveOverlay(lineup); });
  _storyboard->Run();
}

void SignatureMovesTutorial::PresentClickOnSignatureMoveOverlay(const LineupView& lineup) {
  const auto overlay = CreateTutorialOverlayViewController(_hub->Services);
  _storyboard->Host().PresentViewController(overlay);
  overlay->Display({.Target = &lineup.MoveButton(),
                    .Message = Localizer::Localize("signature_move_tutorial_click"),
                    .MessageOffset = {0, 110},
                    .MessageAnchor = TutorialOverlayConfig::DialogAnchorType::Right});
  _isPointing = true;
}

// The tutorial counts as seen once the player has read what the move is good for.
void SignatureMovesTutorial::OnClickPresentSignatureMoves(
    SignatureMoveShardsProgressViewController& progress) {
  Dismiss();
  progress.ShowInfoPopup(
      [player = _hub->Services->Caches->PlayerCache] { player->SetSeen(Seen::SignatureMoveTutorial); });
}

void SignatureMovesTutorial::Dismiss() {
  _isPointing = false;
  // The Ref is empty before the first run, and Stop ignores a guide that has ended, so Dismiss can
  // be called repeatedly.
  if (_storyboard) _storyboard->Stop();
}

}  // namespace ui
