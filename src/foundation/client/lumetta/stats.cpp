/*
 * Condenses a stream of measurements into a few named results without storing the measurements.
 * Plain averages and extremes are updated in place, while medians and quartiles are estimated from
 * the counts in a Histogram. The frame statistics combine both and also track how far values fall
 * short of a target. The Make functions at the end choose the class and its settings, and callers
 * then see only ILumettaStats.
 */
#include "foundation/client/lumetta/stats.h"

#include "engine/core/numbers.h"

namespace foundation {

constexpr float kLargest = std::numeric_limits<float>::max(), kNone = std::numeric_limits<float>::quiet_NaN();

// Divides by the bucket width, drops the fraction and clamps to the valid indices. With 240
// buckets up to 120, the width is 0.5: 59.7 goes to bucket 119, and 300 to the last one, 239.
size_t Histogram::GetBucketForValue(float value) const {
  return size_t(core::Clamp(core::TruncToInt32(value / _step), 0, int32_t(_buckets.size()) - 1));
}

void Histogram::AddValue(float value) {
  ++_buckets[GetBucketForValue(value)];
  ++_sampleCount;
}

void Histogram::ClearData() {
  std::ranges::fill(_buckets, 0);
  _sampleCount = 0;
}

// Walks the buckets with a running sum until it reaches each quartile's rank. Five samples give
// ceil(1.25), ceil(2.5) and ceil(3.75), so the second, third and fourth smallest. The walk ends
// within the buckets because their counts add up to `_sampleCount`, which no rank exceeds.
Histogram::Quartiles Histogram::CalculateQuartiles() const {
  std::array<float, 3> found{kNone, kNone, kNone};
  if (_sampleCount >= 5) {
    size_t next = 0;
    int32_t sum = 0;
    for (size_t i = 0; next < found.size(); ++i) {
      sum += _buckets[i];
      // A loop and not an `if`, as one full bucket may hold several quartiles.
      for (; next < found.size() && std::ceil(0.25f * float(next + 1) * float(_sampleCount)) <= float(sum);
           ++next)
        found[next] = (_step * float(i) + _step * float(i + 1)) * 0.5f;
    }
  }
  return {found[0], found[1], found[2]};
}

// Both end buckets count whole. With buckets 1 wide, a target of 59.5 and an acceptance of 0.1,
// the limits 53.55 and 65.45 select buckets 53 to 65.
float Histogram::CalculateStability(float target, float acceptance) const {
  const size_t from = GetBucketForValue((1 - acceptance) * target),
               to = GetBucketForValue((1 + acceptance) * target);
  int32_t inside = 0;
  for (size_t i = from; i <= to; ++i) inside += _buckets[i];
  return float(inside) / float(_sampleCount);
}

namespace {

// `count` includes the new value, so it must be at least 1. An average of 10 over two values
// becomes (2 * 10 + 16) / 3 = 12 when 16 arrives.
void UpdateAverage(float& average, float value, int32_t count) {
  average = (float(count - 1) * average + value) / float(count);
}

class AverageStats final : public ILumettaStats {
 public:
  void AddMeasurement(float value) override { UpdateAverage(_average, value, ++_count); }
  int32_t GetSampleAmount() const override { return _count; }
  void ClearData() override { *this = {}; }
  void PopulateStats(std::vector<LumettaStat>& results) const override {
    results.push_back({"Avg", _average});
  }

 private:
  float _average = 0;
  int32_t _count = 0;
};

class DefaultStats final : public ILumettaStats {
 public:
  explicit DefaultStats(bool onlyTheirDistance) : _onlyTheirDistance(onlyTheirDistance) {}
  void AddMeasurement(float value) override {
    UpdateAverage(_average, value, ++_count);
    _min = std::min(_min, value);
    _max = std::max(_max, value);
  }
  int32_t GetSampleAmount() const override { return _count; }
  // The const member rules out assigning `{}` to the whole object, so a new field must be reset
  // here too. The extremes start reversed so that the first value replaces both.
  void ClearData() override {
    _average = 0;
    _min = kLargest;
    _max = -kLargest;
    _count = 0;
  }
  void PopulateStats(std::vector<LumettaStat>& results) const override {
    // Without the check, the reversed starting extremes would be subtracted and overflow to minus
    // infinity.
    if (_onlyTheirDistance) return results.push_back({"Max", _count > 0 ? _max - _min : 0});
    results.push_back({"Avg", _average});
    results.push_back({"Min", _min});
    results.push_back({"Max", _max});
  }

