#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/quaternion.h"
#include "engine/core/vector.h"
#include "engine/render/renderer.h"

// Small ones that things in the scene are put together from.

namespace presentation {

// Looks the way the camera looks, so that it is seen from the front.
class Billboard : public core::Behaviour {
 public:
  CLONEABLE(Billboard)
  core::Ref<core::Transform> LookTransform;  // the main camera unless set

 protected:
  void Start() override;
  void LateUpdate() override;
};

class FollowTransformPosition : public core::Behaviour {
 public:
  CLONEABLE(FollowTransformPosition)
  core::Ref<core::Transform> Target;
  core::Vector3 Offset;

 protected:
  void LateUpdate() override;
};

// Pulls the body beside it towards a target, and faces it.
class PhysicalFollowTarget : public core::Behaviour {
 public:
  CLONEABLE(PhysicalFollowTarget)
  core::Ref<core::Transform> target;
  float speed = 10;  // the force

 protected:
  void Update() override;
};

// Scenery that hides while it stands between the camera and its player. Wants a trigger beside it.
class ManualOcclusion : public core::Behaviour {
 protected:
  void Awake() override;

 private:
  void ShowChildren(bool shown);
};

class MaterialScroller : public core::Behaviour {
 public:
  CLONEABLE(MaterialScroller)
  std::shared_ptr<render::Material> material;
  std::string materialTexture = "_MainTex";
  core::Vector2 scrollSpeed;  // a second

 protected:
  void Update() override;
};

// Lets events and animations write one property of the material beside it, which becomes its own.
class SetMaterialParam : public core::Behaviour {
 public:
  CLONEABLE(SetMaterialParam)
  std::string paramName;

  void SetInt(int32_t value) { Own().SetInt(paramName, value); }
  void SetFloat(float value) { Own().SetFloat(paramName, value); }
  void SetColor(core::Color value) { Own().SetColor(paramName, value); }
  void SetVector(core::Vector4 value) { Own().SetVector(paramName, value); }
  void SetMatrix(const core::Matrix4x4& value) { Own().SetMatrix(paramName, value); }
  void SetTexture(std::shared_ptr<render::Texture> value) { Own().SetTexture(paramName, std::move(value)); }
  void SetOffset(core::Vector2 value) { Own().SetTextureOffset(paramName, value); }
  void SetScale(core::Vector2 value) { Own().SetTextureScale(paramName, value); }
  void SetColorArray(std::span<const core::Color> values);
  void SetFloatArray(std::span<const float> values) { Own().SetFloats(paramName, values); }
  void SetVectorArray(std::span<const core::Vector4> values) { Own().SetVectors(paramName, values); }
  void SetOverrideTag(std::string value) { Own().overrideTags[paramName] = std::move(value); }

 protected:
  void Awake() override;

 private:
  render::Material& Own() const { return myRenderer->OwnMaterial(); }

  core::Ref<render::Renderer> myRenderer;
};

// Exchanges what an arena is made of while it stands. Who does so knows nothing but its parts' keys: the names of the
// objects below this one.
class SkinMaterialOverrideEventListener : public core::Behaviour {
 public:
  using Materials = std::vector<std::pair<std::string, std::shared_ptr<render::Material>>>;

  static void Raise(Materials materials);  // of a key the first counts; what has none keeps its own

 protected:
  void Awake() override;

 private:
  void Exchange(Materials materials);
};

// Shows the one of its objects that is made for the chosen graphics quality.
class QualityLOD : public core::Behaviour {
 public:
  core::Ref<core::SceneObject> low, mid, high;

 protected:
  void OnEnable() override;
  void OnDisable() override { _changes = {}; }

 private:
  void Refresh();

  core::Connection _changes;
};

// Turns about an axis of its own.
class SimpleRotator : public core::Behaviour {
 public:
  CLONEABLE(SimpleRotator)
  core::Vector3 axis = core::Vector3::Up;
  float rotationSpeed = 90;  // degrees a second
  void Stop();               // back to where it stood; it doesn't start again

 protected:
  void Start() override;
  void Update() override;

 private:
  bool _running = false;
  core::Quaternion _originalRotation;
};

}  // namespace presentation
