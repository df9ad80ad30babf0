/*
 * Takes RemoteCharacterLoader through a background download whose first round fails. The character
 * records arrive with the remote items, and from them the loader works out which bundles to fetch.
 * The bundle is damaged until the failures are in, then restored, and the loader must finish
 * without being started again, raising its ready event once.
 */
#include "assets/factories/remote_character_loader.h"

#include "assets/bundles/library_test.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/core/frame.h"
#include "metagame/model/metagame_config_collection.h"

namespace assets {
namespace {

TEST_F(LibraryTest, CharactersComeUnseenAlsoWhenTheFirstTryFails) {
  const auto configs = metagame::MetagameConfigCollection::Offline();
  const auto& characters = configs.ItemsConfig->GetAllItemsOfType(metagame::ItemType::CHARACTER);
  // Real ids are needed, because the loader is also given the config of the game's items.
  const std::string zora = characters[0]->Id, mina = characters[1]->Id;
  const auto record = [](const std::string& id, std::string_view packing) {
    return R"({"type": "CharacterItemAsset", "_characterBundleName": "zoraassetbundle", "_packingType": ")" +
           std::string(packing) + R"(", "_itemId": ")" + id + "\"}";
  };
  Write("remoteitemsassetbundle/items", "{\"Zora\": " + record(zora, "Remote") +
                                            ", \"Mina\": " + record(mina, "BuiltIn") +
                                            ", \"Nobody\": " + record("nobody", "Remote") + "}");
  Write("zoraassetbundle/look", R"({"Zora": {"type": "LookPart"}})");
  Publish();
  const auto library = Start();
  ItemAssetsFactory items(library);
  Wait(items.LoadRemoteItems());
  RemoteCharacterLoader loader(library, items, *configs.ItemsConfig);
  int ready = 0;
  const core::Connection counting = loader.AllRemoteCharactersReady.Add([&] { ++ready; });
  // All the records name the same bundle, and zora is asked for twice, yet the bundle is listed
  // once, with the ending .unity3d added.
  EXPECT_EQ(loader.BundleNamesForCharacters(std::array{zora, mina, zora, std::string("nobody")}),
            Names{"zoraassetbundle.unity3d"});

  const auto file = Published("zoraassetbundle.unity3d");
  const std::string whole = *core::ReadFile(file);
  core::ReplaceFile(file, whole.substr(1));
  loader.StartBackgroundDownload();
  // Starting again while the first download runs must not lead to a second ready event.
  loader.StartBackgroundDownload();
  // The file may only be restored once the first round has failed, or the later try wouldn't be
  // tested.
  EXPECT_TRUE(Until([&] { return failures.size() == 4; }));
  core::ReplaceFile(file, whole);
  // Lets 31 seconds of frames pass, after which the loader tries again by itself.
  core::Frame::Step(1, 31);
  EXPECT_TRUE(Until([&] { return ready == 1; }));
  EXPECT_TRUE(loader.AreCharactersLoaded(std::array{zora}));
  EXPECT_EQ(ready, 1);
}

}  // namespace
}  // namespace assets
