/*
 * Builds the web shop's link from the configured address, the player's id and an optional path.
 */
#include "metagame/shop/external_store_link.h"

#include "configuration/shop_settings.h"
#include "engine/core/text.h"
#include "engine/http/url.h"

namespace metagame {

std::string ExternalStoreLink(const configuration::ExternalStoreConfiguration& store,
                              const std::string& playerPublicId) {
  const std::string address(core::Trim(store.LoginUrl));
  // The address mustn't have a query or fragment of its own, because "?player_id=" is appended to
  // it as it stands.
  if (playerPublicId.empty() || !address.starts_with("https://") || !http::Url::Parse(address) ||
      address.find_first_of("?#") != std::string::npos)
    return "";
  const std::string link = address + "?player_id=" + http::PercentEncoded(playerPublicId);
  return store.RedirectPath.empty()
             ? link
             : link + "&redirect_path=" + http::PercentEncoded(store.RedirectPath, "/");
}

}  // namespace metagame
