/*
 * Runs the popup of one court, in which the player picks a deck, may turn on double points, and
 * starts a match or pays to try again. The view builds all controls once and raises events; the
 * controller fills them from the caches and decides what happens. The court's data and state are
 * looked up afresh when needed, while the choice of double points is held in `_isDoubled`. From
 * Present on, changes to the lineup refresh the deck button. A match starts by closing the popup,
 * after which Played carries the court and that choice onward.
 */
#include "ui/screens/clubcontest/court_popup.h"

#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/popup/yes_no_popup.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/clubcontest/select_lineup_popup.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"

namespace ui {

using metagame::ClubSlamCourtState;

constexpr core::Vector2 kCharacterPlace{0, 42};  // on the button that chooses a deck

// Keeps the id as one string, shared by the inventory lookups and the equip calls.
static const std::string& DoublePointsId() {
  static const std::string id(metagame::MetagameBoostersConfig::kDoubleSPBoosterId);
  return id;
}

ClubSlamCourtSelectPopupView& ClubSlamCourtSelectPopupView::Create(
    const assets::CourtTypeCustomization& court) {
  auto& view =
      PopupView::Create<ClubSlamCourtSelectPopupView>("ClubSlamCourtSelectPopupView", court.CourtTypeNameKey);
  constexpr float width = 873;
  // The last padding is the top one, which keeps the content 32 below the popup's header.
  view.Panel().GetObject().Get<Column>()->SetStyle(
      {.spacing = 24, .padding = {64, 48, 64, HeaderHeight + 32}});
  Image& stage = theme::CreateStage(view.Panel(), {width, 400},
                                    Surface(Fill(court.LightColor, court.DarkColor), 36).Border(6));
  theme::Place(theme::CreateIcon(stage, court.Foreground), {-196, -6}, {410, 354});

  // The stage reaches 436 to each side of its centre. The court's picture covers -401 to 9 and
  // this button 56 to 396, so they stay apart and within the border.
  Image& deck = theme::Place(theme::CreatePanel(stage, {}, theme::DarkPanel), {226, 0}, {340, 344});
  deck.GetObject().name = "SelectLineup";
  view._deck = &deck;
  deck.GetObject().Add<AnimatedButton>().Clicked.Add<&ClubSlamCourtSelectPopupView::SelectLineupClicked>(
      &view);
  view._character = &theme::Place(theme::CreateIcon(deck, ""), kCharacterPlace, {230, 230});
  view._characterName = &theme::CreateText(deck, "", theme::Caption(theme::Tone::Player, 40));
  view._characterName->GetRect().Fill(70, 14, 20, 264);
  view._swap = &theme::Pin(theme::CreateIcon(deck, "swap"), {0, 0}, {44, 48}, {52, 52});

  view.AddText(court.CourtDescriptionNameKey, theme::Plain(theme::SoftInk, 38).Wrapped());
  RectTransform& rewards = RectTransform::Create("Rewards", &view.Panel());
  rewards.SetSize({width, ClubSlamRewardHolderView::Size.y});
  rewards.GetObject().Add<Row>(StackStyle{.spacing = 33});
  view._win = &ClubSlamRewardHolderView::Create(rewards, "Win", "league_points_info_winner");
  view._loss = &ClubSlamRewardHolderView::Create(rewards, "Loss", "league_points_info_loser");
  // Bears the winner's heading too, because it stands in for the other two boxes when the player
  // tries again.
  view._again = &ClubSlamRewardHolderView::Create(rewards, "Again", "league_points_info_winner");

  view._doublePoints =
      &theme::CreatePanel(view.Panel(), {width, 112}, Surface(theme::Ink.WithAlpha(0.08f), 32));
  view._doublePoints->GetObject().name = "DoublePoints";
  view._doublePoints->takesTouches = false;
  CreateLocalizedText(*view._doublePoints, "booster_double_slam_points_name",
                      theme::Strong(theme::Ink, 40).At(Align::Left))
      .GetRect()
      .Fill(32, 0, 330, 0);
  view._owned =
      &theme::CreateText(*view._doublePoints, "", theme::Strong(theme::SoftInk, 44).At(Align::Right));
  view._owned->GetObject().name = "Owned";
  view._owned->GetRect().Fill(540, 0, 216, 0);
  view._switch = &theme::CreateSwitch(*view._doublePoints, Surface(theme::Rgb(0x7BD61B), 100));
  view._switch->GetObject().name = "Switch";
  theme::Pin(*view._switch, {1, 0.5f}, {-104, 0}, theme::RectOf(*view._switch).Size());
  view._switch->Changed.Add<&ClubSlamCourtSelectPopupView::DoublePointsSwitched>(&view);

  view._levelCap = &theme::CreatePill(view.Panel(), "", theme::Tone::Gold);
  view._levelCap->GetObject().name = "LevelCap";
  view._levelCap->GetRect().SetSize({620, 60});
  view._play = &view.AddButton("Play", "home_play_button", view.PlayClicked, theme::ButtonStyle::Green);
  // Has no caption until SetupMatch, which knows the price.
  view._tryAgain = &view.AddButton("TryAgain", "", view.TryAgainClicked, theme::ButtonStyle::Orange);
  view._footer = &view.AddText("club_slam_try_again_message", theme::Plain(theme::SoftInk, 34).Wrapped());
  return view;
}

void ClubSlamCourtSelectPopupView::SetupMatch(const metagame::ClubSlamCourtData& court, bool isTryAgain,
                                              const metagame::MetagameClubSlamConfig& rules) {
  // A box is shown if its last value equals isTryAgain. A first try thus shows Win and Loss and
  // hides Again; a retry does the reverse, with the winner's reward in Again. All three are filled
  // either way.
  for (const auto& [box, reward, isForTryAgain] : {std::tuple(_win, court.WinnerReward, false),
                                                   {_loss, court.LoserReward, false},
                                                   {_again, court.WinnerReward, true}}) {
    box->SetupView(reward, rules.SoftCurrencyMatchRewardEnabled);
    box->GetObject().SetActive(isForTryAgain == isTryAgain);
  }
  _play->GetObject().SetActive(!isTryAgain);
  _tryAgain->GetObject().SetActive(isTryAgain);
  _footer->GetObject().SetActive(isTryAgain);
  // The footer is seen only on a retry, and its text depends on whether score optimization is
  // enabled.
  Localizer::ApplyLocalization(_footer.Get(), rules.EnableScoreOptimization
                                                  ? "club_slam_try_again_message_score_optimization"
                                                  : "club_slam_try_again_message");
  Localizer::ApplyLocalization(&theme::CaptionOf(*_tryAgain), "club_slam_try_again_button",
                               {core::FormatNumber(court.TryAgainCost, "N0")});
}

void ClubSlamCourtSelectPopupView::SetupDeckButton(const SlamPlace& character) {
  _deck->surface.fill = character.Fill;
  // Has to come after the new fill, since the colour is chosen to be readable on the panel as it
  // is now.
  _swap->color = theme::ReadableOn(*_deck, *_swap);
  _character->sprite = character.Picture;
  _character->color = core::Color::White.WithAlpha(character.Opacity);
  // Passes the place at which the picture was built, so that the adjustment starts from the same
  // point on every refresh.
  character.Layout.CharacterButtonDetailsAdjustment.AdjustImage(*_character, kCharacterPlace);
  Localizer::ApplyLocalization(_characterName.Get(), character.Name);
}

void ClubSlamCourtSelectPopupView::SetupButtonHeader(std::optional<int32_t> levelCap) {
  _levelCap->GetObject().SetActive(levelCap.has_value());
  if (levelCap)
    Localizer::ApplyLocalization(&theme::CaptionOf(*_levelCap), "tournaments_card_level_cap", {*levelCap});
}

// No value means that the booster is not offered at all and hides the whole strip. A count of 0
// still shows it, as "x0".
void ClubSlamCourtSelectPopupView::SetupDoublePoints(std::optional<int32_t> owned, bool isOn) {
  _doublePoints->GetObject().SetActive(owned.has_value());
  _owned->SetText("x" + std::to_string(owned.value_or(0)));
  SetDoublePoints(isOn);
  ShowDoubleRewards(isOn);
}

void ClubSlamCourtSelectPopupView::SetDoublePoints(bool isOn) {
  _switch->SetOn(isOn);
  _owned->color.a = isOn ? 1 : 0.6f;
}

void ClubSlamCourtSelectPopupView::ShowDoubleRewards(bool isDoubled) {
  // Includes the hidden boxes, so the caller need not know which kind of match is set up.
  for (const auto& box : {_win, _loss, _again}) box->SetSpBooster(isDoubled);
}

ClubSlamCourtSelectPopupViewController::ClubSlamCourtSelectPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, metagame::ClubSlamCourt court)
    : PopupViewController(ClubSlamCourtSelectPopupView::Create(
          assets::ClubSlamAssetsFactory(services->AssetBundleLibrary).GetCourtCustomizationForType(court))),
      _services(services),
      _wallet(std::move(wallet)),
      _court(court),
      _lineup(core::Make<SlamLineup>(services, *this, "ClubSlamCourtPopup")) {
  using Self = ClubSlamCourtSelectPopupViewController;
  ClubSlamCourtSelectPopupView& view = TView();
  view.PlayClicked.Add<&Self::OnPlay>(this);
  view.TryAgainClicked.Add<&Self::OnTryAgain>(this);
  view.SelectLineupClicked.Add<&Self::OnSelectLineup>(this);
  const metagame::MetagameClubSlamConfig& rules = *services->Configs->ClubSlamConfig;
  view.SetupMatch(Court(), IsTryAgain(), rules);

  const metagame::BoosterInfo booster = (*services->Caches->PlayerBoosterInventoryCache)[DoublePointsId()];
  // The player may arrive with the booster already equipped. It counts as on only if the rules
  // enable it and nothing speaks against it; otherwise the switch starts off, and OnPlay takes the
  // booster off before the match.
  _isDoubled = rules.DoubleSPBoosterEnabled && booster.IsEquipped && ReasonAgainstDoublePoints().empty();
  view.SetupDoublePoints(rules.DoubleSPBoosterEnabled ? std::optional(booster.Quantity) : std::nullopt,
                         _isDoubled);
  // Added after the switch has its first state, so that setting it up cannot be taken for a choice
  // by the player.
  view.DoublePointsSwitched.Add<&Self::OnDoublePoints>(this);
}

