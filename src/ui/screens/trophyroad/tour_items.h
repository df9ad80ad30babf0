#pragma once

#include "ui/framework/client_services.h"
#include "ui/screens/trophyroad/road_layout.h"
#include "ui/theme/widgets.h"

namespace ui {

class ScrollView;

// What a tour brings: champions, gear and features, or the grand tour's prizes. They are shown as pictures,
// which have names if the view is expanded.
class TrophyRoadTourItemsAndFeatureView : public core::Behaviour {
 public:
  static TrophyRoadTourItemsAndFeatureView& Create(core::Transform& bar, const Services& services,
                                                   const TrophyRoadTour& tour, bool isLocked);

  void SetExpanded(bool expanded);

 private:
  struct Entry;
  std::vector<Entry> Items() const;
  std::vector<Entry> Features() const;
  std::vector<Entry> Prizes() const;
  RectTransform& BuildCompact() const;
  RectTransform& BuildExpanded() const;

  Services _services;
  std::string _tourId;
  std::vector<std::shared_ptr<metagame::TrophyRoadMarker>> _prizes;
  bool _isLocked = false;
  core::Ref<ScrollView> _tourFeaturesAndItemsScroll;
  core::Ref<RectTransform> _compact, _expanded;
};

}  // namespace ui
