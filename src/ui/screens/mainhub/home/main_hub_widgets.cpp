/*
 * Fills two scrolling columns of the home screen with feature tiles described by an asset bundle.
 * MainHubWidgets loads the bundle, creates a MainHubWidgetView for each feature that should show,
 * and sorts the views by rank. Each view joins two sources: the bundle's data says how a state
 * looks, and the FeatureWidget says which state applies now and what text, badge and progress it
 * has. Update refreshes the existing tiles, while their order changes only when tiles are built or
 * added. Without the remote setting there is no asset factory, and the public methods leave home
 * as it is.
 */
#include "ui/screens/mainhub/home/main_hub_widgets.h"

#include "analytics/event_records.h"
#include "analytics/rudara_analytics.h"
#include "assets/bundles/asset_bundle_wrapper.h"
#include "assets/factories/remote_bundle_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/fields.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/ui/bar.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/social/metagame_leagues_client.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/press_guard.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/home/feature_widgets.h"
#include "ui/screens/mainhub/home/home_tile.h"
#include "ui/screens/mainhub/main_menu.h"

// The quoted names belong to the format of the assets. A member can be renamed freely, but
// changing its quoted name also means changing the assets.
FIELDS(ui::MainHubWidgetStateCustomization, {"stateName", &R::StateName}, {"featureIcon", &R::FeatureIcon},
       {"light", &R::Light}, {"dark", &R::Dark}, {"orderRanking", &R::OrderRanking},
       {"badgeEnabled", &R::BadgeEnabled}, {"progressBarEnabled", &R::ProgressBarEnabled},
       {"isActive", &R::IsActive})
FIELDS(ui::MainHubWidgetData, {"featureName", &R::FeatureName}, {"rightSide", &R::RightSide},
       {"hasNewState", &R::HasNewState}, {"uniqueId", &R::UniqueId}, {"states", &R::States})

namespace ui {

// The tiles' names, in their order.
struct MainHubWidgetList {
  std::vector<std::string> Names;
};

}  // namespace ui

FIELDS(ui::MainHubWidgetList, {"names", &R::Names})

namespace ui {

// The tiles share the one integer stored under this key, with a bit for each tile that has been
// touched.
constexpr std::string_view kIsNewKey = "widget_isnew";
// The rank that a new tile gets at worst, so that it stands above tiles with higher numbers.
constexpr int32_t kIsNewOrderRank = 90;
constexpr core::Vector2 kTile{172, 188};

const MainHubWidgetStateCustomization* MainHubWidgetData::GetStateByName(std::string_view name) const {
  const auto found = std::ranges::find(States, name, &MainHubWidgetStateCustomization::StateName);
  return found == States.end() ? nullptr : &*found;
}

// A feature's tile on the home screen.
class MainHubWidgetView : public core::Behaviour {
 public:
  // The data is shared with the tile, but `widget` is kept as a plain pointer and must outlive it.
  static MainHubWidgetView& Create(RectTransform& column, const HubRef& hub, const FeatureWidget& widget,
                                   std::shared_ptr<const MainHubWidgetData> data) {
    RectTransform& place = RectTransform::Create("MainHubWidgetView", &column);
    place.SetSize(kTile);
    place.SetHints({.preferred = kTile});
    auto& view = place.GetObject().Add<MainHubWidgetView>();
    view._hub = hub;
    view._widget = &widget;
    view._data = std::move(data);
    view._tile = &HomeTile::Create(place, std::string(widget.Name));
    view._tile->Clicked.Add<&MainHubWidgetView::OnWidgetClick>(&view);
    view._progress = &theme::CreateProgressBar(place, theme::Tone::Orange);
    view._progress->GetRect().SetAnchors({0, 0}, {1, 0});
    // Lies between 58 and 78 above the lower edge, just clear of HomeTile's caption strip, which
    // is 54 high.
    view._progress->GetRect().SetOffsets({14, 58}, {-14, 78});
    view._badge = &theme::CreateBadge(place, "");
    // Covers the same foot as the caption strip. It starts out transparent and lets touches
    // through to the tile, so it has no effect until Shine() runs.
    view._shine = &theme::CreatePanel(*view._tile, {}, Surface(core::Color::White, 27));
    view._shine->takesTouches = false;
    view._shine->color.a = 0;
    view._shine->GetRect().SetAnchors({0, 0}, {1, 0});
    view._shine->GetRect().SetOffsets({0, 0}, {0, 54});
    // Has to come last, since it uses the tile, progress bar, badge and shine created above.
    view.UpdateWidget();
    return view;
  }

