/*
 * Runs a device against a local backend to check how counted events lead to popups, confirmed
 * actions and promotion links. The fixture writes the content, starts the backend and then builds
 * the player and the device. Tests send events with Do and compare what the device signalled, what
 * the analytics recorded and what the backend keeps in the player's account data. A test that goes
 * on watching after a restart of the device has to call Listen again, because the signals belong
 * to the services of one run.
 */
#include "platform/journeys/player_journey_manager.h"

#include "engine/core/log.h"
#include "engine/ui/driver.h"
#include "foundation/tasks/engine_main_thread_dispatcher.h"
#include "metagame/bad_line.h"
#include "metagame/online_platform.h"
#include "platform/api/recording_analytics.h"
#include "platform/links/cross_promo_service.h"
#include "platform/metagame/metagame_connection.h"
#include "platform/offers/popup_offers.h"

namespace platform {
namespace {

using metagame::OnlinePlatform;
using metagame::OnlinePlayer;
using Texts = std::vector<std::string>;

// Records addresses instead of opening them, so that a test can compare what a click would have
// opened.
struct Browser final : foundation::IUrlOpener {
  void OpenUrl(const std::string& url) override { Opened.push_back(url); }
  Texts Opened;
};

// A player on the platform, with the journeys and promotions that come with this game.
struct PlatformJourneysTest : metagame::OnlineTest {
  PlatformJourneysTest() {
    foundation::EngineMainThreadDispatcher::Initialize();
    CopyContent();
    const std::filesystem::path own = content.parent_path();
    std::filesystem::copy(core::Folders::Content() / "popups", own / "popups",
                          std::filesystem::copy_options::recursive);
    std::filesystem::create_directories(own / "liveops");
    std::filesystem::copy(core::Folders::Content() / "liveops" / "journeys.json", own / "liveops");
    // The other rules stay as they are. With the list of triggers emptied, a popup that reaches
    // shown was caused by a journey.
    json::Value rules = json::ParseFile(core::Folders::Content() / "liveops" / "rules.json");
    rules.Set("triggers", json::Array());  // no rule shows a popup
    core::ReplaceFile(own / "liveops" / "rules.json", json::Write(rules));
    // The player and the device take a reference to the backend, so it has to exist before them.
    StartBackend();
    player = std::make_unique<OnlinePlayer>(*backend);
    // Reported wins are checked against this number, so it has to cover what the tests send: one
    // of them reports ten wins and then one more, 11 in all.
    player->account->data.Set("numberOfWins", 11);
    device = std::make_unique<OnlinePlatform>(*backend, *player, [this](auto& builder) {
      builder.WithAnalytics("", {.CustomAnalytics = analytics})
          .WithLiveOps({.GameId = 4})
          .WithMetagameConnection("127.0.0.1", backend->Port(), "default")
          .WithPopupOffers({.PopupLooks = {.Fonts = {{"default", &ui::Font::Bold()}}}}, nullptr)
          .WithPlayerJourney({})
          .WithCrossPromo(browser);
    });
    Listen();
  }
  // Starts the counting afresh on the services of the current run. It doesn't clear latest, which
  // may still hold a state from before a restart, so tests wait for states > 0 to know that a new
  // one has come.
  void Listen() {
    states = 0;
    shown.clear();
    listening = (*device)->PlayerJourney->OnSyncComplete.Add([this](const PlayerJourneyState& state) {
      ++states;
      latest = state;
    });
    watching =
        (*device)->Popups->OnPopupDelivered.Add([this](const std::string& id) { shown.push_back(id); });
  }
  // Sends events, and waits for the service's answer after each.
  void Do(const std::string& event, int times) {
    // Nothing is sent before a state with events has arrived. A failed assertion in here leaves
    // only this helper, and the calling test goes on.
    ASSERT_TRUE(Until([&] { return latest.events.has_value(); }));
    for (int i = 0; i < times; ++i) {
      // The count is taken before sending, so that an answer to an earlier event isn't mistaken
      // for the answer to this one.
      const int before = Count("player-journey:evaluate-request-success");
      analytics->SendEvent(event);
      ASSERT_TRUE(Until([&] { return Count("player-journey:evaluate-request-success") > before; }));
    }
  }
  // A recorded event starts with its name and a space. Searching for the space as well keeps
  // "cross-promo:view" from also counting "cross-promo:view-failed".
  int Count(const std::string& event) const {
    return int(std::ranges::count_if(analytics->Events,
                                     [&](const std::string& sent) { return sent.starts_with(event + " "); }));
  }
  bool IsDownloaded(const std::string& popup) const {
    return (*device)->Popups->GetCachedPopups().Value().contains(popup);
  }
  // Looks into the account data and not into the device's state, so true means that the
  // confirmation has reached the service.
  bool IsConfirmed(const char* journey, const char* action) const {
    return player->account->data["journeys"][journey]["confirmed"].Contains(action);
  }

