#include "ui/screens/tower/tower_assets.h"

#include "assets/bundles/asset_bundle_wrapper.h"
#include "engine/core/fields.h"
#include "engine/ui/drawing.h"
#include "engine/ui/sprite.h"
#include "ui/theme/colors.h"

FIELDS(ui::TowerOfFortuneFloorLook, {"lid", &R::Lid}, {"canLight", &R::CanLight}, {"canDark", &R::CanDark},
       {"cardLight", &R::CardLight}, {"cardDark", &R::CardDark}, {"ball", &R::Ball},
       {"enableShine", &R::EnableShine, json::Optional})

namespace ui {

using core::Color;

TowerOfFortuneFloorLook TowerOfFortuneAssetsFactory::LoadFloorLook(
    metagame::TowerOfFortuneFloorKind kind) const {
  const auto bundle = AssetBundle();
  const auto look =
      bundle ? bundle->LoadAsset<TowerOfFortuneFloorLook>(std::string(core::Name(kind))) : nullptr;
  if (look) return *look;
  const theme::Tone& plain = theme::Tone::Green;
  return {plain.light, plain.light, plain.dark, plain.light, plain.dark, Color::White};
}

constexpr core::Vector2 kLid{145, 38};
constexpr float kWidth = 360;  // with the shadow

std::shared_ptr<Sprite> TowerOfFortuneFloorLook::DrawCan(float height, bool isOpen) const {
  const auto draw = [look = *this, half = height / 2, isOpen](Drawing& can) {
    const core::Vector2 top{0, -half}, foot{0, half};
    can.Paint(Path().Ellipse(foot + core::Vector2{0, 8}, {174, 40}), Color::Black, 0.35f);
    const Path body = Path()
                          .MoveTo(top - core::Vector2{kLid.x, 0})
                          .LineTo(foot - core::Vector2{kLid.x, 0})
                          .ArcTo(kLid, 0, false, false, foot + core::Vector2{kLid.x, 0})
                          .LineTo(top + core::Vector2{kLid.x, 0})
                          .Close();
    can.PaintAndLine(body, {look.CanLight, look.CanDark, 90}, 8, Color::White);
    can.Line(Path().MoveTo({-126, -half * 0.4f}).LineTo({-126, half * 0.6f}), 14, Color::White, 0.35f);
    if (look.EnableShine)  // marks a jackpot also for players who can't tell the colours apart
      can.PaintAndLine(Path().Star({96, half * 0.55f}, 5, 36, 16), Color::White, 6, look.CanDark);
    const Color inside = theme::Rgb(0x1A0740);
    can.PaintAndLine(Path().Ellipse(top, kLid), isOpen ? inside : look.Lid, 8, Color::White);
  };
  return std::make_shared<Sprite>(core::Vector2{kWidth, height + 100}, draw);
}

std::shared_ptr<Sprite> TowerOfFortuneFloorLook::DrawLid() const {
  const auto draw = [color = Lid](Drawing& lid) {
    lid.PaintAndLine(Path().Ellipse({}, kLid), color, 8, Color::White);
  };
  return std::make_shared<Sprite>(core::Vector2{kWidth, 90}, draw);
}

std::shared_ptr<Sprite> TowerOfFortuneFloorLook::DrawBall() const {
  const auto draw = [color = Ball](Drawing& ball) {
    ball.PaintAndLine(Path().Circle({0, 0}, 79), color, 8, Color::White);
    ball.Line("M-63 -43Q0 0 -38 76M63 43Q0 0 38 -76", 9, Color::White);
  };
  return std::make_shared<Sprite>(core::Vector2{170, 170}, draw);
}

}  // namespace ui
