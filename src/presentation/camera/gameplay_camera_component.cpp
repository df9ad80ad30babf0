/*
 * Passes the match's reads and writes of the camera's mode, look-at point and follow point
 * straight on to the presentation's camera. It keeps no copy, so Interface must be set before any
 * of these calls.
 */
#include "match/model/components/gameplay_camera_component.h"

#include "presentation/camera/i_gameplay_camera.h"

namespace match {

core::Vector3 GameplayCameraComponent::LookAt() const { return Interface->LookAt(); }
void GameplayCameraComponent::SetLookAt(core::Vector3 point) { Interface->SetLookAt(point); }
core::Vector3 GameplayCameraComponent::Follow() const { return Interface->Follow(); }
void GameplayCameraComponent::SetFollow(core::Vector3 point) { Interface->SetFollow(point); }
CameraMode GameplayCameraComponent::Mode() const { return Interface->Mode(); }
void GameplayCameraComponent::SetMode(CameraMode mode) { Interface->SetMode(mode); }

}  // namespace match
