#pragma once

#include "ui/screens/mainhub/home/home_part.h"

namespace ui {

class Bar;
class ChampionBadgeView;
class HomeTile;

// Leads to the champion badge. Matches fill it with gems, which are for sale when it is full. The button is
// hidden where operators let players save coins instead.
class ChampionBadgeButton final : public HomePart {
 public:
  ChampionBadgeButton(const HubRef& hub, MainMenuView& home);
  void Present() override;
  void Update() override;

  void OpenChampionBadgeView();

 private:
  void SetupBadge();
  void SetupChampionBadgeButton();
  void CheckChampionBadgeReceived() const;

  const core::Ref<HomeTile> _tile;
  core::Ref<ChampionBadgeView> _badge;
  core::Ref<Bar> _progress;
};

}  // namespace ui
