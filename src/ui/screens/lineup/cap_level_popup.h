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

  // A signature move has a cap of its own, from 0. It shows if it makes a difference.
  void Setup(const Services& services, const metagame::Deck& deck, int32_t capLevel,
             int32_t signatureMoveCapLevel);
};

// Some cards of a deck are too good for it to count in full: what it is worth all the same.
class CapLevelViewController : public PopupViewController<CapLevelView> {
 public:
  // Who is on the lineup already needs no way there.
  CapLevelViewController(const Services& services, const metagame::Deck& deck, int32_t capLevel,
                         int32_t signatureMoveCapLevel, bool offersLineup);

  core::Event<> OpenedLineUp, Continued;  // once it has gone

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
