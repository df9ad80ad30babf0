#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class AnimatedButton;
class BullseyePrizeStrip;
class DateCountdown;
class Image;
class RectTransform;
class Text;
struct LocalizedString;

// The event's page in the hub: its prizes, the time left, and the button that starts a match.
class BullseyeMainMenuView : public RegularView {
 public:
  static BullseyeMainMenuView& Create(const Services& services);

  core::Event<> PlayClicked, HelpClicked;
  core::Event<const std::string&> StringClicked;  // with the racket string's id

  void SetupTeaser(int64_t teaserTimeLeft);
  void SetupRunning(int64_t eventTimeLeft);
  void SetupExpiring(int64_t ticketExpireTimeLeft);
  void SetupFinished();
  void SetPlayInteractable(bool interactable);

 private:
  void AddTopPrize(const Services& services, RectTransform& panel);
  void Show(std::string_view labelKey, std::optional<int64_t> seconds, bool isOpen);

  core::Ref<DateCountdown> _countdown;
  core::Ref<AnimatedButton> _playButton;
};

class BullseyeMainMenuViewController final : public ViewControllerImplementation<BullseyeMainMenuView> {
 public:
  explicit BullseyeMainMenuViewController(const HubRef& hub);

 protected:
  void Present() override;

 private:
  core::Task<> UpdateTime();
  void ShowTime();
  void OnPlay() { Play().Forget(); }
  core::Task<> Play();
  void Help();
  void ShowString(const std::string& id);

  const HubRef _hub;
  bool _isBusy = false;
};

}  // namespace ui
