#pragma once

namespace match {
class MatchFactory;
struct LocalMatchContent;
}  // namespace match

namespace app {

// What all matches of this program share, loaded for the first one.
const match::LocalMatchContent& MatchContent();
const match::MatchFactory& ClientMatches();  // creates matches with everything that shows them

}  // namespace app
