#pragma once

#include "engine/core/curve.h"
#include "engine/core/scene_object.h"

// What whoever builds an arena sets on its objects, and others read.
namespace foundation {

// How copies of templates are strewn over a ground.
class RandomizeTemplates : public core::Behaviour {
 public:
  CLONEABLE(RandomizeTemplates)
  int32_t count = 100;
  core::Vector3 localRotation, localScale = core::Vector3::One;
  float scaleVariance = 0, normalOffset = 0;
  bool alignToNormal = false, randomRotationY = false;
  int32_t layerMask = 0, samples = 128;
  std::vector<core::Ref<core::SceneObject>> templates;
};

// A component that is chosen by hand.
template <class T>
struct ComponentReference {
  core::Ref<T> component;
  T* Component() const { return component.Get(); }
};

// A scene, by its name.
struct SceneField {
  std::string sceneName;
  const std::string& SceneName() const { return sceneName; }
};

// Named moments of a timeline.
struct SimpleNotificationMarker {
  std::string id;
};

// How the mats beside a court light up in a cup of teams.
struct TollwinCupAnimData {
  core::Curve colorCurve, intensityCurve;
  bool useInvertedMaterials = false;
};

}  // namespace foundation
