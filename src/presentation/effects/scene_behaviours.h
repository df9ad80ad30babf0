#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/quaternion.h"
#include "engine/core/vector.h"
#include "engine/render/renderer.h"

// Small behaviours from which objects in the scene are put together.

namespace presentation {

// Turns its object the way the camera looks, so that the object is seen from the front.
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

// Pulls its object's body towards a target, and faces the target.
class PhysicalFollowTarget : public core::Behaviour {
 public:
  CLONEABLE(PhysicalFollowTarget)
  core::Ref<core::Transform> target;
  float speed = 10;  // force added per 60th of a second; the next fixed step applies the sum

 protected:
  void Update() override;
};

// Hides the scenery below its object while something is in that object's trigger, so that the scenery doesn't
// block the view of the player.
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
  core::Vector2 scrollSpeed;  // texture offset per second

 protected:
  void Update() override;
};

// Lets events and animations write one property of its object's material, of which the object gets its own
// copy.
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

// Replaces materials of the arena on display. Each material comes with a key: the name of the part that gets
// it. The parts are the objects below this one.
class SkinMaterialOverrideEventListener : public core::Behaviour {
 public:
  using Materials = std::vector<std::pair<std::string, std::shared_ptr<render::Material>>>;

  // If a key occurs more than once, its first material counts. Parts without a key keep their materials.
  static void Raise(Materials materials);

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

// Turns its object about one of the object's own axes.
class SimpleRotator : public core::Behaviour {
 public:
  CLONEABLE(SimpleRotator)
  core::Vector3 axis = core::Vector3::Up;
  float rotationSpeed = 90;  // degrees a second
  void Stop();               // restores the original rotation for good

 protected:
  void Start() override;
  void Update() override;

 private:
  bool _running = false;
  core::Quaternion _originalRotation;
};

}  // namespace presentation
