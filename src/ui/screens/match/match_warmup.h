#pragma once

#include "engine/core/cancel.h"
#include "ui/framework/client_services.h"

namespace match {
struct MatchData;
}

namespace ui {

// Draw what a match will show before it is needed, so that no rally stalls. Nobody waits for it; the analytics hear how
// long it took. Kinds of matches with things of their own are left out.

// While the players see each other: their moves and drinks, and each of `strings` that the player may take.
void WarmUpFoundMatch(const Services& services, const match::MatchData& match, const std::string& publicId,
                      const std::vector<std::string>& strings, const core::CancelToken& token);
// Whatever is left, with both strings.
void WarmUpMatchStart(const Services& services, const match::MatchData& match, const std::string& publicId);
// For a new player on the practice court.
void WarmUpLesson(const Services& services, const core::CancelToken& token);

}  // namespace ui
