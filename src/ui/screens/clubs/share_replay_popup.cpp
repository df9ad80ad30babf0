/*
 * Shows the battle log in a popup and announces the match that the player picks. Create() embeds a
 * match log in the popup, Present() loads the entries asynchronously into it, and the log's retry
 * event runs Present() again. Picking a match raises ReplaySelected and then dismisses the popup.
 */
#include "ui/screens/clubs/share_replay_popup.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/social/battle_log.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/screens/match_log/match_log_view.h"

namespace ui {

ShareReplayPopupView& ShareReplayPopupView::Create() {
  auto& view = ScreenView::Create<ShareReplayPopupView>("ShareReplayPopupView");
  view.SetupAsPopup("share_replay_title");
  view._matches = &MatchLogView::Create();
  view._matches->GetTransform().SetParent(&view.Content(), false);
  view._matches->sharesReplays = true;
  return view;
}

ShareReplayPopupViewController::ShareReplayPopupViewController(const Services& services)
    : ScreenViewController(ShareReplayPopupView::Create()), _services(services) {
  TView().Matches().SelectClicked.Add<&ShareReplayPopupViewController::OnSelectReplay>(this);
  TView().Matches().RetryClicked.Add<&ShareReplayPopupViewController::Present>(this);
}

std::shared_ptr<ShareReplayPopupViewController> CreateShareReplayPopupViewController(
    const Services& services) {
  return core::Make<ShareReplayPopupViewController>(services);
}

void ShareReplayPopupViewController::Present() {
  using Entries = std::vector<metagame::BattleLogEntry>;
  TView().Matches().ShowLoading();
  metagame::MetagameBattleLogClient(_services->ClientQueue, _services->Caches->BattleLogCache)
      .GetBattleLogs()
      .Then(this, [this](const core::Task<Entries>& history) {
        // A cancelled load leaves the view untouched, while a failed one shows the connection
        // error. Both cases are ruled out before Get() reads the entries.
        if (history.IsCancelled()) return;
        if (history.HasFailed()) return TView().Matches().ShowConnectionError();
        TView().Matches().Setup(_services, history.Get());
        TView().Matches().TransitionEnter();
      });
}

void ShareReplayPopupViewController::OnSelectReplay(const metagame::BattleLogEntry& entry) {
  // The entry may belong to the list on screen, which a listener could replace or destroy. The
  // copy lasts until this method ends.
  const metagame::BattleLogEntry selected = entry;
  // A listener may destroy this controller too, so the ref is tested before SelfDismiss().
  const auto self = core::Ref<ShareReplayPopupViewController>(this);
  ReplaySelected(selected);
  if (self) SelfDismiss();
}

}  // namespace ui
