#include "analytics/rudara_analytics.h"
#include "assets/characters/look.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/text.h"
#include "engine/ui/layout.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "platform/pages/native_view_controller.h"
#include "presentation/characters/character_menu_visual.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/page_looks.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/kit/screen_view.h"
#include "ui/kit/tabbed_screen_view.h"
#include "ui/kit/text_box_scaler.h"
#include "ui/kit/web_page_view.h"
#include "ui/screens/common/basic_view_controller_factory.h"
#include "ui/screens/common/change_player_name.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/common/event_widget.h"
#include "ui/screens/common/guide_popup.h"
#include "ui/screens/common/info_popup.h"
#include "ui/screens/common/player_row.h"
#include "ui/screens/common/player_title.h"
#include "ui/screens/common/quest_banner.h"
#include "ui/screens/common/rating.h"
#include "ui/screens/common/remote_download_popup.h"
#include "ui/screens/common/start_up_popups.h"
#include "ui/screens/common/video_player_view.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/screen_list.h"
#include "ui/support/customer_support.h"
#include "ui/theme/widgets.h"

namespace ui {

namespace {

ViewController::Pointer MakeConnectionError(const Services&) {
  using Make = GenericPopupFactory;
  const auto text = [](std::string_view key) { return Localizer::Localize(key); };
  const auto popup = core::Make<GenericPopupViewController>();
  popup->SetupTwoButtons(
      ErrorPopupStyle(text("build_connection_error_title"), text("build_connection_error_message")),
      Make::CreateConfirmButton(text("build_popup_try_again_button"), nullptr),
      Make::CreateConfirmButton(text("build_popup_support_button"), nullptr, theme::ButtonStyle::Orange),
      Make::CreateNullButton());
  return popup;
}

ViewController::Pointer MakeLoading(const Services& services) {
  return std::dynamic_pointer_cast<ViewController>(services->BasicFactory->CreateLoadingViewController());
}

ViewController::Pointer MakeHelpCenter(const Services&) {
  using Support = support::DefaultCustomerSupport;
  return ShownBy(
      [] {
        Support::Initialize();
        Support::ShowHelpCenter();
      },
      Support::Reset);
}

ViewController::Pointer MakeWebPage(const Services&) {
  const core::Ref<Canvas> canvas = &Canvas::Create("Page", 9000);
  const auto page = core::Make<WebPageView>(
      foundation::INativeWebView::Settings{.host = &canvas->GetObject(), .background = core::Color::White});
  page->LoadHtml(R"(<h1>Welcome to the club</h1>
      <p>This week every match on the clay courts counts twice. Your first bag is on us.</p>
      <a href="rudara-claim://gift">Claim</a> <p>See you on court!</p>)");
  return ShownBy([page] { page->Show(false, 0); }, [page, canvas] { canvas->GetObject().Destroy(); });
}

// An operators' popup, whose page and pictures are in one folder, as after a download.
ViewController::Pointer MakeOperatorsPopup(const std::string& id, const std::vector<std::string>& prices = {},
                                           std::chrono::seconds countdown = {}) {
  using Options = std::filesystem::copy_options;
  const auto folder = core::Folders::Data() / "popup" / id;
  std::filesystem::create_directories(folder);
  std::filesystem::copy(core::Folders::Content() / "popups" / id, folder,
                        Options::recursive | Options::overwrite_existing);
  const core::DateTime end = core::DateTime::Now() + std::chrono::hours(9) + std::chrono::minutes(12);
  const std::string file = Localization::GetSelectedLanguageId() + ".html";
  std::string page = core::Replace(core::ReadFile(folder / file).value(), "{{endDate}}", end.Format("O"));
  for (size_t i = 0; i < prices.size(); ++i)
    page = core::Replace(page, "{{offer-price-" + std::to_string(i + 1) + "}}", prices[i]);
  for (const auto& picture : std::filesystem::directory_iterator(folder))
    page =
        core::Replace(page, "{{" + picture.path().stem().string() + "}}", picture.path().filename().string());
  core::ReplaceFile(folder / "index.html", page);

  platform::PageLooks looks = GamePageLooks();
  looks.ShrinkLabels = false;  // as on the platform, to reveal labels that don't fit
  const auto view = core::Make<platform::NativeViewController>(std::move(looks));
  view->Countdown = countdown;
  view->Load(folder / "index.html");
  while (view->IsLoading()) {
    core::DispatchQueue::WaitForPost(std::chrono::seconds(1));
    core::DispatchQueue::Run();
  }
  return ShownBy([view] { view->Show(); }, [view] { view->Dispose(); });
}
ViewController::Pointer MakeRulePopup(const Services&) { return MakeOperatorsPopup("well-played"); }
ViewController::Pointer MakeJourneyPopup(const Services&) { return MakeOperatorsPopup("cup-half"); }
ViewController::Pointer MakePromotion(const Services&) { return MakeOperatorsPopup("harborline"); }
ViewController::Pointer MakeWelcomeOffer(const Services&) { return MakeOperatorsPopup("welcome", {"$1.99"}); }
ViewController::Pointer MakeGemRush(const Services&) {
  return MakeOperatorsPopup("gem-rush", {"$0.99", "R$ 24,90", "COL$ 44.900"}, std::chrono::seconds(3));
}

ViewController::Pointer MakeDownload(const Services&) {
  auto& view = RemoteDownloadPopupView::Create({}, 34'500'000);
  view.SetupProgress(19'200'000);
  return core::Make<PopupViewController<RemoteDownloadPopupView>>(view);
}

// A download that fails, because its bundle doesn't exist.
ViewController::Pointer MakeFailedDownload(const Services& services) {
  const auto downloader =
      core::Make<assets::Downloader>(std::array<std::string, 1>{"unpublished"}, services->AssetBundleLibrary);
  downloader->StartDownload().Forget();
  return core::Make<RemoteDownloadPopupViewController>(downloader, RemoteDownloadTexts{},
                                                       WhileDownloading::Cancel);
}

// The wallet over a screen, with coins flying to it.
ViewController::Pointer MakeWallet(const Services& services) {
  auto& ground = Canvas::Create("Ground").GetObject().Add<CanvasView>();
  theme::CreateBackground(ground);
  struct Screen final : ViewControllerImplementation<CanvasView> {
    Screen(CanvasView& view, std::shared_ptr<WalletViewController> wallet)
        : ViewControllerImplementation(view), _wallet(std::move(wallet)) {}
    void Present() override {
      AttachViewController(_wallet, RelativeViewPlacement::Above);
      _wallet->SetupCallbacks([] {}, [] {}, [] {});
      _wallet->AddOnView(TView());
      _wallet->TView().ShowTokens(true);
      _wallet->ShowGains(500, 20, {});
    }
    const std::shared_ptr<WalletViewController> _wallet;
  };
  return core::Make<Screen>(ground, CreateWalletViewController(services));
}

ViewController::Pointer MakeNameChange(const Services& services) {
  return CreateChangePlayerNameViewController(services, std::make_shared<NullWalletViewController>());
}

// Two champions, each in a picture of their own, and a racket for sale.
ViewController::Pointer MakeModels(const Services& services) {
  const auto& items = *services->Configs->ItemsConfig;
  const auto lookOf = [&](size_t character) {
    const auto& all = items.GetAllItemsOfType(metagame::ItemType::CHARACTER);
    return services->ItemAssets->GetLook(
        assets::ItemAssetsFactory::OfferItems(all[character]->Id, items, /*equipShoes=*/true), "");
  };
  auto& ground = Canvas::Create("Models").GetObject().Add<CanvasView>();
  theme::CreateBackground(ground);
  for (const size_t i : {0, 1}) {
    auto& picture = CharacterPicture::Create(ground, {540, 1000});
    theme::RectOf(picture).SetOffset({i ? 270.f : -270.f, 420});
    picture.Setup(lookOf(i)).TriggerTaunt();
  }
  auto& bust = CharacterPicture::Create(ground, {540, 420}, CharacterPicture::Bust);
  theme::RectOf(bust).SetOffset({-270, -500});
  bust.Setup(lookOf(2), /*forceLookAt=*/true);
  auto& racket = UIRacketBuilder::Create(ground, {420, 420});
  theme::RectOf(racket).SetOffset({280, -500});
  racket.Setup(lookOf(3), 1, /*shadowEnabled=*/true);
  racket.Animate();
  return core::Make<ViewControllerImplementation<CanvasView>>(ground);
}

ViewController::Pointer MakeInfo(const Services&) {
  return CreateBasicInfoPopupViewController("GrandTourInfoPopup", {5000});
}
ViewController::Pointer MakeAction(const Services&) {
  return CreateSingleActionPopupViewController("FreeGameDayPopupView", nullptr);
}
ViewController::Pointer MakeUpdate(const Services&) {
  return core::Make<UpdateVersionPopupViewController>(
      UpdateVersionPopupViewController::Options{.Analytics = std::make_shared<analytics::RudaraAnalytics>()});
}
ViewController::Pointer MakeConsent(const Services&) {
  return CreateGDPRPopupViewController(nullptr, nullptr);
}
ViewController::Pointer MakeGuide(const Services&) {
  return CreateSwitchAccountStepsPopupViewController(std::make_shared<analytics::RudaraAnalytics>());
}
ViewController::Pointer MakeShards(const Services&) { return CreateSignatureMoveInfoPopupViewController(); }

// Small widgets with looks that no screen has at the moment.
ViewController::Pointer MakeWidgets(const Services&) {
  auto& view = TabbedScreenView::Create<TabbedScreenView>("Widgets");
  for (const char* key : {"news", "inbox"}) view.AddTab(Localizer::Localize(key));
  view.AddTab(Localizer::Localize("tab_events_label")).SetDisabled();
  view.SelectTab(0);
  RectTransform& page = *RectTransform::Of(&view.GetTabObject().GetTransform());

  const Fill light = Fill::Radial(theme::Tone::Blue.light, theme::Navy, {0.3f, 0.7f});
  Image& panel = theme::CreatePanel(page, {600, 500}, Surface(light, 60).Border(10).Shadow(40, 20));
  panel.GetRect().SetOffset({0, 500});
  AnimatedClock::Create(panel.GetTransform(), 300, /*hasShadow=*/true);

  // The same column in two widths. Its content scales to fit.
  for (const float width : {200.f, 400.f}) {
    Image& column = theme::CreatePanel(page, {width, 100}, theme::DarkPanel);
    column.GetRect().SetOffset({width < 300 ? -300.f : 150.f, -200});
    column.GetObject().Add<Column>(StackStyle{.spacing = 20, .padding = Padding::All(20), .scales = true});
    column.GetRect().FitContent(false, true);
    theme::CreateIcon(column, "gift", 160);
    Text& words = theme::CreateText(column, "40, drawn as 20", theme::Strong(core::Color::White, 40));
    words.GetObject().Add<TextBoxScaler>().TargetFontSize = 20;
    theme::CreatePill(column, "3 / 5", theme::Tone::Green);
  }
  return core::Make<ScreenViewController<TabbedScreenView>>(view);
}

// Badges and titles of players, and the home screen's tiles for events.
ViewController::Pointer MakeSigns(const Services& services) {
  auto& ground = Canvas::Create("Signs").GetObject().Add<CanvasView>();
  theme::CreateBackground(ground);
  RectTransform& column = RectTransform::Create("column", &ground.GetTransform());
  column.Fill();
  column.GetObject().Add<Column>(StackStyle{.spacing = 50});
  for (int32_t tier = 0; tier < 5; ++tier)
    PlayerNameWithBadgeView::Create(column, theme::Strong(core::Color::White, 56))
        .Setup("Maya", LoadVipVisuals(services, tier));
  match::PlayerTitle title{.Id = "ace", .LocalizationKey = "player_title_ace"};
  PlayerTitleView::Create(column).Setup(title, true);
  PlayerTitleView::Create(column).SetupSelectable(title, true);
  for (int32_t place = 1; place <= 3; ++place) {
    title.LocalizationKey = "player_title_legend";
    title.AssetData = {.Position = place, .League = "grand_tour"};
    auto& won = PlayerTitleView::Create(column);
    won.Setup(title, false);
    won.LoadArt(services);
  }
  RectTransform& row = RectTransform::Create("row", &column);
  row.GetObject().Add<Row>(StackStyle{.spacing = 40});
  for (const WidgetState state : {WidgetState::None, WidgetState::Last24Hours, WidgetState::CanPlay}) {
    static constexpr WidgetView::Customizations looks{
        {{"tab_events_label", &theme::Tone::Blue, "gift"},
         {"tab_events_label", &theme::Tone::Orange, "gift"},
         {"free_game_day_button", &theme::Tone::Green, "ball"}}};
    auto& widget = WidgetView::Create(row, "Widget", looks);
    widget.SetState(state);
    widget.SetTimer(83400);
  }
  return core::Make<ViewControllerImplementation<CanvasView>>(ground);
}

// A list of players, and another one that couldn't be loaded.
ViewController::Pointer MakePlayers(const Services& services) {
  auto& view = ScreenView::Create("Players");
  view.AddHeaderButton("Help", "question", view.BackClicked);
  RectTransform& list = RectTransform::Create("list", &view.Content());
  list.SetSize({997, 950});
  list.SetOffset({0, 300});
  list.GetObject().Add<Column>(StackStyle{.spacing = 16, .stretch = true});
  const auto add = [&](const PlayerRowInfo& player) -> PlayerRowView& {
    PlayerRowView& row = PlayerRowView::Create(list);
    row.GetObject().Get<AnimatedButton>()->SetInteractable(false);
    row.Setup(services, player);
    return row;
  };
  const LocalizedString details = MetagameUtil::PrettyStringFromSecondsChatMessage(11'100);
  for (int32_t place : {1, 2, 3, 11})
    add({.Place = place,
         .Name = "Ostrowski",
         .VipTier = place % 4,
         .Details = details,
         .Score = std::to_string(2300 / place),
         .Change = "+2",
         .IsPlayer = place == 11});
  add({.Name = "Livia", .Score = "1,412"});
  PlayerRowView& friendly = add({.Name = "Maya", .Details = details});
  theme::CreateIconButton<AnimatedButton>(friendly.Buttons(), "chat");
  theme::CreateIconButton<AnimatedButton>(friendly.Buttons(), "racket", theme::ButtonStyle::Green);
  RectTransform& rest = RectTransform::Create("rest", &view.Content());
  rest.SetSize({997, 600});
  rest.SetOffset({0, -500});
  LoadingNotice::Create(rest).ShowConnectionError();
  return core::Make<ScreenViewController<ScreenView>>(view);
}

// A video that never loads.
ViewController::Pointer MakeVideo(const Services&) {
  return core::Make<ViewControllerImplementation<VideoPlayerView>>(VideoPlayerView::Create());
}

ViewController::Pointer MakeUprightVideo(const Services&) {
  auto& view = VideoPlayerView::Create();
  view.Setup({.IsPortrait = true, .File = core::Folders::Content() / "videos/rally.mp4"});
  return core::Make<ViewControllerImplementation<VideoPlayerView>>(view);
}

// A quest that has just been finished.
ViewController::Pointer MakeQuestBanner(const Services& services) {
  const auto quest = std::make_shared<metagame::Quest>();
  quest->TemplateId = "WinMatches";
  quest->Score = quest->TargetScore = 3;
  auto& banner = QuestProgressNotificationView::Create(services);
  banner.Setup({quest, 1});
  banner.AddAsSubview(&services->Wireframe->Window(), RelativeViewPlacement::Above, 0);
  return ShownBy([&banner] { banner.Show(false); },
                 [view = core::Ref<QuestBannerView>(&banner)] {
                   if (view) view->Destroy();
                 });
}

ViewController::Pointer MakeRating(const Services&) {
  const auto rating = core::Make<RatingViewController>();
  rating->TView().SelectStars(4);
  return rating;
}

constexpr ListedScreen kScreens[] = {
    {"VideoPlayerView", MakeVideo},
    {"VideoPlayerView_Upright", MakeUprightVideo, 2},
    {"GrandTourInfoPopup", MakeInfo},
    {"FreeGameDayPopupView", MakeAction},
    {"UpdateVersionPopupView", MakeUpdate},
    {"GDPRPopupView", MakeConsent},
    {"SwitchAccountStepsPopupView", MakeGuide},
    {"SignatureMoveInfoPopupView", MakeShards},
    {"QuestProgressNotificationView", MakeQuestBanner, 2.3f},
    {"PlayerRowView", MakePlayers},
    {"PlayerTitleView", MakeSigns},
    {"CharacterPicture", MakeModels},
    {"Widgets", MakeWidgets},
    {"GenericPopupView", MakeConnectionError},
    {"RemoteDownloadPopupView", MakeDownload},
    {"RemoteDownloadFailed", MakeFailedDownload},
    {"LoadingView", MakeLoading},
    {"WalletView", MakeWallet},
    {"ChangePlayerNameView", MakeNameChange},
    {"RatingView", MakeRating, 2.5f},
    {"HelpCenter", MakeHelpCenter},
    {"WebPage", MakeWebPage},
    {"OperatorsPopup", MakeRulePopup},
    {"JourneyPopup", MakeJourneyPopup},
    {"harborline", MakePromotion},
    {"welcome", MakeWelcomeOffer},
    {"gem-rush", MakeGemRush, 3.5f},
};

}  // namespace

constinit const ScreenFolder CommonScreens{"common", kScreens};

}  // namespace ui
