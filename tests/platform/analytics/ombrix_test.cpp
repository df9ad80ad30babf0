/*
 * Runs Ombrix against a local back end to show that events arrive once and in order, through kills
 * and failures on either side. Log puts numbered events into Ombrix, which keeps them in numbered
 * batch files in folder; an upload posts the batches, and the back end writes their events to
 * taken, where Arrived reads the ids back. The tests can therefore compare number ranges. Port and
 * folders belong to the fixture, so a test may replace the game or the back end and carry on with
 * what was kept.
 */
#include "platform/analytics/ombrix.h"

#include "backend/controls.h"
#include "backend/http/http_service.h"
#include "backend/http/web_client.h"
#include "backend/platform/platform_services.h"
#include "cluster/brokers.h"
#include "engine/core/application.h"
#include "engine/core/engine_test.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/until.h"
#include "foundation/modules/gdpr_helper.h"

namespace platform {
namespace {

using Names = std::vector<std::string>;

struct OmbrixTest : core::EngineTest {
  const uint16_t port = cluster::FreePort();
  const std::filesystem::path folder = core::Folders::Data() / "analytics",
                              taken = core::Folders::Data() / "backend" / "events.jsonl";
  const backend::Controls controls{core::Folders::Data() / "controls.json"};
  const backend::Clock clock{controls};
  // Null until StartService, so events can be logged with no back end there. It is declared after
  // controls and clock and therefore destroyed before them, while what its routes were given still
  // exists.
  std::unique_ptr<backend::HttpService> service;

  OmbrixTest() { core::Environment::Set("platform", {"platform.localhost", port}); }

  void StartService() {
    service = std::make_unique<backend::HttpService>("127.0.0.1", port, [this](httplib::Server& server) {
      backend::AddPlatformServices(server, core::Folders::Data() / "backend", {}, controls, clock);
    });
  }
  std::shared_ptr<Ombrix> Start() const {
    return core::Make<Ombrix>(OmbrixOptions{.AppKey = "courtfall-dev", .Folder = folder});
  }
  static void Kill(std::shared_ptr<Ombrix>& ombrix) {
    ombrix = nullptr;  // like a kill: the destructor sends and saves nothing
    core::Graveyard::Empty();
  }
  static void Log(Ombrix& ombrix, int first, int last) {
    for (int i = first; i <= last; ++i) ombrix.LogEvent(std::to_string(i), {{"text", "a\n\"b\""}}, false);
  }
  static void Upload(Ombrix& ombrix) { core::RunUntilEnded(ombrix.TriggerAllEventsUpload()); }

