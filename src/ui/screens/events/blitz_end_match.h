#pragma once

#include "ui/screens/endmatch/end_match.h"

namespace ui {

// The end of a blitz match. It counts for the weekly league and gives no reward at once.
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
