#pragma once

#include "ui/kit/tabbed_screen_view.h"
#include "ui/screens/inbox/inbox.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class MainHubTabBarItemView;

class InboxHubView : public TabbedScreenView {
 public:
  static InboxHubView& Create();

  // If the whole inbox is a tab of another screen, its view becomes part of that canvas and has no back
  // button.
  void AddAsSubview(View* parentView, RelativeViewPlacement placement, float depthOffset) override;
  float GetDepth() const override;
  void SelectTab(int32_t index) override { SetSelected(index, true); }
  void DeselectTab(int32_t index) override { SetSelected(index, false); }

 private:
  void SetSelected(int32_t index, bool isSelected);  // the selected tab takes no touches
};

ENUM(InboxTab, int32_t, News, Events, Inbox, None)  // None: whichever has something new

// The player's mail, with a tab for each kind. The whole inbox may itself be a tab of another screen.
class InboxHubViewController : public TabBarViewController<InboxHubView>, public ITabBarItemViewController {
  using Base = ui::TabBarViewController<InboxHubView>;

 public:
  static constexpr std::string_view NameKey = "tab_inbox_label", Icon = "mail";  // for its tab's button

  InboxHubViewController(const HubRef& hub, InboxTab initial);
  ViewController& Controller() override { return *this; }
  void SetupTabItemView(MainHubTabBarItemView& tabItemView) const;  // shows on the button how much is new

  void AddTab(InboxTab tab, const InboxPage& page, std::shared_ptr<InboxViewController> controller);
  void OnApplicationBackKeyPressed() override;

 protected:
  void Present() override;
  void Dismiss() override;
  void Back() override {
    if (!IsTab()) SelfDismiss();
  }

 private:
  bool IsTab() const { return static_cast<bool>(ITabBarItemViewController::TabBarViewController); }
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
