/*
 * Paints a blurred tennis court from flat bands, gradients and a few quads, in the colours of a
 * tournament. CupColors derives those colours from the assets, and Paint() lays them down from
 * back to front: sky and stands, crowd, wall, clay, lines, and finally the veil. Heights are given
 * as distances from the body's upper edge, and Paint() converts them to the layout's upward axis.
 */
#include "ui/screens/tournament/cup_court.h"

#include "engine/ui/drawing.h"
#include "engine/ui/painter.h"
#include "ui/screens/rewards/fitted_body.h"
#include "ui/screens/tournament/tournament_assets.h"

namespace ui {

using core::Color;
using core::Vector2;

namespace {

// Distances from the upper edge of the FittedBody.
constexpr float kStands = 440, kWall = 1152, kGround = 1344, kFarLine = 1422, kServiceLine = 1645;
// Fills the stands exactly: 1152 - 440 = 712 high.
constexpr Vector2 kCrowd{1600, kWall - kStands};

// Rows of spectators, larger towards the court. Few pixels are enough for what is out of focus.
void PaintCrowd(Drawing& drawing) {
  constexpr std::array clothes{0xFF7F66u, 0xFFC94Fu, 0xF4F8FFu, 0x57BBFFu, 0x4C7FE8u, 0x8F7BFFu, 0x4FD0C0u};
  constexpr std::array skins{0xF6C79Eu, 0xB57A50u, 0x6B4128u, 0xE2A578u};
  const auto blot = [&](Vector2 at, float radius, uint32_t color, float alpha) {
    drawing.PaintRadial(
        Path().Circle(at, radius), at, radius,
        {{0, theme::Rgb(color, alpha)}, {0.5f, theme::Rgb(color, 0.8f * alpha)}, {1, theme::Rgb(color, 0)}});
  };
  uint32_t seat = 0;
  // Rows go from the back to the front, so nearer spectators cover those behind them. Each row is
  // 2.2% larger than the last, and its spacing grows with it.
  for (float y = 0, size = 1; y < kCrowd.y - 60; y += 24 * size, size *= 1.022f)
    for (float x = 30; x < kCrowd.x - 30; x += 42 * size) {
      // Scatters the seat numbers with a multiplicative hash, whose overflow is intended and well
      // defined for unsigned numbers. The crowd looks random but is the same each time. Seat 1
      // gives 648055: the remainder by 7 is 2, so it is taken, and the remainder by 13 is 5, which
      // shifts it by -1.
      const uint32_t any = (++seat * 2654435761u) >> 12;
      if (any % 7 == 0) continue;  // nobody sits there
      const Vector2 at{x - kCrowd.x / 2 + float(any % 13) - 6, y - kCrowd.y / 2 + 60};
      blot(at, 25 * size, clothes[any % clothes.size()], 0.85f);
      // The head is centred on the upper edge of the body and painted after it.
      blot(at - Vector2{0, 25 * size}, 15 * size, skins[any / 7 % skins.size()], 1);
    }
}

}  // namespace

CupColors::CupColors(const TournamentAssets& assets)
    : Ground(assets.BackgroundGradientAt(TournamentPlace::TournamentReward).Evaluate(0)),
      Shade(assets.BackgroundGradientAt(TournamentPlace::TournamentReward).Evaluate(1)),
      Rays(Lerp(assets.RewardGlowColor, Color::White, 0.4f).WithAlpha(1)) {
  const Color light = assets.CharacterAt(TournamentPlace::TournamentReward).CharacterGlowColor;
  // Set here and not in the list above: Sun is declared before Ground, so its initializer would
  // run first and read a Ground without a value.
  Sun = Lerp(Ground, light.WithAlpha(1), 0.55f);
}

CupCourt& CupCourt::Create(theme::Parent body) {
  RectTransform& rect = RectTransform::Create("Court", &body.transform);
  // Four times the body's size leaves room to paint beyond its edges on screens of other
  // proportions.
  rect.SetSize(FittedBody::Size * 4);
  auto& court = rect.GetObject().Add<CupCourt>();
  court.takesTouches = false;
  return court;
}

void CupCourt::Paint(Painter& painter) {
  const core::Rect all = Area();
  const auto up = [](float fromTop) { return FittedBody::Size.y / 2 - fromTop; };
  const auto band = [&](float from, float to, const Fill& fill) {
    painter.Box({all.x, up(to), all.width, to - from}, {}, fill);
  };
  const auto mixed = [&](float shade) { return Lerp(colors.Ground, colors.Shade, shade); };
  const Color line = Lerp(colors.Sun, Color::White, 0.8f).WithAlpha(0.85f);

  // What the area has above the body, and again below it. For a body 2436 high this is 3654.
  const float beyond = all.height / 2 - FittedBody::Size.y / 2;
  // Has the shade with which the next band begins, so no seam shows at the body's upper edge. The
  // last band of the ground does the same at the lower edge.
  band(-beyond, 0, mixed(0.8f));
  band(0, kWall, {{0, mixed(0.8f)}, {0.42f, mixed(0.38f)}, {0.75f, mixed(0.15f)}, {1, colors.Ground}});
  // Static, so that all courts share one drawing of the crowd.
  static const Sprite spectators(kCrowd, PaintCrowd);
  constexpr float pixels = 500;
  const Picture crowd = spectators.ForWidth(pixels);
  // Three copies side by side reach from -2400 to 2400, a little more than the court's own width
  // of 4500.
  for (const float side : {-1.f, 0.f, 1.f})
    painter.Draw({(side - 0.5f) * kCrowd.x, up(kWall), kCrowd.x, kCrowd.y}, crowd,
                 Fill(Color::White.WithAlpha(0.1f), Color::White.WithAlpha(0.28f)));
  band(kWall, kGround, {mixed(0.46f), colors.Shade});
  band(kWall - 3, kWall + 6, Lerp(colors.Sun, Color::White, 0.25f));

  const float below = FittedBody::Size.y;
  band(kGround, below,
       {{0, colors.Sun},
        {0.16f, Lerp(colors.Ground, colors.Sun, 0.3f)},
        {0.55f, mixed(0.15f)},
        {1, mixed(0.66f)}});
  band(below, below + beyond, mixed(0.66f));
  constexpr float farHalf = 672, serviceHalf = 1270;  // from the middle to the side lines
  painter.Box({-farHalf, up(kFarLine + 3), 2 * farHalf, 5}, {}, line);
  painter.Box({-serviceHalf, up(kServiceLine + 3), 2 * serviceHalf, 6}, {}, line);
  // Draws a line in perspective, from its narrow end at the far line to its wide end at `to`.
  const auto stripe = [&](float farLeft, float farRight, float nearLeft, float nearRight, float to) {
    painter.Draw(Quad{
        .corners =
            {{{nearLeft, up(to)}, {nearRight, up(to)}, {farLeft, up(kFarLine)}, {farRight, up(kFarLine)}}},
        .colors = {line, line, line, line}});
  };
  stripe(-10, 10, -18, 18, kServiceLine);
  // The side lines run out far beyond the body. Where they pass the service line they cover about
  // 1260 to 1306 from the middle, so its ends at 1270 lie within them.
  stripe(-farHalf - 12, -farHalf + 12, -3012, -2904, 2256);
  stripe(farHalf - 12, farHalf + 12, 2904, 3012, 2256);
  // Painted last, over everything, including the parts beyond the body.
  if (veil > 0) band(-beyond, below + beyond, Lerp(colors.Shade, theme::Shade, 0.3f).WithAlpha(veil));
}

}  // namespace ui
