#pragma once

#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

// A league's colours, as on its button on the home screen.
theme::Tone LeagueTone(std::string_view type);

// A band in a league's colours, with its emblem and name.
class LeagueHeadView : public core::Behaviour {
 public:
  static constexpr float Height = 150;
  static LeagueHeadView& Create(theme::Parent parent);  // along the parent's upper edge

  void Setup(std::string_view type, std::string_view nameKey);
  RectTransform& Free() const { return *_free; }  // room on the right

 private:
  core::Ref<Image> _leagueImage;
  core::Ref<Text> _leagueLabel;
  core::Ref<RectTransform> _free;
};

// A blue inset in a popup, for widgets that are made for a coloured background.
RectTransform& CreateInsetPanel(theme::Parent panel, float bottom, float top);

}  // namespace ui
