/*
 * Plans and shows the shop's section of offerwalls, with one cell for each wall in the remote
 * configuration. The controller creates a placement and a cell for each wall and ties them
 * together: the placement's events redraw the cell as loading, ready or unavailable. A tap opens
 * the wall if it is ready and otherwise tells the player why it doesn't open. Because the events
 * drive the cells, the shop's usual UpdateCells has nothing to do here.
 */
#include "liveops/api/offerwall.h"

#include "assets/factories/feature_assets.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "liveops/api/rudara_ads.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/shop/cards_grid.h"
#include "ui/screens/shop/cards_grid_cell.h"
#include "ui/screens/shop/sections/sections.h"

namespace ui {

namespace {

struct ShopOfferwallInfo {
  // The field has the same name as its type and hides it, so code that means the type writes "enum
  // ShopOfferwallInfo::State".
  enum class State : uint8_t { Loading, Ready, Unavailable } State = State::Loading;
  LocalizedString Title;
  assets::SpritePromise Sprite;
};

class ShopOfferwallCardViewCell final : public ShopCardsGridViewCell<ShopOfferwallInfo> {
 public:
  static ShopOfferwallCardViewCell& Create(theme::Parent parent) {
    return CreateCell<ShopOfferwallCardViewCell>(parent, "ShopOfferwallCardViewCell", theme::Tone::Violet);
  }

  // Runs again on each change of state, so it sets everything that depends on the state anew,
  // including the picture.
  void SetupCell(ShopOfferwallInfo info, bool disabled) override {
    Localizer::ApplyLocalization(&Name(), info.Title);
    Picture().GetObject().SetActive(false);  // until the sprite is loaded
    // The callback uses this cell, so its connection is kept in the cell. A sprite that turns out
    // to be null leaves the picture hidden.
    if (info.Sprite)
      _loading = info.Sprite->ApplyToCallback([this](const auto& sprite) {
        Picture().sprite = sprite;
        Picture().GetObject().SetActive(sprite != nullptr);
      });
    // This call takes over info, so the state is read from CellInfo() afterwards.
    ShopCardsGridViewCell::SetupCell(std::move(info), disabled);
    const auto state = CellInfo().State;
    const bool isReady = state == ShopOfferwallInfo::State::Ready;
    // Walls that aren't ready are dimmed and get a grey button, but they still take taps, which
    // Open answers with a message.
    Picture().color.a = isReady ? 1 : 0.45f;
    Price().ShowWords(
        Localizer::Localize(isReady                                          ? "offerwall_open"
                            : state == ShopOfferwallInfo::State::Unavailable ? "offerwall_closed"
                                                                             : "loading_label"),
        isReady ? theme::ButtonStyle::Green : theme::ButtonStyle::Grey);
  }

 private:
  core::Connection _loading;
};

class ShopOfferwallViewController final : public ShopSectionViewController<ShopCardsGridView> {
 public:
  using State = enum ShopOfferwallInfo::State;

  explicit ShopOfferwallViewController(const Services& services)
      : ShopSectionViewController(
            ShopCardsGridView::Create("ShopOfferwallCardView", ShopCardsGridView::MoneyHeight)),
        _services(services) {
    // The view's height depends on the number of walls and is worked out with the same HeightOf as
    // in PlanOfferwall, so it fits the planned section.
    const auto& walls = services->Configuration->RemoteConfiguration().OfferwallConfiguration.Offerwalls;
    theme::RectOf(TView()).SetSize(
        {ShopSection::Width, ShopCardsGridView::HeightOf(walls.size(), ShopCardsGridView::MoneyHeight)});
    for (const auto& [name, wall] : walls) Add(services->Ads->CreateOfferwallPlacement(name), Describe(wall));
  }
  void UpdateCells() override {}  // the offerwalls report their changes themselves

 private:
  ShopOfferwallInfo Describe(const configuration::Offerwall& wall) const {
    // The state isn't set and starts as Loading. For the type "item" the value is an item's id,
    // and for other types it selects a shop cell sprite, which is wrapped in a promise to fit the
    // field.
    return {.Title = Localizer::Localize(wall.TitleKey),
            .Sprite = wall.Type == "item" ? _services->ItemAssets->GetItemSprite(wall.TypeValue)
                                          : core::Make<assets::AssetPromise<Sprite>>(
                                                _services->FeatureAssets->GetShopCellSprite(wall.TypeValue))};
  }

  void Add(std::shared_ptr<liveops::IOfferwallPlacement> placement, ShopOfferwallInfo info) {
    auto& cell = ShopOfferwallCardViewCell::Create(TView());
    // Calling show with a state returns a handler that has its own copy of info. It is mutable
    // because it writes the state into that copy before it draws the cell.
    const auto show = [&cell, info](State state) {
      return [&cell, info, state]() mutable {
        info.State = state;
        cell.SetupCell(info, /*disabled=*/false);
      };
    };
    // The handlers refer to the cell, so the cell owns their connections.
    cell.Own(placement->ContentRequested.Add(show(State::Loading)));
    cell.Own(placement->ContentReady.Add(show(State::Ready)));
    cell.Own(placement->ContentUnavailable.Add(show(State::Unavailable)));
    // The tap handler holds a plain pointer to the placement, which stays valid because
    // _placements shares ownership of it.
    cell.SetupCallback([this, wall = placement.get()](const ShopOfferwallInfo& clicked, core::Vector2) {
      Open(*wall, clicked.State);
    });
    // The cell is drawn at once, without waiting for the first event.
    show(placement->IsReady() ? State::Ready : State::Loading)();
    _placements.push_back(std::move(placement));
    // Init comes last, when the handlers are connected and the placement is stored, so events
    // raised during Init already reach the cell.
    _placements.back()->Init();
  }

  void Open(liveops::IOfferwallPlacement& wall, State state) const {
    // The state comes from the cell as it was tapped, and the placement is asked again because it
    // may have changed since. A cell that looked ready while the wall no longer is leads to the
    // general request error.
    if (state == State::Ready && wall.IsReady()) return wall.ShowContent();
    ShowToast(_services, state == State::Ready     ? "generic_request_error"
                         : state == State::Loading ? "wait_for_download"
                                                   : "unavailable_error");
  }

  const Services _services;
  std::vector<std::shared_ptr<liveops::IOfferwallPlacement>> _placements;
};

}  // namespace

ShopSectionPlans PlanOfferwall(const ShopRef& shop) {
  const Services& services = shop->Hub->Services;
  const auto& configuration = services->Configuration->RemoteConfiguration().OfferwallConfiguration;
  // A section without walls would be an empty grid, so it isn't planned even if the feature is
  // enabled.
  if (!configuration.Enabled || configuration.Offerwalls.empty()) return {};
  return {
      {.Heading = {.Title = Localizer::Localize("shop_section_offerwall_title"),
                   .Subtitle = Localizer::Localize("shop_section_offerwall_description")},
       .Height = ShopCardsGridView::HeightOf(configuration.Offerwalls.size(), ShopCardsGridView::MoneyHeight),
       .Create = [services] {
         return ShopSectionPlan::Made(core::Make<ShopOfferwallViewController>(services));
       }}};
}

}  // namespace ui
