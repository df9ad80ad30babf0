#pragma once

#include "ui/screens/tutorial/home_guide.h"

namespace metagame {
class PlayerTutorialCache;
}

namespace ui {

class ChangePlayerNameViewController;

// Leads new players through their first minutes at home: they open a bag, upgrade the racket that was in it,
// beat their first opponent and choose a name.
class NewcomerGuide final : public HomeGuide {
 public:
  NewcomerGuide(const HubRef& hub, MainMenuView& home);
  void Present() override;

  // While this is true, links into the game have to wait.
  static bool IsNeeded(const Services& services);

 private:
  Hint Next() override;
  Hint HintToLeaveScreen() const;
  Hint TowardsBag() const;
  Hint TowardsRacket() const;
  Hint TowardsMatch() const;
  Hint TowardsHome() const;
  Hint TowardsGoodbye();
  void Comfort();  // after a lost first match
  void SayGoodbye();
  void AskForName();
  void FinishLastSteps();

  MainMenuView& _home;
  const std::shared_ptr<metagame::PlayerTutorialCache> _tutorials;
  core::Ref<ChangePlayerNameViewController> _naming;  // asks for the name
  core::Connection _named;
  bool _hasComforted = false;
};

}  // namespace ui