// Throws if the cache has no such court. The reference points into the cache, so look it up again
// rather than keep it across a wait.
const metagame::ClubSlamCourtData& ClubSlamCourtSelectPopupViewController::Court() const {
  return _services->Caches->ClubSlamCache->CourtData().at(_court);
}
bool ClubSlamCourtSelectPopupViewController::IsTryAgain() const {
  // Any state but Available counts as a retry. The clock is read on each call, so the answer can
  // change while the popup is open.
  return Court().CourtState(_services->Clock->Now()) != ClubSlamCourtState::Available;
}

void ClubSlamCourtSelectPopupViewController::Present() {
  PopupViewController::Present();
  _wallet->AddStaticOnView(TView());
  // Drops the observers of an earlier Present; otherwise each change would refresh the popup
  // several times.
  _observing.clear();
  _observing.push_back(_lineup->Cache().AddCacheObserverCallback([this](const auto&) { Refresh(); }));
  _observing.push_back(_lineup->Cache().ActiveLineupChanged.Add([this](int32_t) { Refresh(); }));
}

void ClubSlamCourtSelectPopupViewController::Refresh() {
  TView().SetupDeckButton(_lineup->ActivePlace());
  const auto deck = _lineup->ActiveDeck();
  const int32_t cap = _services->Caches->ClubSlamCache->MatchLevelCap();
  // The pill appears only if there is a cap, a deck is active and the cap really affects that
  // deck. A cap of 0 means none.
  TView().SetupButtonHeader(cap > 0 && deck && deck->Cap(cap).Capped ? std::optional(cap) : std::nullopt);
}

