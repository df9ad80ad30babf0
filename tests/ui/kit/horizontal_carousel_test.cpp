/*
 * Moves a carousel of five cards and checks their places, the current card and the events raised
 * as cards change sides. The fixture sizes the carousel before it creates the cards, and Places
 * reads where they are.
 */
#include "ui/kit/horizontal_carousel.h"

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "ui/theme/widgets.h"

namespace ui {
namespace {

struct HorizontalCarouselTest : core::EngineTest {
  HorizontalCarouselTest() {
    theme::Place(carousel, {}, {1000, 400});
    carousel.Spacing = 20;
    cards = carousel.SetupCards<Image>(
        [](RectTransform& parent) -> Image& {
          return theme::CreatePanel(parent, {300, 400});
        },
        300);
  }
  std::vector<float> Places() const {
    std::vector<float> places;
    for (const auto& card : cards) places.push_back(card->GetRect().Offset().x);
    return places;
  }
  HorizontalCarousel& carousel = RectTransform::Create("carousel", &Canvas::Create("Gacha").GetTransform())
                                     .GetObject()
                                     .Add<HorizontalCarousel>();
  std::vector<core::Ref<Image>> cards;
};

TEST_F(HorizontalCarouselTest, CardsThatLeaveOnOneSideComeBackOnTheOther) {
  ASSERT_EQ(cards.size(), 5u);
  std::string log;
  const core::Connection back = carousel.OnCircleBack.Add([&] { log += "b"; }),
                         forward = carousel.OnCircleForward.Add([&] { log += "f"; });
  // A card and its gap take 300 + 20 = 320, so this moves by 800, two and a half cards.
  DoMoveTo(carousel, 2.5f * carousel.ShuffleDistance(), 0.1f);
  core::Frame::Step(0.05, 4);
  EXPECT_EQ(log, "bb");
  EXPECT_EQ(carousel.CurrentCard(), 2);
  // Cards that leave on the left come back 5 * 320 = 1600 further right: card 0 goes from 150 to
  // 150 - 800 + 1600 = 950.
  EXPECT_EQ(Places(), (std::vector<float>{950, 1270, -10, 310, 630}));

  DoMoveTo(carousel, -10, 0);
  core::Frame::Step(0.05, 2);
  // Going from 2 shuffles to -1 takes three steps the other way.
  EXPECT_EQ(log, "bbfff");
  // Rounded down, not towards zero: -10 / 320 gives -1, so the card before card 0 is current,
  // which is card 4.
  EXPECT_EQ(carousel.Shuffles(), -1);
  EXPECT_EQ(carousel.CurrentCard(), 4);
  EXPECT_EQ(Places(), (std::vector<float>{160, 480, 800, 1120, -160}));
}

TEST_F(HorizontalCarouselTest, MovesByItselfAtItsSpeed) {
  carousel.AutoCircling = true;
  carousel.Speed = 640;
  // 1.3 seconds at 640 make 832, and 832 / 320 = 2.6 holds two whole shuffles.
  core::Frame::Step(0.1, 13);
  EXPECT_EQ(carousel.Shuffles(), 2);
}

}  // namespace
}  // namespace ui
