/*
 * Checks how the store's link is put together from a login address, a player and a path, and that
 * input it can't use gives an empty link.
 */
#include "metagame/shop/external_store_link.h"

#include <gtest/gtest.h>

#include "configuration/shop_settings.h"

namespace metagame {

TEST(ExternalStoreLink, LeadsOnlyToSafeAddressesAndNamesThePlayer) {
  // Outer spaces are dropped and values are percent-encoded, but a slash in the path stays.
  const struct {
    const char *login, *player, *path, *link;
  } cases[] = {{" https://shop.example/login ", "a&b", "", "https://shop.example/login?player_id=a%26b"},
               {"https://shop.example", "ann", "deals/gold bag?x",
                "https://shop.example?player_id=ann&redirect_path=deals/gold%20bag%3Fx"},
               {"http://shop.example", "ann", "", ""},
               {"https://shop.example?player_id=bob", "ann", "", ""},
               {"https://shop.example#top", "ann", "", ""},
               {"https://", "ann", "", ""},
               {"https://shop.example", "", "", ""}};
  for (const auto& [login, player, path, link] : cases)
    EXPECT_EQ(ExternalStoreLink({.LoginUrl = login, .RedirectPath = path}, player), link) << login;
}

}  // namespace metagame
