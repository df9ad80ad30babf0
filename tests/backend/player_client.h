#pragma once

#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "engine/core/until.h"
#include "net/tarrow/tarrow_client.h"

namespace backend {

using core::testing::Until;

// How many seconds a request may take on a very busy machine. Until waits longer, so a lost one is reported.
constexpr int32_t kLongestAnswer = 240;

// A player with an account who remembers all messages about matches.
struct PlayerClient {
  explicit PlayerClient(uint16_t port) {
    client.Connect("127.0.0.1", port, "");
    EXPECT_TRUE(Until([&] { return client.State() == net::TarrowClientState::Connected; }));
    const json::Value account = Ask("metagame.playerHandler.create")["payload"];
    id = account["playerPublicID"].Text();
    accessToken = account["playerAccessToken"].Text();
    for (const char* route : {"matchFound", "rematchAccepted", "rematchCancelled", "friendMatchRequest"})
      client.OnRoute(
          std::string("metagame.matchmakingHandler.") + route,
          [this, route](const std::string& text) { heard.emplace_back(route, json::Parse(text)); });
  }
  json::Value Ask(const std::string& route, const json::Value& parameters = json::Object()) {
    std::optional<json::Value> answer;
    client.Request(
        route, json::Write(parameters), kLongestAnswer,
        [&](const std::string& text) { answer = json::Parse(text); },
        [&](const net::TarrowError& error) {
          ADD_FAILURE() << route << ": " << error.Code << " " << error.Msg;
          answer = json::Value();
        });
    EXPECT_TRUE(Until([&] { return answer.has_value(); })) << route;
    return answer.value_or(json::Value());
  }
  void Find() { Ask("metagame.matchmakingHandler.findMatch", json::Object({{"tour", "Tour1"}})); }
  json::Value Next() {  // returns the next message
    EXPECT_TRUE(Until([&] { return !heard.empty(); }));
    if (heard.empty()) return {};
    const json::Value message = heard.front().second;
    heard.erase(heard.begin());
    return message;
  }
  json::Value NextMatch() {  // skips messages other than found matches
    json::Value message = Next();
    while (message.IsObject() && !message.Contains("matchId")) message = Next();
    return message;
  }

  net::TarrowClient client;
  std::string id, accessToken;
  std::vector<std::pair<std::string, json::Value>> heard;
};

}  // namespace backend
