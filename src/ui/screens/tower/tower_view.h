#pragma once

#include "metagame/tower/tower_of_fortune_provider.h"
#include "ui/framework/client_services.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/tower/tower_assets.h"

namespace ui {

class TowerOfFortuneCanView;
class TowerOfFortuneCardsView;
class TowerOfFortuneLevelsScrollView;
class TowerOfFortuneLootBoxView;
class TowerOfFortuneScrollingTextView;

// The tower: what waits at its top, the floors above, this floor's can with its cards, and the loot.
class TowerOfFortuneView : public ScreenView {
 public:
  static TowerOfFortuneView& Create(const Services& services);

  core::Event<> InfoClicked;
  TowerOfFortuneCardsView& Cards() const { return *_cards; }
  TowerOfFortuneLootBoxView& LootBox() const { return *_lootBox; }

  void SetupHeader(const metagame::TowerOfFortuneProvider& provider);
  // With `otherFloor`, shows that floor and sample loot instead of the player's own, for the tutorial.
  void UpdateFromProvider(const metagame::TowerOfFortuneProvider& provider,
                          std::optional<int32_t> otherFloor = {});
  void SetSpeed(float multiplier) { _speed = std::max(multiplier, 1.f); }
  float Speed() const { return _speed; }

  void AnimateFloorsIn();                      // the floors appear one after the other
  core::Task<> PlayEntryAnimation(int cards);  // opens the can, and deals what is in it
  // Moves one floor up, and leaves the new floor's cards in their can.
  core::Task<> TransitionNextLevel(const metagame::TowerOfFortuneProvider& provider,
                                   std::optional<int32_t> otherFloor = {});

 private:
  void CreateHeader();
  void ShowHint(const metagame::TowerOfFortuneProvider& provider, const metagame::TowerOfFortuneFloor& floor);

  Services _services;
  std::shared_ptr<const TowerOfFortuneAssetsFactory> _assets;
  core::Ref<Image> _header;
  core::Ref<Text> _highlighted, _normal, _level;
  core::Ref<TowerOfFortuneScrollingTextView> _hint;
  core::Ref<RectTransform> _prizes;
  core::Ref<TowerOfFortuneLevelsScrollView> _levels;
  core::Ref<TowerOfFortuneCanView> _can;
  core::Ref<TowerOfFortuneCardsView> _cards;
  core::Ref<TowerOfFortuneLootBoxView> _lootBox;
  metagame::TowerOfFortuneFloor _floor;
  float _speed = 1;
};

}  // namespace ui
