#pragma once

#include "engine/core/enumeration.h"
#include "foundation/time/update_rate_limiter.h"
#include "ui/framework/view.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/tab_bar.h"

namespace ui {

class Group;
class Image;
class Text;

ENUM(NotificationType, int32_t, Message, Highlight, None)
enum class BadgeColor : uint8_t { Green, Red };

// One of the buttons at the foot of the hub. Tabs put badges and messages on theirs.
class MainHubTabBarItemView : public AnimatedButton {
 public:
  static MainHubTabBarItemView& Create(core::Transform& bar, std::string_view icon, std::string nameKey);

  void Select(float width);  // the button grows to `width`
  void Deselect(float width);
  void AnimateWidth(float width);
  bool IsSelected() const { return _isSelected; }

  void ActivateBadge(std::string_view text, BadgeColor color = BadgeColor::Red);
  void DeactivateBadge();
  void ActivateMessage(const LocalizedString& text);
  void ActivateHighlight();
  void DeactivateMessage();
  void Jump();  // the icon jumps like a ball

 protected:
  void OnEnable() override;

 private:
  bool IsUnseen() const;
  void ShowState();
  void PlaceIcon();
  void ShowNotification();
  void SetWidth(float width);

  core::Ref<Image> _imageIcon, _imageBadge, _notificationBackground, _imageMsg;
  core::Ref<Text> _labelName, _textBadge, _textMsg;
  core::Ref<Group> _selectedCanvasGroup;
  core::Ref<core::Tween> _widening, _selecting, _jumping;
  int64_t _appearedIn = -1;  // the frame
  float _width = 0, _targetWidth = 0;
  float _selection = 0;  // from 0 (not selected) to 1, for the animation
  float _jump = 0;       // how high its icon is just now
  NotificationType _notificationType = NotificationType::None;
  bool _shouldShowBadge = false, _isSelected = false;
};

// As wide as the screen: the chosen button takes 1.75 times the width of the others.
class MainHubTabBarView : public core::Behaviour {
 public:
  static MainHubTabBarView& Create(core::Transform& parent);

  MainHubTabBarItemView& AddTab(std::string_view icon, std::string nameKey);
  void SelectTab(int32_t index);
  void DeselectTab(int32_t index);
  MainHubTabBarItemView& GetItemViewAtIndex(int32_t index) const { return *_tabViews.at(size_t(index)); }
  float GetTabSize() const;

 private:
  void UpdateTabSizes();

  core::Ref<core::Transform> _rootPanel;
  std::vector<core::Ref<MainHubTabBarItemView>> _tabViews;
};

class MainHubView : public CanvasView, public ITabBarSelector {
 public:
  static MainHubView& Create();

  core::Event<> Updated;  // as often as SetUpdateFrequency says
  core::Event<int32_t> TabIndexChanged;

  MainHubTabBarView& TabBar() const { return *_mainTabBar; }
  RectTransform& Notice() const { return *_notice; }  // above the bar, for what concerns all tabs
  void DisplayMainHubTabBar(bool visible);            // some screens within a tab hide the bar
  void CoverTabBar(bool covered);                     // hides the bar while something covers the whole tab
  void SetUpdateFrequency(float frequency) { _updateRateLimiter.UpdateFrequency(frequency); }

  void SelectTab(int32_t index) override;
  void DeselectTab(int32_t index) override { _mainTabBar->DeselectTab(index); }
  core::SceneObject& GetTabObject() override { return *_tabs; }

 protected:
  void Update() override;

 private:
  core::Ref<core::SceneObject> _tabs;
  core::Ref<MainHubTabBarView> _mainTabBar;
  core::Ref<RectTransform> _notice;
  foundation::UpdateRateLimiter _updateRateLimiter{1};
  bool _hasTabBar = true, _isTabBarCovered = false;
};

}  // namespace ui
