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

// Reports a match against a boss to analytics and the back end. A running match is remembered on the device:
// if the app is killed during it, ReportKilledMatchIfAny reports it later.
class BossMatchReports {
 public:
  static void ReportKilledMatchIfAny(const Services& services);

  void Started(const Services& services, const metagame::BossModeStage& stage, const match::MatchData& match);
  void TargetHit() { ++_hits; }
  void RallyEnded();
  void Finished(const Services& services, const match::MatchData& match, const match::MatchResult& result);

 private:
  std::optional<analytics::BossModeMatchFinishedData> _running;
  int32_t _hits = 0;  // in the current rally
};

}  // namespace ui
