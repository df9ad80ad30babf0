#pragma once

#include "engine/render/renderer.h"

namespace ui {
class Sprite;
}

namespace modes {

// On a barrel's front what is in it, and over it how much it still stands.
class BarrelSign final : public render::Renderer {
 public:
  BarrelSign() { castShadows = false; }

  void SetIcon(std::string_view name);
  void SetHitPoints(int32_t current, int32_t total);
  void Fill();  // at once, as a new barrel has them
  core::Color HitPointsColor() const;

  // The bar shakes and shrinks for as long, once its barrel is broken.
  static constexpr float LeavingSeconds = 0.15f;

  // A piece for each hit that a barrel takes. Whoever takes very many has a bar without pieces.
  static int32_t PiecesOf(int32_t totalHitPoints);

  core::Bounds WorldBounds() const override;
  void Draw(render::Recorder& recorder) const override;

 protected:
  void Update() override;

 private:
  void AddQuad(render::Recorder& recorder, core::Rect place, core::Rect part, core::Color color) const;
  core::Vector2 Leave(core::Vector2 place) const;

  std::shared_ptr<const ui::Sprite> _icon;
  int32_t _pieces = 1;
  bool _isWeak = false;         // one hit breaks it
  float _left = 1, _shown = 1;  // shares; the latter follows
  float _leaving = 0;           // likewise, of its time
};

}  // namespace modes