  void UpdateWidget() {
    const MainHubWidgetStateCustomization* state = _data->GetStateByName(_widget->StateName(*_hub));
    // A state that the bundle doesn't describe hides the tile, just as the feature itself can. The
    // tile stays in its column, so a later update can bring it back.
    GetObject().SetActive(state && _widget->ShouldShow(*_hub));
    if (!GetObject().IsActive()) return;
    // A new tile is highlighted even if its state isn't active.
    const bool isActive = IsNew() || state->IsActive;
    _tile->Show(Sprites::Find(state->FeatureIcon),
                IsNew() ? ToUpper(Localizer::Localize("new_label")) : _widget->Text(*_hub),
                isActive ? theme::PaleGold : core::Color::White);
    // Both colors are needed for the background. If one is missing, the fill isn't touched.
    if (state->Light && state->Dark)
      _tile->GetObject().Get<Image>()->surface.fill = {*state->Light, *state->Dark};
    if (isActive) Shine();
    _progress->GetObject().SetActive(state->ProgressBarEnabled);
    if (state->ProgressBarEnabled) _progress->value = Progress();
    const WidgetBadge badge = Badge(*state);
    _badge->GetObject().SetActive(badge.Type != BadgeType::None);
    // The arrows stand for the direction in the league. For a badge of type None the text doesn't
    // matter, as the badge has just been hidden.
    theme::CaptionOf(*_badge).SetText(badge.Type == BadgeType::Promotion  ? "▲"
                                      : badge.Type == BadgeType::Demotion ? "▼"
                                                                          : badge.Text);
  }

  const std::string& FeatureName() const { return _data->FeatureName; }
  int32_t OrderRanking() const {
    const MainHubWidgetStateCustomization* state = _data->GetStateByName(_widget->StateName(*_hub));
    const int32_t ranking = state ? state->OrderRanking : 0;
    // Lifts a new tile but doesn't push it down: rank 200 becomes 90, while rank 40 stays 40. Once
    // touched, the tile has its own rank again, which takes effect at the next sorting.
    return IsNew() ? std::min(ranking, kIsNewOrderRank) : ranking;
  }

 private:
  float Progress() const { return _widget->Progress ? _widget->Progress(*_hub) : 0; }
  // A badge needs both the state's permission and a feature that supplies one. Otherwise the
  // default badge is returned.
  WidgetBadge Badge(const MainHubWidgetStateCustomization& state) const {
    return state.BadgeEnabled && _widget->Badge ? _widget->Badge(*_hub) : WidgetBadge();
  }

  // Makes the tile's foot light up every few seconds.
  void Shine() {
    // Counted from the start of one shine to the start of the next. UpdateWidget() calls this at
    // each refresh of an active tile, so without the pause the tweens would pile up.
    constexpr double pause = 3;
    if (core::Time::UnscaledNow() - _lastShineTime < pause) return;
    _lastShineTime = core::Time::UnscaledNow();
    core::Tween::Run(*_shine, 0.7f, [shine = _shine.Get()](float progress) {
      // Half a sine wave: alpha is 0 at the start, 0.6 at progress 0.5 and back to 0 at the end,
      // so the strip is left transparent.
      shine->color.a = 0.6f * std::sin(progress * core::kPi);
    });
  }

