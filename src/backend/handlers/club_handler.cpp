#include "backend/clubs/chat.h"
#include "backend/clubs/club_slam_cycle.h"
#include "backend/friends.h"
#include "backend/handlers/handlers.h"
#include "backend/visible_name.h"
#include "backend/wallet.h"
#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "foundation/security/unique_id.h"
#include "foundation/security/uuid_validator.h"
#include "metagame/model/clubs/club_badge.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/player/name_limits.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::ChatMessageType;
using metagame::Club;
using metagame::ClubMemberRole;
using metagame::ClubSummary;

namespace {

constexpr const char* kInvitations = "clubInvitations";
constexpr std::string_view kFirstDivision = "beginner";

bool IsText(std::string_view text, int32_t shortest, int32_t longest) {
  return metagame::NameLimits{shortest, longest}.Allow(text) && core::Trim(text).size() == text.size() &&
         std::ranges::none_of(text, [](uint8_t c) { return c < ' ' || c == 0x7F; });
}

bool AreClubsOpenTo(Player& player, const Services& services) {
  const metagame::MetagameConfigCollection& configs = services.documents.Configs();
  const metagame::MetagameClubsConfig& rules = *configs.ClubsConfig;
  return rules.Enabled &&
         Wallet(player).HighestTour(services) >= configs.TourConfig->GetTourById(rules.UnlocksOnTourId);
}

metagame::ClubApplication ApplicationOf(const Player& player, std::string message) {
  return {player.id, json::ToText(player.data["name"]), json::ToText(player.data["providerUserPicURL"]),
          static_cast<int32_t>(Wallet::BalanceOf(player, "trophies")), std::move(message)};
}

// Applies the settings that a club's owner has sent.
void Configure(Club& club, const Parameters& config, const Services& services) {
  constexpr int32_t longestLanguage = 20, longestBadge = 100, mostTrophies = 1'000'000;
  club.Description = config.Text("description");
  club.AllowApplication = config.Bool("allowApplication");
  club.AutoApprove = config.Bool("autoApprove");
  club.Badge = config.Text("badge");
  club.Language = config.Text("region");
  club.MinPlayerTrophies = std::clamp(config.Int("minPlayerTrophies"), 0, mostTrophies);
  if (!IsText(club.Description, 0, services.documents.Configs().ClubsConfig->DescriptionMaxLength))
    throw Refusal(TarrowCodes::InvalidText, "no valid description");
  if (!IsText(club.Language, 0, longestLanguage)) throw Refusal(TarrowCodes::BadRequest, "no valid language");
  if (!metagame::ClubBadge(club.Badge).valid || !IsText(club.Badge, 0, longestBadge))
    throw Refusal(TarrowCodes::BadRequest, "no valid badge");
}

json::Value ToSearchResult(const ClubSummary& club) {
  return json::From(metagame::ClubSearchResult{club, club.Division});
}

json::Value ToSearchResults(const std::vector<ClubSummary>& clubs) {
  json::Value results = json::Array();
  for (const ClubSummary& club : clubs) results.Add(ToSearchResult(club));
  return json::Object({{"clubs", results}});
}

json::Value Payload(const json::Value& payload) { return json::Object({{"payload", payload}}); }

// Returns the asker's club. Throws a Refusal if their rank there doesn't allow what they want.
Club RequireClubPermission(const Clubs& clubs, const Request& request, const Services& services,
                           const std::function<bool(const metagame::ClubRolePermissions&)>& isAllowed) {
  auto club = clubs.Of(request.Asker());
  const metagame::ClubMember* const asker = club ? club->FindMember(request.player->id) : nullptr;
  if (!asker) throw Refusal(TarrowCodes::NotFound, "you are in no club");
  if (!isAllowed(services.documents.Configs().ClubsConfig->GetRolePermissions(asker->Role)))
    throw Refusal(TarrowCodes::Forbidden, "your rank doesn't allow it");
  return std::move(*club);
}

json::Value InvitationsOf(const Player& player) {
  return player.data[kInvitations].IsArray() ? player.data[kInvitations] : json::Array();
}

// Removes a player's invitations that have this value, such as a club's id. Returns whether there were any.
bool RemoveInvitations(Player& player, const char* key, const json::Value& value) {
  json::Value rest = json::Array();
  const json::Value all = InvitationsOf(player);
  for (const json::Value& invitation : all.Items())
    if (invitation[key] != value) rest.Add(invitation);
  player.data.Set(kInvitations, rest);
  return rest.Size() < all.Size();
}

// Adds an invitation. It replaces earlier ones by the same inviter or to the same club, and the oldest one if
// there are too many. True if the player has more invitations than before.
bool AddInvitation(Player& player, const json::Value& invitation) {
  constexpr size_t most = 50;
  const size_t before = InvitationsOf(player).Size();
  for (const char* key : {"clubId", "inviterPublicId"}) RemoveInvitations(player, key, invitation[key]);
  const json::Value others = InvitationsOf(player);
  json::Value all = json::Array();
  for (const json::Value& other : others.Items().last(std::min(others.Size(), most - 1))) all.Add(other);
  all.Add(invitation);
  player.data.Set(kInvitations, all);
  return all.Size() > before;
}

// Describes an invitation for clients. Returns null if the club or the inviter is gone, or while the club is
// full.
json::Value Describe(const json::Value& invitation, const Clubs& clubs, Services& services) {
  const auto club = clubs.Find(invitation.At("clubId").Text());
  const std::string& inviterId = invitation.At("inviterPublicId").Text();
  const auto inviter = services.players.Summary(inviterId);
  const bool isThere = inviter && !ExistingPlayers(services.players, {inviterId}).empty();
  if (!club || !isThere || clubs.IsFull(*club)) return {};
  return json::Object({{"club", json::From<ClubSummary>(*club)},
                       {"inviterPublicId", inviterId},
                       {"inviterName", inviter->data["name"]},
                       {"inviterTrophies", Wallet::BalanceOf(*inviter, "trophies")},
                       {"invitedAt", invitation["invitedAt"]}});
}

// Most refusals make clients restart. So a request succeeds if it was settled already or concerns a player
// who is gone. If a popup offered something that isn't possible any more, the refusal is a Conflict, which
// clients only report.
void AddMembershipRoutes(Routes& routes, Services& services) {
  routes.Add("metagame.clubHandler.applyForMembership", [&](const Request& request) {
    Player& player = request.Asker();
    Clubs clubs(services);
    auto found = clubs.Find(request.parameters.Text("clubId"));
    if (!found) throw Refusal(TarrowCodes::Conflict, "the club is gone");
    Club club = std::move(*found);
    if (!ClubIdOf(player).empty()) throw Refusal(TarrowCodes::Conflict, "already in a club");
    if (!AreClubsOpenTo(player, services))
      throw Refusal(TarrowCodes::Conflict, "clubs aren't open to you yet");
    if (!club.AllowApplication) throw Refusal(TarrowCodes::Conflict, "the club takes nobody");
    const auto trophies = static_cast<int32_t>(Wallet(player).Balance("trophies"));
    if (trophies < club.MinPlayerTrophies) throw Refusal(TarrowCodes::Conflict, "too few trophies");
    if (clubs.IsFull(club)) throw Refusal(TarrowCodes::Conflict, "the club is full");
    if (club.AutoApprove) {
      clubs.Join(club, player);
      clubs.Tell(club.Id, ChatMessageType::SystemMemberJoinedMessage, &player, nullptr);
      return json::Object({{"approved", true}, {"club", json::From<ClubSummary>(club)}});
    }
    const json::Value& message = request.parameters["message"];
    const std::string text = message.IsText() ? message.Text() : "";
    if (!IsText(text, 0, services.documents.Configs().ClubsConfig->ApplicationMessageMaxLength))
      throw Refusal(TarrowCodes::InvalidText, "no valid message");
    const bool isFirst = !club.Applications.contains(player.id);
    club.AddApplication(ApplicationOf(player, text));
    clubs.Save(club);
    if (isFirst)  // else strangers could fill the chat, whose history is short
      clubs.Tell(club.Id, ChatMessageType::SystemApplicationReceivedMessage, &player, nullptr, text);
    return json::Object({{"approved", false}});
  });

  const auto answerApplication = [&](const Request& request, bool isApproved) {
    Clubs clubs(services);
    Club club = RequireClubPermission(clubs, request, services,
                                      [](auto& permissions) { return permissions.Approve; });
    const std::string applicantId = request.parameters.Text("applicantPublicId");
    Player* const applicant = FindPerson(services.players, applicantId);
    const std::string joined = applicant ? ClubIdOf(*applicant) : "";
    if (isApproved && !joined.empty() && joined != club.Id)  // joining that club has ended the application
      throw Refusal(TarrowCodes::InvalidText, "the applicant is in another club");
    if (club.Applications.erase(applicantId) == 0) return json::Object();
    if (!applicant) {
      clubs.Save(club);
      return json::Object();
    }
    if (isApproved) {
      if (clubs.IsFull(club)) throw Refusal(TarrowCodes::Conflict, "the club is full");
      clubs.Join(club, *applicant);
      services.push(applicant->id, "metagame.clubHandler.applicationApproved",
                    Payload(json::Object({{"club", json::From<ClubSummary>(club)}})));
    } else {
      clubs.Save(club);
    }
    clubs.Tell(club.Id,
               isApproved ? ChatMessageType::SystemApplicationApprovedMessage
                          : ChatMessageType::SystemApplicationDeniedMessage,
               &request.Asker(), applicant);
    return json::Object();
  };
  routes.Add("metagame.clubHandler.approveApplication",
             [=](const Request& request) { return answerApplication(request, true); });
  routes.Add("metagame.clubHandler.denyApplication",
             [=](const Request& request) { return answerApplication(request, false); });

  routes.Add("metagame.clubHandler.removeMember", [&](const Request& request) {
    Player& player = request.Asker();
    const std::string memberId = request.parameters.Text("memberPublicId");
    Clubs clubs(services);
    if (memberId == player.id) {
      clubs.Leave(player);
      return json::Object();
    }
    const auto club = clubs.Of(player);
    const metagame::ClubMember* const found = club ? club->FindMember(memberId) : nullptr;
    Player* const member = services.players.Find(memberId);  // null also for members of the population
    if (club && (!found || !member)) return json::Object();
    RequireClubPermission(clubs, request, services, [&](const metagame::ClubRolePermissions& permissions) {
      return permissions.CanRemove(found->Role);
    });
    clubs.Leave(*member, &player);
    services.push(memberId, "metagame.clubHandler.removedFromClub", Payload(json::Object()));
    return json::Object();
  });

  const auto changeRole = [&](const Request& request, ClubMemberRole from, ClubMemberRole to,
                              ChatMessageType notice) {
    Clubs clubs(services);
    Club club = RequireClubPermission(clubs, request, services, [](auto&) { return true; });
    const std::string memberId = request.parameters.Text("memberPublicId");
    if (club.FindMember(request.player->id)->Role != ClubMemberRole::Owner ||
        (to == ClubMemberRole::SubLeader && !services.documents.Configs().ClubsConfig->SubLeaderEnabled))
      throw Refusal(TarrowCodes::Forbidden, "your rank doesn't allow it");
    const metagame::ClubMember* const member = club.FindMember(memberId);
    if (!member || member->Role != from) return json::Object();
    club.SetMemberRole(memberId, to);
    clubs.Save(club);
    clubs.Tell(club.Id, notice, request.player, services.players.Find(memberId));
    return json::Object();
  };
  routes.Add("metagame.clubHandler.promoteMember", [=](const Request& request) {
    return changeRole(request, ClubMemberRole::Member, ClubMemberRole::SubLeader,
                      ChatMessageType::SystemMemberPromotedMessage);
  });
  routes.Add("metagame.clubHandler.demoteMember", [=](const Request& request) {
    return changeRole(request, ClubMemberRole::SubLeader, ClubMemberRole::Member,
                      ChatMessageType::SystemMemberDemotedMessage);
  });
}

void AddInvitationRoutes(Routes& routes, Services& services) {
  routes.Add("metagame.clubHandler.invitePlayer", [&](const Request& request) {
    Clubs clubs(services);
    const Club club = RequireClubPermission(clubs, request, services, [](auto&) { return true; });
    Player* const invitee = FindPerson(services.players, request.parameters.Text("inviteePublicId"));
    if (!invitee) throw Refusal(TarrowCodes::NotFound, "there is no such player");
    if (!ClubIdOf(*invitee).empty()) throw Refusal(TarrowCodes::Conflict, "already in a club");
    if (IsBlocked(*request.player, *invitee))
      throw Refusal(TarrowCodes::Conflict, "one has blocked the other");
    const json::Value invitation = json::Object({{"clubId", club.Id},
                                                 {"inviterPublicId", request.player->id},
                                                 {"invitedAt", services.clock.TimestampIn(0)}});
    // An invitation that replaces another isn't announced: the game reads it at its next start.
    if (!AddInvitation(*invitee, invitation)) return json::Object();
    if (json::Value shown = Describe(invitation, clubs, services); !shown.IsNull())
      services.push(invitee->id, "metagame.clubHandler.invitationReceived",
                    Payload(json::Object({{"invitation", std::move(shown)}})));
    return json::Object();
  });

  routes.Add("metagame.clubHandler.getInvitations", [&](const Request& request) {
    const json::Value all = InvitationsOf(request.Asker());
    json::Value invitations = json::Array();
    for (size_t i = all.Size(); i-- > 0;)  // the newest first
      if (json::Value invitation = Describe(all[i], Clubs(services), services); !invitation.IsNull())
        invitations.Add(std::move(invitation));
    return json::Object({{"invitations", invitations}});
  });

  routes.Add("metagame.clubHandler.acceptInvitation", [&](const Request& request) {
    Player& player = request.Asker();
    Clubs clubs(services);
    Club club = clubs.At(request.parameters.Text("clubId"));
    if (!ClubIdOf(player).empty()) throw Refusal(TarrowCodes::Conflict, "already in a club");
    if (!AreClubsOpenTo(player, services))
      throw Refusal(TarrowCodes::Conflict, "clubs aren't open to you yet");
    if (clubs.IsFull(club))  // the invitation waits until there is room
      throw Refusal(TarrowCodes::BadRequest, "the club is full");
    if (!RemoveInvitations(player, "clubId", club.Id))
      throw Refusal(TarrowCodes::NotFound, "nobody has invited you");
    clubs.Join(club, player);
    clubs.Tell(club.Id, ChatMessageType::SystemMemberJoinedMessage, &player, nullptr);
    return json::Object({{"club", json::From<ClubSummary>(club)}});
  });

  routes.Add("metagame.clubHandler.declineInvitation", [&](const Request& request) {
    if (!RemoveInvitations(request.Asker(), "clubId", request.parameters.Text("clubId")))
      throw Refusal(TarrowCodes::NotFound, "nobody has invited you");
    return json::Object();
  });
}

// Returns a test for clubs that a player can join and that are alive. Use it for one search.
auto OpenTo(Player& player, const Clubs& clubs, Services& services) {
  return [&clubs, trophies = Wallet(player).Balance("trophies"),
          isAsleep = services.sleepingClubs.ForSearch()](const Club& club) {
    return club.AllowApplication && club.MinPlayerTrophies <= trophies && !clubs.IsFull(club) &&
           !isAsleep(club);
  };
}

void AddSearchRoutes(Routes& routes, Services& services) {
  routes.Add("metagame.clubHandler.searchClubs", [&](const Request& request) {
    constexpr size_t most = 50;
    const json::Value &language = request.parameters["language"],
                      &autoApprove = request.parameters["autoApprove"];
    const std::string input = core::utf8::ToLower(request.parameters.Text("input"));
    const bool isCode = input.starts_with('#');
    std::set<std::string> friendsClubs;
    const bool onlyFriends = request.parameters["onlyFriendsClubs"] == json::Value(true);
    if (onlyFriends) {  // friends in the game and on Facebook
      for (const std::string& id : FriendsOf(request.Asker()).All())
        if (const auto player = services.players.Summary(id)) friendsClubs.insert(ClubIdOf(*player));
      for (const Player* const player :
           services.players.FindLinked("facebook", request.parameters.Texts("friendsProviderIds")))
        friendsClubs.insert(ClubIdOf(*player));
    }
    const auto isMeant = [&](const Club& club) {
      return (!language.IsText() || club.Language == language.Text()) &&
             (autoApprove.IsNull() ||
              (club.AllowApplication && json::Value(club.AutoApprove) == autoApprove)) &&
             (!onlyFriends || friendsClubs.contains(club.Id));
    };
    const Clubs clubs(services);
    // Whoever names no club looks for one to join.
    const bool wantsToJoin = input.empty() && !onlyFriends;
    const auto isOpen = OpenTo(request.Asker(), clubs, services);
    // The club with exactly this name comes first: many others with the word in theirs could crowd it out.
    std::vector<ClubSummary> found;
    if (!isCode)
      found = clubs.Search(
          [&](const Club& club) { return core::utf8::ToLower(club.Name) == input && isMeant(club); }, 1);
    const auto others = clubs.Search(
        [&](const Club& club) {
          return (isCode ? club.Code().starts_with(input)
                         : core::utf8::ToLower(club.Name).find(input) != std::string::npos) &&
                 (found.empty() || club.Id != found[0].Id) && isMeant(club) && (!wantsToJoin || isOpen(club));
        },
        most - found.size());
    found.insert(found.end(), others.begin(), others.end());
    return ToSearchResults(found);
  });

  // Open clubs with room: first those founded by players who still play, then clubs of the Population near the
  // player's level.
  routes.Add("metagame.clubHandler.getRecommendedClubs", [&](const Request& request) {
    constexpr int32_t founded = 10, neighbours = 10;
    Player& player = request.Asker();
    const auto trophies = static_cast<int32_t>(Wallet(player).Balance("trophies"));
    const int32_t nearest = Population::CountAbove(trophies) / Population::kClubSize + 1;
    const int32_t first = std::clamp(nearest - neighbours / 2, 1, Population::kClubs - neighbours + 1);
    const Clubs clubs(services);
    const auto isOpen = OpenTo(player, clubs, services);
    auto found = clubs.Search(
        [&](const Club& club) { return !Population::FindClub(club.Id) && isOpen(club); }, founded);
    for (int32_t number = first; number < first + neighbours; ++number)
      if (const Club club = clubs.At(services.population.ClubSummaryAt(number).Id); !clubs.IsFull(club))
        found.push_back(club);
    const json::Value& language = request.parameters["region"];
    std::ranges::stable_partition(found, [&](const ClubSummary& club) {
      return language.IsText() && club.Language == language.Text();
    });
    return ToSearchResults(found);
  });

  // Everybody gets the same answer, which is renewed after a while.
  const auto best = std::make_shared<std::pair<int64_t, json::Value>>();
  routes.Add("metagame.clubHandler.getBestClubs", [&services, best](const Request&) {
    constexpr int64_t whileSeconds = 600;
    constexpr size_t most = 100;
    auto& [since, answer] = *best;
    const int64_t now = services.clock.Now();
    if (!answer.IsNull() && now >= since && now < since + whileSeconds) return answer;
    since = now;
    return answer = ToSearchResults(Clubs(services).Best(most));
  });
}

void AddChatRoutes(Routes& routes, Services& services) {
  routes.Add("metagame.clubHandler.authorizeInChat", [&](const Request& request) {
    const Player& player = request.Asker();
    const std::string club = ClubIdOf(player);
    if (club.empty()) throw Refusal(TarrowCodes::NotFound, "you are in no club");
    if (!services.chat) throw Refusal(TarrowCodes::Maintenance, "there is no chat");
    // Support may have taken this device out of the account while its game is open.
    if (services.players.FindByToken(request.session.accessToken) != &player)
      throw Refusal(TarrowCodes::Unauthorized, "log in first");
    const bool hasOwnLogin = request.parameters["ownLogin"] == json::Value(true);
    const Chat::Login former = request.session.chatLogin,
                      login = services.chat->Authorize(
                          player.id, club, hasOwnLogin ? request.session.accessToken : "", former);
    if (login != former) services.MarkReachesOthers();  // a new login delays everybody's messages
    request.session.chatLogin = login;
    json::Value answer = json::Object({{"password", login->password}});
    if (hasOwnLogin) answer.Set("login", login->user);
    return answer;
  });

  // Publishes what a player says, in the player's name. Games until 1.0.0 do that themselves.
  routes.Add("metagame.clubHandler.sayInChat", [&](const Request& request) {
    constexpr size_t mostBytes = 2 << 10;
    const Player& player = request.Asker();
    const std::string club = ClubIdOf(player), message = request.parameters.Text("message");
    if (club.empty()) throw Refusal(TarrowCodes::NotFound, "you are in no club");
    const auto type = static_cast<ChatMessageType>(request.parameters.Int("type"));
    const bool isSaid =
        type == ChatMessageType::UserMessage
            ? metagame::NameLimits{1, services.documents.Configs().ChatConfig->MessageMaxLength}.Allow(
                  message)
            : (type == ChatMessageType::ReplayMessage || type == ChatMessageType::CheerUpRequestMessage ||
               type == ChatMessageType::EmoticonMessage) &&
                  message.size() <= mostBytes;
    if (!isSaid) throw Refusal(TarrowCodes::InvalidText, "players don't say that");
    Clubs(services).Tell(club, type, &player, nullptr, message);
    return json::Object();
  });
}

}  // namespace

