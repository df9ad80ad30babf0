#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"
#include "ui/screens/tower/tower_assets.h"
#include "ui/theme/widgets.h"

namespace ui {

class Group;
class TowerOfFortuneRewardView;

// One of a floor's cards, face down until it is opened.
class TowerOfFortuneCardButtonView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{316, 540};
  static TowerOfFortuneCardButtonView& Create(theme::Parent parent, std::string name);

  core::Event<> Clicked;

  void ResetState(const TowerOfFortuneFloorLook& look);  // hidden, face down
  void SetupReward(const Services& services, const metagame::TowerOfFortuneReward& reward);
  void SetInteractable(bool interactable);
  void Flip(float seconds);
  void FadeAway(float seconds);

 protected:
  void Update() override;

 private:
  core::Ref<RectTransform> _body;
  core::Ref<Image> _back, _shine, _ball, _bomb;
  core::Ref<TowerOfFortuneRewardView> _front;
  core::Ref<Button> _button;
  core::Ref<Group> _group;
  bool _isBomb = false;
  float _shakeSpeed = 15;
};

// The table with the four cards. Some tasks end shortly before their animation does, so that the next one can
// begin.
class TowerOfFortuneCardsView : public core::Behaviour {
 public:
  static constexpr int Cards = 4;
  static constexpr core::Vector2 Size{719, 1200};
  static TowerOfFortuneCardsView& Create(theme::Parent parent);  // shrinks if the parent is smaller

  core::Event<int> CardClicked;

  // Deals cards from the can at `from`: four, or three after a bomb.
  core::Task<> PlayCardDistribution(const TowerOfFortuneFloorLook& look, core::Vector3 from, int cards,
                                    float speed);
  void ToggleCardInteractions(bool enabled);  // for all cards that are still closed
  core::Task<> SelectCard(int card);
  // `rewards` begins with that of the chosen card, then those of the others.
  void SetupRewards(const Services& services, int card,
                    std::span<const metagame::TowerOfFortuneReward> rewards);
  core::Task<> RevealReward(const Services& services, int card, const metagame::TowerOfFortuneReward& reward,
                            float speed);
  core::Task<> DismissBomb(int card, float speed);
  // Moves a card into the loot box. The other cards open and fade away.
  core::Task<> CardToLootbox(int card, core::Vector3 lootbox, float speed);
  void ShowAll();  // opens all cards without moving them
  void Clear(float seconds);

 private:
  core::Vector2 ToTable(core::Vector3 world) const;

  std::array<core::Ref<TowerOfFortuneCardButtonView>, Cards> _cards;
  core::Ref<Image> _shade, _rays;  // behind the chosen card
};

}  // namespace ui
