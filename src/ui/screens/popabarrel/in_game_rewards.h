#pragma once

#include "engine/core/ordered_map.h"
#include "engine/core/routine.h"
#include "engine/core/scene_object.h"
#include "match/model/pop_a_barrel_match_data.h"
#include "modes/pop_a_barrel/pop_a_barrel_interfaces.h"
#include "ui/framework/view_controller.h"

namespace ui {

class Group;
class Image;
class Text;

// Shows what a barrel has given or a bomb has taken. Rises or falls, and fades.
class PlayerInGameRewardView : public core::Behaviour {
 public:
  static PlayerInGameRewardView& Create(core::Transform& parent);

  void GiveReward(metagame::RewardKind kind, int32_t quantity);
  void LoseReward(metagame::RewardKind kind, int32_t quantity);
  void GiveXp(int32_t quantity);
  bool IsActive() const { return GetObject().IsActiveSelf(); }

 private:
  void Show(std::string_view icon, const std::string& text, bool isGain);

  core::Ref<Image> _label, _icon;
  core::Ref<Text> _text;
  core::Ref<Group> _group;
};

// Shows rewards over the player, one after the other. If too many come at once, some are left out.
class PlayerInGameRewardsView : public RegularView {
 public:
  static PlayerInGameRewardsView& Create(core::Transform& parent);

  using Quantities = std::vector<std::pair<metagame::RewardKind, int32_t>>;
  void GiveReward(metagame::RewardKind kind, int32_t quantity) { Enqueue({kind, quantity}); }
  void GiveXp(int32_t quantity) { Enqueue({std::nullopt, quantity}); }
  void LoseRewards(Quantities rewardsToLose);

 private:
  struct Command {
    std::optional<metagame::RewardKind> Kind;  // none: points
    int32_t Quantity = 0;
  };
  void Enqueue(Command command);
  core::Routine ConsumeQueue();
  core::Routine ShowLosses(Quantities rewards);
  PlayerInGameRewardView* FreeToast() const;

  std::vector<core::Ref<PlayerInGameRewardView>> _toasts;
  std::deque<Command> _queue;
  bool _isShowing = false;
};

// Counts what the player has won in this match, less what bombs have taken.
class PopABarrelPlayerBarrelRewardViewController final
    : public ViewControllerImplementation<PlayerInGameRewardsView>,
      public modes::IPopABarrelRewards {
 public:
  PopABarrelPlayerBarrelRewardViewController(core::Transform& screen,
                                             match::PopABarrelMissedRewardConfiguration missedRewards);

  void GiveXp(int32_t quantity) override;
  void GiveReward(metagame::RewardKind kind, int32_t quantity) override;
  void LoseRewards() override;

 private:
  const match::PopABarrelMissedRewardConfiguration _missedRewards;
  core::OrderedMap<metagame::RewardKind, int32_t> _won;
};

}  // namespace ui
