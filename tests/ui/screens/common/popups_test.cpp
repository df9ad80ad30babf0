#include <gtest/gtest.h>

#include "analytics/rudara_analytics.h"
#include "assets/bundles/asset_bundle_wrapper.h"
#include "engine/core/engine_test.h"
#include "engine/core/error.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "engine/device/address_opener.h"
#include "engine/ui/driver.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/common/guide_popup.h"
#include "ui/screens/common/info_popup.h"
#include "ui/screens/common/start_up_popups.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

struct PopupsTest : core::EngineTest {
  PopupsTest() {
    art::ProvideIcons();
    Localization::SetPreferredLanguageAsync("en").Forget();
  }
  ~PopupsTest() override {
    services->Wireframe->Destroy();
    Localization::Reset();
  }
  void Present(const ViewController::Pointer& popup) {
    services->Wireframe->PresentViewController(popup);
    t.Step(0.5);
  }
  Driver t;
  const std::shared_ptr<ClientServices> services = SampleServices();
};

TEST_F(PopupsTest, EveryRecordHasItsTexts) {
  const json::Value records = json::ParseFile(core::Folders::Content() / "resources/Popups.json");
  for (const auto& [name, record] : records.Members()) {
    SCOPED_TRACE(name);
    const bool hasButton = record.Find("Button");
    if (hasButton)
      Present(CreateSingleActionPopupViewController(name, nullptr));
    else
      Present(CreateBasicInfoPopupViewController(name, {5000}));
    EXPECT_EQ(t.Read(name + "/Title").find('_'), std::string::npos);
    t.Click(name + "/Close");
    t.Step(0.5);
  }
}

TEST_F(PopupsTest, AnActionRunsOnceThePopupHasGone) {
  int ran = 0;
  Present(CreateSingleActionPopupViewController("FreeGameDayPopupView", [&] {
    ++ran;
    EXPECT_FALSE(t.Shown("FreeGameDayPopupView/Title"));
  }));
  t.Click("Action");
  t.Until([&] { return ran == 1; });
  Present(CreateSingleActionPopupViewController("FreeGameDayPopupView", [&] { ++ran; }));
  t.Click("Close");
  t.Step(1);
  EXPECT_EQ(ran, 1);
  EXPECT_THROW(CreateSingleActionPopupViewController("GrandTourInfoPopup", nullptr), core::Argument);
}

TEST_F(PopupsTest, OperatorsPopupsComeFromTheirBundle) {
  assets::AssetBundleWrapper bundle("newsassetbundle", json::Parse(R"({
    "NewCourtPopup": {"type": "PopupRecord", "Title": "A new court", "Text": ["Play there today!"]},
    "Shop": {"type": "PopupRecord", "Title": "Sale", "Button": "Buy"}})"));
  // The second popup is the game's own.
  for (const std::string name : {"NewCourtPopup", "WildcardsInfoPopup"}) {
    Present(CreateNoActionPopupViewController(name, bundle));
    EXPECT_EQ(t.Read(name + "/Title"), name == "NewCourtPopup" ? "A new court" : "Wildcards");
    t.Click(name + "/Close");
    t.Step(0.5);
  }
  for (const char* refused : {"Nobody", "Shop"})
    EXPECT_THROW(CreateNoActionPopupViewController(refused, bundle), core::Argument) << refused;
}

TEST_F(PopupsTest, ADemandedUpdateCannotBeSkipped) {
  struct Opener : device::IAddressOpener {
    bool Open(const std::string& address) override {
      opened.push_back(address);
      return true;
    }
    std::vector<std::string> opened;
  };
  const auto opener = std::make_shared<Opener>();
  const auto popup = core::Make<UpdateVersionPopupViewController>(UpdateVersionPopupViewController::Options{
      .Analytics = std::make_shared<analytics::RudaraAnalytics>(), .AddressOpener = opener});
  Present(popup);
  popup->OnApplicationBackKeyPressed();
  t.Step(0.5);
  EXPECT_FALSE(t.Shown("GenericPopupView/Close"));
  t.Click("GenericPopupView/Button1");
  t.Until([&] { return !opener->opened.empty(); });
  EXPECT_TRUE(opener->opened[0].starts_with("https://")) << opener->opened[0];
}

TEST_F(PopupsTest, GuidesTurnTheirPagesAndEndOnTheLast) {
  Present(CreateSwitchAccountStepsPopupViewController(std::make_shared<analytics::RudaraAnalytics>()));
  const std::string first = t.Read("SwitchAccountStepsPopupView/Page");
  t.Click("Next");
  EXPECT_NE(t.Read("SwitchAccountStepsPopupView/Page"), first);
  t.Click("Previous");
  EXPECT_EQ(t.Read("SwitchAccountStepsPopupView/Page"), first);
  EXPECT_FALSE(t.Shown("Finish"));
  t.Click("Next");
  t.Click("Next");
  EXPECT_FALSE(t.Shown("Next"));
  t.Click("Finish");
  t.Until([&] { return !t.Shown("SwitchAccountStepsPopupView/Title"); });
}

}  // namespace
}  // namespace ui
