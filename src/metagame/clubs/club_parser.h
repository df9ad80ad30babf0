#pragma once

#include "metagame/caches/friends_cache.h"
#include "metagame/model/clubs/club.h"

namespace json {
class Value;
}

namespace metagame {

// Reads clubs out of answers, and sees whether friends are in them. Without their cache there are none.
class ClubParser {
 public:
  explicit ClubParser(std::shared_ptr<const IMetagameFriendsCacheReadonly> friendsCache)
      : _friendsCache(std::move(friendsCache)) {}

  ClubSummary ParseSummary(const json::Value& data) const;
  ClubSearchResult ParseSearchResult(const json::Value& data) const;
  ClubInvitation ParseInvitation(const json::Value& data) const;
  Club ParseClub(const json::Value& data) const;
  Club ParsePartial(const json::Value& data) const;  // one that was only just founded

 private:
  template <class AnyClub>
  AnyClub WithFriends(AnyClub club) const;

  const std::shared_ptr<const IMetagameFriendsCacheReadonly> _friendsCache;
};

// Which text tells players why the back end refused something about clubs.
struct ClubsErrorCodeParser {
  struct Keys {
    std::string_view InvalidText, NameTaken, ClubNotFound, Conflict, Default;
  };
  static std::string_view CodeToLocalizationKey(std::string_view code, const Keys& keys);
  static std::string_view InviteCodeToLocalizationKey(std::string_view code);      // sending an invitation
  static std::string_view InvitationCodeToLocalizationKey(std::string_view code);  // answering one
  static bool IsInvitationUnavailable(std::string_view code);
};

}  // namespace metagame
