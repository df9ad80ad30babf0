#pragma once

#include "ui/kit/tabbed_screen_view.h"
#include "ui/screens/inbox/inbox.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class InboxHubView : public TabbedScreenView {
 public:
  static InboxHubView& Create();
};

ENUM(InboxTab, int32_t, News, Events, Inbox, None)  // None: whichever has something new

// The player's mail, a tab for each kind.
class InboxHubViewController : public TabBarViewController<InboxHubView> {
 public:
  InboxHubViewController(const HubRef& hub, InboxTab initial);

  void AddTab(InboxTab tab, const InboxPage& page, std::shared_ptr<InboxViewController> controller);
  void OnApplicationBackKeyPressed() override;

 protected:
  void Present() override;
  void Dismiss() override;
  void Back() override { SelfDismiss(); }

 private:
  void OnTab(int32_t index) { Show(index); }
  void UpdateBadges();

  const HubRef _hub;
  const InboxTab _initial;
  struct Tab {
    InboxTab Option;
    const InboxPage& Page;
  };
  std::vector<Tab> _tabs;
  core::Connection _updates;
};

// `initialNews`: an article that opens at once.
std::shared_ptr<InboxHubViewController> CreateInboxHubViewController(const HubRef& hub, InboxTab tab,
                                                                     const std::string& initialNews = {});

}  // namespace ui
