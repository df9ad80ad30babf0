/*
 * Offers a gameplay camera's look-at point, follow point and mode, and keeps a flag for relaxed
 * tracking beside the reference to its interface. The interface is only forward-declared, so this
 * header needs nothing from the presentation layer.
 */
#pragma once

#include "engine/core/ref.h"
#include "engine/core/vector.h"
#include "match/model/camera_mode.h"

namespace presentation {
class IGameplayCamera;
}

namespace match {

struct GameplayCameraComponent {
  bool RelaxingTracking = false;
  core::Ref<presentation::IGameplayCamera> Interface;

  core::Vector3 LookAt() const;
  void SetLookAt(core::Vector3 point);
  core::Vector3 Follow() const;
  void SetFollow(core::Vector3 point);
  CameraMode Mode() const;
  void SetMode(CameraMode mode);
};

}  // namespace match
