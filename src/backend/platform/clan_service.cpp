#include "backend/clubs/clubs.h"
#include "backend/friends.h"
#include "backend/platform/player_route.h"
#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "metagame/model/clubs/club_badge.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::Club;
using metagame::ClubMemberRole;
using metagame::ClubSummary;

namespace {

// Clients tell failures apart by these words.
constexpr const char *kNoClan = "clan was not found", *kNoPlayer = "player was not found",
                     *kNoMembership = "membership was not found", *kNotOwner = "player doesn't own clan",
                     *kInClan = "player reached max clans", *kIsFull = "clan reached max members";

using ClanWords = std::map<std::string_view, std::string>;  // error texts by the game's refusal codes

struct ClanRequest : PlayerRequest {
  explicit ClanRequest(const PlayerRequest& request)
      : PlayerRequest(request), asker(request.Asker()), clubs(services) {}

  Player& asker;
  mutable Clubs clubs;

  std::string PathId() const { return http.matches[1]; }  // of the clan, or the player
  Club RequireClub() const {
    if (auto club = clubs.Find(PathId())) return *std::move(club);
    throw Refusal(TarrowCodes::NotFound, kNoClan);
  }

  // Returns the body. Throws unless its member `self` is the asker's id.
  json::Value Body(const char* self) const {
    const json::Value body = BodyOf(http);
    if (body.At(self) != json::Value(asker.id)) throw HttpRefusal(401, "you aren't that player");
    return body;
  }