  const std::shared_ptr<RecordingAnalytics> analytics = std::make_shared<RecordingAnalytics>();
  const std::shared_ptr<Browser> browser = std::make_shared<Browser>();
  // Members are destroyed from the last to the first: the connections go before the device they
  // listen to, and the device goes before the player it refers to.
  std::unique_ptr<OnlinePlayer> player;
  std::unique_ptr<OnlinePlatform> device;
  core::Connection listening, watching;
  PlayerJourneyState latest;
  int states = 0;
  Texts shown;
  ui::Driver t;
};

TEST_F(PlatformJourneysTest, TheThirdMatchAdvertisesASisterGameWhichIsThenInstalled) {
  // The popup has to be on the device before the third match asks for it.
  ASSERT_TRUE(Until([&] { return IsDownloaded("harborline"); }));
  Do("MatchFinished", 2);
  // Two matches are one too few. The steps give a popup that comes too early the time to show up.
  t.Step(3);
  EXPECT_EQ(shown, Texts{});
  Do("MatchFinished", 1);
  // Being shown and being confirmed are separate: the service learns of the confirmation through a
  // request of its own, which may take longer.
  ASSERT_TRUE(Until([&] { return !shown.empty() && IsConfirmed("sister", "sister-3"); }));
  EXPECT_EQ(Count("cross-promo:view"), 1);
  EXPECT_EQ(Count("cross-promo:view-failed"), 0);

  t.Click("Popup canvas/a[0]");
  ASSERT_TRUE(Until([&] { return !browser->Opened.empty(); }));
  CrossPromoService* promotions = (*device)->CrossPromo.get();
  const CrossPromoClickLink link = promotions->GetClickLink("harborline").value();
  EXPECT_EQ(browser->Opened, Texts{link.ShortUrl});
  EXPECT_EQ(link.TargetTenantId, "harborline:production");
  // Opening the link doesn't yet make the other game count as installed.
  EXPECT_FALSE(promotions->IsTargetAppInstalled(link));

  Do("MatchFinished", 1);
  t.Step(20);
  EXPECT_EQ(shown, Texts{"harborline"});  // shown only once

  const auto install = Wait(promotions->SimulateTargetInstallEvent(link));
  ASSERT_TRUE(install.IsSuccessful()) << install.Exception()->what();
  ASSERT_TRUE(install.Value().SourceCrossPromoClickLink);
  // The install has to be traced back to the very link that the click has opened.
  EXPECT_EQ(install.Value().SourceCrossPromoClickLink->Id, link.Id);

  // The list of installed apps is written before the restart, so that the new run finds the sister
  // game on the device.
  core::ReplaceFile(device->Folder() / "device-apps.json", R"(["com.orvaneworks.harborline"])");
  device->Restart();
  Listen();
  // Fetched again, because the earlier pointer belongs to the services from before the restart.
  promotions = (*device)->CrossPromo.get();
  size_t installs = 0;
  const core::Connection hearing =
      promotions->OnCrossPromoInstall([&](const std::vector<InstallEvent>& all) { installs = all.size(); });
  ASSERT_TRUE(Until([&] { return installs > 0 && states > 0; }));
  EXPECT_EQ(installs, 1);
  EXPECT_TRUE(promotions->IsTargetAppInstalled(link));
  t.Step(3);
  EXPECT_EQ(shown, Texts{});
}

TEST_F(PlatformJourneysTest, AnAdvertisementWaitsUntilItsServiceIsThere) {
  const std::filesystem::path controls = core::Folders::Data() / "backend" / "controls.json";
  const std::string confirming = "/api/v1/journey-instances/progress/sister-3";
  // Only the answer for this path is replaced, so the popup can be shown while its confirmation
  // fails. The pieces join to
  // {"answers":{"/api/v1/journey-instances/progress/sister-3":{"code":"DOZ-404"}}}.
  core::ReplaceFile(controls, R"({"answers":{")" + confirming + R"(":{"code":"DOZ-404"}}})");
  ASSERT_TRUE(Until([&] { return IsDownloaded("harborline"); }));
  Do("MatchFinished", 3);
  ASSERT_TRUE(Until([&] { return !shown.empty(); }));
  t.Step(1);
  EXPECT_FALSE(IsConfirmed("sister", "sister-3"));
  core::ReplaceFile(controls, "{}");
  // Once the service answers again, fetching the journeys is enough to have the missing
  // confirmation sent. The popup must not be shown a second time for it, so shown still has one
  // entry at the end.
  ASSERT_TRUE(Wait((*device)->PlayerJourney->GetPlayerJourneys()).IsSuccessful());
  ASSERT_TRUE(Until([&] { return IsConfirmed("sister", "sister-3"); }));
  EXPECT_EQ(shown, Texts{"harborline"});
}

// Links stay on the disk, and players could name any number of devices.
TEST_F(PlatformJourneysTest, APromotionHasOneLinkForAPlayerWhichFollowsThemToTheirLatestDevice) {
  // Keeps the action unconfirmed while the journeys are fetched twice below.
  core::ReplaceFile(core::Folders::Data() / "backend" / "controls.json",
                    R"({"answers":{"/api/v1/journey-instances/progress/sister-3":{"code":"DOZ-404"}}})");
  ASSERT_TRUE(Until([&] { return states > 0; }));
  // Writes three counted matches straight into the account, which makes the promotion due without
  // sending an event.
  player->account->data.Set("journeys", json::Parse(R"({"sister":{"count":3}})"));
  // Each round asks from another device. A link for each device would leave two files and so two
  // entries in devices; the one link that is kept has to name the second device.
  for (const char* id : {"first", "second"}) {
    player->account->data.Set("journeyData", json::Object({{"platform_aid", id}}));
    ASSERT_TRUE(Wait((*device)->PlayerJourney->GetPlayerJourneys()).IsSuccessful());
  }
  std::vector<std::string> devices;
  for (const auto& file :
       std::filesystem::directory_iterator(core::Folders::Data() / "backend" / "links" / "click"))
    devices.push_back(json::ParseFile(file)["source_device"]["aid"].Text());
  EXPECT_EQ(devices, Texts{"second"});
}

TEST_F(PlatformJourneysTest, APopupOfAJourneyShowsOnce) {
  Do("WonMatch", 10);
  ASSERT_TRUE(Until([&] { return !shown.empty() && IsConfirmed("cup", "cup-10"); }));
  Do("WonMatch", 1);
  device->Restart();
  // Taken after the eleventh win, so before also proves that this win showed nothing more. The
  // exchange leaves shown empty for the second run.
  const Texts before = std::exchange(shown, {});
  Listen();
  ASSERT_TRUE(Until([&] { return states > 0; }));
  t.Step(20);
  EXPECT_EQ(before, Texts{"cup-half"});
  EXPECT_EQ(shown, Texts{});
}

TEST_F(PlatformJourneysTest, AnEventCountsOnceAlsoWhenItsAnswerIsLost) {
  metagame::BadLine line("/api/v1/evaluate/WonMatch/sync", *backend);
  device->Restart();
  Listen();
  ASSERT_TRUE(Until([&] { return states > 0; }));
  Do("WonMatch", 1);
  // Two answers to a single event mean that the request was sent again. The repetition must not be
  // counted, so the journey stands at 1.
  EXPECT_EQ(line.answers, 2);
  EXPECT_EQ(player->account->data["journeys"]["cup"]["count"].Int(), 1);
}

TEST_F(PlatformJourneysTest, NobodyReportsMoreWinsThanTheyHave) {
  player->account->data.Set("numberOfWins", 1);
  Do("WonMatch", 3);
  Do("MatchFinished", 2);
  const json::Value& journeys = player->account->data["journeys"];
  // Three wins were reported, but numberOfWins allows just one. Finished matches aren't bound by
  // that number, so both of them count.
  EXPECT_EQ(journeys["cup"]["count"].Int(), 1);
  EXPECT_EQ(journeys["sister"]["count"].Int(), 2);
}

TEST_F(PlatformJourneysTest, APushCountsOnceAlsoAfterALoss) {
  MetagameConnection& metagame = *(*device)->MetagameConnection;
  int reconnections = 0;
  const core::Connection counting = metagame.OnReconnected.Add([&] { ++reconnections; });
  ASSERT_TRUE(Wait(metagame.Connect()).IsSuccessful());
  for (int loss = 0; loss < 2; ++loss) {
    const std::string tooLong(300'000, 'x');  // the server hangs up on clients that send so much
    // Each oversized request fails and costs the connection. The next round waits for the
    // reconnection, so the two losses can't merge into one.
    EXPECT_FALSE(Wait(metagame.Request("any", json::Object({{"text", tooLong}}))).IsSuccessful());
    ASSERT_TRUE(Until([&] { return reconnections > loss; }));
  }
  // One state at the start, one for Connect and one for each of the two reconnections make four.
  ASSERT_TRUE(Until([&] { return states >= 4; }));  // the state comes at the start and with each connection
  // Lets a state that is still on its way arrive before the count is taken. The push may then add
  // exactly one; if the lost connections had left handlers behind, it would be counted several
  // times.
  t.Step(1);
  const int before = states;
  const json::Value state = json::Object({{"journeyId", "pushed"}, {"state", 2}});
  backend->GetServices().push(player->id, "vezoduvivezazovod.playerjourney.clientpush",
                              json::Object({{"instanceStates", json::Array({state})}}));
  ASSERT_TRUE(Until([&] { return latest.instanceStates.at(0).journeyId == "pushed"; }));
  EXPECT_EQ(latest.instanceStates[0].ParseJourneyState(), JourneyState::PartOf);
  t.Step(1);
  EXPECT_EQ(states, before + 1);
}

TEST_F(PlatformJourneysTest, GamesAskForPlansAndAddWhatTheyKnowOfThePlayer) {
  PlayerJourneyManager& journeys = *(*device)->PlayerJourney;
  const auto configs = Wait(journeys.GetJourneyConfigs({"sister", "unknown", "cup"}));
  // Three plans were asked for and two come back: an unknown name is left out and doesn't fail the
  // request. The first result is that of "sister", as in the request.
  ASSERT_EQ(configs.Value().List.size(), 2);
  const JourneyStepConfig& step = configs.Value().List[0].Steps.at(0);
  EXPECT_EQ(step.Popup->PopupId, "harborline");
  const JourneyStepCounterConfig& counter = step.Counters.at(0);
  EXPECT_EQ(counter.ParseCounterTypeEnum(), JourneyStepCounterType::Individual);
  // This condition is why the third match matters in the other tests: the count has to be at least
  // 3. The target is kept as text.
  EXPECT_EQ(counter.Conditions.at(0).ParseComparisonTypeEnum(), JourneyComparisonType::GreaterThanOrEqual);
  EXPECT_EQ(counter.Conditions.at(0).TargetValue, "3");

  EXPECT_TRUE(
      Wait(journeys.UpdatePlayerData({{"level", "3"}, {"platform_aid", "x"}, {"", "y"}})).IsSuccessful());
  // The device's own value for platform_aid wins over the "x" from the game, while "level" is
  // taken over. The empty key doesn't make the call fail.
  const json::Value& data = player->account->data["journeyData"];
  EXPECT_EQ(data["level"].Text(), "3");
  EXPECT_EQ(data["platform_aid"].Text(), (*device)->DeviceInfo->System.Android->AndroidId);

  // Holding the manager keeps it alive beyond Dispose, so that a late call can be checked. It has
  // to fail with 400.
  const std::shared_ptr<PlayerJourneyManager> kept = (*device)->PlayerJourney;
  // Gives 0 for an exception that is no ApiError, so a match proves both the type and the status.
  const auto codeOf = [](const auto& result) {
    const auto* const error = dynamic_cast<const ApiError*>(result.Exception().get());
    return error ? error->StatusCode : 0;
  };
  EXPECT_EQ(codeOf(Wait(kept->GetJourneyConfigs({}))), 400);
  EXPECT_EQ(codeOf(Wait(kept->ConfirmAction("unknown"))), 404);
  (*device)->Dispose();
  EXPECT_EQ(codeOf(Wait(kept->GetPlayerJourneys())), 400);
}

TEST_F(PlatformJourneysTest, ClickLinksAreKeptUntilTheyExpire) {
  // On failure this gives the error's text in place of an id, which then shows up in a failed
  // comparison.
  const auto create = [&] {
    const auto link = Wait((*device)->CrossPromo->GenerateClickLink("tilewright"));
    return link.IsSuccessful() ? link.Value().Id : link.Exception()->what();
  };
  const std::string id = create();
  // While a link is valid, asking again gives the same one, also after a restart, when it can't
  // come from memory.
  EXPECT_EQ(create(), id);
  device->Restart();
  EXPECT_EQ(create(), id);

  const std::filesystem::path file =
      device->Folder() / "player" / "CrossPromoCache" / "click_links_cache.json";
  json::Value links = json::ParseFile(file), link = links["tilewright"];
  // One second in the past is enough to make the link expire. The file is changed before the
  // restart, so that the new run reads the changed entry.
  link.Set("expires_at", core::DateTime::Now().UnixSeconds() - 1);
  links.Set("tilewright", link);
  core::ReplaceFile(file, json::Write(links));
  device->Restart();
  EXPECT_FALSE((*device)->CrossPromo->GetClickLink("tilewright"));
  const std::string second = create();
  EXPECT_NE(second, id);

  core::ReplaceFile(file, "half a docu");
  const logging::Capture log;
  device->Restart();  // starts although the file is damaged
  // The damaged file no longer holds the second link, so a new one is made.
  EXPECT_NE(create(), second);
}

}  // namespace
}  // namespace platform
