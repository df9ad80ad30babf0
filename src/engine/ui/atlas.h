#pragma once

#include "engine/core/rect.h"
#include "engine/render/texture.h"

namespace ui {

// A piece of a texture; without a texture there is nothing to see.
struct Picture {
  const render::Texture* texture = nullptr;
  core::Rect part{0, 0, 1, 1};  // as shares of the texture, from the lower left
};

// Packs letters and small drawings into few textures, so that one draw call shows many of them.
class Atlas {
 public:
  static constexpr int PageSize = 2048;
  static constexpr size_t Pages = 4;

  static Atlas& Shared();

  // Takes rows from the top down, in colours that are already multiplied by their alpha.
  Picture Add(int width, int height, std::span<const std::array<uint8_t, 4>> pixels);

  // Empties the atlas if all pages are full. Pictures from earlier generations are invalid then.
  void StartFrame();
  int Generation() const { return _generation; }

 private:
  struct Shelf {
    size_t page;
    int y, height, x;
  };
  Shelf& FindRoom(int width, int height);
  std::vector<std::shared_ptr<render::Texture>> _pages;
  std::vector<Shelf> _shelves;
  int _top = 0;  // of the last page's highest shelf
  int _generation = 1;
};

}  // namespace ui
