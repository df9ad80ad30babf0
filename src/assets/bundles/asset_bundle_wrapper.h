#pragma once

#include "engine/core/event.h"
#include "engine/core/fields.h"
#include "engine/core/resources.h"

namespace assets {

// A loaded bundle: records by asset name, each with its type.
//
//   {"Tour2": {"type": "TourCourtAssets", "mainColor": "#E0703A"}}
//
//   const std::shared_ptr<const TourCourtAssets> court = bundle->LoadAsset<TourCourtAssets>("Tour2");
class AssetBundleWrapper : public core::Object {
 public:
  AssetBundleWrapper(std::string bundleName, json::Value records)
      : _bundleName(std::move(bundleName)), _records(std::move(records)) {}

  const std::string& BundleName() const { return _bundleName; }
  bool IsLoaded() const { return _records.IsObject(); }  // not yet unloaded
  bool ContainsAsset(std::string_view assetName) const { return _records.Contains(assetName); }

  // Returns null if the bundle has no asset of that name and type. Records are read through the type's FIELDS
  // at the first call, then shared. If T is a function, the asset is a template that only code can make, such
  // as a camera. The program provides these with core::Resources, for all bundles alike.
  template <class T>
  std::shared_ptr<const T> LoadAsset(std::string_view assetName) {
    if (!IsLoaded()) return nullptr;
    if constexpr (requires { typename T::result_type; })
      return core::Resources::Load<T>(assetName);
    else
      return std::static_pointer_cast<const T>(
          Load(assetName, TypeName<T>(), json::TypeOf<T>(), [] { return std::shared_ptr<void>(new T()); }));
  }
  template <class T>
  bool TryLoadAsset(std::string_view assetName, std::shared_ptr<const T>& asset) {
    asset = LoadAsset<T>(assetName);
    return asset != nullptr;
  }

  // Returns all assets of a type with their names, in the order of the bundle's files.
  template <class T>
  std::vector<std::pair<std::string, std::shared_ptr<const T>>> LoadAssets() {
    std::vector<std::pair<std::string, std::shared_ptr<const T>>> assets;
    for (std::string& name : NamesOf(TypeName<T>()))
      if (auto asset = LoadAsset<T>(name)) assets.emplace_back(std::move(name), std::move(asset));
    return assets;
  }

  void Unload();  // assets in use stay alive
  core::Event<> OnUnload;

 private:
  struct Asset {
    std::string_view type;
    std::shared_ptr<const void> content;
  };

  // A class's name without its namespace, as in the records.
  template <class T>
  static constexpr std::string_view TypeName() {
    std::string_view name = __PRETTY_FUNCTION__;
    name.remove_prefix(name.find("T = ") + 4);
    name = name.substr(0, name.find_first_of(";]"));
    return name.substr(name.rfind(':') + 1);
  }
  std::vector<std::string> NamesOf(std::string_view type) const;
  std::shared_ptr<const void> Load(std::string_view assetName, std::string_view type,
                                   const json::Type& reader, std::shared_ptr<void> (*make)());

  const std::string _bundleName;
  json::Value _records;
  std::map<std::string, Asset, std::less<>> _assets;
};

}  // namespace assets
