#include "platform/popups/offer_supplies.h"

#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "foundation/security/crypto.h"

namespace platform {
namespace {

struct OfferSuppliesTest : core::EngineTest {
  const std::filesystem::path folder = core::Folders::Data() / "supplies";
  const OffersDataSynchronizer supplies{folder};
  ~OfferSuppliesTest() override { std::filesystem::remove_all(folder); }
};

TEST_F(OfferSuppliesTest, OutliveTheProgram) {
  EXPECT_FALSE(supplies.LoadSharedOfferDataResource("welcome"));
  supplies.SaveSharedOfferDataResource({"welcome", "s", 5, 4});
  supplies.SaveSharedOfferDataResource({"welcome", "s", 5, 3});
  EXPECT_EQ(OffersDataSynchronizer(folder).LoadSharedOfferDataResource("welcome"), 3);
  const auto file = core::ReadFile(folder / "offers" / "product_data" / "welcome.txt");
  EXPECT_EQ(foundation::FromBase64(*file),
            R"({"sku":"s","initial_supply":"5","supply":"3","told_supply":"3"})");
}

TEST_F(OfferSuppliesTest, WhatWasSoldHereStaysSold) {
  const auto takeOver = [this](int32_t initialSupply, int32_t supply) {
    supplies.UpdateFrom({"welcome", "s", initialSupply, supply});
    return supplies.LoadSharedOfferDataResource("welcome");
  };
  const auto sell = [this] {
    OfferData offer{"welcome", "s", 2, 2};
    supplies.Sell(offer);
  };
  EXPECT_EQ(takeOver(2, 2), 2);
  sell();
  EXPECT_EQ(takeOver(2, 2), 1);
  sell();
  EXPECT_EQ(takeOver(2, 2), 0);
  EXPECT_EQ(takeOver(2, 0), 0);  // the service knows of the sale
  EXPECT_EQ(takeOver(2, 1), 1);  // and sells the offer again
  sell();
  EXPECT_EQ(takeOver(3, 1), 1);  // the supply for everybody has grown

  core::ReplaceFile(folder / "offers" / "product_data" / "welcome.txt",  // as earlier versions wrote it
                    foundation::ToBase64(R"({"initial_supply":"3","supply":"0"})"));
  EXPECT_EQ(takeOver(3, 1), 0);
  EXPECT_EQ(takeOver(3, 1), 0);
  EXPECT_EQ(takeOver(3, 2), 2);
}

TEST_F(OfferSuppliesTest, DamagedOrForeignFilesSayNothing) {
  supplies.SaveSharedOfferDataResource({"a", "", 1, 1});
  for (const char* content : {"", "%", "W10=", "eyJzdXBwbHkiOiJ4In0="}) {  // the last two: [], {"supply":"x"}
    core::ReplaceFile(folder / "offers" / "product_data" / "a.txt", content);
    EXPECT_FALSE(supplies.LoadSharedOfferDataResource("a")) << content;
  }
  supplies.SaveSharedOfferDataResource({"../../outside", "", 1, 1});
  EXPECT_FALSE(std::filesystem::exists(folder / "outside.txt"));
}

}  // namespace
}  // namespace platform
