#pragma once

#include "engine/ui/atlas.h"

namespace ui {

class Drawing;

// A picture that widgets show: a part of a texture, or a drawing made by code, once for each size it is shown
// in.
class Sprite : public core::Object {
 public:
  // `part` is in pixels from the lower left. Without it, the sprite shows the whole texture.
  explicit Sprite(std::shared_ptr<render::Texture> texture, std::optional<core::Rect> part = {});
  // Draws within a rectangle of that size around (0, 0), y down. Any thread may call `draw`, so it uses only
  // constants and what it has copied.
  Sprite(core::Vector2 size, std::function<void(Drawing&)> draw);

  std::string name;
  core::Vector2 Size() const { return _size; }  // in layout units
  std::array<float, 4> border{};                // left, bottom, right, top: what slicing keeps as it is
  core::Vector2 pivot{0.5f, 0.5f};
  float largest = 1000;  // in pixels; a drawing that is shown with longer sides is stretched

  // Returns the picture to show at a width of `pixels`.
  Picture ForWidth(float pixels) const;
  // Like ForWidth, but a new picture is only complete after FinishPictures. Until then, several threads paint
  // the new pictures side by side.
  Picture SoonForWidth(float pixels) const;
  static void FinishPictures();

 private:
  core::Vector2 _size;
  std::shared_ptr<render::Texture> _texture;
  core::Rect _part;
  std::function<void(Drawing&)> _draw;
  struct Drawn {
    int width;
    Atlas::Place place;
  };
  mutable std::vector<Drawn> _drawn;
};

// Sprites by name or number, as texts and layouts name them.
class Sprites {
 public:
  static void Provide(std::string name, std::function<std::shared_ptr<Sprite>()> make);
  static void Number(int number, std::string name);
  // Sets a function that makes the sprites that nobody provides.
  static void ProvideOthers(std::function<std::shared_ptr<Sprite>(std::string_view name)> make);

  static std::shared_ptr<Sprite> Find(std::string_view name);  // null when there is none
  static std::shared_ptr<Sprite> Find(int number);
  // Makes the sprite only if there is none of this name yet. The name must tell everything that its look
  // depends on, such as colours that operators choose.
  static std::shared_ptr<Sprite> FindOrMake(const std::string& name, core::Vector2 size,
                                            std::function<void(Drawing&)> draw);
};

}  // namespace ui
