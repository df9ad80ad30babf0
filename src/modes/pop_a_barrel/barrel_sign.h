#pragma once

#include "engine/render/renderer.h"

namespace ui {
class Sprite;
}

namespace modes {

// Shows what is in a barrel on its front, and in a bar over it how many hit points are left.
class BarrelSign final : public render::Renderer {
 public:
  BarrelSign() { castShadows = false; }

  void SetIcon(std::string_view name);
  void SetHitPoints(int32_t current, int32_t total);
  void EndFlash();  // for a new barrel: ends the flash of hit points that the last one lost
  core::Color HitPointsColor() const;

  // How long the bar shakes and shrinks once its barrel is broken.
  static constexpr float LeavingSeconds = 0.15f;

  // Returns how many pieces the bar has: one for each hit that the barrel takes, or a single one if it takes
  // very many.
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
  bool _isWeak = false;          // one hit breaks it
  float _left = 1, _before = 1;  // the share of hit points left, and what it was before the last hit
  float _flash = 0;              // how bright the piece between them still is
  float _leaving = 0;            // the share of LeavingSeconds that is over
};

}  // namespace modes
