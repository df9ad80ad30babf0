/*
 * Runs the platform's networking against a real HTTP server on the loopback address, and checks
 * retries, timeouts, headers, logging, telemetry and the reading of answers. A test sets the
 * server's answers, sends requests and then looks at what the server received and what the
 * recording logger and telemetry noted. The server answers on its own thread, while results reach
 * the test through the dispatch queue and frames, so a test that doesn't use RunUntilEnded must
 * drive both itself. Game time is stepped by hand where pauses matter.
 */
#include "platform/http/platform_networking.h"

#include "backend/http/httplib_server.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/engine_test.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/http/http_client.h"
#include "platform/api/recording_logger.h"
#include "platform/api/recording_telemetry.h"
#include "protos/create_account_response.pb.h"

// The type's name appears in the logged warning that AnswersAreReadAndMeasured expects, so a
// rename must be made there too.
struct Offer {
  int32_t price = 0;
};
FIELDS(Offer, {"price", &R::price})

namespace platform {
namespace {

struct PlatformNetworkingTest : core::EngineTest {
  // The server's answers to the requests in turn. The last one is repeated.
  struct Answer {
    int status = 200;
    std::string body = R"({"price":5})";
  };
  // Starts with one default answer, status 200 and a price of 5. It must never be empty, as the
  // index of the last answer is worked out as size minus one. Change it between requests, because
  // the server's thread reads it.
  std::vector<Answer> answers{{}};
  std::vector<httplib::Request> received;
  std::mutex answering;  // while a test holds this, the server doesn't answer

  const std::shared_ptr<PlatformThreading> threading = std::make_shared<PlatformThreading>();
  std::shared_ptr<RecordingLogger> logger = std::make_shared<RecordingLogger>();
  RecordingTelemetry telemetry;
  PlatformNetworking networking{threading};

  PlatformNetworkingTest() {
    networking.SetLogger(logger);
    networking.SetTelemetry(telemetry);
    const auto answer = [this](const httplib::Request& request, httplib::Response& response) {
      const std::lock_guard lock(answering);
      // The index counts all requests since the test began, not since the answers were last set. A
      // list of one always applies, but after one earlier request a new list of three starts at
      // its second entry.
      const Answer& answer = answers[std::min(received.size(), answers.size() - 1)];
      received.push_back(request);
      response.status = answer.status;
      response.set_content(answer.body, "text/plain");
    };
    _server.Get(".*", answer).Post(".*", answer);
    _server.set_keep_alive_max_count(1);  // otherwise stopping would wait for open connections
    _server.set_tcp_nodelay(true);
    _port = _server.bind_to_any_port("127.0.0.1");
    // The port is already bound and known, so the thread has only to listen. The loop below holds
    // the constructor until the server runs, since a test may send at once.
    _thread = std::thread([this] { _server.listen_after_bind(); });
    while (!_server.is_running()) std::this_thread::yield();
  }
  ~PlatformNetworkingTest() override {
    // Stopping comes first: it ends the listening call, and without that the join would wait
    // forever.
    _server.stop();
    _thread.join();
  }

  // Other hosts must lead to the loopback address too, as names under localhost do. This lets one
  // server stand for many services.
  std::string Url(const std::string& host = "127.0.0.1") const {
    return "http://" + host + ":" + std::to_string(_port) + "/offer";
  }
  template <class T = Offer>
  PlatformNetworkResponse<T> Get(NetworkRequest request) {
    // An unset method becomes GET, so a test of an invalid method has to pass some other value
    // than Unknown.
    if (request.Method == HTTPMethod::Unknown) request.Method = HTTPMethod::Get;
    return core::RunUntilEnded(networking.SendRequestAsync<T>(std::move(request)));
  }

