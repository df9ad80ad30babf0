#include "liveops/wheel_module.h"

#include "engine/core/environment.h"
#include "engine/core/log.h"
#include "foundation/network/secure_networking.h"
#include "liveops/liveops_sdk_wrapper.h"
#include "liveops/queue_module.h"
#include "liveops/triggering_module.h"
#include "metagame/online_player.h"
#include "platform/api/recording_analytics.h"

namespace liveops {
namespace {

// Spins the free wheel, then buys a ticket for the premium wheel and spins that.
struct Game final : ILiveopsWheelController {
  explicit Game(metagame::OnlinePlayer& player) : player(player) {}

  core::Task<bool> ShowWheel(std::shared_ptr<const WheelMetadata> wheel) override {
    shown += wheel->Id + " ";
    const auto playing = play(*wheel);
    co_await playing;
    co_return !leaves;
  }
  core::Task<WheelSpinData> RequestMetagameToSpin(std::string group, std::string wheel, std::string ticket,
                                                  std::string trace) override {
    const json::Value wish = json::Object(
        {{"groupedWheelID", group}, {"wheelID", wheel}, {"ticketID", ticket}, {"traceID", trace}});
    const auto asking = player.queue->RequestAsync("metagame.wheelHandler.spinWheel", wish);
    const json::Value answer = co_await asking;
    co_return WheelSpinData{ReadGroupedWheel(answer.At("updatedGroupedWheel")),
                            int32_t(answer.At("drawnIndex").Int()), ReadWedge(answer.At("rewardedWedge"))};
  }
  core::Task<> BuyPremiumTicket(std::string sku, std::string wheel, std::string ticket, std::string trace,
                                core::CancelToken) override {
    const metagame::WheelTicketOrder order{wheel, ticket, trace};
    const json::Value wish = json::Object(
        {{"transactionId", ticket}, {"sku", sku}, {"packId", ""}, {"packType", order.ToPackType()}});
    return player.queue->RequestAsync("metagame.gemStoreHandler.claimOrder", wish).WithoutValue();
  }

  metagame::OnlinePlayer& player;
  std::function<core::Task<>(const WheelMetadata&)> play;
  std::string shown;
  bool leaves = false;
};

struct WheelModuleTest : metagame::OnlineTest {
  WheelModuleTest() {
    StartBackend();
    player.emplace(*backend);
    game = std::make_shared<Game>(*player);
    module = std::make_shared<WheelModule>(game, "local");
    core::Environment::Set("platform", {"platform.localhost", backend->PlatformPort()});
    core::Environment::Address address = core::Environment::At("platform");
    address.host = "liveops.localhost";
    sdk = core::Make<LiveopsSDKWrapper>(LiveopsOptions{.Client = player->client,
                                                       .Analytics = analytics,
                                                       .PlayerId = player->id,
                                                       .AccessToken = [this] { return player->accessToken; },
                                                       .GameId = 4,
                                                       .Address = address.Url()},
                                        module);
    EXPECT_TRUE(Wait(sdk->Initialize({})));
  }
  bool HasSent(const std::string& event) const {
    return std::ranges::any_of(analytics->Events,
                               [&](const auto& sent) { return sent.find(event) != sent.npos; });
  }

