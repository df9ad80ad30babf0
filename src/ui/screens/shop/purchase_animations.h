#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/ui/surface.h"
#include "ui/theme/widgets.h"

// Purchases fly to the player as cards.
namespace ui {

// The look of a flying card.
struct ShopConsumableCellInfo {
  int32_t Quantity = 0;  // shown on the card; 0: no number
  assets::SpritePromise CardIcon;
  std::optional<Fill> CardBackground;
};

// Shows cards that rise out of the purchased goods and vanish. Any number of them can play at the same time.
class ShopBuyCardAnimation : public core::Behaviour {
 public:
  static ShopBuyCardAnimation& Create(theme::Parent goods);

  void Setup(ShopConsumableCellInfo card) { _card = std::move(card); }
  void Play(float delay = 0, std::function<void()> onComplete = nullptr);
  void PlayStack(std::function<void()> onComplete = nullptr);  // six cards in quick succession

 private:
  ShopConsumableCellInfo _card;
};

// Belongs to the counter of a player's items. Purchases fly there as cards, and each one raises the counter.
class ShopBuyConsumableAnimationManager : public core::Behaviour {
 public:
  static constexpr int32_t CardsPerAnimationGroup = 6;
  static ShopBuyConsumableAnimationManager& Create(Text& counter) {
    return counter.GetObject().Add<ShopBuyConsumableAnimationManager>();
  }

  void Setup(int32_t ownedCopies);
  // Counts up to `ownedCopies`. The cards start at `position`, in the canvases' world space, in
  // `animCardNumberMultiplier` groups. The callback receives each number that the counter shows.
  void CardsBuyStart(int32_t ownedCopies, float animCardNumberMultiplier, const ShopConsumableCellInfo& cell,
                     core::Vector2 position, std::function<void(int32_t)> onQuantityUpdated = nullptr);

 private:
  void Land(double share);
  void Bounce(float scale);

  double _currentNumberOfCards = 0;
  int32_t _currentNumberOfCardsTarget = 0, _currentNumberOfCardsInFlight = 0;
  std::function<void(int32_t)> _onQuantityUpdated;
};

}  // namespace ui
