/*
 * Shows a barrel's hit points as a bar cut into pieces, with an icon of the contents below it.
 * SetHitPoints stores the new and the previous share and sets off the flash, Update lets the flash
 * fade and a broken barrel's bar leave, and Draw builds quads from that state. Each corner goes
 * through Leave, so the whole bar shakes and shrinks as one.
 */
#include "modes/pop_a_barrel/barrel_sign.h"

#include "engine/core/numbers.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/effects.h"
#include "engine/render/recorder.h"
#include "engine/ui/sprite.h"
#include "ui/theme/colors.h"

namespace modes {

using core::Color;
using core::Rect;
using ui::theme::Rgb;

static constexpr Color kRed = Rgb(0xFF5A4A);
// Sizes are in the barrel's own space. kFront lies before the barrel's widest radius of 0.44, so
// the body doesn't cover the sign.
static constexpr float kIconSize = 0.62f, kFront = -0.5f, kBarWidth = 1, kBarHeight = 0.17f,
                       kBarAbove = 0.78f;

void BarrelSign::SetIcon(std::string_view name) { _icon = ui::Sprites::Find(name); }

// Counts one piece for each 100 hit points: 300 give 3. 40 round to 0 and are raised to 1, and 900
// give 9, which is over the limit, so the bar stays in one piece.
int32_t BarrelSign::PiecesOf(int32_t totalHitPoints) {
  constexpr float hitPointsOfOne = 0.01f;
  constexpr int32_t most = 8;
  const int32_t pieces = core::RoundToInt32(static_cast<float>(totalHitPoints) * hitPointsOfOne);
  return pieces > most ? 1 : std::max(pieces, 1);
}

void BarrelSign::SetHitPoints(int32_t current, int32_t total) {
  constexpr int32_t ofTwoHits = 150;
  _pieces = PiecesOf(total);
  _isWeak = total < ofTwoHits;
  // Moves the old share to _before while storing the new one: going from 300 to 200 of 300 leaves
  // _before at 1 and _left at 0.67. A total of 0 is divided as 1.
  _before = std::exchange(_left, core::Clamp01(float(current) / float(std::max(total, 1))));
  // Only a loss flashes; a refill leaves _flash as it was, which is why EndFlash exists.
  if (_left < _before) _flash = 1;
  _leaving = 0;
}

void BarrelSign::EndFlash() { _flash = 0; }

Color BarrelSign::HitPointsColor() const {
  // The limits lie just over one and two thirds, so that 100 of 300 (0.333) is already red and 200
  // of 300 (0.667) already orange.
  constexpr float weak = 0.34f, worn = 0.67f;
  return _left <= weak ? kRed : _left <= worn ? Rgb(0xFFB52E) : Rgb(0x62E04E);
}

void BarrelSign::Update() {
  constexpr float flashSeconds = 0.35f;
  _flash = std::max(0.f, _flash - core::Time::Delta() / flashSeconds);
  // Runs only while no hit points are left; SetHitPoints puts it back to 0 for the next barrel.
  if (_left <= 0) _leaving = std::min(1.f, _leaving + core::Time::Delta() / LeavingSeconds);
}

// Returns where a point is while the sign leaves, shaking and shrinking about the bar's middle.
core::Vector2 BarrelSign::Leave(core::Vector2 place) const {
  constexpr float swing = 0.3f, swings = 3;  // `swing` in radians
  constexpr core::Vector2 middle{0, kBarAbove + kBarHeight / 2};
  // The cube keeps the bar large at first: half way through it still has 0.875 of its size, and at
  // the end none.
  const float size = 1 - _leaving * _leaving * _leaving;
  // Three full swings that fade out; the angle is 0 at both ends, so the bar doesn't jump when it
  // starts to leave.
  const float angle = swing * (1 - _leaving) * std::sin(_leaving * swings * 2 * core::kPi);
  const core::Vector2 way = (place - middle) * size;
  return middle + core::Vector2{way.x * std::cos(angle) - way.y * std::sin(angle),
                                way.x * std::sin(angle) + way.y * std::cos(angle)};
}

core::Bounds BarrelSign::WorldBounds() const {
  return {GetTransform().Position(), core::Vector3::One * (kBarAbove + kBarHeight)};
}

// Adds a flat rectangle in front of the barrel, facing the player.
void BarrelSign::AddQuad(render::Recorder& recorder, Rect place, Rect part, Color color) const {
  for (const auto& [x, y] : {std::pair(0.f, 0.f), {0.f, 1.f}, {1.f, 0.f}, {1.f, 1.f}}) {
    const core::Vector2 corner = Leave({place.x + x * place.width, place.y + y * place.height});
    recorder.Corners().push_back({GetTransform().ToWorld({corner.x, corner.y, kFront}),
                                  {part.x + x * part.width, part.y + y * part.height},
                                  color.Bytes()});
  }
}

// Quads are added from back to front, because they all lie at the same depth: frame, empty piece,
// flash, filled part.
void BarrelSign::Draw(render::Recorder& recorder) const {
  constexpr float border = 0.025f, gap = 0.02f;
  constexpr int pixels = 128;
  const auto add = [&](float x, float width, float inset, Color color) {
    AddQuad(recorder, {x, kBarAbove + inset, width, kBarHeight - 2 * inset}, {0, 0, 1, 1}, color);
  };
  add(-kBarWidth / 2 - border, kBarWidth + 2 * border, 0, Rgb(0x08163C));
  // A barrel that one hit breaks is red even while it is full.
  const Color color = _isWeak ? kRed : HitPointsColor();
  const float width = (kBarWidth - gap * float(_pieces - 1)) / float(_pieces);
  for (int32_t i = 0; i < _pieces; ++i) {
    const float x = -kBarWidth / 2 + float(i) * (width + gap);
    // Returns how much of piece i a share covers. With 3 pieces a share of 0.5 is 1.5 pieces, so
    // the first is full, the second half full and the third empty.
    const auto filled = [&](float share) { return core::Clamp01(share * float(_pieces) - float(i)) * width; };
    add(x, width, border, Rgb(0x2A3A66));
    // The old share is drawn in full and then covered by what is left, so just the lost part
    // shines through.
    if (_flash > 0 && filled(_before) > 0) add(x, filled(_before), border, Color::White.WithAlpha(_flash));
    if (filled(_left) > 0) add(x, filled(_left), border, color);
  }
  recorder.AddQuads(*this, GetTransform().Position(), render::BlendedGlow());
  // The icon goes at once when the barrel breaks, while the bar is still leaving. It needs a
  // second batch because it has its own texture.
  if (!_icon || _left <= 0) return;
  const ui::Picture picture = _icon->ForWidth(pixels);
  const float height = kIconSize * _icon->Size().y / _icon->Size().x;
  AddQuad(recorder, {-kIconSize / 2, -height / 2, kIconSize, height}, picture.part, Color::White);
  recorder.AddQuads(*this, GetTransform().Position(), render::BlendedGlow(), picture.texture);
}

}  // namespace modes
