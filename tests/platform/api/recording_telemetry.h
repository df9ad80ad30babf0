#pragma once

#include "engine/core/error.h"
#include "platform/api/i_platform_telemetry.h"

namespace platform {

// Records all values of all instruments, in the order in which they came.
class RecordingTelemetry final : public IPlatformTelemetry, public IPlatformMetrics {
 public:
  struct Entry {
    std::string name;
    double value = 0;
    Tags tags;
    bool operator==(const Entry&) const = default;
  };
  std::vector<Entry> Entries;
  bool IsOn = true;
  bool IsBroken = false;  // makes instruments refuse all values

  IPlatformMetrics* Metrics() override { return IsOn ? this : nullptr; }
  void UpdateSamplingRate(double) override {}
  std::shared_ptr<ICounter> CreateCounter(const std::string& name, const std::string&,
                                          const std::string& unit, const Tags&) override {
    return std::make_shared<Instrument>(*this, name, unit);
  }
  std::shared_ptr<IGauge> CreateGauge(const std::string& name, const std::string&, const std::string& unit,
                                      const Tags&) override {
    return std::make_shared<Instrument>(*this, name, unit);
  }
  std::shared_ptr<IHistogram> CreateHistogram(const std::string& name, const std::string&,
                                              const std::string& unit, const Tags&,
                                              const std::vector<double>&) override {
    return std::make_shared<Instrument>(*this, name, unit);
  }
  std::vector<std::shared_ptr<ICounter>> GetCounterList() const override { return {}; }

 private:
  struct Instrument final : ICounter, IGauge, IHistogram {
    Instrument(RecordingTelemetry& owner, std::string name, std::string unit)
        : owner(owner), name(std::move(name)), unit(std::move(unit)) {}
    const std::string& Name() const override { return name; }
    const std::string& Description() const override { return name; }
    const std::string& Unit() const override { return unit; }
    int64_t StartTime() const override { return 0; }
    void Add(int32_t count, const Tags& tags) override { Observe(count, tags); }
    void Set(int32_t value, const Tags& tags) override { Observe(value, tags); }
    void Observe(double value, const Tags& tags) override {
      if (owner.IsBroken) throw core::Argument("broken");
      owner.Entries.push_back({unit.empty() ? name : name + "_" + unit, value, tags});
    }

    RecordingTelemetry& owner;
    const std::string name, unit;
  };
};

}  // namespace platform
