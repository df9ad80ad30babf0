#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/quaternion.h"
#include "engine/core/vector.h"

// Small ones that things in the scene are put together from.

namespace render {
class Material;
}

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

// Shows the one of its objects that is made for the chosen graphics quality.
class QualityLOD : public core::Behaviour {
 public:
  core::Ref<core::SceneObject> low, mid, high;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Refresh();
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
