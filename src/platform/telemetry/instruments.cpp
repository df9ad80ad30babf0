/*
 * Defines how recorded values change a data point: the counter adds, the gauge keeps the latest
 * value and the histogram sorts values into buckets. Each hands a small update to Record, which
 * finds or creates the point for the given tags and runs the update under the lock. For a new
 * point, AttributesFor joins the instrument's own tags with those of the call.
 */
#include "platform/telemetry/instruments.h"

#include "engine/core/date_time.h"
#include "engine/core/engine_log.h"
#include "platform/telemetry/metric_names.h"

namespace platform {

static constexpr size_t LongestTag = 200;  // key and value together

InstrumentBase::InstrumentBase(std::string name, std::string description, std::string unit, Tags tags)
    : _name(std::move(name)),
      _description(std::move(description)),
      _unit(std::move(unit)),
      _tags(std::move(tags)) {}

bool InstrumentBase::IsDirty() const {
  const std::lock_guard lock(_mutex);
  return _isDirty;
}

int64_t InstrumentBase::UnixNanoseconds() { return core::DateTime::Now().UnixMilliseconds() * 1'000'000; }

std::vector<wire::Attribute> InstrumentBase::AttributesFor(const Tags& tags) const {
  std::vector<wire::Attribute> attributes;
  const auto add = [&](const std::string& key, const std::string& value) {
    wire::Attribute attribute{SanitizeTag(key), SanitizeTag(value)};
    // Measured after sanitizing, when each character is one byte. A key of 50 and a value of 150
    // still fit; with one more, this tag is left out and the others stay.
    if (attribute.Key.size() + attribute.Value.size() <= LongestTag)
      attributes.push_back(std::move(attribute));
    else
      core::EngineLog::Write(core::LogType::Warning,
                             "Ignoring invalid tag " + key + " with value " + value +
                                 ", errors found: should have at most 200 characters.");
  };
  // A call may repeat one of the instrument's own tags, but not with another value. The repeated
  // tag is then added once, by the first loop below.
  for (const auto& [key, value] : tags)
    if (const auto own = _tags.find(key); own != _tags.end() && own->second != value)
      throw core::Argument("The tag " + key + " of " + _name + " is " + own->second + ", not " + value);
  for (const auto& [key, value] : _tags) add(key, value);
  for (const auto& [key, value] : tags)
    if (!_tags.contains(key)) add(key, value);
  return attributes;
}

void DeltaAggregationCounter::Add(int32_t count, const Tags& tags) {
  Record(tags, [&](wire::NumberDataPoint& point) {  // the sum wraps around on overflow
    // Unsigned addition wraps by definition, while signed overflow would be undefined: 2147483647
    // plus 1 gives -2147483648.
    point.AsDouble =
        static_cast<int32_t>(static_cast<uint32_t>(point.AsDouble) + static_cast<uint32_t>(count));
  });
}

void DeltaAggregationGauge::Set(int32_t value, const Tags& tags) {
  Record(tags, [&](wire::NumberDataPoint& point) { point.AsDouble = value; });
}

DeltaAggregationHistogram::DeltaAggregationHistogram(std::string name, std::string description,
                                                     std::string unit, Tags tags,
                                                     std::vector<double> explicitBounds)
    : DeltaAggregation(std::move(name), std::move(description), std::move(unit), std::move(tags)),
      _explicitBounds(std::move(explicitBounds)) {
  // The binary search in Observe needs ascending bounds, in whatever order they were given.
  std::ranges::sort(_explicitBounds);
}

void DeltaAggregationHistogram::Observe(double value, const Tags& tags) {
  if (!std::isfinite(value)) return;  // the collector would refuse the whole export
  Record(tags, [&](wire::HistogramDataPoint& point) {
    // A new point has no buckets yet. Without bounds it gets a single one, which takes all values.
    if (point.Count == 0) {
      point.ExplicitBounds = _explicitBounds;
      point.BucketCounts.resize(_explicitBounds.size() + 1);
    }
    ++point.Count;
    point.Sum += value;
    point.Min = std::min(point.Min, value);
    point.Max = std::max(point.Max, value);
    // Finds the first bound that isn't below the value, so a bound belongs to its lower bucket.
    // With bounds 10 and 50, the value 10 goes to bucket 0, 11 to bucket 1 and 51 to the last,
    // bucket 2.
    ++point.BucketCounts[std::ranges::lower_bound(_explicitBounds, value) - _explicitBounds.begin()];
  });
}

}  // namespace platform
