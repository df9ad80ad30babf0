#pragma once

#include "engine/core/event.h"
#include "ui/screens/mainhub/popups/main_hub_requests.h"
#include "ui/screens/mainhub/popups/priority_trigger.h"

namespace ui {

// How the player came home when a popup showed, for reports.
ENUM(PopupTriggerType, int32_t, None = 1, ColdStart, Restart, Transition, HomeFocus)

struct PopupTriggerConfiguration {
  PopupTriggerType TriggerType = PopupTriggerType::None;
  bool IsForced = false;  // shown even after the usual number of popups
};

// Knows which popups are due, and shows one at a time. Whoever wants a popup when the player next comes home
// sets it in `Requested`. PopupSequence decides on the order and the number of popups.
class MainHubPresentRequestPool : public core::Object {
 public:
  explicit MainHubPresentRequestPool(const HubRef& hub) : Requested(*hub->Services->HubRequests), _hub(hub) {}

  std::span<const MainHubPopup> Popups = MainHubPopups();  // all that exist

  // Raised when a popup has closed, or when none of the requested popups was due. Passes false if the player
  // has seen nothing.
  core::Event<bool> PresentationFinished;

  bool Present(MainHubTrigger trigger);  // true: it shows, or is about to
  // Shows the first one that is due. The rest of the queue stays for the next time.
  bool PresentAny(std::initializer_list<MainHubTrigger> triggers);
  bool PresentAny(std::deque<MainHubTrigger>& queue, const PopupTriggerConfiguration& configuration);
  // Shows a popup that had to wait for downloaded characters.
  bool PresentTriggersDeferredForRemoteCharacters();
  bool ShouldShowPopupTrigger(MainHubTrigger trigger) const;
  void MarkPopupsAsSeenForReengagement() const;  // all that are due

  MainHubRequests& Requested;  // shared by the whole session

  // Requests a text, given by its key, that is shown once when the player is back, even after a restart.
  static void RequestPresentMatchWarning(const Services& services, std::string_view message);
  void PresentWarnings();

 private:
  const MainHubPopup* Find(MainHubTrigger trigger) const;
  bool MustWaitForCharacters(const MainHubPopup& popup) const;
  void ClearFireAndForgetPoolIfConfigured();

  const HubRef _hub;
  PopupTriggerConfiguration _popupTriggerConfiguration;
  std::vector<MainHubTrigger> _triggersDeferredForRemoteCharacters;
};

}  // namespace ui
