#pragma once

#include "ui/screens/mainhub/home/home_part.h"

namespace ui {

class HomeTile;

// Leads to the league in which the player is this week.
class LeagueButton final : public HomePart {
 public:
  LeagueButton(const HubRef& hub, MainMenuView& home);
  void Present() override;

  void ClickedOnLeague();
  void OpenRanking();

 private:
  void SetupLeagueButton();

  const core::Ref<HomeTile> _tile;
};

}  // namespace ui
