/*
 * Runs the player client against a real back end and checks that the client's cache and the stored
 * account agree after renaming and deletion. Me joins a new online player with a cache and a
 * client, and fills the cache from the back end before a test begins. Tests act through the
 * client, look at the cache, then load the player again or ask the back end's services to see the
 * other side.
 */
#include "metagame/player/metagame_player_client.h"

#include "engine/core/log.h"
#include "metagame/lost_answer.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"
#include "metagame/player/player.h"

namespace metagame {

class MetagamePlayerClientTest : public OnlineTest {
 protected:
  // The members are initialized in the order of their declaration: the cache needs the
  // configuration, player and configs, and the client needs the cache. The configs are a reference
  // into the back end, which must outlive this object.
  struct Me {
    explicit Me(backend::Backend& backend)
        : online(backend),
          player(std::make_shared<Player>("server", online.accessToken, online.id)),
          configs(backend.GetServices().documents.Configs()),
          cache(std::make_shared<MetagamePlayerCache>(
              player, std::make_shared<NullLifetimeEvents>(),
              MetagamePlayerCache::Configs{configs.TourConfig, configs.PacksConfig, nullptr}, configuration)),
          client(online.client, online.queue, cache, configuration, nullptr) {
      cache->UpdateCache(Load().player);
    }
    MetagamePlayerClient::Answer Load() { return Wait(client.UpdatePlayer(*player)); }

    std::shared_ptr<configuration::IRuntimeConfiguration> configuration =
        std::make_shared<configuration::ReleaseRuntimeConfiguration>();
    OnlinePlayer online;
    std::shared_ptr<Player> player;
    const MetagameConfigCollection& configs;
    std::shared_ptr<MetagamePlayerCache> cache;
    MetagamePlayerClient client;
  };
};

TEST_F(MetagamePlayerClientTest, NamesAreChangedAlikeOnBothSides) {
  StartBackend();
  Me me(*backend);
  EXPECT_TRUE(me.cache->HasAutoNamed());
  // Too short (2), too long (11), a line break, markup, invisible or direction-changing characters
  // and mere spaces are refused with false, not with a failed task.
  for (const char* refused : {"Al", "ElevenChars", "A\nna", "<size=999>", "\u200b\u200b\u200b", "\u202eanA",
                              "A\u2066na", "\ufeffAna", "\u3164\u3164\u3164", "   ", "\u00a0\u3000\u2003"})
    EXPECT_FALSE(Wait(me.client.ChangePlayerName(refused, false))) << refused;
  EXPECT_TRUE(me.cache->HasAutoNamed());

  me.client.SetupPlayerName("Mya's iPhone");
  ASSERT_TRUE(Until([&] { return me.cache->Name() == "Mya"; }));
  // This must have no effect, as a name is already set. The count of 2 below, for "Mya" and "Ana",
  // would otherwise be 3.
  me.client.SetupPlayerName("Somebody");
  const auto paid = LoseAnswer<bool>(me.online, "metagame.playerHandler.changeName",
                                     [&] { return me.client.ChangePlayerName("Ana", true); });
  EXPECT_TRUE(paid.Get());
  EXPECT_EQ(me.cache->HardCurrency(), 0);
  const int32_t gems = me.cache->HardCurrency();
  // Loading again replaces the client's own reckoning with the back end's, so a second charge for
  // the lost answer would show here.
  me.cache->UpdateCache(me.Load().player);
  EXPECT_EQ(std::tuple(me.cache->Name(), me.cache->HardCurrency(), me.cache->Profile().NameChangeCount),
            std::tuple("Ana", gems, 2));

  logging::Capture log;  // a third name costs more gems than are left
  const auto tooDear = me.client.ChangePlayerName("Eva", true);
  ASSERT_TRUE(Until([&] { return tooDear.IsEnded(); }));
  EXPECT_TRUE(tooDear.HasFailed());
  EXPECT_EQ(me.cache->Name(), "Ana");
}

TEST_F(MetagamePlayerClientTest, NobodyGetsIntoADeletedAccount) {
  StartBackend();
  Me me(*backend);
  Wait(me.client.DeleteAccountRequest(MetagameSyncProviderType::MetagameSyncProviderNull, ""));
  EXPECT_FALSE(backend->GetServices().players.FindByToken(me.online.accessToken));
}

}  // namespace metagame
