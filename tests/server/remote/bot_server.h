/*
 * Lets tests run a match server step by step. The constructor connects a UDP server, a gameplay
 * server and a router that shares its configuration with the bot matches which Flood() starts.
 * Each Step() runs the fixed frame first, then the server, then the router. Frames and the fixed
 * time step are set through static calls, so two of these at the same time would disturb each
 * other.
 */
#pragma once

#include "engine/core/delay.h"
#include "engine/core/frame.h"
#include "engine/core/task.h"
#include "engine/core/time.h"
#include "match/assembly/factory/server_match.h"
#include "net/udp_server.h"
#include "protos/create_match_response.pb.h"
#include "server/host/gameplay_match_map_state.h"
#include "server/host/gameplay_match_router.h"
#include "server/host/gameplay_server.h"
#include "server/remote/bot_match_flooder.h"

namespace server {

// A complete match server in this process, but without a back end.
struct BotServer {
  explicit BotServer(std::shared_ptr<IGameplayMatchRemote> remote,
                     std::shared_ptr<IReplayUploader> replays = nullptr) {
    core::Frame::Reset();
    core::Time::SetFixedDelta(match::GameplayRemoteConfig().FixedDeltaTime);
    // The UDP server's delayed actions go through the engine's own delays.
    const auto runLater = [](std::function<void()> action, float seconds) {
      core::Delay(seconds).Then([action = std::move(action)](const core::Task<>&) { action(); });
    };
    udp = core::Make<net::UdpServer>(runLater);
    server = std::make_shared<GameplayServer>(udp, match::NetworkingConfig(), match::GameplayRemoteConfig());
    server->Initialize(0);
    router = core::Make<GameplayMatchRouter>(MatchEnvironment{server, std::move(remote), std::move(replays)},
                                             match::ServerMatchContent::Load("content"), configs,
                                             GameplayMatchRouter::Settings());
    // The events get a plain pointer, so mapState has to live as long as they can be raised. It is
    // declared before router and therefore destroyed after it.
    router->OnMatchCreated.Add<&GameplayMatchMapState::Start>(mapState.get());
    router->OnMatchDestroyed.Add<&GameplayMatchMapState::Finish>(mapState.get());
  }
  ~BotServer() {
    // The router is let go while the server and mapState still exist, and before the frames are
    // reset.
    router.reset();
    core::Frame::Reset();
  }

  // The number is a total and not an addition: with 3 matches running, Flood(2) starts none.
  void Flood(int32_t matches) {
    BotMatchFlooder(router, mapState, ServerMatchmakingDataFactory(configs), matches).StartFlooding();
  }
  void Step() {  // runs one step of every match
    core::Frame::StepFixed();
    server->Update();
    router->Update(core::Time::FixedDelta());
  }

  const metagame::MetagameConfigCollection configs = metagame::MetagameConfigCollection::Offline();
  const std::shared_ptr<GameplayMatchMapState> mapState = core::Make<GameplayMatchMapState>();
  std::shared_ptr<net::UdpServer> udp;
  std::shared_ptr<GameplayServer> server;
  std::shared_ptr<GameplayMatchRouter> router;
};

}  // namespace server