// Clubs. "clubId" in a player's document is the club that the player is in.
void AddClubHandler(Routes& routes, Services& services) {
  AddMembershipRoutes(routes, services);
  AddInvitationRoutes(routes, services);
  AddSearchRoutes(routes, services);
  AddChatRoutes(routes, services);

  // Some clients choose the club's id. If they missed the answer and ask again, the club exists already.
  routes.Add("metagame.clubHandler.createClub", [&](const Request& request) {
    Player& player = request.Asker();
    const json::Value& wish = request.parameters["clubId"];
    if (!wish.IsNull()) {
      const std::string id = request.parameters.Text("clubId");
      if (!foundation::UUIDValidator::IsValidUUID(id)) throw Refusal(TarrowCodes::BadRequest, "no valid id");
      if (const auto known = Clubs(services).Find(id)) {
        if (const auto* owner = known->GetOwner(); owner && owner->Id == player.id)
          return json::Object({{"clubId", id}});
        throw Refusal(TarrowCodes::Conflict, "there is a club of this id");
      }
      // The new club would take over what members of the former one said.
      if (services.chat && services.chat->HasHistory(id))
        throw Refusal(TarrowCodes::Conflict, "there was a club of this id");
    }
    const metagame::MetagameClubsConfig& rules = *services.documents.Configs().ClubsConfig;
    if (!AreClubsOpenTo(player, services))
      throw Refusal(TarrowCodes::Forbidden, "clubs aren't open to you yet");
    if (!ClubIdOf(player).empty()) throw Refusal(TarrowCodes::Conflict, "already in a club");
    const Parameters config = request.parameters.Object("config");
    Clubs clubs(services);
    Club club;
    club.Name = config.Text("name");
    Configure(club, config, services);
    if (!IsText(club.Name, rules.NameMinLength, rules.NameMaxLength) || !IsVisibleName(club.Name))
      throw Refusal(TarrowCodes::InvalidText, "no valid name");
    const std::string name = core::utf8::ToLower(club.Name);
    if (!clubs.Search([&](auto& other) { return core::utf8::ToLower(other.Name) == name; }, 1).empty())
      throw Refusal(TarrowCodes::NameTaken, "there is a club of this name");
    Wallet(player).Pay("hardCurrency", rules.CreateBuyInfo.HardCurrency);
    Wallet(player).Pay("softCurrency", rules.CreateBuyInfo.SoftCurrency);
    club.Id = wish.IsText() ? wish.Text() : foundation::UniqueId::Generate().ToString();
    club.Division = kFirstDivision;
    club.CheerUpLastUpdate = core::DateTime::FromUnixSeconds(services.clock.Now());
    clubs.Join(club, player);
    return json::Object({{"clubId", club.Id}});
  });

  routes.Add("metagame.clubHandler.updateClub", [&](const Request& request) {
    Clubs clubs(services);
    Club club = RequireClubPermission(clubs, request, services,
                                      [](auto& permissions) { return permissions.EditInfo; });
    Configure(club, request.parameters.Object("config"), services);
    clubs.Save(club);
    return json::Object();
  });

  routes.Add("metagame.clubHandler.getClub", [&](const Request& request) {
    const Player& player = request.Asker();
    Club club = SeenBy(player, Clubs(services).At(request.parameters.Text("clubId")));
    // Players who asked to join before the club was opened to everybody needn't wait for an answer. Without
    // their request, games offer them to join at once.
    if (ClubIdOf(player) != club.Id && club.AllowApplication && club.AutoApprove) club.Applications.clear();
    for (const auto& [id, application] : std::exchange(club.Applications, {})) {
      const auto applicant = services.players.Summary(id);  // as they are now, not when they applied
      club.AddApplication(applicant ? ApplicationOf(*applicant, application.Message) : application);
    }
    const json::Value league = LeagueOf(club, player, services);
    club.Division = league.At("division").Text();  // LeagueOf may have ended a week, which changes it
    return json::Object(
        {{"club", club.ToJson()}, {"league", league}, {"clubSlam", SlamCycleOf(&club, player, services)}});
  });
  routes.Add("metagame.clubHandler.getPlayerClub", [&](const Request& request) {
    Player& player = request.Asker();
    auto club = Clubs(services).Of(player);
    const metagame::ClubMember* const member = club ? club->FindMember(player.id) : nullptr;
    json::Value answer = json::Object({{"league", LeagueOf(member ? *club : Club(), player, services)}});
    if (!member) {  // an operator may have deleted the club, or restored an old copy
      player.data.Remove("clubId");
      return answer;
    }
    services.sleepingClubs.Forget(club->Id);
    club->Division = answer["league"].At("division").Text();
    answer.Set("club", json::From<ClubSummary>(*club));
    answer.Set("rank", core::utf8::ToLower(core::Name(member->Role)));
    return answer;
  });
}

}  // namespace backend
