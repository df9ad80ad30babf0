#pragma once

#include "engine/core/task.h"
#include "ui/screens/mainhub/hub_context.h"

namespace configuration {
struct SoundConfiguration;
}

namespace ui {

struct MatchSearch;

bool OwesGems(const Services& services);
void ShowNegativeGems(const HubContext& hub);  // why he can't play, and where there are some

// "Unchanged" is what plays. Of a name that is misspelt the setting's default is played.
void PlayConfiguredMusic(const Services& services, std::string configuration::SoundConfiguration::*setting);

// From the hub into whatever is searched for. First everything that may keep a player from a match: gems that he owes
// (not where a friend waits already), champions and court that aren't downloaded, strings that ran out. A popup says so,
// and what to do about it. The hub is hidden while he looks for an opponent, with the screen over it in which he began,
// and shows again if he gives up.
core::Task<> SetOut(const HubContext& hub, MatchSearch search);

}  // namespace ui