 private:
  httplib::Server _server;
  int _port = 0;
  std::thread _thread;
};

TEST_F(PlatformNetworkingTest, PausesBetweenAttemptsDouble) {
  struct Case {
    PlatformNetworkingOptions options;
    // The seconds from the start at which attempts begin, the first one included.
    std::vector<int> times;
  };
  // The expected pauses are the interval times 2, 4, 8 and so on. An interval of 3 gives pauses of
  // 6 and 12, hence 0, 6, 18. With a maximum of 5 the pauses are 2, 4, 5, 5. The number of
  // attempts includes the first, and a negative number still allows that one.
  const std::vector<Case> cases = {
      {{}, {0, 2, 6, 14, 30}},
      {{.MaxRetryIntervalInSeconds = 5}, {0, 2, 6, 11, 16}},
      {{.ExponentialBackoffRetryIntervalInSeconds = 3, .ExponentialBackoffMaxAttempts = 3}, {0, 6, 18}},
      {{.ExponentialBackoffMaxAttempts = -3}, {0}},
  };
  answers = {{503, "busy"}};
  for (const Case& each : cases) {
    const double start = core::Time::Now();
    // The loop below compares the number of lines with the number of attempts in this case, so
    // lines from the case before must go.
    logger->Lines->clear();
    std::vector<int> times;
    const auto listener = networking.OnRequest.Add([&](const NetworkRequest&) {
      times.push_back(static_cast<int>(std::lround(core::Time::Now() - start)));
    });
    std::vector<NetworkResponse> responses;
    networking.SendRequest<Offer>({.Method = HTTPMethod::Get, .Url = Url(), .Options = each.options},
                                  [&](const auto& response) { responses.push_back(response); });
    for (int second = 0; second < 40; ++second) {
      // Every attempt logs a line once its answer is handled. Game time must stand still until
      // then, or the time the real answer takes would be added to the pause and the rounded times
      // would shift.
      while (logger->Lines->size() < times.size()) {  // an answer is still on its way
        ASSERT_TRUE(core::DispatchQueue::WaitForPost(std::chrono::minutes(5)));
        core::DispatchQueue::Run();
      }
      // Four frames of a quarter second make one second of game time. Forty rounds reach past the
      // last attempt at 30, so a surplus attempt would show up as well.
      core::Frame::Step(0.25, 4);
    }
    EXPECT_EQ(times, each.times);
    // The callback hears of the last attempt alone, not of those that were retried.
    ASSERT_EQ(responses.size(), 1u);
    EXPECT_EQ(responses[0].StatusCode, 503);
    EXPECT_EQ(responses[0].Error->Message, "HTTP 503: busy");
  }
}

TEST_F(PlatformNetworkingTest, SomeFailuresAreFinal) {
  for (const int status : {302, 400, 404, 499}) {
    answers = {{status, "no"}};
    EXPECT_EQ(Get({.Url = Url()}).Error->Message, "HTTP " + std::to_string(status) + ": no");
  }
  // Four statuses led to four requests, so none of them was retried.
  EXPECT_EQ(received.size(), 4u);

  httplib::Server silent;  // accepts connections, but never reads
  const std::string url = "http://127.0.0.1:" + std::to_string(silent.bind_to_any_port("127.0.0.1"));
  int attempts = 0;
  const auto listener = networking.OnRequest.Add([&](const NetworkRequest&) { ++attempts; });
  const PlatformNetworkingOptions impatient{.RequestTimeoutInSeconds = 1};
  const auto response = Get({.Url = url, .Options = impatient});
  // Failures without an HTTP status put a NetworkError into the status code. Unlike a 503, a
  // timeout isn't tried again.
  EXPECT_EQ(response.StatusCode, static_cast<int32_t>(NetworkError::Timeout));
  EXPECT_EQ(response.Error->Message, "Request timeout");
  EXPECT_EQ(attempts, 1);
}

TEST_F(PlatformNetworkingTest, WhatCannotBeSentIsRefused) {
  const std::vector<std::pair<NetworkRequest, std::string>> cases = {
      {{.Method = HTTPMethod::Get, .Url = Url(), .Body = "x"}, "GET method does not allow payload"},
      {{.Method = HTTPMethod(9), .Url = Url()}, "Invalid HTTP method"},
      {{.Method = HTTPMethod::Get, .Url = "wallet/balance"}, "Invalid URL"},
      {{.Method = HTTPMethod::Get, .Url = "file:///etc/hostname"}, "Invalid URL"},
  };
  for (const auto& [request, message] : cases) {
    const auto response = Get(request);
    EXPECT_EQ(response.StatusCode, static_cast<int32_t>(NetworkError::InternalError));
    EXPECT_EQ(response.Error->Message, message);
  }
  // All four were refused before anything reached the server.
  EXPECT_TRUE(received.empty());
}

TEST_F(PlatformNetworkingTest, OnlyThePlatformLearnsWhoPlays) {
  Identification identification;
  identification.ProjectId = "courtfall";
  networking.Initialize(identification, {});
  networking.UpdatePlayer({.Id = "p1", .SecurityToken = "t1"});

  // Returns the token the server saw in the newest request, or an empty string if there was none.
  // With "always" set, the platform's headers go to a host that wouldn't get them otherwise.
  const auto tokenSentTo = [&](const std::string& host, bool always = false) {
    Get({.Url = Url(host), .Options = PlatformNetworkingOptions{.EnablePlatformHeaders = always}});
    return received.back().get_header_value("Orvane-Platform-Player-Token");
  };
  EXPECT_EQ(tokenSentTo("wallet.platform.localhost"), "t1");
  EXPECT_EQ(tokenSentTo("EU.Wallet.platform.localhost"), "t1");
  EXPECT_EQ(received.back().get_header_value("Orvane-Platform-Tenant-Id"), "courtfall:production");
  // A matching ending isn't enough: "evilwallet" lacks the dot that "EU.Wallet" has. In the last
  // entry the part before the @ is user information, and the host is plain localhost.
  for (const char* host : {"platform.localhost", "localhost", "evilwallet.platform.localhost",
                           "analytics.platform.localhost", "wallet.platform.localhost@localhost"})
    EXPECT_EQ(tokenSentTo(host), "") << host;
  EXPECT_EQ(tokenSentTo("localhost", true), "t1");
  // No logged line may contain the token, whichever host it was sent to.
  for (const std::string& line : *logger->Lines) EXPECT_EQ(line.find("t1"), line.npos) << line;
}

TEST_F(PlatformNetworkingTest, ARequestsOwnHeadersWinOnlyWhenTheyMayAtEachAttempt) {
  networking.UpdatePlayer({.Id = "p1", .SecurityToken = "t1"});
  NetworkRequest request{.Url = Url("authentication.platform.localhost"),
                         .Headers = {{"Orvane-Platform-Player-Id", "p2"}, {"Accept", "text/plain"}}};
  Get(request);
  // Without OverridePlatformHeaders the platform's player id wins and a warning is logged once.
  // Accept isn't a platform header, so the request's own value passes.
  EXPECT_EQ(received.back().get_header_value("Orvane-Platform-Player-Id"), "p1");
  EXPECT_EQ(received.back().get_header_value("Accept"), "text/plain");
  EXPECT_EQ(std::ranges::count(*logger->Lines,
                               "WARN [Networking] Platform default header "
                               "'Orvane-Platform-Player-Id' cannot be overwritten."),
            1);

  // One request was already received, so the first entry here is skipped: the next attempt gets
  // 500, and its retry gets 200.
  answers = {{}, {500}, {}};
  request.Options = PlatformNetworkingOptions{.ExponentialBackoffRetryIntervalInSeconds = 0,
                                              .OverridePlatformHeaders = true};
  request.Method = HTTPMethod::Get;
  const auto task = networking.SendRequestAsync<Offer>(request);
  // Both calls are needed: posted answers come through the queue, and the retry waits for a frame
  // even with an interval of 0.
  while (!task.IsEnded()) {
    core::DispatchQueue::WaitForPost(std::chrono::milliseconds(1));
    core::Frame::Step();
  }
  ASSERT_EQ(received.size(), 3u);
  for (size_t attempt : {1, 2}) {
    // The request's value must replace the platform's rather than join it, on the retry as well as
    // on the first attempt.
    EXPECT_EQ(received[attempt].get_header_value_count("Orvane-Platform-Player-Id"), 1u);
    EXPECT_EQ(received[attempt].get_header_value("Orvane-Platform-Player-Id"), "p2");
  }
}

TEST_F(PlatformNetworkingTest, ParametersArriveAsGivenAndSecretsStayOutOfTheLog) {
  Get({.Url = Url() + "?x=1",
       .QueryParameters = {{"name", "Zoë & co=?"}, {"id", "1"}, {"id", "2"}, {"accessToken", "t#1"}}});
  // The URL's own parameter stays, special characters survive the encoding, and the two values of
  // "id" arrive as one, joined by a comma and a space.
  const httplib::Params expected = {
      {"x", "1"}, {"name", "Zoë & co=?"}, {"id", "1, 2"}, {"accessToken", "t#1"}};
  EXPECT_EQ(received.back().params, expected);
  // In the logged URL the added parameters are sorted by name, which puts accessToken before id,
  // and the token's value is masked.
  EXPECT_TRUE(logger->LastFields.at("url").Text().starts_with(Url() + "?x=1&accessToken=***&id=1"));
}

TEST_F(PlatformNetworkingTest, AnswersAreReadAndMeasured) {
  const auto offer = Get({.Method = HTTPMethod::Post, .Url = Url(), .Body = "{}"});
  EXPECT_EQ(offer.Data.price, 5);
  EXPECT_FALSE(offer.Error);
  EXPECT_EQ(received.back().body, "{}");
  EXPECT_EQ(received.back().get_header_value("Content-Type"), "application/json; charset=UTF-8");
  EXPECT_EQ(Get<std::string>({.Url = Url()}).Data, R"({"price":5})");

  answers = {{200, "<html>"}};
  const auto unreadable = Get({.Url = Url()});
  // An unreadable body with status 200 isn't an Error. A caller who needs the data must look at
  // DeserializationException too.
  EXPECT_FALSE(unreadable.Error);
  EXPECT_TRUE(unreadable.DeserializationException);
  EXPECT_TRUE(
      logger->Lines->back().starts_with("WARN [Networking] Failed to deserialize response as Offer;"));

  answers = {{404, R"({"message":"no such offer"})"}};
  // From a platform host the message is taken out of the JSON. From other hosts the whole body is
  // quoted after the status.
  EXPECT_EQ(Get({.Url = Url("store.platform.localhost")}).Error->Message, "no such offer");
  EXPECT_EQ(Get({.Url = Url()}).Error->Message, R"(HTTP 404: {"message":"no such offer"})");

  Get({.Url = Url("telemetry.platform.localhost")});
  // The collector's own requests aren't measured, or they would cause ever more.
  ASSERT_EQ(telemetry.Entries.size(), 5u);
  // The fourth of the five measured requests is the one to the store, whose 404 gives the tags
  // below.
  EXPECT_EQ(telemetry.Entries[3].name, "orvane.platform.sdk.networking.request_duration_ms");
  const Tags expected = {{"method", "GET"},
                         {"service_host", "store.platform.localhost"},
                         {"status_code", "404"},
                         {"success", "False"}};
  EXPECT_EQ(telemetry.Entries[3].tags, expected);

  // Telemetry that fails must not cost the caller the answer.
  telemetry.IsBroken = true;
  answers = {{}};
  EXPECT_EQ(Get({.Url = Url()}).Data.price, 5);
}

TEST_F(PlatformNetworkingTest, AnswersMayBeMessagesOfASchema) {
  answers = {{200, R"({"id":"p1","securityToken":"t1","additionalPayload":"AQI=","time":"5"})"}};
  const auto account = Get<protos::CreateAccountResponse>({.Url = Url()});
  EXPECT_FALSE(account.DeserializationException);
  // The payload's base64 text "AQI=" stands for the bytes 1 and 2. The time is a 64-bit number,
  // which the JSON form of such messages writes as a string.
  EXPECT_EQ(account.Data.security_token() + account.Data.additional_payload(), "t1\x01\x02");
  EXPECT_EQ(account.Data.time(), 5);
  answers = {{200, R"({"id":"p1","friends":3})"}};
  EXPECT_TRUE(Get<protos::CreateAccountResponse>({.Url = Url()}).DeserializationException);
}

TEST_F(PlatformNetworkingTest, ATransportOfTheGamesOwnTakesAllRequests) {
  std::vector<http::Request> taken;
  // Fails in two ways before it succeeds: the first call throws, the second answers 503. Both must
  // lead to another attempt.
  networking.UseTransport([&](http::Request request) {
    taken.push_back(request);
    if (taken.size() == 1) throw core::Error("no line");
    http::Response response;
    response.status = taken.size() == 2 ? 503 : 200;
    response.body = R"({"price":7})";
    return core::Task<http::Response>::Completed(response);
  });
  const PlatformNetworkingOptions atOnce{.RequestTimeoutInSeconds = 9,
                                         .ExponentialBackoffRetryIntervalInSeconds = 0};
  const auto task = networking.SendRequestAsync<Offer>(
      {.Method = HTTPMethod::Post, .Url = Url(), .Body = "{}", .Options = atOnce});
  // With an interval of 0 three frames are enough for all three attempts. The transport's tasks
  // are already completed, so no queue needs to be waited for.
  core::Frame::Step(0.1, 3);
  ASSERT_TRUE(task.IsEnded());
  EXPECT_EQ(task.Get().Data.price, 7);
  ASSERT_EQ(taken.size(), 3u);
  EXPECT_EQ(taken[2].method + taken[2].body + std::to_string(taken[2].timeout), "POST{}9.000000");
  EXPECT_TRUE(received.empty());
  // Each attempt is measured, even the one that threw.
  EXPECT_EQ(telemetry.Entries.size(), 3u);
  // A null transport brings back the built-in one, so the server's price of 5 returns.
  networking.UseTransport(nullptr);
  EXPECT_EQ(Get({.Url = Url()}).Data.price, 5);
}

TEST_F(PlatformNetworkingTest, NativeLibrariesGetOneValueOfEachHeader) {
  struct Library final : IPlatformNetworkingBinding {
    std::string heard;
    void SetPlatformHeadersFromJSON(const std::string& headers) override {
      heard = headers;
      // Throws for empty headers, to show that a library's error ends up as a warning and not with
      // the caller.
      if (headers == "{}") throw core::Error("nothing");
    }
  };
  const auto library = std::make_shared<Library>();
  networking.SetBinding(library);
  networking.SetPlatformHeaders({{"A", "1"}, {"B", "2"}, {"A", "3"}});
  // The library hears the first value of a repeated header, while GetPlatformHeaders joins them: A
  // is "1" here and "1,3" below.
  EXPECT_EQ(library->heard, R"({"A":"1","B":"2"})");
  EXPECT_EQ(networking.GetPlatformHeaders(), (NameValues{{"A", "1,3"}, {"B", "2"}}));
  networking.SetPlatformHeaders({});
  EXPECT_EQ(logger->Lines->back(),
            "WARN [Networking] Platform headers () could not be set on native layers. Error: nothing");
}

TEST_F(PlatformNetworkingTest, MayBeCalledFromAnyThreadAndEndedAtAnyTime) {
  core::Task<PlatformNetworkResponse<Offer>> task;
  // Joined at once, so the task is fully assigned before this thread reads it.
  std::thread([&] {
    task = networking.SendRequestAsync<Offer>({.Method = HTTPMethod::Get, .Url = Url()});
  }).join();
  EXPECT_EQ(core::RunUntilEnded(task).Data.price, 5);

  auto brief = std::make_unique<PlatformNetworking>(threading);
  // Holds the answer back, so the request is surely unfinished when its sender is destroyed. It
  // must be released afterwards, or the server's thread would stay blocked and the fixture's join
  // would hang.
  std::unique_lock wait(answering);
  const auto dropped = brief->SendRequestAsync<Offer>({.Method = HTTPMethod::Get, .Url = Url()});
  brief.reset();
  wait.unlock();
  EXPECT_THROW(core::RunUntilEnded(dropped), core::Cancelled);

  brief = std::make_unique<PlatformNetworking>(threading);
  bool called = false;
  brief->SendRequest<Offer>({.Method = HTTPMethod::Get, .Url = Url()}, [&](const auto&) {
    // Destroys the sender inside its own callback, so nothing that runs after the callback may
    // touch the sender.
    brief.reset();
    called = true;
  });
  while (!called) {
    core::DispatchQueue::WaitForPost(std::chrono::seconds(10));
    core::DispatchQueue::Run();
  }
}

}  // namespace
}  // namespace platform
