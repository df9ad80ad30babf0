#pragma once

#include "metagame/model/seasons/grand_tour_season.h"
#include "ui/theme/widgets.h"

namespace ui {

class AnimatedButton;
class DateCountdown;

// A panel with rays of light, on which a star has his entrance.
Image& CreateStarStage(theme::Parent parent, core::Vector2 size);

// How long a season of the grand tour goes on, by the second.
class GrandTourSeasonCountdownView : public core::Behaviour {
 public:
  static GrandTourSeasonCountdownView& Create(theme::Parent parent, float size = 36);

  // The label says what ends or begins then; without a key there is none.
  void Setup(std::optional<metagame::PlayerGrandTourSeason> season, std::string_view labelKey = {});
  void SetForegroundColor(core::Color color);

 protected:
  void Update() override;

 private:
  std::optional<metagame::PlayerGrandTourSeason> _currentGrandTourSeason;
  core::Ref<DateCountdown> _countdown;
  int64_t _shownSeconds = -1;
};

// Leads to the choice of another star champion, and says until when there is one.
class ButtonChangeStarChampionView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{1053, 190};
  static ButtonChangeStarChampionView& Create(theme::Parent parent);

  core::Event<> Clicked;  // also while he can't be changed: players want to know why

  void Setup(std::optional<metagame::PlayerGrandTourSeason> season, bool isEnabledToChange);

 private:
  core::Ref<AnimatedButton> _changeButton;
  core::Ref<Text> _seasonEndsTxt;
  core::Ref<GrandTourSeasonCountdownView> _endCycleTimer;
};

}  // namespace ui
