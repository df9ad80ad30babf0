#pragma once

namespace match {

// What a player shows to a match server instead of their access token. Others can read it on the way, but it
// is valid only for this match.
std::string MatchToken(std::string_view accessToken, std::string_view matchId);

// Whether `shown` comes from the player with this access token. Games of earlier releases, and matches on the
// device, show the access token itself. An empty access token never fits.
bool IsTokenOf(std::string_view accessToken, std::string_view matchId, std::string_view shown);

}  // namespace match
