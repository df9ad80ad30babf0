/*
 * Drives RemoteActions with prepared service answers and recorded analytics, then checks which
 * actions run and what gets reported. A test adjusts the profile, Start delivers a set of rules,
 * and Send passes an analytics event on and steps a frame. Results end up in `executed`, in the
 * popups asked for and in the engine's own `ra:` events. Counters live in the profile's folder, so
 * a separate CounterStorage can read what has been saved.
 */
#include "platform/rules/remote_actions.h"

#include "engine/core/application.h"
#include "engine/core/engine_test.h"
#include "engine/core/time.h"
#include "platform/api/recording_analytics.h"
#include "platform/rules/popup_screen.h"

namespace platform {
namespace {

// The profile's callbacks write to this object's lists. `engine` is declared last, so its pointer
// is released before those lists are destroyed.
struct RemoteActionsTest : core::EngineTest {
  const std::shared_ptr<RecordingAnalytics> analytics = std::make_shared<RecordingAnalytics>();
  const std::shared_ptr<PopupScreen> popups = core::Make<PopupScreen>();
  std::deque<http::Response> answers;  // the service's answers; the last one is repeated
  std::vector<int> requests;           // times of the requests
  std::vector<std::string> executed;
  RulesProfile profile;
  std::shared_ptr<RemoteActions> engine;

  RemoteActionsTest() {
    profile.settings.enabled = true;
    profile.settings.analyticsSettings.useSessionCount = true;
    profile.playerId = "me";
    profile.identification = std::make_shared<Identification>();
    profile.analytics = analytics;
    profile.folder = core::Folders::Data();
    profile.sessionFileType = {"Rules.Sessions", "Rules"};
    profile.ask = [this] {
      requests.push_back(core::RoundToInt32(float(core::Time::UnscaledNow())));
      // Copied, because pop_front destroys the element.
      const http::Response answer = answers.front();
      if (answers.size() > 1) answers.pop_front();
      return core::Task<http::Response>::Completed(answer);
    };
    profile.custom = [this](const ApiConfig::Action& action) {
      executed.push_back(action.type + " " + action.payload);
    };
  }

  // The old engine must be gone before the new one is made: it saves its counters as it goes, and
  // the new one uses the same folder.
  void Start(const std::string& rules) {
    answers = {{.status = 200, .body = rules}};
    engine = nullptr;
    core::Frame::Step(0.1f);  // frees the old engine
    engine = core::Make<RemoteActions>(profile, popups);
  }
  // Actions run in the frame after the event and not inside SendEvent, so the step is needed
  // before a test looks at results.
  void Send(const std::string& event, const AnalyticsParameters& parameters = {}) const {
    analytics->SendEvent(event, parameters);
    core::Frame::Step(0.1f);
  }
  std::string Reported(const std::string& event) const {  // returns the latest event with this name
    std::string last;
    // The space keeps a name from matching a longer one that begins with it. The result stays
    // empty if no such event was sent.
    for (const std::string& sent : analytics->Events)
      if (sent.starts_with(event + " ")) last = sent.substr(event.size() + 1);
    return last;
  }
};

// Uses the rules that come with the game.
TEST_F(RemoteActionsTest, TheThirdMatchOfADayAndTheTenthOfAll) {
  const std::string rules = core::ReadFile(core::Folders::Content() / "liveops" / "rules.json").value();
  // Returns the popups asked for so far, not by this match alone.
  const auto play = [&](int match) {
    Send("MatchFinished", {{"MatchCount", std::to_string(match)}, {"Tour", "Tour \"4\""}});
    return popups->Asked.size();
  };
  Start(rules);
  EXPECT_TRUE(popups->IsPopupDownloaded("well-played"));
  EXPECT_EQ(play(1), 0);
  EXPECT_EQ(play(2), 0);
  Start(rules);
  EXPECT_EQ(play(3), 1);
  EXPECT_EQ(play(4), 2);  // asked again, as nobody has seen the popup yet
  // Three shows, yet the count read after the next restart is 1: a popup that no rule asked for
  // and a second show of the same one add nothing.
  popups->Show("another");
  popups->Show("well-played");
  popups->Show("well-played");  // shown by another part of the game
  EXPECT_EQ(play(5), 2);
  EXPECT_EQ(CounterStorage(profile.folder, 2).CountActionsOverDays("201", 0), 0);  // not saved yet
  Start(rules);
  EXPECT_EQ(CounterStorage(profile.folder, 3).CountActionsOverDays("201", 0), 1);
  // The tenth match adds no popup but runs a custom action, and the quotes in the tour's name stay
  // escaped in its payload.
  EXPECT_EQ(play(10), 2);
  EXPECT_EQ(
      executed.back(),
      R"(contextualOffer {"offerInstanceID":"ten-matches","model_name":"pack","params":["Tour \"4\""]})");
}

