/*
 * Looks up the extra button in an outfit's bundle, using only a bundle that is already loaded, and
 * reads the button's page from the record's "url" key.
 */
#include "assets/factories/skin_extra_button.h"

#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_wrapper.h"
#include "engine/core/fields.h"

FIELDS(assets::SkinExtraButton, {"url", &R::Url})

namespace assets {

std::shared_ptr<const SkinExtraButton> GetSkinExtraButton(IAssetBundleLibrary& library,
                                                          const std::string& skinBundle) {
  const auto bundle = library.GetLoadedAssetBundleWrapper(skinBundle);
  const auto buttons = bundle ? bundle->LoadAssets<SkinExtraButton>()
                              : std::vector<std::pair<std::string, std::shared_ptr<const SkinExtraButton>>>();
  // Only the first record counts, whatever its name is.
  return buttons.empty() ? nullptr : buttons.front().second;
}

}  // namespace assets
