#pragma once

#include "engine/core/matrix.h"
#include "engine/render/device.h"
#include "engine/render/values.h"
#include "engine/ui/sprite.h"
#include "engine/ui/surface.h"

namespace ui {

class TextLayout;
struct TextLook;

// Four corners that a widget is about to draw: lower left, lower right, upper left, upper right.
struct Quad {
  std::array<core::Vector2, 4> corners;
  std::array<core::Color, 4> colors;
  uint32_t character = 0;  // the letter's index in a text, tags not counted
};

// Changes the corners and colours of what a widget draws, such as a text's letters.
class MeshEffect {
 public:
  virtual void ModifyMesh(std::span<Quad> quads) = 0;

 protected:
  ~MeshEffect() = default;
};

// Draws widgets. Plain shapes, letters and atlas pictures that follow each other become one draw call.
// Without a graphics context it records nothing.
//
//   painter.Begin(picture, {-562, -1000, 1125, 2000});
//   painter.SetTransform(transform.LocalToWorld());
//   painter.Draw(rect, Surface({light, dark}, 28).Gloss(0.25f));
//   painter.End();
class Painter {
 public:
  Painter();
  ~Painter();

  // `world` is the part of the canvases' world that fills the picture. Without `clear`, draws over what the
  // picture already shows.
  void Begin(const render::RenderTarget& picture, const core::Rect& world,
             std::optional<core::Color> clear = {});
  void End();
  bool IsRecording() const { return _target != nullptr; }
  size_t DrawCalls() const { return _list.DrawCount(); }  // of the last picture

  // Sets the space of the rectangles that follow.
  void SetTransform(const core::Matrix4x4& localToWorld);
  // Draws what follows through a material: "_Color" tints, "_Grayscale" 1 takes the colours away, "_Additive"
  // 1 adds light. Null for none.
  void SetMaterial(const render::Values* material);

  // Fades everything until PopAlpha.
  void PushAlpha(float alpha) { _alphas.push_back(Alpha() * alpha); }
  void PopAlpha() { _alphas.pop_back(); }
  float Alpha() const { return _alphas.empty() ? 1 : _alphas.back(); }

  // Clips everything until PopClip to a rectangle, whose edges may fade. Turned rectangles need a mask.
  void PushClip(const core::Rect& rect, core::Vector2 softness = {});
  void PopClip() { _clips.pop_back(); }
  bool IsClippedAway(const core::Rect& rect) const;

  // Cuts everything until PopMask to a shape: a sprite's, or a rounded box's. If inverted, cuts out a hole
  // instead. Only the two innermost masks apply.
  struct Mask {
    core::Rect rect;
    std::array<float, 4> radii{};
    const Sprite* sprite = nullptr;
    bool inverted = false;
  };
  void PushMask(const Mask& mask);
  void PopMask();

  // Effects may move and recolour the corners of a surface's fill, of a sprite, or of each letter of a text.
  using Effects = std::span<MeshEffect* const>;
  void Draw(const core::Rect& rect, const Surface& surface, core::Color tint = core::Color::White,
            Effects effects = {});
  bool smoothsCorners = true;  // false: the edges of rounded boxes aren't antialiased
  void Box(const core::Rect& rect, std::array<float, 4> radii, const Fill& fill, float softness = 0,
           core::Color tint = core::Color::White, bool hollow = false);
  // A border alone, inside the edge.
  void Outline(const core::Rect& rect, std::array<float, 4> radii, float width, core::Color color);

