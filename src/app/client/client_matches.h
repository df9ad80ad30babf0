#pragma once

namespace analytics {
class RudaraAnalytics;
}
namespace match {
class MatchFactory;
struct LocalMatchContent;
}  // namespace match
namespace presentation {
class MatchArt;
}
namespace ui {
struct ClientServices;
}

namespace app {

// What all matches of this program share, loaded for the first one.
const match::LocalMatchContent& MatchContent();
// Creates matches with everything that shows them, by the documents that came with the program.
const std::shared_ptr<const match::MatchFactory>& ClientMatches();
// Returns what it takes to show matches of players without an account. Without `art`, uses the art that came
// with the program. Without `analytics`, nothing is reported.
std::shared_ptr<ui::ClientServices> MatchServices(std::shared_ptr<presentation::MatchArt> art,
                                                  std::shared_ptr<analytics::RudaraAnalytics> analytics);

}  // namespace app
