/*
 * Drives a PlayerJourney with a replaced HTTP transport: the journey asks for a state by GET,
 * sends events for evaluation by POST and confirms shown popups by PATCH. GET and PATCH are
 * answered at once from a table, while a POST waits until the test answers it. States also arrive
 * through the captured push receiver. The analytics, the popup screen and the files outlast a
 * journey, so a test can end one, start another from the same profile and check what it remembers.
 */
#include "platform/rules/player_journey.h"

#include "engine/core/engine_test.h"
#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "foundation/network/secure_networking.h"
#include "platform/api/recording_analytics.h"
#include "platform/rules/popup_screen.h"

namespace platform {
namespace {

using Texts = std::vector<std::string>;

// Requests go out by HTTP, and the test provides the answers.
struct PlayerJourneyTest : core::EngineTest {
  // Read before the constructor's body replaces the transport, and put back by the destructor.
  const decltype(foundation::SecureNetworking::Transport) network = foundation::SecureNetworking::Transport;
  const std::shared_ptr<RecordingAnalytics> analytics = std::make_shared<RecordingAnalytics>();
  std::shared_ptr<PopupScreen> popups = core::Make<PopupScreen>();
  std::vector<http::Request> requests;
  std::map<std::string, http::Response> answers;                   // by HTTP method
  std::deque<core::CompletionSource<http::Response>> evaluations;  // evaluations without an answer yet
  JourneyProfile::Take push;
  int32_t ready = 0;
  JourneyProfile profile;
  std::shared_ptr<PlayerJourney> journey;

  PlayerJourneyTest() {
    foundation::SecureNetworking::Transport = [this](http::Request request) {
      requests.push_back(request);
      if (request.method != "POST") return core::Task<http::Response>::Completed(answers[request.method]);
      return evaluations.emplace_back().GetTask();
    };
    answers["GET"] = {.status = 200, .body = State(false)};
    answers["PATCH"] = {.status = 200, .body = "{}"};
    profile.settings.ApiToken = "local";
    profile.settings.GameId = 4;
    // Longer than the time that passes in tests that keep this value, so no poll disturbs their
    // counts.
    profile.settings.PollingCooldown = 1000;
    profile.playerId = "me";
    profile.address = "http://journeys/";
    profile.folder = core::Folders::Data();
    profile.analytics = analytics;
    profile.popupTool = popups.get();
    profile.subscribe = [this](const std::string&, JourneyProfile::Take take) {
      push = std::move(take);
      return core::Connection();
    };
    profile.onReady = [this] { ++ready; };
  }
  ~PlayerJourneyTest() override {
    // The journey ends within a frame, which has to pass while the transport and the members it
    // uses are still in place.
    journey = nullptr;
    Step();
    foundation::SecureNetworking::Transport = network;
  }

