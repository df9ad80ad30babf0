#pragma once

#include "metagame/chat/i_chat_client.h"
#include "ui/screens/social/social_tabs.h"

namespace ui {

// One page needs no button.
class SocialHubView : public RegularView, public ITabBarSelector {
 public:
  static SocialHubView& Create();

  core::Event<int32_t> TabClicked;

  TabBarItemView& AddTab(const LocalizedString& name);
  void CleanupTabs();
  void ShowBackdrop(
      RectTransform* backdrop);  // behind everything, in place of the usual ground; null: that again
  void SelectTab(int32_t index) override { SetSelected(index, true); }
  void DeselectTab(int32_t index) override { SetSelected(index, false); }
  core::SceneObject& GetTabObject() override { return _page->GetObject(); }

 private:
  void SetSelected(int32_t index, bool isSelected);  // then it takes no touch

  core::Ref<RectTransform> _tabBar, _page;
  core::Ref<core::Transform> _ground;
  std::vector<core::Ref<TabBarItemView>> _tabs;
};

// The hub's tab for friends and clubs. Which pages it has depends on the player's club.
class SocialHubViewController final : public TabBarViewController<SocialHubView>,
                                      public ITabBarItemViewController,
                                      public metagame::IChatHistoryObserver {
 public:
  explicit SocialHubViewController(const HubRef& hub);
  ~SocialHubViewController() override;

  ViewController& Controller() override { return *this; }

  SocialState GetCurrentSocialState() const;
  bool AreClubsAvailable() const;
  void UpdateTabs();  // after a change of what the state depends on
  void Show(int32_t index) override;
  void DismissImplementation(bool shouldDismissAttached) override;
  void GoTo(SocialTab tab);  // nothing happens when it isn't there

 protected:
  void Present() override;

 private:
  using Base = ui::TabBarViewController<SocialHubView>;
  void LoadClub();
  void UpdateSocialState(SocialState state);
  void AddTabs(SocialState state);
  void OnTab(int32_t index);
  void PlayMusic(int32_t index);
  void OnUnreadMessagesUpdate(int32_t count) override;  // of the club's chat
  void UpdateSlamMessage();                             // a slam has begun, or its courts are open again

  const HubRef _hub;
  const std::shared_ptr<metagame::IChatClient> _chat;  // null without any clients
  SocialState _currentState = SocialState::Undefined;
  std::vector<SocialTabRow> _rows;  // of the tabs that there are
  std::string _loadedClub;          // or the one that loads
  core::Connection _clubChanged, _slamChanged;
};

}  // namespace ui
