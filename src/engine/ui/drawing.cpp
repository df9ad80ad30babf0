/*
 * Paints paths into a picture in memory, with FreeType as the rasteriser. A path's points go
 * through the topmost place on the stack into pixels and become an outline; FreeType reports which
 * pixels it covers and how much, and `Cover` blends a colour into each of them. Lines take a
 * detour: the stroker first turns them into outlines, which are then filled like any other path.
 * Push and Pop change the place for what is drawn between them.
 */
#include "engine/ui/drawing.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include "engine/core/error.h"

namespace ui {

using core::Vector2;

// Each thread has its own, because drawings are painted side by side.
static FT_Library FreeType() {
  struct Library {
    FT_Library made = nullptr;
    Library() {
      if (FT_Init_FreeType(&made)) throw core::InvalidOperation("FreeType doesn't start");
    }
    ~Library() { FT_Done_FreeType(made); }
  };
  // Made when a thread first draws, and released when that thread ends.
  thread_local const Library library;
  return library.made;
}

// A path in pixels, as the rasteriser reads it.
struct Drawing::Outline {
  std::vector<FT_Vector> points;
  std::vector<char> tags;
  std::vector<short> ends;

  // Shows some of the contours without copying their points. With ends {3, 9, 12}, contour 1 alone
  // starts at point 4 and has 6 points, so its end becomes 5. The result points into this object
  // and into `_ends`, so it holds only until the next Get. `count` must be at least 1.
  FT_Outline Get(size_t firstContour, size_t count) const {
    const short first = firstContour ? short(ends[firstContour - 1] + 1) : short(0);
    _ends.clear();
    for (size_t i = 0; i < count; ++i) _ends.push_back(short(ends[firstContour + i] - first));
    FT_Outline outline{};
    outline.n_contours = short(count);
    outline.n_points = short(_ends.back() + 1);
    outline.points = const_cast<FT_Vector*>(points.data()) + first;
    outline.tags = const_cast<char*>(tags.data()) + first;
    outline.contours = _ends.data();
    return outline;
  }
  Outline(const Path& path, const Place& place, int height) {
    for (const Path::Contour& contour : path.Contours()) {
      for (size_t i = 0; i < contour.points.size(); ++i) {
        const Vector2 pixel = place(contour.points[i]);
        // FreeType counts in 64ths of a pixel, with y upwards: in a picture 100 high, pixel (10,
        // 20) becomes (640, 5120).
        points.push_back(
            {FT_Pos(std::lround(pixel.x * 64)), FT_Pos(std::lround((float(height) - pixel.y) * 64))});
        // Indexed by the path's kinds, so the order here must match their numbering.
        constexpr char kinds[] = {FT_CURVE_TAG_CONIC, FT_CURVE_TAG_ON, FT_CURVE_TAG_CUBIC};
        tags.push_back(kinds[int(contour.kinds[i])]);
      }
      ends.push_back(short(points.size() - 1));
    }
  }
  Outline() = default;

