#pragma once

#include "engine/core/event.h"
#include "engine/core/tween.h"
#include "engine/ui/rect_transform.h"

namespace ui {

// An endless strip of cards, as wide as its object. It has just enough cards to cover that width: a card that
// leaves on one side comes back on the other, where the screen gives it new content.
//
//   const auto cards = carousel.SetupCards<CardView>([&](auto& parent) -> CardView& { ... }, 300);
//   carousel.OnCircleBack.Add<&GachaView::FillLastCard>(this);
//   DoMoveTo(carousel, 12 * carousel.ShuffleDistance(), 3).Eased(core::Ease::OutQuad);
class HorizontalCarousel : public core::Behaviour {
 public:
  float Spacing = 0;          // between cards
  float Position = 0;         // how far the strip has moved to the left
  bool AutoCircling = false;  // moves by itself, Speed units a second
  float Speed = 0;

  core::Event<> OnCircleBack, OnCircleForward;  // the first card became the last one, or the other way round

  // Replaces earlier cards. Returns the new ones from left to right.
  template <std::derived_from<core::Behaviour> T>
  std::vector<core::Ref<T>> SetupCards(const std::function<T&(RectTransform& parent)>& make,
                                       float cardWidth) {
    std::vector<core::Ref<T>> cards;
    for (int missing = ResetCarousel(cardWidth); missing > 0; --missing) {
      cards.push_back(&make(GetRect()));
      AddCard(cards.back()->GetTransform());
    }
    return cards;
  }

  float ShuffleDistance() const { return _cardWidth + Spacing; }  // from card to card
  int Shuffles() const { return _shuffles; }  // moves from front to back, minus moves from back to front
  int CurrentCard() const { return _currentCard; }  // the leftmost card's index in SetupCards' result

 protected:
  void Update() override;

 private:
  RectTransform& GetRect() const { return *RectTransform::Of(&GetTransform()); }
  int ResetCarousel(float cardWidth);  // returns how many cards are needed
  void AddCard(core::Transform& card);
  void Circle(int direction);
  void Arrange();

  std::vector<core::Ref<RectTransform>> _cards;  // from the left
  float _cardWidth = 0;
  // `_currentCircling` is how far the first card has moved out of view.
  float _currentPosition = 0, _currentCircling = 0;
  int _shuffles = 0, _currentCard = 0;
};

core::Tween& DoMoveTo(HorizontalCarousel& carousel, float position, float duration);
core::Tween& DoMove(HorizontalCarousel& carousel, float amount, float duration);
core::Tween& DoShuffle(HorizontalCarousel& carousel, int cards, float duration);
// Also turns AutoCircling on.
core::Tween& DoSpeed(HorizontalCarousel& carousel, float targetSpeed, float duration);

}  // namespace ui
