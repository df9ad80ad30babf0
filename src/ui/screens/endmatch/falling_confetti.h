#pragma once

#include "engine/ui/visual.h"
#include "ui/theme/widgets.h"

namespace ui {

// Confetti that falls over its parent once.
class FallingConfetti final : public Visual {
 public:
  CLONEABLE(FallingConfetti)
  enum class From : uint8_t { Above, UpperCorners };  // UpperCorners: shot from both corners, with streamers
  static FallingConfetti& Create(theme::Parent parent, From from = From::Above);

  void Play();

 protected:
  void Update() override;
  void Paint(Painter& painter) override;

 private:
  struct Piece {
    core::Vector2 at;
    float size, turn, alpha;
    core::Color color;
  };
  std::optional<Piece> PieceAt(int index, const core::Rect& area, float scale) const;

  From _from = From::Above;
  float _elapsed = 0;
};

}  // namespace ui
