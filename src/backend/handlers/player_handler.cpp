#include <arpa/inet.h>

#include "backend/bags.h"
#include "backend/client_version.h"
#include "backend/clubs/club_bags.h"
#include "backend/events/closed_events.h"
#include "backend/events/daily_quests.h"
#include "backend/events/grand_tour.h"
#include "backend/events/minigames.h"
#include "backend/events/player_league.h"
#include "backend/friends.h"
#include "backend/handlers/handlers.h"
#include "backend/inventory.h"
#include "backend/shop/ad_videos.h"
#include "backend/titles.h"
#include "backend/visible_name.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "engine/core/fields.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "foundation/values/string_extensions.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/player/name_limits.h"

namespace backend {

// In earlier clients, < begins markup.
static bool IsValidName(const std::string& name) {
  return metagame::kPlayerNames.Allow(name) && IsVisibleName(name) &&
         name.find_first_of("<>") == std::string::npos;
}

// Operators name the newest build in client_versions.json, and the oldest that may still play.
static bool IsOlderThan(const char* which, const Session& session, const Services& services) {
  return IsOlderVersion(session.clientVersion,
                        services.documents.Content("client_versions").At(which).Text());
}

static void CheckVersion(const Request& request, const Services& services) {
  constexpr size_t longest = 100;  // the session keeps the version for as long as the client stays
  request.session.clientVersion = json::ToText(request.parameters["clientVersion"]).substr(0, longest);
  if (IsOlderThan("required", request.session, services))
    throw Refusal(foundation::TarrowCodes::UpgradeRequired, "there is a newer version");
}

// Players who return after a long time get a new character, or wildcards if they own all that there are now,
// and other rewards.
static void Welcome(Player& player, Services& services) {
  constexpr int64_t longTime = 14 * 86400;
  const int64_t now = services.clock.Now();
  const json::Value before = player.data["lastLogin"];
  player.data.Set("lastLogin", now);
  json::Value reengagement = player.data["reengagement"];
  const bool isBack = before.IsNumber() && now - before.Int() >= longTime;
  if (!isBack && !reengagement.IsObject()) return;
  if (isBack) reengagement = json::Object();
  reengagement.Set("firstSession", json::Object({{"isReengagementFirstSession", isBack}}));
  if (!isBack) return player.data.Set("reengagement", reengagement);

  const auto& switches = services.documents.Settings().ReengagementConfiguration;
  if (!switches.Enabled || !switches.WelcomeCharacterEnabled)  // a present would wait until they are on again
    return player.data.Set("reengagement", reengagement);
  const json::Value present = services.documents.Content("economy").At("welcomeBack");
  const metagame::ItemConfigCollection& cards = *services.documents.Configs().ItemsConfig;
  const json::Value& owned = player.data["inventory"]["items"];
  const auto isOwned = [&](const metagame::ItemConfig* character) {
    return owned.IsObject() && owned.Contains(character->Id);
  };
  auto characters = cards.GetAllItemsOfType(metagame::ItemType::CHARACTER);
  std::erase_if(characters, [&](const auto* character) {
    return cards.IsSecondary(character->Id) ||
           !character->MetagameInfo.MayBeDrawn(core::DateTime::FromUnixSeconds(now));
  });
  const auto unowned = std::ranges::find_if_not(characters, isOwned);
  const bool hasAll = unowned == characters.end();
  json::Value character = json::Object({{"isClaimed", false},
                                        {"characterId", hasAll ? foundation::kEmptyUuid : (*unowned)->Id},
                                        {"characterQuantity", hasAll ? 0 : 1},
                                        {"isUpgrade", false},
                                        {"rewardContent", present.At("rewards")}});
  if (hasAll) {
    character.Set("characterWildcard", metagame::MetagameBoostersConfig::kWildcardCharacterId);
    character.Set("characterWildcardQuantity", present.At("copies"));
  }
  reengagement.Set("welcomeCharacter", character);
  player.data.Set("reengagement", reengagement);
}

// Returns the profile of an inhabitant of the population. Their trophies tell how much they have played.
static json::Value ProfileOf(const Population::Inhabitant& inhabitant,
                             std::span<const Population::Card> playsWith, const Services& services) {
  constexpr int64_t coinsPerWin = 100;
  const metagame::ItemConfigCollection& cards = *services.documents.Configs().ItemsConfig;
  const int32_t percentWon = 50 + inhabitant.number * 7 % 15;
  const int32_t won = inhabitant.trophies * percentWon / 100, wins = won + inhabitant.winStreak;
  const int32_t lostLast = inhabitant.winStreak == 0 ? 1 : 0;  // no win streak: the last match was lost
  metagame::InventoryRecord owned;
  metagame::DeckRecord& deck = owned.decks.emplace_back();
  deck.equipped = deck.selected = true;
  deck.skin = foundation::kEmptyUuid;
  for (const Population::Card& card : playsWith) {
    owned.items[card.id] = {.ItemId = card.id, .Level = card.level, .Equipped = true};
    deck[cards.GetItemConfig(card.id).MetagameInfo.Type] = card.id;
  }
  json::Value inventory = json::From(owned, {.omitNull = true});
  inventory.Set("boosters", json::Object());
  const metagame::ClubSummary club = services.population.ClubSummaryAt(inhabitant.club);
  return json::Object(
      {{"name", inhabitant.name},
       {"trophies", inhabitant.trophies},
       {"maxTrophies", inhabitant.trophies},
       {"softCurrency", 0},
       {"totalEarned", wins * coinsPerWin},
       {"numberOfWins", wins},
       {"numberOfLosses", inhabitant.trophies - won + lostLast},
       {"winStreak", inhabitant.winStreak},
       {"maxWinStreak", std::min(inhabitant.winStreak + 3, wins)},
       {"createdAt", "2025-01-06T00:00:00Z"},  // where the event calendar begins
       {"vipTier", 0},
       {"league", json::Object({{"type", PlayerLeague::TypeOf(inhabitant.number, services)}})},
       {"club", json::Object({{"id", club.Id}, {"name", club.Name}, {"badge", club.Badge}})},
       {"inventory", inventory}});
}

// Returns the profile of a bot in a past match: the inhabitant whose name it borrowed, with the cards that it
// played.
static json::Value ProfileInMatch(const Player& asker, const json::Value& match, const Services& services) {
  const json::Value& history = asker.data["matchHistory"];
  if (history.IsArray())
    for (const json::Value& played : history.Items()) {
      if (played["matchId"] != match["matchID"] || played["createdAt"] != match["matchCreatedAt"]) continue;
      for (const bool hasLost : {false, true}) {
        const json::Value& member = played.At(hasLost ? "loserTeam" : "winnerTeam")[0];
        if (!foundation::IsEmptyUuid(member.At("publicId").Text())) continue;
        std::vector<Population::Card> cards;
        for (const json::Value& item : member.At("items").Items())  // the outfit comes last, and is skipped
          if (std::string id = item.At("id").Text(); services.documents.Configs().ItemsConfig->HasItem(id))
            cards.push_back({std::move(id), static_cast<int32_t>(item.At("level").Int())});
        Population::Inhabitant inhabitant = services.population.FindByName(
            member.At("name").Text(), static_cast<int32_t>(member.At("trophies").Int()));
        inhabitant.winStreak = hasLost ? 0 : std::max(inhabitant.winStreak, 1);
        return ProfileOf(inhabitant, cards, services);
      }
    }
  throw Refusal(foundation::TarrowCodes::NotFound, "there was no such match");
}

// Home announces the result of a club contest only in the week after it. Whoever was away then gets the bag
// now, before another result replaces it.
static void GiveMissedClubBags(Player& player, Services& services) {
  const auto club = Clubs(services).Of(player);
  if (!club) return;
  const int64_t lastWeek = ContestWeek::At(services.clock.Now()).start - ContestWeek::kSeconds;
  core::Guarded("The bags of a club's last contests", [&] {
    for (const ContestKind kind : {ContestKind::League, ContestKind::Slam}) {
      const std::optional<ClubContest::Result> result = ClubContest(services, kind, *club).LastResult();
      if (result && result->week != lastWeek) GiveLastBag(kind, *club, player, services);
    }
  });
}

// Returns what a player's own game loads after its login. Events that are over end before that.
static json::Value LoadPlayer(Player& player, Services& services) {
  CompleteLessons(player, services);
  Minigame::Join(services, player, /*isLoading=*/true);  // gives the prizes of events that are over
  GiveMissedClubBags(player, services);
  ExchangeUnknownBags(player, services);
  // The constructor ends a season that is over. Games ask for the trophy road before they load their player,
  // so this one has already heard of the season's prizes.
  if (GrandTourSeason::IsOn(services)) GrandTour(player, services).ForgetGivenPrizes();
  GiveWhatWaitsInClosedEvents(services, player);
  Inventory(player, services).Save();  // stores which decks are unlocked
  const Wallet wallet(player);
  json::Value answer = json::Object({{"publicId", player.id}});
  for (const char* key : {"accounts",
                          "changeNameCount",
                          "chests",
                          "createdAt",
                          "friendMatches",
                          "inventory",
                          "maxWinStreak",
                          "mu",
                          "name",
                          "numberOfLosses",
                          "numberOfWins",
                          "payer",
                          "providerUserPicURL",
                          "reengagement",
                          "sigma",
                          "signatureMoves",
                          "singularMilestonesCrossed",
                          "slowdownFactorSlope",
                          "tags",
                          "totalEarned",
                          "tutorials",
                          "winStreak"})
    if (player.data.Contains(key)) answer.Set(key, player.data[key]);
  for (const char* currency : {"trophies", "maxTrophies", "softCurrency", "hardCurrency"})
    answer.Set(currency, wallet.Balance(currency));
  answer.Set("vipTier", ShownVipTier(player));
  answer.Set("premium", json::Object({{"premium", player.data["premium"]}}));
  answer.Set("quests", DailyQuests(player, services).Answer());
  answer.Set("remainingAdVideosByPlacement", AdVideos(player, services).Remaining());
  answer.Set("league", PlayerLeague(player, services).Answer());
  return json::Object({{"player", answer}, {"match", services.matches.Of(player.id)}});
}

// Returns what anybody may know of a player.
static json::Value ProfileOf(Player& player, Services& services) {
  const Wallet wallet(player);
  const json::Value& data = player.data;
  json::Value answer =
      json::Object({{"league", data["league"].IsObject() ? data["league"] : json::Object({{"type", ""}})}});
  for (const char* key : {"createdAt", "inventory", "maxWinStreak", "name", "numberOfLosses", "numberOfWins",
                          "providerUserPicURL", "totalEarned", "winStreak"})
    if (data.Contains(key)) answer.Set(key, data[key]);
  answer.Set("vipTier", ShownVipTier(player));
  for (const char* currency : {"trophies", "maxTrophies", "softCurrency"})
    answer.Set(currency, wallet.Balance(currency));
  if (const auto club = Clubs(services).Of(player))
    answer.Set("club", json::Object({{"id", club->Id}, {"name", club->Name}, {"badge", club->Badge}}));
  if (json::Value title = WornTitle(player, services); !title.IsNull())
    answer.Set("equippedTitle", std::move(title));
  return answer;
}

namespace {

// Counts the accounts that begin at each address in the current hour.
class NewAccounts {
 public:
  // Throws a Refusal above the limit.
  void Add(uint32_t address, const Services& services) {
    if (const int64_t hour = services.clock.Now() / 3600; std::exchange(_hour, hour) != hour) {
      _byAddress.clear();
      _full.clear();
    }
    if (++_byAddress[address] <= services.controls.MaxNewAccounts(address)) return;
    if (_full.insert(address).second)
      logging::Warning(
          "No more accounts begin at {address} this hour: \"newAccountsAnHour\" in controls.json is the "
          "limit",
          {inet_ntoa({address})});
    throw Refusal(foundation::TarrowCodes::TooManyRequests, "too many accounts begin there");
  }

