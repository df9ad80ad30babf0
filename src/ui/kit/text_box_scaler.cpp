#include "ui/kit/text_box_scaler.h"

#include "engine/core/scene_object.h"

namespace ui {

Text& TextBoxScaler::Target() const { return *GetObject().Get<Text>(); }

void TextBoxScaler::OnEnable() {
  TextStyle style = Target().Style();
  style.leastScale = 1;  // the box has the scaled text's size, so the text must not shrink to fit
  style.cut = false;
  Target().SetStyle(style);
  Target().AddEffect(*this);
}

void TextBoxScaler::OnDisable() {
  Target().RemoveEffect(*this);
  SizeHints hints = Target().GetRect().Hints();
  hints.least = hints.preferred = {-1, -1};
  Target().GetRect().SetHints(hints);
}

void TextBoxScaler::LateUpdate() {
  const core::Vector2 size = Target().Measure() * Scale();
  SizeHints hints = Target().GetRect().Hints();
  if (hints.preferred == size) return;
  hints.least = hints.preferred = size;
  Target().GetRect().SetHints(hints);
}

// Scales the letters around the point of the room to which the text is aligned.
void TextBoxScaler::ModifyMesh(std::span<Quad> letters) {
  const core::Rect room = Target().Area();
  const TextStyle style = Target().ShownStyle();
  const core::Vector2 share{float(style.align) / 2, 1 - float(style.verticalAlign) / 2};
  const core::Vector2 still = room.Min() + core::Scale(share, room.Size());
  for (Quad& letter : letters)
    for (core::Vector2& corner : letter.corners) corner = still + (corner - still) * Scale();
}

}  // namespace ui
