#include "ui/screens/match/enter_match.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "match/assembly/data/match_token.h"
#include "match/netcode/client/fake_game_client.h"
#include "match/netcode/messages/equipped_messages.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

using match::GameplayMsg;

struct EnterMatchTest : core::EngineTest {};

// Anybody nearby can read the network's packets.
TEST_F(EnterMatchTest, PacketsDontRevealTheLogin) {
  const std::shared_ptr<ClientServices> services = SampleServices();
  const metagame::Player& player = services->Caches->PlayerCache->GetPlayer();
  const auto transport = std::make_shared<match::testing::FakeGameClient>();
  metagame::FoundMatch found;
  found.Data.Match.MatchId = "m";
  found.Data.Match.TourId = "Tour1";
  found.Data.Match.P1.PlayerId = player.PublicId();
  found.Data.Match.P2.PlayerId = "bob";
  found.Client =
      core::Make<match::GameplayClient>(match::ConnectionInfo{"host", 1, "region", "m"}, transport);
  const auto entering = EnterMatch(services, found);
  transport->Accept();
  match::PrepareMatchMessage prepared;
  prepared.GameIds = {{player.PublicId(), 1}, {"bob", 2}};
  const auto prepare = [&] { transport->Receive({GameplayMsg::PrepareMatch, prepared}); };
  prepare();
  transport->Lose();  // before both players have chosen their strings
  transport->Accept();
  prepare();
  match::EquippedMessage equipped;
  equipped.PlayerItemIds = equipped.PlayerPackIds = {{1, ""}, {2, ""}};
  transport->Receive({GameplayMsg::Equipped, equipped});
  EXPECT_TRUE(entering.HasSucceeded());

  std::string sent;
  for (const match::Packet& packet : transport->sent) {
    sent += std::string(core::Name(packet.Code())) + " ";
    const std::string_view body(reinterpret_cast<const char*>(packet.Body().data()), packet.Body().size());
    EXPECT_EQ(body.find(player.AccessToken()), std::string_view::npos) << core::Name(packet.Code());
  }
  match::ByteReader join(transport->sent.at(0).Body());
  EXPECT_EQ(join.ReadMessage<match::JoinMatchMessage>().AccessToken,
            match::MatchToken(player.AccessToken(), "m"));
  EXPECT_EQ(sent, "JoinMatch PreparingMatch Equipped JoinMatch PreparingMatch Equipped ");
}

TEST_F(EnterMatchTest, MatchesOnTheDeviceGiveFiveSecondsToChoose) {
  const std::shared_ptr<ClientServices> services = SampleServices();
  metagame::FoundMatch found;
  found.Data.Match.TourId = "Tour1";
  found.Data.Match.P1.PlayerId = services->Caches->PlayerCache->PublicId();
  found.Data.Match.P2.PlayerId = "bob";
  found.Data.Match.LocalMatchOnly = true;
  int32_t seconds = 0;
  const auto entering = EnterMatch(
      services, found,
      [&](const match::ClientMatch::Settings& match) {
        seconds = match.Match.Delay;
        return core::CompletionSource<std::string>().GetTask();  // the choice is cancelled
      },
      /*hasOffer=*/true);
  EXPECT_EQ(seconds, 5);
  EXPECT_TRUE(entering.IsCancelled());
}

}  // namespace
}  // namespace ui
