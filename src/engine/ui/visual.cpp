#include "engine/ui/visual.h"

#include "engine/ui/painter.h"

namespace ui {

void Visual::Draw(Painter& painter) {
  if (!painter.IsRecording()) return;
  painter.SetMaterial(material.get());
  Paint(painter);
}

}  // namespace ui
