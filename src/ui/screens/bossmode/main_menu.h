#pragma once

#include "engine/core/cancel.h"
#include "engine/core/task.h"
#include "metagame/events/boss_mode.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/events/event_menu.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class CharacterPicture;
class DateCountdown;
class RewardHandler;
class ScrollView;

// The menu of a boss mode event: the giant, and a row for each stage.
class BossModeMainMenuView : public ScreenView {
 public:
  static BossModeMainMenuView& Create();

  core::Event<> HelpClicked, PlayClicked;
  core::Event<const metagame::BossModeStage&> InfoClicked;  // on the stage that can be played

  void SetGiantCharacter(const Services& services, const std::string& characterId,
                         std::string_view messageKey);
  void SetLuckyBlock();  // for events in which players hit a block instead of a giant
  void SetStages(const Services& services, std::vector<metagame::BossModeStage> stages);
  void SetTimer(int64_t secondsToEnd);

 private:
  void AddStage(const Services& services, const metagame::BossModeStage& stage, bool isPlayable);

  void OnInfo() { InfoClicked(_playable); }

  metagame::BossModeStage _playable;
  core::Ref<CharacterPicture> _giant;
  core::Ref<Text> _message;
  core::Ref<DateCountdown> _countdown;
  core::Ref<ScrollView> _scroll;
  core::Ref<RectTransform> _stages;
};

// Returns the stage to play next: the current one, or the last one again if all are completed. Returns null
// if there are no stages.
const metagame::BossModeStage* CurrentPlayableStage(std::span<const metagame::BossModeStage> stages);

class BossModeMainMenuViewController final : public ScreenViewController<BossModeMainMenuView>,
                                             public IEventMenuViewController {
 public:
  explicit BossModeMainMenuViewController(const HubRef& hub);

  void Destroy() override;

 protected:
  void Present() override;

 private:
  void OnPlay() { Play().Forget(); }
  void OnHelp();
  void OnInfo(const metagame::BossModeStage& stage);
  void ShowStages();
  core::Task<> Play();
  core::Task<> ClaimPendingReward();
  core::Task<> CountDown();
  const metagame::MetagameBossModeCache& Event() const;

  const HubRef _hub;
  const std::shared_ptr<RewardHandler> _rewards;
  core::Connection _observing;
  core::CancelSource _closing;
  bool _hasEntered = false, _isBusy = false;
};

// Compares the player's stats with the boss's.
ViewController::Pointer CreateBossModeStatsInfoPopupViewController(const Services& services,
                                                                   const metagame::BossModeStage& stage);

ViewController::Pointer CreateBossModeMainViewController(const HubRef& hub);

}  // namespace ui
