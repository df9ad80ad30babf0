#include "ui/screens/lineup/skin_selection.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/ui/input_field.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/animated_button.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/lineup/change_deck_name.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/online_screens.h"

namespace ui {
namespace {

struct OutfitsTest : HubTest {
  // Returns part of the inventory as the back end keeps it for the next start.
  json::Value Stored(const char* key) const {
    const json::Value answer = core::RunUntilEnded(
        services->ClientQueue->RequestAsync("metagame.playerHandler.getPlayer", json::Object()));
    return answer["player"]["inventory"][key];
  }
  const metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
};

TEST_F(OutfitsTest, WhatIsBoughtOrChosenIsWornAtTheNextStartToo) {
  const auto open = [&] {
    hub->PresentOnTop(CreateSkinSelectionViewController(
        services, std::make_shared<NullWalletViewController>(), inventory.ActiveDeck()));
    t.Step(1);
  };
  Show();
  const int32_t gems = services->Caches->PlayerCache->HardCurrency();
  const std::set<std::string> before = inventory.OwnedSkins();
  open();  // shows the first outfit that the player lacks
  t.Click("SkinSelectionView/Action");
  EXPECT_FALSE(t.Shown("SkinSelectionView")) << "a second touch would buy it again";
  t.Until([&] { return inventory.OwnedSkins().size() == before.size() + 1; }, 60);
  EXPECT_EQ(services->Caches->PlayerCache->HardCurrency(), gems - 250);
  t.Until([&] { return t.Shown("UnlockCeremonyView"); }, 60);
  EXPECT_EQ(Stored("skins").Size(), before.size() + 1);

  open();  // shows the last outfit, which the player lacks; the one before it was owned from the start
  t.Click("SkinSelectionView/Previous");
  t.Click("SkinSelectionView/Action");
  t.Step(1);
  EXPECT_EQ(inventory.ActiveDeck().Skin, *before.begin());
  EXPECT_NE(json::Write(Stored("decks")).find("\"skin\":\"" + *before.begin()), std::string::npos);
}

TEST_F(OutfitsTest, OnlyAnOutfitWithAPageHasAButtonToIt) {
  const auto open = [&](const char* outfit) {
    services->Wireframe->PresentViewController(CreateSkinPreviewViewController(
        services, std::make_shared<NullWalletViewController>(), outfit, true));
    t.Until([&] { return services->ItemAssets->IsSkinDownloaded(outfit); }, 60);
    t.Step(1);
  };
  open("7c1f6a10-52c8-4e0f-9b7d-0a6f3f1e2a02");
  EXPECT_FALSE(t.Shown("SkinSelectionView/Extra"));
  open("7c1f6a10-52c8-4e0f-9b7d-0a6f3f1e2a01");
  EXPECT_TRUE(t.Shown("SkinSelectionView/Extra"));
}

TEST(ChangeDeckNameTest, NamesAreLettersDigitsAndSingleSpaces) {
  const std::pair<const char*, const char*> cases[] = {{"Ace!!  Team 7", "Ace Team 7"},
                                                       {" ", ""},
                                                       {"   Ace", "Ace"},
                                                       {"abcdefghijklmnopqrst", "abcdefghijklm"},
                                                       {"Équipe Жё 😀٣", "Équipe Жё ٣"}};
  for (const auto& [typed, cleaned] : cases) EXPECT_EQ(ChangeDeckNameView::Clean(typed), cleaned);
}

struct ChangeDeckNameScreenTest : OnlineScreensTest {};

TEST_F(ChangeDeckNameScreenTest, ANameThatFailedCanBeSentAgain) {
  services->Wireframe->PresentViewController(
      CreateChangeDeckNameViewController(services, services->Caches->PlayerInventoryCache->ActiveDeck()));
  t.Step(1);
  t.Get<InputField>("ChangeDeckNameView/Field").SetValue("Clay");
  const auto& save = t.Get<AnimatedButton>("ChangeDeckNameView/Confirm");
  Refuse("itemHandler.changeCharacterDeckName");
  t.Click("ChangeDeckNameView/Confirm");
  EXPECT_FALSE(save.IsInteractable());
  EXPECT_TRUE(Until([&] { return save.IsInteractable(); }));

  online->lanes->PauseRequests();
  t.Click("ChangeDeckNameView/Confirm");
  EXPECT_FALSE(save.IsInteractable());
  online->lanes->ClearAllRequests();  // as after a new connection
  EXPECT_TRUE(save.IsInteractable());
}

}  // namespace
}  // namespace ui
