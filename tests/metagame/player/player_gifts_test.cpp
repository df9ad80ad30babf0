/*
 * Grants presents through the back end and checks that the client's caches end up with what the
 * account holds. Me connects one player and fills four caches from a single answer, and most tests
 * set up account data directly, claim through a client and compare the caches before and after
 * Load. The first state is what the client worked out from the answer, the second is what the back
 * end stored. Some tests lose an answer on the way, to show that a present then comes once and not
 * twice or not at all. The last test compares profiles built from a player's own caches with those
 * the back end sends.
 */
#include "metagame/player/player_gifts.h"

#include "backend/wallet.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "foundation/values/string_extensions.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/fake_caches.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/lost_answer.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_profile_client.h"
#include "metagame/player/player.h"
#include "metagame/real_claimer.h"

namespace metagame {
namespace {

class PlayerGiftsTest : public OnlineTest {
 protected:
  struct Me {
    explicit Me(backend::Backend& backend)
        : online(backend), configs(backend.GetServices().documents.Configs()) {
      caches.PlayerCache = std::make_shared<MetagamePlayerCache>(
          std::make_shared<Player>("server", online.accessToken, online.id),
          std::make_shared<NullLifetimeEvents>(),
          MetagamePlayerCache::Configs{configs.TourConfig, configs.PacksConfig, nullptr}, configuration);
      caches.PlayerInventoryCache = std::make_shared<PlayerInventoryCache>(configs, premium, configuration);
      caches.PlayerBoosterInventoryCache =
          std::make_shared<PlayerBoosterInventoryCache>(configs.BoostersConfig, configs.ItemsConfig);
      caches.BagCache = std::make_shared<MetagameBagCache>(configs.BagsConfig, configuration,
                                                           std::make_shared<foundation::SystemClock>());
      caches.PlayerTokensCache = core::Make<PlayerTokensCache>();
      Load();
    }
    // One answer feeds all four caches, so they show the same moment. It replaces what the client
    // had reckoned by itself, which is why tests take their values before they call it.
    void Load() {
      const json::Value player =
          Wait(online.queue->RequestAsync("metagame.playerHandler.getPlayer"))["player"];
      caches.PlayerCache->UpdateCache(player);
      caches.PlayerInventoryCache->UpdateCache(player.At("inventory"));
      caches.PlayerBoosterInventoryCache->UpdateCache(player.At("inventory"));
      caches.BagCache->UpdateCache(player.At("chests"));
    }
    // Turns the end of a request into text that a test can compare: empty for an object, "?" for
    // another kind of answer, and the code for a refusal, whose payload is kept in refusal. Other
    // exceptions pass through and fail the test.
    std::string CodeOf(const core::Task<json::Value>& request) const {
      EXPECT_TRUE(Until([&] { return request.IsEnded(); }));
      try {
        return request.Get().IsObject() ? "" : "?";
      } catch (const net::MetagameClientResponseException& error) {
        refusal = error.Response.Payload();
        return error.Code();
      }
    }
    // Authenticates again with the same token on the open connection. Tests use it to let the back
    // end look at a ban or a long absence anew.
    core::Task<json::Value> LogIn() const {
      return online.queue->RequestOffQueueAsync("metagame.playerHandler.authenticate",
                                                json::Object({{"accessToken", online.accessToken}}));
    }

    std::shared_ptr<configuration::IRuntimeConfiguration> configuration =
        std::make_shared<configuration::ReleaseRuntimeConfiguration>();
    std::shared_ptr<FakePremium> premium = std::make_shared<FakePremium>(false);
    OnlinePlayer online;
    const MetagameConfigCollection& configs;
    MetagameCacheCollection caches;
    // Holds the payload of the last refused request and isn't cleared by a later success. It is
    // mutable because CodeOf is const.
    mutable json::Value refusal;
  };

