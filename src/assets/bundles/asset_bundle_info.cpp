/*
 * Turns a manifest's text into a checked list of bundles and back, and takes bundle names apart.
 * Parse reads the JSON by the field lists below, then checks the entries in order and throws at
 * the first bad one, so a caller gets a fully checked collection or none.
 */
#include "assets/bundles/asset_bundle_info.h"

#include "engine/core/fields.h"

FIELDS(assets::AssetBundleInfo, {"Name", &R::Name}, {"HashString", &R::HashString}, {"Crc", &R::Crc},
       {"Size", &R::Size}, {"IsEssential", &R::IsEssential},
       {"ShouldBeDownloadedInBackground", &R::ShouldBeDownloadedInBackground},
       {"BackgroundDownloadPriority", &R::BackgroundDownloadPriority})
FIELDS(assets::AssetBundleCollection, {"assetBundlesInfo", &R::assetBundlesInfo})

namespace assets {

// Takes the part after the first dot, up to the second if there is one: "arenadocks.hd" gives
// "hd", a name without a dot an empty view. The view points into Name.
std::string_view AssetBundleInfo::VariantName() const {
  const std::string_view name = Name;
  const size_t dot = name.find('.');
  if (dot == name.npos) return {};
  const std::string_view rest = name.substr(dot + 1);
  return rest.substr(0, rest.find('.'));
}

// Checks the bundle's name and hash, as both become parts of paths.
static void Check(const AssetBundleInfo& bundle, std::string_view document) {
  // The parameter is unsigned because std::isalnum is undefined for negative values, which bytes
  // beyond ASCII can have as char.
  const auto isPlain = [](uint8_t c) { return std::isalnum(c) || c == '.' || c == '_' || c == '-'; };
  const auto isHex = [](uint8_t c) { return std::isxdigit(c); };
  if (bundle.Name.empty() || bundle.Name[0] == '.' || !std::ranges::all_of(bundle.Name, isPlain))
    throw core::Format(std::string(document) + ": \"" + bundle.Name + "\" is no name for a bundle");
  if (bundle.HashString.size() != 32 || !std::ranges::all_of(bundle.HashString, isHex))
    throw core::Format(std::string(document) + "/" + bundle.Name +
                       ": HashString needs 32 hexadecimal digits");
}

AssetBundleCollection AssetBundleCollection::Parse(std::string_view text, std::string_view document) {
  auto collection = json::Read<AssetBundleCollection>(json::Parse(text, document), json::Lenient, document);
  // Holds views of the names in the collection, so the list must not change during the loop.
  std::set<std::string_view> names;
  for (const AssetBundleInfo& bundle : collection.assetBundlesInfo) {
    Check(bundle, document);
    if (!names.insert(bundle.Name).second)
      throw core::DuplicateKey(std::string(document) + ": " + bundle.Name + " comes twice");
  }
  return collection;
}

std::string AssetBundleCollection::ToText() const { return json::Write(json::From(*this)); }

std::string AssetBundleExtension::AddExtensionToBundleName(std::string bundleName) {
  constexpr std::string_view extension = ".unity3d";
  if (!bundleName.ends_with(extension)) bundleName += extension;
  return bundleName;
}

}  // namespace assets
