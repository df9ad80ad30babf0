/*
 * Applies two adjustments to one image in turn and checks where it lies and which way it faces.
 */
#include "ui/kit/character_details_adjustment.h"

#include "engine/core/engine_test.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"

namespace ui {
namespace {

struct CharacterDetailsAdjustmentTest : core::EngineTest {};

TEST_F(CharacterDetailsAdjustmentTest, PlacesAndMirrorsAPicture) {
  auto& image = RectTransform::Create("Image", nullptr).GetObject().Add<TouchArea>();
  for (const bool flipped : {true, false}) {  // the same image shows different characters in turn
    CharacterDetailsAdjustment{12, -30, flipped}.AdjustImage(image);
    // The offset is set, not added: otherwise the second round would end at (24, -60).
    EXPECT_EQ(image.GetRect().Offset(), core::Vector2(12, -30));
    // The unflipped second round must undo the mirroring of the first.
    EXPECT_NEAR(image.GetRect().Right().x, flipped ? -1 : 1, 1e-5);
  }
}

}  // namespace
}  // namespace ui
