#pragma once

#include "ui/screens/trophyroad/friends_on_road.h"
#include "ui/screens/trophyroad/trophy_bubble.h"

namespace ui {

// Shows the friends whose trophies lie in one part of the road. When opened, it also shows where that part
// begins, such as "500+" trophies.
class TrophyRoadSocialBubble final : public TrophyRoadTrophyBubble {
 public:
  static TrophyRoadSocialBubble& Create(core::Transform& parent, const Services& services,
                                        const SocialBubbleSubMarker& friends);

  core::Event<> Pressed;  // raised after the bubble has opened and closed

  void SetHeight(float height);  // above the cell's lower edge

 protected:
  std::string FormatTrophyString(int32_t trophies) const override;
  void OnTweenComplete() override { Pressed(); }
};

}  // namespace ui
