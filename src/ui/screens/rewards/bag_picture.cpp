#include "ui/screens/rewards/bag_picture.h"

#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "ui/screens/rewards/bag_model.h"
#include "ui/screens/rewards/bags/bag_shapes.h"

namespace ui {

using core::Color;
using core::Quaternion;
using core::Vector3;

namespace {

constexpr float kTurn = 24, kLookDown = 14, kDistance = 4.9f;
constexpr float kOutline = 2.3f;  // a thin one looks pale beside painted icons
constexpr float kEdge = 0.045f;   // room for the outline, in metres

// Moves the camera and chooses its angle so that the bag fills the picture.
void FitInto(render::Camera& camera, const BagModel& bag) {
  const auto extent = [&] {
    core::Bounds seen = core::Bounds::MinMax(Vector3::One * 1e6f, Vector3::One * -1e6f);
    for (const auto* part : bag.GetObject().GetAllInChildren<render::MeshFilter>())
      for (const Vector3 vertex : part->SharedMesh()->vertices) {
        const Vector3 at = camera.WorldToViewport(part->GetTransform().ToWorld(vertex));
        seen.Encapsulate(Vector3{at.x - 0.5f, at.y - 0.5f, 0});
      }
    return seen;
  };
  const auto heightSeen = [&] {
    return 2 * kDistance * std::tan(camera.fieldOfView / 2 * core::kDegreesToRadians);
  };
  core::Transform& place = camera.GetTransform();
  for (int i = 0; i < 2; ++i)  // moving the camera shifts nearer parts more, so one step isn't exact
    place.SetLocalPosition(place.LocalPosition() + place.LocalRotation() * extent().center * heightSeen());
  const Vector3 reach = extent().extents * heightSeen();
  camera.fieldOfView =
      2 * std::atan((std::max(reach.x, reach.y) + kEdge) / kDistance) / core::kDegreesToRadians;
}

}  // namespace

std::shared_ptr<render::Texture> DrawBagPicture(std::string_view name, int size) {
  core::SceneObject& stage = core::SceneObject::Create("Bag's picture");
  BagModel& bag = BagModel::Create(stage.GetTransform(), bags::MakeBag(name));
  bag.Pose({.Turn = kTurn});
  for (auto* part : bag.GetObject().GetAllInChildren<render::MeshRenderer>())
    part->OwnMaterial().SetFloat("_OutlineWidth", kOutline);

  auto& camera = core::SceneObject::Create("Eye", &stage.GetTransform()).Add<render::Camera>();
  camera.backgroundColor = Color::Clear;
  camera.fieldOfView = 15;
  const Quaternion down = Quaternion::Euler(kLookDown, 0, 0);
  camera.GetTransform().SetLocalRotation(down);
  camera.GetTransform().SetLocalPosition(down * Vector3::Back * kDistance);
  // Drawn at twice the size, so that seams stay smooth when the picture is scaled down.
  const auto drawn = std::make_shared<render::RenderTarget>(2 * size, 2 * size, render::Format::Rgba8,
                                                            /*depth=*/true, /*samples=*/4);
  camera.targetTexture = drawn;
  FitInto(camera, bag);
  camera.Render();
  drawn->Read();
  stage.DestroyNow();

  auto picture = std::make_shared<render::Texture>(size, size);
  for (int y = 0; y < size; ++y)
    for (int x = 0; x < size; ++x) {
      const auto pixel = [&](int right, int up) { return drawn->GetPixel(2 * x + right, 2 * y + up); };
      const Color mean =
          Lerp(Lerp(pixel(0, 0), pixel(1, 0), 0.5f), Lerp(pixel(0, 1), pixel(1, 1), 0.5f), 0.5f);
      if (mean.a > 0) picture->SetPixel(x, y, (mean * (1 / mean.a)).WithAlpha(mean.a));
    }
  return picture;
}

}  // namespace ui
