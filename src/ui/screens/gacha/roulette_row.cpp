/*
 * Builds a row and runs its spin, doors and arrow. SetupCards must come before Spin, as it fills
 * the ring of cards and hooks OnCircleBack to the carousel. Spin fixes the end position first;
 * cards that circle back then get new faces according to their distance from that end, which also
 * picks the featured card. Promote and CloseDoors animate whichever card is featured when they are
 * called.
 */
#include "ui/screens/gacha/roulette_row.h"

#include "engine/core/shared_random.h"
#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "foundation/client/haptic_service.h"
#include "ui/kit/horizontal_carousel.h"

namespace ui {

namespace {

constexpr core::Vector2 kPrizeCard{315, 405};
constexpr float kSpacing = 20, kDoor = 493, kCardsPerSecond = 8;

// The cards start slowly, speed up, and take long to come to rest. No curve swings beyond its end.
const core::Curve& SpinCurve() {
  // The curves run from 0 to 1 and end with a slope of 0. The first covers 0.52 of the way in 0.35
  // of the time, leaving 0.65 of the time for the rest.
  static const std::array<core::Curve, 3> curves{
      core::Curve({{0, 0, 0, 0.2f}, {0.35f, 0.52f, 1.7f, 1.7f}, {1, 1, 0, 0}}),
      core::Curve({{0, 0, 0, 0.4f}, {0.4f, 0.62f, 1.6f, 1.6f}, {1, 1, 0, 0}}),
      core::Curve({{0, 0, 0, 0.1f}, {0.45f, 0.66f, 1.5f, 1.5f}, {1, 1, 0, 0}})};
  return curves[core::SharedRandom::Range(0, int32_t{curves.size()})];
}

}  // namespace

GachaRouletteRowNoveltyPresenter& GachaRouletteRowNoveltyPresenter::Create(theme::Parent parent,
                                                                           int32_t rowTier) {
  const theme::Tone& tone = GachaTierTone(rowTier);
  Image& border = theme::CreatePanel(parent, Size, Surface(tone.Fill(), 44).Shadow(14, 10));
  border.GetObject().name = "Row" + std::to_string(rowTier);
  auto& row = border.GetObject().Add<GachaRouletteRowNoveltyPresenter>();
  row._rowTier = rowTier;
  Image& inside = theme::CreatePanel(border, {}, Surface(theme::Shade, 34));
  inside.GetRect().Fill(16, 16, 16, 16);
  inside.GetObject().Add<RectMask>();

  RectTransform& strip = RectTransform::Create("Cards", &inside.GetTransform());
  strip.SetSize({3 * kPrizeCard.x + 2 * kSpacing, kPrizeCard.y});
  strip.GetObject().Add<RectMask>();
  row._carousel = &strip.GetObject().Add<HorizontalCarousel>();
  row._carousel->Spacing = kSpacing;
  row._fixedPromotionCard = &GachaPrizeCardView::Create(inside, kPrizeCard);
  row._fixedPromotionCard->AsPromotion(rowTier);
  row._fixedPromotionCard->GetTransform().SetLocalScale({0, 1, 1});
  row._frame = &theme::CreatePanel(inside, kPrizeCard + core::Vector2{26, 32},
                                   Surface(core::Color::Clear, 34).Border(12, theme::PaleGold));

  for (auto& door : row._doors) {
    // Made after the cards and the frame, so that the doors cover them. Two doors of 493 span 986,
    // just over the strip's 3 * 315 + 2 * 20 = 985.
    door = &theme::CreatePanel(inside, {kDoor, 442},
                               Surface(tone.Fill(), 22).Gloss(0.25f).Border(2, theme::Shade));
    door->takesTouches = false;
  }
  // As a child of the left door, the number sits on the seam and slides away with that door.
  row._number = &theme::CreatePanel(*row._doors[0], {132, 132}, Surface(theme::Ink, 66).Border(8));
  theme::CreateText(*row._number, std::to_string(rowTier), theme::Strong(core::Color::White, 64));
  theme::Pin(*row._number, {1, 0.5f}, {}, {132, 132});
  row._doors[0]->GetTransform().SetAsLast();  // the number lies over both doors
  row.MoveDoors(0, 0);
  return row;
}

void GachaRouletteRowNoveltyPresenter::SetupCards(const Services& services,
                                                  std::shared_ptr<GachaRouletteRowPrizeCustomizer> prizes) {
  _services = services;
  _prizes = std::move(prizes);
  _cards = _carousel->SetupCards<GachaPrizeCardView>(
      [](RectTransform& parent) -> GachaPrizeCardView& {
        return GachaPrizeCardView::Create(parent, kPrizeCard);
      },
      kPrizeCard.x);
  _nextCard = 0;
  for (const auto& card : _cards) Show(*card, _prizes->Random());
  _featuredCard = _cards[1];
  _carousel->OnCircleBack.Add<&GachaRouletteRowNoveltyPresenter::OnCircleBack>(this);
}

void GachaRouletteRowNoveltyPresenter::Show(GachaPrizeCardView& card,
                                            const GachaRouletteRowPrizeCustomizer::Face& face) {
  if (face)
    card.WithPrize(_services, *face);
  else
    card.AsPromotion(_rowTier);
}

// Two more cards pass after the one that will rest in the middle.
void GachaRouletteRowNoveltyPresenter::OnCircleBack() {
  foundation::HapticService::PlayGachaScroll();
  GachaPrizeCardView& card = *_cards[_nextCard];
  _nextCard = (_nextCard + 1) % _cards.size();
  // With _spinEnd at 20, the card handled when Shuffles() reads 18 becomes the featured one. Those
  // at 17 and 19 are its neighbours and get near misses, with true for the one that comes before
  // it.
  const int32_t toFeatured = _spinEnd - 2 - _carousel->Shuffles();
  if (toFeatured == 0) _featuredCard = &card;
  Show(card, toFeatured == 0             ? _prizes->Featured()
             : std::abs(toFeatured) == 1 ? _prizes->NearMiss(toFeatured == 1)
                                         : _prizes->Random());
}

void GachaRouletteRowNoveltyPresenter::Spin(float duration, float speedMultiplier) {
  // A spin of 2.5 seconds passes 8 * 2.5 = 20 cards at speed 1, and 30 at speed 1.5.
  const int32_t cards =
      std::max(1, static_cast<int32_t>(std::ceil(kCardsPerSecond * duration * speedMultiplier)));
  // Rounding to a whole card keeps small errors in Position from adding up. _spinEnd is set before
  // the movement starts, because OnCircleBack counts down to it.
  const float from = std::round(_carousel->Position / _carousel->ShuffleDistance());
  _spinEnd = static_cast<int32_t>(from) + cards;
  _audio.PlaySpinStart(_rowTier, GetObject());
  DoMoveTo(*_carousel, static_cast<float>(_spinEnd) * _carousel->ShuffleDistance(), duration)
      .Eased(SpinCurve());
  // The stop sounds begin 0.25 seconds before the strip rests, or at once if the spin is shorter.
  core::Sequence::Create(*this).Wait(std::max(duration - 0.25f, 0.f)).Call([this] {
    _audio.PlaySpinStop(_rowTier, GetObject());
    _audio.PlayTierSpinEnd(_rowTier);
  });
}

void GachaRouletteRowNoveltyPresenter::MoveDoors(float openness, float duration) {
  core::Tween::KillAll(*_frame);  // ends an earlier movement of the doors
  const auto place = [this](float now) {
    _openness = now;
    // Fully open, a door's inner edge is 493 + 90 = 583 from the middle. The number reaches 66
    // further in, to 517, which is still beyond the inner panel's half width of (1045 - 32) / 2 =
    // 506.5, so the mask hides it too.
    const float away = (kDoor + 90) * now;
    _doors[0]->GetRect().SetOffset({-kDoor / 2 - away, 0});
    _doors[1]->GetRect().SetOffset({kDoor / 2 + away, 0});
  };
  if (duration <= 0) return place(openness);
  // Starts from the present openness, so that doors stopped halfway move on from where they stand.
  core::Tween::Run(*_frame, duration, [place, from = _openness, openness](float progress) {
    place(core::LerpUnclamped(from, openness, progress));
  }).Eased(core::Ease::InOutCubic);
}

void GachaRouletteRowNoveltyPresenter::OpenDoors(float duration) {
  // _isOpen changes at once, not when the doors arrive, so a repeated call neither restarts the
  // movement nor repeats the sound.
  if (std::exchange(_isOpen, true)) return;
  _audio.PlayOpenDoor();
  MoveDoors(1, duration);
}

void GachaRouletteRowNoveltyPresenter::CloseDoors(float duration) {
  if (!std::exchange(_isOpen, false)) return;
  _audio.PlayCloseDoor();
  MoveDoors(0, duration);
  if (_featuredCard) _featuredCard->GetDemotionTween(duration);
}

void GachaRouletteRowNoveltyPresenter::Promote(float duration) {
  _audio.PlayTierPromotionTransformation(_rowTier);
  if (_featuredCard) _featuredCard->GetPromotionTween(duration);
}

void GachaRouletteRowNoveltyPresenter::FixOnPromotion(float rotationDuration, float promotionDuration) {
  _audio.PlayPromotion();
  _audio.PlayCardSwitch();
  for (const auto& card : _cards) card->GetRotationOutTween(rotationDuration);
  // Set before the sequence runs, so that Promote lifts the fixed arrow and a later CloseDoors
  // lowers it.
  _featuredCard = _fixedPromotionCard;
  core::Sequence::Create(*this)
      .Wait(rotationDuration)
      .Append(_fixedPromotionCard->GetRotationInTween(rotationDuration))
      .Call([this, promotionDuration] { Promote(promotionDuration); });
}

}  // namespace ui
