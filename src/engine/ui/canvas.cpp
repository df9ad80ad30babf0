/*
 * Draws trees of widgets into pictures and keeps canvases as large as the picture they are shown
 * in. An enabled canvas joins the list of showing canvases and attaches itself to the screen as a
 * layer. Once a frame, the layout phase compares the screen with its last known size, refits the
 * canvases if it or the safe area changed, and then updates the layouts. Drawing walks down from
 * the canvas's own transform, with a painter that all canvases share.
 */
#include "engine/ui/canvas.h"

#include "engine/core/error.h"
#include "engine/core/frame.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/graphic.h"
#include "engine/ui/painter.h"
#include "engine/ui/pointers.h"

namespace ui {
namespace {

void DrawTree(Painter& painter, core::Transform& transform, bool isTop) {
  const core::SceneObject& object = transform.GetObject();
  if (!object.IsActive() || object.IsLeaving()) return;
  const RectTransform* rect = RectTransform::Of(&transform);
  if (rect && rect->HasCanvas() && !isTop) return;  // a nested canvas draws itself
  const auto enclose = [&](bool itself) {
    for (Enclosure* enclosure : rect->Enclosures())
      if (enclosure->IsRunning() && enclosure->AppliesToItself() == itself) {
        painter.SetTransform(transform.LocalToWorld());
        enclosure->Begin(painter);
      }
  };
  if (rect) {
    // Enclosures that apply to the object itself begin before its graphics, the others after them,
    // so that those affect only the children.
    enclose(true);
    if (painter.Alpha() > 0)
      for (Graphic* graphic : rect->Graphics())
        if (graphic->IsRunning()) {
          painter.SetTransform(transform.LocalToWorld());
          graphic->Draw(painter);
        }
    enclose(false);
  }
  if (painter.Alpha() > 0)
    for (core::Transform& child : transform.Children()) DrawTree(painter, child, false);
  // A running enclosure was begun in one of the two passes above, so it must end here even if an
  // alpha of 0 kept everything from being drawn.
  if (rect)
    for (Enclosure* enclosure : rect->Enclosures())
      if (enclosure->IsRunning()) enclosure->End(painter);
}

std::vector<Canvas*>& Showing() {  // in order of attachment
  // Never deleted, so the list is still there if a canvas is disabled while the program's static
  // objects are being destroyed.
  static auto* canvases = new std::vector<Canvas*>;
  return *canvases;
}

struct {
  core::Vector2 pixels;
  core::Rect safe{0, 0, 1, 1};  // shares of the screen
  bool changed = false;
} screen;

}  // namespace

Canvas& Canvas::Create(std::string name, float depth) {
  Canvas& canvas = RectTransform::Create(std::move(name), nullptr).GetObject().Add<Canvas>();
  canvas.depth = depth;
  return canvas;
}

RectTransform& Canvas::GetRect() const { return static_cast<RectTransform&>(GetTransform()); }

core::Vector2 Canvas::LayoutSize(int pixelsWide, int pixelsHigh) {
  const float width = float(pixelsWide), height = float(pixelsHigh);
  // 1536 x 2048 pixels become 1500 x 2000 units, and 1080 x 1920 become 1125 x 2000. Both formulas
  // agree at 9:16, so the size doesn't jump there.
  if (width * 16 > height * 9) return {width * 2000 / height, 2000};
  return {1125, height * 1125 / width};
}

core::Vector2 Canvas::ScreenSize() { return LayoutSize(render::Screen::Width(), render::Screen::Height()); }

core::Rect Canvas::SafeArea() {
  const core::Vector2 size = ScreenSize();
  const core::Rect& safe = screen.safe;
  // Shares count from the lower left corner, the world from the middle: on a screen 2436 units
  // high, a share of 0 lies at -1218.
  return {(safe.x - 0.5f) * size.x, (safe.y - 0.5f) * size.y, safe.width * size.x, safe.height * size.y};
}

void Canvas::SetSafeArea(float left, float bottom, float right, float top) {
  screen.safe = {left, bottom, 1 - left - right, 1 - bottom - top};
  screen.changed = true;
}

std::span<Canvas* const> Canvas::FrontToBack() {
  static std::vector<Canvas*> order;
  // Reversed first, so that the latest canvas leads. The sort below swaps only for a greater
  // depth, which keeps that order among equals. The returned span shows this one vector, so the
  // next call overwrites it.
  order.assign(Showing().rbegin(), Showing().rend());
  // Not std::stable_sort, which allocates memory. There are few canvases.
  for (size_t i = 1; i < order.size(); ++i)
    for (size_t j = i; j > 0 && order[j]->depth > order[j - 1]->depth; --j) std::swap(order[j], order[j - 1]);
  return order;
}

void Canvas::FitTo(const render::RenderTarget& picture) {
  const core::Vector2 size = countsPixels ? core::Vector2{float(picture.Width()), float(picture.Height())}
                                          : LayoutSize(picture.Width(), picture.Height());
  if (size != GetRect().Size()) GetRect().SetSize(size);
}

core::Vector2 Canvas::FromWorld(core::Vector2 place) const {
  // On a screen 1080 pixels and 1125 units wide the factor is 0.96, so 100 units become 96 pixels.
  return countsPixels ? place * (float(render::Screen::Width()) / ScreenSize().x) : place;
}

void Canvas::LayOut() {
  const core::Vector2 pixels{float(render::Screen::Width()), float(render::Screen::Height())};
  if (pixels != std::exchange(screen.pixels, pixels)) screen.changed = true;
  // The mark is cleared before the event is raised, so a safe area that a handler sets isn't lost
  // but causes another round in the next frame.
  if (std::exchange(screen.changed, false)) {
    // Going by index stays valid even if the list grows meanwhile.
    for (size_t i = 0; i < Showing().size(); ++i) Showing()[i]->FitTo(render::Screen::Picture());
    ScreenChanged();
  }
  RectTransform::UpdateLayouts();
}

void Canvas::OnEnable() {
  // A static, so only the first canvas that is ever enabled registers the layout step.
  static const core::Connection layout = core::Frame::Add(core::Phase::Layout, "screens", LayOut);
  Pointers::Start();
  FitTo(render::Screen::Picture());
  Showing().push_back(this);
  render::Screen::Attach(*this);
}

void Canvas::OnDisable() {
  std::erase(Showing(), this);
  render::Screen::Detach(*this);
}

void Canvas::DrawLayer(render::RenderTarget& picture) {
  // The picture needn't be as large as the screen: SavePng passes one with a size of its own.
  FitTo(picture);
  static Painter painter;
  const core::Vector2 size = GetRect().Size();
  painter.Begin(picture, {-size.x / 2, -size.y / 2, size.x, size.y});
  if (!painter.IsRecording()) return;
  DrawTree(painter, GetTransform(), true);
  painter.End();
}

void Canvas::SavePng(const std::filesystem::path& file, int width, int height) {
  if (!render::Device::Current()) throw core::InvalidOperation("a picture needs a graphics context");
  render::RenderTarget picture(width, height, render::Format::Rgba8, false);
  DrawLayer(picture);
  picture.Read();
  picture.SavePng(file);
  // DrawLayer fitted the canvas to the file's picture, so it has to get the screen's size back.
  FitTo(render::Screen::Picture());
}

}  // namespace ui
