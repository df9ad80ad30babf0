#pragma once

#include "assets/factories/club_slam_assets_factory.h"
#include "foundation/time/update_rate_limiter.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view.h"
#include "ui/screens/clubcontest/info_ticker.h"
#include "ui/screens/clubcontest/slam_characters.h"
#include "ui/screens/clubcontest/slam_court.h"

namespace ui {

class CharacterPicture;
struct SlamPark;

// A park with the day's courts, between the club's standing and the champions who play there. While no slam
// runs, the coach stands in the park.
class ClubSlamTabView : public RegularView {
 public:
  static ClubSlamTabView& Create();

  core::Event<metagame::ClubSlamCourt> CourtClicked;
  core::Event<> RulesClicked;
  core::Event<> GroundClicked;  // around the courts and champions
  core::Event<> Ticked;         // each second

  ClubSlamInfoTickerView& Ticker() const { return *_ticker; }
  ClubSlamCharacterBarView& Bar() const { return *_bar; }
  RectTransform& Courts() const { return *_courts; }
  RectTransform& Shelf() const { return *_shelf; }
  RectTransform& Backdrop() const { return *_backdrop; }  // of the whole screen

  void SetupCourts(const assets::ClubSlamAssetsFactory& art,
                   const metagame::ClubSlamCourtData::Courts& courts, int64_t now);
  void SetFootball(bool isFootball);  // a pitch in place of the meadow
  void ShowStatus(const Services& services, metagame::ClubSlamStatus status);

 protected:
  void Update() override;
  void OnDestroy() override;

 private:
  void BuildBackdrop();
  void BuildPark();
  void FitPark();
  void BuildCoach();
  void ShowCourts(bool areOpen);

  core::Ref<RectTransform> _backdrop, _pitch, _park, _courts, _shelf, _coach;
  core::Ref<AnimatedButton> _rules;
  core::Ref<CharacterPicture> _coachPicture;
  core::Ref<ClubSlamInfoTickerView> _ticker;
  core::Ref<ClubSlamCharacterBarView> _bar;
  std::vector<core::Ref<ClubSlamCourtView>> _courtViews;
  foundation::UpdateRateLimiter _ticks{1};
  const SlamPark* _shownPark = nullptr;
};

}  // namespace ui
