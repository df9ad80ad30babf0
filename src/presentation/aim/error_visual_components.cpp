/*
 * Forwards every call to the object behind Visual and keeps no state of its own, so a getter
 * reports what that object holds at the moment of the call. Visual is dereferenced without a
 * check, so it has to be set before any of these methods is used.
 */
#include "match/model/components/local_player_error_visual_component.h"
#include "match/model/components/remote_player_error_visual_component.h"
#include "presentation/aim/random_polar_net_visual.h"

namespace match {

using core::Vector3;

using Local = LocalPlayerErrorVisualComponent;
bool Local::Visible() const { return Visual->Visible(); }
void Local::SetVisible(bool visible) { Visual->SetVisible(visible); }
Vector3 Local::TargetPosition() const { return Visual->TargetPosition(); }
void Local::SetTargetPosition(Vector3 position) { Visual->SetTargetPosition(position); }
Vector3 Local::TargetDirection() const { return Visual->TargetDirection(); }
void Local::SetTargetDirection(Vector3 direction) { Visual->SetTargetDirection(direction); }
bool Local::TargetPositionVisible() const { return Visual->TargetPositionVisible(); }
void Local::SetTargetPositionVisible(bool visible) { Visual->SetTargetPositionVisible(visible); }
bool Local::NetVisible() const { return Visual->NetVisible(); }
void Local::SetNetVisible(bool visible) { Visual->SetNetVisible(visible); }

// For a remote player, visibility means the score circle alone: both methods go to the circle's
// own switch, not to a switch for the whole visual as in Local.
bool RemotePlayerErrorVisualComponent::Visible() const { return Visual->ShowScoreCircle(); }
void RemotePlayerErrorVisualComponent::SetVisible(bool visible) { Visual->SetShowScoreCircle(visible); }

}  // namespace match
