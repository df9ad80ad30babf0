#pragma once

#include "metagame/online_player.h"

namespace metagame {

// Sends a request whose answer gets lost, and returns how it ends. The back end has already handled it when
// the connection breaks, and must not handle the repetition as well.
template <class T>
core::Task<T> LoseAnswer(OnlinePlayer& player, const std::string& route,
                         const std::function<core::Task<T>()>& ask) {
  const auto wait = [](const std::function<bool()>& holds) {
    EXPECT_TRUE(core::testing::Until(holds, [] { core::Frame::Step(0.01); }));
  };
  const auto controls = core::Folders::Data() / "backend/controls.json";
  const json::Value before = player.account->data;
  core::ReplaceFile(controls, R"({"answers": {")" + route + R"(": {"silent": true}}})");
  const core::Task<T> asking = ask();
  wait([&] { return player.account->data != before; });
  core::ReplaceFile(controls, "{}");
  player.client->ForceDisconnect();
  wait([&] { return player.client->IsInitialized(); });
  player.client->Reconnect();
  wait([&] { return player.client->IsConnected(); });
  const auto login = player.queue->RequestOffQueueAsync("metagame.playerHandler.authenticate",
                                                        json::Object({{"accessToken", player.accessToken}}));
  wait([&] { return login.IsEnded(); });
  const json::Value once = player.account->data;
  player.lanes->ResumeRequests();
  wait([&] { return asking.IsEnded(); });
  EXPECT_TRUE(player.account->data == once) << route << " has counted twice";
  return asking;
}

}  // namespace metagame
