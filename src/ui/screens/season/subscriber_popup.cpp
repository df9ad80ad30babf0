/*
 * Builds two popups about the pro pass: one lists its perks and prizes, the other addresses its
 * holders at the start or end of a season. Each view's Create lays out the fixed parts, and its
 * Setup fills them and fits the card to what is visible. The two functions at the end connect
 * views, caches and configs. The subscriber controller also reports its showing and its closing to
 * analytics as a pair.
 */
#include "ui/screens/season/subscriber_popup.h"

#include "analytics/rudara_analytics.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/rewards_summary.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/premium.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

using Subscriber = BattlePassSubscriberPopupViewController;

// The prize area hangs on the card's bottom edge and gets its height only in Setup. Its caption
// takes the upper 60 units, and the list leaves 72 free for it.
BattlePassInfoPopupView& BattlePassInfoPopupView::Create() {
  auto& view = BattlePassPopupView::Create<BattlePassInfoPopupView>("BattlePassInfoPopupView");
  view._perks = &BattlePassPerksSummaryView::Create(view.Contents());
  view._prizes = &RectTransform::Create("Prizes", &view.Card());
  view._prizes->SetAnchors({0, 0}, {1, 0});
  Text& caption = CreateLocalizedText(*view._prizes, "pass_all_prizes",
                                      theme::Strong(theme::PaleGold, 42).At(Align::Left));
  caption.GetRect().SetAnchors({0, 1}, {1, 1});
  caption.GetRect().SetOffsets({0, -60}, {0, 0});
  RectTransform& list = RectTransform::Create("List", view._prizes.Get());
  list.Fill(0, 0, 0, 72);
  view._rewards = &BattlePassRewardsSummaryView::Create(list);
  // Setup counts rows for two columns, so both numbers must change together.
  view._rewards->SetColumns(2);
  return view;
}

void BattlePassInfoPopupView::Setup(const metagame::PremiumPerksConfig& perks,
                                    const metagame::RewardsSummary& rewards) {
  _perks->ApplyPremiumPerks(perks);
  _rewards->SetRewards(rewards);
  // Rounds up to whole rows of 78 below the caption's 72: 5 prizes take 3 rows, so the height is
  // 306, the area spans 36 to 342 and FitTo gets 382. SetRewards has to run first, since
  // TotalVisible counts what it shows.
  const float height = 72 + float((_rewards->TotalVisible() + 1) / 2) * 78;
  _prizes->SetOffsets({48, 36}, {-48, 36 + height});
  FitTo(_perks->TotalVisible(), height + 76);
}

BattlePassSubscriberPopupView& BattlePassSubscriberPopupView::Create(std::string_view buttonKey) {
  auto& view = BattlePassPopupView::Create<BattlePassSubscriberPopupView>("BattlePassSubscriberPopupView");
  view._isForSubscribers = true;
  view._perks = &BattlePassPerksSummaryView::Create(view.Contents());
  AnimatedButton& button = CreateTextButton(view.Card(), "Continue", buttonKey, theme::ButtonStyle::Green);
  theme::Pin(button, {0.5f, 0}, {0, 124}, {640, theme::ButtonHeight});
  // The click goes straight on to the view's event, to which the controller adds Continue.
  button.Clicked.Add<&BattlePassSubscriberPopupView::ContinueClicked>(&view);
  return view;
}

void BattlePassSubscriberPopupView::Setup(const metagame::PremiumPerksConfig& perks) {
  _perks->ApplyPremiumPerks(perks);
  FitTo(_perks->TotalVisible(), 230);
}

// The base is built before _occasion, so the button's key is chosen from the parameter.
Subscriber::BattlePassSubscriberPopupViewController(const Services& services, Season season,
                                                    std::string location, Occasion occasion)
    : BattlePassPopupViewController(BattlePassSubscriberPopupView::Create(
                                        occasion == Occasion::SeasonStart ? "start_season" : "keep_playing"),
                                    services, std::move(season)),
      _location(std::move(location)),
      _occasion(occasion) {
  const char* key =
      occasion == Occasion::SeasonStart ? "season_start_popup_message" : "season_end_popup_message";
  // The parameter season was moved into the base, so the number has to come from _season.
  TView().SetMessage(Localizer::Localize(key, {_season->Season.Numeration}));
  TView().Setup(services->Caches->PremiumCache->Perks());
  TView().ApplyLayout(services);
  TView().ContinueClicked.Add<&Subscriber::Continue>(this);
}

BattlePassSubscriptionPopupType Subscriber::Type() const {
  using enum BattlePassSubscriptionPopupType;
  return _occasion == Occasion::SeasonStart ? BattlePassSubscriberPopupWithSeasonStart
                                            : BattlePassSubscriberPopupWithSeasonEnd;
}

void Subscriber::Present() {
  BattlePassPopupViewController::Present();
  // The flag lets the first Present report and keeps later ones silent until Destroy clears it.
  if (!std::exchange(_isReported, true))
    _services->Analytics->SubscriptionPopupShow(nullptr, _location, "", Type(), /*isAutoShow=*/true, nullptr);
}

// Reports a close only after a reported show, so a second Destroy reports nothing. The base runs
// last, after the report has used the services.
void Subscriber::Destroy() {
  if (std::exchange(_isReported, false) && _services)
    _services->Analytics->SubscriptionPopupClose(_location, Type(), /*isAutoShow=*/true);
  BattlePassPopupViewController::Destroy();
}

std::shared_ptr<BattlePassPopupViewController<BattlePassInfoPopupView>>
CreateBattlePassInfoPopupViewController(const Services& services,
                                        std::shared_ptr<metagame::PlayerSeason> season) {
  // The prizes are gathered before season is moved into the popup. The pointer must not be null.
  std::vector<metagame::PackReward> rewards;
  for (const auto& milestone : season->RewardsTrack.PremiumTrack.Milestones)
    rewards.push_back(milestone.Rewards);
  auto popup = core::Make<BattlePassPopupViewController<BattlePassInfoPopupView>>(
      BattlePassInfoPopupView::Create(), services, std::move(season));
  popup->TView().ApplyLayout(services);
  popup->TView().SetMessage(Localizer::Localize("pass_info_message"));
  popup->TView().Setup(
      services->Caches->PremiumCache->Perks(),
      metagame::RewardsSummary(rewards, *services->Configs->ItemsConfig, *services->Configs->BagsConfig));
  return popup;
}

// The season is fixed at the call to the one that the cache gives as current.
std::shared_ptr<Subscriber> CreateBattlePassSubscriberPopupViewController(const Services& services,
                                                                          std::string location,
                                                                          Subscriber::Occasion occasion) {
  return core::Make<Subscriber>(services, services->Caches->SeasonCache->CurrentSeason(), std::move(location),
                                occasion);
}

}  // namespace ui