 private:
  const bool _onlyTheirDistance;
  float _average = 0, _min = kLargest, _max = -kLargest;
  int32_t _count = 0;
};

class FrameStats final : public ILumettaStats {
 public:
  // Measurements are compared with a target. Without `share`, they are frame rates, and the target is
  // `wantedRate`. With it, they are milliseconds, and the target is that share of a frame's time at
  // `wantedRate`.
  FrameStats(const int32_t& wantedRate, std::optional<float> share, bool higherIsBetter, Histogram histogram)
      : _wantedRate(wantedRate),
        _share(share),
        _higherIsBetter(higherIsBetter),
        _histogram(std::move(histogram)) {}

  void AddMeasurement(float value) override {
    _histogram.AddValue(value);
    _min = std::min(_min, value);
    _max = std::max(_max, value);
    // Worked out anew for each value because the wanted rate may change. A share of 0.5 at 60
    // frames per second gives 0.5 / 60 * 1000 = 8.33 ms.
    const float target = _share ? *_share / float(_wantedRate) * 1000 : float(_wantedRate);
    // Cuts off whatever is better than the target: at a target of 60, a rate of 72 counts as 60
    // and adds no error.
    const float counted = _higherIsBetter ? std::min(target, value) : std::max(target, value);
    const int32_t count = _histogram.SampleCount();
    // The histogram already includes this value. The first value has no predecessor, so n values
    // give n - 1 differences.
    if (count >= 2) UpdateAverage(_variability, std::abs(counted - _last), count - 1);
    UpdateAverage(_error, std::abs(target - counted), count);
    _last = counted;
  }
  int32_t GetSampleAmount() const override { return _histogram.SampleCount(); }
  void ClearData() override {
    _histogram.ClearData();
    _min = kLargest;
    _max = -kLargest;
    _variability = _error = _last = 0;
  }
  void PopulateStats(std::vector<LumettaStat>& results) const override {
    const Histogram::Quartiles quartiles = _histogram.CalculateQuartiles();
    for (const LumettaStat result : {LumettaStat{"Min", _min},
                                     {"Max", _max},
                                     {"Med", quartiles.Qt2},
                                     {"Stb", _histogram.CalculateStability(quartiles.Qt2, 0.1f)},
                                     {"Mae", _error},
                                     {"Vrb", _variability},
                                     {"Qt1", quartiles.Qt1},
                                     {"Qt3", quartiles.Qt3}})
      results.push_back(result);
  }

 private:
  const int32_t& _wantedRate;
  const std::optional<float> _share;
  const bool _higherIsBetter;
  Histogram _histogram;
  float _min = kLargest, _max = -kLargest, _variability = 0, _error = 0, _last = 0;
};

}  // namespace

std::unique_ptr<ILumettaStats> MakeAverageStats() { return std::make_unique<AverageStats>(); }
std::unique_ptr<ILumettaStats> MakeDefaultStats() { return std::make_unique<DefaultStats>(false); }
std::unique_ptr<ILumettaStats> MakeDeltaStats() { return std::make_unique<DefaultStats>(true); }

// Keeps a reference to `wantedRate`, which must outlive the result. At least one bucket per unit
// is made, so the bucket width stays finite.
std::unique_ptr<ILumettaStats> MakeFrameRateStats(const int32_t& wantedRate, int32_t bucketsPerUnit) {
  constexpr int32_t most = 120;
  return std::make_unique<FrameStats>(wantedRate, std::nullopt, true,
                                      Histogram(most, most * std::max(1, bucketsPerUnit)));
}
std::unique_ptr<ILumettaStats> MakeFrameTimeStats(const int32_t& wantedRate, float share,
                                                  bool higherIsBetter) {
  // Buckets are 1 ms wide, and everything from 66 ms up shares the last one.
  constexpr int32_t most = 67;
  return std::make_unique<FrameStats>(wantedRate, share, higherIsBetter, Histogram(most, most));
}

}  // namespace foundation
