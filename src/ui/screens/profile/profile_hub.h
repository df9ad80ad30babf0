/*
 * Declares a tabbed popup in which a tab is a button in the view paired with a controller in the
 * hub. The factories return a hub with its tabs already added, and clicks then switch between them
 * by index.
 */
#pragma once

#include "ui/kit/tabbed_screen_view.h"
#include "ui/screens/profile/profile.h"

namespace ui {

class ProfileHubView : public TabbedScreenView {
 public:
  static ProfileHubView& Create();
};

// A player's profile. The local player also finds their matches and settings here.
class ProfileHubViewController : public TabBarViewController<ProfileHubView> {
 public:
  explicit ProfileHubViewController(int32_t initialTab);

  // Adds the button and the controller together, so that both lists keep the same indices and
  // OnTab can pass the clicked index straight to Show.
  template <class T>
  void AddTab(std::shared_ptr<T> tab, const LocalizedString& name) {
    TView().AddTab(name);
    AddViewController(std::move(tab));
  }

  void OnApplicationBackKeyPressed() override;

 protected:
  void Present() override;
  void Back() override { SelfDismiss(); }

 private:
  void OnTab(int32_t index) { Show(index); }

  // An index in the order of the AddTab calls, used by Present for the first showing.
  const int32_t _initialTab;
};

// For any player.
std::shared_ptr<ProfileHubViewController> CreateProfilePopupHubViewController(const Services& services,
                                                                              ProfileOptions options);
// For the local player.
enum class ProfileTab : int32_t { Profile, Matches, Settings };
std::shared_ptr<ProfileHubViewController> CreateProfilePopupHubViewController(const Services& services,
                                                                              ProfileTab tab);

}  // namespace ui
