/*
 * Builds the JSON body of an export in OpenTelemetry's layout. RequestBody wraps the metrics in
 * one resource, which carries the service name, and one scope. Each metric becomes its texts plus
 * one member named after its kind, and ToArray converts the data points in it, together with their
 * attributes and buckets.
 */
#include "platform/telemetry/metric.h"

namespace platform::wire {

// Every metric tells what was recorded since the last export.
constexpr int32_t AggregationTemporalityDelta = 1;

// Adds numbers as they are and passes other elements to ToJson. That call depends on the
// template's type, so the overloads further down are found through the namespace of the element
// when the template is used.
template <class List>
static json::Value ToArray(const List& list) {
  json::Value array = json::Array();
  for (const auto& item : list) {
    if constexpr (std::is_arithmetic_v<typename List::value_type>)
      array.Add(item);
    else
      array.Add(ToJson(item));
  }
  return array;
}

static json::Value ToJson(const Attribute& attribute) {
  return json::Object({{"key", attribute.Key}, {"value", json::Object({{"stringValue", attribute.Value}})}});
}

static json::Value ToJson(const NumberDataPoint& point) {
  return json::Object({{"asDouble", point.AsDouble},
                       {"attributes", ToArray(point.Attributes)},
                       {"startTimeUnixNano", point.StartTimeUnixNano},
                       {"timeUnixNano", point.TimeUnixNano}});
}

// Min and Max start as infinities, which JSON can't express. Observe lets in just finite values
// and sets both with the first one, so a recorded point has finite limits.
static json::Value ToJson(const HistogramDataPoint& point) {
  return json::Object({{"attributes", ToArray(point.Attributes)},
                       {"startTimeUnixNano", point.StartTimeUnixNano},
                       {"timeUnixNano", point.TimeUnixNano},
                       {"sum", point.Sum},
                       {"count", point.Count},
                       {"min", point.Min},
                       {"max", point.Max},
                       {"flags", 1},
                       {"explicitBounds", ToArray(point.ExplicitBounds)},
                       {"bucketCounts", ToArray(point.BucketCounts)}});
}

template <class Data>
static json::Value DataToJson(const Data& data) {
  return json::Object(
      {{"aggregationTemporality", AggregationTemporalityDelta}, {"dataPoints", ToArray(data.DataPoints)}});
}

json::Value ToJson(const Metric& metric) {
  // Must keep the order of the alternatives in Metric::MetricType, since index() picks the name:
  // Gauge is alternative 1 and becomes "gauge". A new alternative needs an entry here.
  static constexpr const char* kinds[] = {"sum", "gauge", "histogram"};
  json::Value data = std::visit([](const auto& data) { return DataToJson(data); }, metric.MetricType);
  // Gauges and histograms go out without this member.
  if (std::holds_alternative<Sum>(metric.MetricType)) data.Set("isMonotonic", true);
  return json::Object({{"description", metric.Description},
                       {"name", metric.Name},
                       {"unit", metric.Unit},
                       {kinds[metric.MetricType.index()], std::move(data)}});
}

// Without metrics, the body still has its resource and scope, with an empty list inside.
json::Value RequestBody(std::string_view serviceName, const std::vector<Metric>& metrics) {
  const Attribute service{"service.name", std::string(serviceName)};
  const json::Value resource =
      json::Object({{"attributes", json::Array({ToJson(service)})}, {"droppedAttributesCount", 0}});
  const json::Value scope = json::Object({{"metrics", ToArray(metrics)}});
  const json::Value resourceMetric =
      json::Object({{"resource", resource}, {"scopeMetrics", json::Array({scope})}});
  return json::Object({{"resourceMetrics", json::Array({resourceMetric})}});
}

}  // namespace platform::wire
