#pragma once

#include "engine/core/behaviour.h"
#include "ui/screens/mainhub/home/home_part.h"
#include "ui/screens/season/season_assets.h"

namespace core {
class Tween;
}
namespace metagame {
class PlayerSeason;
}  // namespace metagame

namespace ui {

class AnimatedButton;
class BattlePassProgressBarView;
class Image;
class Text;
enum class SeasonState : int32_t;

// The season's name with the player's progress, or with something that is waiting for the player.
class SeasonButtonView : public core::Behaviour {
 public:
  static SeasonButtonView& Create(core::Transform& place);

  core::Event<> Clicked;

  void SetState(SeasonState state);
  void SetCustomization(const SeasonAssets& look);
  void SetSeasonName(const metagame::PlayerSeason& season);
  void SetPremium(bool isPremium);
  void EnableAnimation(bool enabled);  // pulses the label about rewards or new quests
  BattlePassProgressBarView& GetProgressBar() const { return *_progressBar; }

 private:
  core::Ref<Image> _ground, _seasonLogo, _proPassIcon, _invitation, _invitationIcon;
  core::Ref<Text> _seasonName;
  core::Ref<BattlePassProgressBarView> _progressBar;
  core::Ref<core::Tween> _inviting;
};

// Leads to the battle pass. Season points that the player earns elsewhere fly to this button.
class SeasonButton final : public HomePart {
 public:
  SeasonButton(const HubRef& hub, MainMenuView& home);
  void Present() override;
  void Update() override;

  void OpenDailyQuests();

 private:
  std::shared_ptr<metagame::PlayerSeason> Season() const;
  void SetupSeason();
  void SetupProgress();
  void UpdateViewSeasonState();
  void ProgressBarAnimationFinished();
  void DoProPassButtonAnimation();
  void ClickedOnSeason();
  void OpenSeasonPopup(SeasonState state);
  void PresentSeason(SeasonState state);

  const core::Ref<MainMenuView> _home;
  const core::Ref<SeasonButtonView> _view;
  core::Connection _customization, _closing;
  std::string _shownSeason;
  bool _arePointsArriving = false;
};

}  // namespace ui
