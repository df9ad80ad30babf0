#include "presentation/aim/random_polar_net_visual.h"

#include "engine/core/scene_object.h"

namespace presentation {

void RandomPolarNetVisual::Awake() {
  _targetTransform = &core::SceneObject::Create("Target", &GetTransform()).GetTransform();
  _net = &core::SceneObject::Create("Net", &GetTransform()).GetTransform();
}

bool RandomPolarNetVisual::Visible() const { return GetObject().IsActiveSelf(); }
void RandomPolarNetVisual::SetVisible(bool visible) { GetObject().SetActive(visible); }

core::Vector3 RandomPolarNetVisual::TargetPosition() const { return _targetTransform->Position(); }
void RandomPolarNetVisual::SetTargetPosition(core::Vector3 position) {
  _targetTransform->SetPosition({position.x, 0.002f, position.z});
}
core::Vector3 RandomPolarNetVisual::TargetDirection() const {
  return _targetTransform->Rotation().EulerAngles();
}
void RandomPolarNetVisual::SetTargetDirection(core::Vector3 direction) {
  _targetTransform->LookAt(GetTransform().Position() + direction);
}
bool RandomPolarNetVisual::TargetPositionVisible() const {
  return _targetTransform->GetObject().IsActiveSelf();
}
void RandomPolarNetVisual::SetTargetPositionVisible(bool visible) {
  _targetTransform->GetObject().SetActive(visible);
}
bool RandomPolarNetVisual::NetVisible() const { return _net->GetObject().IsActiveSelf(); }
void RandomPolarNetVisual::SetNetVisible(bool visible) { _net->GetObject().SetActive(visible); }

}  // namespace presentation
