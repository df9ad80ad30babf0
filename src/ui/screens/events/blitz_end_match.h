#pragma once

#include "ui/screens/endmatch/end_match.h"

namespace ui {

// Of matches of the blitz: they count for the weekly league and bring nothing at once.
class BlitzEndMatchViewController : public EndMatchViewControllerBase {
 public:
  using EndMatchViewControllerBase::EndMatchViewControllerBase;

 protected:
  bool AdsEnabled() const override { return false; }
  bool ShowTrophies() const override { return false; }
  Tracks AnimationCoreTracks() const override;
  void SetupResultsView(const Result& player, const Result& opponent, const EndMatchBag& bag) override;
};

}  // namespace ui
