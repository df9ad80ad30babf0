/*
 * Maps time to the ball's visual time through four curves read from the content. Each curve is
 * read at a fraction of a reference time, and its value is scaled back to a time. The parametric
 * methods build on this: they add the part after a stroke to the part before it or, with latency,
 * split the way to the stroke at the moment of the receive.
 */
#include "match/simulation/config/ball_visual_parameters.h"

#include "match/simulation/config/content_reader.h"

namespace match {

namespace {
float Translate(const core::Curve& curve, float time, float reference, float scale) {
  // With time 0.3 and reference 0.6, the curve is read at 0.5; if it gives 0.4 there, a scale of
  // 0.6 makes 0.24. A reference of 0 or less gives 0 and avoids the division.
  return reference > 0 ? curve.Evaluate(time / reference) * scale : 0;
}
// Scaling by the reference itself means that a curve with y = x returns the time unchanged.
float Translate(const core::Curve& curve, float time, float reference) {
  return Translate(curve, time, reference, reference);
}
}  // namespace

BallVisualParameters::BallVisualParameters(const ContentReader& in)
    : _untilStrokeContact(in.GetCurve("untilStrokeContact")),
      _afterStroke(in.GetCurve("afterStroke")),
      _untilStrokeContactWithLatency(in.GetCurve("untilStrokeContactWithLatency")),
      _afterStrokeWithLatency(in.GetCurve("afterStrokeWithLatency")) {}

float BallVisualParameters::TranslatedBallVisualTimeUntilStrokeContact(float time, float reference) const {
  return Translate(_untilStrokeContact, time, reference);
}
float BallVisualParameters::TranslatedBallVisualTimeAfterStroke(float time, float reference) const {
  return Translate(_afterStroke, time, reference);
}
float BallVisualParameters::TranslatedBallVisualTimeUntilStrokeContactWithLatency(float time,
                                                                                  float reference) const {
  return Translate(_untilStrokeContactWithLatency, time, reference);
}
// With a scale of its own, the curve can cover a shorter span than the reference it is read
// against.
float BallVisualParameters::TranslatedBallVisualTimeUntilStrokeContactWithLatency(float time, float reference,
                                                                                  float scale) const {
  return Translate(_untilStrokeContactWithLatency, time, reference, scale);
}
float BallVisualParameters::TranslatedBallVisualTimeAfterStrokeWithLatency(float time,
                                                                           float reference) const {
  return Translate(_afterStrokeWithLatency, time, reference);
}

// The second part counts from strokeTime + tolerance, and max holds it at the curve's start until
// then: with strokeTime 0.6 and tolerance 0.1, a time of 0.65 gives 0 instead of -0.05.
float BallVisualParameters::TranslatedBallParametricVisualTime(float time, float strokeTime,
                                                               float tolerance) const {
  return TranslatedBallVisualTimeUntilStrokeContact(time, strokeTime) +
         TranslatedBallVisualTimeAfterStroke(std::max(time - strokeTime - tolerance, 0.f), tolerance);
}

// Here the latency delays the second part, and the tolerance is just its reference.
float BallVisualParameters::TranslatedBallParametricVisualTimeWithLatency(float time, float strokeTime,
                                                                          float tolerance,
                                                                          float latency) const {
  return TranslatedBallVisualTimeUntilStrokeContactWithLatency(time, strokeTime) +
         TranslatedBallVisualTimeAfterStrokeWithLatency(std::max(time - strokeTime - latency, 0.f),
                                                        tolerance);
}

// At time = receiveDelay this equals atReceive in the next method, so the two join without a jump
// if the curve starts at 0.
float BallVisualParameters::TranslatedBallParametricVisualTimeWithLatencyBeforeReceive(
    float time, float receiveFreezeTime) const {
  return TranslatedBallVisualTimeUntilStrokeContactWithLatency(time, receiveFreezeTime);
}

float BallVisualParameters::TranslatedBallParametricVisualTimeWithLatencyAfterReceiveUntilStroke(
    float time, float receiveDelay, float receiveFreezeTime, float strokeTime) const {
  const float atReceive =
      TranslatedBallVisualTimeUntilStrokeContactWithLatency(receiveDelay, receiveFreezeTime);
  // Only strokeTime - atReceive is left to cover. With strokeTime 0.6, atReceive 0.2 and a curve
  // value of 0.5, the result is 0.2 + 0.5 * 0.4 = 0.4; a curve value of 1 ends at strokeTime.
  return atReceive + TranslatedBallVisualTimeUntilStrokeContactWithLatency(time - receiveDelay, strokeTime,
                                                                           strokeTime - atReceive);
}

// Continues the method above past the stroke: its result is the first part of the sum.
float BallVisualParameters::TranslatedBallParametricVisualTimeWithLatencyAfterReceive(
    float time, float receiveDelay, float strokeDelay, float receiveFreezeTime, float strokeTime,
    float tolerance) const {
  return TranslatedBallParametricVisualTimeWithLatencyAfterReceiveUntilStroke(time, receiveDelay,
                                                                              receiveFreezeTime, strokeTime) +
         TranslatedBallVisualTimeAfterStrokeWithLatency(time - strokeDelay,
                                                        tolerance > 0 ? 1 / tolerance : 0);
}

}  // namespace match
