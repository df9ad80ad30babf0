#include "engine/ui/canvas.h"

#include "engine/core/error.h"
#include "engine/ui/graphic.h"
#include "engine/ui/painter.h"

namespace ui {
namespace {

void DrawTree(Painter& painter, const core::SceneObject& object) {
  if (!object.IsActive() || object.IsLeaving()) return;
  const auto behaviours = object.Behaviours();
  const auto forEach = [&]<class T>(auto&& call) {
    for (const auto& behaviour : behaviours)
      if (behaviour->IsRunning())
        if (auto* found = dynamic_cast<T*>(behaviour.get())) call(*found);
  };
  forEach.operator()<Enclosure>([&](Enclosure& enclosure) {
    painter.SetPlace(object.GetTransform().LocalToWorld());
    enclosure.Begin(painter);
  });
  forEach.operator()<Graphic>([&](Graphic& graphic) {
    painter.SetPlace(object.GetTransform().LocalToWorld());
    graphic.Draw(painter);
  });
  for (const core::Transform& child : object.GetTransform().Children()) DrawTree(painter, child.GetObject());
  forEach.operator()<Enclosure>([&](Enclosure& enclosure) { enclosure.End(painter); });
}

}  // namespace

Canvas& Canvas::Create(std::string name, float depth) {
  Canvas& canvas = RectTransform::Create(std::move(name), nullptr).GetObject().Add<Canvas>();
  canvas.depth = depth;
  return canvas;
}

RectTransform& Canvas::GetRect() const { return static_cast<RectTransform&>(GetTransform()); }

core::Vector2 Canvas::LayoutSize(int pixelsWide, int pixelsHigh) {
  const float width = float(pixelsWide), height = float(pixelsHigh);
  const float scale = width * 16 > height * 9 ? height / 2000 : width / 1125;
  return {width / scale, height / scale};
}

void Canvas::FitTo(const render::RenderTarget& picture) {
  const core::Vector2 size = LayoutSize(picture.Width(), picture.Height());
  if (size != GetRect().Size()) GetRect().SetSize(size);
}

void Canvas::OnEnable() {
  FitTo(render::Screen::Picture());
  render::Screen::Attach(*this);
}
void Canvas::OnDisable() { render::Screen::Detach(*this); }

void Canvas::DrawLayer(render::RenderTarget& picture) {
  FitTo(picture);
  static Painter painter;
  const core::Vector2 size = GetRect().Size();
  painter.Begin(picture, {-size.x / 2, -size.y / 2, size.x, size.y});
  if (!painter.IsRecording()) return;
  DrawTree(painter, GetObject());
  painter.End();
}

void Canvas::SavePng(const std::filesystem::path& file, int width, int height) {
  if (!render::Device::Current()) throw core::InvalidOperation("a picture needs a graphics context");
  render::RenderTarget picture(width, height, render::Format::Rgba8, false);
  DrawLayer(picture);
  picture.Read();
  picture.SavePng(file);
  FitTo(render::Screen::Picture());
}

}  // namespace ui
