/*
 * Runs the server systems that turn approved inputs, the ball and resync requests into packets,
 * and checks who receives what. The relay keeps sent packets in order, and TakeSent empties that
 * list into text such as "1:2030 ", the recipient followed by the packet's type. Player snapshots
 * show up as 2030, ball snapshots as 2020 and the game state as 2035. A test that reads packet
 * bodies must do so, or copy the list, before it calls TakeSent.
 */
#include "match/model/components/forfeit_input_component.h"
#include "match/model/components/game_state_remote_state_component.h"
#include "match/model/components/last_ball_synchronization_component.h"
#include "match/model/components/move_input_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/components/received_input_server_timestamp_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/throw_input_component.h"
#include "match/model/remote_state_context.h"
#include "match/netcode/server/netcode_match.h"
#include "match/serializer/entity_network_serializer.h"

using namespace match;
using namespace match::testing;

namespace {

struct Broadcast : NetcodeMatch {
  Broadcast()
      : NetcodeMatch({"SpectatorJoinSystem", "BallStateWatcherSystem", "InputAckSystem", "ResyncSystems",
                      "ServerSerializerSystems", "StateCleanupSystem"}) {}

  // The flag is set here and the caller adds the input itself, which gives the entity the look of
  // one that the simulation has already accepted.
  InputEntity& Approved() {
    InputEntity& input = contexts.input.CreateEntity();
    input.isApproved(true);
    return input;
  }
  // Reads the next snapshot as a client does.
  RemoteStateEntity& Read(INetworkReader& reader) {
    RemoteStateEntity& state = contexts.remoteState.CreateEntity();
    EntityNetworkSerializer::Deserialize(state, reader, *config->WorldConstants);
    // Bytes left over would mean that the writer and this reader disagree about the layout.
    EXPECT_TRUE(reader.EndOfData());
    return state;
  }
};

}  // namespace

TEST(StateBroadcast, TellsEveryoneOnceWhatBecameOfAPlayersInputs) {
  Broadcast match;
  match.relay->OnSpectatorJoin.Raise(3);
  match.Approved().AddPreStrokeInput({45, 1, {1, {}, {}, 1, {}, 1, 1, 1, 1, 1}});
  match.Approved().AddPreMoveInput({45, 1, {}});
  match.Step();
  ByteReader reader(match.relay->Sent.at(0).second.Body());
  // A player packet opens with the wipeout flag. It has to be taken off before Read, or the fields
  // behind it would be read from the wrong place.
  EXPECT_FALSE(reader.ReadBoolean());
  EXPECT_EQ(match.Read(reader).player().Id, 1);
  // Two inputs of player 1 in one step still make one packet per recipient, and spectator 3 gets
  // the same as the players.
  EXPECT_EQ(match.relay->TakeSent(), "1:2030 2:2030 3:2030 ");
  EXPECT_EQ(match.one.receivedInputServerTimestamp().ServerTick, 50);
  EXPECT_EQ(match.two.receivedInputServerTimestamp().ServerTick, 0);

  match.relay->OnSpectatorLeft.Raise(3);
  // Leaving a second time must do no harm.
  match.relay->OnSpectatorLeft.Raise(3);
  match.Approved().AddPreForfeitInput({46, 2});
  match.Step();
  EXPECT_EQ(match.relay->TakeSent(), "1:2030 2:2030 ");
}

TEST(StateBroadcast, SendsTheBallWithTossesAndToWhoeverOwnsItWithReceptions) {
  Broadcast match;
  match.Approved().AddPreThrowInput({45, 1});
  match.Step();
  EXPECT_EQ(match.relay->TakeSent(), "1:2020 2:2020 1:2030 2:2030 ");
  // The ball belongs to player 2 while player 1 reports the reception, so the single 2020 packet
  // goes to the owner and not to the sender of the input.
  match.ball.ReplaceOwner(2);
  match.Approved().AddPreReceiveBallInput({45, 1, 1});
  match.Step();
  EXPECT_EQ(match.relay->TakeSent(), "2:2020 1:2030 2:2030 ");
  // The stamp is 40, neither the input's tick 45 nor the server's 50.
  EXPECT_EQ(match.one.lastBallSynchronization().Tick, 40);
}

TEST(StateBroadcast, AnswersARejectedInputToItsPlayerAlone) {
  Broadcast match;
  match.Approved().AddPreIdentityInput(45, 2);
  match.Step();
  EXPECT_EQ(match.relay->TakeSent(), "2:2030 ");
  // The answer is used up by the first step, so a second one sends nothing.
  match.Step();
  EXPECT_EQ(match.relay->TakeSent(), "");
}