 private:
  int64_t _hour = 0;
  std::map<uint32_t, int64_t> _byAddress;
  std::set<uint32_t> _full;  // addresses that reached the limit, to log each once
};

}  // namespace

// Accounts and their logins.
void AddPlayerHandler(Routes& routes, Services& services) {
  // A game that hasn't loaded any documents yet sends no "documents".
  const auto welcome = [&](Player& player, const Request& request) {
    request.session.documents = services.documents.RetainVersion(
        json::ToText(request.parameters["documents"]), services.clock.Steady());
    player.data.Set("documents", *request.session.documents);
    request.session.isStarting = true;
    const Documents::Reading reading(services.documents, *request.session.documents);
    return json::Object({{"time", services.clock.NowInMilliseconds()},
                         {"remoteConfigs", services.documents.Content("remote_config")},
                         {"documents", *request.session.documents},
                         {"serverStack", services.stack}});
  };

  routes.Add("metagame.playerHandler.create",
             [&services, welcome, made = std::make_shared<NewAccounts>()](const Request& request) {
               CheckVersion(request, services);
               made->Add(request.session.address, services);
               const auto [player, accessToken] = services.players.Create();
               request.session.playerId = player.id;
               request.session.accessToken = accessToken;
               json::Value answer = welcome(player, request);
               answer.Set("playerAccessToken", accessToken);
               answer.Set("playerPublicID", player.id);
               return answer;
             });

  routes.Add("metagame.playerHandler.authenticate", [&services, welcome](const Request& request) {
    CheckVersion(request, services);
    Player& player = request.Asker();
    Welcome(player, services);
    json::Value answer = welcome(player, request);
    std::string newToken;                                         // empty: the old one stays
    if (request.parameters["isRestored"] == json::Value(true)) {  // the other device keeps the old one
      newToken = services.players.OfferToken(player);
      services.players.AcceptOfferedToken(player);
      request.session.accessToken = newToken;
    }
    answer.Set("newPlayerAccessToken", newToken);
    answer.Set("playerPublicID", player.id);  // support may have moved the token to another account
    return answer;
  });

  routes.Add("metagame.playerHandler.getPlayer", [&services](const Request& request) {
    json::Value answer = LoadPlayer(request.Asker(), services);
    request.session.isStarting = false;
    return answer;
  });

  routes.Add("metagame.playerHandler.getPublicProfile", [&services](const Request& request) {
    const Player& asker = request.Asker();
    const std::string& id = request.parameters.Text("playerPublicId");
    if (foundation::IsEmptyUuid(id)) return ProfileInMatch(asker, request.parameters, services);
    if (const auto number = Population::FindInhabitant(id)) {
      const Population::Inhabitant inhabitant = services.population.At(*number);
      return ProfileOf(inhabitant, services.population.DeckOf(inhabitant), services);
    }
    Player* const player = FindPerson(services.players, id);
    if (!player) throw Refusal(foundation::TarrowCodes::NotFound, "there is no such player");
    return ProfileOf(*player, services);
  });

  routes.Add("metagame.playerHandler.changeName", [&services](const Request& request) {
    Player& player = request.Asker();
    const std::string name = request.parameters.Text("name");
    if (!IsValidName(name)) return json::Object({{"isvalid", false}});
    const metagame::NameChangeConfig& change = services.documents.Configs().PacksConfig->NameChange;
    const int64_t count = player.data.At("changeNameCount").Int();
    if (count >= change.FreeNameChangeCount) Wallet(player).Pay("hardCurrency", change.NameChangeCost);
    player.data.Set("name", name);
    player.data.Set("changeNameCount", count + 1);
    return json::Object({{"isvalid", true}});
  });

  routes.Add("metagame.playerHandler.checkVersion", [&services](const Request& request) {
    return json::Object({{"updateAvailable", IsOlderThan("latest", request.session, services)}});
  });
}

}  // namespace backend
