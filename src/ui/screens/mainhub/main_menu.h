#pragma once

#include "engine/core/cancel.h"
#include "ui/kit/tab_bar.h"
#include "ui/screens/mainhub/home/home_part.h"
#include "ui/screens/mainhub/main_menu_view.h"
#include "ui/screens/mainhub/popups/priority_trigger.h"

namespace ui {

class PopupSequence;

// The home tab. It holds its parts and the popups that greet the player. What the buttons do is in the parts
// (home/).
class MainMenuViewController final : public TabBarItemViewController<MainMenuView> {
 public:
  static constexpr const char* kMainMenuViewControllerId = "MainMenuViewControllerId";

  explicit MainMenuViewController(const HubRef& hub);
  ~MainMenuViewController() override;

  void SkipNextPresentAnimation() override { _shouldAnimate = false; }
  void GotFocus() override;
  void Destroy() override;

  template <class T>
  T& Part() const {
    for (const auto& part : _parts)
      if (T* found = dynamic_cast<T*>(part.get())) return *found;
    throw core::InvalidOperation("the home screen has no such part");
  }

  PopupSequence& Popups() const { return *_popups; }
  void Greet();  // begins the popups, unless the player is about to leave home
  const core::CancelToken& Token() const { return _token.Token(); }  // cancelled when home is left or reshown
  // True while the player is away for a match, or while popups are showing or about to.
  bool IsBusyPresenting() const;

  static LifecycleState State() { return _lifecycleState; }
  static void SetRegainFocus() { _lifecycleState = LifecycleState::RegainFocus; }

 protected:
  void Present() override;
  void Dismiss() override;
  void Back() override;

 private:
  void OnUpdate();
  void OnMainHubModalDismissed(ViewController& dismissed);
  void ReportStrings() const;

  // Both values belong to the whole program.
  static inline LifecycleState _lifecycleState = LifecycleState::ColdStart;
  static inline int64_t _lastColdStart = 0;  // UTC day of the last greeting for ColdStart, since 1970

  const HubRef _hub;
  const HomeParts _parts;
  const std::shared_ptr<PopupSequence> _popups;
  core::CancelSource _token;
  bool _shouldAnimate = true;
};

}  // namespace ui
