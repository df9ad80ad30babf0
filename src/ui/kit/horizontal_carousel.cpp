/*
 * Moves a row of cards by `Position` and reuses those that leave the view. Tweens, AutoCircling or
 * other code change `Position`, and Update adds the change since its last run to
 * `_currentCircling`. For each slot crossed, Circle moves a card to the other end of `_cards`, and
 * Arrange then derives the offsets from that order.
 */
#include "ui/kit/horizontal_carousel.h"

#include "engine/core/error.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"

namespace ui {

int HorizontalCarousel::ResetCarousel(float cardWidth) {
  // Written so that NaN fails too. The slot width must be positive, as it is a divisor below and
  // the step of the loops in Update.
  if (!(cardWidth + Spacing > 0)) throw core::Argument("a carousel's cards need a width");
  for (const auto& card : std::exchange(_cards, {}))
    if (card) card->GetObject().Destroy();
  _cardWidth = cardWidth;
  _currentCard = 0;
  _currentCircling = 0;
  _currentPosition = Position;
  // One card more than the width needs, since the first may be partly out of view: a width of 1000
  // with slots of 300 takes ceil(3.33) + 1 = 5.
  return static_cast<int>(std::ceil(GetRect().Size().x / ShuffleDistance())) + 1;
}

void HorizontalCarousel::AddCard(core::Transform& card) {
  RectTransform& rect = *RectTransform::Of(&card);
  rect.SetAnchors({0, 0.5f}, {0, 0.5f});
  _cards.push_back(&rect);
  Arrange();
}

void HorizontalCarousel::Update() {
  if (_cards.empty()) return;
  if (AutoCircling) Position += Speed * core::Time::Delta();
  if (Position == _currentPosition) return;
  _currentCircling += Position - std::exchange(_currentPosition, Position);
  const float slot = ShuffleDistance();
  // One frame may cross several slots: 650 with slots of 300 circles twice and leaves 50.
  for (; _currentCircling > slot; _currentCircling -= slot) Circle(1);
  for (; _currentCircling < 0; _currentCircling += slot) Circle(-1);
  Arrange();
}

void HorizontalCarousel::Circle(int direction) {
  const int count = static_cast<int>(_cards.size());
  _shuffles += direction;
  // Adding `count` keeps the remainder from going negative: one step back from card 0 of 5 gives
  // 4.
  _currentCard = (_currentCard + direction + count) % count;
  if (direction > 0)
    std::ranges::rotate(_cards, _cards.begin() + 1);
  else
    std::ranges::rotate(_cards, _cards.end() - 1);
  (direction > 0 ? OnCircleBack : OnCircleForward).Raise();
}

void HorizontalCarousel::Arrange() {
  float x = _cardWidth / 2 - _currentCircling;
  for (const auto& card : _cards) {
    if (card) card->SetOffset({x, 0});
    x += ShuffleDistance();
  }
}

core::Tween& DoMoveTo(HorizontalCarousel& carousel, float position, float duration) {
  return core::TweenTo(carousel, carousel.Position, position, duration);
}

core::Tween& DoMove(HorizontalCarousel& carousel, float amount, float duration) {
  return DoMoveTo(carousel, carousel.Position + amount, duration);
}

core::Tween& DoShuffle(HorizontalCarousel& carousel, int cards, float duration) {
  return DoMove(carousel, static_cast<float>(cards) * carousel.ShuffleDistance(), duration);
}

core::Tween& DoSpeed(HorizontalCarousel& carousel, float targetSpeed, float duration) {
  carousel.AutoCircling = true;
  return core::TweenTo(carousel, carousel.Speed, targetSpeed, duration);
}

}  // namespace ui
