/*
 * Checks how ItemAssetRepository merges the program's own items with a remote collection, first on
 * small hand-made bundles and then on the content that ships with the game. Remote records are
 * laid over the built-in ones, and setting another collection takes the previous one away again.
 * The shipped content is compared with the offline configs and the English texts, so a card added
 * to one of them but not to the others shows up here.
 */
#include "assets/factories/item_asset_repository.h"

#include <gtest/gtest.h>

#include "assets/bundles/asset_bundle_wrapper.h"
#include "assets/bundles/bundle_sources.h"
#include "assets/characters/look.h"
#include "engine/core/folders.h"
#include "metagame/model/metagame_config_collection.h"

namespace assets {
namespace {

AssetBundleWrapper BundleOf(std::string_view records) { return {"bundle", json::Parse(records)}; }

// Joins the ids into one string, so that a single comparison covers both which items there are and
// their order.
std::string IdsOf(const auto& items) {
  std::string ids;
  for (const auto& item : items) ids += item->ItemId;
  return ids;
}

TEST(ItemAssetRepositoryTest, RemoteItemsComeAfterTheProgramsAndReplaceThoseOfAnEarlierLogin) {
  auto builtin = BundleOf(R"({"A": {"type": "StringsItemAsset", "_itemId": "a", "_order": 9},
                              "B": {"type": "BoostersAsset", "_boosterId": "b"},
                              "Wrong": {"type": "GripItemAsset", "_itemId": []}})");
  // The record called Wrong has a list where its id should be. Building the repository must get
  // past it and keep the others.
  ItemAssetRepository items(builtin);
  EXPECT_FALSE(items.HasItemAsset("c"));
  auto remote = BundleOf(R"({"E": {"type": "StringsItemAsset", "_itemId": "e"},
                             "D": {"type": "StringsItemAsset", "_itemId": "d", "_order": 2},
                             "C": {"type": "CharacterItemAsset", "_itemId": "c"},
                             "A": {"type": "StringsItemAsset", "_itemId": "a", "_itemNameKey": "new"}})");
  items.SetRemoteItemCollection(remote);
  // The program's own a comes first, although its order of 9 is higher than d's 2. Among the
  // remote items d precedes e, which gives no order, although e is written first.
  EXPECT_EQ(IdsOf(items.GetAll<StringsItemAsset>()), "ade");
  // The remote record replaces the content of a, but a keeps its place among the program's items.
  EXPECT_EQ(items.GetItemAssetById("a")->ItemNameKey, "new");
  EXPECT_TRUE(items.Is<CharacterItemAsset>("c"));
  EXPECT_FALSE(items.Is<CharacterItemAsset>("b"));

  auto next = BundleOf(R"({"F": {"type": "CharacterItemAsset", "_itemId": "f"}})");
  // The second collection replaces the first: c is gone, and a is back to its built-in record,
  // which has no name key.
  items.SetRemoteItemCollection(next);
  EXPECT_EQ(IdsOf(items.GetAll<CharacterItemAsset>()), "f");
  EXPECT_EQ(items.GetItemAssetById("a")->ItemNameKey, "");
  // An unknown id gives null, but a known id asked for as the wrong type throws, as b does here,
  // being a booster and not a racquet.
  EXPECT_EQ(items.GetAssetById<BoostersAsset>("none"), nullptr);
  EXPECT_THROW(items.GetAssetById<RacquetItemAsset>("b"), core::InvalidCast);
}

TEST(ItemAssetRepositoryTest, OnlyShardsOfSignatureMovesMustBeFetched) {
  // The values lie on both sides of the remote range: 100 and 126 are fetched, while 99 and 200
  // come with the program.
  for (const auto& [type, isRemote] :
       {std::pair(99, false), {100, true}, {126, true}, {200, false}, {9999, false}}) {
    BoostersAsset booster;
    booster.BoosterType = static_cast<match::BoosterType>(type);
    EXPECT_EQ(booster.PackingType() == ItemPackingType::Remote, isRemote) << type;
    EXPECT_EQ(booster.ItemAssetBundleName(),
              isRemote ? "signaturemovesassetbundle.unity3d" : "viewsassetbundle.unity3d");
  }
}

// Every card of the game can be shown: it has a name, a picture and, if characters wear it, a look.
TEST(ItemAssetRepositoryTest, ShippedItemsAreComplete) {
  const BundleSources sources(core::Folders::Content());
  // Each wrapper has its own allocation, so the references that load returns stay valid while the
  // vector grows. The vector is declared before the repository and so outlives it.
  std::vector<std::unique_ptr<AssetBundleWrapper>> bundles;
  const auto load = [&](std::string name) -> AssetBundleWrapper& {
    AssetBundleInfo info;
    info.Name = std::move(name);
    return *bundles.emplace_back(std::make_unique<AssetBundleWrapper>(info.Name, sources.Records(info)));
  };
  ItemAssetRepository items(load("viewsassetbundle.unity3d"));
  items.SetRemoteItemCollection(load("remoteitemsassetbundle.unity3d"));

  const auto configs = metagame::MetagameConfigCollection::Offline();
  for (const auto& [id, config] : configs.ItemsConfig->GetConfigs())
    EXPECT_TRUE(items.HasItemAsset(id)) << id;
  for (const auto& [id, config] : configs.BoostersConfig->GetAllBoosters())
    EXPECT_EQ(items.GetAssetById<BoostersAsset>(id)->BoosterType, config.Type) << id;
  // Gathers the keys of all English files, since an item's name may be in any one of them.
  std::set<std::string> texts;
  for (const auto& file : std::filesystem::directory_iterator(core::Folders::Content() / "texts/en")) {
    const json::Value document = json::ParseFile(file.path());
    for (const auto& [key, text] : document.Members()) texts.insert(key);
  }
  for (const auto& item : items.GetAll<IItemAsset>()) {
    EXPECT_FALSE(item->ItemSpriteAssetName.empty()) << item->ItemId;
    EXPECT_TRUE(texts.contains(item->ItemNameKey)) << item->ItemNameKey;
  }
  for (const auto& skin : items.GetAll<SkinAsset>()) {
    const bool isForAll = skin->Character.empty();  // a team's outfit, which all characters can wear
    EXPECT_TRUE(isForAll || items.Is<CharacterItemAsset>(skin->Character));
    // Opens the bundle that the outfit itself names, so a wrong bundle name fails here as well as
    // a wrong template name.
    EXPECT_TRUE(load(skin->ItemAssetBundleName()).LoadAsset<LookPart>(skin->SkinTemplateAssetName));
  }
}

}  // namespace
}  // namespace assets