TEST(StateBroadcast, AWipeoutThatSomebodyAskedForIsNeverLost) {
  Broadcast match;
  RemoteStateEntity& request = match.contexts.remoteState.CreateEntity();
  request.AddResyncRecipient(1);
  request.AddResyncPlayer(2);
  request.isWipeout(true);
  // Player 2's own move calls for the same snapshot that participant 1 has requested. The two
  // reasons merge into one packet per recipient, and the wipeout flag must survive that for
  // participant 1 without reaching participant 2.
  match.Approved().AddPreMoveInput({45, 2, {}});
  match.Run();
  for (const auto& [recipient, packet] : match.relay->Sent)
    EXPECT_EQ(ByteReader(packet.Body()).ReadBoolean(), recipient == 1);
  EXPECT_EQ(match.relay->TakeSent(), "1:2030 2:2030 ");
}

TEST(StateBroadcast, EveryContactShowsTheBallAsItWasAtThatTick) {
  Broadcast match;
  SystemRegistry registry;
  RegisterNetcodeSystems(registry);
  MatchBuild build{.Contexts = match.contexts};
  // A second watcher on the same contexts can run twice before the match steps, which imitates two
  // simulated ticks without sending anything in between.
  const auto watcher = registry.MakeFeature("", std::array<SystemId, 1>{"BallStateWatcherSystem"}, build);
  GameEntity& contact = match.contexts.game.CreateEntity();
  contact.AddStrokeCollision(1, 1, 1);
  for (const int32_t owner : {1, 2}) {  // two ticks simulated in one step
    match.ball.ReplaceOwner(owner);
    watcher->Execute();
  }
  // With the contact gone, the watcher inside Step has no reason for a third snapshot. Owner 7
  // would turn up in the packets if the ball were read when sending instead of at the contact.
  contact.Destroy();
  match.ball.ReplaceOwner(7);
  match.Step();
  const auto sent = match.relay->Sent;
  EXPECT_EQ(match.relay->TakeSent(), "1:2020 2:2020 1:2020 2:2020 ");
  for (const size_t i : {0, 1, 2, 3}) {
    ByteReader reader(sent.at(i).second.Body());
    // Two ticks for two recipients make four packets, so the first two show owner 1 and the last
    // two owner 2.
    EXPECT_EQ(match.Read(reader).owner().Id, i < 2 ? 1 : 2);
  }
  // Serialized once for all recipients.
  EXPECT_EQ(sent.at(0).second.Bytes().data(), sent.at(1).second.Bytes().data());
}

TEST(StateBroadcast, EmojisCanBeSentToAllButTheirSender) {
  NetcodeMatch match({"EmojiSerializerSystem"});
  match.contexts.input.CreateEntity().AddEmojiInput(45, 2, "smile");
  match.Step();
  match.Step();
  // Player 2 sent the emoji and gets no copy, and the second step doesn't send it again.
  ASSERT_EQ(match.relay->Sent.size(), 1u);
  ByteReader reader(match.relay->Sent.at(0).second.Body());
  EXPECT_EQ(reader.ReadMessage<EmojiInputComponent>().EmojiId, "smile");
  EXPECT_EQ(match.relay->TakeSent(), "1:3500 ");
}

TEST(StateBroadcast, AParticipantWhoJoinsLateGetsTheWholeState) {
  Broadcast match;
  match.relay->OnResync.Raise(3);
  // Both player snapshots go out while the event is raised, before any step. The game state
  // follows with the next step.
  ASSERT_EQ(match.relay->Sent.size(), 2u);
  for (const auto& [recipient, packet] : match.relay->Sent)
    EXPECT_TRUE(ByteReader(packet.Body()).ReadBoolean());
  EXPECT_EQ(match.relay->TakeSent(), "3:2030 3:2030 ");
  match.Step();
  ByteReader reader(match.relay->Sent.at(0).second.Body());
  EXPECT_EQ(reader.ReadMessage<GameStateRemoteStateComponent>().Rally, 4);
  EXPECT_EQ(match.relay->TakeSent(), "3:2035 ");

  RemoteStateEntity& request = match.contexts.remoteState.CreateEntity();
  request.isResyncGameState(true);
  request.AddResyncRecipient(2);
  match.Step();
  EXPECT_EQ(match.relay->TakeSent(), "2:2035 ");
  // Requests are removed once they are served, otherwise they would be answered again in later
  // steps.
  EXPECT_EQ(match.contexts.remoteState.Count(), 0u);
}
