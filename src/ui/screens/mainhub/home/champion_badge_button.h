#pragma once

#include "ui/screens/mainhub/home/home_part.h"

namespace ui {

class ChampionBadgeView;
class HomeTile;

// Gems that matches fill into a badge, for sale when it is full. Where operators let players save coins instead, it
// stays away.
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
};

}  // namespace ui
