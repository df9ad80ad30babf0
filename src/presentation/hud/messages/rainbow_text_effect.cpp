/*
 * Colours a text letter by letter. A routine calls Step at a fixed pace, which writes a colour for
 * each letter into _colors, and ModifyMesh later lays these colours over the letters' quads. The
 * effect joins its text the first time FindText finds one and leaves it in OnDestroy. Once no
 * visible letter is left to move, the routine ends and the last colours stay.
 */
#include "presentation/hud/messages/rainbow_text_effect.h"

#include "engine/core/beats.h"
#include "engine/core/scene_object.h"
#include "engine/ui/text.h"

namespace presentation {

using core::Color;

namespace {

constexpr int32_t kStepsPerLetter = 5;  // in one round of the wave

struct Palette {
  // Palettes of three colours leave the last place unused; `count` keeps the wave out of it.
  std::array<Color, 4> colors;
  size_t count, freeze;  // `freeze` is the index of the colour that letters keep in the end
};

constexpr Color Rgb(uint8_t r, uint8_t g, uint8_t b) { return Color::FromBytes(r, g, b); }

const Palette& PaletteOf(RainbowTextEffect::ColorMode mode) {
  static constexpr Palette champion{{Rgb(80, 220, 235), Rgb(245, 245, 255), Rgb(238, 104, 200)}, 3, 1};
  static constexpr Palette goal{{Rgb(86, 230, 130), Rgb(255, 226, 92), Rgb(86, 230, 130)}, 3, 1};
  static constexpr Palette miss{{Rgb(235, 82, 82), Rgb(255, 219, 90), Rgb(235, 82, 82)}, 3, 1};
  static constexpr Palette bonus{
      {Rgb(80, 220, 235), Rgb(90, 225, 135), Rgb(255, 166, 82), Rgb(238, 104, 200)}, 4, 2};
  switch (mode) {
    case RainbowTextEffect::ColorMode::Goal: return goal;
    case RainbowTextEffect::ColorMode::Miss: return miss;
    case RainbowTextEffect::ColorMode::Bonus: return bonus;
    default: return champion;
  }
}

Color Looped(const Palette& palette, float place) {  // 0 to 1
  const float along = place * float(palette.count);
  const auto index = static_cast<size_t>(along) % palette.count;
  return Lerp(palette.colors[index], palette.colors[(index + 1) % palette.count], along - std::floor(along));
}

}  // namespace

void RainbowTextEffect::Start() {
  if (playOnStart) PlayEffect();
}

void RainbowTextEffect::OnDestroy() {
  if (_text) _text->RemoveEffect(*this);
}

void RainbowTextEffect::PlayEffect() {
  ResetEffect();
  _wave = StartRoutine(Run());
}

void RainbowTextEffect::ResetEffect() {
  // An older wave must stop first, or two routines would advance the same counters.
  if (_wave) _wave->Stop();
  _count = _previousStep = 0;
  // The first wrap of the wave raises this to 0, so even with loopsBeforeFreeze at 0 no letter
  // stops during the first round.
  _loopCount = -1;
  if (const ui::Text* text = FindText()) Unfreeze(text->Layout().CharacterCount());
}

ui::Text* RainbowTextEffect::FindText() {
  if (!_text) {
    _text = GetObject().Get<ui::Text>();
    if (_text) _text->AddEffect(*this);
  }
  return _text.Get();
}

void RainbowTextEffect::Unfreeze(size_t letters) {
  _isFrozen.assign(letters, false);
  _colors.assign(letters, PaletteOf(colorMode).colors[0]);
}

core::Routine RainbowTextEffect::Run() {
  // A slow frame may owe several steps. They are taken one by one, so that no letter skips the
  // place where it would freeze.
  for (core::Beats beats(refreshSpeed);; co_await core::NextFrame())
    for (int due = beats.Due(); due > 0; --due)
      if (!Step()) co_return;
}

bool RainbowTextEffect::Step() {
  const ui::Text* text = FindText();
  if (!text) return false;
  const ui::TextLayout& layout = text->Layout();
  const size_t letters = layout.CharacterCount();
  // An empty text keeps the routine alive, waiting for letters.
  if (letters == 0) return true;
  // A text of another length starts again with all letters moving, which also keeps both vectors
  // as long as the text.
  if (_isFrozen.size() != letters) Unfreeze(letters);

  const int32_t round = kStepsPerLetter * static_cast<int32_t>(letters);
  const int32_t step = _count % round;
  // The step falls back to 0 when a round is over.
  if (step < _previousStep) ++_loopCount;
  _previousStep = step;

  const Palette& palette = PaletteOf(colorMode);
  bool moves = false;
  for (const ui::TextLayout::Letter& letter : layout.Letters()) {
    const size_t i = letter.character;
    const bool isVisible = letter.sprite || letter.glyph->box.width > 0;
    // Spaces are left out, or they would keep the wave running after the last visible letter has
    // stopped.
    if (!isVisible || i >= letters || _isFrozen[i]) continue;
    moves = true;
    // Each step hands a letter's place on to the next letter. With 4 letters a round has 20 steps:
    // at step 13 letter 0 is at 7 of 20, and at step 14 letter 1 is.
    const int32_t behind = (static_cast<int32_t>(i) - step + round) % round;
    const float place = float(behind) / float(round);
    constexpr float near = 0.08f;
    // Places rarely hit the colour exactly, hence the tolerance. In the example, 7 of 20 with 3
    // colours gives 1.05, close enough to index 1, so the letter takes that colour exactly and
    // keeps it.
    _isFrozen[i] = _loopCount >= loopsBeforeFreeze &&
                   std::abs(place * float(palette.count) - float(palette.freeze)) <= near;
    _colors[i] = _isFrozen[i] ? palette.colors[palette.freeze] : Looped(palette, place);
  }
  ++_count;
  return moves;
}

void RainbowTextEffect::ModifyMesh(std::span<ui::Quad> letters) {
  for (ui::Quad& letter : letters) {
    // The text may have grown since the last step; letters without a colour yet keep their own.
    if (letter.character >= _colors.size()) continue;
    const Color color = _colors[letter.character];
    // The alphas are multiplied, so a text that is fading out goes on fading.
    for (Color& corner : letter.colors) corner = color.WithAlpha(color.a * corner.a);
  }
}

}  // namespace presentation
