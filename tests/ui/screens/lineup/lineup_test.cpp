#include "ui/screens/lineup/lineup.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/ui/text.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/wildcard_cap_reconciler.h"
#include "metagame/metagame_item_client.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/character_trophy_cache.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/tooltip_view.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/champions.h"
#include "ui/screens/lineup/character_deck.h"
#include "ui/screens/lineup/deck_recommendation_popup.h"
#include "ui/screens/lineup/equip_champion.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/screen_reports.h"

namespace ui {
namespace {

using metagame::Deck;
using metagame::ItemConfig;
using metagame::ItemType;

struct LineupTest : HubTest {
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  const std::string carla = "53172691-7421-4652-81ea-b91be4bd8fe5",
                    bruno = "769722e0-5795-4a8e-8ae3-0ef6a259a185";

  void ShowLineup() {
    player.SetSeen(metagame::MetagamePlayerCache::Seen::CapLevelPopup);
    Show();
    ui::ShowLineup(*hub);
    t.Step(1);
  }
  // Returns the active deck as a restart would load it.
  json::Value StoredDeck() {
    const auto asking =
        services->ClientQueue->RequestAsync("metagame.itemHandler.getInventory", json::Object());
    core::RunUntilEnded(asking);
    for (const json::Value& deck : asking.Get()["inventory"]["decks"].Items())
      if (deck["equipped"] == json::Value(true)) return deck;
    return {};
  }
};

TEST_F(LineupTest, ACardIsChosenAndPlayedWith) {
  ShowLineup();
  const std::string before = inventory.ActiveDeck()[ItemType::RACKET]->ItemId;
  const auto isOther = [&](const ItemConfig* item) {
    return item->Id != before && inventory.GetPlayerItemInfo(item->Id);
  };
  const std::string chosen = (*std::ranges::find_if(items.GetAllItemsOfType(ItemType::RACKET), isOther))->Id;
  t.Click("LineupView/RACKET");
  t.Until([&] { return t.Shown("EquipCardView"); });
  EXPECT_FALSE(t.Shown("LineupView"));
  t.Step(1);
  t.Click("EquipCardView/" + chosen);
  t.Step();
  t.Click("UpgradeCardView/Equip");
  t.Until([&] { return !t.Shown("UpgradeCardView"); });
  EXPECT_EQ(inventory.ActiveDeck()[ItemType::RACKET]->ItemId, chosen);
  t.Click("EquipCardView/Back");
  t.Until([&] { return t.Shown("LineupView"); });
  EXPECT_EQ(StoredDeck()["racquet"], json::Value(chosen));
}

TEST_F(LineupTest, NothingLiesOverWhatAStatMeans) {
  ShowLineup();
  // Above this are the back button and the wallet.
  const float head = t.Find("DeckStatsView").WorldRect().YMax();
  for (int row = 0; row < 6; ++row) {
    t.Click("DeckStatsView/stat[" + std::to_string(row) + "]");
    t.Step(0.3);
    EXPECT_LT(t.Get<TooltipView>("DeckStatsView/Tooltip").Bubble().WorldRect().YMax(), head) << row;
    t.Get<TooltipView>("DeckStatsView/Tooltip").Hide();
    t.Until([&] { return !t.Shown("DeckStatsView/Tooltip"); });
  }
}

TEST_F(LineupTest, AChampionsPageShowsTheChampionOnLowScreensToo) {
  ShowLineup();
  t.Click("LineupView/CHARACTER");
  t.Until([&] { return t.Shown("CharacterDeckView"); });
  for (const auto& [width, height] : {std::pair(1125, 2436), {540, 960}, {768, 1024}}) {
    render::Screen::SetResolution(width, height);
    t.Step(1);
    EXPECT_GT(t.Find("CharacterDeckView/Portrait[0]").Size().y, 600) << height;
  }
}

TEST_F(LineupTest, ChampionsAreUpgradedAndChosenOnTheirPages) {
  ShowLineup();
  const auto openPage = [&] {
    t.Click("LineupView/CHARACTER");
    t.Until([&] { return t.Shown("CharacterDeckView"); });
    EXPECT_FALSE(t.Shown("LineupView"));
  };
  openPage();
  const int32_t level = inventory.GetPlayerItemInfo(carla)->Level;
  ASSERT_TRUE(inventory.IsUpgradeAvailable(carla));
  t.Click("CharacterDeckView/Upgrade");
  t.Until([&] { return t.Shown("UpgradeItemView"); });
  EXPECT_EQ(inventory.GetPlayerItemInfo(carla)->Level, level + 1);
  while (t.Shown("UpgradeItemView")) {
    t.Click("UpgradeItemView/Background");
    t.Step(0.5);
  }
  EXPECT_EQ(t.Read("CharacterDeckView/Level"),
            "Lv " + std::to_string(items.GetItemConfig(carla).GetDisplayLevel(level + 1)));

  hub->Show(MainHubTab::MainMenu);
  hub->DismissPresentedViewController(/*forceDestroy=*/true);
  ui::ShowLineup(*hub, bruno);
  t.Step(1);
  openPage();
  t.Click("CharacterDeckView/Move");
  t.Until([&] { return t.Shown("SignatureMoveShardsProgressView"); });
  t.Step(1);
  t.Click("SignatureMoveShardsProgressView/Back");
  t.Step(1);
  const ScreenReports reports(*services);
  t.Click("CharacterDeckView/Select");
  EXPECT_EQ(reports.Of("EquippedNewCard", {"EquippedCardName"}), bruno + ", ");
  EXPECT_EQ(inventory.ActiveDeck().CharacterItemId(), bruno);
  t.Click("CharacterDeckView/Back");
  t.Until([&] { return t.Shown("LineupView"); });
  EXPECT_EQ(StoredDeck()["character"], json::Value(bruno));
}

TEST_F(LineupTest, OfSeveralChampionsTheOneInTheMiddleIsChosen) {
  Show();
  std::vector<metagame::CharacterItemState> champions;
  for (const auto& [id, champion] : inventory.BuildCharacterItemStateMap(inventory.ActiveDeck()))
    if (id == carla || id == bruno || champions.size() == 2) champions.push_back(champion);
  ASSERT_EQ(champions.size(), 3);
  champions.back().AvailabilityStatus = metagame::CharacterItemState::Availability::Blocked;
  services->Wireframe->PresentViewController(
      CreateCharacterDeckViewController(services, std::make_shared<NullWalletViewController>(), champions));
  t.Step(1);
  EXPECT_FALSE(t.Shown("CharacterDeckView/Compare"));  // this champion plays already
  t.Click("CharacterDeckView/Champion2");
  t.Until([&] { return t.Shown("CharacterDeckView/Compare"); });
  t.Click("CharacterDeckView/Champion[1]/Select");
  EXPECT_EQ(inventory.ActiveDeck().CharacterItemId(), bruno);
  t.Click("CharacterDeckView/Champion3");
  t.Until([&] { return t.Shown("CharacterDeckView/Champion[2]/Locked"); });
}

struct TwoFormsTest : LineupTest {
  TwoFormsTest() {
    ChangeItems([&](json::Value& items) {
      json::Value form = items[bruno], metagame = form["metagame"];
      metagame.Set("linkedTo", carla);
      form.Set("metagame", metagame);
      items.Set(bruno, form);
    });
  }
};

TEST_F(TwoFormsTest, TheFormOnDisplayStaysWhenTheListOfCardsCloses) {
  ShowLineup();
  EXPECT_EQ(t.Read("LineupView/NamePlate"), "Carla");
  t.Click("LineupView/FormToggle/Secondary");
  EXPECT_EQ(t.Read("LineupView/NamePlate"), "Bruno");
  t.Click("LineupView/RACKET");
  t.Until([&] { return t.Shown("EquipCardView"); });
  t.Step(1);
  t.Click("EquipCardView/Back");
  t.Until([&] { return t.Shown("LineupView"); });
  EXPECT_EQ(t.Read("LineupView/NamePlate"), "Bruno");
}

TEST_F(TwoFormsTest, ChangingToTheOtherFormIsntReportedAsANewCard) {
  ShowLineup();
  t.Click("LineupView/CHARACTER");
  t.Until([&] { return t.Shown("CharacterDeckView"); });
  t.Step(1);
  t.Click("CharacterDeckView/FormToggle/Secondary");
  const ScreenReports reports(*services);
  t.Click("CharacterDeckView/Select");
  EXPECT_EQ(inventory.ActiveDeck().CharacterItemId(), bruno);
  EXPECT_EQ(reports.Of("EquippedNewCard", {"EquippedCardName"}), "");
}

TEST_F(TwoFormsTest, TheFormThatPlaysShowsTheLineupInUse) {
  ShowLineup();
  t.Click("LineupView/FormToggle/Secondary");
  t.Click("LineupView/Deck2");
  t.Click("LineupView/FormToggle/Primary");
  EXPECT_EQ(inventory.GetEquippedDeckTabIndex(), 0);
  t.Click("LineupView/Deck2");  // would do nothing if this lineup was on show
  EXPECT_EQ(inventory.GetEquippedDeckTabIndex(), 1);
}

TEST_F(LineupTest, CardsOfAWildcardGoIntoTheLineupOnShow) {
  player.SetSeen(metagame::MetagamePlayerCache::Seen::CapLevelPopup);
  Show();
  AwaitFreshInventory();
  const std::string wildcard(metagame::MetagameBoostersConfig::kWildcardCommonId);
  services->Caches->PlayerBoosterInventoryCache->SetBoosterAmount(wildcard, 1);
  ui::ShowLineup(*hub, bruno);
  t.Step(1);
  const Deck& shown = *inventory.GetSelectedDeckAndTabIndex(bruno).first;
  const std::string before = inventory.ActiveDeck()[ItemType::RACKET]->ItemId;
  const auto isOther = [&](const ItemConfig* item) {
    return item->MetagameInfo.Rarity == metagame::ItemRarity::COMMON && !item->IsStarterItem() &&
           item->Id != before && item->Id != shown[ItemType::RACKET]->ItemId && inventory.HasItem(item->Id);
  };
  const std::string chosen = (*std::ranges::find_if(items.GetAllItemsOfType(ItemType::RACKET), isOther))->Id;
  t.Click("LineupView/Booster");
  t.Until([&] { return t.Shown("EquipConsumableView"); });
  t.Step(1);
  t.Click("EquipConsumableView/" + wildcard);
  t.Click("WildcardDetailPopupView/Use");
  t.Until([&] { return t.Shown("EquipCardView"); });
  t.Step(1);
  t.Click("EquipCardView/" + chosen);
  t.Step();
  t.Click("UpgradeCardView/Equip");
  EXPECT_EQ(shown[ItemType::RACKET]->ItemId, chosen);
  EXPECT_EQ(inventory.ActiveDeck()[ItemType::RACKET]->ItemId, before);
}

TEST_F(LineupTest, AllChampionsLeadToTheirLineupsAndBack) {
  player.SetSeen(metagame::MetagamePlayerCache::Seen::CapLevelPopup);
  Show();
  EXPECT_TRUE(t.Shown("TabBar/Champions/Badge"));  // the player has cards that can be upgraded
  hub->Show(MainHubTab::Champions);
  t.Step(1);
  EXPECT_TRUE(t.Shown("TabBar"));
  t.Click("EquipChampionView/" + bruno);
  t.Until([&] { return t.Shown("LineupView"); });
  EXPECT_FALSE(t.Shown("EquipChampionView"));
  EXPECT_FALSE(t.Shown("TabBar"));
  EXPECT_EQ(inventory.ActiveDeck().CharacterItemId(), carla);
  t.Click("ChampionsView/Back");
  t.Until([&] { return t.Shown("EquipChampionView"); });

  const auto isLocked = [&](const ItemConfig* champion) {
    return !inventory.GetPlayerItemInfo(champion->Id);
  };
  t.Click("EquipChampionView/" +
          (*std::ranges::find_if(items.GetAllItemsOfType(ItemType::CHARACTER), isLocked))->Id);
  t.Step(0.5);
  EXPECT_TRUE(t.Shown("EquipChampionView"));
}

TEST_F(LineupTest, AChampionWhoseArtHasYetToComeStandsAmongTheOthers) {
  const std::string newcomer = "0b0f8a52-8d43-4f6e-9a0c-5b2f6a1c7d10";
  ChangeItems([&](json::Value& cards) { cards.Set(newcomer, cards[bruno]); });
  const logging::Capture log;
  Show();
  hub->Show(MainHubTab::Champions);
  t.Step(1);
  EXPECT_TRUE(t.Shown("EquipChampionView/" + newcomer));
}

struct WildcardGuideTest : LineupTest {
  // Shows the wildcard and accepts to be guided to the card.
  void Start(std::string_view wildcard, int32_t rarity) {
    player.SetSeen(metagame::MetagamePlayerCache::Seen::CapLevelPopup);
    player.SetSeen(metagame::MetagamePlayerCache::Seen::LineupLevelCapTutorial);
    Show();
    const std::string id(wildcard);
    boosters.PendingWildcardCapNudges = {{.BoosterId = id, .Rarity = rarity, .Cap = 100, .WalletAfter = 100}};
    boosters.SetBoosterAmount(id, 100);
    hub->Show(MainHubTab::Champions);
    Pass(1);
    EXPECT_TRUE(t.Shown("EquipChampionView"));
    const bool isForChampion = wildcard == metagame::MetagameBoostersConfig::kWildcardCharacterId;
    EXPECT_EQ(t.Shown("UseWildcardsPopupView"), isForChampion) << "cards are suggested beside a lineup";
    if (!isForChampion) {
      ui::ShowLineup(*hub);
      Pass(1);
    }
    EXPECT_EQ(reports.Of("PopUpShown", {"popup_name", "trigger"}), "WildcardCapNudge None, ");
    EXPECT_EQ(reports.Of("WildcardCapNudgeShown", {"Origin"}), isForChampion ? "champions, " : "lineup, ");
    EXPECT_EQ(reports.Of("WildcardCapNudgeShown", {"RunId"}).find('-'), std::string::npos);
    t.Click("UseWildcardsPopupView/Use");
    Pass(3);
  }
  static void Pass(double seconds) { core::Frame::Step(1.0 / 60, int(seconds * 60)); }

