/*
 * Turns the steps of attribution into analytics events. The public methods build the parameters
 * and pass them to Send, which adds the prefix and is the one place that checks for missing
 * analytics. Attributes travel as a single JSON text, so their names can't collide with parameters
 * such as name or currency.
 */
#include "platform/analytics/singular_analytics.h"

#include "engine/core/format.h"
#include "engine/core/text.h"
#include "platform/api/result.h"

namespace platform {

using Parameters = IAnalytics::Parameters;

// Takes the parameters by value, so that it can add to its own copy and return it. Empty
// attributes add no "args" at all.
static Parameters WithArguments(Parameters parameters, const json::Value& attributes) {
  if (attributes.Size() > 0) parameters["args"] = json::Write(attributes);
  return parameters;
}

void SingularAnalytics::Send(const std::string& event, const Parameters& parameters) const {
  // The event "Initialize", for example, goes out as "singular:Initialize".
  if (_analytics) _analytics->SendEvent("singular:" + event, parameters);
}

void SingularAnalytics::SendInitializeEvent() const { Send("Initialize"); }

void SingularAnalytics::SendConfigureFBAnonEvent(const std::string& anonId) const {
  Send("ConfigureFBAnon", {{"anonId", anonId}, {"init", "automatic"}});
}

void SingularAnalytics::SendConfigureFirebaseAppInstanceIdEvent(const std::string& appInstanceId) const {
  Send("ConfigureFirebaseAppInstanceId", {{"appInstanceId", appInstanceId}, {"init", "automatic"}});
}

void SingularAnalytics::SendSingularEvent(const std::string& eventName, const json::Value& attributes) const {
  Send("Event", WithArguments({{"name", eventName}}, attributes));
}

void SingularAnalytics::SendCustomRevenueEvent(const std::string& eventName, const std::string& currency,
                                               double amount, const json::Value& attributes) const {
  Send("CustomRevenueEvent",
       WithArguments({{"name", eventName}, {"currency", currency}, {"amount", core::FormatNumber(amount)}},
                     attributes));
}

void SingularAnalytics::SendAttributionFailedEvent(const std::exception& error,
                                                   const std::string& type) const {
  // std::exception is polymorphic, so typeid gives the class that was thrown, not the base class
  // of the reference.
  Send("AttributionFailed",
       {{"error", error.what()}, {"type", type}, {"exception", detail::TypeName(typeid(error))}});
}

void SingularAnalytics::SendAttributionReceivedEvent(const std::string& campaign, const std::string& source,
                                                     const std::string& creative,
                                                     const std::string& rawData) const {
  // Blank values are left out: campaign "Summer" with an empty source and creative gives only
  // campaign and rawData.
  Parameters known;
  for (const auto& [name, value] :
       Parameters{{"campaign", campaign}, {"source", source}, {"creative", creative}, {"rawData", rawData}})
    if (!core::IsBlank(value)) known[name] = value;
  Send("AttributionReceived", known);
}

}  // namespace platform
