#include "ui/screens/clubs/create_tab.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/feature_assets.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/session_clients.h"
#include "net/metagame/failure.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/social/social_hub.h"

namespace ui {

ClubCreateTabView& ClubCreateTabView::Create() {
  RectTransform& whole = RectTransform::Create("ClubCreateTabView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<ClubCreateTabView>();
  const theme::ScrollColumn column = theme::CreateScrollColumn(whole);
  column.content.GetObject().Get<Column>()->SetStyle(
      {.spacing = 26, .padding = Padding::Sides(theme::Margin, 12), .align = 1, .stretch = true});
  view._clubCreateBanner = &ClubCreateBanner::Create(column.content, "club_create_banner");
  Image& panel = theme::CreatePanel(column.content, {}, theme::Panel);
  panel.GetObject().Add<Column>(StackStyle{.padding = {36, 36, 36, 36}, .align = 1, .stretch = true});
  view._clubFormView = &ClubFormView::Create(panel);
  return view;
}

ClubCreateTabViewController::ClubCreateTabViewController(const HubRef& hub)
    : SocialHubTab(ClubCreateTabView::Create()), _hub(hub) {
  TView().Banner().Setup(hub->Services);
  TView().Form().SendClicked.Add<&ClubCreateTabViewController::OnSend>(this);
  ConnectFormPickers(TView().Form(), hub->Hub, hub->Services);
}

std::shared_ptr<ClubCreateTabViewController> CreateCreateClubTabViewController(const HubRef& hub) {
  return core::Make<ClubCreateTabViewController>(hub);
}

LocalizedString ClubCreateTabViewController::GetName() const {
  return Localizer::Localize("club_create_tab_tab_name");
}

// Starts with a new form each time.
void ClubCreateTabViewController::Present() {
  const Services& services = _hub->Services;
  const assets::ClubsAssets& looks = services->FeatureAssets->ClubBadges();
  ClubFormContent content{.Language = PlayersLanguage()};
  if (!looks.Badges.empty() && !looks.BadgeBackgrounds.empty())
    content.Badge = {looks.Badges.front().Name, looks.BadgeBackgrounds.front().Name};
  TView().Form().Setup(
      content, LimitsOfClubs(services),
      Localizer::Localize("social_create", {services->Configs->ClubsConfig->CreateBuyInfo.HardCurrency}),
      /*canRename=*/true);
  TView().Form().SetSending(services->Clients->Club->WaitingForCreateClubResponse());
}

core::Task<> ClubCreateTabViewController::CreateClub() {
  const HubRef hub = _hub;
  const Services services = hub->Services;
  const int32_t price = services->Configs->ClubsConfig->CreateBuyInfo.HardCurrency;
  if (services->Caches->PlayerCache->HardCurrency() < price) {
    const GemsPromotion promotion{
        .MissingGems = price, .Location = "CreateClubMenu", .Reason = "GemsPromotionForCreateClub"};
    OfferGems(hub->Hub, services, promotion, hub->Wallet).Forget();
    co_return;
  }
  TView().Form().SetSending(true);
  const core::Task<metagame::Club> creating =
      services->Clients->Club->CreateClub(TView().Form().Content().ToSettings());
  // `this` isn't captured: as soon as the club exists, the social tab removes this page.
  creating.Then([hub, services](const core::Task<metagame::Club>& task) {
    if (!task.HasSucceeded()) return;
    services->Analytics->ClubCreated(task.Get().Id);
    if (hub) hub->Hub->GetViewControllerByType<SocialHubViewController>()->GoTo(SocialTab::Chat);
  });
  co_await creating.Ended();
  TView().Form().SetSending(false);
  if (creating.HasSucceeded()) co_return;
  const std::string_view key = metagame::ClubsErrorCodeParser::CodeToLocalizationKey(
      net::CodeOf(creating), {.InvalidText = "club_info_invalid_text",
                              .NameTaken = "club_name_taken",
                              .ClubNotFound = "club_not_found",
                              .Conflict = "generic_request_error",
                              .Default = "club_creation_failed_popup_message"});
  PopupUtil::PresentPopup(
      *hub->Hub,
      ErrorPopupStyle(Localizer::Localize("club_creation_failed_popup_title"), Localizer::Localize(key)),
      Localizer::Localize("popup_button_ok"));
}

}  // namespace ui
