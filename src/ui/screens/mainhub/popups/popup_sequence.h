#pragma once

#include "engine/core/task.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"

namespace ui {

// The popups that greet a player who comes home, one after the other: as many as operators allow, then only
// those that must be seen. Popups that become due later wait until nothing else is going on.
class PopupSequence : public core::Object {
 public:
  explicit PopupSequence(const HubRef& hub);

  core::Event<> Finished;

  bool Begin(LifecycleState state);  // false if the player is about to leave home. No-op while running
  bool IsRunning() const { return _isRunning; }
  bool Suppressed = false;   // set by tutorials: no popup is shown
  bool FollowsLink = false;  // set while a link leads the player away from home: popups wait

  // True while popups that greet the player at the program's start haven't all shown.
  bool GreetsAtStart() const { return _isRunning && _state == LifecycleState::ColdStart; }

  // Shows popups that something else has made due: an order, an invitation, downloaded characters.
  void TryPresentDeferredTriggers();

  // Calls `showAction` once all characters are downloaded. Until then, no popup opens by itself.
  void ShowAfterRemoteCharacters(std::function<void()> showAction);
  bool HasPendingGatedShowActions() const { return _pendingGatedShowActions > 0; }

 private:
  core::Task<> ShowAfterRemoteCharactersAsync(std::function<void()> showAction);
  bool CanPresentDeferredTriggers() const;
  bool TryPresent(MainHubTrigger trigger);
  void TryPresentUnlessKept(MainHubTrigger trigger);
  void PresentDeferredSoon();
  bool IsLeavingHome() const;
  bool IsSuppressed() const;
  void BeginSoon();
  void Continue();
  void OnPopupPresentationFinished(bool wasSeen);
  void GoOn();
  void End();

  const HubRef _hub;
  const std::unique_ptr<IPriorityTrigger> _priorityTrigger;
  LifecycleState _state = LifecycleState::ColdStart;
  std::deque<MainHubTrigger> _regularConsumingTriggers, _mandatoryConsumingTriggers;
  int32_t _presentedPopupCount = 0, _pendingGatedShowActions = 0;
  bool _isRunning = false, _isMandatoryOnly = false;
  bool _isPresenting = false;  // inside the call that shows a popup
};

}  // namespace ui