  // Calls the game's own route, and replaces its refusals by the texts that clients know.
  json::Value AskClubs(const std::string& route, json::Value parameters, const ClanWords& words) const {
    try {
      return Ask("metagame.clubHandler." + route, asker, std::move(parameters));
    } catch (const Refusal& refusal) {
      if (refusal.code == TarrowCodes::InvalidText || refusal.code == TarrowCodes::NameTaken)
        throw Refusal(TarrowCodes::BadRequest, refusal.what());
      const auto word = words.find(refusal.code);
      throw Refusal(refusal.code, word == words.end() ? refusal.what() : word->second);
    }
  }
};

std::string LevelOf(ClubMemberRole role) { return core::utf8::ToLower(core::Name(role)); }

json::Value DescribeClan(const ClubSummary& club) {
  return json::Object({{"publicID", club.Id},
                       {"name", club.Name},
                       {"metadata", json::Object({{"badge", club.Badge}})},
                       {"membershipCount", club.MemberCount},
                       {"allowApplication", club.AllowApplication},
                       {"autoJoin", club.AutoApprove}});
}

json::Value ClanPerson(const json::Value& id, const json::Value& name) {
  return json::Object({{"publicID", id}, {"name", name}});
}

json::Value GameRules(const ClanRequest& request) {
  const std::string id = request.PathId();
  return json::Object({{"name", id.substr(0, id.find(':'))},
                       {"publicID", id},
                       {"maxMembers", request.services.documents.Configs().ClubsConfig->Capacity},
                       {"maxClansPerPlayer", 1},
                       {"membershipLevels", json::Object({{"member", 1}, {"subleader", 2}})},
                       {"metadata", json::Object()}});
}

json::Value GetClan(const ClanRequest& request) {
  const Club club = SeenBy(request.asker, request.RequireClub());
  json::Value answer = DescribeClan(club), roster = json::Array(), applications = json::Array();
  answer.Set("region", club.Language);
  answer.Set("description", club.Description);
  for (const metagame::ClubMember& member : club.Members) {
    const json::Value person = ClanPerson(member.Id, member.Name);
    if (member.Role == ClubMemberRole::Owner)  // clients add the owner to the list themselves
      answer.Set("owner", person);
    else
      roster.Add(json::Object({{"level", LevelOf(member.Role)}, {"player", person}}));
  }
  for (const auto& [id, application] : club.Applications)
    applications.Add(json::Object(
        {{"message", application.Message}, {"player", ClanPerson(id, application.ApplicantName)}}));
  answer.Set("roster", roster);
  answer.Set("memberships", json::Object({{"pendingApplications", applications},
                                          {"pendingInvites", json::Array()},
                                          {"banned", json::Array()},
                                          {"denied", json::Array()}}));
  return answer;
}

json::Value GetPlayer(const ClanRequest& request) {
  Player* const player = FindPerson(request.services.players, request.PathId());
  if (!player) throw Refusal(TarrowCodes::NotFound, kNoPlayer);
  std::map<std::string, json::Value> clans;
  json::Value memberships = json::Array();
  const auto add = [&](const Club& club, std::initializer_list<const char*> relations,
                       json::Value membership) {
    for (const char* relation : relations) {
      json::Value& list = clans.try_emplace(relation, json::Array()).first->second;
      list.Add(ClanPerson(club.Id, club.Name));
    }
    membership.Set("clan", DescribeClan(club));
    memberships.Add(membership);
  };
  const auto club = request.clubs.Of(*player);
  if (const auto* const member = club ? club->FindMember(player->id) : nullptr) {
    const json::Value membership = json::Object({{"approved", true}, {"level", LevelOf(member->Role)}});
    if (member->Role == ClubMemberRole::Owner)
      add(*club, {"owned", "approved"}, membership);
    else
      add(*club, {"approved"}, membership);
  }
  for (const std::string& id : request.services.clubs.Ids()) {
    // Others' applications are only for members of the club, as in SeenBy.
    if (player->id != request.asker.id && ClubIdOf(request.asker) != id) continue;
    const json::Value applications = request.services.clubs.Find(id)["applications"];
    if (!applications.IsArray()) continue;
    for (const json::Value& application : applications.Items())
      if (application["applicantPublicId"] == json::Value(player->id))
        if (const auto wanted = request.clubs.Find(id))
          add(*wanted, {"pendingApplications"},
              json::Object({{"approved", false}, {"level", "member"}, {"message", application["message"]}}));
  }
  json::Value lists = json::Object();
  for (const char* relation :
       {"owned", "approved", "banned", "denied", "pendingApplications", "pendingInvites"})
    lists.Set(relation, clans.contains(relation) ? clans.at(relation) : json::Array());
  return json::Object({{"publicID", player->id},
                       {"name", json::ToText(player->data["name"])},
                       {"metadata", json::Object()},
                       {"clans", lists},
                       {"memberships", memberships}});
}

// Returns a club's settings as the game's route expects them. `badge` is used if the request names none.
json::Value ConfigOf(const json::Value& body, const std::string& badge, int32_t minPlayerTrophies) {
  const json::Value& wanted = body["metadata"]["badge"];
  return json::Object({{"name", json::ToText(body["name"])},
                       {"description", json::ToText(body["description"])},
                       {"region", json::ToText(body["region"])},
                       {"allowApplication", body["allowApplication"]},
                       {"autoApprove", body["autoJoin"]},
                       {"badge", wanted.IsText() ? wanted : json::Value(badge)},
                       {"minPlayerTrophies", minPlayerTrophies}});
}

json::Value CreateClan(const ClanRequest& request) {
  const json::Value body = request.Body("ownerPublicID");
  const json::Value badges = request.services.documents.Content("population").At("badges");
  const metagame::ClubBadge first(badges.At("icons")[0].Text(), badges.At("backgrounds")[0].Text());
  const json::Value created = request.AskClubs(
      "createClub",
      json::Object({{"clubId", body.At("publicID")}, {"config", ConfigOf(body, first.ToString(), 0)}}),
      {{TarrowCodes::Conflict, kInClan}});
  return json::Object({{"publicID", created["clubId"]}});
}

json::Value UpdateClan(const ClanRequest& request) {
  const Club club = request.RequireClub();
  const json::Value body = request.Body("ownerPublicID");
  if (ClubIdOf(request.asker) != club.Id) throw Refusal(TarrowCodes::Forbidden, kNotOwner);
  return request.AskClubs("updateClub",
                          json::Object({{"config", ConfigOf(body, club.Badge, club.MinPlayerTrophies)}}),
                          {{TarrowCodes::Forbidden, kNotOwner}});
}

json::Value SearchClans(const ClanRequest& request) {
  const std::string term = request.http.get_param_value("term");
  if (core::IsBlank(term))
    throw Refusal(TarrowCodes::UnprocessableEntity, "a search term was not provided to find a clan");
  const json::Value found = request.AskClubs("searchClubs", json::Object({{"input", term}}), {});
  json::Value clans = json::Array();
  for (const json::Value& club : found.At("clubs").Items())
    clans.Add(DescribeClan(json::Read<metagame::ClubSearchResult>(club)));
  return json::Object({{"clans", clans}});
}

json::Value ApplyForMembership(const ClanRequest& request) {
  const json::Value body = request.Body("playerPublicID");
  const Club club = request.RequireClub();
  if (request.clubs.IsFull(club)) throw Refusal(TarrowCodes::Conflict, kIsFull);
  if (!ClubIdOf(request.asker).empty()) throw Refusal(TarrowCodes::Conflict, kInClan);
  const json::Value answer =
      request.AskClubs("applyForMembership",
                       json::Object({{"clubId", club.Id}, {"message", json::ToText(body["message"])}}), {});
  return json::Object({{"approved", answer["approved"]}});
}

json::Value LeaveOwnClan(const ClanRequest& request) {
  const Club club = request.RequireClub();
  const auto* const owner = club.GetOwner();
  if (!owner || owner->Id != request.asker.id) throw Refusal(TarrowCodes::Forbidden, kNotOwner);
  request.AskClubs("removeMember", json::Object({{"memberPublicId", request.asker.id}}), {});
  json::Value answer = json::Object({{"previousOwner", ClanPerson(owner->Id, owner->Name)}});
  const auto left = request.clubs.Find(club.Id);
  answer.Set("isDeleted", !left);
  if (const auto* const next = left ? left->GetOwner() : nullptr)
    answer.Set("newOwner", ClanPerson(next->Id, next->Name));
  return answer;
}

// Changes the membership of somebody in the asker's own clan, or of an applicant.
json::Value ChangeMembership(const ClanRequest& request) {
  const std::string what = request.http.matches[2];
  const json::Value body = request.Body("requestorPublicID");
  const std::string who = body.At("playerPublicID").Text();
  const Club club = request.RequireClub();
  const auto* const member = club.FindMember(who);
  const bool isAnswer = what == "approve" || what == "deny";
  const std::string refused = "cannot " + (what == "delete" ? "delete" : what) + " membership for player";
  if (ClubIdOf(request.asker) != club.Id)
    throw Refusal(TarrowCodes::Forbidden, isAnswer || what == "delete" ? refused : kNotOwner);
  if (isAnswer && member)
    throw Refusal(TarrowCodes::Conflict,
                  "cannot " + what + " membership that was already approved or denied");
  if ((what == "promote" && member && member->Role != ClubMemberRole::Member) ||
      (what == "demote" && member && member->Role == ClubMemberRole::Member))
    throw Refusal(TarrowCodes::Conflict,
                  "cannot " + what + " member that is already level " + LevelOf(member->Role));
  if (isAnswer ? !club.Applications.contains(who) : !member)
    throw Refusal(TarrowCodes::NotFound, kNoMembership);
  struct Change {
    const char *route, *key;
  };
  const std::map<std::string, Change> changes{{"delete", {"removeMember", "memberPublicId"}},
                                              {"promote", {"promoteMember", "memberPublicId"}},
                                              {"demote", {"demoteMember", "memberPublicId"}},
                                              {"approve", {"approveApplication", "applicantPublicId"}},
                                              {"deny", {"denyApplication", "applicantPublicId"}}};
  const Change& change = changes.at(what);
  return request.AskClubs(change.route, json::Object({{change.key, who}}),
                          {{TarrowCodes::Conflict, kIsFull},
                           {TarrowCodes::Forbidden, isAnswer || what == "delete" ? refused : kNotOwner}});
}

json::Value TransferOwnership(const ClanRequest& request) {
  Club club = request.RequireClub();
  const auto* const owner = club.GetOwner();
  if (!owner || owner->Id != request.asker.id) throw Refusal(TarrowCodes::Forbidden, kNotOwner);
  const Player* const next = request.services.players.Find(BodyOf(request.http).At("playerPublicID").Text());
  if (!next || !club.FindMember(next->id)) throw Refusal(TarrowCodes::NotFound, kNoMembership);
  const json::Value before = ClanPerson(owner->Id, owner->Name);
  if (next != &request.asker) request.clubs.HandOver(club, request.asker, *next);
  return json::Object(
      {{"previousOwner", before}, {"newOwner", ClanPerson(next->id, json::ToText(next->data["name"]))}});
}

// Returns open clans that have room and whose members still play. Who asks makes no difference.
json::Value RecommendClans(const PlayerRequest& request) {
  constexpr int64_t most = 100;
  const json::Value body = BodyOf(request.http);
  const std::string region = json::ToText(body["region"]),
                    description = core::utf8::ToLower(json::ToText(body["description"]));
  const int64_t size = body["size"].IsNumber() ? std::clamp<int64_t>(body["size"].Int(), 1, most) : 20;
  const Clubs clubs(request.services);
  const auto isAsleep = request.services.sleepingClubs.ForSearch();
  json::Value clans = json::Array();
  const auto optional = [](const std::string& text) {
    return json::Object({{"Valid", !text.empty()}, {"String", text}});
  };
  const auto found = clubs.Search(
      [&](const Club& club) {
        return club.AllowApplication && !clubs.IsFull(club) && (region.empty() || club.Language == region) &&
               (description.empty() ||
                core::utf8::ToLower(club.Description).find(description) != std::string::npos) &&
               !isAsleep(club);
      },
      static_cast<size_t>(size));
  for (const ClubSummary& club : found) {
    json::Value clan = DescribeClan(club);
    clan.Set("region", optional(club.Language));
    clan.Set("description", optional(clubs.At(club.Id).Description));
    clans.Add(clan);
  }
  return json::Object({{"isNewStrategy", false}, {"strategy", "open"}, {"clans", clans}});
}

}  // namespace

