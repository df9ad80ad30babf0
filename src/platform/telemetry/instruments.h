/*
 * Gathers recorded values in memory until an export takes them. InstrumentBase holds the
 * description, the tags, the lock and the dirty flag, and DeltaAggregation adds a map with one
 * data point for each set of tags. The final classes choose the wire format and how a value
 * changes a point. Recording and export share one lock, so a value doesn't end up in two exports.
 */
#pragma once

#include "platform/api/i_platform_telemetry.h"
#include "platform/telemetry/metric.h"

namespace platform {

// Collects what is recorded, by its tags. Each export begins anew. Can be used from any thread.
class InstrumentBase : public virtual IInstrument {
 public:
  // `name` is the full name. `tags` are added to everything that is recorded.
  InstrumentBase(std::string name, std::string description, std::string unit, Tags tags);

  // These need no lock, as the fields behind them are const.
  const std::string& Name() const override { return _name; }
  const std::string& Description() const override { return _description; }
  const std::string& Unit() const override { return _unit; }
  int64_t StartTime() const override { return _startTime; }

  bool IsDirty() const;  // new, or recorded into since the last export
  virtual wire::Metric GetOpenTelemetryMetric() = 0;

 protected:
  std::vector<wire::Attribute> AttributesFor(const Tags& tags) const;
  static int64_t UnixNanoseconds();

  mutable std::mutex _mutex;
  // Guarded by _mutex. It starts as true, so a new instrument is exported once even if it has no
  // data points.
  bool _isDirty = true;

 private:
  const std::string _name, _description, _unit;
  const Tags _tags;
  const int64_t _startTime = UnixNanoseconds();
};

// Kind is the interface that callers see, such as ICounter. Data is the wire type, and the
// elements of its DataPoints are what Record updates.
template <class Kind, class Data>
class DeltaAggregation : public InstrumentBase, public Kind {
 public:
  using InstrumentBase::InstrumentBase;

  wire::Metric GetOpenTelemetryMetric() override {
    Data data;
    const std::lock_guard lock(_mutex);
    // Moved-from points stay in the map, so it must be cleared before the lock is released. A
    // value recorded afterwards starts a new point and sets the flag again.
    for (auto& [tags, point] : _dataPoints) data.DataPoints.push_back(std::move(point));
    _dataPoints.clear();
    _isDirty = false;
    return {Description(), Name(), Unit(), std::move(data)};
  }

 protected:
  using DataPoint = typename decltype(Data::DataPoints)::value_type;

  template <std::invocable<DataPoint&> F>
  void Record(const Tags& tags, const F& update) {
    std::unique_lock lock(_mutex);
    auto found = _dataPoints.find(tags);
    if (found == _dataPoints.end()) {
      // A log listener that records into this instrument would otherwise wait for a mutex that its
      // own thread holds.
      lock.unlock();  // AttributesFor may throw or log
      DataPoint point;
      point.Attributes = AttributesFor(tags);
      point.StartTimeUnixNano = StartTime();
      lock.lock();
      // Another thread may have added the same tags in the meantime. Its point, with the values
      // already in it, is then kept and the one built here is dropped.
      found = _dataPoints.try_emplace(tags, std::move(point)).first;
    }
    update(found->second);
    found->second.TimeUnixNano = UnixNanoseconds();
    _isDirty = true;
  }

 private:
  // The key is the tags of the call, without the instrument's own, so a known point is found
  // without building attributes again.
  std::map<Tags, DataPoint> _dataPoints;
};

class DeltaAggregationCounter final : public DeltaAggregation<ICounter, wire::Sum> {
 public:
  // Names the kind in the error that PlatformMetrics throws when a name is already taken by
  // another kind.
  static constexpr std::string_view KindName = "DeltaAggregationCounter";
  using DeltaAggregation::DeltaAggregation;
  void Add(int32_t count, const Tags& tags = {}) override;
};

class DeltaAggregationGauge final : public DeltaAggregation<IGauge, wire::Gauge> {
 public:
  static constexpr std::string_view KindName = "DeltaAggregationGauge";
  using DeltaAggregation::DeltaAggregation;
  void Set(int32_t value, const Tags& tags = {}) override;
};

class DeltaAggregationHistogram final : public DeltaAggregation<IHistogram, wire::Histogram> {
 public:
  static constexpr std::string_view KindName = "DeltaAggregationHistogram";
  DeltaAggregationHistogram(std::string name, std::string description, std::string unit, Tags tags,
                            std::vector<double> explicitBounds);
  void Observe(double value, const Tags& tags = {}) override;

 private:
  std::vector<double> _explicitBounds;  // upper ones, ascending
};

}  // namespace platform
