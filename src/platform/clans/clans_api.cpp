/*
 * Turns the clan service's JSON answers into the game's clan types, and its failures into
 * ClanError values. Ask waits for the gate, sends a request and checks the answer; AskOfClan puts
 * a clan's path in front, ReadClansAnswer parses the answer into a record and hands it to a
 * converter, and ClanOutcome keeps just success or failure. GetRecommendation talks to another
 * host, so it sends and checks its request itself. SyncPlayer fills the configuration from which
 * other methods take the member limit and the level numbers, so it should succeed before they are
 * called.
 */
#include "platform/clans/clans_api.h"

#include "engine/core/utf8.h"
#include "engine/http/url.h"
#include "foundation/security/unique_id.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/modules/idempotency_header.h"
#include "platform/service_url.h"

// The clan service's records.
namespace platform::clans {

// What the service tells of a clan wherever it appears. Answer and Recommended extend it, so a
// field added here, and to its FIELDS list, reaches both.
struct Info {
  std::string name, publicID;
  ClanMetadata metadata;
  int32_t membershipCount = 0;
  bool allowApplication = false, autoJoin = false;
};

// The approver is held by pointer because a Person can't contain another Person by value.
struct Person {
  std::string publicID, name;
  std::shared_ptr<Person> approver;  // null: none
};

// A membership seen from the clan's side: it names the player. Membership below is the player's
// side and names the clan.
struct RosterMembership {
  std::string level, message, publicID;
  Person player;
};

struct Applications {
  std::vector<RosterMembership> pendingApplications;
};
// The answer about a single clan. GetClan uses its roster, and GetRequestsTo just its pending
// applications.
struct Answer : Info {
  Person owner;
  std::vector<RosterMembership> roster;
  Applications memberships;
  std::string region, description;
};
struct Found {
  std::vector<Info> clans;
};

struct Membership {
  bool approved = false, denied = false, banned = false;
  Info clan;
  std::string level, message;

  // An application is pending until one of the three flags is set, so a banned player's membership
  // isn't pending even if it was never approved.
  bool IsPending() const { return !approved && !denied && !banned; }
};

struct Player {
  std::string publicID, name;
  ClanMetadata metadata;
  std::map<std::string, std::vector<PlayerClanInfo>> clans;
  std::vector<Membership> memberships;
};

// Text sent as an object with a flag: {"Valid": true, "String": "EU"} reads as "EU". If Valid is
// false, the text is empty whatever String holds.
struct OptionalField {
  bool Valid = false;
  std::string String;

  std::string Text() const { return Valid ? String : ""; }
};
struct Recommended : Info {
  OptionalField region, description;
};
struct Recommendation {
  std::vector<Recommended> clans;
};

}  // namespace platform::clans

// These lists tie the JSON names to the members. The quoted names belong to the service, so
// renaming a member must leave its string alone. BaseFields brings in the entries of Info for the
// records that extend it.
FIELDS(platform::clans::Info, {"name", &R::name}, {"publicID", &R::publicID}, {"metadata", &R::metadata},
       {"membershipCount", &R::membershipCount}, {"allowApplication", &R::allowApplication},
       {"autoJoin", &R::autoJoin})
FIELDS(platform::clans::Person, {"publicID", &R::publicID}, {"name", &R::name}, {"approver", &R::approver})
FIELDS(platform::clans::RosterMembership, {"level", &R::level}, {"message", &R::message},
       {"publicID", &R::publicID}, {"player", &R::player})
FIELDS(platform::clans::Applications, {"pendingApplications", &R::pendingApplications})
FIELDS(platform::clans::Answer, json::BaseFields<platform::clans::Info>(), {"owner", &R::owner},
       {"roster", &R::roster}, {"memberships", &R::memberships}, {"region", &R::region},
       {"description", &R::description})
FIELDS(platform::clans::Found, {"clans", &R::clans})
FIELDS(platform::clans::Membership, {"approved", &R::approved}, {"denied", &R::denied},
       {"banned", &R::banned}, {"clan", &R::clan}, {"level", &R::level}, {"message", &R::message})
