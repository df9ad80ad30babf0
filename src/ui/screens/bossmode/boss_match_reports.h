#pragma once

#include "analytics/event_records.h"
#include "match/assembly/data/match_data.h"
#include "ui/framework/client_services.h"

namespace match {
struct MatchResult;
}
namespace metagame {
struct BossModeStage;
}

namespace ui {

// What analytics and back end hear of a match against a boss. It is remembered on the device while it runs: who kills the
// game in the middle of it reports that later.
class BossMatchReports {
 public:
  static void ReportKilledMatchIfAny(const Services& services);

  void Started(const Services& services, const metagame::BossModeStage& stage, const match::MatchData& match);
  void TargetHit() { ++_hits; }
  void RallyEnded();
  void Finished(const Services& services, const match::MatchData& match, const match::MatchResult& result);

 private:
  std::optional<analytics::BossModeMatchFinishedData> _running;
  int32_t _hits = 0;  // in the rally that is played
};

}  // namespace ui
