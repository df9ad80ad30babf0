#include "backend/content_check.h"

#include "backend/client_version.h"
#include "backend/events/academy.h"
#include "backend/events/blitz.h"
#include "backend/events/boss_mode.h"
#include "backend/events/bullseye.h"
#include "backend/events/daily_quests.h"
#include "backend/events/event_calendar.h"
#include "backend/events/grand_tour.h"
#include "backend/events/minigames.h"
#include "backend/events/player_league.h"
#include "backend/events/prize_wheels.h"
#include "backend/events/season_track.h"
#include "backend/events/tournaments.h"
#include "backend/events/tower.h"
#include "backend/first_days.h"
#include "backend/matches/matchmaker.h"
#include "backend/references.h"
#include "backend/shop/ad_videos.h"
#include "backend/shop/champion_badges.h"
#include "backend/shop/offers.h"
#include "backend/shop/store.h"
#include "backend/shop/store_check.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "engine/core/date_time.h"
#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/unknown_members.h"
#include "match/rules/bot/bot_config.h"
#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/physics_attributes.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

struct ClientVersions {
  std::string required, latest;
};

}  // namespace backend

FIELDS(backend::ClientVersions, {"required", &R::required}, {"latest", &R::latest})

namespace backend {

// Throws for the first prize that doesn't exist.
static void Give(const json::Value& prizes, const std::string& place, Player& player, Services& services) {
  try {
    Wallet(player).Grant(services, prizes);
  } catch (const core::Error& error) {
    throw core::Format(place + ": " + error.what());
  }
}

// Gives the prizes of all markers at once. One by one, each would read the player's cards anew, and all
// players would wait for that.
static void GiveMarkers(const std::string& document, Player& player, Services& services) {
  const json::Value road = services.documents.Content(document);
  json::Value all = json::Array();
  for (const json::Value& marker : road.At("markers").Items()) {
    const json::Value prizes = PrizesOf(marker);
    if (prizes.Size() == 0 && marker["type"] != json::Value("feature-celebration"))
      throw core::Format(document + "/markers/" + json::ToText(marker["trophyCount"]) +
                         "/rewards: there is no prize");
    for (const json::Value& prize : prizes.Items()) all.Add(prize);
  }
  Give(all, document + "/markers/rewards", player, services);
}

// Throws unless this bag can be opened in this tour. An empty tour stands for the player's own.
static void CheckBag(const std::string& place, const std::string& type, const std::string& tour,
                     const Services& services) {
  const auto* const bag = services.documents.Configs().BagsConfig->GetMatchBagConfigWithType(type);
  if (!bag || (!tour.empty() && !bag->PrizePerTour.contains(tour)))
    throw core::Format(place + ": there is no bag " + type + (bag ? " in " + tour : ""));
}

static void CheckBags(const std::string& place, const metagame::LeagueRewardsInfo& prizes,
                      const Services& services) {
  for (const metagame::LeagueRewardInfo& prize : prizes)
    for (const auto& [bag, count] : prize.Chests) CheckBag(place, bag, prize.ChestTourId, services);
}

static void CheckClientVersions(const ClientVersions& versions) {
  for (const std::string& version : {versions.required, versions.latest})
    if (version.find_first_not_of("0123456789.") != version.npos)
      throw core::Format("client_versions: \"" + version +
                         "\" is no version, which only has digits and dots");
  if (!versions.latest.empty() && IsOlderVersion(versions.latest, versions.required))
    throw core::Format("client_versions/required: " + versions.required + " is later than the latest, " +
                       versions.latest);
}

static void CheckOpeningHours(const json::Value& calendar) {
  for (const auto& [event, rule] : calendar.Members())
    if (const json::Value& hour = rule["openHour"];
        !hour.IsNull() && hour.Int() >= 24 * rule.At("days").Int())
      throw core::Format("event_calendar/" + event + "/openHour: the event has ended by hour " +
                         json::ToText(hour));
}

// Throws if players can have all trophy road prizes of the last tour before the grand tour, but too few
// trophies for the grand tour. PLAY would lead them there, and they couldn't play.
static void CheckWayToGrandTour(const Services& services) {
  const auto tours = services.documents.Configs().TourConfig->GetTours(true);
  if (tours.size() < 2 || !tours.back().IsGrandTour()) return;
  const metagame::TourConfig &grandTour = tours.back(), &before = tours[tours.size() - 2];
  const json::Value road = services.documents.Content("trophy_road");
  if (std::ranges::none_of(road.At("markers").Items(), [&](const json::Value& marker) {
        return marker["type"] == json::Value("reward") && marker["tourID"] == json::Value(before.TourId) &&
               marker["trophyCount"].Int() >= grandTour.MinTrophies;
      }))
    throw core::Format("tours/" + grandTour.TourId + "/trophiesToUnlock: no prize of " + before.TourId +
                       " on the trophy road takes " + std::to_string(grandTour.MinTrophies) +
                       " trophies. Whoever has them all couldn't play");
}

static void CheckLeaguesInEvents(const Services& services) {
  const metagame::MetagameConfigCollection& configs = services.documents.Configs();
  const json::Value blitz = services.documents.Content("event_calendar").At("blitz").At("leagues");
  for (const metagame::LeagueInfoHolder& league : configs.LeaguesConfig->LeaguesInfo())
    if (const auto& its = configs.EventsConfig->GetLeagueInfoBySubleague(league.Type).LeagueType;
        !blitz.Contains(its))
      throw core::Format("event_calendar/blitz/leagues: there is no \"" + its + "\", for players of " +
                         league.Type);
}

// Throws if league_points.json lacks a tour, league or division that players are in: wins there would bring
// no points. More rows are allowed, for tours that operators prepare.
static void CheckLeaguePoints(const Services& services) {
  const metagame::MetagameConfigCollection& configs = services.documents.Configs();
  const json::Value points = services.documents.Content("league_points");
  const auto check = [&](const std::string& kind, const std::string& descriptor) {
    const json::Value& rows = points.At(kind);
    if (std::ranges::none_of(rows.Items(),
                             [&](const json::Value& row) { return row["matchDescriptor"] == descriptor; }))
      throw core::Format("league_points/" + kind + ": there is no row for " + descriptor);
  };
  for (const char* kind : {"tour", "tournament", "clubSlam"})
    for (const json::Value& match : points.At(kind).Items())
      match.At("matchDescriptor").Text(), match.At("winner").Int(), match.At("loser").Int();
  for (const metagame::TourConfig& tour : configs.TourConfig->GetTours(true))
    if (!tour.IsPractice) check("tour", tour.TourId);
  for (const metagame::LeagueInfoHolder& league : configs.LeaguesConfig->LeaguesInfo())
    check("tournament", configs.EventsConfig->GetLeagueInfoBySubleague(league.Type).LeagueType);
  for (const metagame::ClubLeagueDivisionSpec& division : configs.ClubLeagueConfig->OrderedLeagues)
    check("clubSlam", division.Division);
}

// Throws if two of these leagues have the same place in their order. One of them must be misplaced, and its
// players would be promoted and relegated to the wrong leagues. `leagues` are sorted by `order`.
template <class League>
static void CheckLadder(const std::string& place, const std::vector<League>& leagues, int32_t League::*order,
                        std::string League::*name) {
  if (const auto same = std::ranges::adjacent_find(leagues, {}, order); same != leagues.end())
    throw core::Format(place + ": " + *same.*name + " and " + *std::next(same).*name + " both have " +
                       std::to_string(*same.*order));
}

// Throws if more rise and fall than a group has: all would rise, even if they never played.
static void CheckGroup(const std::string& place, int64_t size, int64_t rising, int64_t falling) {
  if (rising + falling > size)
    throw core::Format(place + ": " + std::to_string(size) + " are too few, as " + std::to_string(rising) +
                       " rise and " + std::to_string(falling) + " fall");
}

// Throws if the slam lacks a division. Its clubs would play as beginners there.
static void CheckClubSlam(const Services& services) {
  const metagame::MetagameConfigCollection& configs = services.documents.Configs();
  for (const metagame::ClubLeagueDivisionSpec& league : configs.ClubLeagueConfig->OrderedLeagues)
    if (configs.ClubSlamConfig->GetDivisionInfo(league.Division).internalName != league.Division)
      throw core::Format("club_slam/divisions: there is no " + league.Division + ", which club_league has");
  const json::Value slam = services.documents.Content("club_slam"),
                    groups = slam["matchmaking"]["matchGroups"];
  if (!groups.IsObject()) return;
  for (const auto& [name, group] : groups.Members())
    if (const json::Value& divisions = group["divisions"]; divisions.IsArray())
      for (const json::Value& division : divisions.Items())
        if (!slam["divisions"].Contains(division.Text()))
          throw core::Format("club_slam/matchmaking/matchGroups/" + name + ": there is no division " +
                             division.Text());
}

// Throws unless players get something for what they pay, and see what it is.
static void CheckPiggyBank(const std::string& place, const metagame::PiggyBank& bank,
                           const metagame::MetagameConfigCollection& configs) {
  using Type = metagame::PiggyBankRewardType;
  using metagame::PiggyBankReward;
  if (std::ranges::none_of(bank.Rewards, [](const PiggyBankReward& reward) { return reward.Amount > 0; }))
    throw core::Format(place + ": there is nothing in the bank for " + std::to_string(bank.CostToOpen) +
                       " gems");
  for (const auto& [type, card, amount] : bank.Rewards) {
    const bool isRarity =
        metagame::MetagameItemRarityExtensions::GetRarity(type) != metagame::ItemRarity::UNKNOWN;
    if (type == Type::String && !configs.ItemsConfig->HasItem(card))
      throw core::Format(place + ": there is no card " + card);
    if (type != Type::String && type != Type::Soft && type != Type::Hard && !isRarity)
      throw core::Format(place + ": there is no reward " + type +
                         ". Coins are \"soft\" there, gems \"hard\"");
  }
}

static void CheckBots(const metagame::MetagameBotsConfig& bots) {
  const std::vector<std::string> skills = bots.GetBotSkills();
  for (const char* needed : {"tutorial", "supereasy"})
    if (!std::ranges::count(skills, needed))
      throw core::Format("bots/botsPerSkill: new players' first opponents need " + std::string(needed));
  for (const std::string& skill : skills) {
    const json::Value& specification = bots.GetBotSpec(skill);
    match::BotProfile(0, match::ContentReader(specification, "bots/" + skill));
    match::PhysicsAttributes().OverrideBotAttributes(specification.At("physics"));
  }
}

// Throws if new players have no place for these bags. Bags that come back after some time only refill places
// that a player has from the start.
static void CheckFirstBags(const std::string& document, const json::Value& newPlayer) {
  for (const char* bags : {"freeChests", "victoryChests"})
    if (newPlayer.At("chests")[bags].Size() == 0)
      throw core::Format(document + "/chests/" + bags + ": new players would never get these bags");
}

using Trial = void (*)(Player& player, Services& services);
constexpr std::pair<std::string_view, Trial> kTrials[] = {
    {"event_calendar",
     [](Player& player, Services& services) {
       VisibleEvents(services);
       CheckOpeningHours(services.documents.Content("event_calendar"));
       Blitz(services, player).Describe();
       BossMode(services, player).CheckStages();
       ChampionBadgeEvents(services);
     }},
    {"tours",
     [](Player&, Services& services) {
       const metagame::TourConfig* former = nullptr;
       for (const metagame::TourConfig& tour : services.documents.Configs().TourConfig->GetTours(true)) {
         if (tour.IsPractice) continue;
         if (former && tour.MinTrophies <= former->MinTrophies)
           throw core::Format("tours/" + tour.TourId + "/trophiesToUnlock: " + former->TourId +
                              " takes as many or more");
         if (former && tour.MinTrophies > former->WinTrophiesLimit)
           throw core::Format(
               "tours/" + tour.TourId + "/trophiesToUnlock: " + std::to_string(tour.MinTrophies) +
               " are out of reach, as wins in " + former->TourId +
               " only bring trophies up to its maxTrophies, " + std::to_string(former->WinTrophiesLimit));
         if (tour.LossTrophies > 0)
           throw core::Format("tours/" + tour.TourId + "/loser/trophy: a defeat brings no trophies. Write -" +
                              std::to_string(tour.LossTrophies));
         if (tour.EntryPaymentMethod != metagame::MatchPaymentMethod::SoftCurrency)
           throw core::Format("tours/" + tour.TourId + "/registrationFee/currencyType: tours cost coins");
         former = &tour;
       }
       CheckWayToGrandTour(services);
     }},
    {"season", [](Player& player, Services& services) { SeasonTrack(player, services).Answer(); }},
    {"daily_quests", [](Player& player, Services& services) { DailyQuests(player, services).Check(); }},
    {"grand_tour",
     [](Player& player, Services& services) {
       GrandTour(player, services).Current();
       GiveMarkers("grand_tour", player, services);
     }},
    {"leagues",
     [](Player& player, Services& services) {
       using metagame::LeagueInfoHolder;
       const std::vector<LeagueInfoHolder>& all = services.documents.Configs().LeaguesConfig->LeaguesInfo();
       CheckLadder("leagues/types/difficulty", all, &LeagueInfoHolder::Difficulty, &LeagueInfoHolder::Type);
       const json::Value rules = services.documents.Content("leagues");
       for (const LeagueInfoHolder& league : all) {
         const std::string place = "leagues/types/" + league.Type;
         CheckBags(place + "/rewards", league.RewardInfos, services);
         CheckGroup(place + "/total", league.FullLeagueSize,
                    &league == &all.back() ? 0 : rules.At("up").Int(),
                    &league == &all.front() ? 0 : rules.At("down").Int());
       }
       PlayerLeague(player, services).Ranking();
       CheckLeaguesInEvents(services);
     }},
    {"club_league",
     [](Player&, Services& services) {
       using Division = metagame::ClubLeagueDivisionSpec;
       const std::vector<Division>& all = services.documents.Configs().ClubLeagueConfig->OrderedLeagues;
       CheckLadder("club_league/divisions/order", all, &Division::Order, &Division::Division);
       for (const Division& division : all) {
         const std::string place = "club_league/divisions/" + division.Division;
         CheckBags(place + "/rewards", division.Rewards, services);
         CheckGroup(place + "/bucketSize", division.BucketSize,
                    &division == &all.back() ? 0 : division.PromoteRegion,
                    &division == &all.front() ? 0 : division.DemoteRegion);
       }
     }},
    {"clubs",
     [](Player&, Services& services) {
       const auto& ranks = services.documents.Configs().ClubsConfig->RolePermissions;
       for (const auto& [name, role] : {std::pair("owner", metagame::ClubMemberRole::Owner),
                                        std::pair("member", metagame::ClubMemberRole::Member)})
         if (!ranks.contains(role))
           throw core::Format("clubs/ranks/permissions: there is no " + std::string(name) +
                              ". Players of this rank couldn't open their club's page");
     }},
    {"club_slam", [](Player&, Services& services) { CheckClubSlam(services); }},
    {"league_points", [](Player&, Services& services) { CheckLeaguePoints(services); }},
    {"tournaments",
     [](Player& player, Services& services) {
       const Tournaments tournaments(services, player);
       tournaments.Check();
       tournaments.Answer();
     }},
    {"minigames",
     [](Player& player, Services& services) {
       for (const char* game : {"pop_a_barrel", "free_kick"}) Minigame(services, player, game).Check();
     }},
    {"bullseye", [](Player& player, Services& services) { Bullseye(services, player).Check(); }},
    {"bots", [](Player&, Services& services) { CheckBots(*services.documents.Configs().BotsConfig); }},
    {"bags",
     [](Player&, Services& services) {
       if (services.documents.Configs().BagsConfig->GetFreeBagConfig().ClaimInterval < 1)
         throw core::Format(
             "bags/free/claimInterval: without seconds above 0, the next free bag comes at once");
     }},
    {"piggy_bank",
     [](Player& player, Services& services) {
       const json::Value document = services.documents.Content("piggy_bank"),
                         tours = document.At("piggyBanks");
       if (const std::string& own = Wallet(player).BagTour(services).TourId;
           tours.Size() > 0 && !tours.Contains(own))  // without any, there is no piggy bank
         throw core::Format("piggy_bank/piggyBanks: there are none for " + own);
       if (document.At("thresholdToOpen").Real() > 1)
         throw core::Format("piggy_bank/thresholdToOpen: 1 is a full bank, so nobody could buy one");
       const metagame::MetagameConfigCollection& configs = services.documents.Configs();
       for (const auto& [tour, banks] : tours.Members()) {
         const std::string place = "piggy_bank/piggyBanks/" + tour;
         if (banks.Size() != tours.Members().front().value.Size())
           throw core::Format(place + ": each tour has the same number of them");
         for (int32_t level = 1; level <= std::ssize(banks.Items()); ++level)
           CheckPiggyBank(place + "/level " + std::to_string(level) + "/rewards",
                          configs.PiggyBankConfig->GetConfig(tour, level), configs);
       }
     }},
    {"coins_piggy_bank",
     [](Player& player, Services& services) {  // throws if matches in the player's tour would add nothing
       if (!services.documents.Settings().CoinsPiggyBank.Enabled) return;
       const std::string& tour = Wallet(player).HighestTour(services).TourId;
       services.documents.Configs().CoinsPiggyBankConfig->GetSoftCurrencyPerPoints(tour, 0);
     }},
    {"champion_badge",
     [](Player& player, Services& services) {  // otherwise read only after a player's first wins
       const auto& badges = *services.documents.Configs().ChampionBadgeConfig;
       if (const std::string& tour = ShopTour(services, player);
           badges.Enabled() && !badges.ChampionBadgesPerTour().contains(tour))
         throw core::Format("champion_badge/championBadges: there are none for " + tour);
     }},
    {"ads",
     [](Player& player, Services& services) {
       const json::Value ads = services.documents.Content("ads");
       const auto isAboveZero = [](const json::Value& number) {
         return number.IsNumber() && number.Real() > 0;
       };
       for (const auto& [placement, rule] : ads.Members()) {
         const json::Value& limiter = rule["compoundRateLimiter"];
         if (!isAboveZero(limiter["limit"])) continue;  // switched off
         if (!isAboveZero(limiter["ttl"]))
           throw core::Format("ads/" + placement +
                              "/compoundRateLimiter/ttl: without seconds above 0, the limit never holds");
         if (placement != "endMatchVideoAds" && placement != "lcmEntryAds" &&
             placement != "towerOfFortuneContinueVideoAds")  // only for players who have played before
           AdVideos(player, services).Watch(placement, placement);
       }
       const std::string& tour = Wallet(player).HighestTour(services).TourId;
       if (ads.Contains("widgetFreeReward") &&
           !services.documents.Configs().AdsConfig->GetWidgetFreeRewardPrize(tour).IsValid())
         throw core::Format("ads/widgetFreeReward: the gift in " + tour + " is either a bag or wildcards");
     }},
    {"featured_strings",
     [](Player&, Services& services) {
       const json::Value strings = WithTimes(services.documents.Content("featured_strings"), services.clock);
       for (const json::Value& string : strings.At("instances").Items())
         for (const char* time : {"start", "end"})
           if (!core::DateTime::Parse(string.At(time).Text()))
             throw core::Format("featured_strings/" + json::ToText(string["id"]) + "/" + time + ": " +
                                string[time].Text() + " is no time");
     }},
    {"academy",
     [](Player& player, Services& services) {
       Academy academy(services, player);
       academy.Instance();
       academy.CheckPrizes();
       const json::Value levels = services.documents.Content("academy")["levels"];
       for (const json::Value& level : levels.Items())
         if (level.At("entryFee").Int() < 1)
           throw core::Format("academy/levels/entryFee: a prize costs one ticket or more");
     }},
    {"tower_of_fortune", [](Player& player, Services& services) { Tower(services, player).Check(); }},
    {"economy",
     [](Player& player, Services& services) {
       const json::Value economy = services.documents.Content("economy"), won = economy.At("wonBags"),
                         slam = economy.At("clubSlam").At("bags");
       if (won.At("sequence").Size() == 0 || slam.Size() == 0)
         throw core::Format("economy: wonBags/sequence and clubSlam/bags have one bag or more");
       const std::string &tour = Wallet(player).HighestTour(services).TourId,
                         &slamTour = Wallet(player).BagTour(services).TourId;  // never the grand tour
       for (const json::Value& bag : won.At("sequence").Items())
         CheckBag("economy/wonBags/sequence", bag.Text(), tour, services);
       CheckBag("economy/wonBags/special", won.At("special").At("type").Text(), tour, services);
       for (const json::Value& bag : slam.Items())
         CheckBag("economy/clubSlam/bags", bag.Text(), slamTour, services);
       const json::Value group = economy["clubSlam"].At("group");
       CheckGroup("economy/clubSlam/group/size", group.At("size").Int(), group.At("promote").Int(),
                  group.At("demote").Int());
       for (const char* rule : {"coins", "coinsADay", "seconds"}) economy.At("cheer").At(rule).Int();
       for (const char* rarity : {"common", "rare", "epic", "unique"})
         economy.At("coinsForSurplusWildcard").At(rarity).Int();
       economy.At("welcomeBack").At("copies").Int();
       Give(economy.At("welcomeBack").At("rewards"), "economy/welcomeBack/rewards", player, services);
     }},
    {"trophy_road",
     [](Player& player, Services& services) {
       const json::Value road = services.documents.Content("trophy_road");
       constexpr std::string_view shown[] = {"reward", "message-celebration", "feature-celebration"};
       for (const json::Value& marker : road.At("markers").Items()) {
         marker.At("UID").Text(), marker.At("tourID").Text();
         marker.At("trophyCount").Int(), marker.At("markerID").Int();
         if (const std::string& type = marker.At("type").Text(); !std::ranges::count(shown, type))
           throw core::Format("trophy_road/markers/" + json::ToText(marker["trophyCount"]) +
                              "/type: the road can't show \"" + type + "\". Write one of " +
                              core::Join(shown, ", "));
       }
       GiveMarkers("trophy_road", player, services);
     }},
    {"population",
     [](Player&, Services& services) {
       services.population.DeckOf(services.population.At(1));
       services.population.ClubAt(1);
     }},
    {"matchmaking",
     [](Player&, Services& services) {
       if (MatchmakingSettings::Read(services.documents).SkillFor(0, 0).skill.empty())
         throw core::Format("matchmaking/botSkills: there is none from 0 trophies, for newcomers' opponents");
     }},
    {"client_versions",
     [](Player&, Services& services) {
       const json::Value versions = services.documents.Content("client_versions");
       versions.At("required").Text(), versions.At("latest").Text();
       CheckClientVersions(json::Read<ClientVersions>(versions, json::Complete, "client_versions"));
     }},
    {"store", [](Player& player, Services& services) { CheckStore(services, player); }},
    {"wheel", [](Player& player, Services& services) { PrizeWheels(services, player).Check(); }},
    {"new_player",
     [](Player&, Services& services) {
       for (const std::string document : {"new_player", "seasoned_player"}) {
         const json::Value player = services.documents.Content(document), gifts = player["compensations"];
         if (player.Size() > 0) CheckFirstBags(document, player);
         if (gifts.IsObject())
           for (const auto& [id, gift] : gifts.Members())
             json::Read<metagame::PackReward>(gift, json::Complete, document + "/compensations/" + id);
       }
     }},
    {"redemption_codes",
     [](Player&, Services& services) {
       const json::Value codes = services.documents.Content("redemption_codes");
       for (const auto& [code, rewards] : codes.Members())
         for (const auto& [key, value] : rewards.Members()) {
           const bool isValid = key == "until" ? core::DateTime::Parse(value.Text()).has_value()
                                : key == "softCurrency" || key == "hardCurrency" ? value.Int() >= 0
                                                                                 : false;
           if (!isValid) throw core::Format(code + "/" + key + ": codes can't have " + json::ToText(value));
         }
     }},
};

// Lists missing documents, for error messages: they read as empty, and the resulting errors don't say so.
static std::string MissingFiles(const Documents& documents) {
  std::vector<std::string> missing;
  for (const auto& [document, trial] : kTrials)
    if (const std::string name(document); documents.Get(name, "")["hash"] == json::Value(""))
      missing.push_back(name + ".json");
  return missing.empty() ? "" : " (there is no " + core::Join(missing, ", ") + ")";
}

static void TryAll(Services& services) {
  const json::Value newPlayer = WithTimes(services.documents.Content("new_player"), services.clock);
  const json::UnknownMembers unknown;
  for (const metagame::TourConfig& tour : services.documents.Configs().TourConfig->GetTours(true)) {
    if (tour.IsPractice) continue;
    Player player{"", newPlayer};
    Wallet(player).AddTrophies(tour.MinTrophies, services);
    for (const auto& [document, trial] : kTrials) try {
        trial(player, services);
      } catch (const std::exception& error) {
        const std::string what = error.what(), name(document);
        throw core::Format((what.starts_with(name) ? what : name + ": " + what) +
                           MissingFiles(services.documents));
      }
  }
  CheckMembers(unknown.places);
  for (const metagame::TourConfig& tour : services.documents.Configs().TourConfig->GetTours(true))
    if (!tour.IsPractice) TryFirstDays(services, tour);
  for (const std::string& pack : StringPacksWithoutPrice(services))
    logging::Error("The string pack {pack} isn't sold: StringProgressiveDiscount has no price for it",
                   {pack});
}

void CheckContent(Services& services) {
  services.documents.CheckOnce([&services] { services.Try([&services] { TryAll(services); }); });
}

}  // namespace backend
