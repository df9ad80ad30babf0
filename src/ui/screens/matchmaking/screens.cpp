#include "assets/factories/item_assets_factory.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/matches/metagame_party_match_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/party_match_request_handler.h"
#include "ui/cards/build_deck.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/player_title.h"
#include "ui/screens/matchmaking/match_search.h"
#include "ui/screens/matchmaking/match_strings.h"
#include "ui/screens/matchmaking/matchmaking_view.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/season/quests_wheel.h"

namespace ui {

namespace {

using Screen = ViewControllerImplementation<MatchmakingView>;
constexpr int32_t kBet = 150;
constexpr const char* kOpponentsCharacter = "a1127ba0-4f79-4043-a161-1a28bedfd336";

MatchmakingPlayer Player(const Services& services, MatchmakingLook look, int32_t bet = kBet) {
  MatchmakingPlayer player{
      .Name = "Wilhelmina", .Vip = LoadVipVisuals(services, 1), .TitleKey = "", .SignatureMoveLevel = 2};
  if (look == MatchmakingLook::Giant) return player;  // no trophies or coins are at stake against giants
  player.Trophies = 188;
  player.Bet = bet;
  return player;
}

std::shared_ptr<Screen> MakeSearch(const Services& services, MatchmakingLook look, int32_t bet = kBet) {
  const auto screen = core::Make<Screen>(MatchmakingView::Create(look));
  MatchmakingView& view = screen->TView();
  const metagame::Deck& deck = services->Caches->PlayerInventoryCache->ActiveDeck();
  view.SetupPlayer(Player(services, look, bet), services->ItemAssets->GetLook(deck.ItemIds(), deck.Skin));
  if (look == MatchmakingLook::Giant) {
    view.SetOpponent(assets::Look::Named("Bruno"), "boss_mode_event_name", "boss_mode_giant_message");
    return screen;
  }
  std::vector<assets::Look> pool;
  for (const char* name : {"Maya", "Tarek"}) pool.push_back(assets::Look::Named(name));
  view.SetCharacterPool(std::move(pool));
  view.SetPrize(2 * bet, bet);
  view.SetCapText("tour_cap_stats");
  return screen;
}

void ShowQuests(MatchmakingView& view) {
  view.Quests().SetDataFetcher([] {
    return std::vector<QuestsWheelViewModel>{{Localizer::Localize("quest_name_points_bag"), 18, 25}};
  });
}

template <MatchmakingLook look>
ViewController::Pointer MakeSearching(const Services& services) {
  const auto screen = MakeSearch(services, look);
  if (look == MatchmakingLook::Giant) {
    screen->TView().Quests().GetObject().SetActive(false);  // a match against a giant doesn't count for any
    return screen;
  }
  screen->TView().SetEstimatedTime(8);
  ShowQuests(screen->TView());
  return screen;
}

ViewController::Pointer MakePartySearch(const Services& services) {
  const auto* const config = services->Configs->PartyMatchConfig->GetConfig("default");
  const metagame::PartyMatchInfo party{"1", "default", std::make_shared<metagame::PartyMatchConfig>(*config)};
  const auto screen = MakeSearch(services, MatchmakingLook::Halves, 0);
  MatchSearch::OfParty(services, party).Dress(screen->TView());
  return screen;
}

template <MatchmakingLook look, bool choosesString = true>
ViewController::Pointer MakeFound(const Services& services) {
  services->Caches->PlayerInventoryCache->EquipItem(
      std::string(metagame::ItemConfigCollection::ROOKIE_STRING_ID));
  const auto screen = MakeSearch(services, look);
  const metagame::Deck& deck = services->Caches->PlayerInventoryCache->ActiveDeck();
  std::vector<match::PlayerItem> opponents = deck.EquippedItems();
  for (match::PlayerItem& item : opponents) {
    if (item.Type == match::ItemType::CHARACTER) item.Id = kOpponentsCharacter;
    if (item.Type != match::ItemType::STRING) item.Level = std::max(item.Level - 1, 0);
  }
  const auto lineupOf = [&](const std::vector<match::PlayerItem>& items) {
    const auto shown = BuildDeck(items, services->Configs->ItemsConfig, services->Configuration);
    return MatchmakingView::Lineup{
        GetDeckAttributes(*shown, services->Configs->AttributesConfig, metagame::AttributeSelect::Regular)};
  };
  const MatchmakingView::Lineup own = lineupOf(deck.EquippedItems()), others = lineupOf(opponents);
  MatchmakingPlayer player = Player(services, look), opponent{.Name = "Tarek", .Trophies = 203, .Bet = kBet};
  opponent.Club = match::ClubNameAndBadge{"Smashers", "badge-5-2", ""};
  if (look == MatchmakingLook::Giant)
    opponent = {.Name = "Bruno", .TitleKey = "boss_mode_difficulty_hard", .Club = match::ClubNameAndBadge()};
  player.ShowsClub = opponent.ShowsClub = look != MatchmakingLook::Giant;
  MatchmakingView& view = screen->TView();
  if (!choosesString) {
    ShowQuests(view);
    view.KeepQuests();
  }
  const std::vector<std::string> items{kOpponentsCharacter};
  const core::Task<> shown = view.ShowOpponent(player, opponent, services->ItemAssets->GetLook(items, ""),
                                               own, others, services->Caches->PlayerCache->SlowdownFactor());
  const auto countDown = [view = core::Ref<MatchmakingView>(&view)] {
    return view ? view->CountDown(9) : core::Task<>::Completed();
  };
  if (!choosesString) {
    shown.Then([countDown] { countDown().Forget(); });
    return screen;
  }
  const auto strings = core::Make<MatchStrings>(
      services, services->Caches->PlayerInventoryCache->GetDecks().at(size_t(deck.Id)), *screen,
      view.StringPlace());
  strings->SetRecommendedString(others.Attributes, own.Attributes);
  view.CountingDown.Add<&MatchStrings::TimerUpdate>(strings.get());
  shown.Then([countDown, strings] { countDown().Then([strings] { strings->SetStarting(); }); });
  return screen;
}

ViewController::Pointer MakeStrings(const Services& services) {
  const auto popup = core::Make<PopupViewController<EquipStringPopupView>>(EquipStringPopupView::Create());
  std::vector<StringChoice> strings;
  for (const std::string& id : StringsToChoose(services))
    strings.push_back(ChoiceOfString(services, services->Caches->PlayerInventoryCache->ActiveDeck(), id));
  strings[1].Card.Quantity = 0;
  strings[1].WildcardQuickBuy = true;
  popup->TView().Strings().SetFilterEnabled(true);
  popup->TView().Strings().SetupScrollerData(strings);
  popup->TView().TimerUpdate(4, 0.45f);
  return popup;
}

constexpr ListedScreen kScreens[] = {
    {"MatchmakingView", MakeFound<MatchmakingLook::Halves>, 4},
    {"MatchmakingInFirstTour", MakeFound<MatchmakingLook::Halves, /*choosesString=*/false>, 4},
    {"EquipStringPopupView", MakeStrings},
    {"MatchmakingSearch", MakeSearching<MatchmakingLook::Halves>},
    {"MatchmakingPartySearch", MakePartySearch},
    {"MatchmakingCharactersView", MakeFound<MatchmakingLook::Characters>, 4},
    {"MatchmakingCharactersSearch", MakeSearching<MatchmakingLook::Characters>},
    {"MatchmakingGiantView", MakeFound<MatchmakingLook::Giant>, 2},
    {"MatchmakingGiantSearch", MakeSearching<MatchmakingLook::Giant>},
};

}  // namespace

constinit const ScreenFolder MatchmakingScreens{"matchmaking", kScreens};

}  // namespace ui
