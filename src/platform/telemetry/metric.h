#pragma once

#include "engine/core/json.h"

// Metrics as the collector takes them.
namespace platform::wire {

struct Attribute {
  std::string Key, Value;
};

struct NumberDataPoint {
  int32_t AsDouble = 0;  // an integer, but the collector expects this name
  std::vector<Attribute> Attributes;
  int64_t StartTimeUnixNano = 0, TimeUnixNano = 0;
};

struct HistogramDataPoint {
  std::vector<Attribute> Attributes;
  int64_t StartTimeUnixNano = 0, TimeUnixNano = 0;
  double Sum = 0;
  int32_t Count = 0;
  double Min = std::numeric_limits<double>::infinity(), Max = -Min;
  std::vector<double> ExplicitBounds;
  std::vector<int32_t> BucketCounts;  // one more than bounds
};

struct Sum {
  std::vector<NumberDataPoint> DataPoints;
};
struct Gauge {
  std::vector<NumberDataPoint> DataPoints;
};
struct Histogram {
  std::vector<HistogramDataPoint> DataPoints;
};

struct Metric {
  std::string Description, Name, Unit;
  std::variant<Sum, Gauge, Histogram> MetricType;
};

json::Value ToJson(const Metric& metric);

// Returns the body of an export. `serviceName` is the tenant whose metrics these are.
json::Value RequestBody(std::string_view serviceName, const std::vector<Metric>& metrics);

}  // namespace platform::wire
