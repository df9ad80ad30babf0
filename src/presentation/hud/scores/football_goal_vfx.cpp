#include "presentation/hud/scores/football_goal_vfx.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/image.h"
#include "ui/theme/widgets.h"

namespace presentation {

void FootballGoalVfx::Play(core::Transform& player) {
  constexpr int count = 18;
  constexpr float seconds = 1.1f, reach = 620, fall = 520;
  for (int i = 0; i < count; ++i) {
    ui::Image& bit = ui::theme::CreateIcon(player, i % 3 ? "star" : "ball", i % 3 ? 56.f : 84.f);
    const float angle = 2 * std::numbers::pi_v<float> * float(i) / count;
    const core::Vector2 way = core::Vector2{std::cos(angle), std::sin(angle)} * reach * (i % 2 ? 1 : 0.65f);
    core::Tween::Run(bit, seconds, [&bit, way](float t) {
      bit.GetRect().SetOffset(way * t - core::Vector2{0, fall * t * t});
      bit.color.a = std::min(1.f, 3 * (1 - t));
    }).OnEnd([&bit] { bit.GetObject().Destroy(); });
  }
}

}  // namespace presentation
