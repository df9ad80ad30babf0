#include "presentation/effects/scene_behaviours.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/sphere_body.h"
#include "engine/render/camera.h"
#include "foundation/client/events/scriptable_event.h"
#include "foundation/client/quality_wrapper.h"

namespace presentation {

using core::Quaternion;
using core::Vector3;

void Billboard::Start() {
  if (const render::Camera* camera = render::Camera::Main(); camera && !LookTransform)
    LookTransform = &camera->GetTransform();
}

void Billboard::LateUpdate() {
  if (LookTransform) GetTransform().SetRotation(Quaternion::LookRotation(LookTransform->Forward()));
}

void FollowTransformPosition::LateUpdate() {
  if (Target) GetTransform().SetPosition(Target->Position() + Offset);
}

void PhysicalFollowTarget::Update() {
  if (!target) return;
  const Vector3 way = target->Position() - GetTransform().Position();
  GetObject().Get<physics::SphereBody>()->AddForce(way.Normalized() * (speed * 60 * core::Time::Delta()));
  GetTransform().LookAt(target->Position());
}

void ManualOcclusion::Awake() {
  auto& trigger = *GetObject().Get<physics::Collider>();
  Own(trigger.Entered.Add([this](physics::Collider&) { ShowChildren(false); }));
  Own(trigger.Left.Add([this](physics::Collider&) { ShowChildren(true); }));
}

void ManualOcclusion::ShowChildren(bool shown) {
  for (core::Transform& child : GetTransform().Children()) child.GetObject().SetActive(shown);
}

void MaterialScroller::Update() {
  if (material) material->SetTextureOffset(materialTexture, scrollSpeed * float(core::Time::Now()));
}

void SetMaterialParam::Awake() { myRenderer = GetObject().Get<render::Renderer>(); }

void SetMaterialParam::SetColorArray(std::span<const core::Color> values) {
  std::vector<core::Vector4> vectors;
  for (const core::Color c : values) vectors.push_back({c.r, c.g, c.b, c.a});
  SetVectorArray(vectors);
}

static constexpr const char* kSkinMaterialOverrideEvent = "SkinMaterialOverrideEvent";

void SkinMaterialOverrideEventListener::Raise(Materials materials) {
  foundation::ScriptableEventInstance<foundation::GenericScriptableEvent<Materials>>(
      kSkinMaterialOverrideEvent)
      .Instance->Raise(std::move(materials));
}

void SkinMaterialOverrideEventListener::Awake() {
  foundation::ListenTo<Materials>(GetObject(), kSkinMaterialOverrideEvent)
      .Add<&SkinMaterialOverrideEventListener::Exchange>(this);
}

void SkinMaterialOverrideEventListener::Exchange(Materials materials) {
  std::ranges::reverse(materials);
  for (const auto& [key, material] : materials)
    if (const core::Transform* part = GetTransform().Find(key))
      if (auto* renderer = part->GetObject().Get<render::MeshRenderer>())
        renderer->SetSharedMaterial(material);
}

void QualityLOD::OnEnable() {
  _changes = foundation::QualityWrapper::QualityChanged.Add([this](auto...) { Refresh(); });
  Refresh();
}

void QualityLOD::Refresh() {
  const int32_t level = foundation::QualityWrapper::Level();
  const auto& chosen = level == 0 ? low : level == 1 ? mid : high;
  for (const auto& object : {low, mid, high})
    if (object) object->SetActive(false);
  if (chosen) chosen->SetActive(true);
}

void SimpleRotator::Start() {
  _originalRotation = GetTransform().LocalRotation();
  _running = true;
}

void SimpleRotator::Update() {
  if (!_running) return;
  core::Transform& place = GetTransform();
  place.SetLocalRotation(place.LocalRotation() *
                         Quaternion::AngleAxis(rotationSpeed * core::Time::Delta(), axis));
}

void SimpleRotator::Stop() {
  if (std::exchange(_running, false)) GetTransform().SetLocalRotation(_originalRotation);
}

}  // namespace presentation
