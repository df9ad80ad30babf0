/*
 * Builds the menu pages that concern the account: currency, events, tours, migration and boosters.
 * Each constructor gathers options and hands them to Add, then keeps the connection so that the
 * page stays shown as long as the object lives. Value rows read the session's caches or cheats
 * client anew whenever they are asked, and rows for the cheats' parameters point straight at the
 * object's fields. Buttons mostly pass a cheat's name to MetagameCheatsClient::Ask, which only
 * logs it; a few act on the services directly. The session is held by reference, so it must
 * outlive these objects.
 */
#include "configuration/runtime_configuration.h"
#include "devtools/pages/cheat_pages.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/champion_badge.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/screens/offers/purchase_handler.h"

namespace devtools {

namespace {

using metagame::MetagameCacheCollection;
using metagame::MetagameChampionBadgeCache;

// Within int32_t, so the cast back into an int32_t field can't overflow.
constexpr Range kAmounts{0, INT32_MAX, 1};

// Keeps the bare pointer to the cheat's name until the button is pressed, so pass a string literal
// or something that lives as long.
Option Ask(const DeveloperSession& session, std::string name, Category category, const char* cheat) {
  return Action(std::move(name), std::move(category), [&session, cheat] { session.Cheats.Ask(cheat); });
}

// An amount in the account, read from the back end. Editing it asks the back end for a change.
Option Amount(const DeveloperSession& session, std::string name, Category category, double step,
              std::function<double()> get, const char* cheat) {
  return Number(std::move(name), std::move(category), {0, INT32_MAX, step}, std::move(get),
                [&session, cheat](double) { session.Cheats.Ask(cheat); });
}

std::string YesNo(bool value) { return value ? "yes" : "no"; }

// Dereferences the caches without a check, so callers test the services first. A client is made
// for each use, so it works with the caches of the current session.
metagame::MetagameChampionBadgeClient BadgeClient(const ui::Services& services) {
  const MetagameCacheCollection& caches = *services->Caches;
  return metagame::MetagameChampionBadgeClient(services->ClientQueue, caches.ChampionBadgeCache,
                                               caches.PlayerCache);
}

// Without a current badge nothing happens, a free one is claimed without a purchase, and any other
// goes through the purchase handler. The services must not be null.
void PurchaseChampionBadge(const ui::Services& services) {
  const metagame::ChampionBadge* badge = services->Caches->ChampionBadgeCache->CurrentBadge();
  if (!badge) return;
  if (badge->IsFree()) return BadgeClient(services).ClaimFreeChampionBadge().Forget();
  analytics::PurchaseAnalyticsDTO report;
  report.Location = "Cheats";
  // This function lets go of the handler at once, so it outlives RequestPurchase only while
  // something else shares it.
  std::make_shared<ui::BasicPurchaseHandler>(
      services, ui::BasicPurchaseHandler::Product{badge->ProductSKU, "", "champion_badge"}, std::move(report))
      ->RequestPurchase();
}

std::vector<Option> BadgeOptions(const DeveloperSession& session) {
  const Category badge{"Champion Badge", 14};
  // Wraps a reader of the badge cache in a read-only row. The fixed std::string result makes Read
  // return an empty string without a session, so the row is then blank rather than "no" or "0".
  const auto tell = [&](const char* name, auto read) {
    return Line(name, badge, [&session, read] {
      return session.Read([read](const MetagameCacheCollection& caches) -> std::string {
        return read(*caches.ChampionBadgeCache);
      });
    });
  };
  std::vector<Option> options{
      tell("Has Badge", [](const MetagameChampionBadgeCache& cache) { return YesNo(cache.HasBadge()); }),
      tell("Gems", [](const auto& cache) { return std::to_string(cache.Current().HardCurrency); }),
      tell("Level", [](const auto& cache) { return std::to_string(cache.Current().Level); }),
      tell("Tour", [](const auto& cache) { return cache.Current().TourId; }),
      tell("Is Expired", [](const auto& cache) { return YesNo(cache.IsExpired()); }),
      tell("Used Last Chance", [](const auto& cache) { return YesNo(cache.Current().UsedLastChance); })};
  // std::pair stores the literals as plain pointers, so names of different lengths fit one list
  // and stay valid for as long as the buttons do.
  for (const auto& [name, cheat] :
       {std::pair("Set Empty", "SetChampionBadgeEmpty"), std::pair("Set Min", "SetChampionBadgeMin"),
        std::pair("Set Max", "SetChampionBadgeMax"), std::pair("Expire", "ExpireChampionBadge"),
        std::pair("Reset", "ResetChampionBadge")})
    options.push_back(Ask(session, name, badge, cheat));
  // The services are tested at the press and not while building the page, as a session may start
  // or end in between.
  options.push_back(Action("Use Last Chance", badge, [&session] {
    if (session.Services) BadgeClient(session.Services).UseLastChance().Forget();
  }));
  options.push_back(Action("Purchase", badge, [&session] {
    if (session.Services) PurchaseChampionBadge(session.Services);
  }));
  return options;
}

// Marks the tutorial as unseen in the player cache. Two categories use this row under the same
// name, so only the heading and `seen` tell them apart.
Option ResetTutorial(const DeveloperSession& session, Category category,
                     metagame::MetagamePlayerCache::Seen seen) {
  return Action("Reset Tutorial (replay first-time)", std::move(category), [&session, seen] {
    if (session.Services) session.Services->Caches->PlayerCache->SetSeen(seen, false);
  });
}

// Writes one block of text per event, ongoing ones first. The blocks are filled once, when the
// option is shown, and don't follow later changes to the cache.
void ListEvents(ui::theme::Parent page, const metagame::IMetagameEventsCache& events) {
  for (const auto& some : {events.AllOnGoing(), events.AllUpcoming()})
    for (const std::shared_ptr<metagame::EventItem>& event : some) {
      std::string text = "Event Type: " + std::string(core::Name(event->Type));
      for (const auto& [name, date] : {std::pair("Visible Date", event->VisibleDate),
                                       {"Start Date", event->StartDate},
                                       {"End Date", event->EndDate},
                                       {"Removal Date", event->RemovalDate}})
        text += "\n" + std::string(name) + ": " + date.Format("yyyy-MM-dd HH:mm:ss");
      // Created empty, because tags must be off before the text goes in: metadata may hold
      // characters that would otherwise be read as markup.
      ui::Text& shown = ui::theme::CreateText(
          page, "", ui::theme::Plain(core::Color::White, 34).At(ui::Align::Left).Wrapped());
      shown.GetObject().name = event->Id;
      shown.SetTags(false);
      shown.SetText(text + "\nMeta Data: " + json::Write(event->Metadata));
    }
}

}  // namespace

// The ticket rows point at fields of this object. `_page` is declared after them and so destroyed
// first, which takes the page away before its values go; the other classes here depend on the same
// order.
CurrencyCheats::CurrencyCheats(DeveloperSession& session) {
  const Category currency{"Currency", 1}, stats{"Stats", 2}, tickets{"Player Tickets", 3};
  const MetagameCheatsClient& cheats = session.Cheats;
  _page =
      Add({"Currency / Stats",
           {Amount(
                session, "Coins", currency, 100, [&cheats] { return double(cheats.GetCoins()); }, "SetCoins"),
            Amount(
                session, "Gems", currency, 100, [&cheats] { return double(cheats.GetGems()); }, "SetGems"),
            Amount(
                session, "Wins", stats, 1, [&cheats] { return cheats.GetWins(); }, "SetWins"),
            Amount(
                session, "Losses", stats, 1, [&cheats] { return cheats.GetLosses(); }, "SetLosses"),
            Choice("Kind", tickets, &_ticketKind), Switch("Free", tickets, &_free),
            Number("Amount", tickets, kAmounts, &_amount),
            Ask(session, "Add Ticket", tickets, "AddPlayerTokens")}});
}

EventsCheats::EventsCheats(DeveloperSession& session) {
  using Seen = metagame::MetagamePlayerCache::Seen;
  // The numbers order the headings, whatever the order of the options: Grand Tour (0, the
  // default), Tower of Fortune (2), Tournament (13), Champion Badge (14, from BadgeOptions), Free
  // Kick (15), Boss Mode (17).
  const Category tournament{"Tournament", 13}, tower{"Tower of Fortune", 2}, grandTour{"Grand Tour"},
      freeKick{"Free Kick", 15}, bossMode{"Boss Mode", 17};
  std::vector<Option> options{
      Number("Players' Quantity", tournament, {0, 1000, 5}, &_players),
      Number("Bracket Position", tournament, {1, 100, 1}, &_bracketPosition),
      Ask(session, "Add Players", tournament, "AddPlayersToTournament"),
      Ask(session, "Grant Victory to all Players", tournament, "GrantVictoryToAllPlayersOnTournament"),
      Ask(session, "Set Bracket Position", tournament, "SetPlayerBracketPosition"),
      Ask(session, "Add Random Match", tournament, "AddRandomWinOnTournament"),
      Ask(session, "Add Win", tournament, "AddWinOnTournament"),
      Number("Tower Floor", tower, {1, 60, 1}, &_towerFloor),
      Ask(session, "Set Tower of Fortune floor", tower, "SetTowerOfFortuneFloor"),
      Action("Reset Grand Tour popup", grandTour,
             [&session] {
               if (!session.Services) return;
               if (auto previous = session.Services->Caches->TrophyRoadCache->PreviousGrandTourSeason())
                 previous->SetSeenGrandTourSeasonEnd(false);
             }),
      Number("Score To Add", freeKick, {1, 1000, 1}, &_freeKickScore),
      Ask(session, "Advance Free Kick Pass", freeKick, "AddFreeKickPassScore"),
      ResetTutorial(session, freeKick, Seen::FreeKickTutorial),
      Number("Stage To Set", bossMode, {1, 99, 1}, &_bossModeStage),
      Ask(session, "Set Stage", bossMode, "SetBossModeStage"),
      ResetTutorial(session, bossMode, Seen::BossModeTutorial)};
  for (Option& option : BadgeOptions(session)) options.push_back(std::move(option));
  _page = Add({"Events", std::move(options)});
  // A page with a single option that draws the whole list itself. Its category is left empty, and
  // without a session nothing is drawn.
  _list = Add({"Event list", {{"Event list", {}, [&session](ui::theme::Parent page) {
                                 if (session.Services && session.Services->Caches)
                                   ListEvents(page, *session.Services->Caches->EventsCache);
                               }}}});
}

TourCheats::TourCheats(DeveloperSession& session) {
  // Equal priorities fall back on the order of the options, so the headings run Tours, Character
  // Trophy, Grand Tour, Leagues.
  const Category tours{"Tours", 3}, trophies{"Character Trophy", 3}, grandTour{"Grand Tour", 5},
      leagues{"Leagues", 5};
  std::vector<Option> options{Ask(session, "Unlock Next Tour", tours, "UnlockNextTour"),
                              Ask(session, "Unlock Tour 4", tours, "UnlockTour"),
                              Ask(session, "Unlock Last Tour", tours, "UnlockLastTour"),
                              Number("Trophy Amount", trophies, {INT32_MIN, INT32_MAX, 10}, &_trophies),
                              Ask(session, "Add/Remove Trophy", trophies, "GiveCharacterTrophies"),
                              Ask(session, "Set Trophy", trophies, "SetCharacterTrophies"),
                              Ask(session, "Create Leaderboard", grandTour, "CreateGrandTourLeaderboard")};
  for (const char* league : {"BEGINNER", "ROOKIE", "JUNIOR", "CHALLENGER", "MASTER", "GRAND SLAM"})
    options.push_back(
        Ask(session, "Change to " + std::string(league) + " league", leagues, "ChangeToLeague"));
  options.push_back(Ask(session, "Next League", leagues, "ChangeToNextLeague"));
  _page = Add({"Tour & League", std::move(options)});
}

MigrationCheats::MigrationCheats(DeveloperSession& session) {
  const Category setup{"Setup for migration"}, history{"Migration match history"},
      migrations{"Migrations", 33};
  _page = Add(
      {"Migration",
       {Number("Trophy Amount", setup, {INT32_MIN, INT32_MAX, 10}, &_trophies),
        Ask(session, "From Rudara 1", setup, "MigrateFromRudara1"),
        Ask(session, "From Rudara 2", setup, "MigrateFromRudara2"),
        Ask(session, "Insert dummy match result for selected character", history, "InsertDummyMatchResult"),
        Ask(session, "Re-run all in app migrations", migrations, "ResetInAppMigrations")}});
}

// The ids are the keys under which GetQuantity finds the boosters in the inventory cache. The
// views point at literals, so they never dangle.
std::string_view WildcardCheats::IdOf(WildcardKind kind) {
  switch (kind) {
    case WildcardKind::Common: return "4d27f572-bc23-45e5-8b2c-35f74990dc34";
    case WildcardKind::Rare: return "204416e8-e98f-473b-b33d-e7b245d84a3c";
    case WildcardKind::Epic: return "0dc0ff8c-a7ab-4ba9-b95c-1f8bc094010f";
    case WildcardKind::Character: return "52491ffe-64a2-4d1e-b748-9dc9b4db9343";
    case WildcardKind::String: return "0742d144-b43f-422c-a067-fc392bcc443b";
  }
  // Reached only by a value cast from outside the enumeration; without a default case, compilers
  // can warn when a new kind lacks an id.
  return "";
}

// Gives 0 without a session, which also keeps "Set To Zero" from asking for anything then.
int32_t WildcardCheats::GetQuantity(const DeveloperSession& session, WildcardKind kind) {
  return session.Read([kind](const MetagameCacheCollection& caches) {
    return (*caches.PlayerBoosterInventoryCache)[std::string(IdOf(kind))].Quantity;
  });
}

int32_t WildcardCheats::GetCap(const DeveloperSession& session, WildcardKind kind) {
  if (!session.Services || !session.Services->Configuration) return 0;
  const auto& wildcards = session.Services->Configuration->RemoteConfiguration().WildcardsConfiguration;
  // The configuration knows the cap for Character as "unique"; the other kinds go by their own
  // names.
  return wildcards.GetCap(kind == WildcardKind::Character ? "unique" : core::Name(kind));
}

// Quantity and Cap read `_kind` each time, so they follow the choice made in the row above.
WildcardCheats::WildcardCheats(DeveloperSession& session) {
  const Category wildcards{"Wildcards"};
  _page = Add(
      {"Boosters",
       {Choice("Kind", wildcards, &_kind),
        Line("Quantity", wildcards, [&session, this] { return std::to_string(GetQuantity(session, _kind)); }),
        Line("Cap", wildcards, [&session, this] { return std::to_string(GetCap(session, _kind)); }),
        Number("Amount", wildcards, {INT32_MIN, INT32_MAX, 1}, &_amount),
        Action("Add", wildcards,
               [&session, this] {
                 if (_amount != 0) session.Cheats.Ask("GiveBoosters");
               }),
        Action("Set To Zero", wildcards, [&session, this] {
          if (GetQuantity(session, _kind) > 0) session.Cheats.Ask("GiveBoosters");
        })}});
}

}  // namespace devtools
