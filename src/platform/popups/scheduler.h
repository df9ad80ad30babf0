#pragma once

#include "engine/core/time.h"
#include "platform/popups/popup_controller.h"

namespace platform {

// Decides when each requested popup shows: one at a time, and only while the game allows it. The others wait.
class Scheduler : public core::Object {
 public:
  // Raises the events of `tool`, which tell what becomes of popups.
  Scheduler(const IPopupTool& tool, std::shared_ptr<const PopupContext> context);
  ~Scheduler() override;

  void AddKnownPopups(const std::vector<std::string>& popupIds);  // their download has been asked for
  void ShowPopup(const std::string& popupId, const std::string& impression);
  // Shows a popup before all that wait. It loads without a network, and without asking the game.
  void ForceShowPopup(const std::string& popupId) { EnqueueWithRank(popupId, Rank::Forced); }
  // Shows a popup before all that wait except forced ones, once the game allows it.
  void EnqueuePopupWithTag(const std::string& popupId) { EnqueueWithRank(popupId, Rank::Tagged); }
  void OnResourceErrorDownload(const std::string& popupId, const std::string& error);
  bool HasPendingPopups() const { return !_waiting.empty(); }
  void DequeueNextPopup();               // no-op while a popup shows, or if none may
  void SetNetworkEnabled(bool enabled);  // without a network, no popup begins to show
  bool IsNetworkEnabled() const { return _isNetworkEnabled; }
  void TryHidePopup();

  // A requested popup won't show. Raised even where the tool reports no error.
  core::Event<const std::string& /*popupId*/, const std::string& /*error*/> OnGivenUp;

 private:
  enum class Rank : uint8_t { Forced, Tagged, Usual };
  // A request for a popup. Requests are ordered by rank, then by time.
  struct Waiting {
    std::string popupId;
    Rank rank = Rank::Usual;
    double since = core::Time::UnscaledNow();
    std::optional<double> enqueued;  // when its wait was reported; nullopt: it wasn't, or the wait is over
  };
  // The popup whose turn it is. It has no controller in the moment before it loads.
  struct Current {
    Waiting request;
    std::shared_ptr<PopupController> controller;

    const std::string& PopupId() const { return request.popupId; }
    bool WasShown() const { return controller && controller->WasShown(); }
  };
  using Queue = std::deque<Waiting>;
  // The prices in a popup's page. They are gone once the popup has been downloaded anew.
  struct Prices {
    std::shared_ptr<const PopupData> popup;
    bool areThere = false;  // false: waits for the game's answer
  };

  IWebViewController& View() const { return *_context->config.webViewController; }
  void Send(std::string_view event, const std::string& popupId, IAnalytics::Parameters parameters = {}) const;
  void Fail(const std::string& popupId, const std::string& reason, const std::string& error) const;
  // Reports that a requested popup won't show.
  void Refuse(const std::string& popupId, const std::string& error) const;
  bool VerifyPermissionToShowPopups(Waiting request);
  void TellDisabled(const std::string& popupId, const std::string& impression) const;
  void EnqueueWithRank(const std::string& popupId, Rank rank);
  // If `comesBack`, the request goes before those of the same rank and time, otherwise behind them.
  void Insert(Waiting request, bool comesBack = false);
  void EnqueueRequestToShowPopup(Waiting request, const std::string& impression = {});
  Queue::iterator FindNext();
  void LoadPopup(Waiting request);
  core::Task<> PrepareOffers(std::shared_ptr<PopupData> popup);
  bool RequeueIfOutdated();
  void OnPopupWasClosed(bool goesOn);

  // The current popup's controller, or null, and the handlers of its events.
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
  std::map<std::string, Prices> _prices;  // by popup id, until the popup has closed
  std::vector<core::Connection> _fromView;
};

}  // namespace platform
