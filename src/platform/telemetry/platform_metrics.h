#pragma once

#include "engine/core/ordered_map.h"
#include "platform/api/i_platform_logger.h"
#include "platform/telemetry/instruments.h"

namespace platform {

// Every instrument of the program. Can be used from any thread.
class PlatformMetrics final : public IPlatformMetrics {
 public:
  // The global attributes are tags of every instrument.
  PlatformMetrics(Tags globalAttributes, std::shared_ptr<IPlatformLogger> logger)
      : _globalAttributes(std::move(globalAttributes)), _logger(std::move(logger)) {}

  std::shared_ptr<ICounter> CreateCounter(const std::string& name, const std::string& description = {},
                                          const std::string& unit = {}, const Tags& tags = {}) override;
  std::shared_ptr<IGauge> CreateGauge(const std::string& name, const std::string& description = {},
                                      const std::string& unit = {}, const Tags& tags = {}) override;
  std::shared_ptr<IHistogram> CreateHistogram(const std::string& name, const std::string& description = {},
                                              const std::string& unit = {}, const Tags& tags = {},
                                              const std::vector<double>& explicitBounds = {}) override;

  std::vector<std::shared_ptr<ICounter>> GetCounterList() const override;
  std::vector<std::shared_ptr<InstrumentBase>> GetInstrumentList() const;
  // Finds an instrument by its full name, as Name() returns it. Returns null if there is none.
  std::shared_ptr<InstrumentBase> GetInstrument(const std::string& name) const;

  std::vector<wire::Metric> GetDirtyMetrics();  // what was recorded since the last call

 private:
  template <class Instrument, class... More>
  std::shared_ptr<Instrument> Create(const std::string& name, const std::string& description,
                                     const std::string& unit, const Tags& tags, const More&... more);
  Tags GetMetricTags(const Tags& tags) const;

  const Tags _globalAttributes;
  const std::shared_ptr<IPlatformLogger> _logger;
  mutable std::mutex _mutex;
  core::OrderedMap<std::string, std::shared_ptr<InstrumentBase>> _instruments;  // by name, without unit
};

}  // namespace platform