  std::vector<json::Value> Events() const {
    std::vector<json::Value> events;
    std::ifstream file(taken);
    for (std::string line; std::getline(file, line) && !file.eof();)  // the last line may still be incomplete
      events.push_back(json::Parse(line));
    return events;
  }
  Names Arrived() const {
    Names names;
    for (const json::Value& event : Events()) names.push_back(event["id"].Text());
    return names;
  }
  static Names Numbers(int first, int last) {
    Names names;
    for (int i = first; i <= last; ++i) names.push_back(std::to_string(i));
    return names;
  }
  void WaitFor(size_t events) const {
    // Frames of length 0 let answers come in while game time stands still, so waiting can't set
    // off a timed upload.
    EXPECT_TRUE(
        core::testing::Until([&] { return Arrived().size() >= events; }, [] { core::Frame::Step(0); }));
  }
};

TEST_F(OmbrixTest, TheThirtiethEventSendsAllAndFewerWaitHalfAMinute) {
  StartService();
  const auto ombrix = Start();
  Log(*ombrix, 1, 29);
  // 29 events are one short of the threshold and 29 seconds one short of the interval, so nothing
  // is due yet.
  core::Frame::Step(29);
  Upload(*Start());  // another instance's upload: once it has arrived, so has everything sent earlier
  EXPECT_EQ(Arrived(), Names());
  Log(*ombrix, 30, 31);
  WaitFor(30);
  EXPECT_EQ(Arrived(), Numbers(1, 30));
  // 29 + 2 = 31 seconds have passed since the start, so the interval is over though event 31 has
  // waited only 2. Sending the first 30 hasn't restarted the timer.
  core::Frame::Step(2);
  WaitFor(31);
  EXPECT_EQ(Arrived(), Numbers(1, 31));
  const json::Value event = Events()[30];
  EXPECT_EQ(event["app"], "courtfall-dev");
  EXPECT_EQ(event["install"], ombrix->Install().Id);
  EXPECT_EQ(event["batch"], 2);
  EXPECT_EQ(event["oneTime"], false);
  EXPECT_EQ(event["parameters"]["text"], "a\n\"b\"");
}

TEST_F(OmbrixTest, UploadsMayBeginEarlierOrLaterWhileItRuns) {
  StartService();
  const auto ombrix = Start();
  Log(*ombrix, 1, 3);
  // Three events already wait, so lowering the threshold to 3 sends them without a fourth.
  ombrix->SetEventThreshold(3);
  WaitFor(3);
  Log(*ombrix, 4, 4);
  // The usual half minute would be over after 59 seconds; with 60 the event still waits.
  ombrix->SetUploadInterval(60);
  core::Frame::Step(59);
  Upload(*Start());  // once this has arrived, so has everything sent earlier
  EXPECT_EQ(Arrived(), Numbers(1, 3));
  ombrix->SetUploadInterval(5);
  core::Frame::Step(6);
  WaitFor(4);
  EXPECT_EQ(Arrived(), Numbers(1, 4));
}

TEST_F(OmbrixTest, EachEventArrivesOnceWheneverTheGameIsKilled) {
  auto ombrix = Start();
  const std::string install = ombrix->Install().Id;
  Log(*ombrix, 1, 31);  // a full batch of 30 events, and the first event of the next batch
  Kill(ombrix);
  // Looks like a kill in the middle of writing an event. The next upload has to drop this line,
  // log it and still send event 31 from the same file.
  std::ofstream(folder / "2.jsonl", std::ios::app) << "\n{\"id\":\"torn";
  const std::string sent = core::ReadFile(folder / "1.jsonl").value();

  StartService();
  ombrix = Start();
  EXPECT_EQ(ombrix->Install().Id, install);
  EXPECT_EQ(ombrix->Install().Sessions, 2);
  Log(*ombrix, 32, 32);
  {
    const logging::Capture log;
    Upload(*ombrix);
    EXPECT_TRUE(log.Contains("not written whole"));
  }
  EXPECT_EQ(Arrived(), Numbers(1, 32));

  // The game was killed after the back end had taken a batch, but before the batch was deleted.
  Kill(ombrix);
  // Batch 1 comes back with the content already taken. Its 30 events must not show up again, and
  // the file must go after the upload.
  core::ReplaceFile(folder / "1.jsonl", sent);
  ombrix = Start();
  Log(*ombrix, 33, 33);
  Upload(*ombrix);
  EXPECT_EQ(Arrived(), Numbers(1, 33));
  EXPECT_FALSE(std::filesystem::exists(folder / "1.jsonl"));
}

TEST_F(OmbrixTest, EachEventArrivesOnceWheneverTheBackEndIsKilled) {
  const auto ombrix = Start();
  StartService();
  Log(*ombrix, 1, 2);
  Upload(*ombrix);
  service = nullptr;
  // Event 3 is in the back end's file, but the game still has it to send, so after the restart it
  // must appear just once.
  std::ofstream(taken, std::ios::app) << R"({"id":"3"})"
                                      << "\n{\"id\":";  // the back end was killed halfway through a batch
  Log(*ombrix, 3, 4);
  Upload(*ombrix);
  StartService();
  Upload(*ombrix);
  EXPECT_EQ(Arrived(), Numbers(1, 4));
}

TEST_F(OmbrixTest, OnlyTheBackEndItselfConfirmsABatch) {
  const auto ombrix = Start();
  Log(*ombrix, 1, 1);
  service = std::make_unique<backend::HttpService>("127.0.0.1", port, [](httplib::Server& server) {
    server.Post("/events", [](const httplib::Request&, httplib::Response& response) {
      response.set_content("<html>Please log in to this network</html>", "text/html");
    });
  });
  Upload(*ombrix);
  // The old service has to let go of the port first: StartService builds the new one before
  // assigning it, and both use the same port.
  service = nullptr;
  StartService();
  Upload(*ombrix);
  EXPECT_EQ(Arrived(), Numbers(1, 1));
}

TEST_F(OmbrixTest, EventsKeepTheHeadersTheyWereReportedWith) {
  StartService();
  const auto ombrix = Start();
  Log(*ombrix, 1, 1);
  ombrix->SetHeaderModifier("QelPlayerId", "maya");
  Log(*ombrix, 2, 2);
  // The same value again changes nothing, so event 3 joins event 2 in batch 2; the first call had
  // closed batch 1.
  ombrix->SetHeaderModifier("QelPlayerId", "maya");
  Log(*ombrix, 3, 3);
  Upload(*ombrix);
  ASSERT_EQ(Arrived(), Numbers(1, 3));
  EXPECT_EQ(Events()[0]["headers"], json::Object());
  EXPECT_EQ(Events()[1]["headers"], json::Object({{"QelPlayerId", "maya"}}));
  EXPECT_EQ(Events()[2]["batch"], 2);
}

TEST_F(OmbrixTest, TheOldestEventsGoWhenTooManyWait) {
  const auto ombrix = core::Make<Ombrix>(OmbrixOptions{.MaxWaitingBytes = 3500, .Folder = folder});
  for (int i = 1; i <= 5; ++i) {
    ombrix->LogEvent(std::to_string(i), {{"text", std::string(1000, 'x')}}, false);
    // A changed header closes the batch, so each event of over 1000 bytes has a batch of its own.
    // Three fit into 3500 bytes and four don't, so events 1 and 2 go.
    ombrix->SetHeaderModifier("number", std::to_string(i));
  }
  StartService();
  Upload(*ombrix);
  EXPECT_EQ(Arrived(), Numbers(3, 5));
}

TEST_F(OmbrixTest, LargeEventsHoldNobodyUp) {
  StartService();
  const auto ombrix = Start();
  const std::string text(200 << 10, 'x');
  for (int i = 1; i <= 8; ++i) ombrix->LogEvent(std::to_string(i), {{"text", text}}, false);
  // Eight events of 204800 bytes get through, this one of 2 MiB is refused during the upload, and
  // event 9 behind it must arrive all the same.
  ombrix->LogEvent("too large", {{"text", std::string(2 << 20, 'x')}}, false);
  Log(*ombrix, 9, 9);
  const logging::Capture log;
  Upload(*ombrix);
  EXPECT_EQ(Arrived(), Numbers(1, 9));
  EXPECT_TRUE(log.Contains("refused"));
}

TEST_F(OmbrixTest, TwoGamesOnOneInstallationDontMixTheirBatches) {
  StartService();
  const auto one = Start(), other = Start();
  Log(*one, 1, 1);
  Log(*other, 2, 2);
  Upload(*one);
  Upload(*other);
  EXPECT_EQ(Arrived(), Numbers(1, 2));
}

TEST_F(OmbrixTest, HidingTheGameEndsTheSessionAndSendsItsEvents) {
  StartService();
  const auto ombrix = Start();
  std::vector<double> sessions;
  const core::Connection closed =
      ombrix->SessionClosed.Add([&](double length) { sessions.push_back(length); });
  core::Frame::Step(2);
  Log(*ombrix, 1, 1);
  core::Application::SetPaused(true);
  WaitFor(1);
  EXPECT_EQ(Arrived(), Numbers(1, 1));
  // Hidden time counts for no session: 2 seconds before it and 1 after it give 2000 and 1000
  // milliseconds.
  core::Frame::Step(5);
  core::Application::SetPaused(false);
  core::Frame::Step(1);
  core::Application::SetPaused(true);
  core::Application::SetPaused(false);
  ASSERT_EQ(sessions.size(), 2);
  EXPECT_NEAR(sessions[0], 2000, 1);
  EXPECT_NEAR(sessions[1], 1000, 1);
}

TEST_F(OmbrixTest, NothingLeavesTheDeviceBeforeItsPlayerHasAgreed) {
  StartService();
  foundation::GDPRHelper::SetLibrary(foundation::MakeConsentLibrary("DE"));
  const auto ombrix = Start();
  Log(*ombrix, 1, 31);
  // 31 events and 31 seconds pass both limits, and hiding the game and a direct upload follow;
  // without consent none of them sends.
  core::Frame::Step(31);
  core::Application::SetPaused(true);
  core::Application::SetPaused(false);
  Upload(*ombrix);
  foundation::GDPRHelper::GrantConsent();
  EXPECT_EQ(Arrived(), Names());
  core::Frame::Step(31);
  WaitFor(31);
  EXPECT_EQ(Arrived(), Numbers(1, 31));
  // The library is set for the whole process, so tests that run later would need consent too.
  foundation::GDPRHelper::SetLibrary(nullptr);
}

TEST_F(OmbrixTest, TheBackEndRefusesWhatIsNoBatch) {
  StartService();
  backend::testing::WebClient http(port);
  const std::string install = R"("install":"0f8fad5b-d9cb-469f-a165-70867728950e")";
  // In turn: broken JSON, no object, an install that is no UUID, a batch number given as text, and
  // an event that is no object.
  for (const std::string& body :
       {std::string("{"), std::string("[]"), std::string(R"({"install":"me","batch":1,"events":[]})"),
        "{" + install + R"(,"batch":"1","events":[]})", "{" + install + R"(,"batch":1,"events":[7]})"})
    EXPECT_EQ(http.Post("/events", body).status, 400) << body;
  EXPECT_EQ(Events().size(), 0);
}

}  // namespace
}  // namespace platform
