#include <gtest/gtest.h>

#include "app/client/played_match.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "presentation/ball/ball_visual.h"

namespace app {
namespace {

TEST(Probe, Jumps) {
  core::Frame::Reset();
  render::Screen::SetResolution(540, 1170);
  input::Input::Start();
  input::Input::ReportScreen({540, 1170}, 221);
  {
    PlayedMatch match({.Seed = 6, .PlaysItself = true});
    core::Frame::Step(1.0 / 60, 10);
    auto* ball = core::Scene::FindFirst<presentation::BallVisual>(core::Including::Inactive);
    core::Vector3 last = ball->GetTransform().Position();
    for (int frame = 0; frame < 60 * 60; ++frame) {
      core::Frame::Step();
      const core::Vector3 now = ball->GetTransform().Position();
      const float way = Distance(now, last);
      const core::Vector3 seen = render::Camera::Main()->WorldToViewport(now);
      if (way > 0.6f) printf("%.2f jump %.2f from %s to %s\n", frame / 60.0, way, ToString(last).c_str(), ToString(now).c_str());
      if (seen.x < 0 || seen.x > 1 || seen.y < 0 || seen.y > 1) printf("%.2f unseen %s\n", frame / 60.0, ToString(now).c_str());
      last = now;
    }
  }
  core::Frame::Reset();
}

}  // namespace
}  // namespace app
