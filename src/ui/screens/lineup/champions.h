#pragma once

#include "ui/kit/tab_bar.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class LineupViewController;

class ChampionsView : public RegularView {
 public:
  static ChampionsView& Create();

  core::Event<> BackClicked;

  void ShowBackButton(bool shown);

 private:
  core::Ref<AnimatedButton> _backButton;
};

// The hub's tab for champions and their cards. It shows one screen at a time: a champion's lineup, with a way back
// in place of the tabs.
class ChampionsViewController : public TabBarItemViewController<ChampionsView> {
 public:
  explicit ChampionsViewController(const HubRef& hub);

  // The next time that the tab shows; otherwise the active champion's.
  void SetLineupInitialState(std::string characterId) { _selectedCharacterId = std::move(characterId); }
  LineupViewController* Lineup() const;  // null: something else shows

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  void PresentLineupView(const std::string& characterId);
  void UpdateViewController(Pointer screen, bool isFullScreen);
  void OnBack();
  void SetCardBadges();

  const HubRef _hub;
  std::string _selectedCharacterId;
  Pointer _viewController;
  core::Connection _inventoryChanged;
};

}  // namespace ui