  PlayerGiftsTest() { StartBackend(); }
};

TEST_F(PlayerGiftsTest, ACompensationIsGivenOnceAndBothSidesAgree) {
  const logging::Capture log;
  Me me(*backend);
  const std::string rare(MetagameBoostersConfig::kWildcardRareId);
  me.online.account->data.Set(
      "compensations",
      json::Parse(R"({"sorry": {"softCurrency": 500, "hardCurrency": 5, "chests": {"gold": 2},
                                                 "items": {"rare": 2},
                                                 "boosters": {")" +
                      rare + R"(": 3}}})",
                  "compensations"));
  MetagameSupportClient client(me.online.queue, MakeClaimer(me.caches, me.configs, me.configuration));
  const int64_t coins = me.caches.PlayerCache->SoftCurrency();
  const auto reward = Wait(client.ClaimRewards("sorry"));
  ASSERT_TRUE(reward);
  // Two gold chests come as one reward of quantity 2, whose id joins the kind of bag and the tour.
  EXPECT_TRUE(std::ranges::any_of(
      *reward, [](const auto& given) { return given->Id == "match::gold::Tour1" && given->Quantity == 2; }));
  // A second claim gives an empty result, not a failed task.
  EXPECT_FALSE(Wait(client.ClaimRewards("sorry"))) << "it had been claimed";

  // Takes coins as a difference from the start, then the rare wildcards, the bags and the copies
  // of all cards, so one comparison covers each kind of present in the compensation.
  const auto state = [&] {
    int32_t copies = 0;  // of all cards: chance decides which rare ones are given
    for (const auto& [id, card] : me.caches.PlayerInventoryCache->Inventory()) copies += card->CopiesOwned;
    return std::tuple(me.caches.PlayerCache->SoftCurrency() - coins,
                      (*me.caches.PlayerBoosterInventoryCache)[rare].Quantity,
                      me.caches.BagCache->GetAllBagTypesToReceive(), copies);
  };
  const auto before = state();
  // Fixes one value, because the comparison below would also hold if neither side had been given
  // anything.
  EXPECT_EQ(std::get<0>(before), 500);
  me.Load();
  EXPECT_EQ(state(), before);
}

TEST_F(PlayerGiftsTest, AMistakeInACompensationUsesNothingUp) {
  const logging::Capture log;
  Me me(*backend);
  // Sends the request without the client, as only the back end's code matters here. Both calls use
  // the same claim id.
  const auto claim = [&](const char* present) {
    me.online.account->data.Set("compensations", json::Object({{"sorry", json::Parse(present)}}));
    return me.CodeOf(me.online.queue->RequestOffQueueAsync("metagame.claimsHandler.claimReward",
                                                           json::Object({{"claimId", "sorry"}})));
  };
  EXPECT_EQ(claim(R"({"gems": 5})"), "DOZ-500");
  // The log names the place of the mistake, so operators can find the entry to correct.
  EXPECT_TRUE(log.Contains("compensations/sorry"));
  // The corrected present can still be claimed under the same id, which shows that the failed
  // attempt didn't mark it as used.
  EXPECT_EQ(claim(R"({"hardCurrency": 5})"), "");
}

TEST_F(PlayerGiftsTest, ACompensationWhoseAnswerIsLostComesWithTheNextConnection) {
  const logging::Capture log;
  Me me(*backend);
  me.online.account->data.Set("compensations", json::Parse(R"({"sorry": {"softCurrency": 500}})"));
  MetagameSupportClient client(me.online.queue, MakeClaimer(me.caches, me.configs, me.configuration));
  const int64_t coins = me.caches.PlayerCache->SoftCurrency();
  const auto reward = LoseAnswer<std::optional<RewardList>>(me.online, "metagame.claimsHandler.claimReward",
                                                            [&] { return client.ClaimRewards("sorry"); });
  // A repeated request must get the reward itself. If it were treated as a new claim, the result
  // would be empty, as for the second claim in the first test.
  ASSERT_TRUE(reward.Get());
  EXPECT_EQ(reward.Get()->at(0)->Quantity, 500);
  // Exactly 500 more: the present is neither lost with the answer nor added twice.
  EXPECT_EQ(me.caches.PlayerCache->SoftCurrency(), coins + 500);
}

TEST_F(PlayerGiftsTest, AllowingTrackingBringsGemsOnce) {
  Me me(*backend);
  MetagameTrackingClient client(me.online.queue, me.caches.PlayerCache);
  const auto given = LoseAnswer<int32_t>(me.online, "metagame.playerHandler.allowedTracking",
                                         [&] { return client.SendGetGemsForTracking(); });
  ASSERT_TRUE(given.HasSucceeded());
  EXPECT_EQ(given.Get(), 20);
  EXPECT_EQ(Wait(client.SendGetGemsForTracking()), 0);
  // A new player has 100 gems, so 120 means that 20 were added once in spite of the lost answer
  // and the second request.
  EXPECT_EQ(me.caches.PlayerCache->HardCurrency(), 120);
}

TEST_F(PlayerGiftsTest, ABannedPlayerLearnsWhyAndHowLong) {
  const logging::Capture log;
  Me me(*backend);
  const auto ban = [&](int64_t seconds) {
    me.online.account->data.Set(
        "ban",
        json::Object({{"until", backend->GetServices().clock.TimestampIn(seconds)}, {"reason", "insults"}}));
    return me.CodeOf(me.LogIn());
  };
  // This ban ended a second ago, so the login succeeds. A ban that has run out needn't be removed
  // from the account.
  EXPECT_EQ(ban(-1), "");
  EXPECT_EQ(ban(3600), "DOZ-403");
  EXPECT_EQ(me.refusal["reason"].Text(), "insults");
  // The date is passed on as it is stored, so the player sees the same end of the ban as the back
  // end uses.
  EXPECT_EQ(me.refusal["bannedUntilDate"], me.online.account->data["ban"]["until"]);
}

