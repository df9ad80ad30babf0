#pragma once

#include "metagame/model/seasons/grand_tour_season.h"
#include "ui/theme/widgets.h"

namespace ui {

class DateCountdown;

// Shows the time left in a season of the grand tour, updated every second.
class GrandTourSeasonCountdownView : public core::Behaviour {
 public:
  static GrandTourSeasonCountdownView& Create(theme::Parent parent, float size = 36);

  // `labelKey` is for the text beside the time, such as "ends_in". If it is empty, there is no text.
  void Setup(std::optional<metagame::PlayerGrandTourSeason> season, std::string_view labelKey = {});
  void SetForegroundColor(core::Color color);

  bool showsHours = false;  // also beside days

 protected:
  void Update() override;

 private:
  std::optional<metagame::PlayerGrandTourSeason> _currentGrandTourSeason;
  core::Ref<DateCountdown> _countdown;
  int64_t _shownSeconds = -1;
};

}  // namespace ui