  // Takes the lowest five bits of the id as the position: id 3 gives 1 << 3 = 8, and so does id
  // 35, since 35 & 31 = 3. Ids must therefore differ modulo 32 for tiles to be marked separately.
  // The shift is unsigned so that position 31 is valid too.
  int32_t Bit() const { return int32_t(1u << (uint32_t(_data->UniqueId) & 31)); }
  bool IsNew() const { return _data->HasNewState && !(_hub->LifetimeEvents->GetIntData(kIsNewKey) & Bit()); }

  void OnWidgetClick() {
    // State, badge and text are gathered before the tile is marked as touched and before the
    // feature opens, so the report describes the moment of the touch.
    const std::string state = _widget->StateName(*_hub);
    const MainHubWidgetStateCustomization& look = *_data->GetStateByName(state);
    const WidgetBadge badge = Badge(look);
    // Indexed by the value of BadgeType, so the order must follow the enumeration. The assertion
    // catches a differing count but not a changed order. The empty entry is a placeholder, because
    // a notification reports its own text.
    static constexpr const char* names[] = {"None", "", "Promotion", "Demotion"};
    static_assert(std::size(names) == core::MemberCount<BadgeType>());
    const std::string badgeText =
        badge.Type == BadgeType::NotificationText ? badge.Text : names[size_t(badge.Type)];
    // This is the feature's own text, even if the tile was showing the label for new features.
    const std::string text = _widget->Text(*_hub).Text;
    // A progress of -1 means that the state has no bar, which tells it apart from a bar at 0.
    _hub->Services->Analytics->PressedMainHubWidget(
        {.Name = _widget->Name,
         .PlayerMaxTour = _hub->Services->Caches->PlayerCache->HighestUnlockedTour().TourNumber,
         .State = state,
         .NotificationBadge = badgeText,
         .OrderRank = look.OrderRanking,
         .Text = text,
         .ProgressBar = look.ProgressBarEnabled ? Progress() : -1});
    // Adds this tile's bit to the stored value, which keeps the marks of the other tiles.
    if (_data->HasNewState)
      _hub->LifetimeEvents->SetIntData(kIsNewKey, _hub->LifetimeEvents->GetIntData(kIsNewKey) | Bit());
    // Removes the label for new features at once instead of at the next refresh.
    UpdateWidget();
    _opening.Start([this] { return _widget->Open(*_hub); });
  }

  HubRef _hub;
  const FeatureWidget* _widget = nullptr;
  const PressGuard _opening;
  std::shared_ptr<const MainHubWidgetData> _data;
  core::Ref<HomeTile> _tile;
  core::Ref<Bar> _progress;
  core::Ref<Image> _badge, _shine;
  double _lastShineTime = 0;
};

// Two arrows that page through a column that is too long for its room.
class MainHubWidgetArrows : public core::Behaviour {
 public:
  static void Create(RectTransform& place, ScrollView& column) {
    auto& arrows = place.GetObject().Add<MainHubWidgetArrows>();
    arrows._column = &column;
    // The second argument is the vertical anchor: 1 is the upper edge and 0 the lower one.
    arrows._up = &arrows.AddArrow("▲", 1);
    arrows._down = &arrows.AddArrow("▼", 0);
    arrows._up->Clicked.Add<&MainHubWidgetArrows::PageUp>(&arrows);
    arrows._down->Clicked.Add<&MainHubWidgetArrows::PageDown>(&arrows);
  }

 protected:
  void Update() override {
    // Tolerance at both ends, so that a tiny remainder of the scroll position doesn't keep an
    // arrow visible. With an end of 150, position 150 shows just the upper arrow and position 0
    // just the lower one. If the end is 1 or less, everything fits and both are hidden.
    constexpr float atEnd = 1;
    const float position = _column->Position().y, end = _column->End().y;
    _up->GetObject().SetActive(end > atEnd && position > atEnd);
    _down->GetObject().SetActive(end > atEnd && position < end - atEnd);
  }

