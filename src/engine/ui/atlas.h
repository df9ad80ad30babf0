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

  // A picture's place in the atlas, kept by the picture's owner.
  struct Place {
    Picture picture;
    int generation = 0;  // of the atlas's pages; 0: it was never added
  };

  static Atlas& Shared();

  // Makes room for a picture that is painted later in this frame.
  Place Reserve(int width, int height);
  // Takes rows from the top down, in colours that are already multiplied by their alpha.
  using Pixels = std::span<const std::array<uint8_t, 4>>;
  void Fill(const Place& place, Pixels pixels);
  Place Add(int width, int height, Pixels pixels);

  // Brings a place up to date. Returns false if the atlas doesn't have the picture, or no longer.
  bool Find(Place& place);

  // Begins new pages if all are full. Pictures that are found in this frame or the next one move there, so
  // that nothing that players see is painted again. The others are forgotten.
  void StartFrame();

 private:
  struct Shelf {
    size_t page;
    int y, height, x;
  };
  Shelf& FindRoom(int width, int height);
  std::vector<std::shared_ptr<render::Texture>> _pages;
  std::vector<std::shared_ptr<render::Texture>> _fullPages;  // the old pages, from which pictures move
  int64_t _movesUntil = 0;                                   // the last frame in which pictures may move
  std::vector<Shelf> _shelves;
  int _top = 0;  // of the last page's highest shelf
  int _generation = 1;
};

}  // namespace ui
