/*
 * Applies a character's stored offset and mirroring to its picture, and lists the fields by name.
 */
#include "ui/kit/character_details_adjustment.h"

#include "engine/core/fields.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"

FIELDS(ui::CharacterDetailsAdjustment, {"xPosition", &R::xPosition}, {"yPosition", &R::yPosition},
       {"flipped", &R::flipped})

namespace ui {

void CharacterDetailsAdjustment::AdjustImage(Graphic& image, core::Vector2 usualPlace) const {
  // Set in both cases, so a reused image loses the mirroring of the character before.
  image.GetRect().SetLocalRotation(core::Quaternion::Euler(0, flipped ? 180 : 0, 0));
  image.GetRect().SetOffset(usualPlace + Position());
}

}  // namespace ui
