#pragma once

#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace ui {

class PlayerPictureView;

// How the levels of the champion badge look. Read from champion_badges.json in the bundle of views.
struct ChampionBadgeAssets {
  struct Look {
    std::string NameKey, PlayerClassKey;  // PlayerClassKey may be empty
    std::string Badge;                    // the sprite; texts on it have its colour
    bool Highlights = false;
  };
  std::vector<Look> Levels;  // the first stands for having no level

  static Look Of(const Services& services, int32_t level);
};

// The player's champion badge, with their picture, name and level.
class ChampionBadgeView : public core::Behaviour {
 public:
  static ChampionBadgeView& Create(theme::Parent parent, float size);

  void Setup(const Services& services, const ChampionBadgeAssets::Look& look);

 private:
  core::Ref<Image> _badge, _highlights;
  core::Ref<PlayerPictureView> _picture;
  core::Ref<Text> _level, _name, _class;
};

// Shows how full a badge is, and from which point on players can take its gems.
class ChampionBadgeProgressBarView : public core::Behaviour {
 public:
  static constexpr float Height = 176;  // including the labels above and below the bar
  static ChampionBadgeProgressBarView& Create(theme::Parent parent, float width);

  void Setup(int32_t gems, int32_t minGems, int32_t maxGems);
  // For animations: `gems` may have a fraction. `readiness` goes from 0 (too few gems) to 1.
  void Show(float gems, float readiness);

 private:
  float PlaceOf(float gems) const;

  float _width = 0;
  int32_t _minGems = 0, _maxGems = 0;
  core::Ref<Bar> _bar;
  core::Ref<Image> _balloon, _checkpoint, _minLabel, _maxLabel;
};

}  // namespace ui
