/*
 * Keeps what is known about the player's attribution in memory and in the preferences. Stored JSON
 * is read back through the same parser as received data, so both follow the same rules. Received
 * data is parsed, compared with the current values, saved and then announced. Failures in either
 * path are logged and reported as an analytics event instead of reaching the caller.
 */
#include "platform/analytics/singular_attribution.h"

#include "engine/core/preferences.h"

namespace platform {

constexpr std::string_view kRawData = "Singular_Attribution_RawData";

void SingularAttribution::LoadFromPrefs() {
  try {
    const std::string data = core::Preferences::GetText(kRawData);
    if (data.empty()) return;
    Values stored = ParseAttributionData(json::Parse(data, kRawData));
    stored.Data = data;
    // Assigned only after parsing has succeeded, so a failure leaves the earlier values whole.
    // SetValues is bypassed because nothing needs saving or announcing here.
    _values = std::move(stored);
    _logger->LogInfo(
        "Loaded stored attribution data for campaign {0} (id {1}) from source {2} with creative {3}",
        {_values.Campaign, _values.CampaignId, _values.Source, _values.Creative});
  } catch (const std::exception& error) {
    _logger->LogError(error, "Error parsing stored attribution data.");
    _analytics.SendAttributionFailedEvent(error, "parsing_stored_data");
  }
}

void SingularAttribution::OnDataReceived(const json::Value& data) {
  try {
    std::string lines;
    for (const auto& [key, value] : data.Members()) lines += "\n  " + key + ": " + json::ToText(value);
    _logger->LogInfo("Attribution data received:{0}", {lines});
    Values received = ParseAttributionData(data);
    received.Data = json::Write(data);
    // Comes before the analytics event, which reads the new _values. An exception from a listener
    // of AttributionChanged would land in the catch below, when the values are already saved.
    SetValues(std::move(received));
    // Sent for unchanged data too, with the campaign's id in place of a missing name.
    _analytics.SendAttributionReceivedEvent(_values.Campaign.empty() ? _values.CampaignId : _values.Campaign,
                                            _values.Source, _values.Creative, _values.Data);
  } catch (const std::exception& error) {
    _logger->LogError(error, "Error processing attribution data.");
    _analytics.SendAttributionFailedEvent(error, "processing_received_data");
  }
}

SingularAttribution::Values SingularAttribution::ParseAttributionData(const json::Value& data) const {
  // Returns the first of the keys that holds text, so their order is their priority. Values of
  // other types are skipped: a campaign_id that is a number gives an empty id.
  const auto first = [&](std::initializer_list<std::string_view> keys) -> std::string {
    for (const std::string_view key : keys) {
      const json::Value& value = data[key];
      if (!value.IsText()) continue;
      _logger->LogDebug("Parsed attribution {0}: {1}", {key, value.Text()});
      return value.Text();
    }
    return {};
  };
  Values values{.Campaign = first({"campaign_name", "campaign"}),
                .CampaignId = first({"campaign_id"}),
                .Source = first({"network"}),
                .Creative = first({"creative", "creative_id"})};
  if (!data["passthrough"].IsText()) return values;

  // "passthrough" is set by whoever placed the advertisement, and overrides what the network says.
  struct Override {
    std::string_view name;
    std::string Values::*value;
  };
  const std::string& text = data["passthrough"].Text();
  for (const auto& [name, value] : {Override{"creative", &Values::Creative},
                                    {"campaign", &Values::Campaign},
                                    {"source", &Values::Source}}) {
    // For "creative_blue" the prefix "creative_" matches, and the text from position 9 on, "blue",
    // replaces Creative. At most one of the three prefixes can match.
    if (!text.starts_with(std::string(name) + "_")) continue;
    values.*value = text.substr(name.size() + 1);
    _logger->LogDebug("Parsed attribution {0} through passthrough: {1}", {name, values.*value});
  }
  return values;
}

void SingularAttribution::SetValues(Values values) {
  // Has to be computed before the move below. Data takes part in the comparison, so a difference
  // in any received field counts as a change, even one that isn't parsed.
  const bool hasChanged = values != _values;
  _values = std::move(values);
  if (_values.Data.empty())
    core::Preferences::Delete(kRawData);
  else
    core::Preferences::SetText(kRawData, _values.Data);
  core::Preferences::Save();
  if (hasChanged) {
    _logger->LogInfo("Attribution data changed, invoking AttributionChanged event");
    AttributionChanged();
  } else {
    _logger->LogInfo("Attribution data unchanged, skipping AttributionChanged event");
  }
}

}  // namespace platform
