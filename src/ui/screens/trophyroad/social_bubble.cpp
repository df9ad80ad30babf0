/*
 * Builds the friends' bubble at the right edge of its parent, filling the inherited pill from left
 * to right. A running width places the pictures and, if there is an extra number, a text such as
 * "+4" after them. The final width becomes the bubble's rest width, and the lowest trophy count
 * its value.
 */
#include "ui/screens/trophyroad/social_bubble.h"

#include "ui/screens/common/player_row.h"
#include "ui/screens/trophyroad/road_style.h"

namespace ui {

constexpr float kIcon = 72, kStep = 62, kEdge = 12, kNumber = 76;

TrophyRoadSocialBubble& TrophyRoadSocialBubble::Create(core::Transform& parent, const Services& services,
                                                       const SocialBubbleSubMarker& friends) {
  RectTransform& place = RectTransform::Create("SocialBubble", &parent);
  place.SetAnchors({1, 0}, {1, 0});
  place.SetSize({0, Height});
  auto& bubble = place.GetObject().Add<TrophyRoadSocialBubble>();
  Image& pill = bubble.Build();
  pill.GetRect().SetPivot({1, 0.5f});  // opens towards the road
  pill.GetRect().SetAnchors({1, 0.5f}, {1, 0.5f});
  pill.GetRect().SetOffset({});

  float width = kEdge;
  const auto add = [&](auto& widget, float size, float step) {
    theme::Pin(widget, {0, 0.5f}, {width + size / 2, 0}, {size, kIcon});
    width += step;
  };
  std::span<const metagame::FriendInfo> shown(friends.FriendInfos);
  if (friends.HasExtraNumber()) {  // one stands for all: the first who has a picture
    const auto known = std::ranges::find_if(
        shown, [](const metagame::FriendInfo& person) { return !person.ProfilePicture.empty(); });
    // If nobody has a picture, the list stays whole and its first friend stands for all. first()
    // below needs at least HowManyBubbles() entries after this cut.
    shown = shown.subspan(known == shown.end() ? 0 : size_t(known - shown.begin()));
  }
  for (const metagame::FriendInfo& person : shown.first(friends.HowManyBubbles())) {
    auto& picture = PlayerPictureView::Create(pill, kIcon);
    picture.Setup(services, person.ProfilePicture, 0, {}, person.Name);
    add(picture, kIcon, kStep);
  }
  // The last picture needs its full 72, not the overlapping step of 62. One picture gives 12 + 62
  // + 10 + 12 = 96, or 172 with a number.
  width += kIcon - kStep;
  // The pictured friend isn't counted: 5 friends give "+4".
  if (friends.HasExtraNumber())
    add(theme::CreateText(pill, "+" + std::to_string(friends.FriendInfos.size() - 1),
                          theme::Strong(theme::Ink, 40)),
        kNumber, kNumber);
  width += kEdge;
  bubble.SetRestWidth(width, width);
  bubble.SetValue(friends.MinTrophies);
  return bubble;
}

void TrophyRoadSocialBubble::SetHeight(float height) { theme::RectOf(*this).SetOffset({-28, height}); }

std::string TrophyRoadSocialBubble::FormatTrophyString(int32_t trophies) const {
  return FormatTrophies(trophies) + "+";
}

}  // namespace ui
