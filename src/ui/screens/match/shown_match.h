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

// Prepares a match or replay to be shown with the match art of `services`: with teams' outfits and colours in
// tournaments between teams, and without clubs until the player has unlocked them.
std::shared_ptr<presentation::MatchPresentation> Present(match::ClientMatch::Settings& settings,
                                                         const Services& services);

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
