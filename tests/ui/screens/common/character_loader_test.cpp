#include "ui/screens/common/character_loader.h"

#include "assets/bundles/library_test.h"
#include "assets/factories/item_assets_factory.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

using CharacterLoaderTest = assets::LibraryTest;

TEST_F(CharacterLoaderTest, ThePopupClosesAfterAFailedDownload) {
  const auto services = SampleServices();
  const std::string zora =
      services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::CHARACTER)[0]->Id;
  Write("remoteitemsassetbundle/items", R"({"Zora": {"type": "CharacterItemAsset", "_packingType": "Remote",
      "_characterBundleName": "zoraassetbundle", "_itemId": ")" +
                                            zora + "\"}}");
  Write("zoraassetbundle/look", R"({"Zora": {"type": "LookPart"}})");
  Publish();
  const auto library = Start();
  services->AssetBundleLibrary = library;
  services->ItemAssets = core::Make<assets::ItemAssetsFactory>(library);
  Wait(services->ItemAssets->LoadRemoteItems());
  const auto screen = core::Make<GenericPopupViewController>();
  services->Wireframe->PresentViewController(screen);

  const auto file = Published("zoraassetbundle.unity3d");
  const std::string whole = *core::ReadFile(file);
  core::ReplaceFile(file, whole.substr(1));
  const logging::Capture log;
  const core::Task<bool> loading = LoadCharacters(screen.get(), services, {zora}, WhileDownloading::Wait);
  EXPECT_FALSE(Wait(loading));
  // If the download fails at once, no popup appears.
  EXPECT_TRUE(Until([&] { return !screen->Presenting(); }));

  core::ReplaceFile(file, whole);
  EXPECT_TRUE(Wait(LoadCharacters(screen.get(), services, {zora}, WhileDownloading::Cancel)));
  services->Wireframe->Destroy();
}

}  // namespace
}  // namespace ui
