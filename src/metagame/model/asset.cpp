/*
 * Reads a downloadable asset from JSON, filling in defaults and completing the bundle's name.
 */
#include "metagame/model/asset.h"

#include "engine/core/json.h"

namespace metagame {

Asset Asset::Read(const json::Value& data, std::string_view defaultName, std::string_view defaultBundle) {
  constexpr std::string_view kind = ".unity3d";
  const auto text = [&](std::string_view key, std::string_view otherwise) {
    const json::Value& value = data[key];
    // Only null gives way to the default; an empty text is kept.
    return value.IsNull() ? std::string(otherwise) : json::ToText(value);
  };
  Asset asset{text("bundle", defaultBundle), text("name", defaultName)};
  // "hats" becomes "hats.unity3d".
  if (asset.Bundle.find(kind) == asset.Bundle.npos) asset.Bundle += kind;
  return asset;
}

}  // namespace metagame
