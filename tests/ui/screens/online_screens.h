/*
 * Joins sample client services to an account at a back end that runs for the test. The constructor
 * starts the back end, signs the services in as the new account, shows an empty screen for tests
 * to present others on, and fills the caches. After that the caches and the account are separate:
 * what a test changes directly at the back end, as Give does, shows in the caches after another
 * Load.
 */
#pragma once

#include "backend/wallet.h"
#include "engine/ui/driver.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/pack_reward.h"
#include "metagame/online_player.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"
#include "metagame/session_caches.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/sample_services.h"

namespace ui {

// For tests of screens whose player has an account at a real back end.
class OnlineScreensTest : public metagame::OnlineTest {
 protected:
  // With a copy of the documents, a test may change them.
  explicit OnlineScreensTest(bool hasOwnContent = false) {
    art::ProvideIcons();
    // The copy has to be made before the back end starts, and the account can be made only once it
    // has.
    if (hasOwnContent) CopyContent();
    StartBackend();
    online = std::make_unique<metagame::OnlinePlayer>(*backend);
    services->ClientQueue = online->queue;
    // The cache hands out its player as const, so the cast is needed to store the account's token
    // and id there.
    const_cast<metagame::Player&>(services->Caches->PlayerCache->GetPlayer())
        .Save(online->accessToken, online->id);
    services->Wireframe->PresentViewController(screen);
    Load();
  }
  // Takes the screens down while the services, the account and `screen` still exist, as members
  // are destroyed after this body.
  ~OnlineScreensTest() override { services->Wireframe->Destroy(); }

  void Load() {
    // One answer feeds all three caches, so money, cards and boosters come from the same moment.
    const json::Value answer = Wait(online->queue->RequestAsync("metagame.playerHandler.getPlayer"));
    metagame::UpdatePlayerCache(*services->Caches, answer["player"]);
    metagame::UpdateInventoryCache(*services->Caches, answer["player"]["inventory"]);
    services->Caches->PlayerBoosterInventoryCache->UpdateCache(answer["player"]["inventory"]);
  }
  // The constructor doesn't call this, so a test that reads the shop cache has to, or must refresh
  // the shop in another way.
  void LoadShop() {
    metagame::UpdateShopCache(*services->Caches,
                              Wait(online->queue->RequestAsync("metagame.gemStoreHandler.getPlayerStore")));
  }
  // Makes the back end refuse this route until the next call.
  static void Refuse(const std::string& route) {
    // The route goes without its first part, unlike in RequestAsync:
    // "gemStoreHandler.getPlayerStore" refuses "metagame.gemStoreHandler.getPlayerStore". The
    // whole file is replaced, so one route at a time is refused.
    const json::Value answer = json::Object({{"code", "DOZ-500"}});
    core::ReplaceFile(
        core::Folders::Data() / "backend/controls.json",
        json::Write(json::Object({{"answers", json::Object({{"metagame." + route, answer}})}})));
  }
  // Gives the player a reward. Returns the back end's entries for it.
  metagame::RewardList Give(const metagame::PackReward& reward) {
    // Goes straight to the account's wallet, past the client's queue, so the caches don't know of
    // it until Load.
    const json::Value content = backend::Wallet(*online->account).Grant(backend->GetServices(), reward);
    return metagame::RewardBase::GetRewardContentFromJson(json::Object({{"content", content}}), "content");
  }
  // Puts money, cards, boosters and the number of decks in one map, so a test can compare the
  // state before and after in one step. It reads the caches, so call Load first if the account was
  // changed directly.
  std::map<std::string, int64_t> Has() const {
    const metagame::MetagameCacheCollection& caches = *services->Caches;
    std::map<std::string, int64_t> has{{"coins", caches.PlayerCache->SoftCurrency()},
                                       {"gems", caches.PlayerCache->HardCurrency()}};
    for (const auto& [id, card] : caches.PlayerInventoryCache->Inventory()) has[id] = card->CopiesOwned;
    for (const auto& [id, booster] : caches.PlayerBoosterInventoryCache->PlayerBoosters())
      has[id] = booster.Quantity;
    has["decks"] = std::ssize(caches.PlayerInventoryCache->GetDecks());
    return has;
  }

  Driver t;
  // Its caches begin with the same kind of new player as `online`.
  const std::shared_ptr<ClientServices> services = SampleServices("new_player");
  // A pointer, since it can't be made until the constructor has started the back end.
  std::unique_ptr<metagame::OnlinePlayer> online;
  const std::shared_ptr<PopupViewController<PopupView>> screen =
      core::Make<PopupViewController<PopupView>>(PopupView::Create("Screen", ""));
};

}  // namespace ui
