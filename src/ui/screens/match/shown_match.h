#pragma once

#include "match/assembly/client/client_match.h"
#include "ui/framework/client_services.h"
#include "ui/screens/match/match_terms.h"

namespace analytics {
class MatchReports;
}
namespace assets {
class DownloadPause;
}
namespace presentation {
class MatchPresentation;
}

namespace ui {

// Adds the services that every match on this device needs, such as the player's caches and the reports, and
// the screen's size for swipes. If `services` has no caches, the player's profile in the match replaces them.
std::shared_ptr<analytics::MatchReports> AddMatchServices(match::ClientMatch::Settings& settings,
                                                          const Services& services);

// Hides both players' clubs until the local player has reached the tour that unlocks clubs, and always in
// single matches without a back end. A club with an empty name shows nothing; without a club, screens would
// say that the player has none.
void HideClubsUntilUnlocked(match::MatchData& match, const Services& services);

// The client's side of a match, with everything that shows and reports it. Downloads are paused while it
// exists.
struct ShownMatch {
  std::shared_ptr<match::ClientMatch> Match;
  std::shared_ptr<presentation::MatchPresentation> Presentation;
  std::shared_ptr<analytics::MatchReports> Reports;
  std::shared_ptr<assets::DownloadPause> DownloadPause;
  MatchTerms Terms;

  // Of `services`, uses only the match factory and art, the documents, and analytics, which may be null.
  static ShownMatch Build(match::ClientMatch::Settings settings, const Services& services,
                          const MatchTerms& terms = {});
};

}  // namespace ui
