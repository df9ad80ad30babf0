#pragma once

#include "engine/core/ref.h"
#include "engine/core/scene_object.h"

namespace ui {

// What one run of an effect works on.
struct FxPayload {
  core::Ref<core::SceneObject> Binding;
  core::Ref<core::Transform> OriginTransform, TargetTransform;  // for movements between two places
  bool Revert = false;                                          // from the end to the start
  std::function<void(double)> onActionStartWithDelay;
};

// One run of an effect. It remembers what it must restore.
class IFxImplementation {
 public:
  virtual ~IFxImplementation() = default;
  virtual void SetInitialState(const FxPayload&) {}
  virtual void Prepare(const FxPayload&) {}  // called when the action starts
  virtual void ExecuteClip(const FxPayload&, double /*frameTime*/, double /*duration*/) {}
  virtual void Complete(const FxPayload& payload) { ExecuteClip(payload, payload.Revert ? 0 : 1, 1); }
  virtual void ResetState(const FxPayload&) {}
};

// An effect's settings, shared by all its runs. The base class's effect does nothing.
class FxEffect {
 public:
  virtual ~FxEffect() = default;
  virtual std::unique_ptr<IFxImplementation> GetImplementation() const {
    return std::make_unique<IFxImplementation>();
  }
};

}  // namespace ui
