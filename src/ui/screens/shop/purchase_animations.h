#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/ui/surface.h"
#include "ui/theme/widgets.h"

// What is bought flies to the player as cards.
namespace ui {

// What such a card looks like.
struct ShopConsumableCellInfo {
  int32_t Quantity = 0;  // on it; 0: nothing
  assets::SpritePromise CardIcon;
  std::optional<Fill> CardBackground;
};

// Over the goods that were bought: cards rise out of them and are gone. Any number at once.
class ShopBuyCardAnimation : public core::Behaviour {
 public:
  static ShopBuyCardAnimation& Create(theme::Parent goods);

  void Setup(ShopConsumableCellInfo card) { _card = std::move(card); }
  void Play(float delay = 0, std::function<void()> onComplete = nullptr);
  void PlayStack(std::function<void()> onComplete = nullptr);  // six, close after each other

 private:
  ShopConsumableCellInfo _card;
};

// On the counter of a player's stack. Cards fly there from what he bought, and it climbs as each lands.
class ShopBuyConsumableAnimationManager : public core::Behaviour {
 public:
  static constexpr int32_t CardsPerAnimationGroup = 6;
  static ShopBuyConsumableAnimationManager& Create(Text& counter) {
    return counter.GetObject().Add<ShopBuyConsumableAnimationManager>();
  }

  void Setup(int32_t ownedCopies);
  // To the new number owned, from a place in the canvases' world, with that many groups of cards. The callback
  // hears what the counter shows.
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
