#pragma once

#include "engine/core/cancel.h"
#include "ui/framework/client_services.h"

namespace match {
struct MatchData;
}

namespace ui {

// These functions draw what a match will show before it is needed, so that no rally stalls. They return at
// once, and report to analytics how long it took. No-op for kinds of matches that show things of their own.

// Called while the players are introduced. Draws their signature moves and drinks, and each of `strings` that
// the player may choose.
void WarmUpFoundMatch(const Services& services, const match::MatchData& match, const std::string& publicId,
                      const std::vector<std::string>& strings, const core::CancelToken& token);
// Called before the match starts. Draws the rest, with both players' strings.
void WarmUpMatchStart(const Services& services, const match::MatchData& match, const std::string& publicId);
// For a new player on the practice court.
void WarmUpLesson(const Services& services, const core::CancelToken& token);

}  // namespace ui
