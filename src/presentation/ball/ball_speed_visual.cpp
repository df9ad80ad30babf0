#include "presentation/ball/ball_speed_visual.h"

#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "engine/render/text.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

BallSpeedVisual& GameplayAssetsFactory::CreateBallSpeedVisual() const {
  core::SceneObject& object = core::SceneObject::Create("BallSpeed");
  object.Add<render::TextRenderer>().size = 0.6f;
  auto& speed = object.Add<BallSpeedVisual>();
  speed.Hide();
  return speed;
}

void BallSpeedVisual::SetSpeed(float metresPerSecond) {
  GetObject().Get<render::TextRenderer>()->text = core::FormatPositional("{0:F2} m/s", {metresPerSecond});
}
void BallSpeedVisual::ShowOnPosition(core::Vector3 position) {
  GetObject().SetActive(true);
  GetTransform().SetPosition(position);
}
void BallSpeedVisual::Hide() { GetObject().SetActive(false); }

}  // namespace presentation
