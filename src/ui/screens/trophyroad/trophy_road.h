#pragma once

#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/trophyroad/road_layout.h"
#include "ui/sound/trophy_road_audio_collection.h"

namespace ui {

class FxActionPlayer;
class Group;
class ITrophyRoadHome;
class RecyclingList;
class RectTransform;
class RewardHandler;
class TrophyRoadFrontContent;
class TrophyRoadMainViewBackScrollController;
class TrophyRoadMainViewFrontScrollController;
class TrophyRoadMotionPresenter;
class TrophyRoadTourPreviewPresenter;
struct LocalizedString;

// Two roads, one of them visible: the regular tours, and the grand tour if it has its own road.
class TrophyRoadMainView : public CanvasView {
 public:
  static TrophyRoadMainView& Create();

  core::Event<> SkipClicked;

  struct Road {
    core::Ref<Group> All, MarkerTouches;  // MarkerTouches: can block touches on the markers
    core::Ref<RecyclingList> Front, Back;
  };
  const Road& GetRoad(bool ofGrandTour) const { return _roads[ofGrandTour]; }
  TrophyRoadFrontContent& FrontContent() const { return *_frontContent; }

  void Setup(bool showGrandTour);
  void BlockInteraction(bool state);
  // Shows only the arena behind the road, with its name and a button that ends the preview.
  void ShowPreview(const LocalizedString& name);
  void HidePreview();
  core::Task<> TransitionEnterAsync(core::CancelToken cancel);
  core::Task<> TransitionExitAsync();

 private:
  Road CreateRoad(std::string name);

  std::array<Road, 2> _roads;
  core::Ref<RectTransform> _viewContainer;
  core::Ref<Group> _canvasGroup;
  core::Ref<TrophyRoadFrontContent> _frontContent;
  core::Ref<RectTransform> _preview;
  core::Ref<FxActionPlayer> _transitionEnter, _transitionChange;
  bool _playTransitionChange = false;
};

// The prizes that players get for trophies, on a road from tour to tour.
class TrophyRoadMainViewController final : public ViewControllerImplementation<TrophyRoadMainView> {
 public:
  TrophyRoadMainViewController(const Services& services, std::shared_ptr<ITrophyRoadHome> home,
                               bool openExclusiveGrandTour);

  core::Event<> Closed;  // raised once, however the screen closes

  const std::vector<TrophyRoadTour>& RegularTours() const { return _roads[0].Tours; }
  void SetUnlockedTrophies(int32_t trophyCount);  // shows the tours as they would look with these trophies
  void Destroy() override;

 protected:
  void Present() override;
  bool IsLeaving() const override { return _dismissed; }

 private:
  struct Road {
    std::vector<TrophyRoadTour> Tours;
    std::shared_ptr<TrophyRoadMainViewFrontScrollController> Front;
    std::shared_ptr<TrophyRoadMainViewBackScrollController> Back;
    std::shared_ptr<TrophyRoadMotionPresenter> Motion;
  };
  void BuildRoad(bool ofGrandTour);
  Road& ShownRoad() { return _roads[_openExclusiveGrandTour]; }
  void SetupTabs();
  void ShowFriends();
  void OnTrophyRoadCacheChanged(const metagame::ITrophyRoadCache&);

  core::Task<> PresentAsync();
  core::Task<> EnterAsync(core::CancelToken cancel);
  core::Task<> CelebrateUnlock(const TrophyRoadTour& tour, core::CancelToken cancel);
  void OnMarker(const std::shared_ptr<metagame::TrophyRoadMarker>& marker);
  bool HasSeasonEnded(const metagame::TrophyRoadMarker& marker) const;
  core::Task<> ClaimMarkerAsync(std::shared_ptr<metagame::TrophyRoadMarker> marker);
  core::Task<> PresentRewardsAsync(metagame::RewardList rewards);
  void BlockInteraction(bool state);

  void OnClose();
  core::Task<> DismissAsync();
  void OpenRanking();
  void OpenGrandTourRanking();
  void OpenGrandTourInfo();
  void HandleTourBarExpand(bool expand, int32_t tourIndex);
  void OnExpand(int32_t tourIndex) { HandleTourBarExpand(true, tourIndex); }
  void OnContract() { HandleTourBarExpand(false, 0); }
  void HandleSwitchGrandTour();

  const Services _services;
  const std::shared_ptr<ITrophyRoadHome> _home;
  const std::shared_ptr<RewardHandler> _rewardHandler;
  const std::shared_ptr<TrophyRoadTourPreviewPresenter> _preview;
  const TrophyRoadAudioCollection _audio;
  std::array<Road, 2> _roads;  // the second only exists while the grand tour has its own road
  core::Connection _seasonLook;
  core::CancelSource _presentation, _destroying;
  bool _openExclusiveGrandTour, _interactionsBlocked = true, _dismissed = false, _isCelebrating = false,
                                _hasClosed = false;
};

std::shared_ptr<TrophyRoadMainViewController> CreateTrophyRoadMainViewController(
    const Services& services, std::shared_ptr<ITrophyRoadHome> home = nullptr,
    bool openExclusiveGrandTour = false);

}  // namespace ui