TEST_F(PlayerGiftsTest, PlayersWhoReturnAfterTwoWeeksGetACharacter) {
  const logging::Capture log;
  Me me(*backend);
  EXPECT_EQ(me.CodeOf(me.LogIn()), "");
  me.Load();
  EXPECT_FALSE(me.caches.PlayerCache->IsInReengagementFlow());
  // Moves only the back end's clock, by 14 days in seconds. The login after it is the one that
  // counts as a return, and Load then brings the present into the cache.
  backend->GetServices().clock.Move(14 * 86400);
  EXPECT_EQ(me.CodeOf(me.LogIn()), "");
  me.Load();
  ASSERT_TRUE(me.caches.PlayerCache->ReengagementData());
  EXPECT_TRUE(me.caches.PlayerCache->ReengagementData()->IsReengagementFirstSession);
  const std::string champion =
      me.caches.PlayerCache->ReengagementData()->WelcomeBackCharacterData->ChampionID;
  // The character offered is one the player doesn't have yet, so the claim below adds a new card.
  EXPECT_FALSE(me.caches.PlayerInventoryCache->HasItem(champion));

  MetagameReengagementClient client(me.online.queue, me.caches.PlayerCache,
                                    MakeClaimer(me.caches, me.configs, me.configuration));
  ASSERT_TRUE(
      LoseAnswer<void>(me.online, "metagame.reengagementHandler.claimReengagementWelcomeBackReward", [&] {
        return client.ClaimWelcomeBackRewards();
      }).HasSucceeded());
  EXPECT_TRUE(me.caches.PlayerCache->ReengagementData()
                  ->WelcomeBackCharacterData->IsReengagementWelcomeBackCharacterClaimed);
  // Must run after the claim, as the card's entry is read without a check and the player didn't
  // own it before.
  const auto has = [&] {
    return std::tuple(me.caches.PlayerInventoryCache->GetPlayerItemInfo(champion)->CopiesOwned,
                      me.caches.PlayerCache->SoftCurrency(), me.caches.PlayerCache->HardCurrency());
  };
  const auto atOnce = has();
  me.Load();
  EXPECT_EQ(has(), atOnce);
  // Here a second claim is a failed task, while a compensation claimed twice only gives an empty
  // result.
  const auto again = client.ClaimWelcomeBackRewards();
  ASSERT_TRUE(Until([&] { return again.IsEnded(); }));
  EXPECT_TRUE(again.HasFailed());
}

// Wildcards above their cap turn into something else.
TEST_F(PlayerGiftsTest, ReturningPlayersWithAllCharactersGetWildcards) {
  const logging::Capture log;
  Me me(*backend);
  PackReward all;
  // With one copy of each character there is nobody left to offer, so the present has to be
  // wildcards.
  for (const ItemConfig* character : me.configs.ItemsConfig->GetAllItemsOfType(ItemType::CHARACTER))
    all.Items[character->Id] = 1;
  backend::Services& services = backend->GetServices();
  services.Change([&] { return backend::Wallet(*me.online.account).Grant(services, all); });
  EXPECT_EQ(me.CodeOf(me.LogIn()), "");
  const std::string wildcard(MetagameBoostersConfig::kWildcardCharacterId);
  // Coins and card copies are included because wildcards above the cap become something else, and
  // both sides must agree on what.
  const auto has = [&] {
    std::tuple owned(me.caches.PlayerCache->SoftCurrency(),
                     (*me.caches.PlayerBoosterInventoryCache)[wildcard].Quantity, 0);
    for (const auto& [id, card] : me.caches.PlayerInventoryCache->Inventory())
      std::get<2>(owned) += card->CopiesOwned;
    return owned;
  };
  MetagameReengagementClient client(me.online.queue, me.caches.PlayerCache,
                                    MakeClaimer(me.caches, me.configs, me.configuration));
  // Turns false on the first visit where fewer than 5 wildcards are added, which means that the
  // cap has cut the present. The limit of 40 visits, or 200 wildcards, ends the loop if that
  // doesn't happen, and the check after it then fails.
  bool areAllKept = true;
  for (int visit = 0; visit < 40 && areAllKept; ++visit) {
    services.clock.Move(14 * 86400);
    EXPECT_EQ(me.CodeOf(me.LogIn()), "");
    me.Load();
    const WelcomeBackCharacterData& present =
        *me.caches.PlayerCache->ReengagementData()->WelcomeBackCharacterData;
    // An empty id and no upgrade mean that no character is offered. The present is then described
    // by the wildcard's id and quantity alone.
    EXPECT_TRUE(foundation::IsEmptyUuid(present.ChampionID) && !present.IsChampionUpgrade);
    EXPECT_EQ(std::pair(present.WildcardId, present.WildcardQuantity), std::pair(wildcard, 5));
    const auto before = has();
    Wait(client.ClaimWelcomeBackRewards());
    const auto atOnce = has();
    areAllKept = std::get<1>(atOnce) == std::get<1>(before) + 5;
    me.Load();
    // Compared on each visit, so the one that reaches the cap is covered, too. It stops at the
    // first difference, because later visits would start from a wrong state.
    ASSERT_EQ(has(), atOnce) << visit;
  }
  EXPECT_FALSE(areAllKept) << "the cap wasn't reached";
}

