#include "ui/screens/shop/shop_impressions.h"

#include "engine/core/engine_test.h"

namespace ui {
namespace {

struct ShopImpressionsTest : core::EngineTest {
  std::string See(const char* goods) {
    return impressions.ImpressOnce(
        goods, [this, goods](const std::string& id) { reported.push_back(goods + ("/" + id)); });
  }

  std::vector<std::string> reported;
  ShopImpressions impressions;
};

TEST_F(ShopImpressionsTest, EachIsReportedOnceAVisitInAFrameOfItsOwn) {
  impressions.BeginVisit();
  const std::string gems = See("gems"), bag = See("bag");
  EXPECT_EQ(See("gems"), gems);
  EXPECT_TRUE(reported.empty());
  impressions.SendNext();
  EXPECT_EQ(reported, std::vector{"gems/" + gems});
  impressions.SendNext();
  impressions.SendNext();
  EXPECT_EQ(reported, (std::vector{"gems/" + gems, "bag/" + bag}));

  impressions.EndVisit();
  impressions.BeginVisit();
  EXPECT_NE(See("gems"), gems);
  See("bag");
  impressions.EndVisit();  // reports what is still waiting
  EXPECT_EQ(reported.size(), 4u);
}

}  // namespace
}  // namespace ui
