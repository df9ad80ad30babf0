/*
 * Puts stored context into the properties of log events. FieldEnricher prepares its JSON fields
 * once, on construction, and replaces properties of the same name, while the match enrichers keep
 * a match id or player list that the event already has.
 */
#include "platform/modules/enrichers.h"

namespace platform {

namespace {

logging::Value ToLogValue(const json::Value& value) {
  switch (value.GetKind()) {
    case json::Kind::Bool: return value.Bool();
    case json::Kind::Int: return value.Int();
    case json::Kind::UInt: return value.UInt();
    case json::Kind::Real: return value.Real();
    case json::Kind::Text: return value.Text();
    // Lists and objects would be lost as null here, which is why the constructor below writes them
    // as text first.
    default: return nullptr;
  }
}

}  // namespace

FieldEnricher::FieldEnricher(const json::Value& fields) : FieldEnricher() {
  // Log events refer to texts without copying them. So lists and objects are written as text here, and kept.
  for (const auto& [name, value] : fields.Members())
    _fields.Set(name, value.IsArray() || value.IsObject() ? json::Value(json::Write(value)) : value);
}

void FieldEnricher::Enrich(logging::Properties& properties) const {
  for (const auto& [name, value] : _fields.Members()) properties.Set(name, ToLogValue(value));
}

void MatchInfoEnricher::Enrich(logging::Properties& properties) const {
  properties.AddIfAbsent("MatchId", matchId);
  properties.AddIfAbsent("Players", players);
  // Unlike the two properties above, this replaces an App that the event already has.
  properties.Set("App", appType);
}

void MatchServerEnricher::Enrich(logging::Properties& properties) const {
  properties.AddIfAbsent("MatchId", matchId);
  properties.AddIfAbsent("Players", players);
}

}  // namespace platform
