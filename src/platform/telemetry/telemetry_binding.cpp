/*
 * Translates calls made with names and JSON texts into calls on PlatformMetrics. Creating an
 * instrument returns its full name, which the caller passes to each update; Find then looks the
 * instrument up and checks its kind. Unreadable JSON and updates that fit no instrument are logged
 * instead of thrown to the library.
 */
#include "platform/telemetry/telemetry_binding.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"

namespace platform {

Tags TelemetryBinding::ParseTags(std::string_view text) const {
  // Blank text means no tags and gives no warning. Unreadable text loses the whole set, but the
  // instrument is still created or updated, just without these tags.
  if (!core::IsBlank(text)) try {
      return json::Read<Tags>(json::Parse(text, "tags"));
    } catch (const std::exception& error) {
      _logger->LogWarning("Exception when deserializing json tags: {0}", {error.what()});
    }
  return {};
}

std::string TelemetryBinding::CreateCounter(const std::string& name, const std::string& description,
                                            const std::string& unit, std::string_view tags) {
  // Returns Name() and not the given name, because GetInstrument searches by the former.
  return _metrics->CreateCounter(name, description, unit, ParseTags(tags))->Name();
}

std::string TelemetryBinding::CreateGauge(const std::string& name, const std::string& description,
                                          const std::string& unit, std::string_view tags) {
  return _metrics->CreateGauge(name, description, unit, ParseTags(tags))->Name();
}

std::string TelemetryBinding::CreateHistogram(const std::string& name, const std::string& description,
                                              const std::string& unit, std::string_view tags,
                                              std::string_view explicitBounds) {
  // Stays empty if the text is blank or unreadable, which is also the default of
  // PlatformMetrics::CreateHistogram.
  std::vector<double> bounds;
  if (!core::IsBlank(explicitBounds)) try {
      bounds = json::Read<std::vector<double>>(json::Parse(explicitBounds, "bounds"));
    } catch (const std::exception& error) {
      _logger->LogWarning("Exception when deserializing json bounds: {0}", {error.what()});
    }
  return _metrics->CreateHistogram(name, description, unit, ParseTags(tags), bounds)->Name();
}

// Returns null if the name is blank, unknown or of another kind; only a blank one goes unlogged.
// AddCounter with the name of a gauge, for example, logs that it can't be cast to ICounter.
template <class Kind>
std::shared_ptr<Kind> TelemetryBinding::Find(const std::string& name, std::string_view kind,
                                             std::string_view kindName) const {
  if (core::IsBlank(name)) return nullptr;
  const auto instrument = _metrics->GetInstrument(name);
  // Casting null gives null, so the cast can come before the check that tells the two failures
  // apart.
  auto found = std::dynamic_pointer_cast<Kind>(instrument);
  if (!instrument)
    _logger->LogError("Could not find instrument to update native " + std::string(kind), {},
                      {{"instrument_name", name}});
  else if (!found)
    _logger->LogWarning("Could not cast instrument to " + std::string(kindName), {},
                        {{"instrument_name", name}});
  return found;
}

void TelemetryBinding::AddCounter(const std::string& name, int32_t valueToAdd, std::string_view tags) {
  // The tags are parsed only once the counter is found, so a wrong name gives no warning about its
  // tags as well.
  if (const auto counter = Find<ICounter>(name, "counter", "ICounter"))
    counter->Add(valueToAdd, ParseTags(tags));
}

void TelemetryBinding::SetGauge(const std::string& name, int32_t valueToSet, std::string_view tags) {
  if (const auto gauge = Find<IGauge>(name, "gauge", "IGauge")) gauge->Set(valueToSet, ParseTags(tags));
}

void TelemetryBinding::ObserveHistogram(const std::string& name, double valueToObserve,
                                        std::string_view tags) {
  // Logged ahead of the lookup, so observations for unknown names show up too.
  _logger->LogDebug("Observing native histogram", {},
                    {{"instrument_name", name}, {"instrument_value", valueToObserve}});
  if (const auto histogram = Find<IHistogram>(name, "histogram", "IHistogram"))
    histogram->Observe(valueToObserve, ParseTags(tags));
}

}  // namespace platform