  enum class Fit : uint8_t { Stretch, Keep, Cover };  // Keep: fits inside; Cover: fills, and is cropped
  void Draw(const core::Rect& rect, const Sprite& sprite, const Fill& tint = {}, Fit fit = Fit::Stretch,
            std::array<float, 4> radii = {}, Effects effects = {});
  void DrawSliced(const core::Rect& rect, const Sprite& sprite, const Fill& tint = {}, bool center = true);
  void DrawTiled(const core::Rect& rect, const Sprite& sprite, const Fill& tint = {});
  // Draws a sector of a sprite, or of a plain disc, clockwise from an angle. 0 is up.
  void DrawSector(const core::Rect& rect, const Sprite* sprite, const Fill& tint, float fromDegrees,
                  float degrees);
  // Any texture: what a camera saw, a video, a blurred screen.
  void Draw(const core::Rect& rect, const Picture& picture, const Fill& tint = {},
            std::array<float, 4> radii = {}, Effects effects = {});
  // Draws corners as mesh effects leave them. Without a picture, in plain colour.
  void Draw(const Quad& quad, const Picture& picture = {});

  // `at` is where the middle of the layout's room goes.
  void Draw(const TextLayout& text, core::Vector2 at, const TextLook& look, Effects effects = {},
            core::Color tint = core::Color::White);

 private:
  struct Record;  // as the shader reads it
  struct Shape {
    core::Rect box;  // `part` of the texture covers it
    std::array<float, 4> radii{};
    float edge = 0;  // how wide it fades, a pixel at least
    enum Kind : int8_t { Radial = -1, Plain, Textured, Letter } kind = Plain;
    float line = 0;         // a border's width, or by how much a letter grows
    core::Color lineColor;  // a border's; or a radial box's outer colour
    float field = 0;        // a letter's: the distance that the field's values from 0 to 1 span
    core::Rect part;        // of the texture; of a radial box: where it lies in a circle around (0, 0)
  };
  struct Corner {
    core::Vector2 at;
    core::Color color;
  };
  struct Clip {
    core::Rect rect;
    core::Vector2 softness;
  };
  struct PlacedMask {
    std::array<core::Vector4, 2> toLocal;
    core::Vector2 half;
    float pixel = 1;
    std::array<float, 4> radii{};
    Picture picture;
    bool inverted = false;
  };

  core::Vector2 ToWorld(core::Vector2 p) const { return _origin + _right * p.x + _up * p.y; }
  core::Vector2 Leaning(core::Vector2 p) const;
  core::Color Tinted(core::Color color) const;  // by everything that colours and fades, premultiplied
  core::Rect WorldBounds(const core::Rect& rect) const;
  void Add(const Shape& shape, std::span<const Corner> polygon);  // convex, counterclockwise
  void AddCorners(const Shape& shape, const std::array<core::Vector2, 4>& places,
                  const std::array<core::Vector2, 4>& at, const std::array<core::Color, 4>& colors);
  void AddFilled(const Shape& shape, const core::Rect& area, const Fill& fill, core::Color tint,
                 Effects effects = {});
  void AddRadial(const Shape& shape, const core::Rect& area, const Fill& fill, core::Color tint,
                 Effects effects);
  // Like AddFilled, but for boxes, which may be large. A hollow one shows only its edges.
  void AddBox(const Shape& shape, const core::Rect& area, const Fill& fill, core::Color tint,
              bool hollow = false);
  std::optional<core::Rect> PlainInside(const Shape& shape) const;
  void UseTexture(const render::Texture* texture);
  void Flush();

  const render::RenderTarget* _target = nullptr;
  render::DrawList _list;
  render::Slice _view;
  struct Area {
    std::array<core::Vector2, 4> places;
    std::array<std::array<uint8_t, 4>, 4> colors;
  };
  std::vector<Record> _records;  // one of _records and _areas is always empty
  std::vector<Area> _areas;
  const render::Texture* _texture = nullptr;  // of the run that is being recorded
  float _pixelInWorld = 1;

  core::Vector2 _origin, _right{1, 0}, _up{0, 1};
  float _pixel = 1;  // a pixel's size in the space of the current transform
  struct {
    float left = 0, right = 0;
    core::Rect across;
  } _slant;  // of the surface that is being drawn
  core::Color _materialTint = core::Color::White;
  float _gray = 0, _additive = 0;

  std::vector<float> _alphas;
  std::vector<Clip> _clips;
  std::vector<PlacedMask> _masks;
  std::vector<Quad> _quads;  // of the text that is being drawn
};

}  // namespace ui
