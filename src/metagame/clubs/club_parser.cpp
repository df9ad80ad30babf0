/*
 * Reads clubs and invitations from JSON and marks the clubs that friends of the player belong to,
 * and maps error codes to localization keys. Each parse method reads its type first and then
 * passes the club through WithFriends, which needs the id. The error functions compare codes in
 * order and end in a general key for unknown ones.
 */
#include "metagame/clubs/club_parser.h"

#include "engine/core/fields.h"
#include "foundation/network/tarrow_codes.h"

namespace metagame {

using foundation::TarrowCodes;

template <class AnyClub>
AnyClub ClubParser::WithFriends(AnyClub club) const {
  // Without a friends' cache this is false, and the cache isn't touched.
  club.HasFriends = _friendsCache && _friendsCache->GetFriendsClubsIds().contains(club.Id);
  return club;
}

ClubSummary ClubParser::ParseSummary(const json::Value& data) const {
  return WithFriends(json::Read<ClubSummary>(data, json::Complete, "club"));
}

ClubSearchResult ClubParser::ParseSearchResult(const json::Value& data) const {
  return WithFriends(json::Read<ClubSearchResult>(data, json::Complete, "club"));
}

ClubInvitation ClubParser::ParseInvitation(const json::Value& data) const {
  auto invitation = json::Read<ClubInvitation>(data, json::Complete, "invitation");
  invitation.Club = WithFriends(std::move(invitation.Club));
  // Without a text here InvitedAt keeps its default. A text that is no date gives DateTime::Min,
  // so the invitation itself is still returned.
  if (const json::Value at = data["invitedAt"]; at.IsText())
    invitation.InvitedAt = core::DateTime::Parse(at.Text()).value_or(core::DateTime::Min);
  return invitation;
}

Club ClubParser::ParseClub(const json::Value& data) const { return WithFriends(Club::Read(data)); }
Club ClubParser::ParsePartial(const json::Value& data) const { return WithFriends(Club::Read(data, true)); }

// The caller supplies the keys, so the same code can lead to different texts for different
// requests.
std::string_view ClubsErrorCodeParser::CodeToLocalizationKey(std::string_view code, const Keys& keys) {
  if (code == TarrowCodes::NotFound) return keys.ClubNotFound;
  if (code == TarrowCodes::InvalidText) return keys.InvalidText;
  if (code == TarrowCodes::NameTaken) return keys.NameTaken;
  return code == TarrowCodes::Conflict ? keys.Conflict : keys.Default;
}

std::string_view ClubsErrorCodeParser::InviteCodeToLocalizationKey(std::string_view code) {
  return code == TarrowCodes::Conflict ? "already_in_club" : "generic_request_error";
}

std::string_view ClubsErrorCodeParser::InvitationCodeToLocalizationKey(std::string_view code) {
  // Must be tested first: IsInvitationUnavailable() accepts Conflict too and would hide this text.
  if (code == TarrowCodes::Conflict) return "already_in_club";
  return IsInvitationUnavailable(code) ? "club_invitation_unavailable" : "generic_request_error";
}

bool ClubsErrorCodeParser::IsInvitationUnavailable(std::string_view code) {
  return code == TarrowCodes::NotFound || code == TarrowCodes::Conflict || code == TarrowCodes::BadRequest;
}

}  // namespace metagame