TEST_F(PlayerGiftsTest, AProfileIsTheSameFromBothSides) {
  Me me(*backend), other(*backend);
  // Three wins and no defeats give the win ratio of 1 that is expected below.
  other.online.account->data.Set("numberOfWins", 3);
  other.Load();
  const auto titles = core::Make<MetagamePlayerTitlesCache>(me.online.queue);
  const auto profile = [&](Me& reader, const std::string& id, const ProfileMatch& match = {}) {
    MetagameProfileClient client(reader.online.queue,
                                 {.Player = reader.caches.PlayerCache,
                                  .Titles = titles,
                                  .Inventory = reader.caches.PlayerInventoryCache,
                                  .Boosters = reader.caches.PlayerBoosterInventoryCache,
                                  .Premium = reader.premium,
                                  .LeagueType = [] { return ""; },
                                  .Club = [] { return std::nullopt; }},
                                 reader.configs, reader.configuration);
    return Wait(client.GetPlayerProfile(id, match));
  };
  // Both readers share this cache, so it is filled with the titles of the player whose profile is
  // compared.
  titles->UpdateCache(other.online.account->data["inventory"]);
  const MetagamePlayerProfile own = profile(other, other.online.id), seen = profile(me, other.online.id);
  const auto facts = [](const MetagamePlayerProfile& player) {
    return std::tuple(player.Name, player.Trophies, player.TotalMatches(), player.WinRatio(),
                      player.EquippedTitle.LocalizationKey, player.ActiveDeck->ItemIds(), player.CreatedAt);
  };
  EXPECT_EQ(facts(seen), facts(own));
  EXPECT_EQ(seen.WinRatio(), 1);
  EXPECT_EQ(seen.EquippedTitle.LocalizationKey, "player_title_rookie");

  // Players whom the back end only simulates have profiles, too, because all lists contain them.
  const backend::Population& population = backend->GetServices().population;
  const auto neighbour = population.At(500);
  const MetagamePlayerProfile computed = profile(me, neighbour.id);
  EXPECT_EQ(std::tuple(computed.Name, computed.Trophies), std::tuple(neighbour.name, neighbour.trophies));
  EXPECT_EQ(computed.Club->Id, population.ClubSummaryAt(neighbour.club).Id);
  // The first card of the simulated deck is its character.
  EXPECT_EQ(computed.ActiveDeck->CharacterItemId(), population.DeckOf(neighbour)[0].id);

  // Bots play under the names of these players, whose profiles can be opened from the match.
  const auto member = [&](const std::string& id, const std::string& name, const std::string& champion) {
    return json::Object(
        {{"publicId", id},
         {"name", name},
         {"trophies", neighbour.trophies},
         {"items", json::Array({json::Object({{"id", champion}, {"level", 2}}),
                                json::Object({{"id", foundation::kEmptyUuid}, {"level", 0}})})}});
  };
  // Taken from a real deck, so the match names a character that exists in the configs.
  const std::string champion(own.ActiveDeck->CharacterItemId());
  me.online.account->data.Set(
      "matchHistory",
      json::Array({json::Object({{"matchId", "m"},
                                 {"createdAt", "2026-01-01T12:00:00Z"},
                                 {"winnerTeam", json::Array({member(me.online.id, "me", champion)})},
                                 {"loserTeam", json::Array({member(std::string(foundation::kEmptyUuid),
                                                                   neighbour.name, champion)})}})}));
  // The empty id says only that this is a bot, so the match has to tell which one: it is found by
  // the player whose history holds it, the match id and its date.
  const MetagamePlayerProfile machine =
      profile(me, std::string(foundation::kEmptyUuid), {me.online.id, "m", "2026-01-01T12:00:00Z"});
  // The record holds no club, so this one can only come from the simulated player of the same
  // name.
  EXPECT_EQ(std::tuple(machine.Name, machine.Trophies, machine.Club->Id),
            std::tuple(neighbour.name, neighbour.trophies, computed.Club->Id));
  // The level comes from the match, so the profile shows the deck that was played there.
  EXPECT_EQ((*machine.ActiveDeck)[ItemType::CHARACTER]->Level, 2);
}

}  // namespace
}  // namespace metagame
