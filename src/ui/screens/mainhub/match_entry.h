#pragma once

#include "engine/core/task.h"
#include "ui/screens/mainhub/hub_context.h"

namespace configuration {
struct SoundConfiguration;
}

namespace ui {

struct MatchSearch;

bool OwesGems(const Services& services);
void ShowNegativeGems(const HubContext& hub);  // says why the player can't play, and where to get gems

// Plays the music that a setting names. "Unchanged" keeps the current music. For an unknown name, the
// setting's default is played.
void PlayConfiguredMusic(const Services& services, std::string configuration::SoundConfiguration::*setting);

// Leads from the hub into the match that `search` looks for. Newcomers who still have lessons stay where they
// are unless a friend is waiting, as other matches would end the lessons for good. First it checks everything
// that may keep the player from a match: gems that the player owes (unless a friend is waiting already),
// champions and a court that aren't downloaded, strings that have run out. A popup then says so, and what to
// do about it. The hub is hidden during the search, together with the screen over it from which the player set
// out. Both are shown again if the player gives up.
core::Task<> EnterMatchmaking(const HubContext& hub, MatchSearch search);

}  // namespace ui
