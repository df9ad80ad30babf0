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

// Gives a match what each has on this device: the player's caches, his reports, the screen that he swipes on. Whoever
// has no account (`services` without caches) is what his profile says.
std::shared_ptr<analytics::MatchReports> EquipMatch(match::ClientMatch::Settings& settings,
                                                    const Services& services);

// The client's side of a match with all that shows and reports it. Nothing is downloaded while one lives.
struct ShownMatch {
  std::shared_ptr<match::ClientMatch> Match;
  std::shared_ptr<presentation::MatchPresentation> Presentation;
  std::shared_ptr<analytics::MatchReports> Reports;
  std::shared_ptr<assets::DownloadPause> DownloadPause;
  MatchTerms Terms;

  // Of the services it takes match factory and art, documents, and the analytics, which may be null.
  static ShownMatch Build(match::ClientMatch::Settings settings, const Services& services,
                          const MatchTerms& terms = {});
};

}  // namespace ui
