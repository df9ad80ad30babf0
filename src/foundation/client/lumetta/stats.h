#pragma once

namespace foundation {

struct LumettaStat {
  std::string_view Name;
  float Value = 0;
};

// What is kept of a logger's values while a marker runs: sums and counts, never the values.
class ILumettaStats {
 public:
  virtual ~ILumettaStats() = default;
  virtual void AddMeasurement(float value) = 0;  // a finite one
  virtual int32_t GetSampleAmount() const = 0;
  virtual void ClearData() = 0;
  virtual void PopulateStats(std::vector<LumettaStat>& results) const = 0;  // some may not be finite
};

// Counts values from 0 to `max` in buckets of the same width. Those beyond count in the last one.
class Histogram {
 public:
  Histogram(float max, int32_t buckets) : _buckets(size_t(buckets)), _step(max / float(buckets)) {}

  void AddValue(float value);
  void ClearData();
  int32_t SampleCount() const { return _sampleCount; }

  struct Quartiles {
    float Qt1, Qt2, Qt3;  // middles of their buckets; not numbers with fewer than five samples
  };
  Quartiles CalculateQuartiles() const;
  // The share of values about as large as the target: in the buckets from (1 − acceptance) to (1 + acceptance) of it.
  float CalculateStability(float target, float acceptance) const;

 private:
  size_t GetBucketForValue(float value) const;

  std::vector<int32_t> _buckets;
  float _step;
  int32_t _sampleCount = 0;
};

std::unique_ptr<ILumettaStats> MakeAverageStats();
std::unique_ptr<ILumettaStats> MakeDefaultStats();  // average, least, most
std::unique_ptr<ILumettaStats> MakeDeltaStats();    // how far the values lie apart
// How the values of frames keep to the rate that the game wants now. What is better than that counts as reached.
std::unique_ptr<ILumettaStats> MakeFrameRateStats(const int32_t& wantedRate, int32_t bucketsPerUnit);
// The same for milliseconds, of which `share` belongs to what is measured.
std::unique_ptr<ILumettaStats> MakeFrameTimeStats(const int32_t& wantedRate, float share,
                                                  bool higherIsBetter);

}  // namespace foundation
