#pragma once

#include <iosfwd>

namespace app {

class ServerDelegate;

// Without a back end, matches are asked for in lines of JSON, each a CreateMatchArg:
//
//   {"matchId": "m1", "teamA": [{"publicId": "ann", "accessToken": "..."}], "teamB": [{"botSkill": "easy"}]}
//
// Each gets a line in answer. A thread of its own reads until there is no more.
void ReadStandaloneMatches(const std::shared_ptr<ServerDelegate>& server, std::istream& in,
                           std::ostream& out);

}  // namespace app
