/*
 * Carries out what players do with clubs: founding, joining, managing members, invitations and
 * chat access. Methods send a request and bring the club cache in line with it, mostly after the
 * answer; changes to members and applications are shown first, and member changes are undone if
 * refused. Coroutines copy the shared services and state before they wait, so they can finish
 * after the client is gone. Messages from the back end feed the same cache, and joining a club
 * also refreshes the club slam. A separate check reloads the competition's status when the cache
 * says it has expired.
 */
#include "metagame/clubs/metagame_club_client.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/fields.h"
#include "engine/core/guard.h"
#include "foundation/time/clock.h"
#include "metagame/clubs/metagame_club_slam_cache.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"
#include "net/metagame/request_options.h"

// The JSON made from these keys is sent to the back end and is also read locally, by ParsePartial
// in CreateClub and by the cache's UpdateClub. The keys must therefore match what those expect,
// for example "region" for Language.
FIELDS(metagame::ClubSettings, {"name", &R::Name}, {"description", &R::Description},
       {"allowApplication", &R::AllowApplication}, {"autoApprove", &R::AutoApprove}, {"badge", &R::Badge},
       {"region", &R::Language}, {"minPlayerTrophies", &R::MinPlayerTrophies})

namespace metagame {

using foundation::TarrowCodes;
using net::MetagameClientResponseException;
using Strategy = net::MetagameErrorHandlingStrategy;

namespace {

constexpr const char *kApproved = "metagame.clubHandler.applicationApproved",
                     *kRemoved = "metagame.clubHandler.removedFromClub",
                     *kInvited = "metagame.clubHandler.invitationReceived";

// Errors that players can correct are left to the caller, and so are refusals to players who have just lost
// their rank or their club.
const net::MetagameClientQueueRequestOptions kClubCritical =
    net::AnswerRecoveryOptions([](const net::MetagameClientErrorResponse& error) {
      constexpr std::string_view expected[] = {TarrowCodes::InvalidText, TarrowCodes::NameTaken,
                                               TarrowCodes::Conflict, TarrowCodes::Forbidden,
                                               TarrowCodes::NotFound};
      return std::ranges::count(expected, error.Code) > 0 ? Strategy::None : Strategy::Abort;
    });

json::Value Naming(const char* key, const json::Value& value) { return json::Object({{key, value}}); }

// Gives nullopt for data that isn't an object or can't be parsed, so that one bad invitation
// doesn't cost GetInvitations the others.
std::optional<ClubInvitation> TryParseInvitation(const ClubParser& parser, const json::Value& data) {
  std::optional<ClubInvitation> invitation;
  if (data.IsObject()) core::Guarded("club invitation", [&] { invitation = parser.ParseInvitation(data); });
  return invitation;
}

// Unlike invitations, clubs aren't guarded one by one: an error in parsing one of them fails the
// whole list.
std::vector<ClubSearchResult> ParseClubs(const ClubParser& parser, const json::Value& answer) {
  std::vector<ClubSearchResult> clubs;
  for (const json::Value& club : answer.At("clubs").Items()) clubs.push_back(parser.ParseSearchResult(club));
  return clubs;
}

}  // namespace

MetagameClubClient::MetagameClubClient(Services services)
    : _services(std::make_shared<const Services>(std::move(services))) {
  if (!_services->Client) return;
  // A strong reference would keep this client's services alive as long as the connection.
  const auto subscribe = [&](const char* route, void (*handle)(const Services&, const json::Value&)) {
    // The handlers are plain functions without captures, so all they need comes in through
    // Services. A message that arrives after the services are gone is dropped.
    _services->Client->Subscribe(route,
                                 [weak = std::weak_ptr(_services), handle](const json::Value& message) {
                                   if (const auto services = weak.lock())
                                     handle(*services, message["payload"]);
                                 });
  };
  subscribe(kApproved, [](const Services& services, const json::Value& payload) {
    // The message brings no more than a summary, so the members stay unknown until the club is
    // loaded. The player is new there, hence true for the slam's previous cycle.
    services.ClubCache->UpdateSummary(payload.At("club"));
    services.ClubSlamClient->RefreshCycle(true);
  });
  subscribe(kRemoved,
            [](const Services& services, const json::Value&) { services.ClubCache->SetClub(std::nullopt); });
  subscribe(kInvited, [](const Services& services, const json::Value& payload) {
    // Checked for each message, because the configuration and the player's progress can change
    // after the subscription.
    if (!CanReceiveInvitations(services)) return;
    if (auto invitation = TryParseInvitation(ClubParser(services.FriendsCache), payload["invitation"]))
      services.ClubCache->AddPendingInvitation(std::move(*invitation));
  });
}

MetagameClubClient::~MetagameClubClient() {
  if (_services->Client)
    for (const char* route : {kApproved, kRemoved, kInvited}) _services->Client->Unsubscribe(route);
}

core::Task<MetagameClubClient::ChatAccess> MetagameClubClient::AuthorizeInChat() {
  return net::ReadAnswer(_services->Queue->RequestOffQueueAsync("metagame.clubHandler.authorizeInChat",
                                                                Naming("ownLogin", true)),
                         [](const json::Value& payload) {
                           return ChatAccess{json::ToText(payload["login"]), payload.At("password").Text()};
                         });
}

core::Task<> MetagameClubClient::SayInChat(ChatMessageType type, std::string message) {
  // The type travels as its number, so renumbering ChatMessageType would change what the back end
  // receives.
  const json::Value said = json::Object({{"type", static_cast<int32_t>(type)}, {"message", message}});
  co_await _services->Queue->RequestOffQueueAsync("metagame.clubHandler.sayInChat", said);
}

core::Task<Club> MetagameClubClient::CreateClub(ClubSettings settings) {
  // From here on the coroutine uses these copies and not `this`, which may be destroyed while the
  // request runs.
  const auto services = _services;
  const auto state = _state;
  json::Value config = json::From(settings);
  state->isCreating = true;
  json::Value answer;
  // Catches everything, because the flag must be reset whatever went wrong. The error then goes on
  // to the caller.
  try {
    answer = co_await services->Queue->RequestAsync("metagame.clubHandler.createClub",
                                                    Naming("config", config), kClubCritical);
  } catch (...) {
    state->isCreating = false;
    throw;
  }
  state->isCreating = false;
  // Just the id is taken from the answer. The rest of the new club is put together from the
  // settings that were sent and from the player's own data.
  config.Set("id", answer.At("clubId"));
  Club club = ClubParser(services->FriendsCache).ParsePartial(config);
  club.Trophies = services->PlayerCache->Trophies();
  club.IsNew = true;
  club.Division = "beginner";
  // Must come before SetClub, which finds out from the members whether the player is the owner.
  club.AddMember(services->ClubCache->GetPlayerAsClubMember(ClubMemberRole::Owner));
  services->ClubCache->SetClub(club);
  services->ClubSlamClient->RefreshCycle(false);
  const BuyInfo& price = services->ClubsConfig->CreateBuyInfo;
  // The price is taken from the local balance once the back end has created the club, so a failed
  // attempt costs nothing here. Adding negative rewards subtracts it.
  services->PlayerCache->AddCurrencyRewards(-price.HardCurrency, -price.SoftCurrency);
  co_return club;
}

core::Task<> MetagameClubClient::UpdateClub(ClubSettings settings) {
  const auto services = _services;
  // If the whole club is known, its name replaces the one in `settings`, so this call doesn't
  // rename it.
  if (const Club* const club = services->ClubCache->Club()) settings.Name = club->Name;
  const json::Value config = json::From(settings);
  co_await services->Queue->RequestAsync("metagame.clubHandler.updateClub", Naming("config", config),
                                         kClubCritical);
  // Applies the same JSON that was sent. The cache ignores it if it has no whole club by now.
  services->ClubCache->UpdateClub(config);
}

core::Task<MetagameClubClient::ClubInfo> MetagameClubClient::GetClub(std::string clubId) {
  return net::ReadAnswer(
      _services->Queue->RequestAsync("metagame.clubHandler.getClub", Naming("clubId", clubId), net::kMayFail),
      [services = _services](const json::Value& answer) {
        ClubInfo info{ClubParser(services->FriendsCache).ParseClub(answer.At("club")),
                      ClubLeague::Read(answer.At("league")),
                      {}};
        // Without slam data `info.Slam` stays a default cycle with no group, and the comparison
        // below is skipped.
        if (const json::Value& slam = answer["clubSlam"]; slam.IsObject())
          info.Slam = ClubSlamCycle::Read(slam);
        // Any club can be asked for, but just the player's own may go into the caches.
        if (services->ClubCache->ClubId() == info.Club.Id) {
          services->ClubCache->SetClub(info.Club);
          services->ClubLeagueCache->UpdateCache(answer.At("league"));
          const int64_t now = services->Clock->Now();
          // Both cycles are judged at the same `now`, so a difference comes from their data and
          // not from the clock. If this answer says Running while the cached cycle says
          // CalculatingResults, the cached one is out of date and is asked for again.
          if (info.Slam.Group && info.Slam.Status(now) != services->ClubSlamCache->Cycle().Status(now))
            services->ClubSlamClient->RefreshCycle(false);
        }
        return info;
      });
}

// The rank is set after the club because a summary says nothing of ownership, and a club's member
// list may be older than this answer.
void MetagameClubClient::ReadPlayerClub(const json::Value& answer, MetagameClubCache& clubCache,
                                        MetagameClubLeagueCache& clubLeagueCache) {
  // Whatever isn't an object becomes null, which the cache takes as being in no club.
  clubCache.UpdateCache(answer["club"].IsObject() ? answer["club"] : json::Value());
  clubCache.SetLocalPlayerRank(answer["rank"].IsText() ? answer["rank"].Text() : "");
  clubLeagueCache.UpdateCache(answer.At("league"));
}

core::Task<> MetagameClubClient::GetPlayerClub() { return GetPlayerClub(_services); }

// Needs no client, just the services, so other coroutines can start it and let it run on after the
// client is gone.
core::Task<> MetagameClubClient::GetPlayerClub(Shared services) {
  const json::Value answer =
      co_await services->Queue->RequestOffQueueAsync("metagame.clubHandler.getPlayerClub");
  ReadPlayerClub(answer, *services->ClubCache, *services->ClubLeagueCache);
}

core::Task<std::vector<ClubSearchResult>> MetagameClubClient::SearchClubs(ClubSearchFilter filter) {
  json::Value friends = json::Array();
  for (const std::string& id : filter.FriendsProviderIds) friends.Add(id);
  const auto autoApprove = filter.AutoApprove();
  // An empty language and an unset `autoApprove` are sent as null, not left out.
  const json::Value wish =
      json::Object({{"input", filter.Input},
                    {"language", filter.LanguageId.empty() ? json::Value() : json::Value(filter.LanguageId)},
                    {"autoApprove", autoApprove ? json::Value(*autoApprove) : json::Value()},
                    {"onlyFriendsClubs", filter.OnlyFriendsClubs},
                    {"friendsProviderIds", friends}});
  return net::ReadAnswer(_services->Queue->RequestAsync("metagame.clubHandler.searchClubs", wish),
                         [services = _services](const auto& answer) {
                           return ParseClubs(ClubParser(services->FriendsCache), answer);
                         });
}

core::Task<std::vector<ClubSearchResult>> MetagameClubClient::GetRecommendedClubs(std::string language) {
  const int64_t now = _services->Clock->Now(),
                interval = std::chrono::duration_cast<std::chrono::seconds>(
                               _services->ClubsConfig->RecommendationExpirationInterval)
                               .count();
  auto& last = _state->recommendations;
  // Callers share a request that is still running and a successful answer until it is too old.
  // With an interval of 300 seconds and a request made at 1000, calls up to 1300 get the old list
  // and a call at 1301 asks again. A failed request isn't reused.
  if (last && (!last.IsEnded() || (last.HasSucceeded() && now <= _state->recommendedAt + interval)))
    return last;
  // The age counts from the start of the request, not from its answer.
  _state->recommendedAt = now;
  return last = net::ReadAnswer(_services->Queue->RequestAsync("metagame.clubHandler.getRecommendedClubs",
                                                               Naming("region", language)),
                                [services = _services](const auto& answer) {
                                  return ParseClubs(ClubParser(services->FriendsCache), answer);
                                });
}

// Returns the application if somebody must still approve it, or nullopt if the player has become a
// member at once.
core::Task<std::optional<ClubApplication>> MetagameClubClient::ApplyForMembership(Club club,
                                                                                  std::string message) {
  const auto services = _services;
  const json::Value wish = json::Object({{"clubId", club.Id}, {"message", message}});
  const json::Value answer =
      co_await services->Queue->RequestAsync("metagame.clubHandler.applyForMembership", wish, kClubCritical);
  const ClubMember player = services->ClubCache->GetPlayerAsClubMember(ClubMemberRole::Member);
  // The player's club hasn't changed yet, so the cache is left alone.
  if (!answer.At("approved").Bool())
    co_return ClubApplication{player.Id, player.Name, player.ProfileImageUrl, player.Trophies, message};
  club.AddMember(player);
  // Storing the whole club first makes the summary below update its settings and keep its members.
  // The other way round, the caller's older copy would overwrite the fresh settings.
  services->ClubCache->SetClub(std::move(club));
  services->ClubCache->UpdateSummary(answer.At("club"));
  // SetClub leaves the flag alone when the club names no owner, so a new member's flag is cleared
  // explicitly.
  services->ClubCache->SetIsClubOwner(false);
  services->ClubSlamClient->RefreshCycle(true);
  co_return std::nullopt;
}

core::Task<> MetagameClubClient::ApproveApplication(std::string applicantId) {
  const auto services = _services;
  // Done before the request so that the application disappears at once. The new member isn't added
  // here.
  services->ClubCache->RemoveApplication(applicantId);
  co_await services->Queue->RequestAsync("metagame.clubHandler.approveApplication",
                                         Naming("applicantPublicId", applicantId), kClubCritical);
}

core::Task<> MetagameClubClient::DenyApplication(std::string applicantId) {
  const auto services = _services;
  services->ClubCache->RemoveApplication(applicantId);
  co_await services->Queue->RequestAsync("metagame.clubHandler.denyApplication",
                                         Naming("applicantPublicId", applicantId), kClubCritical);
}

// Also serves for leaving: with the player's own id the whole club is dropped from the cache.
core::Task<> MetagameClubClient::RemoveMember(std::string memberId) {
  const auto services = _services;
  MetagameClubCache& cache = *services->ClubCache;
  const ClubMember* const known = cache.Club() ? cache.Club()->FindMember(memberId) : nullptr;
  // A copy, because `known` points into the club's members and can't be used once the member is
  // removed.
  const std::optional<ClubMember> member = known ? std::optional(*known) : std::nullopt;
  cache.RemoveMember(memberId);
  if (memberId == services->PlayerCache->PublicId()) cache.SetClub(std::nullopt);
  try {
    co_await services->Queue->RequestAsync("metagame.clubHandler.removeMember",
                                           Naming("memberPublicId", memberId), kClubCritical);
  } catch (const MetagameClientResponseException&) {
    // Puts the member back after a refusal, unless a reload during the wait has already done so.
    // If the player tried to leave, the cache has no club and AddMember does nothing; the reload
    // below then restores the club.
    if (member && !cache.ContainsMember(memberId)) cache.AddMember(*member);
    GetPlayerClub(services).Forget();  // the player may be in no club any more
    throw;
  }
}

// Shows the new role at once and goes back to `from` if the back end refuses. `from` comes from
// the caller and isn't read from the cache, so it must be the role that the route expects the
// member to have.
core::Task<> MetagameClubClient::ChangeRole(Shared services, const char* route, std::string memberId,
                                            ClubMemberRole from, ClubMemberRole to) {
  services->ClubCache->SetMemberRole(memberId, to);
  try {
    co_await services->Queue->RequestAsync(route, Naming("memberPublicId", memberId), kClubCritical);
  } catch (const MetagameClientResponseException&) {
    services->ClubCache->SetMemberRole(memberId, from);
    throw;
  }
}

core::Task<> MetagameClubClient::PromoteMember(std::string memberId) {
  return ChangeRole(_services, "metagame.clubHandler.promoteMember", std::move(memberId),
                    ClubMemberRole::Member, ClubMemberRole::SubLeader);
}

core::Task<> MetagameClubClient::DemoteMember(std::string memberId) {
  return ChangeRole(_services, "metagame.clubHandler.demoteMember", std::move(memberId),
                    ClubMemberRole::SubLeader, ClubMemberRole::Member);
}

bool MetagameClubClient::IsInvitationEnabled() const {
  return _services->Configuration->RemoteConfiguration().ClubInvitationConfiguration.Enabled;
}

// Static, because the message handler has the services but no client. Invitations need their own
// switch, the clubs' switch and the tour that unlocks clubs.
bool MetagameClubClient::CanReceiveInvitations(const Services& services) {
  return services.Configuration->RemoteConfiguration().ClubInvitationConfiguration.Enabled &&
         services.ClubsConfig->Enabled &&
         services.PlayerCache->HasUnlockedTour(services.ClubsConfig->UnlocksOnTourId);
}

core::Task<> MetagameClubClient::InvitePlayer(std::string inviteePublicId) {
  const auto services = _services;
  co_await services->Queue->RequestAsync("metagame.clubHandler.invitePlayer",
                                         Naming("inviteePublicId", inviteePublicId), net::kClaim);
}

core::Task<std::vector<ClubInvitation>> MetagameClubClient::GetInvitations() {
  const auto services = _services;
  std::vector<ClubInvitation> invitations;
  // No request is sent, and the cached invitations stay as they are.
  if (!CanReceiveInvitations(*services)) co_return invitations;
  const json::Value answer =
      co_await services->Queue->RequestOffQueueAsync("metagame.clubHandler.getInvitations");
  const ClubParser parser(services->FriendsCache);
  // An answer without the array counts as no invitations, and the empty list still replaces the
  // cached one.
  if (answer["invitations"].IsArray())
    for (const json::Value& data : answer["invitations"].Items())
      if (auto invitation = TryParseInvitation(parser, data)) invitations.push_back(std::move(*invitation));
  // The cache gets a copy and empties its list if the player is in a club by now. The caller gets
  // the full list either way.
  services->ClubCache->SetPendingInvitations(invitations);
  co_return invitations;
}

// `club` is the whole club if the caller has it. Without it the cache gets along with the summary
// from the answer.
core::Task<> MetagameClubClient::AcceptInvitation(std::string clubId, std::optional<Club> club) {
  const auto services = _services;
  MetagameClubCache& cache = *services->ClubCache;
  json::Value answer;
  try {
    answer = co_await services->Queue->RequestAsync("metagame.clubHandler.acceptInvitation",
                                                    Naming("clubId", clubId), net::kClaim);
  } catch (const MetagameClientResponseException& error) {
    // An invitation that can no longer be used is removed. After other errors it stays, so the
    // player can try again.
    if (ClubsErrorCodeParser::IsInvitationUnavailable(error.Code())) cache.RemovePendingInvitation(clubId);
    // The player is already in another club.
    if (error.Code() == TarrowCodes::Conflict) GetPlayerClub(services).Forget();
    throw;
  }
  if (club) {
    // The caller's copy dates from before the player joined, so the player is added by hand.
    club->AddMember(cache.GetPlayerAsClubMember(ClubMemberRole::Member));
    cache.SetClub(std::move(club));
  }
  // The back end has already accepted, so a summary that can't be read must not make the call
  // fail. If a club was stored above, this updates just its settings.
  core::Guarded("accepted invitation", [&] { cache.UpdateSummary(answer["club"]); });
  // Neither the caller nor the answer gave a club, so it is loaded in the background.
  if (!cache.IsInAClub()) GetPlayerClub(services).Forget();
  cache.SetIsClubOwner(false);
  // The player joined by accepting and not through an approved application, so that popup counts
  // as seen.
  cache.SetHasSeenApplicationApprovedPopup(true);
  services->ClubSlamClient->RefreshCycle(true);
}

core::Task<> MetagameClubClient::DeclineInvitation(std::string clubId) {
  const auto services = _services;
  try {
    co_await services->Queue->RequestAsync("metagame.clubHandler.declineInvitation", Naming("clubId", clubId),
                                           net::kClaim);
  } catch (const MetagameClientResponseException& error) {
    // The outcome that the player wanted is reached anyway, so the invitation goes. After other
    // errors it remains, as the back end may still hold it.
    if (ClubsErrorCodeParser::IsInvitationUnavailable(error.Code()))
      services->ClubCache->RemovePendingInvitation(clubId);
    throw;
  }
  services->ClubCache->RemovePendingInvitation(clubId);
}

core::Task<> MetagameClubClient::RefreshClubCompetitionStatusIfRequired() {
  constexpr int64_t pauseAfterFailure = 600;  // seconds
  const auto services = _services;
  const auto state = _state;
  // Meant to be called often: it returns at once while a request is running, while the cached
  // status is still fresh, or during the pause after a failure. A failure at 5000 blocks new
  // requests until 5600.
  if (state->isRefreshing || !services->ClubCache->ClubCompetitionExpired() ||
      services->Clock->Now() < state->noRefreshBefore)
    co_return;
  // Set before the first wait, so a second call that comes in meanwhile sees it and returns.
  state->isRefreshing = true;
  // Must be read before the request, as the new status overwrites it.
  const ClubCompetitionType before = services->ClubCache->CompetitionStatus().CurrentCompetitionType;
  json::Value asker = json::Object();
  // The token is added when the player has one. Otherwise the request goes out with an empty
  // object.
  if (const std::string& token = services->PlayerCache->GetPlayer().AccessToken(); !token.empty())
    asker.Set("AccessToken", token);
  try {
    services->ClubCache->SetClubCompetitionStatus(co_await net::ReadAnswer(
        services->Queue->RequestOffQueueAsync("metagame.clubHandler.getClubCompetitionStatus", asker),
        ClubCompetitionStatus::Read));
    state->isRefreshing = false;
  } catch (const core::Error&) {
    state->isRefreshing = false;
    // The cached status stays expired after a failure, so without this pause each call would send
    // another request.
    state->noRefreshBefore = services->Clock->Now() + pauseAfterFailure;
    throw;
  }
  // Compares just the types, so a change from NoCompetition to ClubSlam counts as well as the
  // reverse.
  const bool isOver = services->ClubCache->CompetitionStatus().CurrentCompetitionType != before;
  // Reloads the club, whose data say how the competition ended.
  if (isOver && services->ClubCache->IsInAClub()) GetPlayerClub(services).Forget();
}

}  // namespace metagame
