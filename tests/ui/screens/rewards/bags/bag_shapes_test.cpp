#include "ui/screens/rewards/bags/bag_shapes.h"

#include <gtest/gtest.h>

#include "engine/core/folders.h"
#include "engine/core/json.h"

namespace ui::bags {
namespace {

TEST(BagShapes, EachKindHasItsOwnShapeAndPicture) {
  const auto sizeOf = [](std::string_view picture) { return MakeBag(picture).body.Take("").vertices.size(); };
  const size_t usual = sizeOf("silver_bag");
  EXPECT_EQ(sizeOf("red_bag"), usual);  // unknown names (earlier back ends, operators) get the usual shape
  const auto content = core::Folders::Content();
  const json::Value records = json::ParseFile(content / "bundles/viewsassetbundle/bags.json");
  for (const auto& [name, record] : records.Members()) {
    if (record.At("type").Text() != "MetagameBagAssets") continue;
    const std::string picture = record.At("bagSpriteAddress").Text();
    EXPECT_TRUE(std::filesystem::exists(content / "pictures" / (picture + ".png"))) << name;
    EXPECT_EQ(sizeOf(picture) == usual, picture == "silver_bag") << name << " looks like the silver bag";
  }
}

}  // namespace
}  // namespace ui::bags
