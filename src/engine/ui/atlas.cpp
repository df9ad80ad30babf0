#include "engine/ui/atlas.h"

#include "engine/core/error.h"
#include "engine/core/time.h"

namespace ui {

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

Atlas::Place Atlas::Add(int width, int height, std::span<const std::array<uint8_t, 4>> pixels) {
  constexpr int Gap = 1;  // clear pixels around, for smooth edges
  if (width + 2 * Gap > PageSize || height + 2 * Gap > PageSize)
    throw core::Argument("a picture is too large for the atlas");
  Shelf& shelf = FindRoom(width + 2 * Gap, height + 2 * Gap);
  render::Texture& page = *_pages[shelf.page];
  const int x = shelf.x + Gap, y = shelf.y + Gap;
  for (int row = 0; row < height; ++row)
    std::memcpy(page.Row(y + height - 1 - row).data() + x * 4, pixels.data() + row * width,
                size_t(width) * 4);
  page.Changed(y, height);
  shelf.x += width + 2 * Gap;
  constexpr float Unit = 1.f / PageSize;
  return {{&page, {float(x) * Unit, float(y) * Unit, float(width) * Unit, float(height) * Unit}},
          _generation};
}

bool Atlas::Find(Place& place) {
  if (place.generation == _generation) return true;
  if (_fullPages.empty() || place.generation != _generation - 1) return false;
  const auto pixels = [](float share) { return int(std::lround(share * PageSize)); };
  const core::Rect& part = place.picture.part;
  const int x = pixels(part.x), y = pixels(part.y), width = pixels(part.width), height = pixels(part.height);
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
