#pragma once

namespace match {

// How far the re-run of a recorded match strayed from its record.
struct ReplayDivergenceStats {
  int32_t WrongRallies = 0;  // corrected to the recorded score
  bool Finished = false;

  void CountWrongRally() { ++WrongRallies; }
  void MarkFinished() { Finished = true; }
};

}  // namespace match
