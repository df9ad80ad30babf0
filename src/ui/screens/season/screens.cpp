/*
 * Builds sample screens of the season for a list of named entries, each with a function that takes
 * the services and returns a controller. Most functions first write sample data into the shared
 * caches and then create the real screen, which reads it from there. MakePass is the common path
 * for the pass: the looks, the completed season and the quests go through it. Views without a
 * controller of their own, such as the progress bars and the tickets, are wrapped by ShownBy with
 * one callback that shows them and one that destroys them.
 */
#include "assets/factories/item_assets_factory.h"
#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/metagame_bag_cache.h"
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
#include "ui/screens/season/ticket_holder.h"

// Parts of the battle pass and of the home screen that show a season.
namespace ui {

namespace {

// In the middle of a level, at a new level, complete, and complete with bonuses ahead.
std::array<BattlePassState, 4> States(const Services& services) {
  // Starts from the real state of the current season, so the cache must hold one. The fixed values
  // below replace the parts that would vary with the player.
  BattlePassState now =
      services->BattlePassStates->GetCurrentState(*services->Caches->SeasonCache->CurrentSeason());
  now.TrackLevel = 13;
  // The previous values equal the current ones, so the bar has no gain to show: it stands at 78 of
  // 130, or 60 percent.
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
  // Stays hidden while it is built. The first callback of ShownBy activates it and then lets the
  // prize slide in.
  canvas->GetObject().SetActive(false);
  Image& ground = theme::CreateBackground(*canvas, theme::SeasonScreen);
  const auto states = States(services);
  for (size_t i = 0; i < states.size(); ++i) {
    Image& strip = theme::CreatePanel(ground, {}, Surface(theme::Tone::Violet.Fill()));
    // The strips go down from the top in steps of 200, at -300, -500, -700 and -900, in the order
    // of States.
    theme::Pin(strip, {0.5f, 1}, {0, -300 - 200 * float(i)}, {1125, 128});
    BattlePassProgressBarView::Create(strip, BattlePassProgressBarView::Layout::Pass)
        .SetupProgressBar(states[i]);
  }
  // One button per season state, three in a row. State 4, for example, lands in column 1 of row 1,
  // at x = -320 + 320 = 0 and y = -60 - 240 = -300. A new enum value gets its place without a
  // change here.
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
  // The factory also builds a prize from a bare reward, so no track is needed. 20 is the level
  // number shown with it.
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

// Shows the pass at level twelve, with the hub's wallet and the given look.
ViewController::Pointer MakePass(const Services& services, const char* nameKey, const char* look,
                                 BattlePassViewController::TabOption tab = {}) {
  // Changes the season in the cache itself, not a copy. Name, look, score and claims stay that way
  // for whatever reads the same services afterwards.
  metagame::PlayerSeason& season = *services->Caches->SeasonCache->CurrentSeason();
  season.Season.NameKey = nameKey;
  season.Season.CustomizationAsset = {"seasonassetbundle", look};
  // Adds points just while no level is unlocked, so opening a second look doesn't raise the score
  // again. The sum is 900 + 260 + 78 = 1238: ten levels at 90, two at 130, and 78 points towards
  // the next.
  if (season.RewardsTrack.LastUnlockedMilestoneIndex() < 0)
    season.IncrementScore(10 * 90 + 2 * 130 + 78, false);
  // Claims in order until at most one free prize is left to claim. The loop ends because each
  // claim lowers the count.
  while (season.RewardsTrack.FreeTrack.CountClaimableRewards() > 1)
    season.RewardsTrack.ClaimNextFreeMilestone();
  // Comes after the score and the claims, so that the state marked as seen is the one the pass
  // will show.
  services->BattlePassStates->SeenState(season);
  const auto wallet = CreateWalletViewController(services);
  const auto pass = CreateBattlePassViewController(services, wallet, tab);
  // The wallet is both passed to the pass and attached to it. Its buttons get empty callbacks,
  // since there is no hub here to react to them.
  pass->AttachViewController(wallet, RelativeViewPlacement::Above);
  wallet->SetupCallbacks([] {}, [] {}, nullptr);
  wallet->SetTrophyCountVisibility(false);
  return pass;
}
// The looks differ just in the name key and the asset name. MakePass writes both on each call, so
// the look opened last doesn't carry over to the next.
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
// With the pro pass, and with bonuses ahead.
ViewController::Pointer MakeComplete(const Services& services) {
  // The pass has to be active before the screen is built. The time is in seconds, so it ends a day
  // from now.
  services->Caches->PremiumCache->End = services->Clock->Now() + 86400;
  metagame::PlayerSeason& season = *services->Caches->SeasonCache->CurrentSeason();
  // With levels unlocked here, MakePass skips its own points and keeps this score.
  season.IncrementScore(5000, true);
  season.UnlockPremiumTrack();
  metagame::RewardsTrack& track = season.RewardsTrack;
  // Leaves the last two unlocked levels unclaimed: if index 29 is the last unlocked, claims end at
  // 27. The pro track takes its value from the free one, so the two stay level. MakePass may then
  // claim further free prizes, but none of the pro track.
  track.FreeTrack.LastClaimedMilestoneIndex = track.PremiumTrack.LastClaimedMilestoneIndex =
      track.FreeTrack.LastUnlockedMilestoneIndex - 2;
  return MakePass(services, "season_violet", "SeasonViolet");
}

// The previous season, some of whose prizes haven't been claimed.
ViewController::Pointer MakeLastSeason(const Services& services) {
  // Indices start at zero, so 3 means four unlocked levels. The previous season must be in the
  // cache. This screen gets no wallet.
  services->Caches->SeasonCache->PreviousSeason()->RewardsTrack.FreeTrack.LastUnlockedMilestoneIndex = 3;
  return CreatePendingSeasonBattlePassViewController(services, nullptr);
}

// The popup that offers the pro pass, with or without its free tier.
ViewController::Pointer MakeOffer(const Services& services, bool mayStartFree) {
  // The table needs functions that take nothing but the services, so the two wrappers below fix
  // the flag.
  const auto popup = CreateBattlePassConversionPopupViewController(
      services, {.Location = "MainScreen", .OffersFreeTier = mayStartFree});
  popup->WithPeriodicity();
  return popup;
}
ViewController::Pointer MakeFreeTier(const Services& services) { return MakeOffer(services, true); }
ViewController::Pointer MakeProPass(const Services& services) { return MakeOffer(services, false); }
// The oldest look, with all rewards that the pro pass would unlock at once.
ViewController::Pointer MakePlainOffer(const Services& services) {
  // Built directly with default settings instead of through the factory function that MakeOffer
  // uses, which is what gives it the plain look.
  const auto popup = core::Make<BattlePassConversionPopupViewController>(
      services, services->Caches->SeasonCache->CurrentSeason(),
      ProPassPopupOptions{.Location = "MainScreen", .OffersFreeTier = false},
      BattlePassConversionPopupViewController::Settings());
  popup->WithUnlockableRewards();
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
ViewController::Pointer MakeFreeKickFeedback(const Services& services) {
  return CreateProPassPurchaseFeedBackViewController(
      services, "football", "free_kick_pass_purchase_feedback_1", "free_kick_pass_purchase_feedback_2");
}

// Makes a quest whose difficulty follows from its soft currency: 50 is Easy, 100 is Medium and 150
// is Hard.
metagame::Quest SampleQuest(const Services& services, const char* templateId, int32_t score, int32_t target,
                            metagame::PackReward reward,
                            metagame::QuestType type = metagame::QuestType::Daily) {
  using enum metagame::QuestDifficulty;
  metagame::Quest quest;
  // The template's name doubles as the id, so quests that are shown together need different
  // templates.
  quest.Id = quest.TemplateId = templateId;
  quest.Type = type;
  quest.Score = score;
  quest.TargetScore = target;
  // Has to read the reward before the next line moves it away.
  quest.Difficulty = reward.SoftCurrency < 100 ? Easy : reward.SoftCurrency == 100 ? Medium : Hard;
  quest.Rewards.Reward = std::move(reward);
  // Expires in 18750 seconds, or 5 hours, 12 minutes and 30 seconds, counted from the moment the
  // sample is made.
  quest.ExpiresAtUnixTimestamp = services->Clock->Now() + 5 * 3600 + 750;
  return quest;
}
ViewController::Pointer MakeQuests(const Services& services, std::vector<metagame::Quest> active,
                                   std::vector<metagame::Quest> seasonal,
                                   std::vector<metagame::Quest> former = {}) {
  // The quests are written as JSON and go in through UpdateCache, so the samples take the same way
  // as other updates of that cache and don't set its fields directly.
  const auto write = [](const std::vector<metagame::Quest>& quests) {
    json::Value list = json::Array();
    for (const metagame::Quest& quest : quests) list.Add(quest.Write());
    return list;
  };
  // Quests left over from a former season also set the lock for the season change; without them
  // the flag is false. The cache is filled before MakePass creates the tab that shows it.
  services->Caches->QuestsCache->UpdateCache(json::Object({{"lockedBySeasonChange", !former.empty()},
                                                           {"rerollCount", 0},
                                                           {"activeQuests", write(active)},
                                                           {"seasonalQuests", write(seasonal)},
                                                           {"unclaimedExpiredQuests", write(former)}}));
  return MakePass(services, "season_violet", "SeasonViolet", BattlePassViewController::TabOption::Challenges);
}
// One quest can be claimed, the others are in progress.
ViewController::Pointer MakeDailyQuests(const Services& services) {
  // Kept in a variable because it needs a parameter that SampleQuest doesn't take. It is then
  // copied into the list.
  metagame::Quest stroke =
      SampleQuest(services, "ScorePointsWithStrokes", 9, 15, {.HardCurrency = 5, .SoftCurrency = 150});
  stroke.Parameters["playerStrokeType"] = "forehand";
  return MakeQuests(services,
                    {SampleQuest(services, "WinMatches", 2, 2, {.SoftCurrency = 100}), stroke,
                     SampleQuest(services, "CollectCards", 3, 20, {.HardCurrency = 5, .SoftCurrency = 50})},
                    {SampleQuest(services, "SeasonalOpenChests", 24, 60, {.Chests = {{"king", 1}}},
                                 metagame::QuestType::SeasonalPremium)});
}
// The quests after a day of play: a bag that isn't available yet, and rewards of the previous season.
ViewController::Pointer MakeDoneQuests(const Services& services) {
  using enum metagame::QuestType;
  // Collects two bags with the same time, 11200 seconds ahead, which is 3 hours, 6 minutes and 40
  // seconds. They are added to the shared bag cache on each call.
  for (int bag = 0; bag < 2; ++bag)
    services->Caches->BagCache->CollectedVictoryBag(services->Clock->Now() + 3 * 3600 + 400);
  metagame::Quest former =
      SampleQuest(services, "SeasonalWinMatches", 60, 60, {.HardCurrency = 50}, Seasonal);
  // Gives the quest a season of its own, which the other samples leave unset.
  former.SeasonId = "season-0";
  metagame::Quest done = SampleQuest(services, "WinMatches", 2, 2, {.SoftCurrency = 100});
  done.Claimed = true;
  // Fills four kinds of reward at once, to show how the row copes with a long list. Its 1000 soft
  // currency makes the quest Hard.
  const metagame::PackReward much{.HardCurrency = 250,
                                  .SoftCurrency = 1000,
                                  .Items = {{"33cdfa58-11a7-472b-a409-c3ce53375b81", 10}},
                                  .Chests = {{"gold", 1}}};
  return MakeQuests(
      services, {done, SampleQuest(services, "EquipNonStarterItem", 0, 3, much)},
      {SampleQuest(services, "SeasonalOpenChests", 60, 60, {.Chests = {{"king", 1}}}, SeasonalPremium),
       SampleQuest(services, "SeasonalPlayMatches", 24, 150, {.SoftCurrency = 1000}, Seasonal)},
      {former});
}
// The services aren't needed, but the parameter keeps the signature that the table expects.
ViewController::Pointer MakeSwap(const Services&) {
  return CreateQuestsRerollPopupViewController(Localizer::Localize("quest_name_OpenChests"), 1);
}

ViewController::Pointer MakeTickets(const Services& services) {
  const core::Ref<TicketHolderView> holder = &TicketHolderView::Create(10);
  // Captures by value, since the callback runs after this function has returned. Each run starts
  // both animations on the same holder.
  const auto run = [holder, services] {
    // The second entry's braces take their type from the first, which therefore has to stay a
    // std::pair.
    for (const auto& [kind, ticket3D] : {std::pair("gacha_academy", "ticket"), {"pop_a_barrel", ""}})
      holder->RunAnimation({7, 5, {}, services->ItemAssets->GetItemSprite(kind), ticket3D});
  };
  return ShownBy(run, [holder] { holder->GetObject().Destroy(); });
}

// The functions write to the shared caches, so what a screen shows can depend on those opened
// before it with the same services. A season completed by MakeComplete, for instance, stays
// complete for the looks.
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
    {"ProPassPurchaseFeedBackView", MakeFeedback, 2},
    {"FreeKickPassFeedback", MakeFreeKickFeedback, 2},
    {"BattlePassComplete", MakeComplete, 2.5f},
    {"BattlePassLastSeason", MakeLastSeason},
    {"BattlePassProgressBarView", MakeProgress},
    {"QuestsTabItemView", MakeDailyQuests, 2},
    {"QuestsDone", MakeDoneQuests, 2},
    {"QuestRerollPopupView", MakeSwap},
    {"TicketHolderView", MakeTickets, 1.6f},
};

}  // namespace

// constinit makes the compiler reject an initializer that would have to run at startup. The folder
// is therefore ready before dynamic initialization begins, whatever the order of the translation
// units.
constinit const ScreenFolder SeasonScreens{"season", kScreens};

}  // namespace ui
