#include "configuration/runtime_configuration.h"
#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/premium.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/mainhub/home/season_button.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/season/battle_pass.h"
#include "ui/screens/season/battle_pass_progress_bar.h"
#include "ui/screens/season/best_next_prize.h"
#include "ui/screens/season/pro_pass_popup.h"
#include "ui/screens/season/pro_pass_purchase.h"
#include "ui/screens/season/quest_reroll_popup.h"
#include "ui/screens/season/subscriber_popup.h"

// Parts of the pass and of the home screen that show a season.
namespace ui {

namespace {

// On the way, a level further, all done, and with bonuses to come.
std::array<BattlePassState, 4> States(const Services& services) {
  BattlePassState now =
      services->BattlePassStates->GetCurrentState(*services->Caches->SeasonCache->CurrentSeason());
  now.TrackLevel = 13;
  now.CurrentScore = now.PreviousScore = 78;
  now.CurrentTargetScore = now.PreviousTargetScore = 130;
  std::array<BattlePassState, 4> states{now, now, now, now};
  states[1].UnlockedNewMilestone = true;
  states[2].IsComplete = true;
  states[3].IsTail = true;
  return states;
}

ViewController::Pointer MakeProgress(const Services& services) {
  const core::Ref<Canvas> canvas = &Canvas::Create("Season", 10);
  canvas->GetObject().SetActive(false);
  Image& ground = theme::CreateBackground(*canvas, theme::SeasonScreen);
  const auto states = States(services);
  for (size_t i = 0; i < states.size(); ++i) {
    Image& strip = theme::CreatePanel(ground, {}, Surface(theme::Tone::Violet.Fill()));
    theme::Pin(strip, {0.5f, 1}, {0, -300 - 200 * float(i)}, {1125, 128});
    BattlePassProgressBarView::Create(strip, BattlePassProgressBarView::Layout::Pass)
        .SetupProgressBar(states[i]);
  }
  for (const core::EnumMember& state : core::Members<SeasonState>()) {
    RectTransform& place = RectTransform::Create("place", &ground.GetTransform());
    place.SetSize({272, 196});
    place.SetOffset({-320 + 320 * float(state.value % 3), -60 - 240 * float(state.value / 3)});
    SeasonButtonView& button = SeasonButtonView::Create(place);
    button.SetSeasonName(*services->Caches->SeasonCache->CurrentSeason());
    button.SetCustomization({});
    button.SetPremium(state.value == 0);
    button.GetProgressBar().SetupProgressBar(states[0]);
    button.SetState(SeasonState(state.value));
  }
  BattlePassBestNextPrize& best = BattlePassBestNextPrize::Create(ground);
  best.Setup(core::Make<TrackPrizeDataFactory>(services)->Build(
                 {.Chests = {{"gold", 5}}, .ChestsTour = "Tour2"}, TrackPrizeState::Locked, 0),
             20);
  return ShownBy(
      [canvas, best = core::Ref<BattlePassBestNextPrize>(&best)] {
        canvas->GetObject().SetActive(true);
        best->SlideIn();
      },
      [canvas] { canvas->GetObject().Destroy(); });
}

// Twelve levels far, with the wallet that it has over the hub, and a look of its own.
ViewController::Pointer MakePass(const Services& services, const char* nameKey, const char* look,
                                 BattlePassViewController::TabOption tab = {}) {
  metagame::PlayerSeason& season = *services->Caches->SeasonCache->CurrentSeason();
  season.Season.NameKey = nameKey;
  season.Season.CustomizationAsset = {"seasonassetbundle", look};
  if (season.RewardsTrack.LastUnlockedMilestoneIndex() < 0)
    season.IncrementScore(10 * 90 + 2 * 130 + 78, false);
  while (season.RewardsTrack.FreeTrack.CountClaimableRewards() > 1)
    season.RewardsTrack.ClaimNextFreeMilestone();
  services->BattlePassStates->SeenState(season);
  const auto wallet = CreateWalletViewController(services);
  const auto pass = CreateBattlePassViewController(services, wallet, tab);
  pass->AttachViewController(wallet, RelativeViewPlacement::Above);
  wallet->SetupCallbacks([] {}, [] {}, nullptr);
  wallet->SetTrophyCountVisibility(false);
  return pass;
}
ViewController::Pointer MakeViolet(const Services& services) {
  return MakePass(services, "season_violet", "SeasonViolet");
}
ViewController::Pointer MakeClay(const Services& services) {
  return MakePass(services, "season_clay", "SeasonClay");
}
ViewController::Pointer MakeLawn(const Services& services) {
  return MakePass(services, "season_lawn", "SeasonLawn");
}
ViewController::Pointer MakeNight(const Services& services) {
  return MakePass(services, "season_night", "SeasonNight");
}
// With the pass, and bonuses to come.
ViewController::Pointer MakeComplete(const Services& services) {
  services->Caches->PremiumCache->End = services->Clock->Now() + 86400;
  metagame::PlayerSeason& season = *services->Caches->SeasonCache->CurrentSeason();
  season.IncrementScore(5000, true);
  season.UnlockPremiumTrack();
  metagame::RewardsTrack& track = season.RewardsTrack;
  track.FreeTrack.LastClaimedMilestoneIndex = track.PremiumTrack.LastClaimedMilestoneIndex =
      track.FreeTrack.LastUnlockedMilestoneIndex - 2;
  return MakePass(services, "season_violet", "SeasonViolet");
}

// A player without the pass may be offered it in each of its looks.
ViewController::Pointer MakeOffer(const Services& services, bool mayStartFree) {
  const auto popup = CreateBattlePassConversionPopupViewController(
      services, {.Location = "MainScreen", .MayStartFree = mayStartFree});
  popup->WithPeriodicity();
  return popup;
}
ViewController::Pointer MakeFreeTier(const Services& services) { return MakeOffer(services, true); }
ViewController::Pointer MakeProPass(const Services& services) { return MakeOffer(services, false); }
// As it was before, with all that the pass would bring at once.
ViewController::Pointer MakePlainOffer(const Services& services) {
  auto& remote = const_cast<configuration::RemoteConfiguration&>(services->Configuration->RemoteConfiguration());
  const auto kept = std::exchange(remote.ProPassPopupConfiguration, {});
  const auto popup = CreateBattlePassConversionPopupViewController(
      services, {.Location = "MainScreen", .IsContextual = false, .MayStartFree = false});
  popup->WithUnlockableRewards();
  remote.ProPassPopupConfiguration = kept;
  return popup;
}
ViewController::Pointer MakeInfo(const Services& services) {
  return CreateBattlePassInfoPopupViewController(services, services->Caches->SeasonCache->CurrentSeason());
}
ViewController::Pointer MakeSeasonStart(const Services& services) {
  return CreateBattlePassSubscriberPopupViewController(
      services, "MainScreenForced", BattlePassSubscriberPopupViewController::Occasion::SeasonStart);
}
ViewController::Pointer MakeFeedback(const Services& services) {
  return CreateProPassPurchaseFeedBackViewController(services);
}

// One that can be claimed, others on their way, and the season's.
ViewController::Pointer MakeQuests(const Services& services) {
  const auto quest = [&](const char* templateId, const char* difficulty, int32_t score, int32_t target,
                         const json::Value& rewards, const char* questClass = "daily") {
    const int64_t hours = questClass == std::string_view("daily") ? 5 : 292;
    const auto end = core::DateTime::FromUnixSeconds(services->Clock->Now() + hours * 3600 + 750);
    return json::Object({{"id", std::string(templateId) + difficulty + questClass},
                         {"templateId", templateId},
                         {"parameters", json::Object()},
                         {"class", questClass},
                         {"difficulty", difficulty},
                         {"score", score},
                         {"targetScore", target},
                         {"claimed", false},
                         {"rerolled", false},
                         {"rewards", rewards},
                         {"expiresAt", end.Format("yyyy-MM-ddTHH:mm:ssZ")}});
  };
  const auto coins = [](int32_t coins, int32_t gems = 0) {
    return json::Object({{"softCurrency", coins}, {"hardCurrency", gems}});
  };
  json::Value stroke = quest("ScorePointsWithStrokes", "hard", 9, 15, coins(150, 5));
  stroke.Set("parameters", json::Object({{"playerStrokeType", "forehand"}}));
  json::Value done = quest("SeasonalPlayMatches", "hard", 150, 150, coins(1000), "seasonal");
  done.Set("claimed", true);
  const json::Value bag = json::Object({{"chests", json::Object({{"king", 1}})}});
  services->Caches->QuestsCache->UpdateCache(json::Object(
      {{"lockedBySeasonChange", false},
       {"rerollCount", 0},
       {"activeQuests", json::Array({quest("WinMatches", "medium", 2, 2, coins(100)), stroke,
                                     quest("OpenChests", "easy", 0, 1, coins(50))})},
       {"seasonalQuests",
        json::Array({quest("SeasonalOpenChests", "hard", 24, 60, bag, "seasonalPremium"), done})}}));
  return MakePass(services, "season_violet", "SeasonViolet", BattlePassViewController::TabOption::Challenges);
}
ViewController::Pointer MakeSwap(const Services&) {
  return CreateQuestsRerollPopupViewController(Localizer::Localize("quest_name_OpenChests"), 1);
}

constexpr ListedScreen kScreens[] = {
    {"BattlePassView", MakeViolet},
    {"BattlePassClay", MakeClay},
    {"BattlePassLawn", MakeLawn},
    {"BattlePassNight", MakeNight},
    {"ProPassFreeTierPopupView", MakeFreeTier},
    {"ProPassRevampPopupView", MakeProPass},
    {"BattlePassConversionPopupView", MakePlainOffer},
    {"BattlePassInfoPopupView", MakeInfo},
    {"BattlePassSubscriberPopupView", MakeSeasonStart},
    {"ProPassPurchaseFeedBackView", MakeFeedback},
    {"BattlePassComplete", MakeComplete, 2.5f},
    {"BattlePassProgressBarView", MakeProgress},
    {"QuestsTabItemView", MakeQuests, 2},
    {"QuestRerollPopupView", MakeSwap},
};

}  // namespace

constinit const ScreenFolder SeasonScreens{"season", kScreens};

}  // namespace ui
