#pragma once

#include "metagame/model/leagues/player_tournament.h"
#include "ui/framework/client_services.h"

namespace ui {

// For lists of screens and for tests: tournaments that run at this moment, whatever the back end's calendar
// says. They are copies of the back end's next tournament, which it must have sent.
struct SampleTournament {
  // Hours after the start at which something changes.
  static constexpr int32_t QualificationEnds = 40, QualificationIsSettled = 41, FinalStarts = 42, Ended = 67;
  int32_t Hour = 26;
  std::string Look = "DefaultTournamentAssets", NameKey = "tournament_hard_name", TourId = "TournamentHard";
  bool HasSecondQualification = false;  // for those who have missed the first one
};

// Lets the player sign up for the tournament.
void OfferTournament(const Services& services, const SampleTournament& sample = {});

// Enters the player into the rookies' league, at the given place of the round that runs or has just ended.
std::shared_ptr<metagame::PlayerTournament> EnterTournament(const Services& services,
                                                            const SampleTournament& sample = {},
                                                            int32_t place = 9);
// Changes the standings, as if the player had just finished a match.
void MoveTo(metagame::PlayerTournament& tournament, int32_t place, const Services& services);

}  // namespace ui
