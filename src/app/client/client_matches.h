#pragma once

namespace match {
class MatchFactory;
struct LocalMatchContent;
}  // namespace match

namespace app {

// What all matches of this program share, loaded for the first one.
const match::LocalMatchContent& MatchContent();
// Creates matches with everything that shows them, by the documents that came with the program.
const std::shared_ptr<const match::MatchFactory>& ClientMatches();

}  // namespace app
