#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/character_details_adjustment.h"

namespace assets {
struct Look;
}
namespace match {
struct PlayerGameplayProfile;
}

namespace ui {

// Who speaks in guides. Operators may let a champion do it, for a season or a partner.
struct TutorialAssets {
  std::string CharacterAvatar;    // the picture beside short messages
  std::string CharacterFullbody;  // the look, if he is one of the program's own
  std::string CharacterId;        // or the champion
  std::string CharacterNameKey;
  std::optional<CharacterDetailsAdjustment> Adjustment;  // of his picture; none: a champion's own
  bool IsLegend = false;
  std::string Signature, BackgroundImage;                     // pictures beside and behind him; empty: none
  std::string TutorialDialogTours = "tutorial_dialog_tours";  // his last words to a newcomer, by their key
};

std::shared_ptr<const TutorialAssets> GetTutorialAssets(const Services& services);
assets::Look LookOf(const Services& services, const TutorialAssets& coach);
match::PlayerGameplayProfile ProfileOf(const Services& services,
                                       const TutorialAssets& coach);  // on the court

}  // namespace ui
