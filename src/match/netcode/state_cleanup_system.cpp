#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/contexts.h"
#include "match/model/remote_state_context.h"
#include "match/model/remote_state_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Destroys the states that a client has applied, and those that a server has sent.
class StateCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit StateCleanupSystem(Contexts& contexts)
      : _done(contexts.remoteState.GetGroup(
            RemoteStateMatcher::AnyOf(RemoteStateMatcher::Processed, RemoteStateMatcher::ResyncRecipient))) {}

  void Execute() override {
    for (RemoteStateEntity& state : _done) state.Destroy();
  }

 private:
  const ecs::Group<RemoteStateEntity> _done;
};

}  // namespace

void RegisterStateCleanupSystem(SystemRegistry& registry) { AddSystem<StateCleanupSystem>(registry); }

}  // namespace match
