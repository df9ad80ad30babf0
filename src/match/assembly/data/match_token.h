#pragma once

namespace match {

// What a player shows a match's server in place of his access token. Anybody on the way can read it, and it is good for
// this match alone.
std::string MatchToken(std::string_view accessToken, std::string_view matchId);

// Whether the player with this access token may have shown that. Games of earlier releases, and matches on the device,
// show the access token itself. An empty one lets nobody in.
bool IsTokenOf(std::string_view accessToken, std::string_view matchId, std::string_view shown);

}  // namespace match
