#include "ui/screens/events/events.h"

#include "analytics/rudara_analytics.h"
#include "backend/matches/matchmaker.h"
#include "engine/core/folders.h"
#include "engine/core/frame.h"
#include "engine/core/json.h"
#include "engine/core/scene.h"
#include "engine/core/until.h"
#include "engine/ui/enclosures.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/blitz.h"
#include "metagame/events/gacha.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/events/blitz.h"
#include "ui/screens/events/event_kinds.h"
#include "ui/screens/events/sale_popup.h"
#include "ui/screens/gacha/academy.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/mainhub/popups/event_popups.h"
#include "ui/screens/match/match_kinds.h"
#include "ui/screens/shop/cards_grid_cell.h"
#include "ui/screens/trophyroad/trophy_road.h"

namespace ui {
namespace {

using configuration::MetagameEventType;

struct EventsTest : HubTest {
  metagame::MetagameEventsCache& Events() const { return *services->Caches->EventsCache; }

  // Waits until there is a card for each kind of event.
  void LoadEvents() {
    ASSERT_TRUE(Until([&] {
      return Events().TournamentCache()->IsAvailable() && Events().GachaCache()->IsAvailable() &&
             Events().BlitzCache()->IsAvailable();
    }));
  }
  bool Until(const std::function<bool()>& holds) const {
    return core::testing::Until(holds, [] { core::Frame::Step(0.02); });
  }
  void ShowEvents() {
    Show();
    t.Click("TabBar/Events");
    t.Step(3);
  }
};

TEST_F(EventsTest, TheListLeadsToEventsThatRunAndTellsOfOthers) {
  LoadEvents();
  ShowEvents();
  for (const auto& event : Events().AllOnGoing())
    EXPECT_TRUE(t.Shown("EventsListingView/" + std::string(core::Name(event->Type))));
  for (const auto& event : Events().AllOnGoing()) {
    metagame::EventItem open = *event, late = *event;
    open.EntryLimitDate = open.EndDate;
    late.EntryLimitDate = late.StartDate;
    EXPECT_FALSE(IsEntryOver(Events(), open));
    EXPECT_EQ(IsEntryOver(Events(), late), event->Type == MetagameEventType::Tournament);
  }
  t.Click("EventsListingView/UpcomingBullseye");
  EXPECT_FALSE(hub->Presenting());
  t.Click("EventsListingView/Bullseye");
  ASSERT_TRUE(Until([&] { return t.Shown("SuperBullseyeMainMenuView"); }));
  hub->OnApplicationBackKeyPressed();
  t.Step(3);
  for (int presses = 2; presses > 0; --presses) t.Click("EventsListingView/Gacha");
  EXPECT_TRUE(Until([&] { return t.Shown("GachaMainView"); }));
  core::RunUntilEnded(services->ClientQueue->RequestAsync("metagame.coinsPiggyBankHandler.get"));
  t.Step();
  EXPECT_FALSE(hub->PresentedViewController()->Presenting()) << "one is enough";
}

// The list arrives while the player is looking, as after the first login. Later it changes.
TEST_F(EventsTest, TheScreenFollowsWhatThereIs) {
  LoadEvents();
  const auto unknown = std::make_shared<metagame::EventItem>(*Events().EventsList()->Ongoing.front());
  unknown->Type = MetagameEventType::Undefined;
  metagame::EventsList list;
  list.Ongoing = {Events().EventsList()->Ongoing.front(), unknown};
  Events().Update(std::make_shared<metagame::EventsList>(list));
  ShowEvents();
  EXPECT_TRUE(t.Shown("EventsListingView/events_ongoing_title"));
  EXPECT_FALSE(t.Shown("EventsListingView/events_upcoming_title"));

  list.Ongoing = {unknown};  // the game can show none of these events
  Events().Update(std::make_shared<metagame::EventsList>(list));
  Events().NotifyObservers();
  t.Step(1);
  EXPECT_TRUE(t.Shown("EventTeaserView"));
  Events().RefreshEvents().Forget();
  ASSERT_TRUE(Until([&] { return Events().EventsList()->Ongoing.size() > 1; }));
  t.Step(1);
  EXPECT_TRUE(t.Shown("EventsListingView/Tournament"));
  EXPECT_FALSE(t.Shown("EventTeaserView"));

  std::erase_if(Events().EventsList()->Ongoing,
                [](const auto& event) { return event->Type == MetagameEventType::Tournament; });
  Events().Update(std::make_shared<metagame::EventsList>(*Events().EventsList()));
  Events().NotifyObservers();
  t.Step(1);
  EXPECT_FALSE(t.Shown("EventsListingView/Tournament"));
  EXPECT_TRUE(t.Shown("EventsListingView/FreeKick"));
}

TEST_F(EventsTest, APopupThatComesWhileAScreenFadesStaysOpen) {
  LoadEvents();
  Show();
  Events().GachaCache()->SetSeenGachaTutorial();
  const ViewController::Pointer screens[] = {
      CreateTrophyRoadMainViewController(services), CreateGachaMainViewController(services),
      core::Make<BlitzMainViewController>(hub->Context(), Events().AllOnGoing().front())};
  for (const ViewController::Pointer& screen : screens) {
    const std::string name = screen->View()->GetObject().name;
    hub->PresentViewController(screen);
    for (int frame = 0; frame < 100; ++frame) t.Step(0.1);
    if (screen == screens[0])
      t.Click("TrophyRoadMainView/Close");
    else
      hub->OnApplicationBackKeyPressed();
    EXPECT_TRUE(t.Shown(name));
    const auto popup = PopupUtil::CreatePopupViewController({}, {}, nullptr);
    PresentUntilClosed(core::Ref<ViewController>(hub), popup).Forget();
    for (int frame = 0; frame < 20; ++frame) t.Step(0.1);
    EXPECT_FALSE(t.Shown(name));
    EXPECT_TRUE(t.Shown("GenericPopupView")) << name;
    hub->DismissPresentedViewController(true);
    t.Step();
  }
}

// The list is often loaded again, even while a finger is on a card.
TEST_F(EventsTest, ATapCountsEvenIfTheListIsReloadedDuringIt) {
  LoadEvents();
  ShowEvents();
  const core::Vector2 place = t.Reach(t.Find("EventsListingView/Gacha"));
  input::Input::ReportTouch(1, input::TouchPhase::Began, place);
  t.Step();
  Events().Update(std::make_shared<metagame::EventsList>(*Events().EventsList()));
  Events().NotifyObservers();
  t.Step();
  input::Input::ReportTouch(1, input::TouchPhase::Ended, place);
  EXPECT_TRUE(Until([&] { return t.Shown("GachaMainView"); }));
}

// The screen tells beginners which tour opens the events. Its tabs stay visible.
TEST_F(EventsTest, BeginnersSeeWhenEventsOpen) {
  LoadEvents();
  services->Caches->PlayerCache->UpdateCache(json::Object({{"trophies", 0}, {"maxTrophies", 0}}));
  ShowEvents();
  EXPECT_EQ(t.Read("EventTeaserView/Message"), "Events open in tour 2.");
  EXPECT_TRUE(t.Shown("TabBar/Events"));
}

TEST_F(EventsTest, FeaturedStringsGreetOnceAndSalesOnceADay) {
  Show();
  const HubContext& context = *hub->Context();
  ASSERT_TRUE(Until([&] { return IsFeaturedStringDue(context); }));
  ShowFeaturedString(context).Forget();
  t.Step(1);
  EXPECT_FALSE(IsFeaturedStringDue(context));
  std::map<const ShopGoodsView*, float> seen;
  const core::Connection drawing = core::Frame::Add(core::Phase::Draw, "look at the goods", [&] {
    for (const ShopGoodsView* goods : core::Scene::FindAll<ShopGoodsView>()) {
      const Group* group = goods->GetObject().Get<Group>();
      const float alpha = group ? group->alpha : 1, before = std::exchange(seen[goods], alpha);
      EXPECT_GE(alpha, before) << "the shop's goods flash before they fade in";
    }
  });
  t.Click("FeaturedStringPopupView/Shop");
  EXPECT_TRUE(Until([&] { return hub->IsShown(MainHubTab::Shop); }));
  t.Step(0.5);
  EXPECT_FALSE(seen.empty());

  EXPECT_FALSE(IsSaleDue(context));
  configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
  remote.BlackFridayPopupConfiguration = {.Enabled = true, .MaxDiscountPercent = 40};
  remote.ExternalStoreConfiguration.LoginUrl = "https://shop.example";
  std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
      ->UpdateRemoteConfiguration(std::move(remote));
  EXPECT_TRUE(IsSaleDue(context));
  std::vector<std::string> events;
  const core::Connection reporting = analytics::RudaraAnalytics::OnEventSubmit.Add(
      [&](const analytics::EventInfo& event) { events.push_back(event.Name); });
  ShowSale(context).Forget();
  EXPECT_FALSE(IsSaleDue(context));
  t.Step(1);
  for (int press = 0; press < 2; ++press) hub->OnApplicationBackKeyPressed();
  EXPECT_EQ(std::ranges::count(events, "BlackFridayPopupClickedExit"), 1);

  const auto sale = CreateBlackFridayPopupViewController(40);
  bool goes = false;
  const core::Connection going = sale->GoesToStore.Add([&] { goes = !t.Shown("BlackFridayPopupView"); });
  hub->PresentViewController(sale);
  t.Step(1);
  t.Click("BlackFridayPopupView/Store");
  t.Until([&] { return goes; });
}

// Each new kind of event or match must be added in several places. This test names the ones that were
// forgotten.
TEST(EventKinds, EveryEventHasACardAndEveryMatchAnEnd) {
  const auto content = [](const char* name) {
    return json::ParseFile(core::Folders::Content() / "metagame" / (std::string(name) + ".json"));
  };
  Localization::SetPreferredLanguageAsync("en").Forget();
  const json::Value calendar = content("event_calendar"), rules = content("matches"),
                    matches = rules["forfeitAllowed"];
  for (const auto& [type, rule] : calendar.Members()) {
    if (rule["isListed"] == json::Value(false)) continue;
    const EventKind* const kind = EventKind::Of(metagame::EventItem::Decode(type));
    ASSERT_TRUE(kind) << type << ": not in event_kinds.cpp";
    for (const std::string_view key : {kind->NameKey, kind->DescriptionKey})
      EXPECT_NE(Localizer::Localize(key).Text, key) << "content/texts/en/events.json";
  }
  for (const json::Member& match : matches.Members())
    EXPECT_NO_THROW(MatchKind::Of(match.key)) << match.key << ": not in match_kinds.cpp";
  for (const backend::MatchKind& kind : backend::MatchKinds())
    for (const char* list : {"forfeitAllowed", "disconnectionForfeitAllowed"})
      EXPECT_TRUE(rules[list].Contains(kind.matchType))
          << kind.matchType << ": not in matches.json, " << list;
  Localization::Reset();
}

}  // namespace
}  // namespace ui
