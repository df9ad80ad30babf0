#include "ui/screens/mainhub/i_hub_matches.h"

#include "ui/screens/matchmaking/match_search.h"

namespace ui {

core::Task<> NullHubMatches::Play(MatchSearch) { return core::Task<>::Completed(); }

}  // namespace ui
