#pragma once

#include "metagame/model/seasons/grand_tour_season.h"
#include "ui/theme/widgets.h"

namespace ui {

class AnimatedButton;
class GrandTourSeasonCountdownView;

// A panel with rays of light, on which a star champion is presented.
Image& CreateStarStage(theme::Parent parent, core::Vector2 size);

// Leads to the choice of another star champion, and shows how long the season lasts.
class ButtonChangeStarChampionView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{1053, 190};
  static ButtonChangeStarChampionView& Create(theme::Parent parent);

  core::Event<> Clicked;  // also raised if the star can't be changed now, to explain why

  void Setup(std::optional<metagame::PlayerGrandTourSeason> season, bool isEnabledToChange);

 private:
  core::Ref<AnimatedButton> _changeButton;
  core::Ref<Text> _seasonEndsTxt;
  core::Ref<GrandTourSeasonCountdownView> _endCycleTimer;
};

}  // namespace ui
