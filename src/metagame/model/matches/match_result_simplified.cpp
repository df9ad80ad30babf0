/*
 * Maps the JSON of a match result to its structs; names, scores and whole players may be absent.
 */
#include "metagame/model/matches/match_result_simplified.h"

#include "engine/core/fields.h"

FIELDS(metagame::MatchResultPlayerSimplified, {"name", &R::Name, json::Optional},
       {"score", &R::Score, json::Optional})
FIELDS(metagame::MatchResultSimplified, {"player", &R::Player, json::Optional},
       {"opponent", &R::Opponent, json::Optional})
