/*
 * Turns a failed configuration response into an error value and that value into readable text. The
 * response is expected to hold a status in Google's RPC error format, with a message, a code and
 * typed details. If it can't be read, a substitute error takes its place, built so that ToString
 * can print it the same way.
 */
#include "platform/configuration/configuration_api_exception.h"

namespace platform {

// The details name their type by this prefix and a message name, as in
// "type.googleapis.com/google.rpc.BadRequest".
static const std::string Kinds = "type.googleapis.com/google.rpc.";

ConfigurationApiException ConfigurationApiException::FromPlatformNetworkResponse(
    const NetworkResponse& response) try {
  const json::Value status = json::Parse(response.RawData), details = status["details"];
  ConfigurationApiException error{.Message = status.At("message").Text(),
                                  .Code = StatusCode(status.At("code").Int())};
  // Details are optional: anything but an array leaves the list empty, and message and code still
  // count.
  if (details.IsArray()) error.Details.assign(details.Items().begin(), details.Items().end());
  return error;
} catch (const std::exception& unreadable) {
  // A standard exception from the reading above ends here, so the caller gets an error value for a
  // malformed body too. Cause keeps the reason.
  ConfigurationApiException error{.Message = "Failed to parse Configuration error response",
                                  .Cause = unreadable.what()};
  // The network's own error is wrapped as a ResourceInfo detail, one of the kinds that Describe
  // can print.
  if (response.Error)
    error.Details.push_back(json::Object({{"@type", Kinds + "ResourceInfo"},
                                          {"resourceType", "configuration"},
                                          {"resourceName", "configuration"},
                                          {"owner", "ConfigurationManager"},
                                          {"description", response.Error->Message}}));
  return error;
}

// A member that isn't text gives an empty string, so an incomplete detail still prints.
static std::string TextOf(const json::Value& object, std::string_view member) {
  const json::Value text = object[member];
  return text.IsText() ? text.Text() : "";
}

static std::string Describe(const json::Value& detail) {
  const std::string kind = TextOf(detail, "@type");
  if (kind == Kinds + "RequestInfo") return "RequestID = " + TextOf(detail, "requestId");
  if (kind == Kinds + "ResourceInfo")
    return "ResourceType = " + TextOf(detail, "resourceType") +
           "\nResourceName = " + TextOf(detail, "resourceName") + "\nOwner = " + TextOf(detail, "owner") +
           "\nDescription = " + TextOf(detail, "description");
  if (kind != Kinds + "BadRequest") return "No info for type " + kind;
  // The heading goes before the first violation alone, while text is still empty. One for "age"
  // with "too low" gives "Field violations:", then "age = too low" on the next line. Without
  // violations the result is empty.
  std::string text;
  if (const json::Value violations = detail["fieldViolations"]; violations.IsArray())
    for (const json::Value& violation : violations.Items())
      text += (text.empty() ? "Field violations:\n" : "\n") + TextOf(violation, "field") + " = " +
              TextOf(violation, "description");
  return text;
}

std::string ConfigurationApiException::ToString() const {
  // Prints the code by name and by number, so a number without a name remains visible.
  std::string text = "ConfigurationApiException: " + Message + ". Code=" + std::string(core::Name(Code)) +
                     " (" + std::to_string(static_cast<int32_t>(Code)) + ")\n";
  if (!Cause.empty()) text += "Caused by " + Cause + "\n";
  if (!Details.empty()) text += "Details:\n";
  for (const json::Value& detail : Details)
    text += "\n" + TextOf(detail, "@type") + ":\n" + Describe(detail) + "\n";
  return text;
}

}  // namespace platform