  const std::shared_ptr<platform::RecordingAnalytics> analytics =
      std::make_shared<platform::RecordingAnalytics>();
  std::optional<metagame::OnlinePlayer> player;
  std::shared_ptr<Game> game;
  std::shared_ptr<WheelModule> module;
  std::shared_ptr<LiveopsSDKWrapper> sdk;
};

TEST_F(WheelModuleTest, APlayerSpinsBothWheels) {
  // The wheels haven't been requested yet.
  EXPECT_THROW(Wait(module->ShowPassiveWheel("daily")), core::Error);
  size_t heardOf = 0;
  const core::Connection listening =
      module->OnPassiveWheelsUpdated.Add([&](const auto& wheels) { heardOf += wheels.size(); });
  const core::Connection failing =
      module->OnPassiveWheelsUpdated.Add([](const auto&) { throw core::Error("not now"); });
  Wait(module->GetWheels({}));
  EXPECT_EQ(heardOf, 1u);
  ASSERT_EQ(module->PassiveWheels().size(), 1u);
  const auto group = module->PassiveWheels()[0];
  EXPECT_TRUE(group->Group->FreeTicketResetTime);
  EXPECT_EQ(group->FreeWheel->Wedges.size(), 14u);
  EXPECT_EQ(group->FreeWheel->Wedges[0].Type, WedgeType::Special);
  ASSERT_TRUE(group->PremiumWheel->Monetization);
  EXPECT_EQ(group->PremiumWheel->Monetization->Price, 2);

  std::vector<WheelSpinData> spins;
  game->play = [&](const WheelMetadata& wheel) -> core::Task<> {
    const std::string id = wheel.Id;
    if (wheel.IsPremium()) {
      const auto loading = module->GetWheels({});  // as after each new connection
      co_await loading;
      const auto buying = module->PurchasePremiumTicket(id, {});
      co_await buying;
      EXPECT_TRUE(module->PassiveWheels()[0]->PremiumWheel->HasTicketAvailable())
          << "also if the player leaves now";
    }
    const auto spinning = module->Spin(id);
    spins.push_back(co_await spinning);
    const auto again = module->Spin(id);
    co_await again.Ended();
    EXPECT_THROW(again.Get(), WheelSpinError) << id;
  };
  Wait(module->ShowPassiveWheel("daily"));
  EXPECT_EQ(game->shown, "daily-free daily-premium ");
  ASSERT_EQ(spins.size(), 2u);
  for (const WheelSpinData& spin : spins) {
    const auto& wheel = &spin == &spins[0] ? spin.GroupedWheel->FreeWheel : spin.GroupedWheel->PremiumWheel;
    EXPECT_EQ(wheel->Wedges.at(spin.DrawnIndex).Reward.Id, spin.RewardedWedge.Reward.Id);
    EXPECT_FALSE(wheel->HasTicketAvailable());
  }
  EXPECT_EQ(module->PassiveWheels()[0], spins[1].GroupedWheel);
  EXPECT_TRUE(HasSent(R"("wheel_category":"premium")"));
  for (const char* created : {"wheel_module_created_with_success", "sdk_created_with_success"})
    EXPECT_TRUE(HasSent(created));
  EXPECT_FALSE(HasSent("executor_added"));  // not on the list of events for analytics

  game->play = [](const auto&) { return core::Task<>::Completed(); };
  game->leaves = true;
  game->shown.clear();
  Wait(module->ShowPassiveWheel("daily"));
  EXPECT_EQ(game->shown, "daily-free ");
}

TEST_F(WheelModuleTest, FailedOrCancelledRequestsLeaveTheWheelsAsTheyWere) {
  Wait(module->GetWheels({}));
  const std::string path = "/api/v1/games/4/player/" + player->id + "/wheels";
  const auto answer = [&](const json::Value& as) {
    core::ReplaceFile(core::Folders::Data() / "backend" / "controls.json",
                      json::Write(json::Object({{"answers", json::Object({{path, as}})}})));
  };
  answer(json::Object({{"code", "DOZ-503"}}));
  EXPECT_THROW(Wait(module->GetWheels({})), GetWheelsFailedException);
  answer(json::Object({{"delay", 2}}));
  core::CancelSource limit;
  const auto asking = module->GetWheels(limit.Token());
  limit.Cancel();
  EXPECT_TRUE(Until([&] { return asking.IsEnded(); }));
  EXPECT_TRUE(asking.IsCancelled());
  EXPECT_EQ(module->PassiveWheels().size(), 1u);  // the wheels stay as they were
}

// The service hears what players do. Its actions come back through the game's own connection.
TEST_F(WheelModuleTest, ActionsWithAnExecutorAreQueuedOnce) {
  LiveopsOptions options{.Client = player->client, .Analytics = analytics, .PlayerId = player->id};
  options.AnalyticsWhiteList = {"liveops_sdk:handle_event", "liveops_sdk:action_executor_null",
                                "liveops_sdk:action_already_on_execution_queue",
                                "liveops_sdk:registering_routes", "liveops_sdk:disposing_action_executors"};
  options.ApiToken = "Maya?";
  std::vector<std::string> authorizations;
  const auto transport = std::exchange(foundation::SecureNetworking::Transport, [&](http::Request request) {
    for (const auto& [name, value] : request.headers)
      if (name == "Authorization") authorizations.push_back(value);
    return core::Task<http::Response>::Completed({});
  });
  const QueueExecutionCallback never{"Maya", [](ActionType) { return false; }};
  options.Queue = std::make_shared<QueueModule>(options, never);
  auto triggering = std::make_shared<TriggeringModule>(options);
  Wait(triggering->Initialize(options, {}));
  EXPECT_TRUE(HasSent("registering_routes"));
  triggering->RegistryEvent("WonMatch", "wheel-api");
  analytics->SendEvent("LostMatch");
  EXPECT_FALSE(HasSent("handle_event"));
  analytics->SendEvent("WonMatch");
  EXPECT_TRUE(HasSent(R"("event_id":"WonMatch")"));
  EXPECT_EQ(authorizations, std::vector<std::string>{"Basic TWF5YT8="});
  foundation::SecureNetworking::Transport = transport;

  const auto push = [&](const char* type, const char* trace) {
    backend->GetServices().push(
        player->id, "liveops.triggering.clientPush",
        json::Object({{"content_id", "daily"}, {"payload", ""}, {"type", type}, {"trace_id", trace}}));
  };
  push("Wheel", "1");
  EXPECT_TRUE(Until([&] { return HasSent("action_executor_null"); }));
  options.Queue->AddExecutor(ActionType::Wheel);
  push("Wheel", "2");
  push("Wheel", "3");
  EXPECT_TRUE(Until([&] { return HasSent("action_already_on_execution_queue"); }));
  ASSERT_EQ(options.Queue->Waiting().size(), 1u);
  EXPECT_EQ(options.Queue->Waiting()[0].LiveopsTraceId, "2");

  const logging::Capture log;
  EXPECT_TRUE(options.Queue->AddQueueExecutionCallback(never));
  EXPECT_FALSE(options.Queue->AddQueueExecutionCallback({"", never.Callback}));
  EXPECT_FALSE(options.Queue->AddQueueExecutionCallback({"Maya", nullptr}));
  EXPECT_EQ(log.Lines().size(), 2u);

  triggering = nullptr;
  options.Queue = nullptr;
  EXPECT_TRUE(HasSent("disposing_action_executors"));
}

TEST_F(WheelModuleTest, ModulesNeedTheirServices) {
  const logging::Capture log;
  const LiveopsOptions whole{.Client = player->client, .Analytics = analytics, .PlayerId = player->id};
  LiveopsOptions off = whole, noClient = whole, noAnalytics = whole;
  off.IsEnabled = false;
  noClient.Client = nullptr;
  noAnalytics.Analytics = nullptr;
  for (const auto& [options, event] : {std::pair(off, "sdk_disabled_by_config"),
                                       {noClient, "metagame_client_not_received_on_liveops_options"},
                                       {noAnalytics, ""}}) {
    analytics->Events.clear();
    const auto none = core::Make<LiveopsSDKWrapper>(options, module);
    EXPECT_FALSE(Wait(none->Initialize({})));
    EXPECT_FALSE(none->WheelModule());
    EXPECT_EQ(analytics->Events.size(), *event ? 2u : 0u);
    EXPECT_EQ(HasSent(event), *event != 0) << event;
  }
  const auto lacking = std::make_shared<WheelModule>(nullptr, "local");
  const auto others = core::Make<LiveopsSDKWrapper>(whole, lacking);
  EXPECT_TRUE(Wait(others->Initialize({})));
  EXPECT_FALSE(others->WheelModule());
  EXPECT_TRUE(HasSent("wheel_controller_null"));
  EXPECT_EQ(log.Lines().size(), 7u);
}

}  // namespace
}  // namespace liveops
