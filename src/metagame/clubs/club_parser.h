#pragma once

#include "metagame/caches/friends_cache.h"
#include "metagame/model/clubs/club.h"

namespace json {
class Value;
}

namespace metagame {

// Reads clubs from answers and marks those with friends in them. Without a friends' cache no club is marked.
class ClubParser {
 public:
  explicit ClubParser(std::shared_ptr<const IMetagameFriendsCacheReadonly> friendsCache)
      : _friendsCache(std::move(friendsCache)) {}

  ClubSummary ParseSummary(const json::Value& data) const;
  ClubSearchResult ParseSearchResult(const json::Value& data) const;
  ClubInvitation ParseInvitation(const json::Value& data) const;
  Club ParseClub(const json::Value& data) const;
  Club ParsePartial(const json::Value& data) const;  // a club that was just founded

 private:
  template <class AnyClub>
  AnyClub WithFriends(AnyClub club) const;

  const std::shared_ptr<const IMetagameFriendsCacheReadonly> _friendsCache;
};

// Finds the text that tells players why the back end refused a request about clubs.
struct ClubsErrorCodeParser {
  struct Keys {
    std::string_view InvalidText, NameTaken, ClubNotFound, Conflict, Default;
  };
  static std::string_view CodeToLocalizationKey(std::string_view code, const Keys& keys);
  static std::string_view InviteCodeToLocalizationKey(std::string_view code);      // sending an invitation
  static std::string_view InvitationCodeToLocalizationKey(std::string_view code);  // answering an invitation
  static bool IsInvitationUnavailable(std::string_view code);
};

}  // namespace metagame
