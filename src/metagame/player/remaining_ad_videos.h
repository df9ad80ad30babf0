#pragma once

namespace json {
class Value;
}

namespace metagame {

class MetagamePlayerCache;

// How many videos a placement still has for the player: 0 where none are known.
int32_t RemainingAdVideos(const MetagamePlayerCache& player, std::string_view placement);
void UpdateRemainingAdVideos(MetagamePlayerCache& player, const json::Value& answer);  // which may name some

}  // namespace metagame
