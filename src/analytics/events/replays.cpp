/*
 * Sends the replay events: each method gives Log an event name and a callback that builds the JSON
 * payload from the method's arguments alone.
 */
#include "analytics/reporting.h"

namespace analytics {

void RudaraAnalytics::ReplaySaw(std::string_view replayId) {
  Log("ReplaySaw", [&] { return json::Object({{"ReplayId", replayId}}); });
}

void RudaraAnalytics::ReplayShared(std::string_view replayId, std::string_view channel) {
  Log("ReplayShared", [&] { return json::Object({{"ReplayId", replayId}, {"Channel", channel}}); });
}

void RudaraAnalytics::ReplayEnded(int32_t amountOfWrongRallies, bool hasFinished, std::string_view matchId,
                                  std::string_view matchType) {
  // These keys start in lower case, unlike those of the two events above; JSON keys are
  // case-sensitive.
  Log("ReplayEnded", [&] {
    return json::Object({{"amountOfWrongRallies", amountOfWrongRallies},
                         {"hasFinished", hasFinished},
                         {"matchId", matchId},
                         {"matchType", matchType}});
  });
}

}  // namespace analytics
