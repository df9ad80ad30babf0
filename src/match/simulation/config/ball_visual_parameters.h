#pragma once

#include "engine/core/curve.h"

namespace match {

class ContentReader;

// Turns the time of a ball's flight into the time at which it is shown, so that the ball meets the receiver's
// racket although inputs travel with latency. Times are seconds since the stroke that launched the ball.
class BallVisualParameters {
 public:
  explicit BallVisualParameters(const ContentReader& in);

  float TranslatedBallVisualTimeUntilStrokeContact(float parametricTime, float referenceTime) const;
  float TranslatedBallVisualTimeAfterStroke(float parametricTime, float referenceTime) const;
  float TranslatedBallVisualTimeUntilStrokeContactWithLatency(float parametricTime,
                                                              float referenceTime) const;
  float TranslatedBallVisualTimeUntilStrokeContactWithLatency(float parametricTime, float referenceTime,
                                                              float scale) const;
  float TranslatedBallVisualTimeAfterStrokeWithLatency(float parametricTime, float referenceTime) const;

  float TranslatedBallParametricVisualTime(float parametricTime, float strokeParametricTime,
                                           float tolerance) const;
  float TranslatedBallParametricVisualTimeWithLatency(float parametricTime, float strokeParametricTime,
                                                      float tolerance, float latency) const;
  float TranslatedBallParametricVisualTimeWithLatencyBeforeReceive(float parametricTime,
                                                                   float receiveFreezeParametricTime) const;
  float TranslatedBallParametricVisualTimeWithLatencyAfterReceiveUntilStroke(
      float parametricTime, float receiveDelay, float receiveFreezeParametricTime,
      float strokeParametricTime) const;
  float TranslatedBallParametricVisualTimeWithLatencyAfterReceive(float parametricTime, float receiveDelay,
                                                                  float strokeDelay,
                                                                  float receiveFreezeParametricTime,
                                                                  float strokeParametricTime,
                                                                  float tolerance) const;

 private:
  // By normalised time: 0 at the start of a part of the flight, 1 at its reference time.
  core::Curve _untilStrokeContact, _afterStroke, _untilStrokeContactWithLatency, _afterStrokeWithLatency;
};

}  // namespace match
