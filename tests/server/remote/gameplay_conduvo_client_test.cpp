/*
 * Tests what a match server tells the scheduler about its status and rooms, and when it ends. An
 * HttpRecorder plays the scheduler, CountedMatches sets the number of matches, and time passes
 * only as the seconds given to Update(). Told() shortens the received reports to status and count,
 * so that a test can compare a whole sequence as one text.
 */
#include "server/remote/gameplay_conduvo_client.h"

#include <gtest/gtest.h>

#include "engine/core/until.h"
#include "server/host/counted_matches.h"
#include "server/remote/http_recorder.h"

namespace server {
namespace {

class GameplayConduvoClientTest : public ::testing::Test {
 protected:
  // Returns the status and number of matches in each report since the last call. Waits until there is one.
  // Pings count only occupied rooms, of which there is one. Other reports count both rooms.
  std::string Told() {
    std::string told;
    EXPECT_TRUE(core::testing::Until([&] {
      for (const std::string& received : scheduler.Take()) {
        last = received;
        // The path comes before the JSON, as in "/rooms/g 1 {...}", so parsing starts at the first
        // brace.
        const json::Value report = json::Parse(std::string_view(received).substr(received.find('{')));
        told += report["status"].Text() + " " + json::ToText(report["runningMatches"]) + " ";
      }
      return !told.empty();
    }));
    return told;
  }
  std::string ToldInTheEnd() {
    // Told() returns as soon as it has a report. Waiting for the last one to be sent first makes
    // sure that none is left out.
    core::RunUntilEnded(client->ForceTerminatedStatus());
    return Told();
  }

  HttpRecorder scheduler;
  std::string last;
  const std::shared_ptr<CountedMatches> matches = std::make_shared<CountedMatches>();
  json::Value rooms = json::Object({{"0", "occupied"}, {"4", "ready"}});
  int32_t ends = 0;
  // Comes after scheduler and matches, because its initializer uses both.
  const std::shared_ptr<GameplayConduvoClient> client = core::Make<GameplayConduvoClient>(
      GameplayConduvoClient::Settings{.Url = scheduler.Url(), .ServerId = "g 1", .Region = "us"}, matches,
      [this] { return rooms; }, [this] { ++ends; });
};

TEST_F(GameplayConduvoClientTest, FullServersAreReadyAgainOnceTheyHaveRoomForMore) {
  using enum RoomStatus;
  struct Case {
    int32_t count;
    RoomStatus status;
    std::string report;
  };
  // A server is full at 8 matches and ready again only at 5. So 7 is Ready on the way up but
  // Occupied on the way down, and the status does not flip with each match around the limit.
  const Case cases[] = {
      {0, Ready, "ready 1 "}, {7, Ready}, {8, Occupied, "occupied 2 "}, {7, Occupied}, {6, Occupied},
      {5, Ready, "ready 2 "}, {7, Ready}};
  for (const auto& [count, status, report] : cases) {
    matches->count = count;
    client->Update(0.1);
    EXPECT_EQ(client->Status(), status) << count;
    // Told() would wait in vain where no report is due. An unexpected one would show up in the
    // next call and fail there.
    EXPECT_EQ(report.empty() ? "" : Told(), report);
  }
  client->Update(25);
  EXPECT_EQ(Told(), "ready 1 ");
  EXPECT_EQ(ToldInTheEnd(), "terminated 2 ");
}

TEST_F(GameplayConduvoClientTest, ReportsItsRoomsBesideItself) {
  client->UpdateAndForceSendStatus(json::Object({{"4", "occupied"}}));
  Told();
  // The given rooms replace those of the callback: room 0 is missing, and the count is 1.
  EXPECT_EQ(last, R"(/rooms/g 1 {"status":"ready","runningMatches":1,"metadata":{"max_matches":"8",)"
                  R"("tarrow_server_id":"g 1","region":"us","reached":"no","4":"occupied"}})");
  // Takes this report out of the way, so that the next one has to come from the change of
  // isReached.
  client->Update(1);
  Told();
  matches->isReached = true;
  client->Update(1);  // long before the next ping is due
  Told();
  EXPECT_NE(last.find(R"("reached":"yes")"), std::string::npos);
}

TEST_F(GameplayConduvoClientTest, OfWaitingReportsOnlyTheLatestIsSent) {
  json::Value occupied = json::Object();
  {
    const auto isFar = scheduler.Hold();  // keeps the first report on its way
    for (const char* room : {"1", "2", "3"}) {
      occupied.Set(room, "occupied");
      client->UpdateAndForceSendStatus(occupied);
    }
  }
  // The report with one room was already on its way. Those with two and three rooms were replaced
  // while they waited, so neither "ready 2" nor "ready 3" arrives.
  EXPECT_EQ(ToldInTheEnd(), "ready 1 terminated 2 ");
}

TEST_F(GameplayConduvoClientTest, EndsAfterItsLastMatchWhenTheSchedulerAsksForIt) {
  scheduler.AnswerWith(200, R"({"terminate":true})");
  matches->count = 3;
  client->Update(0.1);
  // The scheduler's answer takes effect only when the dispatch queue is run, so the status would
  // not change without this loop.
  while (client->Status() != RoomStatus::Terminating) {
    core::DispatchQueue::WaitForPost(std::chrono::seconds(1));
    core::DispatchQueue::Run();
  }
  client->Update(0.1);
  EXPECT_EQ(ends, 0);
  matches->count = 0;
  client->Update(0.1);
  // Neither more time nor an explicit Terminate() may call the callback a second time.
  client->Update(25);
  client->Terminate();
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(ToldInTheEnd(), "ready 1 terminating 2 terminated 2 ");
}

}  // namespace
}  // namespace server
