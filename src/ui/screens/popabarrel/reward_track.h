#pragma once

#include "engine/core/event.h"
#include "metagame/model/minigames/minigame_progression.h"
#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace ui {

class AnimatedButton;
class RewardsScroller;
struct ShopBagsInfo;

// A milestone of an event: its prizes, the points that it requires, and the bar halfway to both neighbours.
class PopABarrelRewardTrackCell : public core::Behaviour {
 public:
  static constexpr float Height = 520;

  // The part of the track that a cell shows. Its neighbours show the other halves.
  struct Place {
    int32_t MinimumXp = 0, UnlockXp = 0, MaximumXp = 0, LevelNumber = 1;
    bool IsLevel = true, IsLast = false;

    static Place Of(const metagame::MinigameProgression& track, size_t index);
    bool IsStart() const { return MinimumXp == 0; }
  };

  static PopABarrelRewardTrackCell& Create(theme::Parent parent, const Place& place);
  static float WidthFor(size_t rewards);

  core::Event<> ClaimClicked;
  core::Event<const ShopBagsInfo&> BagClicked;  // passes what the bag may contain

  void SetRewards(const Services& services, std::span<const metagame::MilestoneReward> rewards);
  void SetCurrentXp(int32_t xp, bool claimed);

 private:
  Place _place;
  core::Ref<Image> _card;
  core::Ref<Bar> _firstHalf, _secondHalf;
  core::Ref<Text> _levelText, _requiredXp;
  core::Ref<AnimatedButton> _claimButton;
  core::Ref<core::SceneObject> _checked, _locked, _waiting, _fade, _rays;
};

// All milestones side by side, beginning with the start.
class PopABarrelRewardTrackScrollView : public core::Behaviour {
 public:
  static PopABarrelRewardTrackScrollView& Create(theme::Parent parent);  // fills the parent

  core::Event<int32_t> ClaimClicked;  // the milestone's points
  core::Event<const ShopBagsInfo&> BagClicked;

  void SetupProgression(const Services& services, const metagame::MinigameProgression& progression);

 private:
  void PlaceInMiddle();  // centres a track narrower than the window; call this before loading the cells
  void OnResized();
  core::Behaviour& CreateCell(core::Transform& holder, size_t index);

  Services _services;
  metagame::MinigameProgression _track;  // begins with an empty milestone at 0 points
  core::Ref<RewardsScroller> _scroller;
  std::vector<core::Ref<PopABarrelRewardTrackCell>> _cells;  // by milestone; null until it scrolls into view
};

}  // namespace ui
