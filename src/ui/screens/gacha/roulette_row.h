#pragma once

#include "engine/core/curve.h"
#include "ui/screens/gacha/prize_card.h"
#include "ui/screens/gacha/row_prizes.h"
#include "ui/sound/gacha_audio_collection.h"

namespace ui {

class HorizontalCarousel;

// One row of the roulette: a strip of cards behind a pair of doors. The strip spins, and stops with the
// chosen card in the middle of three.
class GachaRouletteRowNoveltyPresenter : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{1045, 490};
  static GachaRouletteRowNoveltyPresenter& Create(theme::Parent parent, int32_t rowTier);

  void SetupCards(const Services& services, std::shared_ptr<GachaRouletteRowPrizeCustomizer> prizes);

  // Starts at once. With a higher speed, more cards pass in the same time.
  void Spin(float duration, float speedMultiplier);
  void OpenDoors(float duration);
  void CloseDoors(float duration);
  void Promote(float duration);  // lifts the arrow at which the row has stopped
  // Completes the row: its cards turn away, and an arrow turns into view, rises and stays.
  void FixOnPromotion(float rotationDuration, float promotionDuration);

  GachaPrizeCardView* FeaturedCard() const { return _featuredCard.Get(); }
  bool IsOpen() const { return _isOpen; }

 private:
  void OnCircleBack();
  void Show(GachaPrizeCardView& card, const GachaRouletteRowPrizeCustomizer::Face& face);
  void MoveDoors(float openness, float duration);

  Services _services;
  std::shared_ptr<GachaRouletteRowPrizeCustomizer> _prizes;
  const GachaAudioCollection _audio;
  int32_t _rowTier = 1;
  core::Ref<HorizontalCarousel> _carousel;
  core::Ref<Image> _frame;  // around the middle card
  std::array<core::Ref<Image>, 2> _doors;
  core::Ref<Image> _number;
  std::vector<core::Ref<GachaPrizeCardView>> _cards;
  core::Ref<GachaPrizeCardView> _fixedPromotionCard;
  core::Ref<GachaPrizeCardView> _featuredCard;
  int32_t _spinEnd = 0;  // the strip's position at the end of the spin, in cards
  size_t _nextCard = 0;  // the next card to be reused
  float _openness = 0;
  bool _isOpen = false;
};

}  // namespace ui