// Clans are the game's clubs, and the game's own routes decide what is allowed. Players only act for
// themselves, and can't change their profiles here.
void AddClanService(httplib::Server& server, const SharedPlatform& platform) {
  const auto route = [&](json::Value (*serve)(const ClanRequest&)) {
    return PlayerRoute(platform, [serve](const PlayerRequest& request) {
      json::Value answer = serve(ClanRequest(request));
      answer.Set("success", true);
      return answer;
    });
  };
  const std::string clans = "/games/[^/]+/clans", clan = clans + "/([^/]+)",
                    player = "/games/[^/]+/players/([^/]+)";
  server.Get("/games/([^/]+)", route(GameRules));
  server.Get(player, route(GetPlayer));
  server.Put(player, route([](const ClanRequest& request) {
               if (request.PathId() != request.asker.id) throw HttpRefusal(401, "you aren't that player");
               return json::Object();
             }));
  server.Get(clans + "/search", route(SearchClans));
  server.Post(clans, route(CreateClan));
  server.Get(clan, route(GetClan));
  server.Put(clan, route(UpdateClan));
  server.Post(clan + "/leave", route(LeaveOwnClan));
  server.Post(clan + "/transfer-ownership", route(TransferOwnership));
  server.Post(clan + "/memberships/application", route(ApplyForMembership));
  server.Post(clan + "/memberships/(?:application/)?(approve|deny|delete|promote|demote)",
              route(ChangeMembership));
  server.Post("/clans/games/[^/]+/recommend", PlayerRoute(platform, RecommendClans));
}

}  // namespace backend