  const ScreenReports reports{*services};
  metagame::PlayerBoosterInventoryCache& boosters = *services->Caches->PlayerBoosterInventoryCache;
};

using Boosters = metagame::MetagameBoostersConfig;

TEST_F(WildcardGuideTest, LeadsToTheCardThatNeedsThem) {
  const std::string card =
      metagame::WildcardCapNudgeEvaluator(inventory, boosters, items, *services->Configuration)
          .TryFindEligibleCard(metagame::ItemRarity::COMMON, &inventory.ActiveDeck())
          ->Id;
  Start(Boosters::kWildcardCommonId, 0);
  EXPECT_ANY_THROW(t.Click("EquipCardView/Back"));  // everything else is blocked
  CreateItemClient(services.get())
      ->DismissPurchaseWithGemsBadge(card)
      .Forget();  // otherwise the card would open its gem offer first
  t.Click("EquipCardView/" + card);
  Pass(2);
  t.Click("UpgradeCardView/WildcardButtonView");
  Pass(2);
  EXPECT_TRUE(t.Shown("CoachDialog"));
  t.Click("UpgradeCardView/Wildcards/Use");
  Pass(1);
  EXPECT_FALSE(t.Shown("TutorialOverlayView"));
  EXPECT_FALSE(UseWildcardsTutorial::HasToShowTutorial(services.get()));
}

TEST_F(WildcardGuideTest, LeadsToTheChampionWhoNeedsThem) {
  Start(Boosters::kWildcardCharacterId, 3);
  ASSERT_TRUE(t.Shown("CharacterDeckView"));
  if (!t.Shown("BuyCardsToolTipView")) t.Click("CharacterDeckView/WildcardButtonView");
  Pass(2);
  t.Click("CharacterDeckView/Wildcards/Use");
  Pass(1);
  EXPECT_FALSE(UseWildcardsTutorial::HasToShowTutorial(services.get()));
}

TEST_F(WildcardGuideTest, ALineupMaySuggestAnotherChampion) {
  const std::string id(Boosters::kWildcardCharacterId);
  boosters.PendingWildcardCapNudges = {{.BoosterId = id, .Rarity = 3, .Cap = 100, .WalletAfter = 100}};
  boosters.SetBoosterAmount(id, 100);
  const metagame::WildcardCapNudgeEvaluator evaluator(inventory, boosters, items, *services->Configuration);
  const auto& champions = items.GetAllItemsOfType(ItemType::CHARACTER);
  const auto other = std::ranges::find_if(champions, [&](const ItemConfig* champion) {
    return inventory.HasItem(champion->Id) &&
           evaluator.TryFindChampionNudge(champion->Id)->ItemId != champion->Id;
  });
  ASSERT_NE(other, champions.end());
  player.SetSeen(metagame::MetagamePlayerCache::Seen::CapLevelPopup);
  player.SetSeen(metagame::MetagamePlayerCache::Seen::LineupLevelCapTutorial);
  Show();
  ui::ShowLineup(*hub, (*other)->Id);
  Pass(1);
  EXPECT_EQ(reports.Of("WildcardCapNudgeShown", {"Origin"}), "champions, ");
}

TEST_F(WildcardGuideTest, GivesUpWhenThePlayerClosesTheChampionsPage) {
  Start(Boosters::kWildcardCharacterId, 3);
  ASSERT_TRUE(t.Shown("CharacterDeckView"));
  hub->OnApplicationBackKeyPressed();
  Pass(2);
  EXPECT_FALSE(t.Shown("CharacterDeckView") || t.Shown("TutorialOverlayView"));
}

TEST_F(WildcardGuideTest, GivesUpWhenThePlayerGoesAnotherWayTwice) {
  Start(Boosters::kWildcardCommonId, 0);
  ASSERT_TRUE(t.Shown("EquipCardView"));
  for (const bool isFirst : {true, false}) {
    hub->OnApplicationBackKeyPressed();
    Pass(2);
    EXPECT_EQ(t.Shown("EquipCardView"), isFirst);
    EXPECT_EQ(t.Shown("TutorialOverlayView"), isFirst);
  }
  EXPECT_TRUE(UseWildcardsTutorial::HasToShowTutorial(services.get()));
}

TEST_F(LineupTest, TheCoachShowsWhereLevelCapsAre) {
  ShowLineup();
  t.Until([&] { return t.Shown("CoachDialog"); });
  t.Click("LineupView/RACKET");  // the player first looks at something else
  t.Step(1);
  EXPECT_FALSE(t.Shown("CoachDialog"));
  t.Click("EquipCardView/Back");
  t.Until([&] { return t.Shown("CoachDialog"); });
  t.Click("LineupView/Power");
  hub->Show(MainHubTab::MainMenu);
  t.Step(1);
  ui::ShowLineup(*hub);
  for (int i = 0; i < 60; ++i) t.Step();
  EXPECT_TRUE(t.Shown("LineupView"));
  EXPECT_FALSE(t.Shown("TutorialOverlayView"));
}

TEST_F(LineupTest, ALevelCapLeavesRoomForBothPowers) {
  ShowLineup();
  t.Click("LineupView/Power");
  t.Step(1);
  t.Click("LevelCapMenu/Level5");
  t.Step(1);
  EXPECT_NE(t.Read("LineupView/Power/text[1]").find('('), std::string::npos);
  for (const Text* text : core::Scene::FindAll<Text>())
    EXPECT_FALSE(text->Layout().IsCut()) << text->GetText();
}

TEST_F(LineupTest, TheCoachShowsWhereTheSignatureMoveIs) {
  using Seen = metagame::MetagamePlayerCache::Seen;
  player.SetSeen(Seen::SignatureMoveTutorial, false);
  const auto pointsAtMove = [&] {
    for (int i = 0; i < 40 && !t.Shown("TutorialOverlayView/Hand"); ++i) {
      t.Step(0.3);
      if (t.Shown("CoachOverlayView/Background")) t.Click("CoachOverlayView/Background");
    }
    return t.Shown("TutorialOverlayView/Hand");
  };
  ShowLineup();
  ASSERT_TRUE(pointsAtMove());
  hub->Show(MainHubTab::MainMenu);  // the player postpones the guide
  t.Step(1);
  EXPECT_FALSE(player.HasSeen(Seen::SignatureMoveTutorial) || t.Shown("TutorialOverlayView/Hand"));

  ui::ShowLineup(*hub);
  ASSERT_TRUE(pointsAtMove());
  t.Click("LineupView/Move");
  t.Until([&] { return t.Shown("SignatureMoveInfoPopupView"); });
  EXPECT_FALSE(player.HasSeen(Seen::SignatureMoveTutorial));
  t.Step(1);
  t.Click("SignatureMoveInfoPopupView/Close");
  t.Until([&] { return player.HasSeen(Seen::SignatureMoveTutorial); });
  t.Step(1);
  t.Click("SignatureMoveShardsProgressView/Back");
  t.Until([&] { return t.Shown("LineupView"); });
  EXPECT_FALSE(t.Shown("CoachOverlayView"));
}

TEST_F(LineupTest, OnlyChampionsInEarlyAccessStandBeforeTheActiveOneAndTheStar) {
  EquipChampionViewController::States states;
  for (const auto& [id, state] : inventory.BuildCharacterItemStateMap(inventory.ActiveDeck()))
    states.push_back(state);
  const auto isLocked = [&](const auto& state) { return !inventory.GetPlayerItemInfo(state.ItemId()); };
  const auto early = std::ranges::find_if(states, isLocked);
  ItemConfig soon = *early->Config;
  soon.MetagameInfo.EarlyAccessUntil = core::DateTime::Max;
  early->Config = &soon;
  services->Caches->CharacterTrophyCache->ChangeStarCharacter(bruno);
  const auto sorted = SortSelectedAndStar(services, states);
  ASSERT_EQ(sorted.size(), states.size());
  EXPECT_EQ(sorted[0].ItemId(), soon.Id);
  EXPECT_EQ(sorted[1].ItemId(), carla);
  EXPECT_EQ(sorted[2].ItemId(), bruno);
  const auto rank = [&](const auto& state) {
    const bool isLegend = services->ItemAssets->GetCharacterItemAsset(state.ItemId()).IsLegendary;
    return std::pair(!isLegend, -services->Caches->CharacterTrophyCache->GetTrophies(state.ItemId()));
  };
  EXPECT_TRUE(std::ranges::is_sorted(std::span(sorted).subspan(3), {}, rank));
}

TEST_F(LineupTest, TheBestDeckTakesThePlaceOfTheOther) {
  ShowLineup();
  const std::vector<std::string> before = inventory.ActiveDeck().ItemIds();
  const Deck best =
      *DeckRecommendationEngine(services, carla).GetRecommendation(DeckRecommendationStrategyKind::MaxPower);
  EXPECT_NE(best.ItemIds(), before);
  EXPECT_GE(GetRecommendedPower(services, best),
            inventory.ActiveDeck().GetDeckPower(*services->Configs->AttributesConfig));
  EXPECT_TRUE(t.Shown("BestDeck/CardBadge"));
  t.Click("BestDeck");
  t.Until([&] { return t.Shown("DeckRecommendationView"); });
  t.Click("DeckRecommendationView/Confirm");
  t.Until([&] { return !t.Shown("DeckRecommendationView"); });
  EXPECT_EQ(inventory.ActiveDeck().ItemIds(), best.ItemIds());
  EXPECT_FALSE(t.Shown("BestDeck/CardBadge"));
  t.Click("BestDeck");
  t.Until([&] { return t.Shown("DeckRecommendationView"); });
  // The player already uses this deck, so the popup opens on the stronger one that upgrades would allow.
  EXPECT_TRUE(t.Get<Button>("DeckRecommendationView/Confirm").IsInteractable());
  t.Click("DeckRecommendationView/Tab1");
  EXPECT_FALSE(t.Get<Button>("DeckRecommendationView/Confirm").IsInteractable());
  EXPECT_EQ(StoredDeck()["racquet"], json::Value(best[ItemType::RACKET]->ItemId));

  // The other tab says which cards could be upgraded, as long as they can.
  const Deck upgraded = *DeckRecommendationEngine(services, carla)
                             .GetRecommendation(DeckRecommendationStrategyKind::MaxPowerWithUpgrades);
  const auto card = std::ranges::find_if(
      upgraded.Items, [](const auto& card) { return card.second->AvailableSimulatedUpgrades() == 1; });
  ASSERT_NE(card, upgraded.Items.end());
  t.Click("DeckRecommendationView/Tab2");
  t.Click("DeckRecommendationView/" + std::string(core::Name(card->first)));
  t.Until([&] { return t.Shown("UpgradeCardView/AvailableUpgrades"); });
  t.Step(1);
  t.Click("UpgradeCardView/Upgrade");
  t.Until([&] { return t.Shown("UpgradeItemView"); });
  while (t.Shown("UpgradeItemView")) {
    t.Click("UpgradeItemView/Background");
    t.Step(0.5);
  }
  EXPECT_TRUE(t.Shown("UpgradeCardView"));
  EXPECT_FALSE(t.Shown("UpgradeCardView/AvailableUpgrades"));
}

TEST_F(LineupTest, TheBestDeckKeepsItsOutfitWhateverTheChampionWearsInAnotherDeck) {
  const std::string outfit = *inventory.OwnedSkins().begin();
  const int32_t deck = inventory.ActiveDeck().Id;
  const auto other = std::ranges::find_if(inventory.GetDecks(), [&](const auto& one) {
    return one->Id != deck && one->CharacterItemId() == carla;
  });
  ASSERT_NE(other, inventory.GetDecks().end());
  const auto client = CreateItemClient(services);
  core::RunUntilEnded(client->EquipSkin(outfit, "", deck));
  core::RunUntilEnded(client->EquipSkin("", "", (*other)->Id));
  const DeckRecommendationEngine engine(services, carla);
  const auto best =
      std::make_shared<Deck>(*engine.GetRecommendation(DeckRecommendationStrategyKind::MaxPower));
  core::RunUntilEnded(ApplyDeckRecommendation(services, {.Deck = best}, deck, ""));
  EXPECT_EQ(inventory.ActiveDeck().ItemIds(), best->ItemIds());
  EXPECT_EQ(inventory.ActiveDeck().Skin, outfit);
  EXPECT_EQ(StoredDeck()["skin"], json::Value(outfit));
}

// A champion's level limits how much the other cards in the lineup count. For the star champion, they count
// in full.
TEST_F(LineupTest, CardsAboveTheirChampionsCapSaySoOnce) {
  inventory.ForceItemLevel(bruno, 0);
  const auto deck = inventory.GetSelectedDeckAndTabIndex(bruno).first;
  ASSERT_TRUE(deck);
  EXPECT_TRUE(deck->CappedByCharacterLevel);
  const std::string racket = inventory.ActiveDeck()[ItemType::RACKET]->ItemId;
  inventory.EquipItem(racket, deck->Id);
  ASSERT_GE(items.GetItemConfig(racket).GetDisplayLevel(inventory.GetPlayerItemInfo(racket)->Level), 5);
  EXPECT_EQ(deck->GetItemLevel(*(*deck)[ItemType::RACKET], items.GetItemConfig(racket),
                               metagame::AttributeSelect::Regular)
                .DisplayLevel(),
            3);
  const Deck upgraded = *DeckRecommendationEngine(services, bruno)
                             .GetRecommendation(DeckRecommendationStrategyKind::MaxPowerWithUpgrades);
  for (const auto& [type, card] : upgraded.Items) {  // players shouldn't pay for levels that don't count
    if (card->SimulatedLevel <= card->Level) continue;
    EXPECT_LE(items.GetItemConfig(card->ItemId).GetDisplayLevel(card->SimulatedLevel), 3) << card->ItemId;
  }
  ShowLineup();
  EXPECT_FALSE(t.Shown("LineupView/LevelCapMessage"));

  player.SetSeen(metagame::MetagamePlayerCache::Seen::CapLevelPopup, false);
  for (const bool isFirst : {true, false}) {
    hub->Show(MainHubTab::MainMenu);
    AwaitFreshInventory();
    inventory.ForceItemLevel(bruno, 0);
    ui::ShowLineup(*hub, bruno);
    for (int i = 0; i < 5; ++i) t.Step(0.2);
    EXPECT_EQ(t.Shown("CapLevelView"), isFirst);
    EXPECT_EQ(t.Read("LineupView/LevelCapMessage"), "Cards count up to level 3 until Bruno levels up");
    if (isFirst) t.Click("CapLevelView/Continue");
    t.Until([&] { return !t.Shown("CapLevelView"); });
  }
}

struct NewPlayerTest : core::EngineTest {
  const std::shared_ptr<ClientServices> services = SampleServices("new_player");
};

// The home screen asks players to replace starter cards, so the best deck mustn't bring them back.
TEST_F(NewPlayerTest, StarterCardsAreOnlyRecommendedWhereThereIsNothingElse) {
  metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  const std::string shoes = inventory.ActiveDeck()[ItemType::SHOES]->ItemId;
  ASSERT_TRUE(items.GetItemConfig(shoes).IsStarterItem());
  const auto& rackets = items.GetAllItemsOfType(ItemType::RACKET);
  const auto weakest =
      std::ranges::find_if_not(rackets, [](const ItemConfig* one) { return one->IsStarterItem(); });
  inventory.EarnItem((*weakest)->Id, 1);
  const DeckRecommendationEngine engine(services, std::string(inventory.ActiveDeck().CharacterItemId()));
  const Deck best = *engine.GetRecommendation(DeckRecommendationStrategyKind::MaxPower);
  EXPECT_EQ(best[ItemType::RACKET]->ItemId, (*weakest)->Id);
  EXPECT_EQ(best[ItemType::SHOES]->ItemId, shoes);
}

TEST_F(NewPlayerTest, PowerGrowsWithLevelsAndIsThatOfMatches) {
  const metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  const metagame::MetagameAttributesConfig& config = *services->Configs->AttributesConfig;
  Deck deck = inventory.ActiveDeck();
  EXPECT_EQ(deck.GetDeckPower(config), 1915);
  const auto inMatches = [&] {
    return metagame::ItemAttributeHelper::GetDeckPower(deck.EquippedItems(), *services->Configs->ItemsConfig,
                                                       config);
  };
  EXPECT_EQ(inMatches(), 1915);
  auto carla = std::make_shared<metagame::PlayerItemInfo>(*deck[ItemType::CHARACTER]);
  carla->Level = 1;
  deck.Items[ItemType::CHARACTER] = carla;
  EXPECT_EQ(deck.GetDeckPower(config), 2005);
  EXPECT_EQ(inMatches(), 2005);

  for (auto& [type, card] : deck.Items) {
    if (type == ItemType::STRING) continue;
    const auto& cards = services->Configs->ItemsConfig->GetAllItemsOfType(type);
    // The first card of each other type has no levels.
    const ItemConfig& best = *cards[type != ItemType::CHARACTER];
    card = std::make_shared<metagame::PlayerItemInfo>(
        metagame::PlayerItemInfo{.ItemId = best.Id, .Level = best.GetMaxLevel()});
  }
  EXPECT_EQ(deck.GetDeckPower(config), 3600);
  EXPECT_EQ(inMatches(), 3600);
}

}  // namespace
}  // namespace ui
