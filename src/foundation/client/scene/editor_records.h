#pragma once

#include "engine/core/curve.h"
#include "engine/core/scene_object.h"

// Settings that an arena's designers attach to its objects, for other code to read.
namespace foundation {

// How copies of templates are scattered over the ground.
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

// A component that a designer has chosen.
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

// How the mats beside a court light up during a team cup.
struct TollwinCupAnimData {
  core::Curve colorCurve, intensityCurve;
  bool useInvertedMaterials = false;
};

}  // namespace foundation
