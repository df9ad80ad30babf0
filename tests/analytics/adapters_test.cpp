/*
 * Tests that match reports, service reports and requests to the server turn into the right
 * analytics events. The fixture listens for submitted events and stores them in order, so the
 * tests address them by index and count them to see that nothing else was sent. Time passes only
 * through core::Frame::Step, which makes durations exact.
 */
#include "analytics/analytics_adapters.h"
#include "analytics/metagame_client_analytics_decorator.h"
#include "analytics/reported_events.h"
#include "analytics/reporting.h"

namespace analytics {
namespace {

struct AdaptersTest : ReportedEvents {
  std::vector<EventInfo> events;
  // Declared after `events`, into which it writes: members are destroyed in reverse order, so the
  // vector outlasts the connection.
  const core::Connection listener =
      RudaraAnalytics::OnEventSubmit.Add([this](const EventInfo& event) { events.push_back(event); });
};

TEST_F(AdaptersTest, MatchesTellHowTheyRanAndHowLongStrokesWaited) {
  analytics->SetMatchMemory(7, "m1", "eu", "1", "ines");
  MatchReports match(analytics);
  match.StartFrameRate("gamePlay");
  core::Frame::Step(1.0 / 60, 100);
  match.CompleteFrameRate();
  match.ReceivePositionWaitTime({100, 151});
  // Measuring the frame rate yields two events, the wait times yield the third.
  ASSERT_EQ(events.size(), 3u);
  EXPECT_EQ(events[0].Name, "GameplayFramerate");
  EXPECT_EQ(events[0].Parameters["MatchId"], json::Value("m1"));
  EXPECT_EQ(events[1].Name, "FramerateHistogram");
  EXPECT_EQ(events[1].Parameters["Tour"], json::Value(7));
  // 100 and 151 make 251, whose average of 125.5 is reported as the whole number 125.
  EXPECT_EQ(json::Write(events[2].Parameters),
            R"({"MatchId":"m1","WaitSamples":"100;151","WaitTimeAvg":125,"TotalWaitTime":251,"Locale":")" +
                Locale() + R"(","Region":"eu"})");
}

TEST_F(AdaptersTest, TheResultOfAMatchIsTheLocalPlayers) {
  const auto data = std::make_shared<match::MatchData>();
  data->P1.PlayerId = "ines";
  data->P2.PlayerId = "maya";
  // The local player is "maya", who is P2 in the match and comes second in the results. A lookup
  // by position instead of by id would report the opponent's result.
  MatchReports match(analytics, data, "maya");
  const auto finish = [&](int16_t mayas, int16_t ineses) {
    match::EndMatchPlayerResult maya{.PublicId = "maya", .Score = mayas};
    maya.SignatureMoveMatchStats = {.RallyResult = {{1, 2}, {2, 0}}, .RallyTrigger = {{1, 0.5f}}};
    match.HandleReward(match::MatchEndedMessage({{.PublicId = "ines", .Score = ineses}, maya}));
    // Counts from the end, because events of earlier calls stay in the vector.
    return events.at(events.size() - 2).Name;  // the last one is "MatchFinished"
  };
  EXPECT_EQ(finish(5, 3), "WonMatch");
  EXPECT_EQ(finish(2, 5), "LostMatch");
  // The parameter is a string that contains JSON, not a nested object.
  EXPECT_EQ(events.back().Parameters["PointWinnerArray"], json::Value(R"({"1":2,"2":0})"));
  EXPECT_EQ(events.back().Parameters["SignatureMoveStateArray"], json::Value(R"({"1":0.5})"));
  EXPECT_EQ(events.back().Parameters["IsFootballMatch"], json::Value(false));
  EXPECT_EQ(events.back().Parameters["PlayerGoalsScored"], json::Value(0));
  match.HandleReward({});  // the server sent no results
  // The two finished matches account for all eight events; the empty message adds none.
  EXPECT_EQ(events.size(), 8u);
}

