/*
 * Turns approved inputs into requests that say whose state goes to which recipient. Execute goes
 * through the approved inputs by kind, then through identity and resync inputs. The Broadcast
 * methods spread a change over players and spectators, and the Schedule methods create the request
 * entities. Those entities, kept in the remote state context, are also the memory of what is
 * scheduled: each Schedule method looks there first for a request with the same recipient and
 * subject, so repeated calls add no second one.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/pre_identity_input_component.h"
#include "match/model/components/pre_resync_input_component.h"
#include "match/model/components/resync_ball_component.h"
#include "match/model/components/resync_boosters_component.h"
#include "match/model/components/resync_player_component.h"
#include "match/model/components/spectator_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_kinds.h"
#include "match/model/remote_state_context.h"
#include "match/simulation/server/approved_inputs.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Requests the states that tell clients what became of the approved inputs. In each step, a recipient gets at
// most one state of each player and ball.
class InputAckSystem : public ecs::IExecuteSystem {
 public:
  // The lambda narrows each kind of input to its approved ones, so the loops in Execute don't
  // check for approval again.
  explicit InputAckSystem(Contexts& contexts)
      : _contexts(contexts),
        _inputs(GroupsOfPreInputs([&](auto preInput) { return ApprovedInputs(contexts, preInput); })),
        _identities(ApprovedInputs(contexts, InputMatcher::PreIdentityInput)),
        _resyncs(ApprovedInputs(contexts, InputMatcher::PreResyncInput)),
        _players(contexts.game.GetGroup(GameMatcher::Player)),
        _spectators(contexts.game.GetGroup(GameMatcher::Spectator)),
        _balls(contexts.game.GetGroup(GameMatcher::Ball)),
        _boosters(contexts.game.GetGroup(GameMatcher::Boosters)) {}

  void Execute() override {
    using enum InputMessageType;
    // The lambda runs once per listed kind, so a return inside it ends the work for that kind
    // only.
    ForEachInputKind<BoosterActivationInput, EmojiInput, ForfeitInput, StrokeInput, NoStrokeInput, ThrowInput,
                     MoveInput, ReceiveBallInput, TimeToOpponentStrikeInput>([&](auto kind) {
      const ecs::Group<InputEntity>& approved = _inputs[static_cast<size_t>(kind.Type)];
      for (const InputEntity& input : approved) {
        const int32_t owner = PreInputIn(input, kind).OwnerId;
        BroadcastPlayerStateChange(owner, input.isWipeout());
        Stamp(owner);
      }
      // What follows is done once per kind, however many of its inputs were approved: two throws
      // in a step still lead to one broadcast of the balls. Without this check, a step with no
      // throw would broadcast them too.
      if (approved.IsEmpty()) return;
      if (kind.Type == BoosterActivationInput) BroadcastBoosterStateChange();
      if (kind.Type == ThrowInput) BroadcastBallStateChange();
      if (kind.Type == ReceiveBallInput) AcknowledgeReceivedBalls(approved);
    });

    // An identity input concerns nobody but its owner, so no one else gets a request. If a
    // broadcast above has already made one for the owner's own state, it is kept, and passing
    // false doesn't clear its wipeout mark.
    for (const InputEntity& input : _identities) {
      const int32_t owner = input.preIdentityInput().OwnerId;
      SchedulePlayerStateChange(owner, owner, false);
      Stamp(owner);
    }
    // A resync input only leaves a stamp here; no state is requested for it.
    for (const InputEntity& input : _resyncs) Stamp(input.preResyncInput().OwnerId);
  }

 private:
  void AcknowledgeReceivedBalls(const ecs::Group<InputEntity>& approved) {
    SendBallStateChangeToOwner();
    // Records the tick of the receiver's own clock, unlike Stamp, which uses the global one.
    for (const InputEntity& input : approved)
      for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(input.preReceiveBallInput().OwnerId))
        player.ReplaceLastBallSynchronization(player.clock().Tick);
  }

  // Notes on the player the global tick at which their input was handled. Several inputs in one
  // step write the same value, so their order doesn't matter. The global clock entity must exist.
  void Stamp(int32_t playerId) {
    const int32_t globalTick = _contexts.game.globalClockEntity()->clock().Tick;
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(playerId))
      player.ReplaceReceivedInputServerTimestamp(globalTick);
  }

  // The player whose state it is also counts as a recipient. With players 1 and 2 and spectator 9,
  // an input from 1 leads to requests for 1's state to 1, 2 and 9.
  void BroadcastPlayerStateChange(int32_t playerId, bool wipeout) {
    for (const GameEntity& player : _players)
      SchedulePlayerStateChange(playerId, player.player().Id, wipeout);
    // Spectators get the state without the wipeout mark, even if the input carries it.
    for (const GameEntity& spectator : _spectators)
      SchedulePlayerStateChange(playerId, spectator.spectator().Id, false);
  }

  void BroadcastBallStateChange() {
    for (const GameEntity& ball : _balls)
      ForEachRecipient([&](int32_t recipient) { ScheduleBallStateChange(ball, recipient); });
  }

  void BroadcastBoosterStateChange() {
    for (const GameEntity& holder : _boosters)
      ForEachRecipient([&](int32_t recipient) { ScheduleBoosterStateChange(holder, recipient); });
  }

  void SendBallStateChangeToOwner() {
    for (const GameEntity& ball : _balls)
      // The ball has no owner if a new rally has just begun.
      if (ball.hasOwner()) ScheduleBallStateChange(ball, ball.owner().Id);
  }

  void SchedulePlayerStateChange(int32_t playerId, int32_t recipientId, bool wipeout) {
    bool isScheduled = false;
    for (RemoteStateEntity& request : _contexts.remoteState.GetEntitiesWithResyncRecipient(recipientId)) {
      if (!request.hasResyncPlayer() || request.resyncPlayer().Id != playerId) continue;
      // The mark is only raised here, not cleared: calls with false, true and false for the same
      // pair leave one request, marked as a wipeout.
      if (wipeout) request.isWipeout(true);  // a single request for a wipeout is enough
      isScheduled = true;
    }
    // The new request is created after the loop, so the recipient's set of requests doesn't change
    // while it is being walked.
    if (isScheduled) return;
    RemoteStateEntity& request = _contexts.remoteState.CreateEntity();
    request.isWipeout(wipeout);
    request.AddResyncPlayer(playerId);
    request.AddResyncRecipient(recipientId);
  }

  void ScheduleBallStateChange(const GameEntity& ball, int32_t recipientId) {
    const int32_t id = ball.ball().Id;
    // A request from BallStateWatcherSystem, which already holds the written state, matches here
    // as well and stands in for this one.
    for (const RemoteStateEntity& request : _contexts.remoteState.GetEntitiesWithResyncRecipient(recipientId))
      if (request.hasResyncBall() && request.resyncBall().Id == id) return;
    RemoteStateEntity& request = _contexts.remoteState.CreateEntity();
    request.AddResyncBall(id);
    request.AddResyncRecipient(recipientId);
  }

  void ScheduleBoosterStateChange(const GameEntity& holder, int32_t recipientId) {
    const BoostersComponent& boosters = holder.boosters();
    for (const RemoteStateEntity& request : _contexts.remoteState.GetEntitiesWithResyncRecipient(recipientId))
      if (request.hasResyncBoosters() && request.resyncBoosters().OwnerId == boosters.OwnerId) return;
    RemoteStateEntity& request = _contexts.remoteState.CreateEntity();
    // The booster ids are read from the holder now. A later call that finds this request returns
    // early and doesn't refresh them.
    request.AddResyncBoosters(boosters.GetPlayerBoosterIDs(), boosters.OwnerId);
    request.AddResyncRecipient(recipientId);
  }

  template <class Action>
  void ForEachRecipient(const Action& action) const {
    for (const GameEntity& player : _players) action(player.player().Id);
    for (const GameEntity& spectator : _spectators) action(spectator.spectator().Id);
  }

  Contexts& _contexts;
  // The position in the vector is the numeric value of the message type, so the groups must be
  // built in the order of that enum.
  const std::vector<ecs::Group<InputEntity>> _inputs;  // approved, by InputMessageType
  const ecs::Group<InputEntity> _identities, _resyncs;
  const ecs::Group<GameEntity> _players, _spectators, _balls, _boosters;
};

}  // namespace

void RegisterInputAckSystem(SystemRegistry& registry) { AddSystem<InputAckSystem>(registry); }

}  // namespace match
