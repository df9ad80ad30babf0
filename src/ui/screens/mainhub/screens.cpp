/*
 * Builds the main hub in chosen states and lists each one under a name in a table. A maker first
 * writes the state it needs into the caches or the configuration behind `services`, then creates
 * the hub, whose popups are emptied. Makers for a tab or a screen inside the hub also pass a step
 * that runs shortly after the hub exists. State has to be written before the code that reads it
 * runs, and no maker restores what it changed, so the order of the table matters too.
 */
#include "configuration/runtime_configuration.h"
#include "engine/core/error.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/champion_badge.h"
#include "metagame/inventory/card_trade_cache.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "presentation/assembly/match_art.h"
#include "ui/screens/lineup/champions.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"
#include "ui/screens/mainhub/sample_hub.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/shop/shop.h"
#include "ui/screens/trophyroad/star_champion_widgets.h"

namespace ui {

namespace {

// Unloads the arena together with the hub.
struct SampleArt final : presentation::MatchArt {
  using MatchArt::MatchArt;
  ~SampleArt() override { Arenas.Unload(); }
};

std::shared_ptr<MainHubViewController> CreateHub(const Services& services) {
  // The art is made anew for each hub and handed straight to it. Nothing here keeps a second
  // reference that would hold the arena loaded.
  const auto hub = CreateMainHubViewController(
      services, core::Make<SampleArt>(services->AssetBundleLibrary, services->Configs->TourConfig));
  hub->Context()->Popups->Popups = {};  // no popup covers the hub
  return hub;
}

ViewController::Pointer MakeHub(const Services& services) {
  // The badge has to be in the cache before the hub is built. Makers that start from CreateHub or
  // MakeHubThenOpen don't get this badge.
  services->Caches->ChampionBadgeCache->UpdateCache(
      json::Object({{"championBadge", json::Parse(R"({"hardCurrency": 120, "level": 2, "tourID": "Tour2",
          "refuseCount": 0, "usedLastChance": false, "expiresAt": "1970-01-01T00:00:00Z"})")}}));
  return CreateHub(services);
}

// Home with widgets, which operators may choose for some players.
ViewController::Pointer MakeHubWithWidgets(const Services& services) {
  // Works on a copy and hands the whole of it back, so the other remote settings keep their
  // values.
  configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
  remote.MainMenuWidgets.Enabled = true;
  // The services hold the configuration as const, hence the cast. The flag isn't switched back
  // afterwards.
  std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
      ->UpdateRemoteConfiguration(std::move(remote));
  return MakeHub(services);
}

using Seen = metagame::MetagamePlayerCache::Seen;

ViewController::Pointer MakeLineup(const Services& services) {
  services->Caches->PlayerCache->SetSeen(Seen::SignatureMoveTutorial);
  return MakeHubThenOpen(services, [](MainHubViewController& hub) { ShowLineup(hub); });
}
// The guide for a player who has heard of level caps.
ViewController::Pointer MakeLineupGuide(const Services& services) {
  services->Caches->PlayerCache->SetSeen(Seen::CapLevelPopup);
  return MakeLineup(services);
}
// The guide for a player who has a second champion.
ViewController::Pointer MakeChampionGuide(const Services& services) {
  // The step is 0 while the hub is being created. It becomes 1 only in the delayed callback, just
  // before the Champions tab is shown.
  services->Caches->TutorialCache->SetTutorialStep("unlock_champion_tutorial", 0);
  // The lambda must not capture anything, because `next` is a plain function pointer. It therefore
  // reaches the services through the hub's context.
  return MakeHubThenOpen(services, [](MainHubViewController& hub) {
    hub.Context()->Services->Caches->TutorialCache->SetTutorialStep("unlock_champion_tutorial",
                                                                    1);  // marks it as done for later screens
    hub.Show(MainHubTab::Champions);
  });
}

// The guide for a player who hasn't played a match yet.
ViewController::Pointer MakeNewcomerGuide(const Services& services) {
  metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  // Adding the negated count brings it to zero: a player with 12 wins gets -12 added. The losses
  // go the same way.
  player.IncreaseWins(-player.Profile().Wins);
  player.IncreaseLosses(-player.Profile().Losses);
  services->Caches->TutorialCache->SetTutorialStep("v2_metagame_upgrade_tutorial", 0);
  return CreateHub(services);
}
// The guide for a player whose last match has brought the first badge.
ViewController::Pointer MakeBadgeGuide(const Services& services) {
  services->Caches->ChampionBadgeCache->UpdateCache(
      json::Object({{"championBadge", json::Parse(R"({"hardCurrency": 5, "level": 1, "tourID": "Tour1",
          "refuseCount": 0, "usedLastChance": false, "expiresAt": "1970-01-01T00:00:00Z"})")}}));
  services->Caches->TutorialCache->SetTutorialStep("champion_badge_tutorial", 1);
  return CreateHub(services);
}

ViewController::Pointer MakeChampions(const Services& services) {
  return MakeHubThenOpen(services, [](MainHubViewController& hub) { hub.Show(MainHubTab::Champions); });
}

ViewController::Pointer MakeStarChampionChoice(const Services& services) {
  return MakeHubThenOpen(services, [](MainHubViewController& hub) {
    ShowStarChampionChange(hub);
    // The lookup runs in the same callback, right after the change screen was asked for, so it
    // finds only a button that exists under the hub's view by then.
    if (const auto* change = hub.TView().GetObject().GetInChildren<ButtonChangeStarChampionView>())
      change->Clicked();  // newcomers don't have this button
  });
}

ViewController::Pointer MakeShop(const Services& services) {
  return MakeHubThenOpen(services, [](MainHubViewController& hub) { hub.Show(MainHubTab::Shop); });
}

// The section is a template argument rather than a parameter, so the lambda can use it without a
// capture and still convert to the function pointer that MakeHubThenOpen takes. Each instantiation
// also fits into the table like an ordinary maker.
template <ShopViewController::Section section>
ViewController::Pointer MakeShopAt(const Services& services) {
  return MakeHubThenOpen(services, [](MainHubViewController& hub) { ShowShop(hub, section); });
}

// The player has taken the trade of cards, and may buy the next one.
ViewController::Pointer MakeShopAfterTrade(const Services& services) {
  // The trade is claimed before the hub exists, so the shop is opened on the state that follows
  // it.
  services->Caches->MaxedCardTradeCache->ClaimTrade();
  return MakeShopAt<ShopViewController::Section::MaxedCards>(services);
}

ViewController::Pointer MakeLockedShop(const Services& services) {
  metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  // Clears both counts as MakeNewcomerGuide does, but leaves the tutorial steps alone.
  player.IncreaseWins(-player.Profile().Wins);
  player.IncreaseLosses(-player.Profile().Losses);
  return MakeShop(services);
}

// Makers that run in turn on the same services see what earlier ones left in the caches. The two
// that wipe wins and losses therefore stand last, and a new entry that needs a player with matches
// belongs above them.
constexpr ListedScreen kScreens[] = {
    {"MainMenuView", MakeHub, 2.5f},
    {"LineupView", MakeLineup, 3},
    {"LineupLevelCapTutorial", MakeLineupGuide, 4},
    {"SelectChampionTutorial", MakeChampionGuide, 4},
    {"ChampionBadgeGuide", MakeBadgeGuide, 4},
    {"MainMenuWithWidgetsView", MakeHubWithWidgets, 2.5f},
    {"EquipChampionView", MakeChampions, 2},
    {"ChooseStarChampionView", MakeStarChampionChoice, 2},
    {"ShopView", MakeShop, 2},
    {"ShopOffers", MakeShopAt<ShopViewController::Section::SpecialOffers>, 2},
    {"ShopPass", MakeShopAt<ShopViewController::Section::Season>, 2},
    {"ShopOutfits", MakeShopAt<ShopViewController::Section::Skins>, 2},
    {"ShopStrings", MakeShopAt<ShopViewController::Section::Consumables>, 2},
    {"ShopMoney", MakeShopAt<ShopViewController::Section::Gems>, 2},
    {"ShopTrades", MakeShopAt<ShopViewController::Section::MaxedCards>, 2},
    {"ShopTradesTaken", MakeShopAfterTrade, 2},
    {"LockedShopView", MakeLockedShop, 2},  // from here on, the player has played no match
    {"NewcomerGuide", MakeNewcomerGuide, 4},
};

}  // namespace

// Returns the hub at once. `next` runs later, from a sequence created on the hub's view, so its
// exceptions don't pass through this function.
ViewController::Pointer MakeHubThenOpen(const Services& services, void (*next)(MainHubViewController& hub)) {
  const auto hub = CreateHub(services);
  core::Sequence::Create(hub->TView())
      .Wait(0.1)
      .Call([self = core::Ref<MainHubViewController>(hub.get()), next] { next(*self); });
  return hub;
}

// Returns quietly if the player has unlocked the tour that the clubs configuration names, so code
// after the call can count on that tour.
void RequireClubs(const Services& services) {
  if (!services->Caches->PlayerCache->HasUnlockedTour(services->Configs->ClubsConfig->UnlocksOnTourId))
    throw core::InvalidOperation("this player has no clubs yet");
}

// constinit makes the compiler reject any initialiser that would have to run at startup, so the
// folder can be read during static initialisation elsewhere.
constinit const ScreenFolder MainHubScreens{"mainhub", kScreens, false, /*HasScene=*/true};

}  // namespace ui