TEST_F(AdaptersTest, EventsNameTheKindOfMatch) {
  const auto start = [&](std::string_view type) {
    match::MatchData data{.MatchId = "m1", .TourId = "Tour2", .MatchType = std::string(type)};
    data.P1.PlayerId = "maya";
    data.P2.PlayerId = "ines";
    // The reports object is gone after this statement. `analytics` keeps what StartMatch told it,
    // so the cancellation that follows still knows the kind of match.
    MatchReports(analytics, std::make_shared<match::MatchData>(data), "maya").StartMatch(2);
    analytics->MatchCancelled();
    return ParametersOf("MatchCancelled")["MatchType"].Text();
  };
  const std::pair<std::string_view, std::string> cases[] = {{"initialBotMatch", "BetMatch"},
                                                            {"friendMatch", "FriendMatch"},
                                                            {"botTournamentMatch", "TournamentMatch"},
                                                            {"clubSlamMatchRegular", "ClubSlamMatch"},
                                                            {"partyMatch", "PartyMatch"},
                                                            {"bossModeMatch", "BossModeMatch"}};
  for (const auto& [type, expected] : cases) {
    // Without this, an event from the case before could be found instead of the new one.
    module->Events.clear();
    EXPECT_EQ(start(type), expected) << type;
  }
}

TEST_F(AdaptersTest, FailedPingsAreReportedWithTheirDetailsIfKnown) {
  ServiceReports reports(analytics);
  reports.FailedToPingRooms({});
  reports.FailedToPingRooms({.FailureReason = "no_reply", .Hosts = 3});
  // Unknown details are left out rather than sent as empty values, so a single parameter remains.
  EXPECT_EQ(events.at(0).Parameters.Size(), 1u);
  EXPECT_EQ(events.at(1).Parameters["Hosts"], json::Value(3));
}

// A client that answers when the test calls `onSuccess` or `onFailure`.
struct SlowClient final : net::MetagameClientDecorator {
  SlowClient() : MetagameClientDecorator(std::make_shared<net::NullMetagameClient>()) {}
  using IMetagameClient::Request;
  // Keeps the callbacks instead of calling them, so that time can pass between request and answer.
  // A second request replaces those of the first. The using declaration keeps the other overloads
  // visible, which this one would hide.
  void Request(const std::string&, const net::JsonObject&, int32_t, net::SuccessCallback success,
               net::FailureCallback failure) override {
    onSuccess = std::move(success);
    onFailure = std::move(failure);
  }
  net::SuccessCallback onSuccess;
  net::FailureCallback onFailure;
};

TEST_F(AdaptersTest, ListedRequestsAreTimed) {
  const auto slow = std::make_shared<SlowClient>();
  configuration::MetagameNetworkingAnalytics settings{.Enable = true, .RoutesWhitelist = {"buy"}};
  // The settings are fetched through a function and captured by reference, so switching them off
  // further down reaches the same client.
  MetagameClientAnalyticsDecorator client(slow, analytics, [&] { return settings; });
  size_t eventsBefore = 0;
  const auto ask = [&](const char* route) {
    client.Request(
        route, {}, [&](const auto&) { eventsBefore = events.size(); }, nullptr);
    // Passes after the request and before the test answers it, so this is the duration expected.
    // 1.25 has an exact binary form and can be compared for equality.
    core::Frame::Step(1.25);
  };
  ask("buy");
  slow->onSuccess({});
  EXPECT_EQ(eventsBefore, 1u);  // reported before the caller gets the answer
  EXPECT_EQ(events.at(0).Parameters, json::Object({{"route", "buy"}, {"duration", 1.25f}}));
  ask("buy");
  slow->onFailure({.Code = "DOZ-500", .Msg = "no"});  // reported even if the caller gave no failure callback
  EXPECT_EQ(json::Write(events.at(1).Parameters),
            R"({"msg":"no","code":"DOZ-500","route":"buy","duration":1.25})");
  // Routes are compared with their case, so "Buy" is not on the list. Neither this request nor the
  // one made with the setting off adds to the two events.
  ask("Buy");
  slow->onSuccess({});
  settings.Enable = false;
  ask("buy");
  slow->onSuccess({});
  EXPECT_EQ(events.size(), 2u);
}

}  // namespace
}  // namespace analytics
