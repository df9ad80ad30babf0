/*
 * Reads and updates the number of ad videos left for a placement, which is held in the player's
 * profile and not here.
 */
#include "metagame/player/remaining_ad_videos.h"

#include "engine/core/fields.h"
#include "metagame/player/metagame_player_cache.h"

namespace metagame {
namespace {

struct VideosLeft {
  std::map<std::string, int32_t> byPlacement;
};

}  // namespace
}  // namespace metagame

FIELDS(metagame::VideosLeft, {"remainingAdVideosByPlacement", &R::byPlacement})

namespace metagame {

int32_t RemainingAdVideos(const MetagamePlayerCache& player, std::string_view placement) {
  const auto& videos = player.Profile().RemainingAdsVideosByPlacement;
  const auto known = videos.find(placement);
  return known == videos.end() ? 0 : known->second;
}

void UpdateRemainingAdVideos(MetagamePlayerCache& player, const json::Value& answer) {
  // Placements are set one by one, so those that the answer doesn't name aren't touched.
  for (const auto& [placement, count] : json::Read<VideosLeft>(answer).byPlacement)
    player.SetRemainingAdsVideos(placement, count);
}

}  // namespace metagame
