#include "metagame/social/metagame_friends_client.h"

#include "metagame/social/ranking_clients.h"
#include "net/metagame/request_options.h"
#include "platform/identity/facebook_sdk.h"

namespace metagame {

using Options = net::MetagameClientQueueRequestOptions;
using Services = MetagameFriendsClient::Services;

namespace {

constexpr auto kFacebook = MetagameSyncProviderType::MetagameSyncProviderFacebook;
constexpr const char *kAccept = "metagame.friendsHandler.acceptFriendRequests",
                     *kRefuse = "metagame.friendsHandler.refuseFriendRequests",
                     *kListUpdated = "metagame.friendsHandler.friendListUpdated",
                     *kRequestReceived = "metagame.friendsHandler.friendRequestReceived",
                     *kRequestRefused = "metagame.friendsHandler.friendRequestRefused";
constexpr const char* kUnknownError = "unknown_error";

FriendInfo LocalPlayer(const MetagamePlayerCache& player) {
  return {.PublicID = player.PublicId(),
          .ProfilePicture = player.ProviderUserPicUrl(),
          .Name = player.Name(),
          .Status = PlayerOnlineStatus::Online,
          .Trophies = player.Trophies()};
}

bool IsConnected(const MetagameSyncClient& sync) {
  return sync.IsLogged(kFacebook) && sync.IsSynced(kFacebook);
}

core::Task<std::vector<std::string>> FacebookFriends(std::shared_ptr<const Services> services) {
  std::vector<std::string> ids;
  if (!IsConnected(*services->Sync)) co_return ids;
  const auto loading =
      dynamic_cast<const MetagameSyncFacebookProvider&>(services->Sync->GetProviderByType(kFacebook))
          .LoadFriends();
  // Null if loading failed: the back end still lists the Facebook friends it knows.
  const auto people = co_await loading;
  if (people)
    for (const platform::FacebookPerson& person : *people)
      if (person.IsFriend) ids.push_back(person.Id);
  co_return ids;
}

core::Task<> LoadRanking(std::shared_ptr<const Services> services, core::CancelToken token) {
  try {
    const LeaderboardData ranking = co_await MetagameRankingClient(services->Queue, services->Player)
                                        .GetGlobalRankingAroundPlayer(RankingType::GlobalTrophies, "", token);
    services->Friends->FriendListClear();
    services->Friends->FriendListUpdate(ranking.Players, LocalPlayer(*services->Player));
  } catch (const net::MetagameClientResponseException&) {  // already logged
  }
}

// Loads page after page until one has nobody new. The cache changes only then, as screens show it.
core::Task<> Load(std::shared_ptr<const Services> services, core::CancelToken token) {
  if (services->Configuration->GlobalFriends()) co_return co_await LoadRanking(services, token);

  const std::vector<std::string> providerIds = co_await FacebookFriends(services);
  json::Value ids = json::Array(), all = json::Array();
  for (const std::string& id : providerIds) ids.Add(id);
  std::set<std::string> known;
  Options options = net::kMayFail;
  options.Cancel = std::move(token);
  for (bool isComplete = false; !isComplete;) {
    const json::Value wish = json::Object({{"providerUserIds", ids}, {"offset", int64_t(all.Size())}});
    const auto read = [&](const json::Value& answer) {
      isComplete = true;
      if (!answer["friends"].IsArray()) return true;
      for (const json::Value& one : answer["friends"].Items()) {
        if (known.insert(json::ToText(one["publicId"])).second) isComplete = false;
        all.Add(one);
      }
      return true;
    };
    co_await net::ReadAnswer(
        services->Queue->RequestAsync("metagame.friendsHandler.loadFriendListWithProvider", wish, options),
        read);
    ids = json::Array();  // the back end knows them now
  }
  services->Friends->FriendListClear();
  if (all.Size() == 0) co_return;
  services->Friends->FriendListUpdate(all, LocalPlayer(*services->Player));
  services->Friends->ProviderFriendListUpdate(providerIds);
}

}  // namespace

MetagameFriendsClient::MetagameFriendsClient(Services services)
    : _services(std::make_shared<const Services>(std::move(services))) {
  // A strong reference would keep this client's services alive as long as the connection.
  const auto subscribe = [&](const char* route,
                             void (*handle)(const std::shared_ptr<const Services>&, const json::Value&)) {
    _services->Client->Subscribe(route,
                                 [weak = std::weak_ptr(_services), handle](const json::Value& message) {
                                   if (const auto services = weak.lock()) handle(services, message);
                                 });
  };
  subscribe(kListUpdated, [](const std::shared_ptr<const Services>& services, const json::Value&) {
    Load(services, {}).Forget();
  });
  subscribe(kRequestReceived,
            [](const std::shared_ptr<const Services>& services, const json::Value& message) {
              services->Friends->FriendRequestAdd(message["payload"]);
            });
  subscribe(kRequestRefused, [](const std::shared_ptr<const Services>& services, const json::Value& message) {
    services->Friends->RemoveSendRequest(json::ToText(message["friendPublicId"]));
  });
}

MetagameFriendsClient::~MetagameFriendsClient() {
  for (const char* route : {kListUpdated, kRequestReceived, kRequestRefused})
    _services->Client->Unsubscribe(route);
}

core::Task<> MetagameFriendsClient::UpdateFriendListIfNecessary(core::CancelToken token) {
  return _services->Friends->IsUpdated() ? core::Task<>::Completed() : Load(_services, std::move(token));
}
core::Task<> MetagameFriendsClient::FriendListLoad(core::CancelToken token) {
  return Load(_services, std::move(token));
}

bool MetagameFriendsClient::IsFacebookEnabled() const {
  return _services->Sync->GetProviderByType(kFacebook).IsEnabled();
}
bool MetagameFriendsClient::IsFacebookConnected() const { return IsConnected(*_services->Sync); }

core::Task<> MetagameFriendsClient::CreateFriendRequest(std::string friendPublicId) {
  const auto services = _services;
  services->Friends->AddSendRequest(friendPublicId);
  const json::Value wish = json::Object({{"friendPublicID", friendPublicId}});
  try {
    co_await services->Queue->RequestOffQueueAsync("metagame.friendsHandler.createFriendRequest", wish);
  } catch (const net::MetagameClientResponseException& error) {
    if (ErrorTextKey(error) == kUnknownError) services->Friends->RemoveSendRequest(friendPublicId);
    throw;
  }
}

core::Task<> MetagameFriendsClient::CreateFriendRequestFromRequester(std::string requesterPublicId) {
  const json::Value wish = json::Object({{"requesterPublicId", requesterPublicId}});
  co_await _services->Queue->RequestOffQueueAsync("metagame.friendsHandler.createFriendRequestFromRequester",
                                                  wish);
}

const char* MetagameFriendsClient::ErrorTextKey(const net::MetagameClientResponseException& error) {
  using foundation::TarrowCodes;
  if (error.Code() == TarrowCodes::Conflict) return "friends_error_already_friend";
  if (error.Code() == TarrowCodes::NotModified) return "friend_request_pending";
  if (error.Code() == TarrowCodes::ConflictFriendRequest) return "friend_request_pending_from_player";
  return kUnknownError;
}

core::Task<> MetagameFriendsClient::UpdateFriendRequestsList(core::CancelToken token) {
  const auto friends = _services->Friends;
  const std::vector<FriendRequestInfo> before = friends->FriendRequests();
  const auto read = [&](const json::Value& answer) {
    if (!answer["requests"].IsArray()) return true;
    json::Value open = json::Array();
    for (const json::Value& request : answer["requests"].Items()) {
      const auto isIn = [id = json::ToText(request["publicId"])](const auto& requests) {
        return std::ranges::count(requests, id, &FriendRequestInfo::PublicID) > 0;
      };
      // Leaves out those that the player has answered while the list was on its way.
      if (!isIn(before) || isIn(friends->FriendRequests())) open.Add(request);
    }
    friends->FriendRequestUpdate(open);
    return true;
  };
  const Options options{.Cancel = std::move(token)};
  co_await net::ReadAnswer(
      _services->Queue->RequestAsync("metagame.friendsHandler.listFriendRequests", json::Object(), options),
      read);
}

core::Task<> MetagameFriendsClient::AnswerRequest(const char* route, const std::string& friendPublicId) {
  const json::Value answered = json::Object({{"friendsPublicIds", json::Array({friendPublicId})}});
  _services->Friends->FriendRequestRemove(friendPublicId);
  co_await _services->Queue->RequestAsync(route, answered, net::kRetryOrRestart);
}
core::Task<> MetagameFriendsClient::AcceptFriendRequest(const std::string& friendPublicId) {
  return AnswerRequest(kAccept, friendPublicId);
}
core::Task<> MetagameFriendsClient::RefuseFriendRequest(const std::string& friendPublicId) {
  return AnswerRequest(kRefuse, friendPublicId);
}

core::Task<> MetagameFriendsClient::AnswerAllRequests(const char* route) {
  json::Value ids = json::Array();
  for (const FriendRequestInfo& request : _services->Friends->FriendRequests()) ids.Add(request.PublicID);
  _services->Friends->FriendRequestClear();
  const json::Value wish = json::Object({{"friendsPublicIds", ids}});
  co_await _services->Queue->RequestAsync(route, wish, net::kRetryOrRestart);
}
core::Task<> MetagameFriendsClient::AcceptAllFriendRequests() { return AnswerAllRequests(kAccept); }
core::Task<> MetagameFriendsClient::RefuseAllFriendRequests() { return AnswerAllRequests(kRefuse); }

core::Task<> MetagameFriendsClient::RemoveFriend(const std::string& friendPublicId) {
  const json::Value wish = json::Object({{"friendPublicId", friendPublicId}});
  co_await _services->Queue->RequestAsync("metagame.friendsHandler.removeFriend", wish, net::kRetryOrRestart);
}

}  // namespace metagame
