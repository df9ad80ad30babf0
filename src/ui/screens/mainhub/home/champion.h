#pragma once

#include "engine/core/behaviour.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace ui {

class AnimatedButton;
class Image;
class Text;

// The plate with a champion's name and trophies. The lineup shows it, too.
class TrophyCounterView : public core::Behaviour {
 public:
  static TrophyCounterView& Create(core::Transform& place);

  core::Event<> Clicked;
  void Setup(std::string_view characterName, int32_t trophies, bool isStar, bool isGrandTour);

 private:
  core::Ref<Text> _name, _trophies;
  core::Ref<Image> _starIcon, _trophyIcon;
};

// The player's champion on the home screen. A touch on the champion or the plate opens the lineup.
class Champion final : public HomePart {
 public:
  Champion(const HubRef& hub, MainMenuView& home);
  void Present() override;

 private:
  void SetupTrophyCounterView();
  void HandleCenterButtonClick();

  const core::Ref<TrophyCounterView> _trophyCounterView;
  int64_t _lastClickReported = 0;
};

}  // namespace ui
