#pragma once

namespace platform {

using Tags = std::map<std::string, std::string>;

// Collects values by their tags until the next export. Recording is thread-safe and never waits for the
// network. Throws core::Argument for tags that contradict the instrument's own.
class IInstrument {
 public:
  virtual ~IInstrument() = default;
  virtual const std::string& Name() const = 0;
  virtual const std::string& Description() const = 0;
  virtual const std::string& Unit() const = 0;
  virtual int64_t StartTime() const = 0;  // Unix nanoseconds
};

class ICounter : public virtual IInstrument {
 public:
  virtual void Add(int32_t count, const Tags& tags = {}) = 0;
};

class IGauge : public virtual IInstrument {
 public:
  virtual void Set(int32_t value, const Tags& tags = {}) = 0;
};

class IHistogram : public virtual IInstrument {
 public:
  virtual void Observe(double value, const Tags& tags = {}) = 0;
};

// Creating an instrument again returns the existing one. Throws core::Argument if the name belongs to another
// kind.
class IPlatformMetrics {
 public:
  virtual ~IPlatformMetrics() = default;
  virtual std::shared_ptr<ICounter> CreateCounter(const std::string& name,
                                                  const std::string& description = {},
                                                  const std::string& unit = {}, const Tags& tags = {}) = 0;
  virtual std::shared_ptr<IGauge> CreateGauge(const std::string& name, const std::string& description = {},
                                              const std::string& unit = {}, const Tags& tags = {}) = 0;
  // Without bounds there is one bucket for all values.
  virtual std::shared_ptr<IHistogram> CreateHistogram(const std::string& name,
                                                      const std::string& description = {},
                                                      const std::string& unit = {}, const Tags& tags = {},
                                                      const std::vector<double>& explicitBounds = {}) = 0;
  virtual std::vector<std::shared_ptr<ICounter>> GetCounterList() const = 0;
};

class IPlatformTelemetry {
 public:
  virtual ~IPlatformTelemetry() = default;
  virtual IPlatformMetrics* Metrics() = 0;                   // null while metrics are off
  virtual void UpdateSamplingRate(double samplingRate) = 0;  // the share of installations that export
};

}  // namespace platform
