#pragma once

#include "engine/ui/pointers.h"
#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/screens/trophyroad/road_layout.h"
#include "ui/screens/trophyroad/road_style.h"

namespace ui {

class AnimatedButton;
class ScrollView;
class TrophyRoadTourItemsAndFeatureView;

// Passes drags to the list in front. Touches beside that list's markers reach the pages behind it.
class TrophyRoadDragRelay : public core::Behaviour, public DragHandler {
 public:
  core::Ref<ScrollView> Target;  // null: drags do nothing

  void OnTouched(const Pointer& pointer) override;
  void OnDragBegin(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnDragEnd(const Pointer& pointer) override;
  bool OnWheel(core::Vector2 notches) override;
};

ENUM(TrophyRoadGlow, uint8_t, None, Positive, Negative, Record)

// The page behind a tour's markers: the ground, and a bar that lists what the tour brings. A button makes the
// bar wider, which adds names to its pictures.
class TrophyRoadTourView : public core::Behaviour {
 public:
  static constexpr float ExpandedTourViewWidth = 504, ContractTourViewWidth = 252;

  struct Info {
    LocalizedString Number;  // "02"
    bool IsLocked = false;
    metagame::TrophyRoadProgress Progress;
    std::optional<metagame::PlayerGrandTourSeason> Season;  // the view shows when it ends
  };
  static TrophyRoadTourView& Create(core::Transform& cell, const Services& services,
                                    const TrophyRoadTour& tour, Info info, ScrollView& front);

  core::Event<> ExpandClicked;
  std::function<const RectTransform*()> BubbleOverBar;  // the expand button makes room for this bubble

  void SetLook(const TourLook& look);  // the season's look
  void SetLocked(bool isLocked);
  void SetGlow(TrophyRoadGlow glow);
  void HandleTourViewContraction(bool expanded);

 protected:
  void LateUpdate() override;

 private:
  void Paint();
  void BuildContents(const Services& services, const TrophyRoadTour& tour, const Info& info);
  void FillProgress(const TrophyRoadTour& tour, const metagame::TrophyRoadProgress& progress);
  void PlaceExpandButton(float above);
  void UpdateTimerText();
  void TriggerTimeToolTip();
  void OnExpand() { ExpandClicked(); }

  TrophyRoadTour _tour;
  bool _isLocked = false;
  core::Ref<Image> _road, _glow, _tourBar, _photo, _logo;
  core::Ref<RectTransform> _window, _contents,
      _tourProgressionHolder;  // _contents stays on screen, _window cuts off what leaves the bar
  core::Ref<TrophyRoadTourItemsAndFeatureView> _itemsAndFeatureView;
  core::Ref<AnimatedButton> _expandButton, _timerButton;
  core::Ref<Text> _timerText;
  core::Ref<TrophyRoadDragRelay> _relay;
  core::Ref<ScrollView> _front;
  std::optional<metagame::PlayerGrandTourSeason> _season;
  int64_t _shownTime = -1;
  float _aside = 0;
};

}  // namespace ui