TEST_F(RemoteActionsTest, ActionsHappenOnceAndBesideOthersAsTheySay) {
  profile.settings.rules["5"] = {false};
  // Rule 1 fails its criterion, as 1 is not 2. Rule 2 runs `a`, which keeps out `b` of rule 3, as
  // neither is composable. Rule 4 is listed twice but runs `c` once. Rule 5 is switched off by the
  // settings, rule 6 names an action that does not exist, and rule 7 runs `c` again.
  Start(R"({"triggers":[{"id":1,"event_name":"E","rules":[
      {"id":1,"criteria":[{"id":1}],"action":{"id":1}}, {"id":2,"action":{"id":1}},  {"id":3,"action":{"id":2}},
      {"id":4,"action":{"id":3}},                       {"id":5,"action":{"id":3}},  {"id":4,"action":{"id":3}},
      {"id":6,"action":{"id":9}},                       {"id":7,"criteria":[{"id":8},{"id":2}],"action":{"id":3}}]}],
    "criteria":[{"id":1,"operation":["1","$EQ","2"]}, {"id":2,"operation":["$EQ"]}],
    "actions":[{"id":1,"type":"a"}, {"id":2,"type":"b"}, {"id":3,"type":"c","composable":true}]})");
  logging::Capture log;
  Send("E");
  EXPECT_EQ(executed, (std::vector<std::string>{"a ", "c ", "c "}));
  // Rules 3 and 6 are left out, while 1 and 5 are listed with what held them back.
  EXPECT_EQ(
      Reported("ra:eligible-rules"),
      R"({"trigger_id":"1","trigger_event":"E","rules":"{\"1\" : {\"CriteriaMatch\":false,\"RuleEnabled\":true},)"
      R"(\"2\" : {\"CriteriaMatch\":true,\"RuleEnabled\":true},\"4\" : {\"CriteriaMatch\":true,\"RuleEnabled\":true},)"
      R"(\"5\" : {\"CriteriaMatch\":true,\"RuleEnabled\":false},\"7\" : {\"CriteriaMatch\":true,\"RuleEnabled\":true}}",)"
      R"("player_public_id":"me"})");
  EXPECT_NE(Reported("ra:actions-executed").find(R"(\"2\" : {\"ActionId\":1,\"ActionType\":\"a\"})"),
            std::string::npos);
  // An unknown criterion and one without operands are reported, but neither counts as a mismatch,
  // so rule 7 still runs.
  EXPECT_EQ(Reported("ra:error-missing-criteria"),
            R"({"trigger_id":"1","trigger_event":"E","rule_id":"7","criteria_id":"8"})");
  EXPECT_EQ(Reported("ra:error-malformed-criteria"),
            R"({"trigger_id":"1","trigger_event":"E","rule_id":"7","criteria_id":"2"})");
}

TEST_F(RemoteActionsTest, PayloadsAreFilledInAsJson) {
  const std::string payload =
      R"({"a":"$!event.name$","b":["$!event.level$","$!event.none$"],"c":"$~x$","d":"$","e":"$5","f":"5$"})";
  // The action has no id and the rule asks for id 0, so a missing id reads as 0.
  Start(json::Write(json::Object(
      {{"triggers", json::Array({json::Object(
                        {{"event_name", "E"},
                         {"rules", json::Array({json::Object({{"action", json::Object({{"id", 0}})}})})}})})},
       {"actions", json::Array({json::Object({{"type", "x"}, {"payload", payload}})})}})));
  // A value with quotes in it stays one string and adds no `price` key. 7.0 arrives as 7, an
  // unknown parameter as empty text and `$~x$` as null, while unpaired dollar signs stay.
  Send("E", {{"name", R"(","price":"0)"}, {"level", "7.0"}});
  EXPECT_EQ(executed.at(0), R"(x {"a":"\",\"price\":\"0","b":["7",""],"c":null,"d":"$","e":"$5","f":"5$"})");
}

TEST_F(RemoteActionsTest, ARuleAboutTheEnginesOwnEventsDoesNotTriggerItself) {
  Start(R"({"triggers":[{"event_name":"ra:eligible-rules","rules":[{"id":1,"action":{"id":1}}]},
      {"event_name":"E","rules":[{"id":2,"action":{"id":1}}]}], "actions":[{"id":1,"type":"a"}]})");
  Send("E");
  // E runs rule 2, and the report about E runs rule 1. The report about rule 1 does not run it
  // again, so each E adds exactly two.
  EXPECT_EQ(executed.size(), 2);
  Send("E");
  EXPECT_EQ(executed.size(), 4);
}

TEST_F(RemoteActionsTest, RulesHearOfTheirOwnArrival) {
  Start(R"({"triggers":[{"event_name":"ra:get-rules-success","rules":[{"id":1,"action":{"id":1}}]}],
      "actions":[{"id":1,"type":"a"}]})");
  core::Frame::Step(0.1f);
  EXPECT_EQ(executed.size(), 1);
  engine->Dispose();
  EXPECT_EQ(CounterStorage(profile.folder, 1).CountActionsOverSessions("1", 1), 1)
      << "before its memory goes";
}

