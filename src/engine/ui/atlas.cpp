#include "engine/ui/atlas.h"

#include "engine/core/error.h"
#include "engine/core/time.h"

namespace ui {
namespace {

constexpr int Gap = 1;  // clear pixels around each picture, for smooth edges

struct PixelArea {
  int x, y, width, height;
  explicit PixelArea(const core::Rect& part)
      : x(Pixels(part.x)), y(Pixels(part.y)), width(Pixels(part.width)), height(Pixels(part.height)) {}
  static int Pixels(float share) { return int(std::lround(share * Atlas::PageSize)); }
};

}  // namespace

Atlas& Atlas::Shared() {
  static Atlas atlas;
  return atlas;
}

Atlas::Shelf& Atlas::FindRoom(int width, int height) {
  for (Shelf& shelf : _shelves)
    if (height <= shelf.height && shelf.height <= height + height / 4 + 4 && shelf.x + width <= PageSize)
      return shelf;
  if (_pages.empty() || _top + height > PageSize) {
    _pages.push_back(std::make_shared<render::Texture>(PageSize, PageSize));
    _pages.back()->name = "letters and drawings";
    _top = 0;
  }
  _shelves.push_back({_pages.size() - 1, _top, height, 0});
  _top += height;
  return _shelves.back();
}

Atlas::Place Atlas::Reserve(int width, int height) {
  if (width + 2 * Gap > PageSize || height + 2 * Gap > PageSize)
    throw core::Argument("a picture is too large for the atlas");
  Shelf& shelf = FindRoom(width + 2 * Gap, height + 2 * Gap);
  const int x = shelf.x + Gap, y = shelf.y + Gap;
  shelf.x += width + 2 * Gap;
  constexpr float Unit = 1.f / PageSize;
  return {{_pages[shelf.page].get(),
           {float(x) * Unit, float(y) * Unit, float(width) * Unit, float(height) * Unit}},
          _generation};
}

void Atlas::Fill(const Place& place, Pixels pixels) {
  const PixelArea area(place.picture.part);
  auto& page = const_cast<render::Texture&>(*place.picture.texture);
  for (int row = 0; row < area.height; ++row)
    std::memcpy(page.Row(area.y + area.height - 1 - row).data() + area.x * 4,
                pixels.data() + row * area.width, size_t(area.width) * 4);
  page.Changed(area.y - Gap, area.height + 2 * Gap);
}

Atlas::Place Atlas::Add(int width, int height, Pixels pixels) {
  const Place place = Reserve(width, height);
  Fill(place, pixels);
  return place;
}

bool Atlas::Find(Place& place) {
  if (place.generation == _generation) return true;
  if (_fullPages.empty() || place.generation != _generation - 1) return false;
  const auto [x, y, width, height] = PixelArea(place.picture.part);
  std::vector<std::array<uint8_t, 4>> moved(size_t(width) * size_t(height));
  const std::span<const std::byte> page = place.picture.texture->Bytes();
  for (int row = 0; row < height; ++row)
    std::memcpy(&moved[size_t(row) * size_t(width)],
                &page[(size_t(y + height - 1 - row) * PageSize + size_t(x)) * 4], size_t(width) * 4);
  place = Add(width, height, moved);
  return true;
}

void Atlas::StartFrame() {
  const int64_t now = core::Time::FrameCount();
  if (now > _movesUntil) _fullPages.clear();
  if (_pages.size() <= Pages) return;
  _fullPages = std::exchange(_pages, {});
  _movesUntil = now + 1;
  _shelves.clear();
  _top = 0;
  ++_generation;
}

}  // namespace ui
