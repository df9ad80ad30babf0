#include "match/netcode/state_cleanup_system.h"

#include "match/model/contexts.h"
#include "match/model/remote_state_context.h"
#include "match/model/remote_state_matcher.h"

namespace match {

StateCleanupSystem::StateCleanupSystem(Contexts& contexts)
    : _done(contexts.remoteState.GetGroup(
          RemoteStateMatcher::AnyOf(RemoteStateMatcher::Processed, RemoteStateMatcher::ResyncRecipient))) {}

void StateCleanupSystem::Execute() {
  for (RemoteStateEntity& state : _done) state.Destroy();
}

}  // namespace match