  // Both forms tie the popup "half" to the action "cup-10"; isReached decides whether it is due.
  // The counter is 9 either way.
  static std::string State(bool isReached) {
    return R"({"events":["WonMatch"],"actions":[{"actionID":"cup-10","actionType":"popup","payload":"{\"id\":\"half\"}",)"
           R"("execute":)" +
           std::string(isReached ? "true" : "false") +
           R"(}],"instanceStates":[{"journeyId":"cup","individualCounters":[{"eventName":"WonMatch","counter":"9"}]}]})";
  }
  void Step(float seconds = 0.1f) const { core::Frame::Step(seconds); }
  // The former journey gets a frame to end before the next one is made, since both may use the
  // same folder.
  void Start() {
    journey = nullptr;
    Step();
    journey = core::Make<PlayerJourney>(profile);
    Step();  // sends its request
    Step();  // shows the popup
  }
  size_t Count(std::string_view method) const {
    return std::ranges::count(requests, method, &http::Request::method);
  }
  // Needs a waiting POST. The entry leaves the queue first, because completing it can send the
  // next event at once and so add a new entry.
  void AnswerEvaluation(const http::Response& response) {
    const auto source = evaluations.front();
    evaluations.pop_front();
    source.Complete(response);
  }
};

TEST_F(PlayerJourneyTest, TheServiceLearnsWhatPlayersDoAndWhatTheySaw) {
  Start();
  EXPECT_EQ(ready, 1);
  EXPECT_EQ(popups->Known, Texts{"half"});  // known as soon as the journeys are ready
  EXPECT_TRUE(popups->Asked.empty());
  analytics->SendEvent("WonMatch", {{"Tour", "Tour 4"}});
  std::string counter;
  const core::Connection news = journey->OnSyncComplete.Add([&](const PlayerJourneyState& state) {
    counter = state.instanceStates.at(0).individualCounters.at(0).counter;
  });
  AnswerEvaluation({.status = 200, .body = State(true)});
  Step();
  EXPECT_EQ(counter, "9");
  EXPECT_EQ(popups->Asked, Texts{"half"});
  popups->Show("half");

  const std::string base = "http://journeys/api/v1/";
  const std::tuple<std::string, std::string, std::string> expected[] = {
      {"GET", base + "player/me/journeys?game_id=4&eligibility=True", ""},
      {"POST", base + "evaluate/WonMatch/sync",
       R"({"game_id":4,"player_id":"me","event_parameters":{"Tour":"Tour 4"}})"},
      {"PATCH", base + "journey-instances/progress/cup-10",
       R"({"action_id":"cup-10","game_id":4,"player_id":"me"})"}};
  ASSERT_EQ(requests.size(), 3);
  for (size_t i = 0; i < 3; ++i) {
    EXPECT_EQ(std::tuple(requests[i].method, requests[i].url, requests[i].body), expected[i]);
    EXPECT_EQ(std::ranges::count(requests[i].headers,
                                 std::pair(std::string("Authorization"), std::string("Basic bG9jYWw="))),
              1);
  }
}

TEST_F(PlayerJourneyTest, ReportsOnlyWhatWasReadAndDone) {
  profile.reportsAll = true;
  Start();
  // Pushes a state with one action and returns the names of the reports that matter here, without
  // their prefix. For a name without a colon, find() + 1 would wrap to 0 and keep the whole name.
  const auto report = [&](const char* type, const char* action, const char* payload, bool isDue) {
    analytics->Events.clear();
    PlayerJourneyState state;
    state.actions = {{.actionID = action, .payload = payload, .actionType = type, .execute = isDue}};
    const logging::Capture log;
    push(state);
    std::string events;
    for (const std::string& event : analytics->Events) {
      const std::string name = event.substr(0, event.find(' '));
      if (name.ends_with("convert-action-success") || name.ends_with("conversion-error") ||
          name.ends_with("null-or-empty") || name.ends_with(":action-executed"))
        events += name.substr(name.find(':') + 1) + " ";
    }
    return events;
  };
  // A popup that isn't due is still read. The payload 7 is valid JSON but no object, so its
  // conversion fails. A reward needs both an action ID and a popup ID to be reported as done.
  EXPECT_EQ(report("popup", "1", R"({"id":"half"})", false), "popup-convert-action-success ");
  EXPECT_EQ(report("popup", "1", "7", false), "action-conversion-error ");
  EXPECT_EQ(report("crossPromoReward", "1", R"({"popupId":"half"})", true), "action-executed ");
  EXPECT_EQ(report("crossPromoReward", "", R"({"popupId":"half"})", true), "");
  EXPECT_EQ(report("crossPromoReward", "1", "{}", true), "");
}

TEST_F(PlayerJourneyTest, APopupShowsOnceWheneverTheProgramEnds) {
  answers["GET"].body = State(true);
  answers["PATCH"].status = 503;
  Start();
  popups->Show("half");
  // Copied while the journey still runs, so the files must hold the popup and its confirmation as
  // soon as it is shown, not just once the journey has ended.
  const auto killed = profile.folder / "killed";  // the files that a killed program leaves
  std::filesystem::create_directory(killed);
  for (const char* file : {"pj_ConfirmActionFile.bin", "pj_ActionExecutedList.bin"})
    std::filesystem::copy(profile.folder / file, killed);
  // The failed confirmation is repeated between 14 and 16 seconds after the first attempt.
  Step(14);
  EXPECT_EQ(Count("PATCH"), 1);
  Step(2);
  EXPECT_EQ(Count("PATCH"), 2);

  const std::filesystem::path folder = profile.folder;
  // In each folder, the first start sends the remembered confirmation and the second has none left
  // to send. The service still calls the popup due, yet Asked stays at the 1 from the start of the
  // test, because the files say that it was shown.
  for (const auto& left : {killed, folder}) {
    profile.folder = left;
    requests.clear();
    answers["PATCH"].status = 200;
    Start();
    EXPECT_EQ(Count("PATCH"), 1);
    Start();  // the popup is confirmed by now
    EXPECT_EQ(Count("PATCH"), 1);
    EXPECT_EQ(popups->Asked.size(), 1);
  }
  profile.settings.DaysCacheActions = 0;  // makes the remembered popups expire
  Start();
  EXPECT_EQ(popups->Asked.size(), 2);
}

TEST_F(PlayerJourneyTest, ThePlatformsClientReportsAPopupOnceHoweverOftenItShows) {
  answers["GET"].body = State(true);
  profile.reportsAll = profile.confirmsAgain = true;
  Start();
  for (int i = 0; i < 3; ++i) popups->Show("half");
  // Leaves time for a late or repeated report before they are counted.
  Step(20);
  EXPECT_EQ(std::ranges::count_if(analytics->Events,
                                  [](const std::string& event) {
                                    return event.starts_with("player-journey:action-executed ");
                                  }),
            1);
}

TEST_F(PlayerJourneyTest, ARefusedConfirmationWaitsForTheNextState) {
  answers["GET"].body = State(true);
  answers["PATCH"].status = 404;
  logging::Capture log;
  Start();
  popups->Show("half");
  // Unlike a 503, a 404 isn't tried again with time: 100 seconds bring no second request. The next
  // state that calls the action due brings it.
  Step(100);
  EXPECT_EQ(Count("PATCH"), 1);
  push(json::Read<PlayerJourneyState>(json::Parse(State(true))));
  EXPECT_EQ(Count("PATCH"), 2);
}

TEST_F(PlayerJourneyTest, AConfirmationThatCouldNotBeSentIsSentWithTheNextState) {
  answers["GET"].body = State(true);
  Start();
  // With requests off, showing the popup sends nothing. After the pushed state, exactly one
  // confirmation has gone out.
  journey->DisableApiRequests();
  popups->Show("half");
  EXPECT_EQ(Count("PATCH"), 0);
  journey->EnableApiRequests();
  push(json::Read<PlayerJourneyState>(json::Parse(State(true))));
  EXPECT_EQ(Count("PATCH"), 1);
}

TEST_F(PlayerJourneyTest, EndsAllTheSameWhenItsFilesCannotBeWritten) {
  answers["GET"].body = State(true);
  answers["PATCH"].status = 503;  // so that both files are needed
  // A folder that isn't empty can't be replaced by a file, so saving fails for both.
  for (const char* file : {"pj_ConfirmActionFile.bin", "pj_ActionExecutedList.bin"})
    std::filesystem::create_directories(profile.folder / file / "in the way");
  const logging::Capture log;
  Start();
  popups->Show("half");
  journey = nullptr;
  Step();
  EXPECT_TRUE(log.Contains("can't be saved"));
  EXPECT_TRUE(analytics->Events.back().starts_with("player-journey:unregistering-routes"));
}

TEST_F(PlayerJourneyTest, PopupsThatFailAreTriedAgain) {
  answers["GET"].body = State(true);
  logging::Capture log;
  // A page that fails to load is asked for four times, the first time included. An invalid popup
  // ID isn't tried again by itself.
  for (const auto& [error, times] : {std::pair("page-failed-to-load", 4), {"invalid-popupid", 1}}) {
    Start();
    popups->Asked = {"half"};
    // Six rounds leave room for more attempts than the four expected; a round that adds none ends
    // the loop.
    for (int i = 0; i < 6; ++i) {
      const size_t before = popups->Asked.size();
      popups->OnPopupShowError("half", error);
      popups->OnPopupShowError("half", error);  // a repeated error changes nothing
      Step(16);
      Step();
      if (popups->Asked.size() == before) break;
    }
    EXPECT_EQ(popups->Asked.size(), times) << error;
    // A new state gives the invalid popup another chance, from 1 to 2, while the page that used up
    // its attempts stays at 4.
    push(json::Read<PlayerJourneyState>(json::Parse(State(true))));
    Step();
    EXPECT_EQ(popups->Asked.size(), times == 1 ? 2 : times) << error;
  }

  // During a match, the popup tool keeps the popup and later shows it by itself.
  Start();
  // Removes the request made during Start. The 40 seconds that follow are longer than the 16
  // within which a failed page was asked for again, so a repeat would show.
  popups->Asked.clear();
  popups->OnPopupShowError("half", "disabled-popup-by-game");
  Step(10);
  popups->Show("half");
  Step(30);
  EXPECT_TRUE(popups->Asked.empty());
}

TEST_F(PlayerJourneyTest, EventsGoOneByOneAndWaitWhileTheGameRests) {
  const auto win = [&](int times = 1) {
    for (int i = 0; i < times; ++i) analytics->SendEvent("WonMatch");
    return Count("POST");
  };
  const auto answer = [&](const std::string& state) {
    AnswerEvaluation({.status = 200, .body = state});
    return Count("POST");
  };
  logging::Capture log;
  // Start isn't used, because its frames would bring the first state before the event is sent.
  journey = core::Make<PlayerJourney>(profile);
  EXPECT_EQ(win(), 0);  // ignored before the first state is known
  Step();
  // Names are case-sensitive: this event isn't queued, as the three POSTs below belong to the
  // three wins.
  analytics->SendEvent("wonmatch");
  journey->DisableApiRequests();
  EXPECT_EQ(win(3), 0);
  journey->EnableApiRequests();
  EXPECT_EQ(Count("POST"), 1);
  // An answer releases the next waiting event, even if it can't be read as JSON. The third answer
  // finds nothing waiting, so the count stays 3.
  EXPECT_EQ(answer("half a docu"), 2);
  EXPECT_EQ(answer("{}"), 3);
  EXPECT_EQ(answer("{}"), 3);
  EXPECT_EQ(win(), 4);  // the list of events is still the same
  // An answer without "events" kept the old list, but an empty list replaces it, so the next win
  // is ignored.
  EXPECT_EQ(answer(R"({"events":[]})"), 4);
  EXPECT_EQ(win(), 4);
}

TEST_F(PlayerJourneyTest, ReportsOfEvaluationsAreNotEvaluated) {
  // If the reports about evaluations were evaluated themselves, one evaluation would cause the
  // next without end. The single POST belongs to the event that the test sends.
  profile.settings.AnalyticsEventsEnabled = {"player-journey:send-evaluate-request",
                                             "player-journey:evaluate-request-success",
                                             "player-journey:action-executed"};
  const std::string state =
      R"({"events":["player-journey:send-evaluate-request","player-journey:evaluate-request-success",)"
      R"("player-journey:action-executed"]})";
  answers["GET"].body = state;
  Start();
  analytics->SendEvent("player-journey:action-executed");
  EXPECT_EQ(Count("POST"), 1);
  AnswerEvaluation({.status = 200, .body = state});
  EXPECT_EQ(Count("POST"), 1);
}

TEST_F(PlayerJourneyTest, TheStateIsAskedForNowAndThen) {
  profile.settings.PollingCooldown = 60;
  answers["GET"].status = 500;
  logging::Capture log;
  Start();
  EXPECT_EQ(ready, 0);
  answers["GET"].status = 200;
  // The failed first request didn't make the journey ready; the poll after 60 seconds does.
  Step(61);
  EXPECT_EQ(ready, 1);
  journey->DisableApiRequests();
  Step(61);
  EXPECT_EQ(Count("GET"), 2);
  // 61 + 830 = 891 seconds are still within the pause of 900; the next 20 make 911.
  Step(830);
  EXPECT_EQ(Count("GET"), 2);
  Step(20);  // after 15 minutes, requests start again by themselves
  Step(61);
  EXPECT_EQ(Count("GET"), 3);
  EXPECT_TRUE(requests.back().url.ends_with("eligibility=False"));
  journey = nullptr;
  Step(61);
  EXPECT_EQ(Count("GET"), 3);
  EXPECT_EQ(ready, 1);

  profile.settings.FeatureToogle = {};  // without the feature, it only asks once
  // Made without Start, so that requests are off before a frame can send the first one.
  journey = core::Make<PlayerJourney>(profile);
  journey->DisableApiRequests();
  Step(61);
  EXPECT_EQ(Count("GET"), 3);
  journey->EnableApiRequests();
  Step(61);
  Step(61);
  EXPECT_EQ(Count("GET"), 4);
  EXPECT_TRUE(requests.back().url.ends_with("eligibility=True"));
  EXPECT_EQ(ready, 2);

  profile.settings.Enable = false;
  // A disabled journey asks for nothing, so the count stays 4, and its last event gives the
  // reason.
  Start();
  EXPECT_EQ(Count("GET"), 4);
  EXPECT_EQ(
      analytics->Events.back(),
      R"(player-journey:sdk-initialization-error {"error_message":"player journey sdk disabled by config"})");
}

}  // namespace
}  // namespace platform
