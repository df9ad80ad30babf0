/*
 * Lets a player see the clubs' slam, arrange lineups for it, claim its bag and look up the ranking
 * of clubs. The lineup routes build a new ClubSlamDay for the asking player on every request, so
 * this code keeps no state of its own between calls. The routes hold services by reference, so it
 * must outlive them. Claiming needs a club and is refused without one, while the status can be
 * read without a club.
 */
#include "backend/bags.h"
#include "backend/clubs/club_bags.h"
#include "backend/clubs/club_slam_cycle.h"
#include "backend/clubs/club_slam_day.h"
#include "backend/handlers/handlers.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::Club;

namespace {

json::Value StatusOf(Player& player, Services& services) {
  const auto club = Clubs(services).Of(player);
  // The pointer is null for a player without a club, who still gets the cycle. It points into the
  // local optional, so it is good only during this call.
  json::Value status =
      json::Object({{"cycleInformation", SlamCycleOf(club ? &*club : nullptr, player, services)}});
  if (!IsSlamRunning(services) || !club) return status;
  const ClubSlamDay today(services, player);
  status.Set("playabilityInformation", json::Object({{"cooldownUntil", Clock::ToText(today.End())},
                                                     {"courts", today.Courts()},
                                                     {"decks", today.Lineups()}}));
  return status;
}

}  // namespace

// The clubs' slam.
void AddClubSlamHandler(Routes& routes, Services& services) {
  routes.Add("metagame.clubSlamHandler.getClubSlamStatusForPlayer",
             [&](const Request& request) { return StatusOf(request.Asker(), services); });

  routes.Add("metagame.clubSlamHandler.getClubSlamLineup", [&](const Request& request) {
    ClubSlamDay today(services, request.Asker());
    // Braces evaluate from left to right, so the lineups are read before TakeFirstNews runs.
    return json::Object({{"playerDecks", today.Lineups()}, {"automaticDeckCreation", today.TakeFirstNews()}});
  });
  routes.Add("metagame.clubSlamHandler.createClubSlamLineup", [&](const Request& request) {
    ClubSlamDay today(services, request.Asker());
    // The new position serves both Equip and the index below: position 2 answers with the third
    // lineup. Lineups is read only after Equip, so the answer shows the state after the switch.
    const int64_t added = today.AddLineup().At("position").Int();
    today.Equip(static_cast<int32_t>(added));  // games show the new one as the active one
    return json::Object({{"playerDeck", today.Lineups()[static_cast<size_t>(added)]}});
  });
  // The handlers below capture this by value, because the local is gone by the time requests
  // arrive.
  const auto position = [](const Request& request) { return request.parameters.Int("position"); };
  routes.Add("metagame.clubSlamHandler.equipClubSlamLineupDeck",
             [&services, position](const Request& request) {
               ClubSlamDay(services, request.Asker()).Equip(position(request));
               return json::Object();
             });
  routes.Add("metagame.clubSlamHandler.editClubSlamLineupCharacter",
             [&services, position](const Request& request) {
               ClubSlamDay(services, request.Asker())
                   .SetCharacter(position(request), request.parameters.Text("character"));
               return json::Object();
             });

  routes.Add("metagame.clubSlamHandler.claimRewards", [&](const Request& request) {
    Player& player = request.Asker();
    const auto club = Clubs(services).Of(player);
    if (!club) throw Refusal(TarrowCodes::Forbidden, "you are in no club");
    // The club check must come first, since an empty optional can't be dereferenced here.
    const auto won = TakeSlamBag({services, ContestKind::Slam, *club}, player, services);
    if (!won) throw Refusal(TarrowCodes::Forbidden, "there is nothing to claim");
    // One JSON value is both sent as the reward and read back for opening, so the two can't
    // differ. The 0 given to Read matches the bagId in the answer.
    const json::Value bag = json::Object({{"occupied", true},
                                          {"subType", won->type},
                                          {"tour", won->tourId},
                                          {"isNew", true},
                                          {"speedUpCount", 0},
                                          {"todaySpeedUpCount", 0}});
    return json::Object(
        {{"bagId", 0},
         {"rewardBag", bag},
         {"openChestPayload", OpenBag(player, services, metagame::MetagameMatchBag::Read(0, bag))}});
  });

  // Ranks all clubs by their points in the current slam or, between slams, in the last one.
  routes.Add("metagame.clubSlamHandler.getGlobalRanking", [&](const Request& request) {
    constexpr size_t leaders = 100, around = 5;
    const Club club = Clubs(services).At(request.parameters.Text("clubId"));
    const std::vector<ClubContest::Row> rows =
        ClubContest::SeenBy(request.Asker(), services, ContestKind::Slam, club).AllClubs();
    // A club that isn't in the rows gets rows.size() as its index, which counts as not far below.
    const auto own =
        static_cast<size_t>(std::ranges::find(rows, club.Id, &ClubContest::Row::id) - rows.begin());
    // Takes rows from "from" up to but without "to", cut at the end of the rows, so a short
    // ranking gives a shorter or empty list.
    const auto list = [&](size_t from, size_t to) {
      json::Value list = json::Array();
      for (size_t i = from; i < std::min(to, rows.size()); ++i)
        list.Add(json::Object({{"clubId", rows[i].id},
                               {"clubName", rows[i].name},
                               {"clubBadge", rows[i].badge},
                               {"slamPoints", rows[i].points},
                               {"rank", rows[i].rank}}));
      return list;
    };
    const bool isFar = own >= leaders && own < rows.size();
    // Starting no earlier than index 100 keeps leaders from being listed twice. For own = 150 the
    // list runs from 145 to 155 with 45 positions between; for own = 102 it starts at 100 with
    // none between. The subtraction can't wrap, as own is at least 100 here.
    const size_t from = isFar ? std::max(own - around, leaders) : leaders;
    return json::Object(
        {{"globalRanking", json::Object({{"leaders", list(0, leaders)},
                                         {"aroundClub", isFar ? list(from, own + around + 1) : json::Array()},
                                         {"positionsBetween", static_cast<int64_t>(from - leaders)}})}});
  });
}

}  // namespace backend
