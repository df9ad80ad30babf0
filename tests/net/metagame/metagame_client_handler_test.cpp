#include "net/metagame/metagame_client_handler.h"

#include <gtest/gtest.h>

#include "foundation/json/json_processor.h"
#include "net/metagame/fake_tarrow_client.h"
#include "net/metagame/metagame_client.h"

namespace net {

struct MetagameClientHandlerTest : ::testing::Test,
                                   ILoadingPresenter,
                                   IMetagameConnectionAnalytics,
                                   foundation::IClock {
  void PresentLoadingView(const std::string& id) override { heard += "show:" + id + " "; }
  void DismissLoading(const std::string& id, std::function<void()>) override { heard += "hide:" + id + " "; }
  void ConnectedToMetagame() override {}
  void FailedToConnectToMetagame(const NetworkError*) override {}
  void ReconnectedToMetagame() override {}
  void DisconnectedFromMetagame(const NetworkError*) override { heard += "lost "; }
  int64_t Now() const override { return now; }
  int64_t NowInMilliseconds() const override { return now * 1000; }
  std::string UTCDateTimeNow() const override { return ""; }

  template <class T>
  std::shared_ptr<T> This() {
    return {std::shared_ptr<void>(), static_cast<T*>(this)};
  }

  int64_t now = 1000;
  std::string heard;
  MetagameConnectionSettings settings;
  std::shared_ptr<FakeTarrowClient> tarrow = std::make_shared<FakeTarrowClient>();
  MetagameClient client{"host", 1, tarrow, std::make_shared<foundation::SimpleJsonProcessor>(), 0};
  std::shared_ptr<MetagameClientHandler> handler = std::make_shared<MetagameClientHandler>(
      This<ILoadingPresenter>(), This<IMetagameConnectionAnalytics>(), [this] { return settings; },
      [this] { heard += "restart "; }, This<foundation::IClock>());
};

TEST_F(MetagameClientHandlerTest, TimeAwayDecidesWhatHappensOnReturn) {
  struct Case {
    int64_t away;
    bool skips, prevents, restarts;
    const char* heard;
  };
  const Case cases[] = {
      {3, false, false, true, ""},
      {30, false, false, true, "show:background_reload "},
      {70, false, false, true, "restart "},
      {-100, false, false, true, "restart "},
      {70, false, false, false, ""},
      {10, false, true, true, ""},
      {70, false, true, true, "show:background_reload "},
      {70, true, false, true, "show:background_reload "},
  };
  for (const Case& c : cases) {
    heard.clear();
    settings.PreventBackgroundDisconnect = c.prevents;
    settings.EnableRestartOnForceDisconnect = c.restarts;
    tarrow->state = TarrowClientState::Connected;
    handler->SetSkipPauseDisconnect(c.skips);
    handler->OnApplicationPause(client, true);
    EXPECT_EQ(tarrow->state == TarrowClientState::Connected, c.prevents) << c.away;
    now += c.away;
    handler->OnApplicationPause(client, false);
    EXPECT_EQ(heard, c.heard) << c.away;
  }
}

TEST_F(MetagameClientHandlerTest, FailedHealthCheckDropsTheConnection) {
  client.SetHandler(handler);
  tarrow->state = TarrowClientState::Connected;
  settings.PreventBackgroundDisconnect = true;
  handler->OnApplicationPause(client, true);
  now += 20;
  handler->OnApplicationPause(client, false);
  EXPECT_EQ(tarrow->sent.at(0).route, "connector.healthCheckHandler.healthCheck");
  EXPECT_EQ(tarrow->sent.at(0).timeout, 2);
  tarrow->sent.at(0).error({"TRW-504", "late", {}});
  EXPECT_EQ(heard, "show:background_reload hide:background_reload ");
  EXPECT_EQ(tarrow->state, TarrowClientState::Disconnecting);
}

TEST_F(MetagameClientHandlerTest, LostConnectionIsToldAndThenMadeAnew) {
  client.SetHandler(handler);
  client.Connect();
  tarrow->Tell(TarrowNetWorkState::Connected);
  const auto disconnected = handler->Disconnected.Add(
      [&](IMetagameClient&, const NetworkError*) { heard += std::to_string(tarrow->connects) + " "; });
  tarrow->Tell(TarrowNetWorkState::Disconnected);
  EXPECT_EQ(heard, "1 lost ");
  EXPECT_EQ(tarrow->connects, 2);
}

TEST_F(MetagameClientHandlerTest, HandlersSeeTheDecoratorInPlaceOfTheClient) {
  NullMetagameClient decorator;
  client.SetHandler(std::make_shared<MetagameClientHandlerProxy>(handler, decorator));
  int shown = 0;
  const auto isShown = [&](IMetagameClient& shownClient, auto...) { shown += &shownClient == &decorator; };
  const core::Connection events[] = {handler->Connected.Add(isShown), handler->Disconnected.Add(isShown),
                                     client.Handler()->Disconnected.Add(isShown)};
  client.Connect();
  tarrow->Tell(TarrowNetWorkState::Connected);
  EXPECT_EQ(shown, 1);
  tarrow->Tell(TarrowNetWorkState::Disconnected);
  EXPECT_EQ(shown, 3);
  EXPECT_EQ(tarrow->connects, 1);  // the handler reconnects through the decorator, which does nothing here
}

}  // namespace net