 private:
  AnimatedButton& AddArrow(std::string_view arrow, float edge) {
    Image& pill =
        theme::Pin(theme::CreatePill(GetTransform(), arrow, theme::Tone::Blue), {0.5f, edge}, {}, {96, 44});
    pill.takesTouches = true;
    // The pill is 44 high. Half of what it lacks is added on each side, so the touch area reaches
    // the least touch size while the pill keeps its look.
    pill.touchMargin = (theme::LeastTouch - 44) / 2;
    pill.GetObject().name = edge > 0 ? "Up" : "Down";
    return pill.GetObject().Add<AnimatedButton>();
  }
  void PageUp() { Page(-1); }
  void PageDown() { Page(1); }
  void Page(float direction) {
    // One page is the visible height of the column.
    const float wanted = _column->Position().y + direction * _column->GetRect().Size().y;
    // Stops at the ends: with an end of 600 and a height of 400, paging down from 300 asks for 700
    // and gets 600. The inner max keeps the upper limit from falling below the lower one, for
    // which std::clamp is undefined.
    _column->ScrollTo({0, std::clamp(wanted, 0.f, std::max(0.f, _column->End().y))}, 0.25f,
                      core::Ease::OutQuad);
  }

  core::Ref<ScrollView> _column;
  core::Ref<AnimatedButton> _up, _down;
};

// Creates a column with room for two tiles. Further ones can be scrolled to.
static RectTransform& CreateColumn(RectTransform& place) {
  const theme::ScrollColumn column = theme::CreateScrollColumn(place);
  theme::RectOf(column.view).Fill();
  // Two tiles take 2 * 188 + 24 = 400 of the height, plus the padding.
  column.content.GetObject().Get<Column>()->SetStyle({.spacing = 24, .padding = {0, 12, 0, 26}});
  // The arrows are attached to the place and not to the content, so they stay put while the tiles
  // scroll.
  MainHubWidgetArrows::Create(place, column.view);
  return column.content;
}

MainHubWidgets::MainHubWidgets(const HubRef& hub, MainMenuView& home)
    : HomePart(hub),
      _assets(
          hub->Services->Configuration->RemoteConfiguration().MainMenuWidgets.Enabled
              ? core::Make<assets::RemoteBundleAssetsFactory>(
                    hub->Services->AssetBundleLibrary, std::vector<std::string>{"mainhubwidgetassetbundle"})
              : nullptr) {
  // The null factory doubles as the switch for the whole feature. The columns then stay null as
  // well, so code that uses them must allow for that.
  if (!_assets) return;
  // Hides the places of the tiles that the columns replace, together with what surrounds them. The
  // parts that own those tiles keep running.
  for (const HomePlace replaced : {HomePlace::League, HomePlace::ChampionBadge, HomePlace::TowerOfFortune})
    home.Place(replaced).Parent()->GetObject().SetActive(false);
  _left = &CreateColumn(home.Place(HomePlace::LeftWidgets));
  _right = &CreateColumn(home.Place(HomePlace::RightWidgets));
  // The history tile moves into the right column with the size of the other tiles. It isn't in
  // _widgets, so Dismiss() leaves it alone, and it stays above the others because OrderWidgets()
  // moves those behind it.
  RectTransform& history = *RectTransform::Of(home.Place(HomePlace::History).Parent());
  history.SetParent(_right.Get(), false);
  history.SetHints({.preferred = kTile});
}

// Defined here because MainHubWidgetView is complete in this place, while the header merely
// declares it.
MainHubWidgets::~MainHubWidgets() = default;

void MainHubWidgets::Present() {
  if (!_assets) return;
  // When the league changes, loads its ranking: the league's badge shows whether the player is moving up or
  // down.
  Observe(_hub->Services->Caches->LeagueCache->AddCacheObserverCallback(
      [services = _hub->Services](const auto&) { CreateLeaguesClient(services)->GetTopnLeague().Forget(); }));
  InitializeAndBuildWidgets().Forget();
}

core::Task<> MainHubWidgets::InitializeAndBuildWidgets() {
  // Copied into the coroutine so that it can still be asked after the wait, when this object may
  // be gone.
  const core::CancelToken token = _hub->Home->Token();
  const core::Task<bool> loading = _assets->LoadBundleAsync(token);
  // Both checks come before any member is used again. A failed load leaves the present tiles
  // standing.
  if (!co_await loading || token.IsCancelled()) co_return;
  // Waiting until the bundle has loaded keeps the old tiles on screen in the meantime. Nothing
  // below suspends, so two overlapping builds can't mix their tiles: the later one replaces those
  // of the earlier one.
  Dismiss();  // removes the previous tiles
  // A feature that shouldn't show at this moment gets no tile at all, so a mere refresh won't make
  // it appear later. That takes a new build or LoadAndPresentWidget().
  for (const auto& data : LoadWidgetData())
    if (FindFeatureWidget(data->FeatureName).ShouldShow(*_hub)) AddWidget(data, data->RightSide);
  OrderWidgets();
}

// Returns an empty list if the factory, the bundle or its list of names is missing. A name whose
// asset can't be loaded is skipped, and the rest keep their order.
std::vector<std::shared_ptr<const MainHubWidgetData>> MainHubWidgets::LoadWidgetData() const {
  std::vector<std::shared_ptr<const MainHubWidgetData>> all;
  const auto bundle = _assets ? _assets->AssetBundle() : nullptr;
  const auto list = bundle ? bundle->LoadAsset<MainHubWidgetList>("Widgets") : nullptr;
  if (!list) return all;
  for (const std::string& name : list->Names)
    if (auto tile = bundle->LoadAsset<MainHubWidgetData>(name)) all.push_back(std::move(tile));
  return all;
}

void MainHubWidgets::AddWidget(std::shared_ptr<const MainHubWidgetData> data, bool rightSide) {
  // Looked up before `data` is moved into the tile below.
  const FeatureWidget& widget = FindFeatureWidget(data->FeatureName);
  _widgets.emplace_back(
      &MainHubWidgetView::Create(rightSide ? *_right : *_left, _hub, widget, std::move(data)));
}

void MainHubWidgets::LoadAndPresentWidget(std::string_view featureName, std::optional<bool> rightSide) {
  // An unknown feature adds nothing. The same goes for a missing bundle, so AddWidget() isn't
  // reached while the columns are null.
  for (const auto& data : LoadWidgetData()) {
    if (data->FeatureName != featureName) continue;
    // Replaces an existing tile of the feature instead of adding a second one. The object is
    // destroyed and its reference dropped in the same pass.
    std::erase_if(_widgets, [&](const auto& widget) {
      const bool isSame = widget->FeatureName() == featureName;
      if (isSame) widget->GetObject().Destroy();
      return isSame;
    });
    AddWidget(data, rightSide.value_or(data->RightSide));
  }
  OrderWidgets();
}

void MainHubWidgets::LayoutChangeSpacing(float spacing) {
  for (const auto& column : {_left, _right}) {
    if (!column) continue;
    auto& layout = *column->GetObject().Get<Column>();
    // Changes a copy of the style, so that the padding set in CreateColumn() is kept.
    StackStyle style = layout.Style();
    style.spacing = spacing;
    layout.SetStyle(style);
  }
}

void MainHubWidgets::OrderWidgets() {
  // Stable, so tiles of equal rank keep the order in which they were added: ranks 30, 10, 30
  // become 10, 30, 30 with the two 30s unswapped.
  std::ranges::stable_sort(_widgets, {}, [](const auto& widget) { return widget->OrderRanking(); });
  // Moving the tiles to the end one after another leaves them in sorted order. One pass serves
  // both columns, since a tile moves among its own siblings.
  for (const auto& widget : _widgets) widget->GetTransform().SetAsLast();
}

void MainHubWidgets::Update() {
  for (const auto& widget : _widgets) widget->UpdateWidget();
}

void MainHubWidgets::Dismiss() {
  // The list is emptied before the first tile is destroyed, so it holds no reference to a
  // destroyed tile.
  for (const auto& widget : std::exchange(_widgets, {})) widget->GetObject().Destroy();
}

}  // namespace ui
