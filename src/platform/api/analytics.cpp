/*
 * Flattens JSON objects and catalog messages into string parameters and passes both to the virtual
 * SendEvent, so an implementation has one sending path to provide, whichever overload callers use.
 */
#include "platform/api/analytics.h"

#include "analytics/catalog/message.h"

namespace platform {

void IAnalytics::LogEvent(const std::string& eventId, const json::Value& parameters, bool oneTime) {
  Parameters texts;
  for (const auto& [name, value] : parameters.Members())
    if (!value.IsNull()) texts.insert_or_assign(name, json::ToText(value));
  SendEvent(eventId, texts, oneTime);
}

void IAnalytics::Send(catalog::MessageRef event, bool oneTime) {
  SendEvent(std::string(event.type.fullName), catalog::ToStringMap(event), oneTime);
}

}  // namespace platform
