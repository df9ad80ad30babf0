/*
 * Checks that the throttle delays requests on their way out and answers on their way back without
 * changing their order. Simulated time advances in small frames, and the loop notes when each
 * request and each answer has come through.
 */
#include "net/metagame/metagame_client_throttle.h"

#include "engine/core/engine_test.h"
#include "engine/core/time.h"
#include "net/metagame/fake_tarrow_client.h"
#include "net/metagame/metagame_client.h"

namespace net {

using MetagameClientThrottleTest = core::EngineTest;

TEST_F(MetagameClientThrottleTest, RequestsAndAnswersComeLateButInOrder) {
  const auto tarrow = std::make_shared<FakeTarrowClient>();
  MetagameClientThrottle client(
      core::Make<MetagameClient>("host", 1, tarrow, std::make_shared<foundation::SimpleJsonProcessor>(), 0),
      0.2f, 0, platform::CoroutineWrapper("throttle"));
  std::string heard;
  for (const char* route : {"a", "b"})
    client.Request(
        route, json::Object(), [&heard, route](const auto&) { heard += route; }, nullptr);
  std::vector<double> departures, arrivals;
  while (core::Time::Now() < 0.3) {
    core::Frame::Step(0.01);
    while (departures.size() < tarrow->sent.size()) {
      departures.push_back(core::Time::Now());
      // Both requests are answered together once the second has left, from a copy of the list.
      if (departures.size() == 2)
        for (const auto& sent : std::vector(tarrow->sent)) sent.answer(R"({"code":"DOZ-200"})");
    }
    while (arrivals.size() < heard.size()) arrivals.push_back(core::Time::Now());
  }
  ASSERT_EQ(heard, "ab");
  EXPECT_NEAR(departures[0], 0.1, 0.011);
  EXPECT_NEAR(departures[1], 0.12, 0.011);
  // The 0.2 seconds are split evenly: answered at about 0.12, the first reply needs another 0.1.
  EXPECT_NEAR(arrivals[0], 0.22, 0.021);
}

}  // namespace net
