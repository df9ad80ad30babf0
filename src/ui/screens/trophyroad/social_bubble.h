#pragma once

#include "ui/screens/trophyroad/friends_on_road.h"
#include "ui/screens/trophyroad/trophy_bubble.h"

namespace ui {

// Friends who are somewhere on the way to the next marker: their pictures, and when it opens, from how many trophies on.
class TrophyRoadSocialBubble final : public TrophyRoadTrophyBubble {
 public:
  static TrophyRoadSocialBubble& Create(core::Transform& parent, const Services& services,
                                        const SocialBubbleSubMarker& friends);

  core::Event<> Pressed;  // once it has shown itself

  void SetHeight(float height);  // above the cell's lower end

 protected:
  std::string FormatTrophyString(int32_t trophies) const override;
  void OnTweenComplete() override { Pressed(); }
};

}  // namespace ui
