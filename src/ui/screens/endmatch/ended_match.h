#pragma once

#include "match/assembly/data/player_gameplay_profile.h"
#include "ui/framework/client_services.h"
#include "ui/screens/match/match_terms.h"

namespace match {
class GameplayClient;
}
namespace presentation {
class EndMatchCamera;
}

namespace ui {

struct ShownMatch;

// What the end screen has to know about a match.
struct EndedMatch {
  static EndedMatch Of(const ShownMatch& match);

  match::PlayerGameplayProfile Player, Opponent;
  std::string TourId;
  int32_t RematchCount = 0;
  MatchTerms Terms;
  core::Ref<match::GameplayClient> Client;         // tells whether the opponent has left; may be null
  core::Ref<presentation::EndMatchCamera> Camera;  // films the winner's celebration; null: there is none
  std::function<void()> Celebrated;                // called after the celebration; may be null
};

}  // namespace ui
