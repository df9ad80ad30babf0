#pragma once

#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace ui {

class PlayerPictureView;

// How the champion badge's levels look: a record of the program's views.
struct ChampionBadgeAssets {
  struct Look {
    std::string NameKey, PlayerClassKey;  // not every level makes him somebody
    std::string Badge;                    // its sprite, whose colour its texts share
    bool Highlights = false;
  };
  std::vector<Look> Levels;  // the first is no level

  static Look Of(const Services& services, int32_t level);
};

// The player's champion badge: his face and name on it, and how far he has come.
class ChampionBadgeView : public core::Behaviour {
 public:
  static ChampionBadgeView& Create(theme::Parent parent, float size);

  void Setup(const Services& services, const ChampionBadgeAssets::Look& look);

 private:
  core::Ref<Image> _badge, _highlights;
  core::Ref<PlayerPictureView> _picture;
  core::Ref<Text> _level, _name, _class;
};

// How full a badge is, and from where on its gems can be had.
class ChampionBadgeProgressBarView : public core::Behaviour {
 public:
  static constexpr float Height = 176;  // with what stands above and below it
  static ChampionBadgeProgressBarView& Create(theme::Parent parent, float width);

  void Setup(int32_t gems, int32_t minGems, int32_t maxGems);
  // While they come: they may not be whole, and `readiness` goes from 0, too few, to 1.
  void Show(float gems, float readiness);

 private:
  float PlaceOf(float gems) const;

  float _width = 0;
  int32_t _minGems = 0, _maxGems = 0;
  core::Ref<Bar> _bar;
  core::Ref<Image> _balloon, _checkpoint, _minLabel, _maxLabel;
};

}  // namespace ui
