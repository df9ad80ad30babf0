#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/shop/shop.h"
#include "ui/screens/shop/shop_sections.h"

namespace ui {
namespace {

using Section = ShopViewController::Section;

struct ShopTabTest : HubTest {
  ShopTabTest() { Show(); }

  ShopViewController& Shop() const { return *hub->GetViewControllerByType<ShopViewController>(); }
  void Open(Section section) {
    ShowShop(*hub, section);
    t.Step(1);
  }
  std::pair<int32_t, int64_t> Money() const {
    const metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
    return {player.HardCurrency(), player.SoftCurrency()};
  }
  // As the back end has it, and the next session will.
  std::pair<int64_t, int64_t> StoredMoney() {
    const json::Value answer =
        core::RunUntilEnded(services->ClientQueue->RequestAsync("metagame.playerHandler.getPlayer"));
    const json::Value player = answer["player"];
    return {player["hardCurrency"].Int(), player["softCurrency"].Int()};
  }
};

TEST_F(ShopTabTest, CoinsCostGemsAtOnceAndForGood) {
  const auto [gems, coins] = Money();
  Open(Section::Coins);
  t.Click("ShopCoinsViewCell[0]");
  t.Step(1);
  t.Click("ShopConfirmBuyCurrencyView/Buy");
  EXPECT_EQ(Money(), std::pair(gems - 50, coins + 1000));
  EXPECT_EQ(StoredMoney(), std::pair(int64_t(gems - 50), coins + 1000));
  t.Until([&] { return !t.Shown("ShopConfirmBuyCurrencyView"); });
}

}  // namespace
}  // namespace ui
