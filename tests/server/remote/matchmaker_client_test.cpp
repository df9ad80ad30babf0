#include "server/remote/matchmaker_client.h"

#include <gtest/gtest.h>

#include "server/remote/http_recorder.h"

namespace server {
namespace {

TEST(MatchmakerClientTest, RegistersTheServerAndTellsTheAnswer) {
  HttpRecorder matchmaker;
  matchmaker.AnswerWith(201, "");
  const MatchmakerClient client(matchmaker.Url());
  EXPECT_EQ(core::RunUntilEnded(client.RegisterIntoMatchmaker("us", 8, "here", 3000)), 201);
  EXPECT_EQ(matchmaker.Take(),
            std::vector<std::string>{
                R"(/games/rudara/rooms/default/room/registerRoom {"id":"dev-room","gameId":"rudara",)"
                R"("roomType":"default","metadata":{"region":"us","max_matches":8,"host":"here:3000",)"
                R"("tarrow_server_id":""}})"});
}

}  // namespace
}  // namespace server
