#pragma once

#include "ui/screens/tutorial/home_guide.h"

namespace metagame {
class PlayerTutorialCache;
}

namespace ui {

// Leads a new player through his first minutes at home: he opens a bag, upgrades the racket that was in it, beats his
// first opponent and says how he is called.
class NewcomerGuide final : public HomeGuide {
 public:
  NewcomerGuide(const HubRef& hub, MainMenuView& home);
  void Present() override;

  // Until he knows his way, links wait.
  static bool IsNeeded(const Services& services);

 private:
  Hint Next() override;
  Hint OutOfScreen() const;
  Hint TowardsBag() const;
  Hint TowardsRacket() const;
  Hint TowardsMatch() const;
  Hint TowardsHome() const;
  void Comfort();  // who has lost his first match
  void SayGoodbye();
  void AskForName();
  void FinishLastSteps();

  MainMenuView& _home;
  const std::shared_ptr<metagame::PlayerTutorialCache> _tutorials;
  core::Connection _named;
  bool _hasComforted = false, _isSayingGoodbye = false;
};

}  // namespace ui
