/*
 * Chooses the animation tracks and the results layout without rewards for the end of a blitz
 * match, and leaves the rest to the base class.
 */
#include "ui/screens/events/blitz_end_match.h"

namespace ui {

std::vector<EndMatchTrack> BlitzEndMatchViewController::AnimationCoreTracks() const {
  return {ScoreAnimation, ContinueButtonAnimation, CompareButtonAnimation, PlayerAvatarAnimation,
          RewardsAnimation};
}

void BlitzEndMatchViewController::SetupResultsView(const Result& player, const Result& opponent,
                                                   const EndMatchBag&) {
  TView().SetupNoRewardsResultsView(player, opponent);
}

}  // namespace ui