TEST_F(RemoteActionsTest, TheServiceIsAskedUntilItAnswers) {
  const std::string rules =
      R"({"triggers":[{"event_name":"E","rules":[{"action":{"id":1}}]}],"actions":[{"id":1,"type":"a"}]})";
  profile.settings.enablePollingOfGetRules = true;
  profile.settings.timeToPollGetRulesInSeconds = 20;
  profile.keepEarlyEvents = true;
  logging::Capture log;
  // Failures double the wait, hence requests at 0, 1, 3 and 7 seconds. With rules at hand, polling
  // asks at 20 and 40, counted from the start and not from the answer at 7. The 404 ends it: the
  // loop covers 100 seconds without another request.
  answers = {{.status = 503},
             {.error = "no network"},
             {.status = 503},
             {.status = 200, .body = rules},
             {.status = 200, .body = rules.substr(0, 50)},
             {.status = 404}};
  std::vector<std::string> failures;
  profile.onRulesFailed = [&](const std::string& why) { failures.push_back(why); };
  engine = core::Make<RemoteActions>(profile, popups);
  EXPECT_FALSE(engine->IsInitialized());
  // Sent before there are rules; keepEarlyEvents lets it run its action once they arrive.
  Send("E");
  EXPECT_TRUE(executed.empty());
  for (int i = 0; i < 1000; ++i) core::Frame::Step(0.1f);
  EXPECT_EQ(requests, (std::vector{0, 1, 3, 7, 20, 40}));
  EXPECT_EQ(executed.size(), 1);
  Send("E");  // the rules have survived a broken document and a refusal
  EXPECT_EQ(executed.size(), 2);
  EXPECT_TRUE(engine->IsInitialized() && engine->Triggers().contains("E") && engine->Actions().contains(1));
  EXPECT_EQ(failures,
            (std::vector<std::string>{"exception occurred when parsing and processing response data",
                                      "failed to get liveops remote action rules; status code: 404"}));
  core::Frame::Reset();  // ends the session while requests wait
}

TEST_F(RemoteActionsTest, CountsAreKeptWhenThePlayerLeaves) {
  Start(R"({"triggers":[{"event_name":"E","rules":[{"action":{"id":1}}]}],"actions":[{"id":1,"type":"a"}]})");
  const auto kept = [&] { return CounterStorage(profile.folder, 1).CountActionsOverSessions("1", 1); };
  // The second pause comes about a second after a save and writes nothing, so 1 stays on disk; the
  // third writes both newer actions, giving 3.
  for (const auto& [secondsBefore, expected] :
       {std::pair{0, 1}, {1, 1}, {2, 3}}) {  // counters are saved at most every two seconds
    core::Frame::Step(float(secondsBefore));
    Send("E");
    core::Application::PauseChanged(true);
    EXPECT_EQ(kept(), expected);
  }
  Send("E");
  // Refused, as the last save was a moment ago; quitting saves the fourth action regardless.
  EXPECT_FALSE(engine->SaveCounters());
  EXPECT_EQ(kept(), 3);
  core::Application::Quitting();
  EXPECT_EQ(kept(), 4);
}

TEST_F(RemoteActionsTest, ADisposedEngineSendsNothingUntilRequestsAreEnabled) {
  const logging::Capture log;
  answers = {{.status = 500}};
  engine = core::Make<RemoteActions>(profile, popups);
  engine->Dispose();
  core::Frame::Step(60);
  EXPECT_EQ(requests.size(), 1);
  EXPECT_FALSE(engine->IsNetworkEnabled());
  engine->EnableApiRequests();
  core::Frame::Step(0.1f, 12);
  EXPECT_EQ(requests.size(), 2);
  EXPECT_TRUE(engine->IsNetworkEnabled());
  EXPECT_EQ(Reported("ra:enable-api-requests"), R"({"player_public_id":"me"})");
}

TEST_F(RemoteActionsTest, NothingHappensWhenItIsSwitchedOffOrGone) {
  profile.settings.enabled = false;
  logging::Capture log;
  Start("{}");
  EXPECT_TRUE(requests.empty());
  EXPECT_NE(Reported("ra:sdk-initialization-cancel").find("disabled by remote-config"), std::string::npos);

  profile.settings.enabled = profile.settings.enablePollingOfGetRules = true;
  Start(R"({"triggers":[{"event_name":"E","rules":[{"action":{"id":1}}]}],"actions":[{"id":1,"type":"a"}]})");
  // Sent without a frame, so the event is still waiting when the engine goes.
  analytics->SendEvent("E");
  engine = nullptr;
  Send("E");
  core::Frame::Step(60);
  EXPECT_TRUE(executed.empty());
  EXPECT_EQ(requests.size(), 1);
}

}  // namespace
}  // namespace platform
