#include "assets/bundles/asset_bundle_wrapper.h"

#include "engine/core/log.h"

namespace assets {

std::vector<std::string> AssetBundleWrapper::NamesOf(std::string_view type) const {
  std::vector<std::string> names;
  if (IsLoaded())
    for (const auto& [name, record] : _records.Members())
      if (record["type"] == json::Value(type)) names.push_back(name);
  return names;
}

std::shared_ptr<const void> AssetBundleWrapper::Load(std::string_view assetName, std::string_view type,
                                                     const json::Type& reader,
                                                     std::shared_ptr<void> (*make)()) {
  if (const auto known = _assets.find(assetName); known != _assets.end())
    return known->second.type == type ? known->second.content : nullptr;
  const json::Value* record = _records.Find(assetName);
  if (!record || (*record)["type"] != json::Value(type)) return nullptr;
  std::shared_ptr<void> asset = make();
  try {
    reader.read(reader, json::Place(_bundleName, json::Lenient), *record, asset.get());
  } catch (const core::Error& error) {
    logging::Error(error, "{asset} of {bundle} can't be read", {assetName, _bundleName});
    asset = nullptr;  // remembered as null, so that later calls fail without another attempt
  }
  return _assets.emplace(assetName, Asset{type, asset}).first->second.content;
}

void AssetBundleWrapper::Unload() {
  if (!IsLoaded()) return;
  _records = {};
  _assets.clear();
  OnUnload();
}

}  // namespace assets
