#pragma once

#include "engine/core/enumeration.h"
#include "liveops/api/liveops_tools.h"
#include "platform/popups/popup_tool.h"
#include "platform/rules/player_journey.h"
#include "ui/framework/client_services.h"

namespace platform {
class RemoteActions;
}

namespace liveops {

ENUM(LiveopsModuleType, int32_t, PopupTool, RemoteActions, PlayerJourney)

// Tells analytics once that all modules have started.
class LiveopsSendStartupAnalyticsWrapper final
    : public std::enable_shared_from_this<LiveopsSendStartupAnalyticsWrapper> {
 public:
  explicit LiveopsSendStartupAnalyticsWrapper(const ui::Services& services) : _services(services) {}
  // Also registers the module: the report waits until the returned callback is called.
  std::function<void()> GetCompletionCallbackForModule(LiveopsModuleType module);

 private:
  void OnModuleStartupComplete(LiveopsModuleType module);

  const ui::Services _services;
  std::vector<std::pair<LiveopsModuleType, bool>> _modulesStartupState;  // true: it has started
  bool _analyticsSent = false;
};

// The popups that operators send, and the rules and journeys with which they react to what players do. Popups
// show on the home screen, unless a screen there blocks them.
class RudaraLiveopsTools final : public core::Object, public ILiveopsTools {
 public:
  RudaraLiveopsTools(const ui::Services& services, std::shared_ptr<platform::OfferSeller> popupOffers,
                     std::shared_ptr<IPopupBlocker> popupBlocker = std::make_shared<PopupBlocker>());

  void Initialize() override { BlockPopups(); }
  void Dispose() override;
  void SetToolsActive(bool active) override;
  void OnApplicationPause(bool pause) override;
  void BlockPopups() override;
  void UnblockPopups() override;

  platform::PopupTool* PopupTool() const { return _popupTool.get(); }  // null after Dispose

 private:
  bool MayShowPopups() const;
  void OnJourneysAway();
  void UpdateEventsTab(const platform::PlayerJourneyState& state);

  const ui::Services _services;
  const std::shared_ptr<IPopupBlocker> _popupBlocker;
  std::shared_ptr<platform::PopupTool> _popupTool;
  std::shared_ptr<platform::PlayerJourney> _playerJourney;  // null without analytics
  std::shared_ptr<platform::RemoteActions> _remoteActions;  // likewise
  bool _onPauseRestorePopupBlocker = false;                 // popups were allowed before tools went inactive
};

}  // namespace liveops
