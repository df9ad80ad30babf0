#pragma once

#include "metagame/chat/i_chat_client.h"
#include "ui/screens/social/social_tabs.h"

namespace ui {

// Shows one page at a time. Buttons switch between the pages; a single page has none.
class SocialHubView : public RegularView, public ITabBarSelector {
 public:
  static SocialHubView& Create();

  core::Event<int32_t> TabClicked;

  TabBarItemView& AddTab(const LocalizedString& name);
  void CleanupTabs();
  void ShowBackdrop(RectTransform* backdrop);  // replaces the usual background; null restores it
  void SelectTab(int32_t index) override { SetSelected(index, true); }
  void DeselectTab(int32_t index) override { SetSelected(index, false); }
  core::SceneObject& GetTabObject() override { return _page->GetObject(); }

 private:
  void SetSelected(int32_t index, bool isSelected);  // a selected tab takes no touches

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
  void UpdateTabs();  // call when GetCurrentSocialState() may have changed
  void Show(int32_t index) override;
  void DismissImplementation(bool shouldDismissAttached) override;
  void GoTo(SocialTab tab);  // no-op if there is no such tab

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
  void UpdateSlamMessage();                             // announces a club slam on the hub's button

  const HubRef _hub;
  const std::shared_ptr<metagame::IChatClient> _chat;  // null if Services has no Clients
  SocialState _currentState = SocialState::Undefined;
  std::vector<SocialTabRow> _rows;  // of the tabs that exist now
  std::string_view _slamMessage;    // text key of the message about the slam; empty: none
  std::string _loadedClub;          // id of the club that was loaded last, or is being loaded
  bool _isClubFresh = false;        // whether a club was loaded since the hub opened
  core::Connection _clubChanged, _slamChanged;
};

}  // namespace ui
