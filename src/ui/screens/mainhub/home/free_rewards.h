#pragma once

#include "engine/core/completion.h"
#include "engine/core/task.h"
#include "engine/core/vector.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace ui {

class FreeRewardButtonView;

enum class FreeRewardKind : uint8_t { None, Coins, Widget, Strings };

// Offers a reward for watching a video, in the drawer at the left edge: coins, else a bag or wildcards, else
// strings.
class FreeRewards final : public HomePart {
 public:
  FreeRewards(const HubRef& hub, MainMenuView& home);
  void Present() override;
  void Update() override;
  void Dismiss() override;

 private:
  FreeRewardKind Offered() const;
  core::Task<> UpdateAdsPrizeConfig();
  void Show(FreeRewardKind kind);
  void Setup();
  void ReportShown() const;
  void Watch() { WatchVideo().Forget(); }
  core::Task<> WatchVideo();
  core::Task<> WatchCoinsVideo(core::Vector2 origin, core::Completion shown);
  core::Task<> WatchStringsVideo(core::Completion shown);
  core::Task<> WatchWidgetFreeRewardVideo(core::Vector2 origin);

  const core::Ref<MainMenuView> _home;
  core::Ref<FreeRewardButtonView> _button;
  FreeRewardKind _kind = FreeRewardKind::None;
  FreeRewardKind _reported = FreeRewardKind::None;  // the kind last reported as shown; None once not offered
  std::string _prizeId;                             // the prize's id if _kind is Widget, else empty
  bool _isWatching = false, _arePrizesUnknown = false;
};

}  // namespace ui
