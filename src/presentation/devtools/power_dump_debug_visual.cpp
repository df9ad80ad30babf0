/*
 * Shows a text for a short time on an object that is inactive otherwise. Callers only get the
 * label, which passes texts on to the visual while its reference still holds.
 */
#include "presentation/devtools/power_dump_debug_visual.h"

#include "engine/core/time.h"
#include "ui/theme/widgets.h"

namespace devtools {

std::shared_ptr<match::IPowerDumpDebugLabel> PowerDumpDebugVisual::Create(core::Transform& screen) {
  struct Label final : match::IPowerDumpDebugLabel {
    void Show(const std::string& text) override {
      if (visual) visual->Show(text);
    }
    core::Ref<PowerDumpDebugVisual> visual;
  };
  ui::RectTransform& place = ui::RectTransform::Create("PowerDumpDebugVisual", &screen);
  auto& visual = place.GetObject().Add<PowerDumpDebugVisual>();
  ui::theme::Place(visual, {0, 530}, {1060, 120});  // between the players
  visual._text = &ui::theme::CreateText(place, "", ui::theme::Number(36));
  place.GetObject().SetActive(false);
  const auto label = std::make_shared<Label>();
  label->visual = &visual;
  return label;
}

void PowerDumpDebugVisual::Show(const std::string& text) {
  constexpr double seconds = 2;
  _text->SetText(text);
  // Each call sets the end anew: a second text that comes after 1.5 seconds stays until 3.5
  // seconds after the first.
  _hidesAt = core::Time::Now() + seconds;
  GetObject().SetActive(true);
}

void PowerDumpDebugVisual::Update() {
  if (core::Time::Now() >= _hidesAt) GetObject().SetActive(false);
}

}  // namespace devtools
