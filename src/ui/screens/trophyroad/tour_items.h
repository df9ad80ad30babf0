#pragma once

#include "ui/framework/client_services.h"
#include "ui/screens/trophyroad/road_layout.h"
#include "ui/theme/widgets.h"

namespace ui {

class ScrollView;

// What a tour brings: its champions and gear, and what becomes possible with it; of the grand tour, its prizes. As
// pictures, or widened with their names.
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