void ClubSlamCourtSelectPopupViewController::OnSelectLineup() {
  // No result is awaited: a new choice comes back through the lineup observers set in Present.
  PresentViewController(core::Make<ClubSlamSelectLineupPopupViewController>(_services, _court));
}

// Into the match

void ClubSlamCourtSelectPopupViewController::OnPlay() {
  // A resting deck cannot play, so the popup explains this and stays open. A paid retry passes
  // through this check too.
  if (_lineup->IsActiveResting())
    return _lineup->Explain("club_slam_deck_on_cooldown", "club_slam_deck_on_cooldown_popup_message",
                            /*isError=*/true);
  const bool isEquipped = (*_services->Caches->PlayerBoosterInventoryCache)[DoublePointsId()].IsEquipped;
  // Brings the inventory in line with the switch, for a booster that was equipped but could not be
  // used here. The opposite case needs nothing, since SwitchDoublePoints equips at once.
  if (isEquipped && !_isDoubled) CreateItemClient(_services)->EquipBooster(DoublePointsId(), false).Forget();
  // Played is raised from the closing callback, by which time the controller may be gone, hence
  // the check.
  Close([self = core::Ref<ClubSlamCourtSelectPopupViewController>(this)] {
    if (self) self->Played(self->_court, self->_isDoubled);
  });
}

