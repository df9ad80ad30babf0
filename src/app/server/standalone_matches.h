#pragma once

#include <iosfwd>

namespace app {

class ServerDelegate;

// Creates matches without a back end. Each is requested with a line of JSON, a CreateMatchArg:
//
//   {"matchId": "m1", "teamA": [{"publicId": "ann", "accessToken": "..."}], "teamB": [{"botSkill": "easy"}]}
//
// Answers each with a line. Reads on a thread of its own until `in` ends.
void ReadStandaloneMatches(const std::shared_ptr<ServerDelegate>& server, std::istream& in,
                           std::ostream& out);

}  // namespace app
