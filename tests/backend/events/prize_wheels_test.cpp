#include "backend/events/prize_wheels.h"

#include "backend/refusal.h"
#include "backend/shop/store.h"
#include "backend/wallet.h"
#include "engine/core/engine_test.h"
#include "engine/core/folders.h"

namespace backend {
namespace {

struct PrizeWheelsTest : core::EngineTest {
  PrizeWheelsTest() { services.random.Seed(5); }

  json::Value Wheel(Player& of, int index) {
    return PrizeWheels(services, of).Answer().At("grouped_wheels")[0].At("wheels")[index];
  }
  json::Value Spin(const char* wheel, const std::string& ticket) {
    return PrizeWheels(services, player).Spin("daily", wheel, ticket);
  }
  int64_t Balance(const char* currency) const { return Wallet::BalanceOf(player, currency); }
  void Order(const char* transaction, const char* sku) {
    const metagame::WheelTicketOrder spin{"daily-premium", "7ad0bd4c-9b6f-4a3f-8d0e-2d1f6a1c9b11", "trace"};
    services.Change([&] {
      Purchase(services, *services.players.Find(player.id))
          .ClaimOrder({transaction, sku, "", spin.ToPackType()});
      return 0;
    });
  }

  Services services{core::Folders::Data(), core::Folders::Content() / "metagame", ""};
  Player& player = *services.Change([&] { return &services.players.Create().player; });
};

TEST_F(PrizeWheelsTest, AFreeSpinIsWorthWhatItWasPlannedToBe) {
  const int64_t coins = Balance("softCurrency"), gems = Balance("hardCurrency");
  constexpr int spins = 2000;
  for (int i = 0; i < spins; ++i) {
    Spin("daily-free", Wheel(player, 0).At("tickets")[0].Text());
    services.clock.Move(86'400);
  }
  const double coinsPerGem = services.documents.Content("store")["goldPerGem"]["Tour1"].Real();
  constexpr double coinsPerSilverBag = 60;
  const double worth = double(Balance("softCurrency") - coins) +
                       double(Balance("hardCurrency") - gems) * coinsPerGem +
                       double(player.data["chests"]["pendingChests"].Size()) * coinsPerSilverBag;
  EXPECT_NEAR(worth / spins, 51, 4);
}

TEST_F(PrizeWheelsTest, OneFreeSpinADayAndOnlyWithOnesOwnTicket) {
  Player& other = services.players.Create().player;
  const std::string strange = Wheel(other, 0).At("tickets")[0].Text();
  const std::string ticket = Wheel(player, 0).At("tickets")[0].Text();
  const auto refuses = [&](const char* wheel, const std::string& with) {
    const json::Value before = player.data;
    EXPECT_THROW(Spin(wheel, with), Refusal) << wheel;
    EXPECT_EQ(player.data, before);
  };
  refuses("daily-free", strange);
  refuses("daily-premium", ticket);
  const json::Value spin = Spin("daily-free", ticket);
  const json::Value wheel = spin.At("updatedGroupedWheel").At("Wheels")[0];
  EXPECT_EQ(wheel.At("Tickets").Size(), 0u);
  EXPECT_EQ(spin.At("rewardedWedge"), wheel.At("Wedges")[spin.At("drawnIndex").Int()]);
  refuses("daily-free", ticket);
  EXPECT_EQ(Wheel(player, 0).At("tickets").Size(), 0u);

  services.clock.Move(86'400);
  const std::string next = Wheel(player, 0).At("tickets")[0].Text();
  PrizeWheels(services, player).DiscardFreeTicket("daily-free", next);
  EXPECT_EQ(Wheel(player, 0).At("tickets").Size(), 0u);
  refuses("daily-free", next);
}

TEST_F(PrizeWheelsTest, APremiumSpinIsPaidForOnceAndWaits) {
  constexpr const char* sku = "com.orvaneworks.courtfall.wheel";
  EXPECT_THROW(Order("1", "com.orvaneworks.courtfall.gems80"), Refusal);
  Order("1", sku);
  EXPECT_THROW(Order("1", sku), Refusal);
  const json::Value tickets = Wheel(player, 1).At("tickets");
  ASSERT_EQ(tickets.Size(), 1u);
  const int64_t gems = Balance("hardCurrency"), coins = Balance("softCurrency");
  Spin("daily-premium", tickets[0].Text());
  EXPECT_TRUE(Balance("hardCurrency") > gems || Balance("softCurrency") > coins ||
              player.data["chests"]["pendingChests"].Size() == 1);
  EXPECT_EQ(Wheel(player, 1).At("tickets").Size(), 0u);
}

}  // namespace
}  // namespace backend
