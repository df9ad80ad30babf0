#pragma once

#include "ui/kit/screen_view.h"
#include "ui/kit/tab_bar.h"
#include "ui/screens/season/battle_pass_tabs.h"

namespace assets {
struct Look;
}

namespace ui {

class AnimatedClock;
class BattlePassProgressBarView;
class CharacterPicture;
class FxActionPlayer;

// Shows a season's name, the time left, the player's progress, and tabs for everything else.
class BattlePassView : public ScreenView, public ITabBarSelector {
 public:
  static BattlePassView& Create();

  core::Event<> SkipClicked, BuyProPassClicked;
  core::Event<> Updated;  // each frame

  BattlePassTabCellView& AddTab(const LocalizedString& name) { return _tabs->AddTab(name); }
  BattlePassTabView& Tabs() const { return *_tabs; }
  void SelectTab(int32_t index) override { _tabs->TabAt(index).SetSelected(true); }
  void DeselectTab(int32_t index) override { _tabs->TabAt(index).SetSelected(false); }
  core::SceneObject& GetTabObject() override { return _page->GetObject(); }

  void Customize(const SeasonAssets& look);
  void SetupCharacter(const assets::Look& look);
  void SetSeason(int32_t number, std::string_view nameKey);
  // Replaces the back button with one that skips the rewards, or just leads on if there are none.
  void SetupSkip(bool hasRewards);
  void SetupBuyButton(bool isShown, bool isAvailable);
  void SetRemainingTime(int64_t seconds);
  void TransitionEnter();
  BattlePassProgressBarView& ProgressBar() const { return *_progressBar; }

 protected:
  void Update() override { Updated(); }

 private:
  void BuildHeader();
  void BuildTabs();

  core::Ref<RectTransform> _page, _time;
  core::Ref<Image> _strip, _edge, _pageGround, _picture, _leftBar, _characterImage, _logo;
  core::Ref<Text> _number, _name, _endsText, _timeText;
  core::Ref<AnimatedClock> _clock;
  core::Ref<AnimatedButton> _buyProPass, _skip;
  core::Ref<CharacterPicture> _character;
  core::Ref<BattlePassTabView> _tabs;
  core::Ref<BattlePassProgressBarView> _progressBar;
  core::Ref<FxActionPlayer> _transitionEnter;
};

}  // namespace ui
