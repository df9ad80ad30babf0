/*
 * Hands out instruments by name and gathers their data for export. The create functions share one
 * template, which registers a new instrument or returns the one that already has the name.
 * GetDirtyMetrics later takes the data out of those that have something to tell. The mutex guards
 * just the map of instruments, as each instrument has a lock of its own.
 */
#include "platform/telemetry/platform_metrics.h"

#include "platform/telemetry/metric_names.h"

namespace platform {

Tags PlatformMetrics::GetMetricTags(const Tags& tags) const {
  Tags all = _globalAttributes;
  // A global tag can't be given again, not even with the same value, as emplace fails on the key
  // alone.
  for (const auto& [key, value] : tags)
    if (!all.emplace(key, value).second)
      throw core::Argument("Cannot add tag `" + key + "` since it is a default global tag");
  return all;
}

template <class Instrument, class... More>
std::shared_ptr<Instrument> PlatformMetrics::Create(const std::string& name, const std::string& description,
                                                    const std::string& unit, const Tags& tags,
                                                    const More&... more) {
  // Built before the lock is taken and dropped again if the name is known. A clash with a global
  // tag therefore throws even for a registered name.
  const auto created = std::make_shared<Instrument>(SanitizeMetricName(GetMetricFullName(name, unit)),
                                                    description, unit, GetMetricTags(tags), more...);
  std::unique_lock lock(_mutex);
  // The key is the name as requested, without the unit. Asking for "load" in "s" after "load" in
  // "ms" returns the first instrument, with its unit, tags and bounds unchanged.
  const auto [entry, isNew] = _instruments.try_emplace(name, created);
  // Null if the name belongs to another kind, such as a gauge that is now asked for as a counter.
  const auto registered = std::dynamic_pointer_cast<Instrument>(entry->second);
  // The logger below runs without the lock, so a log listener may create an instrument itself.
  lock.unlock();

  if (!registered)
    throw core::Argument("Cannot create a different metric of type `" + std::string(Instrument::KindName) +
                         "` with the same name as an existing metric");
  if (!isNew)
    _logger->LogDebug("Found instrument with the same name ('{0}'), returning existing one", {name},
                      {{"instrument_name", name}});
  return registered;
}

std::shared_ptr<ICounter> PlatformMetrics::CreateCounter(const std::string& name,
                                                         const std::string& description,
                                                         const std::string& unit, const Tags& tags) {
  return Create<DeltaAggregationCounter>(name, description, unit, tags);
}

std::shared_ptr<IGauge> PlatformMetrics::CreateGauge(const std::string& name, const std::string& description,
                                                     const std::string& unit, const Tags& tags) {
  return Create<DeltaAggregationGauge>(name, description, unit, tags);
}

std::shared_ptr<IHistogram> PlatformMetrics::CreateHistogram(const std::string& name,
                                                             const std::string& description,
                                                             const std::string& unit, const Tags& tags,
                                                             const std::vector<double>& explicitBounds) {
  return Create<DeltaAggregationHistogram>(name, description, unit, tags, explicitBounds);
}

// Returns a copy, so that callers can go through the instruments without the lock while others are
// registered. The shared pointers keep them alive.
std::vector<std::shared_ptr<InstrumentBase>> PlatformMetrics::GetInstrumentList() const {
  const std::lock_guard lock(_mutex);
  std::vector<std::shared_ptr<InstrumentBase>> list;
  for (const auto& [name, instrument] : _instruments) list.push_back(instrument);
  return list;
}

std::vector<std::shared_ptr<ICounter>> PlatformMetrics::GetCounterList() const {
  std::vector<std::shared_ptr<ICounter>> counters;
  for (const auto& instrument : GetInstrumentList())
    if (auto counter = std::dynamic_pointer_cast<ICounter>(instrument))
      counters.push_back(std::move(counter));
  return counters;
}

std::shared_ptr<InstrumentBase> PlatformMetrics::GetInstrument(const std::string& name) const {
  // Compares the full, sanitized name and not the one given at creation: "Load Time" with the unit
  // "ms" is found as "load_time_ms".
  for (const auto& instrument : GetInstrumentList())
    if (instrument->Name() == name) return instrument;
  _logger->LogError("Could not find instrument", {}, {{"instrument_name", name}});
  return nullptr;
}

std::vector<wire::Metric> PlatformMetrics::GetDirtyMetrics() {
  std::vector<wire::Metric> metrics;
  // A value recorded between the two calls still joins this export. Afterwards the instruments no
  // longer hold the data, so the returned list is its sole copy.
  for (const auto& instrument : GetInstrumentList())
    if (instrument->IsDirty()) metrics.push_back(instrument->GetOpenTelemetryMetric());
  return metrics;
}

}  // namespace platform
