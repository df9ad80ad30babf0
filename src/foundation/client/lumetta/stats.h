#pragma once

namespace foundation {

struct LumettaStat {
  std::string_view Name;
  float Value = 0;
};

// Statistics of one measured value while a marker runs. Keeps sums and counts, never the single readings.
class ILumettaStats {
 public:
  virtual ~ILumettaStats() = default;
  virtual void AddMeasurement(float value) = 0;  // must be finite
  virtual int32_t GetSampleAmount() const = 0;
  virtual void ClearData() = 0;
  virtual void PopulateStats(std::vector<LumettaStat>& results) const = 0;  // some results may not be finite
};

// Counts values from 0 to `max` in buckets of equal width. Larger values count in the last bucket.
class Histogram {
 public:
  Histogram(float max, int32_t buckets) : _buckets(size_t(buckets)), _step(max / float(buckets)) {}

  void AddValue(float value);
  void ClearData();
  int32_t SampleCount() const { return _sampleCount; }

  struct Quartiles {
    float Qt1, Qt2, Qt3;  // centres of their buckets; NaN with fewer than five samples
  };
  Quartiles CalculateQuartiles() const;
  // Returns the share of values close to the target: in the buckets from (1 − acceptance) to (1 + acceptance)
  // times the target.
  float CalculateStability(float target, float acceptance) const;

 private:
  size_t GetBucketForValue(float value) const;

  std::vector<int32_t> _buckets;
  float _step;
  int32_t _sampleCount = 0;
};

std::unique_ptr<ILumettaStats> MakeAverageStats();
std::unique_ptr<ILumettaStats> MakeDefaultStats();  // average, minimum, maximum
std::unique_ptr<ILumettaStats> MakeDeltaStats();    // the largest value minus the smallest
// How well frame rates keep to `wantedRate`, which may change. Anything better counts as on target.
std::unique_ptr<ILumettaStats> MakeFrameRateStats(const int32_t& wantedRate, int32_t bucketsPerUnit);
// The same for milliseconds. The target is `share` of the wanted rate's frame time.
std::unique_ptr<ILumettaStats> MakeFrameTimeStats(const int32_t& wantedRate, float share,
                                                  bool higherIsBetter);

}  // namespace foundation
