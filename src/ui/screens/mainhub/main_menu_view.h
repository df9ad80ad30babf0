#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/vector.h"
#include "ui/framework/view.h"

namespace core {
class Tween;
}

namespace ui {

class CurrencyAnimationBehaviour;
class Group;
class Image;
class MainMenuButtonCycle;
class RectTransform;

// Places on the home screen, from the top. The drawers (LeftOffer, Offer) touch the screen's edges.
ENUM(HomePlace, uint8_t, TrophyRoad, Inbox, InviteFriend, League, ChampionBadge, History, TowerOfFortune,
     LeftOffer, Offer, Character, Downloading, TrophyCounter, Season, Play, FreeBag, Bag1, Bag2, Bag3, Bag4,
     LeftWidgets, RightWidgets, CrossPromo)

// The home tab's view. It provides places where the tab's parts build their own buttons, and animates their
// entrance.
class MainMenuView : public RegularView {
 public:
  static constexpr int32_t BagCount = 4;
  static MainMenuView& Create();

  core::Event<> Updated;  // each frame

  RectTransform& Place(HomePlace place) const { return *_places[size_t(place)]; }
  RectTransform& BagPlace(int32_t index) const;

  void HideUITillAfter1stMatch(bool hide);  // all but the character, its plate and PLAY
  void SetMenuOpacity(float alpha);
  void SetTopPanelVisibility(bool visible);  // all that belongs to the upper edge
  void SetBottomPanelVisibility(bool visible);

  void PrepareForAnimation();
  void DoAnimation();

  // Puts a button into a drawer at the screen's edge, Offer or LeftOffer: at once, or sliding in.
  void AddDrawer(HomePlace drawer, RectTransform& button, bool animate);
  // Like AddDrawer, for Offer. With `cyclicBehavior`, the button slides out and in again every few seconds.
  void AddOfferButton(RectTransform& button, bool animate, bool cyclicBehavior);
  void UnregisterOfferButtonAnimationCycle();

  // Season points fly from PLAY to `target`, which counts them.
  void RunRewardTrackPointsAnimation(int32_t pointsDelta, core::Transform& target,
                                     std::function<void(int32_t share)> individualCallback,
                                     std::function<void()> completionCallback);

 protected:
  void Update() override;
  void OnDestroy() override;

 private:
  RectTransform& Outer(HomePlace place) const;
  core::Vector2 HiddenBy(HomePlace drawer, const RectTransform& button) const;
  core::Tween& Grow(HomePlace place, float seconds);

  std::vector<core::Ref<RectTransform>> _places;
  core::Ref<Group> _mainMenuPanel;
  core::Ref<RectTransform> _topPanel, _bottomPanel;
  std::array<core::Ref<Image>, BagCount> _bagGlows;
  std::unique_ptr<MainMenuButtonCycle> _offerCycle;
  std::vector<core::Ref<CurrencyAnimationBehaviour>> _animators;
};

}  // namespace ui
