#include "metagame/events/champion_badge.h"

#include <gtest/gtest.h>

#include "backend/events/event_calendar.h"
#include "backend/shop/champion_badges.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/offers/champion_badge_popup.h"
#include "ui/screens/offers/paying_player.h"

namespace ui {
namespace {

struct ChampionBadgeTest : PayingPlayerTest {
  // Fills the first badge, whose gems are free. Skips a special event, during which badges bring more gems.
  ChampionBadgeTest() {
    backend::Services& backEnd = backend->GetServices();
    const backend::CalendarEvent event = backend::FindEvent(backEnd, "champion_badge");
    const bool bringsMore = event.start <= backEnd.clock.Now();
    if (bringsMore) backEnd.clock.Move(event.end - backEnd.clock.Now());
    badge.UpdateInstancesCache(
        Wait(online->queue->RequestAsync("metagame.championBadgeHandler.getChampionBadgeInstances")));
    Change([&](json::Value& player) {
      player.Set("numberOfWins", 50);
      backend::ChampionBadges(backend->GetServices(), *online->account).Fill(100);
    });
  }
  void Change(const std::function<void(json::Value& player)>& change) {
    backend->GetServices().Change([&] {
      change(online->account->data);
      return json::Value();
    });
    LoadAll();
  }
  void LoadAll() {
    Load();
    LoadShop();
  }
  void Open() {
    screen->PresentViewController(CreateChampionBadgePopupViewController(
        services, std::make_shared<NullWalletViewController>(), "Test"));
  }
  // Returns the badge's level and gems, and the player's gems.
  std::array<int32_t, 3> State() const {
    return {badge.Current().Level, badge.Current().HardCurrency, Money().first};
  }
  void ExpectTheBackendToAgree() {
    const auto state = State();
    LoadAll();
    EXPECT_EQ(State(), state);
  }

  metagame::MetagameChampionBadgeCache& badge = *services->Caches->ChampionBadgeCache;
};

TEST_F(ChampionBadgeTest, TheFirstIsFreeAndTheNextOnesHaveAPrice) {
  ASSERT_EQ(State(), (std::array{1, 30, 100}));
  Open();
  online->lanes->PauseRequests();
  t.Click("Buy");
  t.Click("ChampionBadgePopupView/Close");
  t.Step(1);
  EXPECT_TRUE(t.Shown("ChampionBadgePopupView")) << "another popup would offer the same badge";
  online->lanes->ResumeRequests();
  ASSERT_TRUE(Until([&] { return badge.Current().Level == 2; }));
  EXPECT_EQ(State(), (std::array{2, 0, 130}));
  t.Step(2);  // the next badge appears
  t.Click("Buy");
  EXPECT_EQ(payer->asked, 0);  // the badge is empty
  t.Step(1);
  screen->DismissPresentedViewController(true);
  ExpectTheBackendToAgree();

  Change([&](json::Value&) { backend::ChampionBadges(backend->GetServices(), *online->account).Fill(30); });
  Open();
  t.Click("Buy");
  ASSERT_TRUE(Until([&] { return badge.Current().Level == 3; }));
  EXPECT_EQ(payer->asked, 1);
  EXPECT_EQ(State(), (std::array{3, 0, 250}));
  ExpectTheBackendToAgree();
}

TEST_F(ChampionBadgeTest, ABadgeThatIsGivenUpBeginsAnewWithTheNextMatch) {
  Change([](json::Value& player) {
    json::Value state = player["championBadge"];
    state.Set("expiresAt", "2020-01-01T00:00:00Z");
    player.Set("championBadge", state);
  });
  // An event puts the last chance off, also while the popup is open.
  badge.UpdateInstancesCache(json::Parse(R"({"championBadgeInstances": {"eventTypes": {}, "events": [
      {"startTime": "2020-01-01T00:00:00Z", "endTime": "2120-01-01T00:00:00Z"}]}})"));
  Open();
  t.Step(1);
  EXPECT_FALSE(badge.Current().UsedLastChance || t.Shown("GiveUp"));
  badge.UpdateInstancesCache(json::Parse(R"({"championBadgeInstances": {"eventTypes": {}, "events": []}})"));
  ASSERT_TRUE(badge.IsLastChance() && badge.ShouldShowChampionBadgePopup());
  t.Step(1);
  EXPECT_FALSE(badge.ShouldShowChampionBadgePopup());
  t.Click("GiveUp");
  ASSERT_TRUE(Until([&] { return !t.Shown("ChampionBadgePopupView"); }));
  EXPECT_EQ(State(), (std::array{1, 0, 100}));
  badge.UpdateAfterMatch(5);
  EXPECT_EQ(State(), (std::array{1, 5, 100}));
  backend->GetServices().Change([&] {
    backend::ChampionBadges(backend->GetServices(), *online->account).Fill(5);
    return json::Value();
  });
  ExpectTheBackendToAgree();
}

}  // namespace
}  // namespace ui
