#include "platform/popups/popup_service.h"

#include "backend/controls.h"
#include "backend/http/http_service.h"
#include "backend/platform/platform_services.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/http/http_client.h"

namespace platform {
namespace {

// The game's client sends requests to the real service.
struct PopupServiceTest : core::EngineTest {
  const std::filesystem::path data = core::Folders::Data(), folder = data / "popups" / "sale 1";
  const backend::Controls controls{data / "controls.json"};
  const backend::Clock clock{controls};
  const backend::HttpService service{"127.0.0.1", 0, [this](httplib::Server& server) {
                                       backend::AddPlatformServices(server, data, data, controls, clock);
                                     }};
  const std::string address = "http://127.0.0.1:" + std::to_string(service.Port());

  PopupsData Ask(const std::vector<std::string>& ids, const std::string& language = "en") const {
    return core::RunUntilEnded(ApiClient(address, "me", 4).GetPopupsById(ids, language));
  }
  std::string Load(const std::string& url) const {
    const http::Response response = core::RunUntilEnded(http::Send({.url = url}));
    return response.IsSuccess() ? response.body : std::to_string(response.status);
  }
};

TEST_F(PopupServiceTest, OperatorsWritePopupsAsFiles) {
  std::filesystem::create_directories(folder);
  core::ReplaceFile(
      folder / "popup.json",
      R"({"category":"CATEGORY_PERSONAL_OFFER","metadata":{"a":1},"endDate":"<next day>","tags":["sale"],
    "offers":[{"id":"gems","sku":"s","initialSupply":1,"supply":1}]})");
  core::ReplaceFile(folder / "en.html", "<img src='{{a b}}'>Hello");
  core::ReplaceFile(folder / "de.html", "Bis {{endDate}}");
  core::ReplaceFile(folder / "a b.png", "picture");
  core::ReplaceFile(folder / "unused.png", "");

  const std::vector<PopupData> popups = Ask({"none", "sale 1", "../popups/sale 1", "sale 1"}).Popups;
  ASSERT_EQ(popups.size(), 1u);
  const PopupData& popup = popups[0];
  EXPECT_EQ(popup.Id, "sale 1");
  EXPECT_EQ(popup.Category, PopupData::PersonalOffer);
  EXPECT_EQ(popup.Metadata, R"({"a":1})");
  EXPECT_EQ(popup.Offers.at(0).Id, "gems");
  ASSERT_EQ(popup.Images.size(), 1);
  EXPECT_EQ(popup.Images[0].ImageName, "resources/a b.png");
  EXPECT_EQ(popup.Images[0].ImageKey, "a b");
  EXPECT_EQ(Load(popup.Images[0].ImageUrl), "picture");
  EXPECT_EQ(Load(address + "/popups/sale%201/popup.json"), "404");
  EXPECT_EQ(Load(address + "/popups/..%2Fpopups%2Fsale%201/a%20b.png"), "404");

  EXPECT_EQ(core::RunUntilEnded(ApiClient(address, "me", 4).GetPopupIdsWithTags("en")).tags.at("sale").ids,
            std::vector<std::string>{"sale 1"});

  const std::string html = Ask({"sale 1"}, "de").Popups.at(0).Html;
  const auto end = core::DateTime::Parse(html.substr(html.find(' ') + 1));
  ASSERT_TRUE(html.starts_with("Bis ") && end);
  EXPECT_GT(*end, core::DateTime::Now());
  EXPECT_EQ(Ask({"sale 1"}, "fr").Popups.at(0).HashHtml, popup.HashHtml);
  core::ReplaceFile(folder / "a b.png", "another picture");
  EXPECT_NE(Ask({"sale 1"}).Popups.at(0).HashHtml, popup.HashHtml);
  core::ReplaceFile(folder / "popup.json", "{");
  EXPECT_EQ(Ask({"sale 1"}).Popups.size(), 1);  // the version before the mistake
}

}  // namespace
}  // namespace platform
