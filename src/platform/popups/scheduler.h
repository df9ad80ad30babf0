#pragma once

#include "platform/popups/popup_controller.h"

namespace platform {

// Decides which of the popups that were asked for shows when: one at a time, and only while the game allows it.
// The others wait.
class Scheduler : public core::Object {
 public:
  // Whoever asks for popups hears of them from the tool.
  Scheduler(const IPopupTool& tool, std::shared_ptr<const PopupContext> context);
  ~Scheduler() override;

  void AddKnownPopups(const std::vector<std::string>& popupIds);  // their download has been asked for
  void ShowPopup(const std::string& popupId, const std::string& impression);
  void ForceShowPopup(const std::string& popupId);  // before all that wait, but for others like it
  bool HasPendingPopups() const { return !_waiting.empty(); }
  void DequeueNextPopup();               // if none shows and one can
  void SetNetworkEnabled(bool enabled);  // without, none begins to show
  void TryHidePopup();

 private:
  struct Waiting {
    std::string popupId;
    double since = 0;
    bool isForced = false;
  };
  // The popup whose turn it is. It has no controller in the moment before it loads.
  struct Current {
    std::string popupId;
    std::shared_ptr<PopupController> controller;
  };

  IWebViewController& View() const { return *_context->config.webViewController; }
  void Send(std::string_view event, const std::string& popupId, IAnalytics::Parameters parameters = {}) const;
  void Fail(const std::string& popupId, const std::string& reason, const std::string& error) const;
  void Refuse(const std::string& popupId, const std::string& error) const;  // tells who asked
  bool VerifyPermissionToShowPopups(const std::string& popupId);
  void TellDisabled(const std::string& popupId, const std::string& impression) const;
  void EnqueueRequestToShowPopup(const std::string& popupId, const std::string& impression = {});
  void LoadPopup(const std::string& popupId);
  core::Task<> PrepareOffers(std::shared_ptr<PopupData> popup);
  void OnPopupWasClosed(bool goesOn);

  // Of the current popup.
  PopupController* Controller() const { return _current ? _current->controller.get() : nullptr; }
  void OnLoad();
  void OnHide();
  void OnError(const std::string& error);
  void OnExecuteAction(const PopupAction& action);

  const IPopupTool& _tool;
  const std::shared_ptr<const PopupContext> _context;
  std::set<std::string> _knownPopups;
  bool _isNetworkEnabled = true;
  std::deque<Waiting> _waiting;
  std::optional<Current> _current;
  std::map<std::string, bool> _offersReady;  // of popups on their way; false: the game hasn't answered yet
  std::vector<core::Connection> _fromView;
};

}  // namespace platform
