#include "platform/popups/popup_data.h"

#include "engine/core/fields.h"

namespace platform {
namespace {

TEST(PopupDataTest, IsReadAsTheServiceWritesIt) {
  const auto popup =
      json::Read<PopupData>(json::Parse(R"({"id":"welcome","category":"CATEGORY_PERSONAL_OFFER",
    "images":[{"key":"resources/panel.png","url":"http://a/panel.png","templateKey":"panel"}],"offers":[{"id":"o","sku":"s",
    "initialSupply":3,"supply":2}],"hashHtml":"1f","unknown":{}})"));
  EXPECT_EQ(popup.Category, PopupData::PersonalOffer);
  EXPECT_EQ(popup.Images.at(0).ImageName, "resources/panel.png");
  EXPECT_EQ(popup.Images.at(0).ImageKey, "panel");
  EXPECT_EQ(popup.Offers.at(0).Supply, 2);
  EXPECT_FALSE(popup.Image);
}

TEST(PopupDataTest, ShowsWithinItsDates) {
  const auto isActive = [](const char* start, const char* end) {
    return PopupData{.StartDate = start, .EndDate = end}.IsActive(*core::DateTime::FromDate(2026, 5, 1, 12));
  };
  EXPECT_TRUE(isActive("", "some day"));
  EXPECT_TRUE(isActive("2026-05-01T12:00:00Z", "2026-05-01T12:00:00Z"));
  EXPECT_TRUE(isActive("2026-05-01T13:30:00+02:00", ""));
  EXPECT_FALSE(isActive("2026-05-01T12:30:00Z", ""));
  EXPECT_FALSE(isActive("", "2026-05-01T11:59:59Z"));
}

}  // namespace
}  // namespace platform
