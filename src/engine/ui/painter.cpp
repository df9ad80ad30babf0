/*
 * Collects boxes, pictures and letters as instanced quads and sends them to the graphics device in
 * as few draw calls as their order allows. Drawing happens between Begin and End; the Draw methods
 * build a Shape, and AddCorners combines it with the current transform, clip and material into a
 * Record. Plain inner parts of large boxes wait in _areas instead. At most one of the two lists is
 * filled at a time, because adding to one first flushes the other, and this keeps later shapes on
 * top. Flush is also needed before the texture or the masks change, since they apply to a whole
 * batch.
 */
#include "engine/ui/painter.h"

#include "engine/ui/painter_shader.h"
#include "engine/ui/text_layout.h"

namespace ui {

using core::Color;
using core::Rect;
using core::Vector2;

// One instance for the quad shader. The records are streamed as they are, so the order and size of
// the fields must agree with what the shader reads. places are the corners in the world, at the
// same corners within the shape, measured from its middle.
struct Painter::Record {
  std::array<Vector2, 4> places, at;
  std::array<std::array<uint8_t, 4>, 4> colors;
  Vector2 half;
  float pixel, edge;
  std::array<float, 4> radii;
  Rect part;
  float kind, line, field, gray;
  std::array<uint8_t, 4> lineColor;
  Vector2 clipMin, clipMax, clipSoftness;
};

namespace {

// Stands for no limit in clips and masks, so coordinates are expected to stay well within it.
constexpr float Unlimited = 1e6f;

std::array<uint8_t, 4> Bytes(Color c) { return c.Bytes(); }

// Colours are multiplied by their opacity. Additive lowers only the resulting opacity: white at
// alpha 0.5 becomes 0.5 in each colour, with alpha 0.5 if additive is 0, and alpha 0 if it is 1.
// Then it adds light and covers nothing behind it.
Color Premultiplied(Color c, float alpha, float additive) {
  const float a = c.a * alpha;
  return {c.r * a, c.g * a, c.b * a, a * (1 - additive)};
}

// The order is that of a triangle strip: lower left, lower right, upper left, upper right. Code
// that needs the corners in a round takes them as 0, 1, 3, 2.
std::array<Vector2, 4> Corners(const Rect& r) {
  return {{{r.x, r.y}, {r.XMax(), r.y}, {r.x, r.YMax()}, {r.XMax(), r.YMax()}}};
}

// Limits the radii, so that neighbouring corners never overlap.
std::array<float, 4> Fitting(std::array<float, 4> radii, const Rect& rect) {
  // In a rect of 100 by 40, no radius exceeds 20.
  const float most = std::max(0.f, std::min(rect.width, rect.height) / 2);
  for (float& radius : radii) radius = std::min(std::max(radius, 0.f), most);
  return radii;
}

// The limits are fractions of the part and may lie outside 0 to 1; DrawSliced uses this.
Rect PartOf(const Rect& part, float x0, float y0, float x1, float y1) {
  return {part.x + part.width * x0, part.y + part.height * y0, part.width * (x1 - x0),
          part.height * (y1 - y0)};
}

}  // namespace

Painter::Painter() = default;
Painter::~Painter() = default;

// Without a device, no target is set here, and the drawing methods do nothing while there is none.
void Painter::Begin(const render::RenderTarget& picture, const Rect& world, std::optional<Color> clear) {
  if (!render::Device::Current()) return;
  Sprite::FinishPictures();  // an error may have kept End from doing this
  Atlas::Shared().StartFrame();
  _target = &picture;
  _list.Reset();
  render::Clear clearing{.depth = false};
  if (clear)
    clearing.color = std::array{clear->r * clear->a, clear->g * clear->a, clear->b * clear->a, clear->a};
  _list.Into(picture, clearing);
  const Vector2 scale{2 / world.width, 2 / world.height};
  // Maps the world's rect to -1 to 1: for x from 0 to 800, the scale is 0.0025 and the offset -1.
  _view = _list.Constants(
      core::Vector4{scale.x, scale.y, -scale.x * world.Center().x, -scale.y * world.Center().y});
  // The length of one screen pixel in world units, taken from the height: a world 1080 high on 540
  // pixels gives 2.
  _pixelInWorld = world.height / float(picture.Height());
  _records.clear();
  _texture = nullptr;
  _alphas.clear();
  _clips.clear();
  _masks.clear();
  SetMaterial(nullptr);
  SetTransform(core::Matrix4x4::Identity);
}

void Painter::End() {
  if (!_target) return;
  // Whatever is still waiting has to enter the list before it is submitted.
  Flush();
  _target = nullptr;
  Sprite::FinishPictures();
  render::Device::Current()->Submit(_list);
}

void Painter::SetTransform(const core::Matrix4x4& m) {
  _origin = {m.m[12], m.m[13]};
  _right = {m.m[0], m.m[1]};
  _up = {m.m[4], m.m[5]};
  // The root of the area that a unit square gets is an average scale, which also works for rotated
  // and unevenly scaled widgets.
  const float scale = std::sqrt(std::abs(_right.x * _up.y - _right.y * _up.x));
  // The length of a screen pixel in the widget's own units: at scale 2 it is half as long. The
  // lower limit prevents a division by 0 for widgets scaled to nothing.
  _pixel = _pixelInWorld / std::max(scale, 1e-4f);
}

void Painter::SetMaterial(const render::Values* material) {
  const bool tints = material && material->Has("_Color");
  _materialTint = tints ? material->GetColor("_Color") : Color::White;
  _gray = material ? material->GetFloat("_Grayscale") : 0;
  _additive = material ? material->GetFloat("_Additive") : 0;
  // Grey and dissolving share one value: below 0, it says how far the widget has dissolved, and colours stay.
  if (const float gone = material ? material->GetFloat("_DissolveThreshold") : 0; gone > 0) _gray = -gone;
}

// All four corners are needed, since a rotated rect can have its extremes at any of them. The
// result is then larger than the rect itself.
Rect Painter::WorldBounds(const Rect& rect) const {
  Vector2 low{Unlimited, Unlimited}, high{-Unlimited, -Unlimited};
  for (Vector2 corner : Corners(rect)) {
    low = Min(low, ToWorld(corner));
    high = Max(high, ToWorld(corner));
  }
  return Rect::MinMax(low, high);
}

void Painter::PushClip(const Rect& rect, Vector2 softness) {
  // The clip is kept in world units, so later transforms don't move it. The factor is the current
  // scale, which converts the softness too.
  Clip clip{WorldBounds(rect), softness * (_pixelInWorld / _pixel)};
  if (!_clips.empty()) {
    const Clip& outer = _clips.back();
    // Each clip already contains the outer ones, so the last one is enough for every test and
    // record.
    clip.rect = clip.rect.Intersection(outer.rect);
    clip.softness = Max(clip.softness, outer.softness);
  }
  _clips.push_back(clip);
}

bool Painter::IsClippedAway(const Rect& rect) const {
  return !_clips.empty() && !_clips.back().rect.Overlaps(WorldBounds(rect));
}

void Painter::PushMask(const Mask& mask) {
  if (!_target) return;
  // The shapes collected so far were drawn under the previous masks.
  Flush();
  PlacedMask& placed = _masks.emplace_back();
  const float area = _right.x * _up.y - _right.y * _up.x;
  // A widget scaled to nothing has no inverse. With 0, every point is mapped to the middle of the
  // mask.
  const float by = std::abs(area) > 1e-9f ? 1 / area : 0;
  const Vector2 middle = ToWorld(mask.rect.Center());
  // The two rows of the inverse transform, from the world to the mask's own units around its
  // middle. At scale 2 without rotation, area is 4 and x is (0.5, 0), so a point 10 to the right
  // of the middle becomes 5.
  const Vector2 x = Vector2{_up.y, -_up.x} * by, y = Vector2{-_right.y, _right.x} * by;
  placed.toLocal = {{{x.x, x.y, 0, -Dot(x, middle)}, {y.x, y.y, 0, -Dot(y, middle)}}};
  placed.half = Max(mask.rect.Size() / 2, {1e-3f, 1e-3f});
  placed.pixel = _pixel;
  placed.radii = Fitting(mask.radii, mask.rect);
  placed.inverted = mask.inverted;
  if (mask.sprite) placed.picture = mask.sprite->SoonForWidth(mask.rect.width / _pixel);
}

void Painter::PopMask() {
  if (!_target) return;
  // As in PushMask, the waiting shapes still belong under the mask that is about to go.
  Flush();
  _masks.pop_back();
}

void Painter::Flush() {
  if (!_areas.empty()) {
    render::Draw& draw = _list.Add({.shader = &AreaShader(),
                                    .count = 4,
                                    .strip = true,
                                    .instances = _list.Stream(std::span(_areas)),
                                    .instanceCount = uint32_t(_areas.size()),
                                    .blend = render::Blend::Over});
    draw.constants[0] = _view;
    _areas.clear();
  }
  // This return leaves _texture as it is. That matters when AddCorners flushes the areas: the
  // texture for the coming record has already been chosen by UseTexture.
  if (_records.empty()) return;
  render::Draw draw{.shader = &QuadShader(!_masks.empty()),
                    .count = 4,
                    .strip = true,
                    .instances = _list.Stream(std::span(_records)),
                    .instanceCount = uint32_t(_records.size()),
                    .blend = render::Blend::Over};
  draw.constants[0] = _view;
  draw.textures[0] = _texture;
  if (!_masks.empty()) {
    struct Block {
      std::array<core::Vector4, 4> rows;
      std::array<core::Vector4, 2> shapes, corners, parts, kinds;
    } block{};
    // A slot without a mask gets a box so large that it hides nothing.
    block.shapes.fill({Unlimited, Unlimited, 1, 0});
    // The shader has two slots, which go to the innermost masks: with three masks, first is 1.
    const size_t first = _masks.size() > 2 ? _masks.size() - 2 : 0;
    for (size_t i = first; i < _masks.size(); ++i) {
      const PlacedMask& mask = _masks[i];
      const size_t slot = i - first;
      block.rows[slot * 2] = mask.toLocal[0];
      block.rows[slot * 2 + 1] = mask.toLocal[1];
      block.shapes[slot] = {mask.half.x, mask.half.y, mask.pixel, 0};
      block.corners[slot] = {mask.radii[0], mask.radii[1], mask.radii[2], mask.radii[3]};
      const Rect& part = mask.picture.part;
      block.parts[slot] = {part.x, part.y, part.width, part.height};
      block.kinds[slot] = {mask.picture.texture ? 1.f : 0.f, mask.inverted ? 1.f : 0.f, 0, 0};
      // Texture 0 belongs to the shapes, so the masks' pictures begin at 1.
      draw.textures[slot + 1] = mask.picture.texture;
    }
    draw.constants[1] = _list.Constants(block);
  }
  _list.Add(draw);
  _records.clear();
  _texture = nullptr;
}

void Painter::UseTexture(const render::Texture* texture) {
  // Shapes without a texture can join any batch, as the kind in their record tells the shader not
  // to use one. So null changes nothing.
  if (!texture || texture == _texture) return;
  // If no texture was chosen yet, the waiting records don't use one and can share the batch with
  // the new texture.
  if (_texture) Flush();
  _texture = texture;
}

Color Painter::Tinted(Color color) const { return Premultiplied(color * _materialTint, Alpha(), _additive); }

// The last step for every shape but the plain areas: drops what lies outside the clip, or adds one
// record. places decide where the corners appear, at which point of the shape each one shows; the
// two may differ when effects or slants move corners.
void Painter::AddCorners(const Shape& shape, const std::array<Vector2, 4>& places,
                         const std::array<Vector2, 4>& at, const std::array<Color, 4>& colors) {
  static const Clip none{Rect().Grown(Unlimited), {}};
  const Clip& clip = _clips.empty() ? none : _clips.back();
  Vector2 low = places[0], high = places[0];
  for (Vector2 place : places) {
    low = Min(low, place);
    high = Max(high, place);
  }
  // Shapes outside the clip return before the flush, so they don't break up a batch.
  if (high.x <= clip.rect.x || high.y <= clip.rect.y || low.x >= clip.rect.XMax() ||
      low.y >= clip.rect.YMax())
    return;

  if (!_areas.empty()) Flush();
  Record& record = _records.emplace_back();
  record.places = places;
  const Vector2 middle = shape.box.Center();
  for (size_t i = 0; i < 4; ++i) {
    record.at[i] = at[i] - middle;
    record.colors[i] = Bytes(Tinted(colors[i]));
  }
  record.half = shape.box.Size() / 2;
  // If corners aren't to be smoothed, a pixel a thousand times smaller makes the edge practically
  // hard. Boxes with a softness keep it, because edge takes the larger value.
  const bool isSharp = !smoothsCorners && shape.kind == Shape::Plain && shape.radii != std::array<float, 4>{};
  record.pixel = isSharp ? _pixel / 1000 : _pixel;
  record.edge = std::max(record.pixel, shape.edge);
  record.radii = shape.radii;
  record.part = shape.part;
  record.kind = float(shape.kind);
  record.line = shape.line;
  record.field = shape.field;
  record.gray = _gray;
  record.lineColor = Bytes(Tinted(shape.lineColor));
  // Sharp edges fade over one pixel, half of it outside. Soft edges fade on the inside only.
  const Vector2 half{clip.softness.x > 0 ? 0 : _pixelInWorld / 2,
                     clip.softness.y > 0 ? 0 : _pixelInWorld / 2};
  // For example, a hard limit at 100 with pixels of length 1 fades from 99.5 to 100.5.
  record.clipMin = clip.rect.Min() - half;
  record.clipMax = clip.rect.Max() + half;
  record.clipSoftness = Max(clip.softness, {_pixelInWorld, _pixelInWorld});
}

// Moves only the point on the screen, not the point in the shape that the shader gets: so slanted boxes keep
// their borders and round corners.
Vector2 Painter::Leaning(Vector2 p) const {
  if (_slant.left == 0 && _slant.right == 0) return p;
  const Rect& across = _slant.across;
  // The lean goes over from the left edge's value to the right edge's. At a lean of 10, the upper
  // end moves 5 to the right and the lower end 5 to the left, while the middle stays.
  const float lean = core::LerpUnclamped(_slant.left, _slant.right, (p.x - across.x) / across.width);
  return {p.x + lean * (p.y - across.Center().y) / across.height, p.y};
}

// Splits a convex polygon, its corners given in a round, into quads that share corner 0. Five
// corners give the quads 0 1 2 3 and 0 3 4 4; the doubled corner makes the second a triangle.
// Fewer than three corners draw nothing.
void Painter::Add(const Shape& shape, std::span<const Corner> polygon) {
  // In a triangle strip, the third corner is next to the first.
  const auto place = [&](const Corner& corner) { return ToWorld(Leaning(corner.at)); };
  for (size_t i = 1; i + 1 < polygon.size(); i += 2) {
    const Corner &a = polygon[0], &b = polygon[i], &c = polygon[i + 1],
                 &d = polygon[i + 2 < polygon.size() ? i + 2 : i + 1];
    AddCorners(shape, {place(a), place(b), place(d), place(c)}, {a.at, b.at, d.at, c.at},
               {a.color, b.color, d.color, c.color});
  }
}

// Corner colours can't form a radial gradient, so the shader computes it. The border is drawn afterwards.
void Painter::AddRadial(const Shape& shape, const Rect& area, const Fill& fill, Color tint, Effects effects) {
  Shape inside = shape;
  // As the kind is no longer Plain, AddFilled doesn't come back to this method.
  inside.kind = Shape::Radial;
  inside.box = shape.box.Grown(-shape.line / 2);  // ends below the border
  for (float& radius : inside.radii) radius = std::max(0.f, radius - shape.line / 2);
  inside.line = 0;
  // With no border in this record, its colour field carries the outermost colour of the gradient.
  // Only the first and the last stop are used.
  inside.lineColor = fill.stops[size_t(fill.count) - 1].color * tint;
  const float reach = fill.Reach(shape.box);
  // Expresses the box in units of the gradient's reach, with the gradient's centre at 0: a box 200
  // wide with the centre in its middle and a reach of 100 runs from -1 to 1.
  const Vector2 from = (inside.box.Min() - fill.CenterIn(shape.box)) / reach,
                size = inside.box.Size() / reach;
  inside.part = {from.x, from.y, size.x, size.y};
  AddFilled(inside, area, fill.stops[0].color, tint, effects);
  if (shape.line > 0) AddFilled(shape, area, Color::Clear, tint, effects);
}

void Painter::AddFilled(const Shape& shape, const Rect& area, const Fill& fill, Color tint, Effects effects) {
  if (fill.IsRadial() && shape.kind == Shape::Plain) return AddRadial(shape, area, fill, tint, effects);
  const auto places = Corners(area);
  const Rect& across = shape.box;
  // Up to two colours need one quad, since the blend between its corners is the gradient. Effects
  // get a single quad too, whatever the number of colours, because they work on its four corners.
  if (fill.count <= 2 || !effects.empty()) {
    std::array<Color, 4> colors;
    for (size_t i = 0; i < 4; ++i)
      colors[i] = fill.At(fill.count == 1 ? 0 : fill.PlaceOf(places[i], across)) * tint;
    std::array<Vector2, 4> world = places;
    if (!effects.empty()) {
      Quad quad{places, colors};
      for (MeshEffect* effect : effects) effect->ModifyMesh({&quad, 1});
      world = quad.corners;
      colors = quad.colors;
    }
    for (Vector2& place : world) place = ToWorld(Leaning(place));
    // places is passed unmoved, so the shape with its border and corners is stretched along with
    // the quad.
    AddCorners(shape, world, places, colors);
    return;
  }
  // One band between every two colours.
  for (int band = 1; band < fill.count; ++band) {
    // Eight places are enough: four corners, and each of the two cuts of a convex polygon adds at
    // most one.
    std::array<Corner, 8> corners, cut;
    size_t count = 0;
    for (const size_t i : {0, 1, 3, 2}) corners[count++].at = places[i];
    // Keeps the part of the polygon on one side of a gradient position: above the limit for side
    // 1, below it for -1.
    const auto keep = [&](float limit, float side) {
      size_t kept = 0;
      for (size_t i = 0; i < count; ++i) {
        const Vector2 a = corners[i].at, b = corners[(i + 1) % count].at;
        const float fromA = (fill.PlaceOf(a, across) - limit) * side;
        const float fromB = (fill.PlaceOf(b, across) - limit) * side;
        if (fromA >= 0) cut[kept++].at = a;
        // An edge that crosses the limit gets a new corner there. With fromA 0.2 and fromB -0.6,
        // it lies at a quarter of the way. The signs differ, so the divisor can't be 0.
        if ((fromA >= 0) != (fromB >= 0)) cut[kept++].at = a + (b - a) * (fromA / (fromA - fromB));
      }
      corners = cut;
      count = kept;
    };
    // The first band isn't cut at its start, nor the last at its end, so the area before the first
    // stop and after the last is painted as well.
    if (band > 1) keep(fill.stops[size_t(band) - 1].at, 1);
    if (band + 1 < fill.count) keep(fill.stops[size_t(band)].at, -1);
    for (size_t i = 0; i < count; ++i) corners[i].color = fill.At(fill.PlaceOf(corners[i].at, across)) * tint;
    // A band that lies outside the area has been cut down to nothing.
    if (count >= 3) Add(shape, std::span(corners).first(count));
  }
}

// Returns the part of a large box that is plain colour, or nullopt if it isn't worth a draw call of its own.
std::optional<Rect> Painter::PlainInside(const Shape& shape) const {
  constexpr float WorthIt = 100'000;  // pixels
  // Areas are drawn without masks and without grey or dissolving, so shapes that need these stay
  // whole.
  if (shape.box.width * shape.box.height < WorthIt * _pixel * _pixel || !_masks.empty() || _gray != 0)
    return {};
  // The inner rect has to stay upright for the comparison with the clip and for strips that meet
  // without gaps.
  if (_right.y != 0 || _up.x != 0 || _slant.left != 0 || _slant.right != 0) return {};
  const float radius = *std::ranges::max_element(shape.radii);
  // How far a round corner reaches inwards, measured along the sides. The factor is just below the
  // cosine of 45 degrees, so the inner rect's corner stays within the curve. Example: radius 20
  // without a border gives 20 - 14 = 6, and that corner is about 19.8 from the centre of the
  // curve.
  const float round = radius - std::max(0.f, radius - shape.line - shape.edge / 2) * 0.7f;
  const Rect inside = shape.box.Grown(-std::max(round, shape.line + shape.edge / 2) - _pixel);
  if (inside.width <= 0 || inside.height <= 0 || inside.width * inside.height < WorthIt * _pixel * _pixel)
    return {};
  // Areas aren't clipped either, so the rect must lie where the clip has no effect, including its
  // soft border.
  if (!_clips.empty()) {
    const Clip& clip = _clips.back();
    const Rect world = WorldBounds(inside);
    const Vector2 low = clip.rect.Min() + clip.softness, high = clip.rect.Max() - clip.softness;
    if (world.x < low.x || world.y < low.y || world.XMax() > high.x || world.YMax() > high.y) return {};
  }
  return inside;
}

// Draws a large box as four strips around a plain middle. The strips show parts of the same shape,
// so together they look like the whole one. hollow leaves the middle out, for outlines and for
// shadows that are covered anyway.
void Painter::AddBox(const Shape& shape, const Rect& area, const Fill& fill, Color tint, bool hollow) {
  // A plain area has one colour per corner, which can't show a radial gradient or more than two
  // colours.
  const auto inside = fill.count <= 2 && !fill.IsRadial() ? PlainInside(shape) : std::nullopt;
  if (!inside) return AddFilled(shape, area, fill, tint);
  const Rect& in = *inside;
  AddFilled(shape, Rect::MinMax(area.x, area.y, area.XMax(), in.y), fill, tint);
  AddFilled(shape, Rect::MinMax(area.x, in.YMax(), area.XMax(), area.YMax()), fill, tint);
  AddFilled(shape, Rect::MinMax(area.x, in.y, in.x, in.YMax()), fill, tint);
  AddFilled(shape, Rect::MinMax(in.XMax(), in.y, area.XMax(), in.YMax()), fill, tint);
  if (hollow) return;
  // Records that are waiting were drawn earlier and have to stay below the area.
  if (!_records.empty()) Flush();
  Area& plain = _areas.emplace_back();
  plain.places = Corners(in);
  for (size_t i = 0; i < 4; ++i) {
    const float place = fill.count == 1 ? 0 : fill.PlaceOf(plain.places[i], shape.box);
    plain.colors[i] = Bytes(Tinted(fill.At(place) * tint));
    plain.places[i] = ToWorld(plain.places[i]);
  }
}

void Painter::Box(const Rect& rect, std::array<float, 4> radii, const Fill& fill, float softness, Color tint,
                  bool hollow) {
  if (!_target || fill.IsClear() || rect.width <= 0 || rect.height <= 0) return;
  // The fade is centred on the outline: softness 10 makes it 20 wide, half of it outside. That is
  // why the painted area grows by the softness.
  const Shape shape{.box = rect, .radii = Fitting(radii, rect), .edge = softness * 2};
  AddBox(shape, rect.Grown(std::max(softness, _pixel)), fill, tint, hollow);
}

void Painter::Outline(const Rect& rect, std::array<float, 4> radii, float width, Color color) {
  if (!_target) return;
  const Shape shape{.box = rect, .radii = Fitting(radii, rect), .line = width, .lineColor = color};
  // The border lies inside the rect, so one pixel more is enough for smoothing.
  AddBox(shape, rect.Grown(_pixel), Color::Clear, Color::White, true);
}

// Paints from back to front: shadow, glow, base, fill with border, gloss. The slant is set for all
// of them and has to be reset at the end, because Add and AddFilled apply it to whatever comes
// next.
void Painter::Draw(const Rect& rect, const Surface& s, Color tint, Effects effects) {
  if (!_target || rect.width <= 0 || rect.height <= 0) return;
  const auto radii = Fitting(s.radii, rect);
  _slant = {s.slantLeft, s.slantRight, rect};
  const auto rounder = [&](float by) {
    std::array<float, 4> result = radii;
    for (float& radius : result) radius += by;
    return result;
  };
  // An opaque surface lets the shadow leave out its middle. The drop may not exceed the softness,
  // or the hole could show below: with no base, softness 10 and drop 6, the hole begins at least 4
  // above the surface's lower edge.
  const bool hidden = s.fill.IsOpaque() && tint.a == 1 && Alpha() == 1 && s.shadowDrop <= s.shadow;
  if (s.shadow > 0 || s.shadowDrop > 0) {
    // The shadow is higher by the base, so it falls from the surface and its base together.
    const Rect below{rect.x, rect.y - s.base - s.shadowDrop, rect.width, rect.height + s.base};
    Box(below, rounder(s.shadow / 2), s.shadowColor, s.shadow, tint, hidden);
  }
  if (s.glow > 0) {
    const float before = std::exchange(_additive, std::max(_additive, 0.6f));  // mostly adds light
    // The radii grow with the rect, so that the glow's corners keep the same centres as the
    // surface's.
    Box(rect.Grown(s.glow / 2), rounder(s.glow / 2), s.glowColor, s.glow, tint, hidden);
    _additive = before;
  }
  // The same box moved down; the surface then covers all but its lower edge.
  if (s.base > 0) Box({rect.x, rect.y - s.base, rect.width, rect.height}, radii, s.baseColor, 0, tint);
  if (!s.fill.IsClear() || s.border > 0) {
    const Shape shape{.box = rect, .radii = radii, .line = s.border, .lineColor = s.borderColor * tint};
    const Rect area = rect.Grown(_pixel);
    // Effects get the whole box in one quad. The strips of AddBox would each be changed
    // separately.
    effects.empty() ? AddBox(shape, area, s.fill, tint, s.fill.IsClear())
                    : AddFilled(shape, area, s.fill, tint, effects);
  }
  if (s.gloss > 0) {
    // At a height of 100 without a border, the gloss begins 7 below the upper edge and is 34 high.
    const float inset = s.border + std::min(8.f, rect.height * 0.07f);
    const Rect upper{rect.x + inset, rect.YMax() - inset - rect.height * 0.34f, rect.width - 2 * inset,
                     rect.height * 0.34f};
    // Radii that become negative are set to 0 by Fitting, which also limits them to the height of
    // the strip.
    Box(upper, Fitting(rounder(-inset * 0.9f), upper), Color::White.WithAlpha(s.gloss), 0, tint);
  }
  _slant = {};
}

void Painter::Draw(const Rect& rect, const Picture& picture, const Fill& tint, std::array<float, 4> radii,
                   Effects effects) {
  if (!_target || !picture.texture || rect.width <= 0 || rect.height <= 0) return;
  UseTexture(picture.texture);
  const Shape shape{
      .box = rect, .radii = Fitting(radii, rect), .kind = Shape::Textured, .part = picture.part};
  AddFilled(shape, rect.Grown(_pixel / 2), tint, Color::White, effects);
}

void Painter::Draw(const Rect& rect, const Sprite& sprite, const Fill& tint, Fit fit,
                   std::array<float, 4> radii, Effects effects) {
  if (!_target || rect.width <= 0 || rect.height <= 0) return;
  const Vector2 size = sprite.Size();
  const float byWidth = rect.width / size.x, byHeight = rect.height / size.y;
  if (fit == Fit::Keep) {
    // The smaller ratio lets the whole sprite fit, and the rest of the rect stays empty.
    const Vector2 shown = size * std::min(byWidth, byHeight);
    const Rect kept{rect.Center().x - shown.x / 2, rect.Center().y - shown.y / 2, shown.x, shown.y};
    return Draw(kept, sprite.SoonForWidth(shown.x / _pixel), tint, radii, effects);
  }
  // The larger ratio decides the resolution, so the picture is sharp enough in both directions.
  const float scale = std::max(byWidth, byHeight);
  Picture picture = sprite.SoonForWidth(size.x * scale / _pixel);
  if (fit == Fit::Cover) {
    // Cuts off equal parts on both sides. A square sprite of 100 in a rect of 200 by 100 has scale
    // 2, so x is 0, y is 0.25, and its middle half is shown.
    const float x = (1 - byWidth / scale) / 2, y = (1 - byHeight / scale) / 2;
    picture.part = PartOf(picture.part, x, y, 1 - x, 1 - y);
  }
  Draw(rect, picture, tint, radii, effects);
}

void Painter::DrawSliced(const Rect& rect, const Sprite& sprite, const Fill& tint, bool center) {
  if (!_target) return;
  const Vector2 size = sprite.Size();
  const Picture picture = sprite.SoonForWidth(size.x / _pixel);
  const auto [left, bottom, right, top] = sprite.border;
  // Borders keep their size until two opposite ones no longer fit: borders of 40 together in a
  // width of 20 are halved. The lower limit of 1 prevents a division by 0 for sprites without
  // borders.
  const float shrink =
      std::min({1.f, rect.width / std::max(left + right, 1.f), rect.height / std::max(bottom + top, 1.f)});
  const std::array xs{rect.x, rect.x + left * shrink, rect.XMax() - right * shrink, rect.XMax()};
  const std::array ys{rect.y, rect.y + bottom * shrink, rect.YMax() - top * shrink, rect.YMax()};
  const std::array us{0.f, left / size.x, 1 - right / size.x, 1.f};
  const std::array vs{0.f, bottom / size.y, 1 - top / size.y, 1.f};
  UseTexture(picture.texture);
  for (size_t y = 0; y < 3; ++y)
    for (size_t x = 0; x < 3; ++x) {
      const Rect piece{xs[x], ys[y], xs[x + 1] - xs[x], ys[y + 1] - ys[y]};
      // Empty pieces have to be skipped before the divisions by their size below.
      if ((!center && x == 1 && y == 1) || piece.width <= 0 || piece.height <= 0) continue;
      // The shape is larger than the piece, so that pieces meet without a seam of smoothed edges.
      const Shape shape{.box = piece.Grown(_pixel * 2),
                        .kind = Shape::Textured,
                        .part = PartOf(picture.part, us[x] - (us[x + 1] - us[x]) * _pixel * 2 / piece.width,
                                       vs[y] - (vs[y + 1] - vs[y]) * _pixel * 2 / piece.height,
                                       us[x + 1] + (us[x + 1] - us[x]) * _pixel * 2 / piece.width,
                                       vs[y + 1] + (vs[y + 1] - vs[y]) * _pixel * 2 / piece.height)};
      std::array<Corner, 4> corners;
      const auto places = Corners(piece);
      for (size_t i = 0; const size_t from : {0, 1, 3, 2})
        corners[i++] = {places[from], tint.At(tint.PlaceOf(places[from], rect))};
      // Only the piece itself is painted; the larger shape just keeps the smoothing out of sight.
      // Its part of the picture grows in proportion, or the picture would be squeezed.
      Add(shape, corners);
    }
}

void Painter::DrawTiled(const Rect& rect, const Sprite& sprite, const Fill& tint) {
  if (!_target) return;
  const Vector2 size = sprite.Size();
  const Picture picture = sprite.SoonForWidth(size.x / _pixel);
  UseTexture(picture.texture);
  // Begins at the lower left. The sprite's size has to be above 0 in both directions, or the loops
  // wouldn't advance.
  for (float y = rect.y; y < rect.YMax(); y += size.y)
    for (float x = rect.x; x < rect.XMax(); x += size.x) {
      const Rect tile{x, y, size.x, size.y};
      const Rect shown = Rect::MinMax(tile.Min(), Min(tile.Max(), rect.Max()));
      // The box is the whole tile even if less of it is shown, so tiles at the edge are cut off
      // and not squeezed.
      const Shape shape{.box = tile, .edge = 0, .kind = Shape::Textured, .part = picture.part};
      std::array<Corner, 4> corners;
      const auto places = Corners(shown);
      for (size_t i = 0; const size_t from : {0, 1, 3, 2})
        corners[i++] = {places[from], tint.At(tint.PlaceOf(places[from], rect))};
      Add(shape, corners);
    }
}

// Angles start at the top and run clockwise. The sector is a fan of wedges around the middle, and
// the shape itself, a round box or the sprite, gives the outer edge.
void Painter::DrawSector(const Rect& rect, const Sprite* sprite, const Fill& tint, float fromDegrees,
                         float degrees) {
  if (!_target || degrees <= 0) return;
  Shape shape{.box = rect};
  if (sprite) {
    const Picture picture = sprite->SoonForWidth(rect.width / _pixel);
    UseTexture(picture.texture);
    shape.kind = Shape::Textured;
    shape.part = picture.part;
  } else {
    shape.radii.fill(std::min(rect.width, rect.height) / 2);
  }
  const float end = fromDegrees + std::min(degrees, 360.f);
  const Rect area = rect.Grown(_pixel);
  const Vector2 middle = rect.Center(), half = area.Size() / 2;
  // Returns the point where a ray from the middle leaves the area.
  const auto rim = [&](float angle) {
    const Vector2 way{std::sin(angle * core::kDegreesToRadians), std::cos(angle * core::kDegreesToRadians)};
    // The lower limits prevent a division by 0 for rays that are level or upright.
    const float reach =
        std::min(half.x / std::max(std::abs(way.x), 1e-6f), half.y / std::max(std::abs(way.y), 1e-6f));
    return middle + way * reach;
  };
  const float diagonal = std::atan2(half.x, half.y) * core::kRadiansToDegrees;
  // Wedges end at the area's corners, since a straight edge across a corner would cut it off. In a
  // square, these are 45, 135, 225 and 315 degrees.
  const std::array turns{diagonal, 180 - diagonal, 180 + diagonal, 360 - diagonal};  // the corners
  const auto color = [&](Vector2 at) { return tint.At(tint.PlaceOf(at, rect)); };
  for (float from = fromDegrees; from < end;) {
    float to = end;
    for (const float turn : turns) {
      // The first time after from that the direction of this corner comes round: from 50, the
      // corner at 45 is next at 405 and the one at 135 at 135.
      const float next = turn + std::floor((from - turn) / 360 + 1) * 360;
      // Rounding could put next practically at from, and the loop would then hardly advance.
      if (next > from + 0.01f) to = std::min(to, next);
    }
    const Vector2 a = rim(from), b = rim(to);
    const std::array<Corner, 3> wedge{{{middle, color(middle)}, {b, color(b)}, {a, color(a)}}};
    Add(shape, wedge);
    from = to;
  }
}

void Painter::Draw(const Quad& quad, const Picture& picture) {
  if (!_target) return;
  UseTexture(picture.texture);
  // The quad's corners can be anywhere, so the shape is a unit box that is stretched between them.
  const Rect unit{-0.5f, -0.5f, 1, 1};
  const Shape shape{
      .box = unit, .kind = picture.texture ? Shape::Textured : Shape::Plain, .part = picture.part};
  std::array<Vector2, 4> world;
  for (size_t i = 0; i < 4; ++i) world[i] = ToWorld(quad.corners[i]);
  // With a tiny pixel size, the unit box keeps sharp edges.
  const float pixel = std::exchange(_pixel, 1e-3f);
  AddCorners(shape, world, Corners(unit), quad.colors);
  _pixel = pixel;
}

void Painter::Draw(const TextLayout& text, Vector2 at, const TextLook& look, Effects effects, Color tint) {
  if (!_target) return;
  const auto& letters = text.Letters();
  const auto& lines = text.Lines();
  const auto boxOf = [&](const TextLayout::Letter& letter) -> Rect {
    const Vector2 pen = at + letter.pen;
    if (letter.sprite) {
      // Makes the sprite as high as the letter size and keeps its proportions.
      const Vector2 size = letter.sprite->Size() * (letter.size / letter.sprite->Size().y);
      return {pen.x, pen.y, size.x, size.y};
    }
    const Rect& box = letter.glyph->box;
    return {pen.x + box.x * letter.size, pen.y + box.y * letter.size, box.width * letter.size,
            box.height * letter.size};
  };
  _quads.clear();
  for (const auto& letter : letters) {
    // Every letter gets a quad, even one without a visible glyph, so that _quads and letters keep
    // the same indices for the layers below.
    Quad& quad = _quads.emplace_back();
    quad.character = letter.character;
    const Rect box = boxOf(letter);
    quad.corners = Corners(box);
    const auto& line = lines[letter.line];
    // The gradient runs across the whole line, from its baseline to the height of capitals, and
    // not across each letter.
    const Rect across{at.x + line.left, at.y + line.baseline, line.width, line.size * Font::CapHeight};
    // Sprites and letters with a colour of their own take just the opacity of the text's first
    // colour.
    const Color faded = Color::White.WithAlpha(look.fill.stops[0].color.a);
    for (size_t i = 0; i < 4; ++i) {
      const float place = look.fill.count == 1 ? 0 : look.fill.PlaceOf(quad.corners[i], across);
      quad.colors[i] = (letter.sprite  ? faded
                        : letter.color ? *letter.color * faded
                                       : look.fill.At(place)) *
                       tint;
    }
  }
  // Effects run once, on all letters together, so every layer below uses the same moved corners.
  for (MeshEffect* effect : effects) effect->ModifyMesh(_quads);

  // One layer after the other, so that no letter's outline covers its neighbour.
  const auto layer = [&](float grown, float drop, std::optional<Color> color) {
    for (size_t i = 0; i < letters.size(); ++i) {
      const auto& letter = letters[i];
      const Quad& quad = _quads[i];
      if (std::ranges::all_of(quad.colors, [](Color c) { return c.a <= 0; })) continue;
      if (letter.sprite) {
        // Sprites have neither shadow nor outline, so they wait for the last layer, which has no
        // colour of its own.
        if (!color)
          Draw(quad, letter.sprite->SoonForWidth((quad.corners[1] - quad.corners[0]).Magnitude() / _pixel));
        continue;
      }
      if (letter.glyph->box.width <= 0) continue;
      const Picture& field = letter.glyph->Field();
      // A letter without a texture for its field is left out this time.
      if (!field.texture) continue;
      UseTexture(field.texture);
      const Rect box = boxOf(letter);
      const Shape shape{.box = box,
                        .kind = Shape::Letter,
                        .line = std::min(grown, (Font::Reach * 0.96f) * letter.size),
                        .field = 2 * Font::Reach * letter.size,
                        .part = field.part};
      std::array<Vector2, 4> world;
      std::array<Color, 4> colors;
      for (size_t c = 0; c < 4; ++c) {
        world[c] = ToWorld(quad.corners[c] - Vector2{0, drop});
        // Shadow and outline fade with their letter, because its opacity is multiplied in.
        colors[c] = color ? color->WithAlpha(color->a * quad.colors[c].a) : quad.colors[c];
      }
      AddCorners(shape, world, Corners(box), colors);
    }
  };
  const float outline = look.outline * text.Scale();
  // The shadow grows by the outline too, so it matches the outlined letter.
  if (look.shadow > 0 && look.shadowColor.a > 0) layer(outline, look.shadow * text.Scale(), look.shadowColor);
  if (outline > 0) layer(outline, 0, look.outlineColor);
  layer(0, 0, {});
}

}  // namespace ui
