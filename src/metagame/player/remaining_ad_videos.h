#pragma once

namespace json {
class Value;
}

namespace metagame {

class MetagamePlayerCache;

// How many videos the player can still watch for a placement. 0 if unknown.
int32_t RemainingAdVideos(const MetagamePlayerCache& player, std::string_view placement);
// Takes the numbers from an answer, if it has any.
void UpdateRemainingAdVideos(MetagamePlayerCache& player, const json::Value& answer);

}  // namespace metagame