// Only checks that the player has enough gems: the search for the match reserves them.
core::Task<> ClubSlamCourtSelectPopupViewController::TryAgain() {
  // With a cost of 20 and 15 gems, 5 are missing and are offered for sale. With 20 gems the result
  // is 0 and play begins.
  const int32_t missing = Court().TryAgainCost - _services->Caches->PlayerCache->HardCurrency();
  if (missing <= 0) co_return OnPlay();
  const core::Task<bool> offer = OfferGems(
      core::Ref<ViewController>(this), _services,
      {.MissingGems = missing, .Location = "ClubSlamMatchRetry", .Reason = "ClubSlamMatchRetryPurchase"},
      _wallet);
  // The answer is not used: even after a purchase, the player has to press the button again.
  // Nothing of the controller is touched after this wait.
  co_await offer;
}

// Double points

std::string_view ClubSlamCourtSelectPopupViewController::ReasonAgainstDoublePoints() const {
  // Returns the text key of the first reason that applies, or an empty string if double points may
  // be used. The order decides which message is shown: a player who is ineligible and also owns
  // none is told about eligibility.
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  if (!caches.ClubSlamCache->Cycle().EligibleToEarnPoints) return "club_slam_ineligible_for_double_sp";
  if ((*caches.PlayerBoosterInventoryCache)[DoublePointsId()].Quantity < 1)
    return "club_slam_out_of_double_SP_no_store";
  if (caches.ClubSlamCache->DoubleSPBoosterForbidden())
    return "club_slam_double_sp_event_already_activated_message";
  return "";
}

void ClubSlamCourtSelectPopupViewController::SetDoubled(bool isDoubled) {
  // Set before the switch is moved, so that if the switch reports the change, SwitchDoublePoints
  // finds nothing to do and returns.
  _isDoubled = isDoubled;
  TView().ShowDoubleRewards(isDoubled);
  TView().SetDoublePoints(isDoubled);
}

// The first two times, asks the player whether to spend the booster.
core::Task<> ClubSlamCourtSelectPopupViewController::SwitchDoublePoints(bool isOn) {
  if (isOn == _isDoubled) co_return;
  const core::Ref<ClubSlamCourtSelectPopupViewController> self = this;
  const Services services = _services;
  if (isOn) {
    if (const std::string_view reason = ReasonAgainstDoublePoints(); !reason.empty()) {
      ShowToast(services, reason);
      // The player's touch has already moved the switch, so it has to be put back.
      co_return SetDoubled(false);
    }
    const auto slam = services->Caches->ClubSlamCache;
    if (slam->ShouldSeeDoubleSPTutorial()) {
      // Marked before the answer is known, so a refusal or a closed question counts as seen too.
      slam->MarkSeenDoubleSPTutorial();
      const int32_t owned = (*services->Caches->PlayerBoosterInventoryCache)[DoublePointsId()].Quantity;
      const core::Task<bool> answer =
          AskYesOrNo(*this, {Localizer::Localize("booster_double_slam_points_name"),
                             Localizer::Localize("club_slam_double_sp_question", {owned})});
      const bool wantsIt = co_await answer;
      // The popup may have closed while the question was open; then the booster is left as it was.
      if (!self) co_return;
      if (!wantsIt) co_return SetDoubled(false);
    }
  }
  // Turning double points off comes straight here, without reasons or questions. The display
  // changes at once, and the request to the server is not awaited.
  SetDoubled(isOn);
  CreateItemClient(services)->EquipBooster(DoublePointsId(), isOn).Forget();
}

}  // namespace ui
