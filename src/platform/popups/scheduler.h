#pragma once

#include "engine/core/time.h"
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
  // Before all that wait. Neither the game nor the network is asked whether it may load.
  void ForceShowPopup(const std::string& popupId) { PutForward(popupId, Rank::Forced); }
  // Before all that wait but forced ones, once the game allows it.
  void EnqueuePopupWithTag(const std::string& popupId) { PutForward(popupId, Rank::Tagged); }
  void OnResourceErrorDownload(const std::string& popupId, const std::string& error);
  bool HasPendingPopups() const { return !_waiting.empty(); }
  void DequeueNextPopup();               // if none shows and one can
  void SetNetworkEnabled(bool enabled);  // without, none begins to show
  void TryHidePopup();

  // Somebody has asked for it, and it doesn't wait any more. Also of what nobody else is told.
  core::Event<const std::string& /*popupId*/, const std::string& /*error*/> OnGivenUp;

 private:
  enum class Rank : uint8_t { Forced, Tagged, Usual };
  // In the order in which they come.
  struct Waiting {
    std::string popupId;
    Rank rank = Rank::Usual;
    double since = core::Time::UnscaledNow();
  };
  // The popup whose turn it is. It has no controller in the moment before it loads.
  struct Current {
    Waiting request;
    std::shared_ptr<PopupController> controller;

    const std::string& PopupId() const { return request.popupId; }
    bool WasShown() const { return controller && controller->WasShown(); }
  };
  using Queue = std::deque<Waiting>;
  // They stand in the popup's page, and are gone once it has been downloaded anew.
  struct Prices {
    std::shared_ptr<const PopupData> popup;
    bool areThere = false;  // false: they wait for the game's answer
  };

  IWebViewController& View() const { return *_context->config.webViewController; }
  void Send(std::string_view event, const std::string& popupId, IAnalytics::Parameters parameters = {}) const;
  void Fail(const std::string& popupId, const std::string& reason, const std::string& error) const;
  void Refuse(const std::string& popupId, const std::string& error) const;  // tells who asked
  bool VerifyPermissionToShowPopups(Waiting request);
  void TellDisabled(const std::string& popupId, const std::string& impression) const;
  void PutForward(const std::string& popupId, Rank rank);
  void Insert(Waiting request, bool comesBack = false);  // then before those that were asked for with it
  void EnqueueRequestToShowPopup(Waiting request, const std::string& impression = {});
  Queue::iterator FindNext();
  void LoadPopup(Waiting request);
  core::Task<> PrepareOffers(std::shared_ptr<PopupData> popup);
  bool WaitsForNewPage();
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
  Queue _waiting;
  std::optional<Current> _current;
  std::map<std::string, Prices> _prices;  // of popups on their way
  std::vector<core::Connection> _fromView;
};

}  // namespace platform
