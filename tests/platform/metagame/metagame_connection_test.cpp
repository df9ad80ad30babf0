/*
 * These tests connect a device's MetagameConnection to a real backend and watch the order of its
 * requests, its failures and its end. Immediate requests go out beside the queue, while queued
 * ones wait for the answer to the one before. Both wait until Connect has succeeded. Listeners are
 * told of requests, disconnections and failed attempts, and some of them reconnect or destroy the
 * connection while it is calling them. The tests expect each waiting task to end in such cases
 * instead of hanging.
 */
#include "platform/metagame/metagame_connection.h"

#include "metagame/online_platform.h"

namespace platform {

struct WhoIsThere {
  std::string publicId;
  // Starts at -1 so that a field missing from the answer can be told from the 0 that the server
  // sends.
  int32_t changeNameCount = -1;
};
struct WhoIsThereAnswer {
  WhoIsThere player;
};

}  // namespace platform

FIELDS(platform::WhoIsThere, {"publicId", &R::publicId}, {"changeNameCount", &R::changeNameCount})
FIELDS(platform::WhoIsThereAnswer, {"player", &R::player})

namespace platform {
namespace {

using metagame::OnlinePlatform;
using metagame::OnlinePlayer;

struct MetagameConnectionTest : metagame::OnlineTest {
  MetagameConnectionTest() { StartBackend(); }

  // The port is read now and kept by value, so the platform connects to the backend that is
  // running at this moment.
  OnlinePlatform::Choose Connecting(MetagameConnectionOptions options = {}) const {
    return [=, port = backend->Port()](auto& builder) {
      builder.WithMetagameConnection("127.0.0.1", port, "default", options);
    };
  }
  // Prescribes the backend's answer for one route. The file is replaced as a whole, so an answer
  // set earlier for another route no longer holds.
  static void Answer(const std::string& route, const char* code, const char* msg = "") {
    const json::Value answer = json::Object({{"code", code}, {"msg", msg}});
    core::ReplaceFile(core::Folders::Data() / "backend" / "controls.json",
                      json::Write(json::Object({{"answers", json::Object({{route, answer}})}})));
  }
  // Returns a pair of the request's metadata and its reply, which is why callers take `.second`.
  static auto Queue(MetagameConnection& metagame, const std::string& route,
                    QueuedRequestOptions options = {}) {
    return metagame.QueueRequest(
        route, [] { return json::Object(); }, options);
  }