 private:
  mutable std::vector<short> _ends;
};

Drawing::Drawing(int width, int height, const core::Rect& area)
    : _width(width), _height(height), _pixels(size_t(width) * size_t(height)) {
  // For an area from -50 to 50 and 200 pixels, the scale is 2 and the origin lies at pixel 100.
  const float x = float(width) / area.width, y = float(height) / area.height;
  _places.push_back({{x, 0}, {0, y}, {-area.x * x, -area.y * y}});
}

Drawing& Drawing::Push(Vector2 offset, float scale, float degrees) {
  const Place outer = _places.back();
  const float c = std::cos(degrees * core::kDegreesToRadians) * scale;
  const float s = std::sin(degrees * core::kDegreesToRadians) * scale;
  // The offset is measured in the outer place, before the new scale and turn. As y runs down,
  // positive degrees turn clockwise: at 90, the new x axis is the old y axis.
  _places.push_back({outer.x * c + outer.y * s, outer.y * c - outer.x * s, outer(offset)});
  return *this;
}

Drawing& Drawing::Pop() {
  // Must pair with a Push: painting reads the last place, so the constructor's one has to stay.
  _places.pop_back();
  return *this;
}

// `colorAt` returns the colour of a pixel. It is called for each one, so the compiler should know it.
void Drawing::Cover(const Outline& outline, float alpha, const auto& colorAt) {
  // `Get` reads the last contour's end, so an empty outline has to stop here.
  if (outline.points.empty()) return;
  struct Job {
    Drawing& drawing;
    decltype(colorAt) at;
    float alpha;
  } job{*this, colorAt, alpha};
  FT_Outline all = outline.Get(0, outline.ends.size());
  FT_Raster_Params params{};
  // With the direct flag, FreeType hands spans to the callback below instead of filling a bitmap.
  // Clipping keeps them inside the picture, and so the pixel index within its bounds.
  params.flags = FT_RASTER_FLAG_AA | FT_RASTER_FLAG_DIRECT | FT_RASTER_FLAG_CLIP;
  params.clip_box = {0, 0, _width, _height};
  params.user = &job;
  params.gray_spans = [](int y, int count, const FT_Span* spans, void* user) {
    const Job& job = *static_cast<Job*>(user);
    // FreeType's rows count from the bottom, the picture's from the top: with a height of 100, y =
    // 99 is row 0.
    const int row = job.drawing._height - 1 - y;
    for (int i = 0; i < count; ++i)
      for (int x = spans[i].x; x < spans[i].x + spans[i].len; ++x) {
        const core::Color c = job.at(Vector2{float(x) + 0.5f, float(row) + 0.5f});
        const float a = c.a * job.alpha * float(spans[i].coverage) / 255;
        auto& pixel = job.drawing._pixels[size_t(row * job.drawing._width + x)];
        // Colours are multiplied by alpha before blending, and what was there keeps a share of 1 -
        // a. Half transparent white over opaque black gives 128 in the colours and 255 in alpha.
        const std::array over{c.r * a, c.g * a, c.b * a, a};
        for (size_t n = 0; n < 4; ++n)
          pixel[n] = uint8_t(std::min(255.f, over[n] * 255 + float(pixel[n]) * (1 - a) + 0.5f));
      }
  };
  FT_Outline_Render(FreeType(), &all, &params);
}

// The drawing's y runs down, a fill's up.
void Drawing::CoverAcross(const Outline& outline, const core::Rect& bounds, const Fill& fill, float alpha) {
  if (fill.count == 1) return Cover(outline, alpha, [&](Vector2) { return fill.stops[0].color; });
  const Place& place = _places.back();
  // The place's determinant, needed to turn pixels back into the drawing's units. If a scale of 0
  // has flattened the place, `by` is 0, which avoids a division by zero.
  const float area = place.x.x * place.y.y - place.x.y * place.y.x, by = area != 0 ? 1 / area : 0;
  // Bounds from y = 10 to 30 become -30 to -10, to match the negated y in `placeOf`.
  const core::Rect flipped{bounds.x, -bounds.YMax(), bounds.width, bounds.height};
  const auto placeOf = [&](Vector2 pixel) {
    const Vector2 p = pixel - place.origin;
    const Vector2 at{(p.x * place.y.y - p.y * place.y.x) * by, (p.y * place.x.x - p.x * place.x.y) * by};
    return fill.PlaceOf({at.x, -at.y}, flipped);
  };
  if (fill.IsRadial()) return Cover(outline, alpha, [&](Vector2 pixel) { return fill.At(placeOf(pixel)); });
  // A linear fill changes evenly, so its values at three corners determine all others.
  const float width = float(_width), height = float(_height), corner = placeOf({});
  // If the fill's value goes from 0.2 to 0.7 across 200 pixels, the step is 0.0025 per pixel. This
  // saves going back through the place for each pixel.
  const Vector2 step{(placeOf({width, 0}) - corner) / width, (placeOf({0, height}) - corner) / height};
  Cover(outline, alpha, [&](Vector2 pixel) { return fill.At(corner + Dot(pixel, step)); });
}

Drawing& Drawing::Paint(const Path& path, const Fill& fill, float alpha) {
  CoverAcross(Outline(path, _places.back(), _height), path.Bounds(), fill, alpha);
  return *this;
}

Drawing& Drawing::PaintRadial(const Path& path, Vector2 middle, float radius, const Fill& fill, float alpha) {
  const Place& place = _places.back();
  const Vector2 center = place(middle);
  // The length of the x axis stands for the scale in both directions. Its lower limit keeps a
  // scale of 0 from making the reach of a positive radius 0.
  const float reach = radius * std::max(place.x.Magnitude(), 1e-6f);
  Cover(Outline(path, place, _height), alpha,
        [&](Vector2 pixel) { return fill.At(Distance(pixel, center) / reach); });
  return *this;
}

Drawing& Drawing::Line(const Path& path, float width, const Fill& fill, float alpha) {
  const Place& place = _places.back();
  const Outline middle(path, place, _height);
  FT_Stroker stroker = nullptr;
  // FreeType's functions return 0 on success. Without a stroker the line is left out.
  if (FT_Stroker_New(FreeType(), &stroker)) return *this;
  // The root of the area's growth is the mean scale of both axes. The stroker wants half the width
  // in 64ths of a pixel: a width of 12 at scale 2 gives 768.
  const float scale = std::sqrt(std::abs(place.x.x * place.y.y - place.x.y * place.y.x));
  FT_Stroker_Set(stroker, FT_Fixed(width * scale / 2 * 64), FT_STROKER_LINECAP_ROUND,
                 FT_STROKER_LINEJOIN_ROUND, 0);
  Outline line;
  for (size_t i = 0; i < path.Contours().size(); ++i) {
    // Contours are stroked one by one, because each may be open or closed.
    FT_Outline contour = middle.Get(i, 1);
    FT_Stroker_Rewind(stroker);
    FT_UInt points = 0, contours = 0;
    if (FT_Stroker_ParseOutline(stroker, &contour, !path.Contours()[i].closed) ||
        FT_Stroker_GetCounts(stroker, &points, &contours) || points == 0)
      continue;
    FT_Outline stroked{};
    FT_Outline_New(FreeType(), points, FT_Int(contours), &stroked);
    // FT_Stroker_Export appends after the points that the outline already counts, so the counts
    // must start from 0.
    stroked.n_points = stroked.n_contours = 0;
    FT_Stroker_Export(stroker, &stroked);
    const short first = short(line.points.size());
    line.points.insert(line.points.end(), stroked.points, stroked.points + stroked.n_points);
    line.tags.insert(line.tags.end(), stroked.tags, stroked.tags + stroked.n_points);
    // Ends count from the contour's own first point: after 40 earlier points, an end of 19 becomes
    // 59.
    for (short c = 0; c < stroked.n_contours; ++c) line.ends.push_back(short(first + stroked.contours[c]));
    FT_Outline_Done(FreeType(), &stroked);
  }
  FT_Stroker_Done(stroker);
  // The path's bounds, not the wider ones of the line, so that colours run just as they do in
  // Paint.
  CoverAcross(line, path.Bounds(), fill, alpha);
  return *this;
}

}  // namespace ui