FIELDS(platform::PlayerClanInfo, {"Name", &R::Name, json::Plain, "name"},
       {"PublicID", &R::PublicID, json::Plain, "publicID"})
FIELDS(platform::clans::Player, {"publicID", &R::publicID}, {"name", &R::name}, {"metadata", &R::metadata},
       {"clans", &R::clans}, {"memberships", &R::memberships})
FIELDS(platform::clans::OptionalField, {"Valid", &R::Valid}, {"String", &R::String})
FIELDS(platform::clans::Recommended, json::BaseFields<platform::clans::Info>(), {"region", &R::region},
       {"description", &R::description})
FIELDS(platform::clans::Recommendation, {"clans", &R::clans})
FIELDS(platform::GameClanConfig, {"CooldownAfterDelete", &R::CooldownAfterDeleteInSeconds},
       {"CooldownAfterDeny", &R::CooldownAfterDenyInSeconds},
       {"CooldownBeforeApply", &R::CooldownBeforeApply},
       {"CooldownBeforeInvite", &R::CooldownBeforeInviteInSeconds},
       {"MaxClansPerPlayer", &R::MaxClansPerPlayer}, {"MaxMembers", &R::MaxMembers},
       {"MaxPendingInvites", &R::MaxPendingInvites}, {"MembershipLevels", &R::MembershipLevels},
       {"Metadata", &R::Metadata}, {"MinLevelOffsetToDemoteMember", &R::MinLevelOffsetToDemoteMember},
       {"MinLevelOffsetToPromoteMember", &R::MinLevelOffsetToPromoteMember},
       {"MinLevelOffsetToRemoveMember", &R::MinLevelOffsetToRemoveMember},
       {"MinLevelToAcceptApplication", &R::MinLevelToAcceptApplication},
       {"MinLevelToCreateInvitation", &R::MinLevelToCreateInvitation},
       {"MinLevelToRemoveMember", &R::MinLevelToRemoveMember}, {"Name", &R::Name}, {"PublicID", &R::PublicID})

