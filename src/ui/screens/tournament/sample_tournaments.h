#pragma once

#include "metagame/model/leagues/player_tournament.h"
#include "ui/framework/client_services.h"

namespace ui {

// For lists of screens and for tests: tournaments that run at this moment, whatever the back end's calendar says. It must
// have told of its next one.
struct SampleTournament {
  // Hours since it began at which something changes.
  static constexpr int32_t QualificationEnds = 40, QualificationIsSettled = 41, FinalStarts = 42, Ended = 67;
  int32_t Hour = 26;
  std::string Look = "DefaultTournamentAssets", NameKey = "tournament_hard_name", TourId = "TournamentHard";
  bool HasSecondQualification = false;  // for those who have missed the first one
};

// The player may sign up for it.
void OfferTournament(const Services& services, const SampleTournament& sample = {});

// He plays in its league of rookies, in the round that runs or has just ended, and stands at this place.
std::shared_ptr<metagame::PlayerTournament> EnterTournament(const Services& services,
                                                            const SampleTournament& sample = {},
                                                            int32_t place = 9);
// The standings change, as after his next match.
void MoveTo(metagame::PlayerTournament& tournament, int32_t place, const Services& services);

}  // namespace ui
