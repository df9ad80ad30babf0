/*
 * Makes sprites on demand, keeps them by name, and paints those made by code into the shared
 * atlas. SoonForWidth reserves a place in the atlas, queues the painting for worker threads and
 * returns the picture at once; FinishPictures then helps to paint, waits, and fills the places.
 * New pictures therefore need a call of FinishPictures after the last SoonForWidth, while ForWidth
 * does both. The registry and the queue have no lock, so one thread has to make these calls; only
 * the painting itself runs elsewhere.
 */
#include "engine/ui/sprite.h"

#include "engine/core/application.h"
#include "engine/core/guard.h"
#include "engine/core/workers.h"
#include "engine/ui/drawing.h"

namespace ui {
namespace {

struct Makers {
  std::unordered_map<std::string, std::function<std::shared_ptr<Sprite>()>> byName;
  std::unordered_map<int, std::string> numbers;
  std::function<std::shared_ptr<Sprite>(std::string_view)> others;
  std::map<std::string, std::shared_ptr<Sprite>, std::less<>> made;
  core::Connection lowMemory = core::Application::LowMemory.Add([this] { DropUnused(); });

  // Drops sprites that nobody else holds. Several names may share one.
  void DropUnused() {
    // The map's own references are counted first, as a sprite is unused when its use count equals
    // the number of its names here. The count goes down with each entry visited, in step with
    // erasing: two names and no other holder give 2 == 2, then 1 == 1.
    std::unordered_map<const Sprite*, long> names;
    for (const auto& [name, sprite] : made) ++names[sprite.get()];
    std::erase_if(made,
                  [&](const auto& each) { return each.second.use_count() == names[each.second.get()]--; });
  }
};
Makers& GetMakers() {
  static Makers makers;
  return makers;
}

// Rounds to one of a few widths, so that a growing picture isn't redrawn in every frame.
int DrawnWidth(float pixels) {
  // Widths run 24, 30, 37, 46, 57 and so on, and may be 5% too small: 48 pixels need at least
  // 45.6, so 46 will do.
  int width = 24;
  while (float(width) < pixels * 0.95f) width = width * 5 / 4;
  return width;
}

// A new picture, which is painted by the thread that comes first.
struct Painting {
  Atlas::Place place;
  std::function<Drawing()> paint;
  std::optional<Drawing> drawing;  // empty if the function has failed
  std::once_flag painted;
  void Paint() {
    // Whoever comes second waits here until the first is done, so `drawing` is complete when this
    // returns. A later caller no longer touches `paint`.
    std::call_once(painted, [this] { core::Guarded("Painting a sprite", [this] { drawing = paint(); }); });
  }
};
std::vector<std::shared_ptr<Painting>> paintings;  // of this frame

}  // namespace

Sprite::Sprite(std::shared_ptr<render::Texture> texture, std::optional<core::Rect> part)
    : _texture(std::move(texture)) {
  const float width = float(_texture->Width()), height = float(_texture->Height());
  const core::Rect pixels = part.value_or(core::Rect{0, 0, width, height});
  _size = pixels.Size();
  _part = {pixels.x / width, pixels.y / height, pixels.width / width, pixels.height / height};
}

Sprite::Sprite(core::Vector2 size, std::function<void(Drawing&)> draw)
    : _size(size), _draw(std::move(draw)) {}

Picture Sprite::ForWidth(float pixels) const {
  const Picture picture = SoonForWidth(pixels);
  FinishPictures();
  return picture;
}

Picture Sprite::SoonForWidth(float pixels) const {
  if (_texture) return {_texture.get(), _part};
  Atlas& atlas = Atlas::Shared();
  // For a tall sprite the limit applies to its height: at 1 by 2 units and a `largest` of 1000,
  // the width before rounding ends at 500.
  const int width = DrawnWidth(std::min(pixels, largest * std::min(1.f, _size.x / _size.y)));
  auto drawn = std::ranges::find(_drawn, width, &Drawn::width);
  if (drawn == _drawn.end()) drawn = _drawn.insert(drawn, {width, {}});
  // A known width is painted again if the atlas no longer finds its place.
  if (atlas.Find(drawn->place)) return drawn->place.picture;
  const int height = std::max(1, int(std::lround(float(width) * _size.y / _size.x)));
  drawn->place = atlas.Reserve(width, height);

  const auto painting = std::make_shared<Painting>();
  painting->place = drawn->place;
  // Copies the size and the function, so that painting doesn't depend on the sprite living on.
  painting->paint = [=, size = _size, draw = _draw] {
    Drawing drawing(width, height, {-size.x / 2, -size.y / 2, size.x, size.y});
    draw(drawing);
    return drawing;
  };
  paintings.push_back(painting);
  static core::Workers workers;
  workers.Run([painting] { painting->Paint(); });
  return drawn->place.picture;
}

void Sprite::FinishPictures() {
  const auto all = std::exchange(paintings, {});
  // The other threads begin at the front.
  std::for_each(all.rbegin(), all.rend(), [](const auto& painting) { painting->Paint(); });
  for (const auto& painting : all) {
    if (painting->drawing) Atlas::Shared().Fill(painting->place, painting->drawing->Pixels());
    painting->paint = nullptr;  // here, because another thread may be the last to drop the painting
  }
}

void Sprites::Provide(std::string name, std::function<std::shared_ptr<Sprite>()> make) {
  // Makes the next Find use the new function. It comes before the name is moved away.
  GetMakers().made.erase(name);
  GetMakers().byName[std::move(name)] = std::move(make);
}
void Sprites::Number(int number, std::string name) { GetMakers().numbers[number] = std::move(name); }
void Sprites::ProvideOthers(std::function<std::shared_ptr<Sprite>(std::string_view)> make) {
  GetMakers().others = std::move(make);
}

std::shared_ptr<Sprite> Sprites::Find(std::string_view name) {
  Makers& makers = GetMakers();
  if (const auto found = makers.made.find(name); found != makers.made.end()) return found->second;
  const auto maker = makers.byName.find(std::string(name));
  auto sprite = maker != makers.byName.end() ? maker->second()
                : makers.others              ? makers.others(name)
                                             : nullptr;
  // A miss isn't stored, so a sprite provided later is still found.
  if (!sprite) return nullptr;
  if (sprite->name.empty()) sprite->name = name;
  return makers.made.emplace(name, std::move(sprite)).first->second;
}

std::shared_ptr<Sprite> Sprites::FindOrMake(const std::string& name, core::Vector2 size,
                                            std::function<void(Drawing&)> draw) {
  std::shared_ptr<Sprite>& sprite = GetMakers().made[name];
  if (!sprite) {
    sprite = std::make_shared<Sprite>(size, std::move(draw));
    sprite->name = name;
  }
  return sprite;
}

std::shared_ptr<Sprite> Sprites::Find(int number) {
  const auto found = GetMakers().numbers.find(number);
  return found != GetMakers().numbers.end() ? Find(found->second) : nullptr;
}

}  // namespace ui
