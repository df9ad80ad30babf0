#include "ui/screens/trophyroad/social_bubble.h"

#include "ui/screens/common/player_row.h"
#include "ui/screens/trophyroad/road_style.h"

namespace ui {

constexpr float kIcon = 72, kStep = 62, kEdge = 12, kNumber = 76;

TrophyRoadSocialBubble& TrophyRoadSocialBubble::Create(core::Transform& parent) {
  RectTransform& place = RectTransform::Create("SocialBubble", &parent);
  place.SetAnchors({1, 0}, {1, 0});
  place.SetSize({0, Height});
  auto& bubble = place.GetObject().Add<TrophyRoadSocialBubble>();
  Image& pill = bubble.Build();
  pill.GetRect().SetPivot({1, 0.5f});  // it opens towards the road
  pill.GetRect().SetAnchors({1, 0.5f}, {1, 0.5f});
  pill.GetRect().SetOffset({});
  for (size_t i = 0; i < bubble._socialIcons.size(); ++i)
    bubble._socialIcons[i] = &theme::Pin(PlayerPictureView::Create(pill, kIcon), {0, 0.5f},
                                         {kEdge + kIcon / 2 + kStep * float(i), 0}, {kIcon, kIcon});
  bubble._extraSocialIconsText = &theme::Pin(theme::CreateText(pill, "", theme::Strong(theme::Ink, 40)),
                                             {0, 0.5f}, {kEdge + kIcon + kNumber / 2, 0}, {kNumber, 60});
  return bubble;
}

void TrophyRoadSocialBubble::SetHeight(float height) { theme::RectOf(*this).SetOffset({-28, height}); }

void TrophyRoadSocialBubble::SetupSocialBubbleInformation(const Services& services,
                                                          const SocialBubbleSubMarker& friends) {
  GetObject().SetActive(!friends.FriendInfos.empty());
  if (friends.FriendInfos.empty()) return;
  const size_t shown = friends.HowManyBubbles();
  for (size_t i = 0; i < _socialIcons.size(); ++i) {
    _socialIcons[i]->GetObject().SetActive(i < shown);
    if (i < shown) _socialIcons[i]->Setup(services, friends.FriendInfos[i].ProfilePicture);
  }
  _extraSocialIconsText->GetObject().SetActive(friends.HasExtraNumber());
  _extraSocialIconsText->SetText("+" + std::to_string(friends.FriendInfos.size() - 1));
  const float width = 2 * kEdge + kIcon + kStep * float(shown - 1) + (friends.HasExtraNumber() ? kNumber : 0);
  SetRestWidth(width, width);
  SetValue(friends.MinTrophies);
}

std::string TrophyRoadSocialBubble::FormatTrophyString(int32_t trophies) const {
  return FormatTrophies(trophies) + "+";
}

}  // namespace ui
