/*
 * Measures each text at its original size, then gives all of them the smallest size that results.
 * The work is done at most once after SetTargets or enabling, and is skipped if no words or rooms
 * differ from the last measurement.
 */
#include "ui/kit/uniform_font_scaler.h"

#include "engine/core/scene_object.h"
#include "engine/ui/text.h"

namespace ui {

void UniformFontScaler::SetTargets(std::vector<core::Ref<Text>> targets) {
  _targets.clear();
  for (auto& text : targets) _targets.push_back({text, text->Style().size});
  _isDone = false;
}

bool UniformFontScaler::HasChanged(const Target& target) {
  return target.Text &&
         (target.Words != target.Text->GetText() || target.Room != target.Text->GetRect().Size());
}

void UniformFontScaler::LateUpdate() {
  if (std::exchange(_isDone, true) || std::ranges::none_of(_targets, HasChanged)) return;
  float size = std::numeric_limits<float>::max();
  for (Target& target : _targets) {
    if (!target.Text) continue;
    target.Words = target.Text->GetText();
    target.Room = target.Text->GetRect().Size();
    // Without this, a text shrunk by an earlier pass could not grow back.
    target.Text->SetSize(target.Size);
    // Sizes 40 at scale 0.8 and 36 at scale 1 give 32 and 36, so both get 32.
    size = std::min(size, target.Size * target.Text->Layout().Scale());
  }
  for (const Target& target : _targets)
    if (target.Text) target.Text->SetSize(size);
}

void UniformFontScaler::OnCloned(const core::Copies& copies) {
  // Makes the clone refer to the copied texts.
  for (Target& target : _targets) copies.Follow(target.Text);
}

}  // namespace ui
