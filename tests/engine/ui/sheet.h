#pragma once

#include "engine/core/scene_object.h"
#include "engine/render/screen.h"
#include "engine/ui/painter.h"
#include "engine/ui/visual.h"

namespace ui {

// All widgets below an object, drawn one over the other. Shows the 1125 units around the origin.
struct Sheet : render::Layer {
  core::Transform& root = core::SceneObject::Create("sheet").GetTransform();
  Painter painter;

  float LayerDepth() const override { return 0; }
  void DrawLayer(render::RenderTarget& picture) override {
    const float height = 1125 * float(picture.Height()) / float(picture.Width());
    painter.Begin(picture, {-562.5f, -height / 2, 1125, height}, core::Color::Black);
    for (core::SceneObject* object : root.GetObject().Tree(core::Including::ActiveOnly))
      if (auto* visual = object->Get<Visual>()) {
        painter.SetPlace(object->GetTransform().LocalToWorld());
        visual->Draw(painter);
      }
    painter.End();
  }

  // A widget with its middle at a place of its parent's.
  template <class T>
  static T& Put(core::Transform& parent, core::Vector2 at, core::Vector2 size) {
    core::SceneObject& object = core::SceneObject::Create("widget", &parent);
    object.GetTransform().SetLocalPosition({at.x, at.y, 0});
    T& widget = object.Add<T>();
    widget.area = {-size.x / 2, -size.y / 2, size.x, size.y};
    return widget;
  }
};

}  // namespace ui
