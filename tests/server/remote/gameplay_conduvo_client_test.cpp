#include "server/remote/gameplay_conduvo_client.h"

#include <gtest/gtest.h>

#include "engine/core/dispatch_queue.h"
#include "server/host/counted_matches.h"
#include "server/remote/http_recorder.h"

namespace server {
namespace {

class GameplayConduvoClientTest : public ::testing::Test {
 protected:
  // What the scheduler was told, in short. Pings count one match, those that are occupied, and other reports both rooms.
  std::vector<std::string> Reports() {
    core::RunUntilEnded(client->ForceTerminatedStatus());
    std::vector<std::string> reports;
    for (const std::string& received : scheduler.Take()) {
      const json::Value report = json::Parse(std::string_view(received).substr(received.find('{')));
      reports.push_back(report["status"].Text() + " " + json::ToText(report["runningMatches"]));
    }
    return reports;
  }

  HttpRecorder scheduler;
  const std::shared_ptr<CountedMatches> matches = std::make_shared<CountedMatches>();
  json::Value rooms = json::Object({{"0", "occupied"}, {"4", "ready"}});
  int32_t ends = 0;
  const std::shared_ptr<GameplayConduvoClient> client = core::Make<GameplayConduvoClient>(
      GameplayConduvoClient::Settings{.Url = scheduler.Url(), .ServerId = "g 1", .Region = "us"}, matches,
      [this] { return rooms; }, [this] { ++ends; });
};

TEST_F(GameplayConduvoClientTest, FullServersAreReadyAgainOnceTheyHaveRoomForMore) {
  using enum RoomStatus;
  const std::pair<int32_t, RoomStatus> cases[] = {{0, Ready},    {7, Ready}, {8, Occupied}, {7, Occupied},
                                                  {6, Occupied}, {5, Ready}, {7, Ready}};
  for (const auto& [count, status] : cases) {
    matches->count = count;
    client->Update(0.1);
    EXPECT_EQ(client->Status(), status) << count;
  }
  client->Update(25);
  EXPECT_EQ(Reports(),
            (std::vector<std::string>{"ready 1", "occupied 2", "ready 2", "ready 1", "terminated 2"}));
}

TEST_F(GameplayConduvoClientTest, ReportsItsRoomsBesideItself) {
  client->UpdateAndForceSendStatus(json::Object({{"4", "occupied"}}));
  client->Update(1);
  matches->isReached = true;
  client->Update(1);  // long before the next ping
  core::RunUntilEnded(client->ForceTerminatedStatus());
  const std::vector<std::string> reports = scheduler.Take();
  EXPECT_EQ(reports.front(),
            R"(/rooms/g 1 {"status":"ready","runningMatches":1,"metadata":{"max_matches":"8",)"
            R"("tarrow_server_id":"g 1","region":"us","reached":"no","4":"occupied"}})");
  ASSERT_EQ(reports.size(), 4u);
  EXPECT_NE(reports[2].find(R"("reached":"yes")"), std::string::npos);
}

TEST_F(GameplayConduvoClientTest, EndsAfterItsLastMatchWhenTheSchedulerAsksForIt) {
  scheduler.AnswerWith(200, R"({"terminate":true})");
  matches->count = 3;
  client->Update(0.1);
  while (client->Status() != RoomStatus::Terminating) {
    core::DispatchQueue::WaitForPost(std::chrono::seconds(1));
    core::DispatchQueue::Run();
  }
  client->Update(25);
  EXPECT_EQ(ends, 0);
  matches->count = 0;
  client->Update(0.1);
  client->Update(25);
  client->Terminate();
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(Reports(),
            (std::vector<std::string>{"ready 1", "terminating 2", "terminating 1", "terminated 2"}));
}

}  // namespace
}  // namespace server
