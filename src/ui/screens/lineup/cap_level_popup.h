#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace metagame {
class Deck;
}

namespace ui {

class CapLevelView : public PopupView {
 public:
  static CapLevelView& Create(bool offersLineup);

  core::Event<> OpenedLineup, Continued;

  // `signatureMoveCapLevel` counts from 0. It is only shown if the champion's signature move exceeds it.
  void Setup(const Services& services, const metagame::Deck& deck, int32_t capLevel,
             int32_t signatureMoveCapLevel);
};

// Explains that some cards of a deck exceed the level cap, and shows what the deck is worth with that cap.
class CapLevelViewController : public PopupViewController<CapLevelView> {
 public:
  // `offersLineup` adds a button that leads to the lineup. Pass false if the player is there already.
  CapLevelViewController(const Services& services, const metagame::Deck& deck, int32_t capLevel,
                         int32_t signatureMoveCapLevel, bool offersLineup);

  core::Event<> OpenedLineUp, Continued;  // raised once the popup has gone

 private:
  void OnOpenedLineup() { Leave(&CapLevelViewController::OpenedLineUp); }
  void OnContinue() { Leave(&CapLevelViewController::Continued); }
  void Leave(core::Event<> CapLevelViewController::*how);
};

std::shared_ptr<CapLevelViewController> CreateCapLevelViewController(const Services& services,
                                                                     const metagame::Deck& deck,
                                                                     int32_t capLevel,
                                                                     int32_t signatureMoveCapLevel,
                                                                     bool offersLineup);

}  // namespace ui
