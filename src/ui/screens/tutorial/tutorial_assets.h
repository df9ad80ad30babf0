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

// The coach who speaks in guides. For a season or a partner, operators may let a champion do it.
struct TutorialAssets {
  std::string CharacterAvatar;    // the picture beside short messages
  std::string CharacterFullbody;  // a built-in look; takes precedence over CharacterId
  std::string CharacterId;        // the champion who is the coach
  std::string CharacterNameKey;
  std::optional<CharacterDetailsAdjustment> Adjustment;  // of the picture; none: the champion's own
  bool IsLegend = false;
  std::string Signature, BackgroundImage;                     // beside and behind the coach; empty: none
  std::string TutorialDialogTours = "tutorial_dialog_tours";  // text key of the last words to a newcomer
};

std::shared_ptr<const TutorialAssets> GetTutorialAssets(const Services& services);
assets::Look LookOf(const Services& services, const TutorialAssets& coach);
// Returns the coach as a player in a match.
match::PlayerGameplayProfile ProfileOf(const Services& services, const TutorialAssets& coach);

}  // namespace ui
