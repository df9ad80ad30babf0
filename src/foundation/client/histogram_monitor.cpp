/*
 * Collects frame times into sorted buckets while a routine runs, one count a frame. Start drops
 * earlier counts and begins anew, Stop only halts the counting, and Complete hands the result to
 * the handler and clears it. The routine ends by itself after its time but reports nothing, so the
 * owner must call Complete.
 */
#include "foundation/client/histogram_monitor.h"

#include "engine/core/numbers.h"
#include "engine/core/time.h"

namespace foundation {

constexpr float kDuration = 30;  // seconds of game time

std::string HistogramMonitor::Histogram::ToText() const {
  std::string text;
  for (const auto& [milliseconds, frames] : Bucket) {
    if (!text.empty()) text += ',';
    text += std::to_string(milliseconds) + ':' + std::to_string(frames);
  }
  return text;
}

HistogramMonitor::HistogramMonitor(ResultHandler<Histogram> resultHandler)
    : _resultHandler(std::move(resultHandler)) {
  _histogram.Bucket.reserve(256);
}

void HistogramMonitor::Clear() {
  auto buckets = std::move(_histogram.Bucket);  // reuses its memory
  buckets.clear();
  _histogram = {};
  _histogram.Bucket = std::move(buckets);
}

void HistogramMonitor::Start(std::string source) {
  Stop();
  Clear();
  _source = std::move(source);
  _started = true;
  _measuring = core::Start(Measure());
}

void HistogramMonitor::Stop() {
  if (_measuring) _measuring->Stop();
}

void HistogramMonitor::Complete() {
  Stop();
  // Makes a second Complete, or one without Start, do nothing. After Stop the counts are still
  // reported.
  if (!std::exchange(_started, false)) return;
  _lastMeasure = 0;
  if (_histogram.Bucket.size() > 1) _resultHandler(_source, _histogram);
  Clear();
}

core::Routine HistogramMonitor::Measure() {
  // The length is in game time but the counted values are real time, so a paused game prolongs the
  // measurement and its frames still count.
  for (float elapsed = 0; elapsed < kDuration; elapsed += core::Time::Delta()) {
    Count(core::Time::UnscaledDelta());
    co_await core::NextFrame();
  }
}

void HistogramMonitor::Count(float seconds) {
  const int32_t milliseconds = core::RoundToInt32(seconds * 1000);
  Histogram& h = _histogram;
  h.Min = std::min(h.Min, milliseconds);
  h.Max = std::max(h.Max, milliseconds);
  // Rounds down to a multiple of the bucket size: with size 5, 17 goes to 15. Inserting at the
  // lower bound keeps the buckets sorted and their keys unique.
  const int32_t key = milliseconds / h.BucketSize * h.BucketSize;
  auto bucket = std::ranges::lower_bound(h.Bucket, key, {}, &std::pair<int32_t, int32_t>::first);
  if (bucket == h.Bucket.end() || bucket->first != key) bucket = h.Bucket.insert(bucket, {key, 0});
  ++bucket->second;
  _lastMeasure = float(milliseconds);
}

}  // namespace foundation
