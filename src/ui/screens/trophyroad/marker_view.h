#pragma once

#include "ui/framework/client_services.h"
#include "ui/screens/trophyroad/progress_bar.h"
#include "ui/screens/trophyroad/road_layout.h"
#include "ui/screens/trophyroad/road_style.h"
#include "ui/sound/trophy_road_audio_collection.h"

namespace metagame {
class IMetagamePremiumCacheReadonly;
}

namespace ui {

class Group;
class TrophyRoadTrophyBubble;
struct SocialBubblePerMarkerDTO;

// What has been shown of the player's latest trophies since the road was opened.
struct TrophyRoadPresentation {
  int32_t Trophies = 0;
  bool LastProgressPresented = false, LastLifetimeProgressPresented = false, MotionPresented = false;
};

// A cell of the road's front list, with its animations: the stretch of road above a marker or above the
// beginning of a tour.
class TrophyRoadBaseMarkerView : public core::Behaviour {
 public:
  static constexpr float ExpandTourViewOffset = 252;

  bool IsTargetCell() const { return _cell.TargetCell; }
  int32_t TrophyCount() const { return _trophyCount; }
  bool HasProgressToShow() const { return _cell.Completion != _cell.LastCompletion; }

  // Called whenever the list shows the cell.
  virtual void SetProgressState(const TrophyRoadFrontCell& cell, const TrophyRoadPresentation& presentation);
  virtual void Present() {}  // shows the cell at rest
  virtual void SetExpandOffset(bool expand);
  virtual void ShowCrown() { _hasCrown = true; }  // in place of cups, as for all trophies of the grand tour

  // Each of these is one step of the road's opening animation.
  virtual core::Task<> AnimateLifetimeProgressAsync(TrophyRoadAnimationSpeed speed, core::CancelToken cancel);
  virtual core::Task<> AnimateProgressAsync(TrophyRoadAnimationSpeed speed, core::CancelToken cancel);
  void AnimateTrophyTooltip(int32_t trophies);
  const RectTransform* BubbleOverBar() const;  // the player's trophies; null if not over the tour's bar

  core::Event<> FriendsPressed;
  void SetFriendBubbles(const Services& services, const SocialBubblePerMarkerDTO& friends);

 protected:
  void Build(int32_t trophyCount);
  // Called for a marker that the player has reached since they last saw the road.
  virtual core::Task<> AnimateUnlockAsync(TrophyRoadAnimationSpeed, core::CancelToken) { co_return; }

  virtual bool HasCardAt(float /*height*/) const { return false; }

  const TrophyRoadAudioCollection _audio;
  int32_t _trophyCount = 0;  // cells are animated in this order

 private:
  void FitToScreen() { SetExpandOffset(_isExpanded); }
  TrophyRoadFrontCell _cell;
  core::Ref<TrophyRoadProgressBarView> _trophyRoadProgressBarView;
  TrophyRoadTrophyBubble& TrophyBubble();

  core::Ref<TrophyRoadTrophyBubble> _trophyBubble;
  core::Ref<RectTransform> _friends;
  bool _isExpanded = false, _hasCrown = false;
};

// The stretch of road below a tour's first marker.
class TrophyRoadBufferView final : public TrophyRoadBaseMarkerView {
 public:
  static TrophyRoadBufferView& Create(core::Transform& cell, int32_t trophiesStart);
};

// A marker with a button by which the player claims it.
class TrophyRoadButtonView : public TrophyRoadBaseMarkerView {
 public:
  using Marker = std::shared_ptr<metagame::TrophyRoadMarker>;
  using State = metagame::TrophyRoadMarkerState;

  core::Event<const Marker&> Clicked;  // only raised if the marker can be claimed

  void Present() override;
  void Follow();  // shows the marker's new state
  void ShowCrown() override;

 protected:
  static constexpr core::Vector2 Size{440, 250};
  bool HasCardAt(float height) const override;
  void Build(const Marker& marker, std::string name);
  Image& Panel() const { return *_panel; }
  const metagame::TrophyRoadMarker& GetMarker() const { return *_marker; }
  virtual void ShowState(State state, const MarkerStyle& style) = 0;  // shows the panel's content
  virtual void MoveParts(State /*from*/, State /*to*/, float /*seconds*/) {}
  void ShowStateAgain();
  virtual bool CanBeClaimed() const { return true; }  // false if the player can't claim it even when reached
  virtual float UnlockSeconds() const = 0;
  core::Task<> AnimateUnlockAsync(TrophyRoadAnimationSpeed speed, core::CancelToken cancel) override;

 private:
  void AnimateTo(State state, float speed);
  void Show(State state);
  void OnButtonPress();

  Marker _marker;
  State _state = State::Undefined;
  core::Ref<Image> _panel, _disc;
  core::Ref<core::Tween> _fading;
};

// A marker with a prize, whose card is shown on the button.
class TrophyRoadClaimButtonView final : public TrophyRoadButtonView {
 public:
  static TrophyRoadClaimButtonView& Create(core::Transform& cell, const Marker& marker,
                                           const Services& services);

 private:
  void ShowState(State state, const MarkerStyle& style) override;
  void MoveParts(State from, State to, float seconds) override;
  float UnlockSeconds() const override { return 2; }
  bool CanBeClaimed() const override;
  void SetupPrize(const Services& services);
  void AddPassTag();

  std::shared_ptr<const metagame::IMetagamePremiumCacheReadonly> _pass;  // null if no pro pass is needed
  core::Ref<Image> _passTag;
  core::Ref<Group> _card;
  core::Ref<Image> _lockedIcon, _claimedIcon;
  core::Ref<Text> _buttonLabel;
};

// A marker with a short message for players who have reached it.
class TrophyRoadMilestoneButtonView final : public TrophyRoadButtonView {
 public:
  static TrophyRoadMilestoneButtonView& Create(core::Transform& cell, const Marker& marker);

 private:
  void ShowState(State state, const MarkerStyle& style) override;
  float UnlockSeconds() const override { return 0.5f; }

  core::Ref<Image> _icon, _sign;
  core::Ref<Text> _name, _text;
};

}  // namespace ui