namespace platform {

namespace {

using core::Task;

// The reverse of BodyFor, which sends allowApplication as true and lets autoJoin carry the choice.
// Thus true and true give Public, and true and false give Private. A clan that takes no
// applications is Private whatever autoJoin says.
PrivacySettings PrivacyOf(const clans::Info& clan) {
  return clan.allowApplication && clan.autoJoin ? PrivacySettings::Public : PrivacySettings::Private;
}

// The service's record has no member limit, so the caller passes the one from the configuration.
// Region and Description stay unset here; GetRecommendation adds them.
ClanSummary SummaryOf(const clans::Info& clan, int32_t maxMembers) {
  return {.ClanID = clan.publicID,
          .ClanName = clan.name,
          .MembershipCount = clan.membershipCount,
          .PrivacySettings = PrivacyOf(clan),
          .Metadata = clan.metadata,
          .MaxMembers = maxMembers};
}

// The values are matched by position, so their order must follow the fields of ClanMembership.
ClanMembership MembershipOf(const clans::Membership& membership) {
  const clans::Info& clan = membership.clan;
  return {clan.publicID, clan.name, clan.membershipCount, clan.metadata, membership.level};
}

ClansPlayer PlayerOf(const clans::Player& player) {
  ClansPlayer known{.PublicID = player.publicID, .Name = player.name, .Metadata = player.metadata};
  for (const core::EnumMember& type : core::Members<ClanType>()) {
    // The service's keys start with a small letter, unlike the enum's names: a type named "Main"
    // would be looked up as "main".
    std::string key(type.name);
    key[0] = static_cast<char>(std::tolower(key[0]));
    const auto clans = player.clans.find(key);
    // A type that the answer lacks gets an empty list, so the result has an entry for each
    // ClanType.
    known.Clans[static_cast<ClanType>(type.value)] =
        clans == player.clans.end() ? std::vector<PlayerClanInfo>() : clans->second;
  }
  // Memberships go in whatever their flags, unlike in GetMemberships. They are keyed by clan, so a
  // second one for the same clan would replace the first.
  for (const clans::Membership& membership : player.memberships)
    known.Memberships[membership.clan.publicID] = MembershipOf(membership);
  return known;
}

// ---- Errors ----

// Returns the reason that the service gives in `member` of its answer.
std::string ReasonOf(const NetworkResponse& response, const char* member) {
  try {
    const json::Value body = json::Parse(response.RawData);
    if (const json::Value& reason = body[member]; reason.IsText()) return reason.Text();
  } catch (const core::Error&) {
  }
  // Reached both when the body isn't JSON and when `member` is missing or isn't text, so callers
  // always get something to show.
  return "Unknown reason";
}

// Handles the failures that both hosts share. An empty result means that the caller has to judge
// the answer by its own rules. The order matters: a 401 is recognized before the state of its body
// is looked at.
std::optional<ClanError> UsualErrorOf(const NetworkResponse& response) {
  using enum ClanErrorType;
  // This is called just for answers already judged as failed, so one without an Error has no
  // better explanation.
  if (!response.Error) return ClanError(ServerError, "An unknown error happened when making a request");
  if (response.StatusCode == 401) return ClanError(Forbidden, "Unauthorized request to Clans service");
  const bool hasNoBody = response.StatusCode > 0 && response.RawData.empty();  // there is no body to parse
  // An empty body can't be parsed, but its status still says something. A 404 without a body
  // passes this check and the next, and GetRecommendation then reports AppNotFound instead of a
  // parsing problem.
  if (response.DeserializationException && !hasNoBody)
    return ClanError(ServerError, "Deserialization exception for request to Clans service");
  // Settled here, so an answer with status 400 never reaches the table in ClanErrorOf.
  if (response.StatusCode == 400) return ClanError(InvalidInputData, ReasonOf(response, "reason"));
  return std::nullopt;
}

// Finds the error's type by looking for known phrases in the service's reason, as the status alone
// doesn't tell these cases apart. A reason that matches none becomes a ServerError with the same
// text.
ClanError ClanErrorOf(const NetworkResponse& response) {
  using enum ClanErrorType;
  struct Rule {
    std::string_view text;
    ClanErrorType type;
    // 0 stands for any status. "text index required" gives AppNotFound with status 500, but with
    // 503 it falls through to ServerError.
    int32_t onlyStatus = 0;
  };
  // The phrases must be in lower case, since they are sought in a lowered copy of the reason. The
  // first match wins, so a more specific phrase has to stand before a broader one.
  constexpr Rule reasons[] = {
      {"a search term was not provided to find a clan", InvalidInputData},
      {"doesn't own clan", Forbidden},
      {"game was not found", AppNotFound},
      {"player was not found", UserNotFound},
      {"clan was not found", ClanNotFound},
      {"membership was not found", MembershipNotFound},
      {"reached max clans", MaxClansReached},
      {"reached max members", MaxMembersReached},
      {"text index required", AppNotFound, 500},
      {"cannot delete membership for player", Forbidden},
      {"cannot promote member that is already level", MaxLevelReached},
      {"cannot demote member that is already level", MinLevelReached},
      {"cannot deny membership that was already approved or denied", AlreadyProcessed},
      {"cannot approve membership that was already approved or denied", AlreadyProcessed},
      {"cannot deny membership for player", Forbidden},
      {"cannot approve membership for player", Forbidden}};
  if (const auto usual = UsualErrorOf(response)) return *usual;
  // The lowered copy serves just for matching. "Clan was not found" gives ClanNotFound, and the
  // error keeps the capital letter.
  const std::string reason = ReasonOf(response, "reason"), lower = core::utf8::ToLower(reason);
  for (const auto& [text, type, onlyStatus] : reasons)
    if (lower.find(text) != lower.npos && (onlyStatus == 0 || onlyStatus == response.StatusCode))
      return ClanError(type, reason);
  return ClanError(ServerError, reason);
}

}  // namespace

// ---- Requests ----

ClansApi::ClansApi(std::shared_ptr<IPlatformNetworking> networking,
                   std::shared_ptr<const Identification> identification,
                   std::shared_ptr<const AuthenticationGate> gate)
    : _networking(std::move(networking)),
      _identification(std::move(identification)),
      _gate(std::move(gate)) {}

// The parameters are taken by value because the coroutine waits before it uses them. `path` is
// appended as it is, so callers must encode the ids in it.
Task<Result<json::Value>> ClansApi::Ask(HTTPMethod method, std::string path, json::Value body) const {
  // The tenant's id is read after this wait, so the URL has the one that holds once the gate is
  // open.
  co_await _gate->Opened();
  NetworkRequest request{.Method = method,
                         .Url = ServiceUrl(PlatformServiceHosts().ClansHost) + "/games/" +
                                http::PercentEncoded(_identification->TenantId()) + path};
  // A null body means none, so the request goes out without one rather than with the text "null".
  if (!body.IsNull()) request.Body = json::Write(body);
  // By HTTP's rules a repeated GET or PUT has the effect of a single one, but a repeated POST may
  // not, so just POST gets this header.
  if (method == HTTPMethod::Post) request.Headers = IdempotencyHeader(_identification->Player.AccountId);
  const auto response = co_await _networking->SendRequestAsync<json::Value>(std::move(request));
  // A good status isn't enough: the body must also have "success" set to true. An answer without
  // it is treated as a failure.
  if (!response.Error && response.Data["success"] == json::Value(true)) co_return response.Data;
  co_return Result<json::Value>::Error(ClanErrorOf(response));
}

Task<Result<json::Value>> ClansApi::AskOfClan(HTTPMethod method, std::string clanId, std::string path,
                                              json::Value body) const {
  // An empty id would shift the rest of the path into its place and address another route, so it
  // fails here without a request.
  if (clanId.empty())
    co_return Result<json::Value>::Error(ClanError(ClanErrorType::Forbidden, "Clan has invalid identifier"));
  co_return co_await Ask(method, "/clans/" + http::PercentEncoded(clanId) + path, std::move(body));
}

// Reads the answer as a T, and returns what `use` makes of it.
template <class T, class F>
static auto ReadClansAnswer(Task<Result<json::Value>> request, F use)
    -> Task<Result<std::decay_t<std::invoke_result_t<F&, const T&>>>> {
  using Made = Result<std::decay_t<std::invoke_result_t<F&, const T&>>>;
  // `use` is a by-value parameter and so lives in this coroutine's frame. That lets GetClan and
  // others that aren't coroutines pass a capturing lambda and return at once.
  const Result<json::Value> answer = co_await request;
  if (!answer.IsSuccessful()) co_return Made::Error(answer.Exception());
  try {
    // `use` runs inside the try as well, so a core::Error that it throws also becomes a
    // ServerError instead of escaping from the task.
    co_return Made(use(json::Read<T>(answer.Value(), json::Lenient, "clans")));
  } catch (const core::Error& unreadable) {
    co_return Made::Error(ClanError(ClanErrorType::ServerError, unreadable.what()));
  }
}

// Drops the answer's content and keeps the error, for requests whose success is all that matters.
static Task<Result<>> ClanOutcome(Task<Result<json::Value>> request) {
  const Result<json::Value> answer = co_await request;
  co_return answer.IsSuccessful() ? Result<>::Success() : Result<>::Error(answer.Exception());
}

// Works in a fixed order: it reads the game's configuration, offers the player's profile, then
// reads the player back. If the configuration can't be read, it stops there and leaves the old one
// in place.
Task<Result<ClansPlayer>> ClansApi::SyncPlayer() {
  const std::string path = "/players/" + http::PercentEncoded(Self());
  // Returns the configuration unchanged, since ReadClansAnswer needs a converter even where there
  // is nothing to convert.
  const auto asRead = [](const GameClanConfig& config) { return config; };
  const auto config = co_await ReadClansAnswer<GameClanConfig>(Get(""), asRead);
  if (!config.IsSuccessful()) co_return Result<ClansPlayer>::Error(config.Exception());
  *_config = config.Value();
  // The service may refuse this for a player whom it knows already, so only the next answer counts.
  const json::Value profile = json::Object({{"name", Self()}, {"metadata", json::Object()}});
  (void)co_await Ask(HTTPMethod::Put, path, profile);
  co_return co_await ReadClansAnswer<clans::Player>(Get(path), PlayerOf);
}

// Shared by creating and updating. It names the current player as the owner, so both callers wait
// for the gate before they call it.
json::Value ClansApi::BodyFor(const Clan& clan) const {
  return json::Object({{"name", clan.Name},
                       {"metadata", json::From(clan.Metadata)},
                       {"ownerPublicID", Self()},
                       {"allowApplication", true},
                       {"autoJoin", clan.PrivacySettings == PrivacySettings::Public},
                       {"region", clan.Region},
                       {"description", clan.Description}});
}

// The player may change before the gate opens, so requests that contain their id wait for the gate first.
Task<Result<Clan>> ClansApi::CreateClan(Clan clan) const {
  co_await _gate->Opened();
  // The id is made here and replaces any that the caller set. The new clan can therefore be
  // returned without reading its id from the answer.
  clan.Id = foundation::UniqueId::Generate().ToString();
  clan.OwnerID = Self();
  clan.OwnerName.clear();  // the caller may have copied another clan
  clan.Roster.clear();
  clan.MembershipCount = 0;
  clan.MaxMembers = _config->MaxMembers;
  json::Value body = BodyFor(clan);
  // Just creation puts the id in the body; an update has it in the path.
  body.Set("publicID", clan.Id);
  const auto created = co_await Ask(HTTPMethod::Post, "/clans", std::move(body));
  co_return created.IsSuccessful() ? Result<Clan>(clan) : Result<Clan>::Error(created.Exception());
}

// BodyFor writes each of its fields even if it is empty, so start from a complete clan, such as
// one from GetClan, rather than fill in just what changes.
Task<Result<>> ClansApi::UpdateClan(Clan clan) const {
  co_await _gate->Opened();
  co_return co_await ClanOutcome(AskOfClan(HTTPMethod::Put, clan.Id, "", BodyFor(clan)));
}

// Not a coroutine: it passes on the task of ReadClansAnswer. The lambda captures the pointer to
// the configuration, not its values, so it sees what SyncPlayer has written there by the time the
// answer comes.
Task<Result<Clan>> ClansApi::GetClan(std::string clanId) const {
  return ReadClansAnswer<clans::Answer>(
      AskOfClan(HTTPMethod::Get, clanId, "", {}), [config = _config](const clans::Answer& clan) {
        Clan made{.Id = clan.publicID,
                  .Name = clan.name,
                  .PrivacySettings = PrivacyOf(clan),
                  .MembershipCount = clan.membershipCount,
                  .OwnerID = clan.owner.publicID,
                  .OwnerName = clan.owner.name,
                  .Roster = {{0, "Owner", clan.owner.publicID, clan.owner.name}},
                  .Metadata = clan.metadata,
                  .Region = clan.region,
                  .Description = clan.description,
                  .MaxMembers = config->MaxMembers};
        for (const clans::RosterMembership& member : clan.roster) {
          // Turns the level's name into its number. With {"Member": 1} configured, "Member" gives
          // 1, and a name that isn't configured gives 0 but is still shown as it came.
          const auto level = config->MembershipLevels.find(member.level);
          // A member without an approver gets an empty Person, so the two approver fields below
          // are empty strings.
          const clans::Person approver = member.player.approver ? *member.player.approver : clans::Person();
          made.Roster.push_back({level == config->MembershipLevels.end() ? 0 : level->second, member.level,
                                 member.player.publicID, member.player.name, approver.publicID,
                                 approver.name});
        }
        return made;
      });
}

Task<Result<std::vector<ClanSummary>>> ClansApi::SearchClans(std::string name) const {
  // The name is encoded so that it stays one query value: "a&b" is sent as "a%26b" and doesn't
  // start a second parameter.
  return ReadClansAnswer<clans::Found>(Get("/clans/search?term=" + http::PercentEncoded(name)),
                                       [config = _config](const clans::Found& found) {
                                         std::vector<ClanSummary> summaries;
                                         for (const clans::Info& clan : found.clans)
                                           summaries.push_back(SummaryOf(clan, config->MaxMembers));
                                         return summaries;
                                       });
}

// Uses a service whose answers have another form, so it doesn't go through Ask: success is status
// 200, and the reason for a failure is in "description".
Task<Result<std::vector<ClanSummary>>> ClansApi::GetRecommendation(ClanRecommendationFilter filter) const {
  constexpr int32_t usualSize = 20;
  using Clans = Result<std::vector<ClanSummary>>;
  json::Value body = json::Object({{"clanMaxPlayers", _config->MaxMembers}});
  // Empty filters are left out of the body instead of being sent as empty text.
  if (!filter.Region.empty()) body.Set("region", filter.Region);
  if (!filter.Description.empty()) body.Set("description", filter.Description);
  // A limit of 5 is sent as 5, while 0 or a negative one becomes 20.
  body.Set("size", filter.MaxResults > 0 ? filter.MaxResults : usualSize);
  NetworkRequest request{
      .Method = HTTPMethod::Post,
      .Url = ServiceUrl(PlatformServiceHosts().ClanRecommendationHost) + "/clans/games/" +
             http::PercentEncoded(_identification->TenantId()) + "/recommend",
      .Body = json::Write(body),
      .QueryParameters = {{"type", "search"}, {"simulation", "false"}, {"sync", "true"}, {"force", "true"}}};
  co_await _gate->Opened();
  const auto response = co_await _networking->SendRequestAsync<clans::Recommendation>(std::move(request));
  if (response.StatusCode != 200) {
    const bool isUnknown = response.StatusCode == 404;
    // The shared errors come first. What they don't cover is AppNotFound for 404 and ServerError
    // for any other status.
    co_return Clans::Error(UsualErrorOf(response).value_or(
        ClanError(isUnknown ? ClanErrorType::AppNotFound : ClanErrorType::ServerError,
                  ReasonOf(response, "description"))));
  }
  std::vector<ClanSummary> summaries;
  for (const clans::Recommended& clan : response.Data.clans) {
    // The reference is used just within this round, as the next emplace_back may move the
    // elements.
    ClanSummary& summary = summaries.emplace_back(SummaryOf(clan, _config->MaxMembers));
    summary.Region = clan.region.Text();
    summary.Description = clan.description.Text();
  }
  co_return Clans(std::move(summaries));
}

Task<Result<JoinClanResult>> ClansApi::JoinClan(std::string clanId, std::string membershipLevel,
                                                std::string message) const {
  co_await _gate->Opened();
  const json::Value body =
      json::Object({{"level", membershipLevel}, {"playerPublicID", Self()}, {"message", message}});
  const auto resultOf = [](const json::Value& answer) {
    // An open clan approves at once. Anything but true, a missing member included, is reported as
    // still waiting for approval.
    return answer["approved"] == json::Value(true) ? JoinClanResult::Approved
                                                   : JoinClanResult::PendingApproval;
  };
  co_return co_await ReadClansAnswer<json::Value>(
      AskOfClan(HTTPMethod::Post, clanId, "/memberships/application", body), resultOf);
}

// On success the value tells whether the player owned the clan, not whether leaving worked; a
// failure is an error.
Task<Result<bool>> ClansApi::LeaveClan(std::string clanId) const {
  // Checked here too, because the player is requested before AskOfClan could refuse the empty id.
  if (clanId.empty())
    co_return Result<bool>::Error(ClanError(ClanErrorType::Forbidden, "Clan has invalid identifier"));
  co_await _gate->Opened();
  const auto self =
      co_await ReadClansAnswer<clans::Player>(Get("/players/" + http::PercentEncoded(Self())), PlayerOf);
  if (!self.IsSuccessful()) co_return Result<bool>::Error(self.Exception());
  // Decided from a fresh answer rather than a remembered player, since ownership selects the
  // route: an owner uses "/leave", while a member's membership is deleted.
  const bool isOwner = self.Value().IsOwner(clanId);
  const Task<Result<>> leaving = isOwner ? ClanOutcome(AskOfClan(HTTPMethod::Post, clanId, "/leave", {}))
                                         : ChangeMembership(clanId, "delete", Self());
  const Result<> left = co_await leaving;
  co_return left.IsSuccessful() ? Result<bool>(isOwner) : Result<bool>::Error(left.Exception());
}

// `what` becomes the last part of the route without encoding, so it must be a fixed word such as
// LeaveClan's "delete". There the player and the requestor are the same person; otherwise the
// requestor is the current player, acting on `userId`.
Task<Result<>> ClansApi::ChangeMembership(std::string clanId, std::string what, std::string userId) const {
  co_await _gate->Opened();
  const json::Value body = json::Object({{"playerPublicID", userId}, {"requestorPublicID", Self()}});
  co_return co_await ClanOutcome(AskOfClan(HTTPMethod::Post, clanId, "/memberships/" + what, body));
}

// The body doesn't contain the current player's id, so the wait for the gate inside Ask is enough.
Task<Result<>> ClansApi::TransferOwnership(std::string clanId, std::string userId) const {
  return ClanOutcome(
      AskOfClan(HTTPMethod::Post, clanId, "/transfer-ownership", json::Object({{"playerPublicID", userId}})));
}

Task<Result<std::vector<ClanMembership>>> ClansApi::GetMemberships(std::string userId) const {
  return ReadClansAnswer<clans::Player>(Get("/players/" + http::PercentEncoded(userId)),
                                        [](const clans::Player& player) {
                                          std::vector<ClanMembership> memberships;
                                          // Approval alone doesn't suffice: a member who was
                                          // approved and later banned is left out.
                                          for (const clans::Membership& one : player.memberships)
                                            if (one.approved && !one.banned && !one.denied)
                                              memberships.push_back(MembershipOf(one));
                                          return memberships;
                                        });
}

// Lists the player's own applications that are still open. The player's id and name come from the
// outer record, because a membership here names just the clan.
Task<Result<std::vector<ClanMembershipRequest>>> ClansApi::GetRequestsOf(std::string userId) const {
  return ReadClansAnswer<clans::Player>(
      Get("/players/" + http::PercentEncoded(userId)), [](const clans::Player& player) {
        std::vector<ClanMembershipRequest> requests;
        for (const clans::Membership& one : player.memberships)
          if (one.IsPending())
            requests.push_back({one.clan.publicID, one.message, player.publicID, player.name});
        return requests;
      });
}

Task<Result<std::vector<ClanMembershipRequest>>> ClansApi::GetRequestsTo(std::string clanId) const {
  return ReadClansAnswer<clans::Answer>(
      AskOfClan(HTTPMethod::Get, clanId, "", {}), [clanId](const clans::Answer& clan) {
        std::vector<ClanMembershipRequest> requests;
        // An application without an id of its own gets the id of the clan that was asked about.
        // The lambda holds a copy of that id, as this method has returned by the time the answer
        // is read.
        for (const clans::RosterMembership& one : clan.memberships.pendingApplications)
          requests.push_back({one.publicID.empty() ? clanId : one.publicID, one.message, one.player.publicID,
                              one.player.name});
        return requests;
      });
}

}  // namespace platform