  static constexpr const char* kGetPlayer = "metagame.playerHandler.getPlayer";
};

TEST_F(MetagameConnectionTest, WhatWaitedForTheConnectionGoesOneByOne) {
  const OnlinePlayer player(*backend);
  OnlinePlatform device(*backend, player, Connecting());
  MetagameConnection& metagame = *device->MetagameConnection;
  // Gets a small letter when a request is sent and the capital one when its answer is handled.
  std::string seen;
  const auto listening = metagame.OnRequest.Add([&](const std::string& route, const json::Value& parameters) {
    EXPECT_EQ(route, kGetPlayer);
    seen += json::ToText(parameters["name"]);
  });
  for (const char name : {'a', 'b', 'c'}) {
    // The name is captured by value because this function is called after the loop has moved on.
    const auto parameters = [name] { return json::Object({{"name", std::string(1, name)}}); };
    const auto [metadata, reply] = metagame.QueueRequest<WhoIsThereAnswer>(kGetPlayer, parameters);
    reply.Then([&, name](const core::Task<Result<WhoIsThereAnswer>>& task) {
      seen += static_cast<char>(std::toupper(name));
      ASSERT_TRUE(task.Get().IsSuccessful()) << task.Get().Exception()->what();
      EXPECT_EQ(task.Get().Value().player.publicId, player.id);
      EXPECT_EQ(task.Get().Value().player.changeNameCount, 0);
    });
  }
  // This request isn't queued. It reaches the listener too, but has no name and so adds nothing to
  // `seen`.
  const auto beside = metagame.Request<WhoIsThereAnswer>(kGetPlayer);
  ASSERT_TRUE(Until([&] { return device->Account->IsAuthenticated(); }));
  // Being authenticated isn't enough: nothing is sent until somebody asks for the connection.
  EXPECT_EQ(seen, "");

  const auto connected = Wait(metagame.Connect());
  ASSERT_TRUE(connected.IsSuccessful()) << connected.Exception()->what();
  // Three requests leave two letters each. The answer to a first sends b and then runs a's
  // callback, which gives "abA"; the answer to b adds "cB", and the last one adds "C".
  ASSERT_TRUE(Until([&] { return seen.size() == 6; }));
  EXPECT_EQ(seen, "abAcBC");  // each request is sent as soon as the one before is answered
  EXPECT_EQ(Wait(beside).Value().player.publicId, player.id);
}

TEST_F(MetagameConnectionTest, AFailureEndsTheQueueUnlessSomebodyElseHandlesIt) {
  const OnlinePlayer player(*backend);
  OnlinePlatform device(*backend, player, Connecting());
  MetagameConnection& metagame = *device->MetagameConnection;
  int disconnections = 0, failing = 0;
  // Counts how often the failing route is sent, since the comparison adds 1 for it and 0 for
  // others.
  const auto listening = metagame.OnRequest.Add(
      [&](const std::string& route, const json::Value&) { failing += route == "fails"; });
  const auto count = metagame.OnDisconnected.Add([&](const MetagameConnectionError*) { ++disconnections; });
  // Queues a request that fails with the given code and a good one right behind it, then returns
  // the reply to the good one. What becomes of that reply shows what the failure did to the queue.
  const auto fail = [&](QueuedRequestOptions options, const char* code, const char* msg) {
    Answer("fails", code, msg);
    EXPECT_TRUE(Wait(metagame.Connect()).IsSuccessful());
    const auto failed = Queue(metagame, "fails", options).second;
    auto next = Queue(metagame, kGetPlayer).second;
    const auto& result = Wait(failed);
    const auto* const error = dynamic_cast<const MetagameServerError*>(result.Exception().get());
    EXPECT_TRUE(error && error->Code == code) << code;
    return next;
  };

  // With ShouldHandleError off, the error goes only to the caller. The queue moves on and the
  // connection stays.
  EXPECT_TRUE(Wait(fail({.ShouldHandleError = false}, "DOZ-500", "broken")).IsSuccessful());
  EXPECT_EQ(disconnections, 0);

  // By default a code of 400 or more cancels what waits behind it and ends the connection.
  EXPECT_TRUE(fail({}, "DOZ-409", "").IsCancelled());
  EXPECT_TRUE(Until([&] { return disconnections == 1; }));

  // A code below 400 without a message doesn't empty the queue. The connection still ends, so both requests
  // are sent again over the next one.
  const auto waiting = fail({}, "DOZ-304", "");
  EXPECT_TRUE(Until([&] { return disconnections == 2; }));
  EXPECT_FALSE(waiting.IsEnded());
  // The route must answer well before the next connection, or the repeated request would fail
  // again and the good one behind it would go on waiting.
  Answer("fails", "DOZ-200");
  EXPECT_TRUE(Wait(metagame.Connect()).IsSuccessful());
  EXPECT_TRUE(Wait(waiting).IsSuccessful());
  // One each for DOZ-500 and DOZ-409 and two for DOZ-304 make 4.
  EXPECT_EQ(failing, 4);  // the last one was sent twice

  std::string heard;
  // With a handler set, the same error that would end the connection is handed over instead: the
  // next request succeeds and the disconnections stay at 2.
  metagame.QueueServerErrorHandler = [&](const auto& request, const MetagameServerError& error) {
    heard = request.Route + " " + error.Code + " " + error.what();
  };
  EXPECT_TRUE(Wait(fail({}, "DOZ-500", "broken")).IsSuccessful());
  EXPECT_EQ(heard, "fails DOZ-500 broken");
  EXPECT_EQ(disconnections, 2);
}

TEST_F(MetagameConnectionTest, ALostConnectionIsMadeAnew) {
  const OnlinePlayer player(*backend);
  OnlinePlatform device(*backend, player, Connecting());
  MetagameConnection& metagame = *device->MetagameConnection;
  std::string told;
  const auto lost = metagame.OnDisconnected.Add([&](const MetagameConnectionError*) { told += "lost "; }),
             again = metagame.OnReconnected.Add([&] { told += "again "; });
  ASSERT_TRUE(Wait(metagame.Connect()).IsSuccessful());
  // OnDisconnected and OnReconnected keep their listeners, as both still write to `told` further
  // down.
  metagame.ClearAllSubscriptions();
  metagame.Disconnect();
  ASSERT_TRUE(Wait(metagame.Connect()).IsSuccessful());

  const std::string tooLong(300'000, 'x');  // the server hangs up on clients that send so much
  // The request that was under way when the connection broke fails; it isn't repeated over the new
  // one.
  EXPECT_FALSE(Wait(metagame.Request("any", json::Object({{"text", tooLong}}))).IsSuccessful());
  ASSERT_TRUE(Until([&] { return !told.empty(); }));
  // Nobody called Connect after the loss, so this answer comes over the connection that was made
  // anew.
  EXPECT_EQ(Wait(metagame.Request<WhoIsThereAnswer>(kGetPlayer)).Value().player.publicId, player.id);
  metagame.Disconnect(true);
  // The plain Disconnect above and the hang-up add no "lost". The automatic reconnection adds
  // "again", and only Disconnect(true) adds "lost".
  EXPECT_TRUE(Until([&] { return !metagame.IsConnected() && told == "again lost "; })) << told;
}

TEST_F(MetagameConnectionTest, AListenerToFailuresMayReconnectOrDestroyTheConnection) {
  const OnlinePlayer player(*backend);
  constexpr int nobodys = 1;
  OnlinePlatform device(*backend, player, [](auto& builder) {
    builder.WithMetagameConnection("127.0.0.1", nobodys, "default");
  });
  int failures = 0;
  // Lives outside the listener, because this attempt outlasts the call that starts it and is
  // awaited at the end.
  core::Task<Result<>> again;
  // The first failure starts a new attempt from inside the callback and the second restarts the
  // device. The connection may not touch its own members after calling a listener that did this.
  const auto note = device->MetagameConnection->OnFailedToConnect.Add([&](const MetagameConnectionError&) {
    if (++failures == 1)
      again = device->MetagameConnection->Connect();
    else
      device.Restart();  // destroys the connection that is calling
  });
  EXPECT_FALSE(Wait(device->MetagameConnection->Connect()).IsSuccessful());
  // The second attempt must end although its connection is destroyed while reporting the failure.
  // The restarted device has no listener, so the count stays at 2.
  EXPECT_TRUE(Until([&] { return again.IsEnded(); }));
  EXPECT_EQ(failures, 2);
}

TEST_F(MetagameConnectionTest, AListenerToRequestsMayDestroyTheConnection) {
  const OnlinePlayer player(*backend);
  OnlinePlatform device(*backend, player, Connecting());
  for (const int last : {1, 2, 3}) {  // an immediate request, a queued one, and one sent after an answer
    // Taken anew in each round, because the restart of the round before destroyed the old
    // connection.
    MetagameConnection& metagame = *device->MetagameConnection;
    ASSERT_TRUE(Wait(metagame.Connect()).IsSuccessful());
    int requests = 0;
    const auto listening = metagame.OnRequest.Add([&](const std::string&, const json::Value&) {
      if (++requests == last) device.Restart();
    });
    std::vector<core::Task<>> replies{metagame.Request(kGetPlayer).WithoutValue()};
    // Stops at the request whose sending or queueing may destroy the connection, so `metagame`
    // isn't used after that. With `last` at 3, two requests are queued, and the second goes out
    // only when the first is answered.
    for (int i = 1; i < last; ++i) replies.push_back(Queue(metagame, kGetPlayer).second.WithoutValue());
    // The request that was being announced is cancelled and not left waiting.
    EXPECT_TRUE(Until([&] { return replies.back().IsCancelled(); })) << last;
  }
}

TEST(MetagameServerErrorTest, IsEqualWhateverTheOrderOfItsMetadata) {
  const auto error = [](json::Value metadata) {
    return MetagameServerError({"DOZ-1", "no", std::move(metadata)});
  };
  const auto known = error(json::Object({{"a", "1"}, {"b", "2"}}));
  EXPECT_EQ(known, error(json::Object({{"b", "2"}, {"a", "1"}})));
  EXPECT_NE(known, error(json::Object({{"a", "1"}, {"b", "3"}})));
  // The number of entries is the same but one key differs, so comparing sizes or values alone
  // wouldn't be enough.
  EXPECT_NE(known, error(json::Object({{"a", "1"}, {"c", "2"}})));
  EXPECT_NE(known, error(json::Object({{"a", "1"}})));
  EXPECT_NE(known, error({}));
  EXPECT_EQ(error({}), error({}));
}

TEST_F(MetagameConnectionTest, AnAttemptEndsThoughNobodyListensAndWithItsPlatform) {
  const OnlinePlayer player(*backend);
  OnlinePlatform device(*backend, player, Connecting());
  MetagameConnection& metagame = *device->MetagameConnection;
  ASSERT_TRUE(Until([&] { return device->Account->IsAuthenticated(); }));
  const auto unheard = metagame.Connect();
  // Clearing the subscriptions during an attempt must not cut off the attempt itself, or its task
  // would never end.
  metagame.ClearAllSubscriptions();
  EXPECT_TRUE(Wait(unheard).IsSuccessful());

  const auto waiting = metagame.Request(kGetPlayer);
  // Disposing the platform ends the waiting request and the connection. A later Connect then fails
  // instead of waiting forever.
  device->Dispose();
  EXPECT_TRUE(Until([&] { return waiting.IsEnded() && !metagame.IsConnected(); }));
  EXPECT_FALSE(Wait(metagame.Connect()).IsSuccessful());
}

TEST_F(MetagameConnectionTest, OnlyThePlayersTokenOpensTheAccount) {
  const OnlinePlayer player(*backend), thief(*backend);
  // Pairs the id of one player with the token of another, which is a valid token but not for this
  // account.
  OnlinePlatform device(*backend, player.id, thief.accessToken, Connecting());
  std::vector<std::string> failures;
  const auto note = device->MetagameConnection->OnFailedToConnect.Add(
      [&](const MetagameConnectionError& error) { failures.push_back(error.Code); });
  EXPECT_FALSE(Wait(device->MetagameConnection->Connect()).IsSuccessful());
  EXPECT_EQ(failures, std::vector<std::string>{"TBD"});

  net::TarrowClient client;  // a connection without a login
  client.Connect("127.0.0.1", backend->Port(),
                 json::Write(json::Object({{"accountID", player.id}, {"securityToken", thief.accessToken}})));
  // The bare client does get connected with the wrong token, so the refusal has to come with the
  // request.
  ASSERT_TRUE(Until([&] { return client.State() == net::TarrowClientState::Connected; }));
  std::string code;
  // Both callbacks write to `code`, so an accepted request would leave its answer there and fail
  // the comparison below.
  client.Request(
      kGetPlayer, "{}", -1, [&](const std::string& answer) { code = answer; },
      [&](const net::TarrowError& error) { code = error.Code; });
  EXPECT_TRUE(Until([&] { return !code.empty(); }));
  EXPECT_EQ(code, "DOZ-401");
}

}  // namespace
}  // namespace platform
