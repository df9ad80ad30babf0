#pragma once

#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/screens/season/season_assets.h"
#include "ui/theme/widgets.h"

namespace ui {

// A tab on the upper edge of its page. The selected one is higher.
class BattlePassTabCellView : public AnimatedButton {
 public:
  static constexpr float Height = 108;
  static BattlePassTabCellView& Create(theme::Parent parent, const LocalizedString& name);

  void SetupNotification(int32_t count);
  void SetupVisual(const core::Gradient& inactive, const core::Gradient& active,
                   core::Color line);  // of the text's outline
  void SetMostLeftTab() { Round(0); }  // leaves no round corner at the screen's edge
  void SetMostRightTab() { Round(1); }
  void SetSelected(bool selected);
  void SetLocked(bool locked);

 private:
  void Round(size_t squareCorner);

  core::Ref<Image> _panel, _badge, _lock;
  core::Ref<Text> _text;
  Fill _inactive, _active;
  int32_t _notifications = 0;
  bool _selected = false, _locked = false;
};

// The tabs of the battle pass, side by side.
class BattlePassTabView : public core::Behaviour {
 public:
  static BattlePassTabView& Create(theme::Parent parent);  // fills its parent

  core::Event<int32_t> TabClicked;

  BattlePassTabCellView& AddTab(const LocalizedString& name);
  BattlePassTabCellView& TabAt(int32_t index) const { return *_tabsList.at(size_t(index)); }
  void Customize(const SeasonAssets& look);

 private:
  std::vector<core::Ref<BattlePassTabCellView>> _tabsList;
};

}  // namespace ui
