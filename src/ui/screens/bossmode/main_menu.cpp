/*
 * Shows a boss mode event as a menu with a row for each stage, and starts the match for the stage
 * that can be played. The view builds widgets and raises events; the controller fills it from the
 * event cache, and the rows are drawn only from the cache observer's callback. Play and
 * ClaimPendingReward share _isBusy, so that a match and a claim don't overlap. Both copy the token
 * of _closing, which Destroy cancels, and check it after a wait before they use the controller's
 * members again.
 */
#include "ui/screens/bossmode/main_menu.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/core/delay.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/reward_config.h"
#include "metagame/player/metagame_player_cache.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/cards/build_deck.h"
#include "ui/cards/compare_views.h"
#include "ui/cards/reward_cards.h"
#include "ui/cards/widget_factory.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/bossmode/boss_match.h"
#include "ui/screens/bossmode/boss_match_reports.h"
#include "ui/screens/bossmode/boss_mode_assets.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/common/guide_popup.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/match_entry.h"
#include "ui/screens/mainhub/popups/reward_popups.h"
#include "ui/screens/rewards/reward_handler.h"

namespace ui {

using metagame::BossModeStage;
using metagame::BossModeStageState;
using theme::Tone;

// The view

namespace {

// kFoot is the space kept below the list for the play button, kRow the height of a row, and kStage
// the height of the giant's area above the list. The button's centre is at 160 and it is 180 high,
// so it reaches up to 250 and stays below the list's 300.
constexpr float kFoot = 300, kRow = 254, kStage = 560;

struct Prize {
  std::string Id;
  int32_t Amount;
};
// Lists a reward's parts in the order in which AddStage draws them from left to right. Currencies
// of zero are left out. Chests need the tour because it is part of a bag's id, and a skin has no
// amount of its own, so it counts as 1.
std::vector<Prize> PrizesOf(const metagame::BossModeReward& reward, std::string_view tourId) {
  std::vector<Prize> prizes;
  if (reward.SoftCurrency > 0) prizes.push_back({"softCurrency", reward.SoftCurrency});
  if (reward.HardCurrency > 0) prizes.push_back({"hardCurrency", reward.HardCurrency});
  for (const auto& [type, amount] : reward.Chests)
    prizes.push_back(
        {metagame::BagRewardConfig::CreateBagRewardId(metagame::BagConfigType::MatchBag, tourId, type),
         amount});
  for (const auto* amounts : {&reward.Items, &reward.Boosters, &reward.Tickets})
    for (const auto& [id, amount] : *amounts) prizes.push_back({id, amount});
  for (const std::string& skin : reward.Skins) prizes.push_back({skin, 1});
  return prizes;
}

}  // namespace

// The result points into `stages` and is valid only as long as they are. SetStages uses this to
// recognise the playable row by its address and to work out its index.
const BossModeStage* CurrentPlayableStage(std::span<const BossModeStage> stages) {
  const auto current = std::ranges::find(stages, BossModeStageState::Current, &BossModeStage::State);
  if (current != stages.end()) return &*current;
  return stages.empty() ? nullptr : &stages.back();
}

BossModeMainMenuView& BossModeMainMenuView::Create() {
  auto& view = ScreenView::Create<BossModeMainMenuView>("BossModeMainMenuView");
  view.AddHeaderButton("Help", "question", view.HelpClicked);
  RectTransform& content = view.Content();

  constexpr core::Vector2 giant{760, kStage};
  theme::Pin(theme::CreateIcon(content, "rays"), {1, 1}, {-300, -260}, {1000, 1000}).color =
      core::Color::White.WithAlpha(0.16f);
  // Positions name a widget's centre: -760 / 2 + 60 puts the giant's centre 320 from the right
  // edge, so the picture reaches 60 past it.
  view._giant = &theme::Pin(CharacterPicture::Create(content, giant, CharacterPicture::Bust), {1, 1},
                            {-giant.x / 2 + 60, -giant.y / 2}, giant);
  theme::Lettering title = theme::Title(104).Capitals().Wrapped();
  title.style.lineSpacing = 0.84f;
  title.style.leastScale = 0.5f;
  theme::Pin(CreateLocalizedText(content, "boss_mode_event_name", title.At(Align::Left)), {0, 1}, {265, -130},
             {450, 230});  // the title ends where the giant's racket begins
  theme::Lettering words = theme::Plain(core::Color::White, 44).Wrapped();
  words.style.leastScale = 0.6f;
  view._message =
      &theme::Pin(theme::CreateText(content, "", words.At(Align::Left)), {0, 1}, {290, -310}, {500, 130});
  // Starts 275 - 470 / 2 = 40 from the left, in line with the title (265 - 225) and the message
  // (290 - 250).
  Image& chip = theme::Pin(theme::CreatePanel(content, {}, theme::Chip), {0, 1}, {275, -430}, {470, 68});
  view._countdown = &DateCountdown::Create(chip.GetTransform(), 36);
  view._countdown->SetLabel(Localizer::Localize("ends_in"));

  RectTransform& list = RectTransform::Create("Stages", &content);
  list.Fill(theme::Margin, kFoot, theme::Margin, kStage);
  const theme::ScrollColumn column = theme::CreateScrollColumn(list);
  view._stages = &column.content;
  view._scroll = &column.view;

  AnimatedButton& play = CreateTextButton(content, "Play", "home_play_button", theme::ButtonStyle::Green);
  theme::Pin(play, {0.5f, 0}, {0, 160}, {680, 180}).SoundType =
      ButtonSoundType::None;  // EnterMatchmaking plays the sound
  play.Clicked.Add<&BossModeMainMenuView::PlayClicked>(&view);
  return view;
}

// Adds a new name text on each call, so it is meant to be called once for a view, as the
// controller's constructor does.
void BossModeMainMenuView::SetGiantCharacter(const Services& services, const std::string& characterId,
                                             std::string_view messageKey) {
  _giant->Setup(services->ItemAssets->GetLook(
      assets::ItemAssetsFactory::OfferItems(characterId, *services->Configs->ItemsConfig, true), ""));
  const core::Color own = services->ItemAssets->GetCharacterItemAsset(characterId).Color.Evaluate(0);
  theme::Lettering lettering = theme::Title(54).At(Align::Left);
  lettering.look.fill = own;
  lettering.style.leastScale = 0.6f;
  Text& name = theme::Pin(theme::CreateText(Content(), "", lettering), {0, 1}, {290, -272}, {500, 64});
  Localizer::ApplyLocalization(&name, services->ItemAssets->GetItemName(characterId));
  Localizer::ApplyLocalization(_message.Get(), std::string(messageKey));
  // Makes room for the name, which covers 240 to 304 from the top. The message now covers 302 to
  // 394 and ends just above the countdown's chip, which starts at 396.
  theme::Pin(*_message, {0, 1}, {290, -348}, {500, 92});
}

void BossModeMainMenuView::SetLuckyBlock() {
  theme::Pin(theme::CreateIcon(Content(), "gift"), {1, 1}, {-300, -270}, {400, 400});
  Localizer::ApplyLocalization(_message.Get(), "boss_mode_lucky_block_how_it_works");
}

void BossModeMainMenuView::SetStages(const Services& services, std::vector<BossModeStage> stages) {
  // The old rows go at once, so that the column never holds them together with the new ones.
  for (core::Transform& row : _stages->Children()) row.GetObject().DestroyNow();
  const BossModeStage* const playable = CurrentPlayableStage(stages);
  // Kept as a copy, since `stages` ends with this call but the info button can be clicked much
  // later.
  if (playable) _playable = *playable;
  for (const BossModeStage& stage : stages) AddStage(services, stage, &stage == playable);

  // Scrolls so that the playable row is in the middle, as far as the list allows. With a gap of 20
  // a step is 274; for ten stages in a room of 1000, `end` is 2740 - 20 - 1000 = 1720. The sixth
  // row's middle is 5 * 274 + 127 = 1497, so the position is 997. The first row would give -373,
  // which becomes 0.
  constexpr float step = kRow + theme::Gap;
  const float room = _scroll->GetRect().Size().y, end = float(stages.size()) * step - theme::Gap - room;
  const float middle = playable ? float(playable - stages.data()) * step + kRow / 2 : 0;
  // If all rows fit, `end` is negative; raising it to 0 keeps the upper limit from falling below
  // the lower one, which std::clamp requires.
  _scroll->SetPosition({0, std::clamp(middle - room / 2, 0.f, std::max(end, 0.f))});
}

// `isPlayable` differs from being current: once all stages are completed, the last one is playable
// but still looks completed.
void BossModeMainMenuView::AddStage(const Services& services, const BossModeStage& stage, bool isPlayable) {
  const bool isCurrent = stage.State == BossModeStageState::Current,
             isCompleted = stage.State == BossModeStageState::Completed;
  const Tone& tone = isCurrent ? Tone::Gold : isCompleted ? Tone::Stamina : Tone::Silver;
  Image& row = theme::CreatePanel(*_stages, {0, kRow}, isCurrent ? theme::OwnRow : theme::DarkRow);
  row.GetObject().name = "Stage" + std::to_string(stage.Stage);
  row.GetRect().SetHints({.least = {-1, kRow}});
  Image& plate =
      theme::Pin(theme::CreatePanel(row, {}, Surface(tone.Fill(), 24)), {0, 0.5f}, {104, 0}, {144, 144});
  if (isCompleted)
    theme::Place(theme::CreateIcon(plate, "check"), {}, {92, 92});
  else
    theme::CreateText(plate, std::to_string(stage.Stage), theme::Caption(tone, 76)).GetRect().Fill();
  theme::Lettering words = theme::Strong(isCurrent ? theme::Ink : core::Color::White, 52);
  words.style.leastScale = 0.6f;
  // The playable row's text moves up by 54 to leave room for the info button under it.
  theme::Pin(CreateLocalizedText(row, stage.DifficultyKey, words.At(Align::Left)), {0, 0.5f},
             {330, isPlayable ? 54.f : 0}, {270, 80});
  // The button's click passes on _playable and not this row's stage, so no other row may have one.
  if (isPlayable) {
    auto& info = theme::CreateIconButton<AnimatedButton>(row, "info", theme::ButtonStyle::Blue);
    info.GetObject().name = "Info";
    theme::Pin(info, {0, 0.5f}, {247, -46}, {104, 104}).Clicked.Add<&BossModeMainMenuView::OnInfo>(this);
  }

  // Prizes share the 560 between `from` and `to`, but get at most 210 each. Two prizes would have
  // 280 each and are held to 210, at the usual scale of 0.64. Four get 140 each, and their scale
  // shrinks with the step to 0.64 * 140 / 210, about 0.43. Counting at least one prize avoids a
  // division by zero.
  constexpr float from = 465, to = 1025, widest = 210, usual = 0.64f;
  const std::vector<Prize> prizes = PrizesOf(stage.Reward, stage.ArenaTourId);
  const float step = std::min((to - from) / float(std::max<size_t>(prizes.size(), 1)), widest);
  const float scale = usual * step / widest;
  // Lines the cards up on the right. With four prizes the centres run from 70 - 560 - 12 = -502 to
  // -82, so the last card's space ends 12 from the row's edge.
  float x = step / 2 - step * float(prizes.size()) - 12;  // from the row's right edge
  for (const Prize& prize : prizes) {
    auto& card = services->WidgetFactory->GetSquareRewardCard(row, prize.Id, prize.Amount);
    theme::Pin(card, {1, 0.5f}, {x, 0}, SquareCardView::Size)
        .GetTransform()
        .SetLocalScale(core::Vector3::One * scale);
    x += step;
  }
}

void BossModeMainMenuView::SetTimer(int64_t secondsToEnd) { _countdown->SetRemainingTime(secondsToEnd); }

// The controller

static Services ServicesOf(const HubRef& hub) { return hub->Services; }

BossModeMainMenuViewController::BossModeMainMenuViewController(const HubRef& hub)
    : ScreenViewController(BossModeMainMenuView::Create()),
      _hub(hub),
      _rewards(core::Make<RewardHandler>(hub->Services)) {
  TView().PlayClicked.Add<&BossModeMainMenuViewController::OnPlay>(this);
  TView().HelpClicked.Add<&BossModeMainMenuViewController::OnHelp>(this);
  TView().InfoClicked.Add<&BossModeMainMenuViewController::OnInfo>(this);
  // The kind of event is chosen once here, while stages and time are read again as the cache
  // changes.
  if (Event().BossModeType() == metagame::BossModeType::Giant)
    TView().SetGiantCharacter(ServicesOf(hub), Event().GiantCharacterId(), Event().GiantMessageKey());
  else
    TView().SetLuckyBlock();
  // The view owns the callback because it holds a reference to the view's ground.
  TView().Own(LoadBossModeAssets(ServicesOf(hub), Event().CustomizationAsset())
                  ->ApplyToCallback([&ground = TView().Ground()](const auto& look) {
                    if (look) ground.surface = Surface(Fill::Of(look->HeaderBackground));
                  }));
}

// Looks the event up anew on each call, so that code running after a wait sees the cache as it is
// then.
const metagame::MetagameBossModeCache& BossModeMainMenuViewController::Event() const {
  return *_hub->Services->Caches->EventsCache->BossModeCache();
}

void BossModeMainMenuViewController::Present() {
  _hub->Wallet->AddStaticOnView(TView());
  // The wallet is added on each call, but the steps below must happen once: a second run would
  // start another countdown and another claim.
  if (std::exchange(_hasEntered, true)) return;
  // Comes before ClaimPendingReward, which shows its rewards through this handler.
  _rewards->Bind(*this, _hub->Wallet, OriginOfGains(*_hub));
  _observing = _hub->Services->Caches->EventsCache->BossModeCache()->AddCacheObserverCallback(
      [this](const auto&) { ShowStages(); });
  BossMatchReports::ReportKilledMatchIfAny(_hub->Services);
  CountDown().Forget();
  ClaimPendingReward().Forget();
}

// Cancels the running tasks and drops the observer before the base class closes the screen, since
// ShowStages needs the view.
void BossModeMainMenuViewController::Destroy() {
  _closing.Cancel();
  _observing = {};
  ScreenViewController::Destroy();
}

void BossModeMainMenuViewController::ShowStages() { TView().SetStages(_hub->Services, Event().Stages()); }

core::Task<> BossModeMainMenuViewController::CountDown() {
  while (View()) {
    // Reads the time from the cache on each pass, so a refresh that changes the event's end shows
    // up without a restart.
    TView().SetTimer(Event().SecondsToEnd());
    co_await core::Delay(0, _closing.Token());
  }
}

// Claims the reward of the last match, even if the player never saw the match end.
core::Task<> BossModeMainMenuViewController::ClaimPendingReward() {
  // Copied, because the task can go on after the controller and its _hub are gone.
  const Services services = _hub->Services;
  const core::CancelToken token = _closing.Token();
  const core::Task<bool> reporting = CreateBossModeClient(services).ReportUnacknowledgedWin();
  // Waits only for the order: the win should reach the back end before the refresh asks for the
  // event. Whether it succeeded isn't looked at; HasPendingReward decides after the refresh.
  co_await reporting.Ended();
  if (token.IsCancelled()) co_return;
  const auto refreshing = services->Caches->EventsCache->RefreshEvents();
  co_await refreshing.Ended();
  if (token.IsCancelled() || _isBusy) co_return;  // if a match is starting, the reward comes after it
  if (Event().HasPendingReward()) {
    // Keeps Play from starting a match while the reward is claimed and shown.
    _isBusy = true;
    metagame::MetagameBossModeClient client = CreateBossModeClient(services);
    const core::Task<metagame::RewardList> claiming = client.ClaimReward();
    co_await claiming.Ended();
    // A failed claim or an empty list shows nothing and goes on to release _isBusy.
    if (claiming.HasSucceeded() && !claiming.Get().empty()) {
      if (token.IsCancelled()) co_return;
      const auto showing =
          _rewards->ShowRewardsAsync(claiming.Get(), metagame::RewardOrigin::BossModeMatch, token);
      co_await showing.Ended();
      showing.Forget();
      // Brings the cache up to date after the claim. It uses the local `services`, so it also
      // works if the screen was closed while the rewards were showing.
      services->Caches->EventsCache->RefreshEvents().Forget();
    }
    claiming.Forget();
  }
  if (!token.IsCancelled()) _isBusy = false;
}

core::Task<> BossModeMainMenuViewController::Play() {
  const core::CancelToken token = _closing.Token();
  const std::vector<BossModeStage>& stages = Event().Stages();
  const BossModeStage* const stage = CurrentPlayableStage(stages);
  // The order matters: without a stage the method returns before it sets _isBusy, which would
  // otherwise stay set. A second tap finds it set and returns.
  if (!stage || std::exchange(_isBusy, true)) co_return;
  // Checked on each tap, since the event can end while the menu is open.
  if (Event().IsAvailable()) {
    // `stage` points into the cache's list, which may change during the wait, so it isn't used
    // after this.
    const core::Task<> match = EnterMatchmaking(*_hub, BossSearch(_hub->Services, *stage));
    co_await match.Ended();
  } else {
    ShowToast(_hub->Services, "event_ended");
  }
  if (!token.IsCancelled()) _isBusy = false;
}

void BossModeMainMenuViewController::OnHelp() {
  // Both lists have the same length; otherwise the choice below would turn them into plain
  // pointers, which have lost it.
  static constexpr GuidePopupView::Page giant[] = {{"target", "boss_mode_giant_how_it_works"}},
                                        block[] = {{"gift", "boss_mode_lucky_block_how_it_works"}};
  const bool isGiant = Event().BossModeType() == metagame::BossModeType::Giant;
  PresentViewController(core::Make<GuidePopupViewController>(
      GuidePopupView::Create("BossModeRulesView", "boss_mode_event_name", isGiant ? giant : block)));
}

void BossModeMainMenuViewController::OnInfo(const BossModeStage& stage) {
  PresentViewController(CreateBossModeStatsInfoPopupViewController(_hub->Services, stage));
}

// Works out both lineups' stats twice, without and with the stage's changes, so that the panel can
// show the result and what the stage changed.
ViewController::Pointer CreateBossModeStatsInfoPopupViewController(const Services& services,
                                                                   const BossModeStage& stage) {
  const match::MatchData match = DescribeBossMatch(services, stage);
  const auto statsOf = [&](const match::PlayerGameplayProfile& player) {  // as shown during matchmaking
    return GetMatchAttributes(player, *services->Configs, services->Configuration);
  };
  const ItemAttributes own = statsOf(match.P1), usual = statsOf(match.P2);
  // The changes go into copies, because `own` and `usual` are still needed below for comparison.
  ItemAttributes player = own, giant = usual;
  ApplyStageToStats(services, stage, player, giant);

  PopupView& view = PopupView::Create("BossModeStatsInfoPopupView", stage.DifficultyKey);
  RectTransform& names = RectTransform::Create("Names", &view.Panel());
  names.GetObject().Add<Row>(StackStyle{.spacing = 24});
  for (const auto& [name, tone] : {std::pair(match.P1.Name, Tone::Player), {match.P2.Name, Tone::Opponent}})
    theme::CreatePill(names, name, tone).GetRect().SetSize({422, 76});
  auto& stats = PanelCompareStatsView::Create(view.Panel());
  stats.SetupAttributes(player, giant, services->Caches->PlayerCache->SlowdownFactor());
  stats.ShowChanges(CompareSide::Player, player, own);
  stats.ShowChanges(CompareSide::Opponent, giant, usual);
  return core::Make<PopupViewController<PopupView>>(view);
}

ViewController::Pointer CreateBossModeMainViewController(const HubRef& hub) {
  return core::Make<BossModeMainMenuViewController>(hub);
}

}  // namespace ui
