/*
 * Reads one ranking entry, using a row type that also holds the status text until it is converted.
 */
#include "metagame/model/leagues/ranking_entry.h"

#include "engine/core/fields.h"

namespace metagame {
struct RankingRow : RankingEntry {
  std::string status;
};
}  // namespace metagame

FIELDS(metagame::RankingRow, {"rank", &R::Rank}, {"trophies", &R::Trophies}, {"name", &R::Name},
       {"publicId", &R::PublicId}, {"providerUserPicURL", &R::ProviderUserPicURL, json::Optional},
       {"status", &R::status, json::Optional}, {"winStreak", &R::WinStreak})

namespace metagame {

RankingEntry RankingEntry::Read(const json::Value& data, std::string_view localPublicId) {
  auto row = json::Read<RankingRow>(data, json::Complete, "ranking entry");
  row.IsPlayer = row.PublicId == localPublicId;
  // The local player counts as online whatever the row says.
  row.OnlineStatus = row.IsPlayer ? PlayerOnlineStatus::Online : PlayerOnlineStatusUtils::Convert(row.status);
  // Only the RankingEntry part is returned; the status text is dropped.
  return row;
}

}  // namespace metagame
