/*
 * Declares a popup around a match log, and the controller that loads the log and reports the
 * chosen entry.
 */
#pragma once

#include "engine/core/cancel.h"
#include "ui/framework/client_services.h"
#include "ui/kit/screen_view.h"

namespace metagame {
struct BattleLogEntry;
}

namespace ui {

class MatchLogView;

class ShareReplayPopupView : public ScreenView {
 public:
  static ShareReplayPopupView& Create();
  // Dereferences the ref that Create() fills, so the view has to be made there.
  MatchLogView& Matches() const { return *_matches; }

 private:
  core::Ref<MatchLogView> _matches;
};

// The player's last matches, to share one of them with the club.
class ShareReplayPopupViewController final : public ScreenViewController<ShareReplayPopupView> {
 public:
  explicit ShareReplayPopupViewController(const Services& services);

  // The entry lives only as long as the event is being raised, so listeners that keep it must copy
  // it.
  core::Event<const metagame::BattleLogEntry&> ReplaySelected;

 protected:
  void Present() override;

 private:
  void OnSelectReplay(const metagame::BattleLogEntry& entry);

  const Services _services;
};

std::shared_ptr<ShareReplayPopupViewController> CreateShareReplayPopupViewController(
    const Services& services);

}  // namespace ui
