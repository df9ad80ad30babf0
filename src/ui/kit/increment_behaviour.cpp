/*
 * Swings the scale and colour of a value's graphics between their resting look and a peak.
 * StartPlaying records the resting look in `_initialState`, LateUpdate applies the present
 * Strength through Show, and StopPlaying fades back with a short tween. Show always starts from
 * the recorded look, so the changes of successive frames don't add up.
 */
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

// The copy must pulse its own graphics. It drops the recorded states, which belong to the
// original's graphics, and rests until StartPlaying is called on it.
void IncrementBehaviour::OnCloned(const core::Copies& copies) {
  for (auto& text : textGraphics) copies.Follow(text);
  for (auto& image : spriteGraphics) copies.Follow(image);
  _initialState.clear();
  _playing = false;
}

void IncrementBehaviour::StartPlaying() {
  if (_playing) return;
  // Finishes the fade of an earlier StopPlaying; otherwise a half-faded scale and colour would be
  // recorded as the resting look.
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

core::Color IncrementBehaviour::Brighter(core::Color color, float by) {
  return {core::Clamp01(color.r + by), core::Clamp01(color.g + by), core::Clamp01(color.b + by), color.a};
}

// Pictures are bright already, so they are brightened less than text. Transparent pixels stay as they are.
std::shared_ptr<render::Texture> IncrementBehaviour::AdjustBrightness(const render::Texture& picture) const {
  auto brighter = std::make_shared<render::Texture>(picture.Width(), picture.Height());
  brighter->name = picture.name;
  for (int y = 0; y < picture.Height(); ++y)
    for (int x = 0; x < picture.Width(); ++x) {
      const core::Color pixel = picture.GetPixel(x, y);
      // With the default factor an opaque pixel gains 0.6 * 0.25 = 0.15 in each channel, and a
      // half-transparent one 0.075.
      brighter->SetPixel(x, y, Brighter(pixel, 0.6f * brightnessFactor * pixel.a));
    }
  return brighter;
}

float IncrementBehaviour::Strength() const {
  // `round` runs from 0 to 2, up and then down, so a full pulse takes two cycleDurations. At 0.45
  // s with a duration of 0.3 it is 1.5, which gives a strength of 0.5.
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
  // The graphic may have been destroyed since StartPlaying recorded it.
  if (!initial.graphic) return;
  initial.graphic->GetTransform().SetLocalScale(initial.scale * core::Lerp(1, scaleFactor, strength));
  if (initial.shines) initial.graphic->color = Brighter(initial.color, brightnessFactor * strength);
}

void IncrementBehaviour::StopPlaying() {
  if (!std::exchange(_playing, false)) return;
  const float strength = Strength();
  // LateUpdate does nothing from here on, so the fade starts from the strength at this moment.
  // OutBack takes `t` past 1 for a while, which makes the graphics slightly smaller than at rest
  // before they settle.
  core::Tween::Run(*this, 0.1f, [this, strength](float t) {
    for (const Initial& initial : _initialState) Show(initial, strength * (1 - t));
  }).Eased(core::Ease::OutBack);
}

}  // namespace ui
