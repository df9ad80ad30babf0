#pragma once

#include "metagame/clubs/club_league.h"
#include "metagame/clubs/club_slam.h"
#include "metagame/clubs/i_metagame_club_slam_client.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/model/clubs/chat_message.h"
#include "metagame/model/clubs/club_search_filter.h"
#include "net/metagame/request_lanes.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace metagame {

class MetagameClubSlamCache;
class MetagamePlayerCache;
struct MetagameClubsConfig;

// What owners decide about their club. Its name can't be changed later.
struct ClubSettings {
  std::string Name, Description;
  bool AllowApplication = true, AutoApprove = true;
  std::string Badge, Language;
  int32_t MinPlayerTrophies = 0;
};

// The player's requests about clubs. This client also keeps the caches up to date with what others do.
class MetagameClubClient {
 public:
  struct Services {
    std::shared_ptr<net::IMetagameClientQueue> Queue;  // all that AuthorizeInChat and SayInChat need
    std::shared_ptr<net::IMetagameClient> Client;      // announces approvals and invitations
    std::shared_ptr<MetagameClubCache> ClubCache;
    std::shared_ptr<MetagameClubLeagueCache> ClubLeagueCache;
    std::shared_ptr<MetagamePlayerCache> PlayerCache;
    std::shared_ptr<const IMetagameFriendsCacheReadonly> FriendsCache;
    std::shared_ptr<const MetagameClubSlamCache> ClubSlamCache;
    std::shared_ptr<IMetagameClubSlamClient> ClubSlamClient;
    std::shared_ptr<const MetagameClubsConfig> ClubsConfig;
    std::shared_ptr<const foundation::IClock> Clock;
    std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration;
  };

  explicit MetagameClubClient(Services services);
  ~MetagameClubClient();

  // Credentials for the chat of the player's club. Older back ends return no login. With them, all devices of
  // a player share one login, and publish their messages without SayInChat.
  struct ChatAccess {
    std::string Login, Password;
  };
  core::Task<ChatAccess> AuthorizeInChat();
  core::Task<> SayInChat(ChatMessageType type, std::string message);

  core::Task<Club> CreateClub(ClubSettings settings);
  bool WaitingForCreateClubResponse() const { return _state->isCreating; }
  core::Task<> UpdateClub(ClubSettings settings);

  struct ClubInfo {
    metagame::Club Club;
    ClubLeague League;
    ClubSlamCycle Slam;
  };
  core::Task<ClubInfo> GetClub(std::string clubId);
  core::Task<> GetPlayerClub();
  static void ReadPlayerClub(const json::Value& answer, MetagameClubCache& clubCache,
                             MetagameClubLeagueCache& clubLeagueCache);
  core::Task<std::vector<ClubSearchResult>> SearchClubs(ClubSearchFilter filter);
  // Keeps the last result for a while. Calls while a request is under way share its result.
  core::Task<std::vector<ClubSearchResult>> GetRecommendedClubs(std::string language);

  // Returns nullopt if the player is a member now, otherwise the application that waits for an answer.
  core::Task<std::optional<ClubApplication>> ApplyForMembership(Club club, std::string message);
  core::Task<> ApproveApplication(std::string applicantId);
  core::Task<> DenyApplication(std::string applicantId);
  core::Task<> RemoveMember(std::string memberId);  // the player leaves if it is their own id
  core::Task<> PromoteMember(std::string memberId);
  core::Task<> DemoteMember(std::string memberId);

  // Invitations, which operators can switch off.
  bool IsInvitationEnabled() const;
  core::Task<> InvitePlayer(std::string inviteePublicId);
  core::Task<std::vector<ClubInvitation>> GetInvitations();
  core::Task<> AcceptInvitation(std::string clubId, std::optional<Club> club = std::nullopt);
  core::Task<> DeclineInvitation(std::string clubId);

  core::Task<> RefreshClubCompetitionStatusIfRequired();

 private:
  struct State {
    bool isCreating = false, isRefreshing = false;
    int64_t noRefreshBefore = 0;
    int64_t recommendedAt = 0;
    core::Task<std::vector<ClubSearchResult>> recommendations;  // the last request for them
  };
  // Requests may outlive this client, so they share ownership of its services.
  using Shared = std::shared_ptr<const Services>;

  static bool CanReceiveInvitations(const Services& services);
  static core::Task<> GetPlayerClub(Shared services);
  static core::Task<> ChangeRole(Shared services, const char* route, std::string memberId,
                                 ClubMemberRole from, ClubMemberRole to);

  const Shared _services;
  const std::shared_ptr<State> _state = std::make_shared<State>();
};

}  // namespace metagame
