#include "ui/kit/increment_behaviour.h"

#include "engine/core/time.h"
#include "engine/core/tween.h"

namespace ui {

IncrementBehaviour& IncrementBehaviour::Of(Text& value) {
  if (auto* pulse = value.GetObject().Get<IncrementBehaviour>()) return *pulse;
  auto& pulse = value.GetObject().Add<IncrementBehaviour>();
  pulse.textGraphics = {&value};
  return pulse;
}

void IncrementBehaviour::OnCloned(const core::Copies& copies) {
  for (auto& text : textGraphics) copies.Follow(text);
  for (auto& image : spriteGraphics) copies.Follow(image);
  _initialState.clear();
  _playing = false;
}

void IncrementBehaviour::StartPlaying() {
  if (_playing) return;
  core::Tween::CompleteAll(*this);
  _initialState.clear();
  const auto add = [&](Graphic& graphic, bool shines) {
    _initialState.push_back({&graphic, graphic.GetTransform().LocalScale(), graphic.color, shines});
  };
  for (const auto& text : textGraphics) add(*text, true);
  for (const auto& image : spriteGraphics) add(*image, false);
  _timeElapsed = 0;
  _playing = true;
}

float IncrementBehaviour::Strength() const {
  const float round = core::Repeat(_timeElapsed / cycleDuration, 2);
  return core::SmoothStep(0, 1, round < 1 ? round : 2 - round);
}

void IncrementBehaviour::LateUpdate() {
  if (!_playing) return;
  _timeElapsed += core::Time::Delta();
  const float strength = Strength();
  for (const Initial& initial : _initialState) Show(initial, strength);
}

void IncrementBehaviour::Show(const Initial& initial, float strength) const {
  if (!initial.graphic) return;
  initial.graphic->GetTransform().SetLocalScale(initial.scale * core::Lerp(1, scaleFactor, strength));
  if (!initial.shines) return;
  const auto brighter = [&](float channel) { return core::Clamp01(channel + brightnessFactor * strength); };
  const core::Color color = initial.color;
  initial.graphic->color = {brighter(color.r), brighter(color.g), brighter(color.b), color.a};
}

void IncrementBehaviour::StopPlaying() {
  if (!std::exchange(_playing, false)) return;
  const float strength = Strength();
  core::Tween::Run(*this, 0.1f, [this, strength](float t) {
    for (const Initial& initial : _initialState) Show(initial, strength * (1 - t));
  }).Eased(core::Ease::OutBack);
}

}  // namespace ui
