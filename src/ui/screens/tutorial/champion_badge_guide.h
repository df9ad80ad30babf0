#pragma once

#include "ui/screens/tutorial/home_guide.h"

namespace metagame {
class MetagameChampionBadgeCache;
class PlayerTutorialCache;
}  // namespace metagame

namespace ui {

class ChampionBadgePopupViewController;

// Shows a player where their first champion badge is and, once they have opened it, what it is good for. If
// the player ignores the guide, it doesn't come back.
class ChampionBadgeGuide final : public HomeGuide {
 public:
  ChampionBadgeGuide(const HubRef& hub, MainMenuView& home);
  ~ChampionBadgeGuide() override;
  void Present() override;

 private:
  Hint Next() override;
  bool KnowsBadge() const;
  void Explain(ChampionBadgePopupViewController& popup);
  void Remember();

  MainMenuView& _home;
  const std::shared_ptr<metagame::PlayerTutorialCache> _tutorials;
  const std::shared_ptr<metagame::MetagameChampionBadgeCache> _badge;
};

}  // namespace ui
